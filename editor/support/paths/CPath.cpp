/*
 * Finds the place of a stored path on this machine and checks its characters, with the rules of
 * PathText.
 */
#include "editor/support/paths/CPath.h"

#include "editor/support/ApplicationFolder.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/paths/PathText.h"
#include "support/StoredPath.h"

#include <QDir>

namespace zephora {

QString CPath::nativePath() const
{
    if (hasDriveRoot(text_) || isUncPath(text_)) return {};
    // cleanPath folds "." and ".." in the text alone, without asking the disk.
    return QDir::cleanPath(text_.startsWith('\\') ? StoredPath::place(QDir::rootPath(), text_)
                                                  : placeInstalled(applicationFolder(), text_));
}

bool CPath::IsValid() const
{
    return hasValidPathCharacters(text_);
}

} // namespace zephora
