/*
 * Resets a fixture type to its defaults, empties its modes, and fills in its icon and links.
 */
#include "editor/model/CLibZFL.h"

#include "editor/model/ChannelLinks.h"

namespace zephora {

void CLibZFL::resetProperties(bool alsoFreeModes)
{
    CLibZFL fresh;
    // The assignment replaces every field, so modes that are to survive must move out first.
    if (!alsoFreeModes) fresh.modes = std::move(modes);
    *this = std::move(fresh);
}

void CLibZFL::freeModes()
{
    modes.clear();
    currentMode = 0;
}

void CLibZFL::setDefaultIcon()
{
    if (icon.isEmpty()) icon = genericFixtureIcon(fixtureType);
}

void CLibZFL::resolveLinks()
{
    for (const auto& mode : modes)
        zephora::resolveLinks(*mode);
}

} // namespace zephora
