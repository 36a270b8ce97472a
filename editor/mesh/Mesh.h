// A 3D object as a list of triangles. The coordinates are left-handed, with y up, in centimetres.
#pragma once

#include <QImage>
#include <QVector2D>
#include <QVector3D>

#include <array>
#include <optional>
#include <vector>

namespace zephora {

struct Mesh
{
    struct Material
    {
        QVector3D diffuse{0.7f, 0.7f, 0.7f}; // red, green and blue from 0 to 1
        QVector3D emissive;
        QString textureFile;
        QImage texture; // null, or in Format_RGB32; it replaces both colours
    };
    struct Vertex
    {
        QVector3D position;
        QVector3D normal;
        QVector2D texturePoint;
    };
    struct Triangle
    {
        std::array<Vertex, 3> corners; // clockwise when seen from the front
        size_t material = 0;
    };

    std::vector<Material> materials;
    std::vector<Triangle> triangles;
};

// All meshes of a ".x" file as one, each where its frames put it, without textures. Nothing if the file is damaged or
// has no faces.
std::optional<Mesh> readMesh(const QByteArray& content);

// Reads a scrambled or plain file below the application folder, with the textures that lie below its own folder.
std::optional<Mesh> loadMesh(const QString& storedPath);

} // namespace zephora
