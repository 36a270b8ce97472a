/*
 * Keeps a document's path and modified flag, and emits stateChanged for listeners that display
 * them.
 */
#include "editor/context/DocumentBase.h"

#include <QFileInfo>

namespace zephora {

QString formatTimestamp(const QDateTime& time)
{
    return time.isValid() ? time.toLocalTime().toString("yyyy-MM-dd HH:mm:ss") : kNoDate;
}

void DocumentBase::setPathName(const QString& path)
{
    pathName_ = path;
    emit stateChanged();
}

QString DocumentBase::title() const
{
    return pathName_.isEmpty() ? QStringLiteral("Untitled") : QFileInfo(pathName_).fileName();
}

void DocumentBase::SetModifiedFlag(bool modified)
{
    // Setting the flag to its present value emits nothing, whereas setPathName emits on each call.
    if (modified == modified_) return;
    modified_ = modified;
    emit stateChanged();
}

} // namespace zephora
