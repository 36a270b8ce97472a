// The library check: one switch per rule, and the check of a whole mode or file. The rules themselves are in
// CheckRules.h, and what repairs their findings is in Corrections.h.
#pragma once

#include <QString>

namespace zephora {

class CZFLMode;

struct CheckOptions
{
    bool multiPresetOption = true;
    bool defaultPresetOption = true;
    bool similarPresetOption = true;
    bool emptyChannelOption = true;
    bool emptyNameOption = true;
    bool presetTypeOption = true;
    bool rgbOption = true;
    bool cmyOption = true;
    bool microChannelOption = true;
    bool relatedChannelOption = true;
    bool beamAngleOption = true;
    bool undefPresetOption = true;
    bool targetChannelOption = true;
    bool presetIconsOption = true;
    bool twoPresetsMasterOption = true;
    bool shutterOpenOption = true;
    bool linearPresetOption = true;
};

class CZFLScanner : public CheckOptions
{
public:
    virtual ~CZFLScanner() = default;

    // Sets an option by the number that a peer program sends. Unknown numbers are ignored.
    void setOptionByIndex(int index, bool value);

    // Runs the enabled rules that concern the structure of a mode and counts the failures in its errorCount. Returns
    // true if there are none.
    bool checkMode(CZFLMode& mode) const;

    // Checks every mode of a library file. A ".zfl2" file is then saved again; a text library is left as it is.
    // Returns false if the file can't be read or a mode fails.
    bool checkLibraryFile(const QString& path) const;
};

} // namespace zephora
