// Takes a fixture's library file into the folder "_Imported" of the library. The library editor's reader judges it, so
// what that program refuses to open is refused here as well. GUI thread.
#pragma once

#include <QString>

class QWidget;

// Asks before it replaces a file, and tells the user what is in the way. Returns the file in the library, also if the
// chosen one is there already; empty if nothing was imported.
QString importLibrary(const QString& source, QWidget* parent);
