// The rules for the text of stored paths, which have backslashes and may come from another machine. Nothing here looks
// at the disk. An empty text means no path.
#pragma once

#include <QString>

namespace zephora {

// Without surrounding blanks, and with backslashes for slashes.
QString normalizeFilePath(const QString& text);
// The same with a final backslash.
QString normalizeDirectoryPath(const QString& text);

// "C:\..."
bool hasDriveRoot(const QString& text);
// "\\server\..."
bool isUncPath(const QString& text);
bool hasValidPathCharacters(const QString& text);
// Whether a part of the path is "..".
bool hasParentReference(const QString& text);

// The text from the first library folder on ("Zephora\", "VistaneLibrary\" ...), or all of it.
QString findKnownFolderTail(const QString& text);

// `folder` ends with a backslash. A text with a drive or a server stands alone; one that starts with a separator
// continues the folder's root. Empty if the result would be too long for a stored path.
QString joinPath(const QString& folder, const QString& text);

} // namespace zephora
