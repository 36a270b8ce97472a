// How both programs put new content into a file. Any thread.
#pragma once

#include <QByteArray>
#include <QString>

// Writes beside the file and renames. Returns true once all of it is on the drive, so that a stick may be pulled out.
// Whatever fails, the drive has the whole old content or the whole new one. `error` gets the reason of a failure.
bool replaceFileContent(const QString& path, const QByteArray& content, QString* error = nullptr);
