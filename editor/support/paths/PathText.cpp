/*
 * Cleans, tests and joins path texts by their characters alone. The tests for a drive and for a
 * server decide in joinPath whether a text stands alone or goes below a folder. Most helpers take
 * either separator, but hasValidPathCharacters refuses slashes, so a text has to be normalized
 * before that check.
 */
#include "editor/support/paths/PathText.h"

#include <QStringList>

namespace zephora {
namespace {

constexpr int kLongestPath = 1023;
constexpr int kDriveRootLength = 3;
constexpr const char* kKnownFolders[] = {"VistaneLibrary\\", "3D objects and textures\\", "Vistane_data\\",
                                         "3D projects\\", "Zephora\\"};

bool isSeparator(QChar c)
{
    return c == '\\' || c == '/';
}

bool isBlank(QChar c)
{
    return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}

bool isAsciiLetter(QChar c)
{
    return c.unicode() < 0x80 && c.isLetter();
}

// The length of "\\server\", or 0.
int uncRootLength(const QString& text)
{
    if (text.size() < 2 || !isSeparator(text[0]) || !isSeparator(text[1])) return 0;
    // "\\srv\x" ends its server name at index 5 and gives 6. "\\\x" has no name and "\\?\" isn't a
    // server, so both give 0.
    for (int i = 2; i < text.size() && text[i] != '?'; ++i)
        if (isSeparator(text[i])) return i > 2 ? i + 1 : 0;
    return 0;
}

QString rootOf(const QString& folder)
{
    if (hasDriveRoot(folder)) return folder.left(kDriveRootLength);
    return isUncPath(folder) ? folder.left(uncRootLength(folder)) : folder;
}

} // namespace

QString normalizeFilePath(const QString& text)
{
    int start = 0;
    int end = text.size();
    while (start < end && isBlank(text[start]))
        ++start;
    while (start < end && isBlank(text[end - 1]))
        --end;
    return text.mid(start, end - start).replace('/', '\\');
}

QString normalizeDirectoryPath(const QString& text)
{
    const QString path = normalizeFilePath(text);
    return path.isEmpty() || path.endsWith('\\') ? path : path + '\\';
}

bool hasDriveRoot(const QString& text)
{
    return text.size() >= kDriveRootLength && isAsciiLetter(text[0]) && text[1] == ':' && isSeparator(text[2]);
}

bool isUncPath(const QString& text)
{
    return uncRootLength(text) > 0;
}

bool hasValidPathCharacters(const QString& text)
{
    for (int i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (c < ' ' || QLatin1String("\"*/<>?|").contains(c)) return false;
        // A colon passes only as part of a drive root: "C:\a" is valid, "C:a" isn't.
        if (c == ':' && (i != 1 || !hasDriveRoot(text))) return false;
        // Two backslashes in a row pass only at the very start, where a server name follows.
        if (c == '\\' && i > 1 && text[i - 1] == '\\') return false;
    }
    return !text.isEmpty();
}

bool hasParentReference(const QString& text)
{
    // Whole parts are compared, so a name such as "a..b" doesn't count.
    return normalizeFilePath(text).split('\\').contains("..");
}

QString findKnownFolderTail(const QString& text)
{
    // Positions are the outer loop, so the folder that comes first in the text wins, whatever its
    // place in the list.
    for (int start = 0; start < text.size(); ++start)
        for (const char* folder : kKnownFolders)
            if (text.midRef(start).startsWith(QLatin1String(folder), Qt::CaseInsensitive)) return text.mid(start);
    return text;
}

QString joinPath(const QString& folder, const QString& text)
{
    if (text.isEmpty() || folder.isEmpty() || hasDriveRoot(text) || isUncPath(text)) return normalizeFilePath(text);
    // The root already ends in a separator, so the text loses its own: "C:\a\" and "\b" give
    // "C:\b".
    const QString joined = isSeparator(text[0]) ? rootOf(folder) + text.mid(1) : folder + text;
    return joined.size() <= kLongestPath ? joined : QString();
}

} // namespace zephora
