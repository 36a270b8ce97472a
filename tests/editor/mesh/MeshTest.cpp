/*
 * Reads small meshes in the text form of the .x format, renders them to 64 x 64 pixels and
 * compares single pixels. square() writes one face with its material and frame, kHeader goes in
 * front of it, and pictureOf() draws the result. The tests cover depth, mirrored frames, textures
 * and damaged input.
 */
#include "editor/mesh/Rasterizer.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/WholeFile.h"
#include "support/ScrambledResource.h"

#include <QDir>
#include <QMatrix4x4>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <random>

namespace zephora {
namespace {

// A square that faces the camera, moved to depth `z` by its frame.
QByteArray square(int z, const QByteArray& color, const QByteArray& corners = "0,1,2,3", const QByteArray& texture = {})
{
    return "Material paint { " + color + ";1;; 1; 0;0;0;; 0;0;0;; TextureFilename { \"" + texture + "\"; } }\n" +
           "Frame { FrameTransformMatrix { 1,0,0,0, 0,1,0,0, 0,0,1,0, 0,0," + QByteArray::number(z) + ",1;; }\n" +
           "Mesh { 4; -5;-5;0;, -5;5;0;, 5;5;0;, 5;-5;0;; 1; 4;" + corners + ";; // one face\n" +
           "MeshTextureCoords { 4; 0;1;, 0;0;, 1;0;, 1;1;; } MeshMaterialList { 1;1;0;; {paint} } } }\n";
}

const QByteArray kHeader = "xof 0303txt 0032\n";

QImage pictureOf(const std::optional<Mesh>& mesh)
{
    // value() throws if the mesh couldn't be read, so the test fails there and doesn't go on with
    // an empty picture.
    return renderMeshes({mesh.value()}, {}, 10, {64, 64});
}

TEST(Mesh, TheNearestFrontFaceIsLit)
{
    const QByteArray red = square(-1, "0.5;0;0");
    const QByteArray green = square(1, "0;0.5;0");
    // 0.5 x (0.2 + 1 / sqrt(1.25)) x 255 = 140
    const std::pair<QByteArray, QRgb> cases[] = {{red + green, qRgb(140, 0, 0)},
                                                 {green + red, qRgb(140, 0, 0)},
                                                 {square(-1, "1;0;0", "3,2,1,0") + green, qRgb(0, 140, 0)}};
    // The order in the file must not matter. In the last case the nearer square faces away, so the
    // green one behind it shows.
    for (const auto& [text, centre] : cases) {
        const QImage picture = pictureOf(readMesh(kHeader + text));
        EXPECT_EQ(picture.pixel(32, 32), centre);
        EXPECT_EQ(picture.pixel(0, 0), qRgb(0, 0, 0));
    }
}

TEST(Mesh, AFrameThatMirrorsKeepsTheFrontOutside)
{
    const auto mirrored = [](const QByteArray& frame) {
        return pictureOf(
            readMesh(kHeader + "Frame { FrameTransformMatrix { -1,0,0,0, 0,1,0,0, 0,0,1,0, 0,0,0,1;; }" + frame + "}"));
    };
    // Mirroring reverses the corners on screen, so the reader has to turn them back for the face
    // to stay visible.
    EXPECT_EQ(mirrored(square(0, "0.5;0;0")).pixel(32, 32), qRgb(140, 0, 0));
    // The exporter has reversed the corners itself.
    const QByteArray normals = "MeshNormals { 1; 0;0;-1;; 1; 4;0,0,0,0;; } MeshTextureCoords";
    EXPECT_EQ(mirrored(square(0, "0.5;0;0", "3,2,1,0").replace("MeshTextureCoords", normals)).pixel(32, 32),
              qRgb(140, 0, 0));
}

TEST(Mesh, FilesAreReadScrambledOrPlainWithTheTexturesOfTheirOwnFolder)
{
    QTemporaryDir folder;
    // The folder is a setting of the whole process, so it is reset at the end, before the
    // temporary folder goes.
    setApplicationFolder(folder.path());
    QDir(folder.path()).mkdir("objects");
    QImage texture(2, 1, QImage::Format_RGB32);
    texture.setPixel(0, 0, qRgb(0, 0, 255));
    texture.setPixel(1, 0, qRgb(0, 255, 0));
    texture.save(folder.filePath("objects/skin.png"));
    texture.save(folder.filePath("outside.png"));
    const auto load = [&](const QByteArray& content) {
        replaceFileContent(folder.filePath("objects/a.x"), content);
        // Separator and case differ from the file on disk, and the mesh must be found all the
        // same.
        return loadMesh(R"(Objects\A.x)");
    };

    QByteArray content = kHeader + square(0, "1;0;0", "0,1,2,3", "Skin.png");
    const QImage plain = pictureOf(load(content));
    EXPECT_EQ(plain.pixel(26, 32), qRgb(0, 0, 255));
    EXPECT_EQ(plain.pixel(38, 32), qRgb(0, 255, 0));
    scrambleResource(content);
    EXPECT_EQ(pictureOf(load(content)), plain);
    // The picture exists but lies above the folder of the mesh, so it isn't used and the red of
    // the material stays.
    EXPECT_EQ(pictureOf(load(kHeader + square(0, "1;0;0", "0,1,2,3", R"(..\outside.png)"))).pixel(26, 32),
              qRgb(255, 0, 0));
    EXPECT_FALSE(loadMesh("missing.x"));
    setApplicationFolder({});
}

TEST(Mesh, DamagedFilesAreRefusedOrDrawn)
{
    // Four corners are numbered 0 to 3, so 4 points outside the list.
    EXPECT_FALSE(readMesh(kHeader + square(0, "1;0;0", "0,1,2,4")));
    // Nesting this deep could exhaust the stack of a recursive reader, so it has to be refused.
    EXPECT_FALSE(readMesh(kHeader + QByteArray("Frame {").repeated(100'000)));
    const QByteArray whole = kHeader + square(0, "1;0;0");
    std::mt19937 random(1);
    for (int i = 0; i < 3000; ++i) {
        // Tries each shorter beginning of the file first, then the whole with two random
        // characters replaced. Every tenth one also claims to be binary or compressed.
        QByteArray content = i < whole.size() ? whole.left(i) : whole;
        for (int n = 0; n < 2 && i >= whole.size(); ++n)
            content[int(random() % content.size())] = "0123456789-e{};\""[random() % 16];
        if (i % 10 == 0) content.replace("txt ", i % 20 ? "bin " : "bzip");
        if (const auto mesh = readMesh(content)) pictureOf(mesh);
    }
}

} // namespace
} // namespace zephora
