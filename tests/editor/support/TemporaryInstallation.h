// An empty application folder for the length of a test.
#pragma once

#include "editor/support/ApplicationFolder.h"
#include "editor/support/WholeFile.h"

#include <QDir>
#include <QImage>
#include <QTemporaryDir>

namespace zephora {

// Makes a new temporary directory the application folder and clears that setting on destruction;
// the directory goes with the object. The setting is global, so of two installations the later one
// counts, and the end of either clears it.
class TemporaryInstallation
{
public:
    TemporaryInstallation() { setApplicationFolder(folder_.path()); }
    ~TemporaryInstallation() { setApplicationFolder({}); }

    QString path(const QString& name) const { return folder_.filePath(name); }

    // These return the path of the file.
    QString write(const QString& name, const QByteArray& content) const
    {
        QDir().mkpath(QFileInfo(path(name)).path());
        replaceFileContent(path(name), content);
        return path(name);
    }

    QString writeIcon(const QString& name, const QColor& color) const
    {
        QImage icon(26, 26, QImage::Format_ARGB32);
        icon.fill(color);
        // The inner write runs first and creates the folders and an empty file, because QImage
        // doesn't create folders.
        icon.save(write(name, {}), "ico");
        return path(name);
    }

    QByteArray read(const QString& name) const { return readFileContent(path(name)).value_or("(missing)"); }

private:
    QTemporaryDir folder_;
};

} // namespace zephora
