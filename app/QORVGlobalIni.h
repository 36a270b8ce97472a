// The program's settings file, "_global.ini" beside the program. Made where it is needed and let go at once: what was
// written is on the disk when the object ends.
#pragma once

#include <QSettings>

class QORVGlobalIni : public QSettings
{
public:
    QORVGlobalIni();

    static QString path();
    // Another folder than the program's, for tests; empty for the program's own.
    static void setFolder(const QString& folder);
};
