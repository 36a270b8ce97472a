#include "Core/file/ShowFile.h"

#include "support/ARACrypt.h"
#include "support/FileContent.h"

#include <QFile>

namespace ShowFile {
namespace {

QByteArray unscramble(QByteArray data, const QString& key)
{
    ARACrypt().ApplyKeyStream(key, data);
    return data;
}

// The views expect a scene, and every scene to have a step.
void addFirstScene(CORVShow& show)
{
    CORVScene* scene = show.InsertScene();
    scene->InsertStep(true);
    show.SetCurrentScene(scene);
}

} // namespace

Loaded load(const QByteArray& data)
{
    for (const QString& key : {ARACrypt::showFileKey(), ARACrypt::legacyKey()}) {
        Loaded loaded{std::make_unique<CORVShow>()};
        if (!loaded.show->LoadFile(unscramble(data, key), &loaded.damaged)) continue;
        // A damaged file may break off in front of its scenes.
        if (loaded.show->GetNumberofScene() == 0) addFirstScene(*loaded.show);
        return loaded;
    }
    return {};
}

Loaded read(const QString& fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly)) return {};
    const QByteArray data = file.readAll();
    return file.error() == QFile::NoError ? load(data) : Loaded();
}

QByteArray scramble(QByteArray text)
{
    ARACrypt().ApplyKeyStream(ARACrypt::showFileKey(), text);
    return text;
}

bool write(const QString& fileName, const QByteArray& data)
{
    return replaceFileContent(fileName, data);
}

std::unique_ptr<CORVShow> createNew()
{
    auto show = std::make_unique<CORVShow>();
    addFirstScene(*show);
    return show;
}

} // namespace ShowFile
