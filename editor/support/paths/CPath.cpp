#include "editor/support/paths/CPath.h"

#include "editor/support/ApplicationFolder.h"
#include "editor/support/paths/PathText.h"
#include "support/StoredPath.h"

#include <QDir>

namespace zephora {

QString CPath::nativePath() const
{
    if (hasDriveRoot(text_) || isUncPath(text_)) return {};
    return QDir::cleanPath(StoredPath::place(text_.startsWith('\\') ? QDir::rootPath() : applicationFolder(), text_));
}

bool CPath::IsValid() const
{
    return hasValidPathCharacters(text_);
}

} // namespace zephora
