/*
 * Turns shows into scrambled UTF-8 bytes and back, writes such bytes to disk and makes new shows.
 * Scrambling and unscrambling are the same key stream applied again.
 */
#include "Core/ShowFile.h"

#include "support/ARACrypt.h"

#include <QSaveFile>

namespace ShowFile {
namespace {

QString unscramble(QByteArray data, const QString& key)
{
    ARACrypt().ApplyKeyStream(key, data);
    QString text = QString::fromUtf8(data);
    // Some files begin without a declaration.
    if (!text.contains("xml version")) text.prepend(R"(<?xml version="1.0" encoding="UTF-8"?>)");
    return text;
}

} // namespace

Loaded load(const QByteArray& data)
{
    // A wrong key shows only in that the text does not load. Each try therefore starts with a new
    // show and its own copy of the data. If both fail, the result holds no show.
    for (const QString& key : {ARACrypt::showFileKey(), ARACrypt::legacyKey()}) {
        Loaded loaded{std::make_unique<CORVShow>()};
        if (loaded.show->LoadFile(unscramble(data, key), &loaded.damaged)) return loaded;
    }
    return {};
}

QByteArray scramble(const QString& text)
{
    QByteArray data = text.toUtf8();
    ARACrypt().ApplyKeyStream(ARACrypt::showFileKey(), data);
    return data;
}

bool write(const QString& fileName, const QByteArray& data)
{
    QSaveFile file(fileName);
    // QSaveFile replaces the old file only in commit(), so a failed or short write leaves it as it
    // was.
    return file.open(QIODevice::WriteOnly) && file.write(data) == data.size() && file.commit();
}

std::unique_ptr<CORVShow> createNew()
{
    auto show = std::make_unique<CORVShow>();
    CORVScene* scene = show->InsertScene();
    scene->InsertStep(true);
    show->SetCurrentScene(scene);
    return show;
}

} // namespace ShowFile
