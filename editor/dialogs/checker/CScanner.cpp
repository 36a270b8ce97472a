/*
 * Repairs the current mode of a channel strip. The work goes from the whole mode down to single
 * preset groups: micro channel pairs, then missing colours, then each group through correctGroup,
 * and at last the links between channels. Earlier steps can add channels that later ones must
 * fill, so the order matters. A repair runs only if its option is on and the matching check
 * reports an error.
 */
#include "editor/dialogs/checker/CScanner.h"

#include "editor/check/Corrections.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/controls/presets/PendingPresets.h"
#include "editor/controls/presets/PresetEditing.h"
#include "editor/dialogs/checker/ModeFindings.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/TypePresets.h"

namespace zephora {
namespace {

// completeColorMix chooses the position and type of each channel to add; the lambda does the
// insertion and takes the name from the template of that type.
bool completeInView(CDrawChannels& strip, ChannelType first)
{
    CMode& mode = strip.currentMode();
    return completeColorMix(mode, first, [&](int position, ChannelType type) {
        insertChannel(mode, position, type, channelTemplate(listPositionOf(type)).name, strip.document().library);
    });
}

} // namespace

void CScanner::correct(CDrawChannels& strip) const
{
    strip.commitPendingEdits();
    CMode& mode = strip.currentMode();
    // An empty mode needs a test of its own: findInMode reports it as a finding, though there is
    // no channel to correct.
    if (mode.channels.empty() || findInMode(mode, *this, strip.document().library.beamOpening).empty()) return;

    strip.releaseChannels();
    QString message;
    // First, since a half that finds no other becomes a channel of its own, which counts in a colour mix and needs
    // presets.
    for (int i = 0; i < mode.channelCount() && microChannelOption; ++i)
        if (!checkMicroChannel(mode, mode.channel(i), message)) pairMicroChannel(mode, mode.channel(i));
    if (rgbOption && !checkRgbNorm(mode, message)) completeRgbInView(strip);
    if (cmyOption && !checkCmyNorm(mode, message)) completeCmyInView(strip);
    // The count is read on each pass and includes the channels inserted above, so these get their
    // presets and names too.
    for (int i = 0; i < mode.channelCount(); ++i) {
        CChannel& channel = mode.channel(i);
        correctGroup(strip.presetSite(channel), true);
        // A second group that is switched off is left alone, just as findInMode skips it.
        if (channel.twoPresets && channel.secondGroup()) correctGroup(strip.presetSite(*channel.secondGroup()), false);
    }
    // A preset of a second group may now aim at the group's holder, which stands for its channel.
    storeLinks(mode);
    resolveLinks(mode);
    strip.finishEdit();
}

// An empty group gets its default preset first, so that the later rules have something to work on.
// isFirstGroup keeps the name, shutter and beam angle rules to the group that stands for the
// channel itself.
void CScanner::correctGroup(const PresetSite& site, bool isFirstGroup) const
{
    CChannel& group = site.channel;
    QString message;
    if (emptyChannelOption && isEmptyChannel(group, message)) proposeDefaultPreset(site);
    // This also concerns channels that never have presets, such as Pan.
    if (isFirstGroup && emptyNameOption && isEmptyName(group, message)) setNameFromType(group);
    // Still empty if the option is off, or if the type takes no presets or has no default one.
    if (group.presets.empty()) return;

    if (defaultPresetOption && !checkDefaultPreset(group, message)) setDefaultPreset(group);
    if (undefPresetOption && !checkUndefPresets(group, message)) assignFunctionsFromIcons(group);
    if (SimilarGroups similar; similarPresetOption && findSimilarPresets(group, similar, message)) {
        nameSimilarGroups(group, similar);
        colorSimilarGroups(group);
    }
    if (isFirstGroup && shutterOpenOption && !checkShutterOpenPreset(group, message)) setShutterOpenDefault(group);
    // The check fills the list with the presets that fail, and only these are given a target.
    if (PresetList failing; targetChannelOption && !checkTargetChannels(group, failing, message))
        assignTargetChannels(site.mode, failing);
    const int beamOpening = site.document.library.beamOpening;
    if (isFirstGroup && beamAngleOption && isBeamAngleTooHigh(group, beamOpening, message))
        clampZoomToBeamOpening(group, beamOpening);
    if (linearPresetOption && !checkLinearPresets(group, message)) makeFixPreset(group);
}

bool CScanner::proposeDefaultPreset(const PresetSite& site)
{
    // A type that takes no presets counts as done. False is left for a type without a table row,
    // an entry beyond the end of its catalogue, or an insertion that fails.
    if (!site.channel.takesPresets()) return true;
    const TypePresets* const row = typePresets(site.channel.type);
    if (!row) return false;

    CCurPreset entry;
    // A negative group marks a row that brings its own function and name instead of pointing into
    // a catalogue.
    if (row->catalogueGroup < 0) {
        entry.kind = row->function;
        entry.name = row->name;
    } else {
        const auto family = PresetFamily(row->catalogueGroup);
        const QVector<CPresetParam>& catalogue = site.context.catalogues.presets(family);
        if (row->catalogueEntry >= catalogue.size()) return false;
        entry = {catalogue[row->catalogueEntry], family};
    }
    if (!insertPendingPresets(site, {entry}, -1, false)) return false;
    // The other values of such a channel may hold effects: macros that hide every mixed colour, a strobe, a gobo.
    using F = PresetFunction;
    constexpr EnumSet<F> kRestingAtZero{F::Color, F::ShutterOpen, F::Gobo, F::Prism, F::Undefined};
    // Follows the insertion, since it changes the preset in the channel and not the local entry.
    if (kRestingAtZero.contains(entry.kind)) site.channel.preset(0).dmxDefault = 0;
    return true;
}

bool CScanner::completeRgbInView(CDrawChannels& strip)
{
    return completeInView(strip, ChannelType::Red);
}

bool CScanner::completeCmyInView(CDrawChannels& strip)
{
    return completeInView(strip, ChannelType::Cyan);
}

} // namespace zephora
