/*
 * Writes or removes three files in the user's data folder and has the desktop's databases rebuilt
 * when the MIME type or the desktop entry has changed. install() and QFile::remove() both return
 * whether something changed, so update() can treat them alike and a repeated call starts no
 * program.
 */
#include "editor/app/desktop/ShellRegistration.h"

#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QSaveFile>
#include <QStandardPaths>

namespace zephora {
namespace {

// arg() fills in "%1" and leaves "%f", which the desktop replaces by the file to open.
constexpr char kDesktopEntry[] = R"([Desktop Entry]
Type=Application
Name=Zephora
GenericName=Fixture library editor
Exec="%1" %f
Icon=Zephora.Document
MimeType=application/x-zephora-document;
Categories=AudioVideo;
)";

constexpr char kMimeType[] = R"(<?xml version="1.0" encoding="UTF-8"?>
<mime-info xmlns="http://www.freedesktop.org/standards/shared-mime-info">
  <mime-type type="application/x-zephora-document">
    <comment>Library File</comment>
    <icon name="Zephora.Document"/>
    <glob pattern="*.zfl2"/>
    <glob pattern="*.zfl"/>
  </mime-type>
</mime-info>
)";

// A desktop entry is unescaped twice: as a text value, then as a command.
QString escapedForExec(QString path)
{
    // The backslash must come first, or the ones added for the other characters would be doubled
    // here as well.
    for (const char* special : {"\\", "\"", "`", "$"})
        path.replace(special, QString('\\') + special);
    // For the second level, "/opt/a$b" has become "/opt/a\$b" and now turns into "/opt/a\\$b". A
    // percent sign is doubled because a single one would begin a field code such as "%f".
    return path.replace('\\', "\\\\").replace('\n', "\\n").replace('%', "%%");
}

QByteArray contentOf(const QString& fileName)
{
    QFile file(fileName);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// Returns whether the file has changed.
bool install(const QString& fileName, const QByteArray& content)
{
    if (contentOf(fileName) == content) return false;
    QDir().mkpath(QFileInfo(fileName).path());
    QSaveFile file(fileName);
    // QSaveFile writes to a temporary file and replaces the old one only in commit(), so a failed
    // write leaves the old content in place.
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.flush() && file.commit();
}

void updateDatabase(const QString& program, const QString& folder)
{
    QProcess process;
    process.setProgram(program);
    process.setArguments({folder});
    process.setStandardOutputFile(QProcess::nullDevice());
    process.setStandardErrorFile(QProcess::nullDevice());
    // Detached, so the editor neither waits for the tool nor ends it by quitting.
    process.startDetached();
}

} // namespace

void RegisterShellFileTypesDde(bool registerTypes)
{
    const QDir data(QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation));
    const auto update = [&](const char* name, const QByteArray& content) {
        // Removing a file that is not there returns false, so no database is rebuilt for it.
        return registerTypes ? install(data.filePath(name), content) : QFile::remove(data.filePath(name));
    };
    update("icons/hicolor/256x256/apps/Zephora.Document.png", contentOf(":/editor/app/icon.png"));
    if (update("mime/packages/Zephora.Document.xml", kMimeType))
        updateDatabase("update-mime-database", data.filePath("mime"));
    const QString entry = QString(kDesktopEntry).arg(escapedForExec(QCoreApplication::applicationFilePath()));
    if (update("applications/Zephora.Document.desktop", entry.toUtf8()))
        updateDatabase("update-desktop-database", data.filePath("applications"));
}

} // namespace zephora
