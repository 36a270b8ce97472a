/*
 * Tests channels and modes against the library rules and words each fault for the user. Most rules
 * work out one condition and pass it to require() or report(), which write the text only on a
 * fault. Rules that gather presets fill a list through collect() and derive both text and result
 * from its length. The lists hold pointers to the presets themselves, so that a correction can
 * work on what a rule has found.
 */
#include "editor/check/CheckRules.h"

#include "editor/check/PresetQueries.h"
#include "editor/model/CZFLMode.h"
#include "editor/model/TypePresets.h"
#include "editor/support/IconFiles.h"

#include <QStringList>

#include <algorithm>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// For a rule that returns true if all is well.
bool require(bool passed, QString& message, const char* text)
{
    // Assigning replaces earlier text. A caller that wants the texts of several rules must fetch
    // each one before it runs the next.
    if (!passed) message = text;
    return passed;
}

// For a rule that returns true on a finding.
bool report(bool found, QString& message, const char* text)
{
    if (found) message = text;
    return found;
}

// A channel that takes no presets may still hold some, from before its type was changed. Nobody sees them.
template <typename Predicate>
bool anyPreset(const CZFLChannel& channel, Predicate matches)
{
    return channel.takesPresets() && findPreset(channel, matches);
}

template <typename Predicate>
void collect(const CZFLChannel& channel, PresetList& list, Predicate matches)
{
    // The list is added to, not cleared, and its pointers hold only as long as the channel keeps
    // these presets.
    if (!channel.takesPresets()) return;
    for (const auto& preset : channel.presets)
        if (matches(*preset)) list += preset.get();
}

bool areAlike(const CZFLPreset& a, const CZFLPreset& b)
{
    // Testing one label for emptiness is enough: if only `b` has none, the labels differ anyway.
    // So a pair is excused only by two equal labels that aren't empty: "1" and "1" are, while "1"
    // and "2" or two empty ones aren't.
    return haveSameEffect(a, b) && a.name != b.name && (a.id.isEmpty() || a.id != b.id);
}

// The preset at `first` and those after it that are like it; empty if it belongs to the group of an earlier one.
CZFLSimilarPresets groupStartingAt(const CZFLChannel& channel, int first)
{
    CZFLPreset& preset = *channel.presets[first];
    CZFLSimilarPresets group;
    for (int i = 0; i < channel.presetCount(); ++i) {
        if (i == first || !areAlike(preset, *channel.presets[i])) continue;
        // An earlier preset that is alike has already started the group. If 0, 2 and 5 are alike,
        // 0 yields all three, and 2 and 5 yield nothing. Presets of one name aren't alike: with
        // "A", "B", "A" of the same effect and without labels, the only group is the first "A"
        // with "B".
        if (i < first) return {};
        if (group.isEmpty()) group += &preset;
        group += channel.presets[i].get();
    }
    return group;
}

bool occurEqually(const CZFLMode& mode, T a, T b, T c)
{
    // Two comparisons settle all three, and a mode without these colours passes with 0, 0, 0.
    return mode.countOfType(a) == mode.countOfType(b) && mode.countOfType(b) == mode.countOfType(c);
}

bool hasRgbNorm(const CZFLMode& mode)
{
    return occurEqually(mode, T::Red, T::Green, T::Blue);
}

bool hasCmyNorm(const CZFLMode& mode)
{
    return occurEqually(mode, T::Cyan, T::Magenta, T::Yellow);
}

bool checkFineHalf(const CZFLChannel& fine, const CZFLChannel* coarse, QString& message)
{
    constexpr char kMissing[] = "Missing LSB channel \n";
    // Must come first, as the lines below read the partner. After it, texts are appended, so a
    // wrong partner and a wrong index can be reported together.
    if (!require(coarse, message, kMissing)) return false;
    const bool matches = coarse->type == fine.type && coarse->msb;
    const bool indexRight = fine.index16 == coarse->index;
    if (!matches) message += kMissing;
    if (!indexRight) message += "MSB channel index is incorrect \n";
    return matches && indexRight;
}

bool checkCoarseHalf(const CZFLChannel& coarse, const CZFLChannel* fine, QString& message)
{
    const bool matches = require(fine && fine->type == coarse.type && fine->lsb, message, "Missing MSB channel \n");
    // The text for a missing partner is already written; this only keeps the next line from
    // reading through null.
    if (!fine) return false;
    // The partner was found through the coarse half's index16, so this tests that the link also
    // leads back.
    const bool indexRight = fine->index16 == coarse.index;
    if (!indexRight) message += "LSB channel index is incorrect \n";
    return matches && indexRight;
}

} // namespace

bool checkDefaultPreset(const CZFLChannel& channel, QString& message)
{
    // A channel that takes presets but has none fails here too.
    return require(!channel.takesPresets() || findPreset(channel, [](const CZFLPreset& p) { return p.isDefault; }),
                   message, "Default preset missing \n");
}

bool isMultiPresetChannel(const CZFLChannel& channel, QString& message)
{
    return report(channel.twoPresets, message, "Multi preset channel\n");
}

bool isEmptyChannel(const CZFLChannel& channel, QString& message)
{
    return report(channel.takesPresets() && channel.presets.empty(), message, "Empty channel\n");
}

bool isEmptyName(const CZFLChannel& channel, QString& message)
{
    return report(channel.name.isEmpty(), message, "Empty channel name\n");
}

bool checkShutterOpenPreset(const CZFLChannel& channel, QString& message)
{
    const bool needsOne = channel.type == T::Shutter && channel.takesPresets();
    return require(!needsOne || findFunction(channel, {F::ShutterOpen}), message, "Shutter open preset missing\n");
}

bool checkTwoPresetsMaster(const CZFLChannel& channel, QString& message)
{
    return require(!channel.twoPresets || channel.masterChannel, message, "Master not found \n");
}

bool checkLinearPresets(const CZFLChannel& channel, QString& message)
{
    // makeFixPreset() uses the same search, so it repairs the very preset that fails here.
    return require(!findLinearPresetWithoutRange(channel), message, "Error in preset linear\n");
}

bool checkUndefPresets(const CZFLChannel& channel, QString& message)
{
    const auto isUndefined = [](const CZFLPreset& preset) {
        // Either the name or the icon is enough to excuse a preset without function. On a channel
        // of type Undef all of them are excused.
        return preset.function == F::Undefined && preset.name != kNoFunction &&
               iconFileName(preset.icon) != kNoFunction;
    };
    return require(channel.type == T::Undef || !anyPreset(channel, isUndefined), message, "Undef preset found\n");
}

bool checkTargetChannels(const CZFLChannel& channel, PresetList& failing, QString& message)
{
    collect(channel, failing, [](const CZFLPreset& p) { return needsTarget(p.function) && !p.targetChannel; });
    // One line per preset: three failing ones give the text three times. Presets already in the
    // list would be counted as well.
    message += QStringLiteral("Target channel missing \n").repeated(failing.size());
    return failing.isEmpty();
}

bool checkPresetIcons(const CZFLChannel& channel, PresetList& failing, const QString& appFolder, QString& message)
{
    collect(channel, failing, [&appFolder](const CZFLPreset& preset) {
        // A preset without an icon has nothing to load, and the two colour functions pass whatever
        // their icon says.
        if (preset.icon.isEmpty() || preset.function == F::Color || preset.function == F::HalfColor) return false;
        return !isIconLoadable(appFolder, preset.icon);
    });
    message += QStringLiteral("Icon not found \n").repeated(failing.size());
    return failing.isEmpty();
}

bool checkPresetType(const CZFLChannel& channel, QString& message)
{
    if (!channel.takesPresets() || channel.type == T::Undef) return true;
    const TypePresets* const row = typePresets(channel.type);
    if (!row) return false;
    // Null unless the channel has two preset groups in use. A suitable preset in either group
    // satisfies the rule.
    const CZFLChannel* const second = channel.twoPresets ? channel.secondPresets.get() : nullptr;
    if (findFunction(channel, row->accepted) || (second && findFunction(*second, row->accepted))) return true;
    message = QString("Missing %1 preset \n").arg(row->acceptedText);
    return false;
}

bool isBeamAngleTooHigh(const CZFLChannel& channel, int limit, QString& message)
{
    const auto tooWide = [limit](const CZFLPreset& preset) {
        // The larger end counts, since a zoom may run from wide to narrow: with a limit of 30, a
        // range of 40 to 10 is reported. An angle equal to the limit passes.
        return isZoom(preset) && std::max(preset.paramMin, preset.paramMax) > limit;
    };
    return report(anyPreset(channel, tooWide), message, "Beam angle error\n");
}

bool findSimilarPresets(const CZFLChannel& channel, SimilarGroups& groups, QString& message)
{
    // Each preset gets its turn as the start of a group; groupStartingAt() returns an empty one
    // where the group is already known.
    for (int first = 0; first < channel.presetCount() && channel.takesPresets(); ++first)
        if (const CZFLSimilarPresets group = groupStartingAt(channel, first); !group.isEmpty()) groups.append(group);
    if (groups.isEmpty()) return false;

    QStringList lines;
    for (const CZFLSimilarPresets& group : qAsConst(groups)) {
        QStringList names;
        for (const CZFLPreset* preset : group)
            names += preset->name;
        lines += names.join(" = ") + '\n';
    }
    // Each line already ends with a break, so joining them leaves a blank line between groups: "A
    // = B", a blank line, "C = D".
    message = "Similar preset : \n" + lines.join('\n');
    return true;
}

bool checkRelatedChannel(const CZFLMode& mode, const CZFLChannel& channel, QString& message)
{
    // It is enough that the wheel's channel exists somewhere in the mode; its position doesn't
    // matter.
    switch (channel.type) {
    case T::ColorRot:
        return require(mode.indexOfType(T::Color) >= 0, message, "Missing color channel\n");
    case T::GoboRot:
    case T::GoboIndex:
    case T::Shake:
    case T::GoboWheelRot:
        return require(mode.indexOfType(T::Gobo) >= 0, message, "Missing gobo channel\n");
    case T::PrismRot:
    case T::PrismIndex:
        return require(mode.indexOfType(T::Prism) >= 0, message, "Missing prism channel\n");
    default:
        return true;
    }
}

bool checkMicroChannel(const CZFLMode& mode, const CZFLChannel& channel, QString& message)
{
    const CZFLChannel* const partner = mode.channelAt(channel.index16);
    // The fine flag is asked first, so a channel with both flags is judged as a fine one. A
    // channel with neither flag passes, whatever its index16 holds.
    if (channel.lsb) return checkFineHalf(channel, partner, message);
    return !channel.msb || checkCoarseHalf(channel, partner, message);
}

bool checkRgbNorm(const CZFLMode& mode, QString& message)
{
    return require(hasRgbNorm(mode), message, "Missing a channel in RGB norm\n");
}

bool checkCmyNorm(const CZFLMode& mode, QString& message)
{
    return require(hasCmyNorm(mode), message, "Missing a channel in CMY norm\n");
}

} // namespace zephora
