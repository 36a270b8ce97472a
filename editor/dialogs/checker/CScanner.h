// The options of the checker window, and its "Correct" command: the corrections of the library check, with those that
// need the editor's catalogues and channel templates.
#pragma once

#include "editor/check/CZFLScanner.h"

namespace zephora {

class CChannel;
class CDrawChannels;
struct PresetSite;

class CScanner : public CZFLScanner
{
public:
    // Repairs what the enabled rules find in the strip's current mode, and refreshes the strip.
    void correct(CDrawChannels& strip) const;

    // Inserts the catalogue's usual preset for the type of the site's channel. Returns false if there is none.
    static bool proposeDefaultPreset(const PresetSite& site);
    // Insert the colours that a mix lacks, named and numbered like channels from the effect palette.
    static bool completeRgbInView(CDrawChannels& strip);
    static bool completeCmyInView(CDrawChannels& strip);

private:
    void correctGroup(const PresetSite& site, bool isFirstGroup) const;
};

} // namespace zephora
