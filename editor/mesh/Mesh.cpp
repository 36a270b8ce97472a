/*
 * Flattens the object tree of a ".x" file into one list of triangles with materials. readMesh
 * parses the content and lets MeshReader walk down the frames, multiplying their matrices on the
 * way and appending each mesh to one shared result. Numbers are taken through Members, whose
 * checks throw DamagedMesh, so a single bad value discards the whole mesh. loadMesh finds the
 * file, passes its content to readMesh and then fills in the textures that the materials name.
 */
#include "editor/mesh/Mesh.h"

#include "editor/mesh/XFile.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/ScrambledFile.h"
#include "support/StoredPath.h"

#include <QFileInfo>
#include <QHash>
#include <QMatrix4x4>

#include <algorithm>
#include <cmath>

namespace zephora {
namespace {

// Indexes pass through float too. A float holds whole numbers exactly up to 16,777,216, so none
// below this limit gets rounded to its neighbour.
constexpr float kLargestNumber = 1e7f;
constexpr size_t kMaxTriangles = 1'000'000;

// Thrown by the reader, and caught in readMesh.
struct DamagedMesh
{
};

void require(bool condition)
{
    if (!condition) throw DamagedMesh();
}

using Face = std::vector<size_t>;

// Hands out the numbers of a data object in order, each one checked.
class Members
{
public:
    explicit Members(const XObject& object) : numbers_(object.numbers) {}

    float number()
    {
        // The comparison is written so that NaN fails it as well.
        require(next_ < numbers_.size() && std::abs(numbers_[next_]) <= kLargestNumber);
        return float(numbers_[next_++]);
    }
    size_t indexBelow(size_t limit)
    {
        const float value = number();
        // A limit of 0 refuses every value. A fraction is cut off: 2.9 becomes 2.
        require(value >= 0 && size_t(value) < limit);
        return size_t(value);
    }
    // The length of a list, which can't exceed the numbers that are left.
    size_t count() { return indexBelow(numbers_.size() - next_); }
    // Braces evaluate their items from left to right, so the calls take x, y and z in the file's
    // order. With parentheses the order would be open.
    QVector3D vector() { return {number(), number(), number()}; }

    std::vector<QVector3D> vectors()
    {
        std::vector<QVector3D> list(count());
        for (QVector3D& item : list)
            item = vector();
        return list;
    }
    std::vector<size_t> indexes(size_t limit)
    {
        std::vector<size_t> list(count());
        for (size_t& index : list)
            index = indexBelow(limit);
        return list;
    }
    std::vector<Face> faces(size_t vertexCount)
    {
        std::vector<Face> list(count());
        for (Face& face : list)
            face = indexes(vertexCount);
        return list;
    }

private:
    // Only a reference, so the object must outlive its reader.
    const std::vector<double>& numbers_;
    size_t next_ = 0;
};

// Looks at direct children only and returns the first match, or null. The type must be given in
// lower case, as the parser stores it.
const XObject* findChild(const XObject& parent, const char* type)
{
    for (const XObject& child : parent.children)
        if (child.type == type) return &child;
    return nullptr;
}

// Vectors, and for each corner of each face the index of its own.
struct CornerVectors
{
    std::vector<QVector3D> vectors;
    std::vector<Face> faces;

    QVector3D at(size_t face, size_t corner) const
    {
        // Stored normals have a face list of their own, which may have fewer faces or corners than
        // the mesh's. Its indexes were checked when it was read.
        require(face < faces.size() && corner < faces[face].size());
        return vectors[faces[face][corner]];
    }
};

CornerVectors readCornerVectors(const XObject& object)
{
    Members members(object);
    CornerVectors result;
    result.vectors = members.vectors();
    result.faces = members.faces(result.vectors.size());
    return result;
}

// Each vertex gets the mean of the faces around it.
CornerVectors computeNormals(const CornerVectors& points)
{
    // The normals take over the faces of the points, so the index of a vertex is also that of its
    // normal. The sums aren't divided, because only their direction counts: addMesh normalizes
    // them after the transformation.
    CornerVectors normals{std::vector<QVector3D>(points.vectors.size()), points.faces};
    for (const Face& face : points.faces) {
        if (face.size() < 3) continue;
        // This normal has length 1, so a large face weighs no more than a small one.
        const QVector3D normal =
            QVector3D::normal(points.vectors[face[0]], points.vectors[face[1]], points.vectors[face[2]]);
        for (const size_t vertex : face)
            normals.vectors[vertex] += normal;
    }
    return normals;
}

std::vector<QVector2D> readTexturePoints(const XObject& mesh, size_t vertexCount)
{
    std::vector<QVector2D> points(vertexCount);
    if (const XObject* const list = findChild(mesh, "meshtexturecoords")) {
        Members members(*list);
        // Surplus points are ignored, and vertices without one keep (0, 0).
        const size_t count = std::min(members.count(), vertexCount);
        for (size_t i = 0; i < count; ++i)
            points[i] = {members.number(), members.number()};
    }
    return points;
}

Mesh::Material readMaterial(const XObject& object)
{
    // The unused values must be read too, because each call moves on to the next number. A
    // material with fewer than eleven numbers counts as damaged.
    Members members(object);
    Mesh::Material material;
    material.diffuse = members.vector();
    members.number(); // opacity
    members.number(); // the highlight's power and colour: the preview's light makes none
    members.vector();
    material.emissive = members.vector();
    if (const XObject* const file = findChild(object, "texturefilename"))
        material.textureFile = QString::fromLatin1(file->text);
    return material;
}

bool facesAwayFromNormals(const Mesh::Triangle& triangle)
{
    const auto& [a, b, c] = triangle.corners;
    // In left-handed coordinates this product points to the side from which the corners run
    // clockwise. For (0, 0, 0), (0, 1, 0), (1, 0, 0) it is (0, 0, -1), towards a viewer who looks
    // along +z.
    const QVector3D front = QVector3D::crossProduct(b.position - a.position, c.position - a.position);
    return QVector3D::dotProduct(front, a.normal + b.normal + c.normal) < 0;
}

// A frame that mirrors reverses the order of the corners. Some exporters allow for that and some don't, so the normals
// tell which side is the front: by majority, because single ones may be wrong.
void turnTowardsNormals(std::vector<Mesh::Triangle>::iterator begin, std::vector<Mesh::Triangle>::iterator end)
{
    // A tie changes nothing: 2 of 4 leaves the order alone, 3 of 4 turns all four.
    if (2 * std::count_if(begin, end, facesAwayFromNormals) <= end - begin) return;
    for (auto triangle = begin; triangle != end; ++triangle)
        std::swap(triangle->corners[1], triangle->corners[2]);
}

// Collects the whole file in `result`. Named materials are remembered as the walk meets them, so a
// reference finds only those that come earlier in the file.
class MeshReader
{
public:
    // The matrix is passed by value, so what a frame adds to it reaches its own children but not
    // its siblings.
    void addFrame(const XObject& frame, QMatrix4x4 transform)
    {
        if (const XObject* const matrix = findChild(frame, "frametransformmatrix")) {
            Members members(*matrix);
            QMatrix4x4 own;
            // The file stores the matrix for row vectors and Qt uses column vectors, so it is
            // transposed: number 12, the shift along x, goes to row 0, column 3.
            for (int i = 0; i < 16; ++i)
                own(i % 4, i / 4) = members.number();
            // The frame's own matrix acts on a point first, then those of its parents.
            transform *= own;
        }
        for (const XObject& child : frame.children) {
            if (child.type == "material") namedMaterials_[child.name] = readMaterial(child);
            if (child.type == "frame") addFrame(child, transform);
            if (child.type == "mesh") addMesh(child, transform);
        }
    }

    Mesh result;

private:
    // Returns the material of each face. The last one that the file names holds for the remaining faces.
    std::vector<size_t> addMaterials(const XObject& mesh, size_t faceCount)
    {
        // The file counts materials per mesh, while the result has one list for all. If it already
        // holds 3, index 1 of this mesh becomes 4.
        const size_t first = result.materials.size();
        std::vector<size_t> indexes;
        if (const XObject* const list = findChild(mesh, "meshmateriallist")) {
            for (const XObject& child : list->children) {
                if (child.type == "material") namedMaterials_[child.name] = readMaterial(child);
                // An object without a type is a reference by name. An unknown name gives the
                // default material, which keeps the later indexes in step.
                if (child.type == "material" || child.type.isEmpty())
                    result.materials.push_back(namedMaterials_.value(child.name));
            }
            Members members(*list);
            members.number(); // the number of materials
            if (result.materials.size() > first) indexes = members.indexes(result.materials.size() - first);
        }
        // Gives the faces something to point at, so that each triangle's material index is valid.
        if (result.materials.size() == first) result.materials.emplace_back();
        // With 5 faces, the indexes 0, 2 become 0, 2, 2, 2, 2. Surplus ones are cut off.
        indexes.resize(faceCount, indexes.empty() ? 0 : indexes.back());
        for (size_t& index : indexes)
            index += first;
        return indexes;
    }

    void addMesh(const XObject& mesh, const QMatrix4x4& transform)
    {
        const CornerVectors points = readCornerVectors(mesh);
        const XObject* const storedNormals = findChild(mesh, "meshnormals");
        const CornerVectors normals = storedNormals ? readCornerVectors(*storedNormals) : computeNormals(points);
        const std::vector<QVector2D> texturePoints = readTexturePoints(mesh, points.vectors.size());
        const std::vector<size_t> materials = addMaterials(mesh, points.faces.size());
        // The inverse transpose keeps normals perpendicular to their faces when the scaling is
        // uneven. For a matrix without an inverse Qt returns the identity.
        const QMatrix4x4 normalTransform = transform.inverted().transposed();
        // A position rather than an iterator, because push_back may move the triangles.
        const auto first = std::ptrdiff_t(result.triangles.size());

        const auto vertex = [&](size_t face, size_t corner) {
            const QVector3D position = transform.map(points.at(face, corner));
            // The numbers were checked one by one, but their products with nested matrices can
            // still grow too large or become NaN.
            require(position.length() <= kLargestNumber);
            return Mesh::Vertex{position, normalTransform.mapVector(normals.at(face, corner)).normalized(),
                                texturePoints[points.faces[face][corner]]};
        };
        for (size_t face = 0; face < points.faces.size(); ++face) {
            // Splits a face into a fan around its first corner: 0, 1, 2, 3 gives 0, 1, 2 and 0, 2,
            // 3. Faces with fewer than three corners give nothing.
            for (size_t last = 2; last < points.faces[face].size(); ++last) {
                require(result.triangles.size() < kMaxTriangles);
                result.triangles.push_back(
                    {{vertex(face, 0), vertex(face, last - 1), vertex(face, last)}, materials[face]});
            }
        }
        // A negative determinant means that the frames mirror, as a scale of -1 along x does. Only
        // the triangles of this mesh are turned.
        if (transform.determinant() < 0) turnTowardsNormals(result.triangles.begin() + first, result.triangles.end());
    }

    QHash<QByteArray, Mesh::Material> namedMaterials_;
};

void loadTextures(Mesh& mesh, const QString& folder)
{
    // Keyed by the file found, so materials that share a texture load it once and share its
    // pixels.
    QHash<QString, QImage> textures;
    for (Mesh::Material& material : mesh.materials) {
        if (material.textureFile.isEmpty()) continue;
        const QString file = StoredPath::find(folder, material.textureFile);
        if (file.isEmpty()) continue;
        if (!textures.contains(file))
            textures[file] = CEncrypted3DFile().LoadTexture(CFilePath(file)).convertToFormat(QImage::Format_RGB32);
        material.texture = textures[file];
    }
}

} // namespace

std::optional<Mesh> readMesh(const QByteArray& content)
{
    const std::optional<XObject> file = parseXFile(content);
    if (!file) return std::nullopt;
    MeshReader reader;
    try {
        // The root of the tree has the top-level objects as children, so it can be read like a
        // frame, starting from the identity matrix.
        reader.addFrame(*file, {});
    } catch (const DamagedMesh&) {
        return std::nullopt;
    }
    if (reader.result.triangles.empty()) return std::nullopt;
    return std::move(reader.result);
}

std::optional<Mesh> loadMesh(const QString& storedPath)
{
    const QFileInfo file(findInstalled(applicationFolder(), storedPath));
    if (!file.isFile()) return std::nullopt;
    std::optional<Mesh> mesh;
    CEncrypted3DFile().LoadMesh(CFilePath(file.filePath()), [&mesh](const QByteArray& content) {
        mesh = readMesh(content);
        return mesh.has_value();
    });
    if (mesh) loadTextures(*mesh, file.path());
    return mesh;
}

} // namespace zephora
