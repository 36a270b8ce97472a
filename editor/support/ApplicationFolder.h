// The folder that holds "Zephora", "VistaneLibrary" and the settings. The editor never changes the working folder:
// every relative path of a library starts here.
#pragma once

#include <QString>

namespace zephora {

// The program's own folder unless another one was set; absolute, without a final slash.
QString applicationFolder();
// An empty text selects the program's folder again.
void setApplicationFolder(const QString& folder);

} // namespace zephora
