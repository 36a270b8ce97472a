// Makes the 3D objects that ship with the library editor, at build time.
//
//   BuildObjects DESCRIPTIONS OUTPUT
//
// DESCRIPTIONS is "objects.txt", which explains its lines. Files whose extension ends in a digit are scrambled.
#include "support/ScrambledResource.h"

#include <QColor>
#include <QDir>
#include <QMap>
#include <QMatrix4x4>
#include <QSaveFile>
#include <QTextStream>

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace {

constexpr int kRoundSteps = 24;

// The faces are clockwise when seen from outside. Vertices that faces share are shaded smoothly.
struct Shape
{
    QVector<QVector3D> vertices;
    // Each face lists indexes into the vertices, in winding order.
    QVector<QVector<int>> faces;
};

[[noreturn]] void fail(const QString& message)
{
    std::fprintf(stderr, "BuildObjects: %s\n", qPrintable(message));
    std::exit(1);
}

// Turns an outline of (radius, z) points about the z axis, from front (low z) to back.
void addTurned(Shape& shape, const QVector<QPointF>& outline)
{
    // The shape may hold other parts already, so the indexes count from its present end. The
    // modulo closes the ring: the step after 23 is 0 again.
    const int first = shape.vertices.size();
    const auto index = [first](int ring, int step) { return first + ring * kRoundSteps + step % kRoundSteps; };
    for (int ring = 0; ring < outline.size(); ++ring) {
        for (int step = 0; step < kRoundSteps; ++step) {
            const double angle = 2 * M_PI * step / kRoundSteps;
            const QPointF point = outline[ring];
            shape.vertices += QVector3D(point.x() * std::cos(angle), point.x() * std::sin(angle), point.y());
            if (ring == 0) continue;
            // Two triangles fill the gap between this ring and the one before. They may name a
            // vertex of this ring that the next step adds. Where a ring has radius 0 its vertices
            // coincide, and one triangle of the pair has no area. An outline from back to front
            // would turn the faces inside out.
            shape.faces.push_back({index(ring - 1, step), index(ring - 1, step + 1), index(ring, step + 1)});
            shape.faces.push_back({index(ring - 1, step), index(ring, step + 1), index(ring, step)});
        }
    }
}

// All shapes fill the cube from -0.5 to 0.5.
Shape tube()
{
    Shape shape;
    // The front, the side and the back are turned separately, so that each has its own vertices on
    // the rims. One outline through all four points would share them, and the shading would round
    // off the edges.
    addTurned(shape, {{0, -0.5}, {0.5, -0.5}});
    addTurned(shape, {{0.5, -0.5}, {0.5, 0.5}});
    addTurned(shape, {{0.5, 0.5}, {0, 0.5}});
    return shape;
}

Shape ball()
{
    QVector<QPointF> outline;
    // Half a circle in 13 points: step 0 gives (0, -0.5), step 6 gives (0.5, 0) and step 12 gives
    // (0, 0.5). It is a single outline, so the whole ball is shaded smoothly.
    for (int step = 0; step <= kRoundSteps / 2; ++step)
        outline += QPointF(std::sin(2 * M_PI * step / kRoundSteps), -std::cos(2 * M_PI * step / kRoundSteps)) / 2;
    Shape shape;
    addTurned(shape, outline);
    return shape;
}

Shape box()
{
    Shape shape;
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {-0.5f, 0.5f}) {
            QVector3D out, u, v;
            out[axis] = side;
            // The sign of u follows the side while v stays positive. This reverses the order of
            // the corners on opposite faces, so that both are clockwise from outside.
            u[(axis + 1) % 3] = side;
            v[(axis + 2) % 3] = 0.5f;
            // Every face gets four vertices of its own, 24 in all, which keeps the edges sharp.
            const int first = shape.vertices.size();
            shape.vertices << out - u - v << out + u - v << out + u + v << out - u + v;
            shape.faces.push_back({first, first + 1, first + 2, first + 3});
        }
    }
    return shape;
}

QString meshText(const Shape& shape, const QMatrix4x4& place, const QColor& color, bool glows)
{
    QStringList vertices;
    for (const QVector3D& vertex : shape.vertices) {
        const QVector3D point = place.map(vertex);
        vertices += QString::asprintf("%.3f;%.3f;%.3f;", point.x(), point.y(), point.z());
    }
    QStringList faces;
    // A triangle of the corners 0, 1 and 25 becomes "3;0,1,25;".
    for (const QVector<int>& face : shape.faces) {
        QStringList corners;
        for (const int corner : face)
            corners += QString::number(corner);
        faces += QString("%1;%2;").arg(face.size()).arg(corners.join(','));
    }
    const QString rgb = QString::asprintf("%.3f;%.3f;%.3f;", color.redF(), color.greenF(), color.blueF());
    const QString black = "0.0;0.0;0.0;";
    QString text;
    // A glowing mesh has its colour as the emissive one and black as the face colour, so it looks
    // the same however it is lit.
    QTextStream(&text) << "Mesh {\n"
                       << vertices.size() << ";\n"
                       << vertices.join(",\n") << ";\n"
                       << faces.size() << ";\n"
                       << faces.join(",\n") << ";\n"
                       << "MeshMaterialList { 1; 1; 0;; Material { " << (glows ? black : rgb) << "1.0;; 1.0; " << black
                       << "; " << (glows ? rgb : black) << "; } }\n}\n";
    return text;
}

QVector3D readVector(const QString& text)
{
    const QStringList numbers = text.split(',');
    if (numbers.size() != 3) fail("three numbers expected: " + text);
    // A part that isn't a number reads as 0.
    return {numbers[0].toFloat(), numbers[1].toFloat(), numbers[2].toFloat()};
}

// The first four words are the shape, the colour without "#", the position and the size. Options
// follow in any order, each as a name and its value, except "glows", which stands alone.
QString shapeLineText(const QStringList& words)
{
    static const QMap<QString, Shape> shapes = {{"box", box()}, {"tube", tube()}, {"ball", ball()}};
    if (words.size() < 4 || !shapes.contains(words[0])) fail("not a shape: " + words.join(' '));
    const auto option = [&words](const QString& name, const QString& fallback) {
        return words.contains(name) ? words.value(words.indexOf(name) + 1) : fallback;
    };
    QString text;
    for (int copy = 0; copy < option("times", "1").toInt(); ++copy) {
        QMatrix4x4 place;
        // Each call multiplies from the right, so a vertex meets them in reverse: it is scaled,
        // turned, moved and finally swung around the z axis. With "times 4 around 90" the copies
        // stand at 0, 90, 180 and 270 degrees. Scaling after the turn would skew the shape.
        place.rotate(copy * option("around", "0").toFloat(), 0, 0, 1);
        place.translate(readVector(words[2]) + copy * readVector(option("step", "0,0,0")));
        place.rotate(QQuaternion::fromEulerAngles(readVector(option("turn", "0,0,0"))));
        place.scale(readVector(words[3]));
        text += meshText(shapes[words[0]], place, QColor('#' + words[1]), words.contains("glows"));
    }
    return text;
}

void writeObject(const QString& fileName, const QString& meshes)
{
    QByteArray content = "xof 0303txt 0032\n" + meshes.toLatin1();
    if (fileName.back().isDigit()) scrambleResource(content);
    QDir().mkpath(QFileInfo(fileName).path());
    // QSaveFile replaces the old file only on commit, so a failed write leaves that one as it was.
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.commit())
        fail("cannot write " + fileName);
}

} // namespace

int main(int argc, char** argv)
{
    if (argc != 3) fail("DESCRIPTIONS OUTPUT");
    QFile descriptions(QString::fromLocal8Bit(argv[1]));
    if (!descriptions.open(QIODevice::ReadOnly)) fail("cannot read " + descriptions.fileName());

    // The meshes are collected until the description has been read to its end, so a bad line stops
    // the build before any object is written.
    QMap<QString, QString> objects;
    QString current;
    while (!descriptions.atEnd()) {
        // This also reduces runs of blanks to one space, so the split below gives no empty words.
        const QString line = QString(descriptions.readLine()).simplified();
        if (line.isEmpty() || line.startsWith('#')) continue;
        // A heading such as "name:" only selects the object. Without shape lines below it no file
        // is made, and a heading that comes again continues its object.
        if (line.endsWith(':'))
            current = line.chopped(1);
        else
            objects[current] += shapeLineText(line.split(' '));
    }
    for (auto object = objects.cbegin(); object != objects.cend(); ++object)
        writeObject(QDir(QString::fromLocal8Bit(argv[2])).filePath(object.key()), object.value());
    return 0;
}
