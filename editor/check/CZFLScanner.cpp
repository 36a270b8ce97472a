/*
 * Runs the rules that are switched on over a mode and adds up how many fail. checkMode() judges
 * the mode as a whole, then hands each channel to countErrors(), and leaves the sum in the mode;
 * checkLibraryFile() puts loading and saving around this. Only the counts are kept, while the
 * texts that the rules write are dropped.
 */
#include "editor/check/CZFLScanner.h"

#include "editor/check/CheckRules.h"
#include "editor/formats/LibraryFile.h"
#include "editor/model/CLibZFL.h"

#include <algorithm>

namespace zephora {
namespace {

struct NumberedOption
{
    int index;
    bool CheckOptions::*option;
};

// Peers know the RGB option under two numbers.
constexpr NumberedOption kNumberedOptions[] = {
    {0, &CheckOptions::multiPresetOption},   {1, &CheckOptions::defaultPresetOption},
    {2, &CheckOptions::similarPresetOption}, {3, &CheckOptions::emptyChannelOption},
    {4, &CheckOptions::emptyNameOption},     {5, &CheckOptions::presetTypeOption},
    {6, &CheckOptions::rgbOption},           {7, &CheckOptions::rgbOption},
    {8, &CheckOptions::cmyOption},           {9, &CheckOptions::relatedChannelOption},
    {10, &CheckOptions::microChannelOption}, {11, &CheckOptions::beamAngleOption},
    {12, &CheckOptions::undefPresetOption},  {13, &CheckOptions::targetChannelOption},
    {14, &CheckOptions::presetIconsOption},  {15, &CheckOptions::twoPresetsMasterOption},
    {16, &CheckOptions::shutterOpenOption},  {19, &CheckOptions::linearPresetOption},
};

int countErrors(const CheckOptions& on, const CZFLMode& mode, const CZFLChannel& channel)
{
    QString message;
    // Fresh for each channel: a finding left over from the one before would make this one fail
    // too.
    SimilarGroups groups;
    PresetList withoutTarget;
    int errors = 0;
    // An empty channel would fail the default preset rule as well, so that rule runs only if the
    // channel holds something or the rule for empty channels is off.
    if (on.emptyChannelOption && isEmptyChannel(channel, message)) {
        ++errors;
    } else {
        errors += on.defaultPresetOption && !checkDefaultPreset(channel, message);
        errors += on.similarPresetOption && findSimilarPresets(channel, groups, message);
    }
    errors += on.emptyNameOption && isEmptyName(channel, message);
    errors += on.presetTypeOption && !checkPresetType(channel, message);
    errors += on.relatedChannelOption && !checkRelatedChannel(mode, channel, message);
    errors += on.microChannelOption && !checkMicroChannel(mode, channel, message);
    errors += on.targetChannelOption && !checkTargetChannels(channel, withoutTarget, message);
    return errors;
}

} // namespace

void CZFLScanner::setOptionByIndex(int index, bool value)
{
    // The table has no row for 17 and 18, so these change nothing.
    for (const NumberedOption& numbered : kNumberedOptions)
        if (numbered.index == index) this->*numbered.option = value;
}

bool CZFLScanner::checkMode(CZFLMode& mode) const
{
    QString message;
    // Starts anew, so that a repeated check doesn't add to the last result. Each failing rule then
    // adds 1, and a rule that is off isn't run and adds 0.
    mode.errorCount = 0;
    mode.errorCount += rgbOption && !checkRgbNorm(mode, message);
    mode.errorCount += cmyOption && !checkCmyNorm(mode, message);
    for (const auto& channel : mode.channels)
        mode.errorCount += countErrors(*this, mode, *channel);
    return mode.errorCount == 0;
}

bool CZFLScanner::checkLibraryFile(const QString& path) const
{
    CLibZFL fixture;
    bool converted = false;
    if (!loadZfl2File(fixture, path, &converted)) return false;
    const bool passed =
        std::all_of(fixture.modes.begin(), fixture.modes.end(), [this](const auto& mode) { return checkMode(*mode); });
    // The outcome of the check doesn't matter here: a file with failing modes is saved too.
    if (!converted) saveZfl2File(fixture, path);
    return passed;
}

} // namespace zephora
