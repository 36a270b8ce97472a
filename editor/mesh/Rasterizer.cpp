/*
 * Draws triangles one by one in software, with a depth buffer. For each triangle, draw projects
 * the corners, drops it if it is too near or shows its back, lights the corners and passes them to
 * fill, which blends them over the covered pixels. The buffer nearness_ lasts for the whole
 * picture and decides which triangle owns a pixel, so the parts need no sorting.
 */
#include "editor/mesh/Rasterizer.h"

#include <QMatrix4x4>

#include <algorithm>
#include <cmath>

namespace zephora {
namespace {

constexpr float kAmbient = 51 / 255.0f;
constexpr float kFieldOfView = float(M_PI / 4); // vertical
constexpr QVector3D kLightDirection(0, -0.5f, 1);
constexpr QVector3D kFullColor(1, 1, 1);

struct ScreenVertex
{
    float x;
    float y;
    float nearness; // 1 / depth, which is linear on the screen
    QVector3D color;
    QVector2D texturePoint;
};
using ScreenTriangle = std::array<ScreenVertex, 3>;

// Twice the area of the triangle a, b, (x, y); positive if it runs clockwise on the screen.
float signedArea(const ScreenVertex& a, const ScreenVertex& b, float x, float y)
{
    // For a = (0, 0), b = (4, 0) and the point (0, 4) this gives 16, twice the area of 8. As y
    // grows downwards, that order is clockwise.
    return (a.x - x) * (b.y - y) - (a.y - y) * (b.x - x);
}

// Also turns an undefined number into 0.
float limited(float value, float maximum)
{
    return value > 0 ? std::min(value, maximum) : 0;
}

// The texture repeats in both directions.
QVector3D sample(const QImage& texture, const QVector2D& point)
{
    // Takes the fractional part, also for negative numbers: -0.25 becomes 0.75, which is texel 3
    // of 4. A tiny negative number can round to 1, so the index is held at size - 1.
    const auto wrap = [](float at, int size) { return int(limited((at - std::floor(at)) * size, size - 1)); };
    const auto* const row = reinterpret_cast<const QRgb*>(texture.constScanLine(wrap(point.y(), texture.height())));
    const QRgb texel = row[wrap(point.x(), texture.width())];
    return QVector3D(qRed(texel), qGreen(texel), qBlue(texel)) / 255;
}

QRgb toRgb(const QVector3D& color)
{
    // Adding 0.5 rounds to the nearest level. Colours above 1 are cut off here.
    const auto level = [](float value) { return int(limited(value * 255 + 0.5f, 255)); };
    return qRgb(level(color.x()), level(color.y()), level(color.z()));
}

QMatrix4x4 lookAtOrigin(const QVector3D& eye)
{
    // The rows of the matrix are the camera's axes, so mapping a point measures it along each of
    // them. The eye must not lie on the y axis, where there would be no direction to the right.
    // The translation, though added last, acts on a point first.
    const QVector3D forward = -eye.normalized();
    const QVector3D right = QVector3D::normal({0, 1, 0}, forward);
    QMatrix4x4 view;
    view.setRow(0, right.toVector4D());
    view.setRow(1, QVector3D::crossProduct(forward, right).toVector4D());
    view.setRow(2, forward.toVector4D());
    view.translate(-eye);
    return view;
}

class Rasterizer
{
public:
    Rasterizer(QImage& picture, const QMatrix4x4& world, float distance)
        : width_(picture.width()), height_(picture.height()), pixels_(reinterpret_cast<QRgb*>(picture.bits())),
          nearness_(size_t(width_) * height_), toCamera_(lookAtOrigin({0, distance, -3 * distance}) * world),
          normalTransform_(world.inverted().transposed()), nearPlane_(distance / 100),
          focalLength_(height_ / 2.0f / std::tan(kFieldOfView / 2))
    {
    }

    void draw(const Mesh::Triangle& triangle, const Mesh::Material& material)
    {
        ScreenTriangle screen;
        for (int i = 0; i < 3; ++i) {
            const QVector3D point = toCamera_.map(triangle.corners[i].position);
            // Depth must be positive before the division below. The negated test also drops a NaN.
            if (!(point.z() > nearPlane_)) return;
            const float scale = focalLength_ / point.z();
            screen[i] = {width_ / 2.0f + point.x() * scale,
                         height_ / 2.0f - point.y() * scale,
                         1 / point.z(),
                         {},
                         triangle.corners[i].texturePoint};
        }
        // Drops triangles seen from behind or edge-on, so fill can divide by an area above 0.
        if (!(signedArea(screen[0], screen[1], screen[2].x, screen[2].y) > 0)) return;
        for (int i = 0; i < 3; ++i)
            screen[i].color = light(triangle.corners[i].normal, material);
        fill(screen, material.texture);
    }

private:
    QVector3D light(const QVector3D& normal, const Mesh::Material& material) const
    {
        const float facing = QVector3D::dotProduct(normalTransform_.mapVector(normal).normalized(), towardsLight_);
        const float brightness = kAmbient + limited(facing, 1);
        // Brightness can reach 1.2, the ambient 0.2 plus a full 1. For a texture it is capped at
        // 1, and fill multiplies this white light by the texel.
        if (!material.texture.isNull()) return kFullColor * limited(brightness, 1);
        return material.emissive + material.diffuse * brightness;
    }

    void fill(const ScreenTriangle& triangle, const QImage& texture)
    {
        const auto& [a, b, c] = triangle;
        const float area = signedArea(a, b, c.x, c.y);
        const bool isTextured = !texture.isNull();
        // Cuts the bounding box to the picture. A pixel counts by its centre: with a right edge at
        // 3.7 the last column is 3, with its centre at 3.5, and at 3.4 it is 2.
        const int left = int(limited(std::min({a.x, b.x, c.x}), width_));
        const int right = int(limited(std::max({a.x, b.x, c.x}) + 0.5f, width_));
        const int top = int(limited(std::min({a.y, b.y, c.y}), height_));
        const int bottom = int(limited(std::max({a.y, b.y, c.y}) + 0.5f, height_));
        for (int y = top; y < bottom; ++y) {
            for (int x = left; x < right; ++x) {
                // Each corner is weighted by the area opposite it, times its nearness. That makes
                // colours and texture points follow the surface in perspective instead of sliding
                // across it.
                const float weightA = signedArea(b, c, x + 0.5f, y + 0.5f) * a.nearness;
                const float weightB = signedArea(c, a, x + 0.5f, y + 0.5f) * b.nearness;
                const float weightC = signedArea(a, b, x + 0.5f, y + 0.5f) * c.nearness;
                // A centre exactly on an edge counts as inside, so neighbours leave no gap there.
                if (weightA < 0 || weightB < 0 || weightC < 0) continue;
                const float sum = weightA + weightB + weightC;
                const size_t pixel = size_t(y) * width_ + x;
                // The three areas add up to `area`, so the quotient is the nearness at this pixel.
                // At equal nearness the triangle drawn first stays.
                if (!(sum / area > nearness_[pixel])) continue;
                nearness_[pixel] = sum / area;
                QVector3D color = (a.color * weightA + b.color * weightB + c.color * weightC) / sum;
                if (isTextured)
                    color *=
                        sample(texture,
                               (a.texturePoint * weightA + b.texturePoint * weightB + c.texturePoint * weightC) / sum);
                pixels_[pixel] = toRgb(color);
            }
        }
    }

    // Members are initialized in this order, and both nearness_ and focalLength_ need the sizes
    // above them.
    const int width_;
    const int height_;
    QRgb* const pixels_;
    // One value per pixel, starting at 0, which stands for infinitely far.
    std::vector<float> nearness_;
    const QMatrix4x4 toCamera_;
    const QMatrix4x4 normalTransform_;
    const float nearPlane_;
    // In pixels: a height of 200 gives about 241, so a point 22.5 degrees above the line of sight
    // lands on the top edge.
    const float focalLength_;
    const QVector3D towardsLight_ = -kLightDirection.normalized();
};

} // namespace

QImage renderMeshes(const std::vector<Mesh>& parts, const QMatrix4x4& world, float distance, const QSize& size,
                    const std::atomic<bool>& isCancelled)
{
    QImage picture(size, QImage::Format_RGB32);
    picture.fill(Qt::black);
    // An empty size gives a null picture, which has no pixels to draw into.
    if (picture.isNull() || distance <= 0) return picture;
    Rasterizer rasterizer(picture, world, distance);
    for (const Mesh& part : parts) {
        for (const Mesh::Triangle& triangle : part.triangles) {
            if (isCancelled) return picture;
            // Relies on each material index being valid for its own part, as readMesh ensures.
            rasterizer.draw(triangle, part.materials[triangle.material]);
        }
    }
    return picture;
}

} // namespace zephora
