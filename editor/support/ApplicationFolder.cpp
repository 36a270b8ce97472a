#include "editor/support/ApplicationFolder.h"

#include <QCoreApplication>
#include <QDir>

namespace zephora {
namespace {

QString& chosenFolder()
{
    static QString folder;
    return folder;
}

} // namespace

QString applicationFolder()
{
    return chosenFolder().isEmpty() ? QCoreApplication::applicationDirPath() : chosenFolder();
}

void setApplicationFolder(const QString& folder)
{
    chosenFolder() = folder.isEmpty() ? folder : QDir(folder).absolutePath();
}

} // namespace zephora
