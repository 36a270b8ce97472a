// Resource files that are stored under the byte shift of support/ScrambledResource.h: 3D objects (".x1"), their
// textures and gobo pictures (".evg"). Failures show only in the results.
#pragma once

#include "editor/support/paths/CFilePath.h"

#include <QByteArray>

#include <functional>

class QImage;

namespace zephora {

// Both return false for empty data.
bool scrambleBytes(QByteArray& data);
bool unscrambleBytes(QByteArray& data);

// Reads a file by its stored path. If not even its folder exists, the path comes from another installation, and the
// file is looked for below the application folder. An empty file is a failure; `data` is then empty.
bool readWholeFile(const CFilePath& path, QByteArray& data);

// These take paths of this system. On failure the destination stays as it was.
bool copyFileScrambled(const QString& source, const QString& destination);
bool copyFileUnscrambled(const QString& source, const QString& destination);

class CEncryptedFile
{
public:
    bool Load(const CFilePath& path) { return readWholeFile(path, data_); }
    bool Unscramble() { return unscrambleBytes(data_); }
    bool Rescramble() { return scrambleBytes(data_); }
    const QByteArray& data() const { return data_; }

private:
    QByteArray data_;
};

// Loads meshes and textures, whether they are stored scrambled or plain.
class CEncrypted3DFile : public CEncryptedFile
{
public:
    // Offers the unscrambled bytes to `parse`, and if it returns false, the bytes as they are stored.
    bool LoadMesh(const CFilePath& path, const std::function<bool(const QByteArray&)>& parse);
    // A null image on failure.
    QImage LoadTexture(const CFilePath& path);
};

} // namespace zephora
