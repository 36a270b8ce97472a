#include "editor/support/ScrambledFile.h"

#include "editor/support/PictureReader.h"
#include "editor/support/WholeFile.h"
#include "editor/support/paths/CDirectoryPath.h"
#include "support/ScrambledResource.h"

namespace zephora {
namespace {

bool copyTransformed(const QString& source, const QString& destination, void (*transform)(QByteArray&))
{
    std::optional<QByteArray> content = readFileContent(source);
    if (!content) return false;
    transform(*content);
    return replaceFileContent(destination, *content);
}

} // namespace

bool scrambleBytes(QByteArray& data)
{
    scrambleResource(data);
    return !data.isEmpty();
}

bool unscrambleBytes(QByteArray& data)
{
    unscrambleResource(data);
    return !data.isEmpty();
}

bool readWholeFile(const CFilePath& path, QByteArray& data)
{
    const bool isLocal = path.Exists() || path.GetDirectory().Exists();
    const CFilePath found = isLocal ? path : findFileInModuleFolder(path.text());
    data = readFileContent(found.nativePath()).value_or(QByteArray());
    return !data.isEmpty();
}

bool copyFileScrambled(const QString& source, const QString& destination)
{
    return copyTransformed(source, destination, scrambleResource);
}

bool copyFileUnscrambled(const QString& source, const QString& destination)
{
    return copyTransformed(source, destination, unscrambleResource);
}

bool CEncrypted3DFile::LoadMesh(const CFilePath& path, const std::function<bool(const QByteArray&)>& parse)
{
    return Load(path) && ((Unscramble() && parse(data())) || (Rescramble() && parse(data())));
}

QImage CEncrypted3DFile::LoadTexture(const CFilePath& path)
{
    QImage texture;
    LoadMesh(path, [&texture](const QByteArray& bytes) {
        texture = readPicture(bytes);
        return !texture.isNull();
    });
    return texture;
}

} // namespace zephora
