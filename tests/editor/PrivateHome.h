// Gives a test, and the programs that it starts, a folder of its own as home, runtime folder and application folder.
#pragma once

#include "editor/support/ApplicationFolder.h"
#include "editor/support/WholeFile.h"

#include <QDir>
#include <QSettings>
#include <QTemporaryDir>

namespace zephora {

class PrivateHome
{
public:
    PrivateHome()
    {
        for (const char* name : kVariables) {
            previous_ += qgetenv(name);
            qputenv(name, folder_.path().toUtf8());
        }
        // The settings go into a folder "Zephora", which must not be the library that tests link to and share.
        qputenv("XDG_CONFIG_HOME", path(".config").toUtf8());
        QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, path(".config"));
        setApplicationFolder(folder_.path());
    }
    ~PrivateHome()
    {
        for (const char* name : kVariables)
            qputenv(name, previous_.takeFirst());
        setApplicationFolder({});
    }

    QString path(const QString& name = {}) const { return QDir::cleanPath(folder_.filePath(name)); }
    // Makes the folders on the way, and returns the file's path.
    QString write(const QString& name, const QByteArray& content = {}) const
    {
        QDir().mkpath(QFileInfo(path(name)).path());
        replaceFileContent(path(name), content);
        return path(name);
    }
    QByteArray read(const QString& name) const { return readFileContent(path(name)).value_or("missing"); }
    QStringList list(const QString& name) const { return QDir(path(name)).entryList(QDir::Files, QDir::Name); }

private:
    static constexpr const char* kVariables[] = {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_RUNTIME_DIR"};

    QTemporaryDir folder_;
    QByteArrayList previous_;
};

} // namespace zephora
