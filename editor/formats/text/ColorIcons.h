// Text libraries can give a colour by one of the plain icons "cs_*.ico" in "Zephora\icon". GUI thread only.
#pragma once

#include "editor/support/ColorRef.h"

#include <QString>

namespace zephora {

// The colour of the top-left pixel of an icon; white if it can't be loaded.
ColorRef iconCornerColor(const QString& icon);

// The name of the colour icon that comes nearest; empty if there is none. The folder is read once.
QString nearestColorIcon(ColorRef color);

} // namespace zephora
