#include "editor/support/paths/CFilePath.h"

#include "editor/support/paths/CDirectoryPath.h"
#include "editor/support/paths/PathText.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>

namespace zephora {

CFilePath::CFilePath(const QString& text) : CPath(normalizeFilePath(text)) {}

CFilePath::CFilePath(const CDirectoryPath& folder, const QString& text) : CPath(joinPath(folder.text(), text)) {}

bool CFilePath::IsValid() const
{
    return CPath::IsValid() && !text().endsWith('\\');
}

bool CFilePath::Remove() const
{
    return !hasParentReference(text()) && (!Exists() || QFile::remove(nativePath()));
}

bool CFilePath::Exists() const
{
    return QFileInfo::exists(nativePath());
}

QString CFilePath::GetDirectoryText() const
{
    return text().left(qMax(text().lastIndexOf('\\'), text().lastIndexOf('/')) + 1);
}

CDirectoryPath CFilePath::GetDirectory() const
{
    return CDirectoryPath(GetDirectoryText());
}

CFilePath getModuleFilePath()
{
    return CFilePath(QCoreApplication::applicationFilePath());
}

CFilePath findFileInModuleFolder(const QString& stored)
{
    return getModuleFolder().FindFile(stored);
}

} // namespace zephora
