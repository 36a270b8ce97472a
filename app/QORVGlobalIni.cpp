/*
 * The path is worked out when an object is made, so a new folder reaches only the objects made
 * after it.
 */
#include "app/QORVGlobalIni.h"

#include <QCoreApplication>

namespace {
QString g_folder;
}

QORVGlobalIni::QORVGlobalIni() : QSettings(path(), QSettings::IniFormat) {}

QString QORVGlobalIni::path()
{
    return (g_folder.isEmpty() ? QCoreApplication::applicationDirPath() : g_folder) + "/_global.ini";
}

void QORVGlobalIni::setFolder(const QString& folder)
{
    g_folder = folder;
}
