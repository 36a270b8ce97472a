/*
 * Runs the enabled rules over one mode with two results: a tree of texts for the checker, and
 * error marks on the channels. findInMode clears the old marks, looks at the colour mixes of the
 * whole mode, and then puts the preset groups of each channel through a GroupCheck. The rules
 * themselves are separate functions; the code here decides which of them apply to which group,
 * with what text and in what order.
 */
#include "editor/dialogs/checker/ModeFindings.h"

#include "editor/check/CZFLScanner.h"
#include "editor/check/CheckRules.h"
#include "editor/model/CMode.h"
#include "editor/model/TypePresets.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/Words.h"

namespace zephora {
namespace {

using Error = ChannelErrorType;
using F = PresetFunction;
using Findings = std::vector<Finding>;

// Gives the display names that are listed as details under a missing preset type. A type that is
// neither named here nor has a table row gets an empty list.
Findings acceptedFunctions(ChannelType type)
{
    // These are listed in an order of their own, the others by number.
    std::vector<F> functions;
    if (type == ChannelType::Shutter)
        functions = {F::ShutterClosed, F::Flash, F::ShutterOpen, F::Strobe, F::StrobeOff, F::BlackoutMoving};
    else if (type == ChannelType::Speed)
        functions = {F::Speed, F::SpeedFix, F::SpeedTracking};
    else if (type == ChannelType::Lamp)
        functions = {F::LampOff, F::LampOn, F::LampReset};
    else if (const TypePresets* const row = typePresets(type))
        for (int number = 0; number < kPresetFunctionCount; ++number)
            if (row->accepted.contains(F(number))) functions.push_back(F(number));

    Findings names;
    for (const F function : functions)
        names.push_back({presetFunctionDisplayName(function)});
    return names;
}

// Asked only when checkRelatedChannel has failed. The comparison relies on the order of
// ChannelType: PrismRot and whatever is declared after it count as prism, and the rest, apart from
// ColorRot, as gobo. A new type has to be placed accordingly.
Word::Id missingWheel(ChannelType type)
{
    if (type == ChannelType::ColorRot) return Word::ColorChannelMissing;
    return type >= ChannelType::PrismRot ? Word::PrismChannelMissing : Word::GoboChannelMissing;
}

// The findings on one preset group of a channel, in the order in which the tree lists them.
class GroupCheck
{
public:
    // Whether this is the first group is told by address, so the caller must pass the channel
    // itself as the group, not a copy.
    GroupCheck(const CMode& mode, CChannel& channel, CChannel& group, const CheckOptions& options)
        : mode_(mode), channel_(channel), group_(group), options_(options), isFirstGroup_(&channel == &group)
    {
    }

    // Meant for one call per object, since the findings are moved out at the end. The rules answer
    // in opposite senses: those named "check" return true if all is well, those named "is" or
    // "find" return true if there is something to report.
    Findings run(int beamOpening)
    {
        // Kept for the default preset rule below, which would otherwise report the same empty
        // group a second time. If the rule for empty channels is off, this is false and the
        // default preset rule does run.
        const bool isEmpty = options_.emptyChannelOption && isEmptyChannel(group_, message_);
        if (isEmpty) add(Error::EmptyChannel, getWordText(Word::EmptyChannel));
        if (isFirstGroup_) checkMaster();
        if (!isEmpty && options_.defaultPresetOption && !checkDefaultPreset(group_, message_))
            add(Error::DefaultPresetMissing, getWordText(Word::DefaultPresetMissing));
        if (isFirstGroup_ && options_.shutterOpenOption && !checkShutterOpenPreset(group_, message_))
            add(Error::ShutterOpenPresetMissing, "Shutter open preset missing");
        // Bypasses add(), so this finding appears in the tree but leaves no error on the channel.
        if (options_.multiPresetOption && isMultiPresetChannel(group_, message_))
            findings_.push_back({getWordText(Word::MultiPreset)});
        if (options_.undefPresetOption && !checkUndefPresets(group_, message_))
            add(Error::UndefPreset, "Undef preset found");
        // This rule looks into both groups.
        if (options_.presetTypeOption && !checkPresetType(channel_, message_))
            add(Error::PresetTypeMissing, getWordText(Word::MissingPresetType), acceptedFunctions(group_.type));
        if (isFirstGroup_ && options_.emptyNameOption && isEmptyName(group_, message_))
            add(Error::EmptyName, getWordText(Word::EmptyName));
        // The group's own type decides here, so a second group can lack a wheel that the first one
        // doesn't need.
        if (options_.relatedChannelOption && !checkRelatedChannel(mode_, group_, message_))
            add(Error::RelatedChannelMissing, getWordText(missingWheel(group_.type)));
        checkPair();
        checkSimilarPresets();
        checkEachPreset();
        if (isFirstGroup_ && options_.beamAngleOption && isBeamAngleTooHigh(group_, beamOpening, message_))
            add(Error::BeamAngleTooHigh, "Beam angle is too high");
        if (options_.linearPresetOption && !checkLinearPresets(group_, message_))
            add(Error::LinearPresetSameStartEnd, "Linear preset with same dmx start and dmx stop values");
        return std::move(findings_);
    }

private:
    // What is found in a second group shows in the tree only.
    void add(Error error, const QString& text, Findings details = {})
    {
        if (isFirstGroup_) channel_.addError(error);
        findings_.push_back({text, std::move(details)});
    }

    // Called for the first group only, so add() marks the channel; the second group is marked here
    // as well if there is one.
    void checkMaster()
    {
        if (!options_.twoPresetsMasterOption || checkTwoPresetsMaster(channel_, message_)) return;
        add(Error::MasterChannelMissing, "Master channel missing");
        if (channel_.secondGroup()) channel_.secondGroup()->addError(Error::MasterChannelMissing);
    }

    // The other half of the pair is marked too, even when add() marks nothing because this is a
    // second group. partner16 may be null, for a half without a partner. The cast takes for
    // granted that the partner is a CChannel, like the channels of the mode.
    void checkPair()
    {
        if (!options_.microChannelOption || checkMicroChannel(mode_, group_, message_)) return;
        add(Error::MicroChannelIndexError, "Error in micro channel index");
        if (group_.partner16) static_cast<CChannel*>(group_.partner16)->addError(Error::MicroChannelIndexError);
    }

    void checkSimilarPresets()
    {
        SimilarGroups groups;
        if (!options_.similarPresetOption || !findSimilarPresets(group_, groups, message_)) return;
        Findings names;
        for (const CZFLSimilarPresets& similar : qAsConst(groups)) {
            // A finding without text makes a blank row between two groups: {A, B} and {C, D} are
            // listed as A, B, blank, C, D.
            if (!names.empty()) names.push_back({});
            for (const CZFLPreset* preset : similar)
                names.push_back({preset->name});
        }
        add(Error::SimilarPresets, getWordText(Word::SimilarPreset), std::move(names));
    }

    // Both rules fill a list with the presets that fail, and each of these becomes a finding of
    // its own. If an option is off, its list stays empty and its loop adds nothing.
    void checkEachPreset()
    {
        PresetList withoutTarget;
        if (options_.targetChannelOption) checkTargetChannels(group_, withoutTarget, message_);
        for (const CZFLPreset* preset : qAsConst(withoutTarget))
            add(Error::TargetChannelMissing, preset->name + " : Missing target channel");

        PresetList withoutIcon;
        if (options_.presetIconsOption) checkPresetIcons(group_, withoutIcon, applicationFolder(), message_);
        for (const CZFLPreset* preset : qAsConst(withoutIcon))
            add(Error::IconNotFound, preset->name + " : Icon not found");
    }

    // Borrowed for the length of one run. For a first group, channel_ and group_ are the same
    // object.
    const CMode& mode_;
    CChannel& channel_;
    CChannel& group_;
    const CheckOptions& options_;
    const bool isFirstGroup_;
    QString message_; // the rules' own texts, which the tree doesn't show
    Findings findings_;
};

// Also reaches second groups that are switched off. The check skips those, so errors from the time
// when they were in use would otherwise stay.
void clearErrors(CMode& mode)
{
    for (int i = 0; i < mode.channelCount(); ++i)
        for (CChannel* group = &mode.channel(i); group; group = group->secondGroup())
            group->errors.clear();
}

// These rules concern the mode as a whole, so their findings stand beside those of the channels
// and have no details. A missing colour has no channel to mark, so the colours that are present
// take the error: if Blue is missing, Red and Green are marked.
Findings checkColorMixes(CMode& mode, const CheckOptions& options)
{
    Findings findings;
    const auto add = [&](Error error, const char* text, EnumSet<ChannelType> types) {
        findings.push_back({text});
        for (int i = 0; i < mode.channelCount(); ++i)
            if (types.contains(mode.channel(i).type)) mode.channel(i).addError(error);
    };
    using T = ChannelType;
    QString message;
    if (options.rgbOption && !checkRgbNorm(mode, message))
        add(Error::RgbChannelMissing, "Missing R/G/B channel", {T::Red, T::Green, T::Blue});
    if (options.cmyOption && !checkCmyNorm(mode, message))
        add(Error::CmyChannelMissing, "Missing C/M/Y channel", {T::Cyan, T::Magenta, T::Yellow});
    return findings;
}

} // namespace

std::vector<Finding> findInMode(CMode& mode, const CheckOptions& options, int beamOpening)
{
    // Returned as a finding, so that an empty mode doesn't pass the check. It has no channels
    // whose errors would need clearing.
    if (mode.channels.empty()) return {{getWordText(Word::EmptyMode)}};
    clearErrors(mode);
    Findings findings = checkColorMixes(mode, options);
    for (int i = 0; i < mode.channelCount(); ++i) {
        CChannel& channel = mode.channel(i);
        const auto check = [&](CChannel& group, const char* suffix) {
            Findings details = GroupCheck(mode, channel, group, options).run(beamOpening);
            // A channel is listed only if it has details, so an empty result means that no enabled
            // rule found anything; callers rely on this.
            if (!details.empty()) findings.push_back({channel.name + suffix, std::move(details)});
        };
        check(channel, channel.twoPresets ? " (1st channel) :" : " :");
        // A second group that is switched off isn't saved.
        if (channel.twoPresets && channel.secondGroup()) check(*channel.secondGroup(), " (2nd channel) :");
    }
    return findings;
}

} // namespace zephora
