/*
 * Turns a list of check errors into text for the user, with a title and mostly a recommendation
 * for each. checkReport looks up the advice for the channel type once, then passes it to explain
 * for each error. explain picks the title and either a fixed recommendation or the matching field
 * of the advice, and entry lays out the two. The order of the errors is kept, and an error listed
 * twice is explained twice.
 */
#include "editor/model/CheckReport.h"

#include "editor/support/Words.h"

namespace zephora {
namespace {

using E = ChannelErrorType;
using T = ChannelType;

// What is recommended for a channel type, by error; null where nothing is.
struct Advice
{
    ChannelType type;
    const char* defaultPreset;
    // Used for two errors: a channel without presets and a channel that lacks a preset of its
    // type.
    const char* missingPreset;
    const char* target = nullptr;
    const char* relatedChannel = nullptr;
    const char* linear = nullptr;
};

constexpr char kFirstRotation[] = "rotation off or first rotation preset";
constexpr char kAddRotation[] = "add a rotation preset";
constexpr char kRotationTarget[] = "set target channel to the rotation preset";
constexpr char kAddIndex[] = "add an indexation preset";
constexpr char kIndexTarget[] = "set target channel to the indexation preset";

// The continuous types, such as Pan and Red, have no row. Columns are filled by position, so a
// type without a target recommendation needs {} there before a later column can be given, as the
// Dimmer row shows.
constexpr Advice kAdvice[] = {
    {T::Undef, "first preset", "add an undef preset"},
    {T::RollerY, "roller y preset", "add a roller Y preset"},
    {T::Color, "white color", "add a color preset"},
    {T::ColorRot, kFirstRotation, kAddRotation, kRotationTarget, "add a color channel"},
    {T::Dimmer, "dimmer linear", "add a dimmer preset", {}, {}, "switch dimmer preset to dimmer fix preset"},
    {T::Gobo, "gobo Open", "add a gobo preset"},
    {T::GoboRot, kFirstRotation, kAddRotation, kRotationTarget, "add a gobo channel"},
    {T::GoboIndex, "index", kAddIndex, kIndexTarget, "add a gobo channel"},
    {T::Shake, "rotation off or gobo shake", "add a shake preset", "set target channel to the shake preset"},
    {T::GoboWheelRot, kFirstRotation, kAddRotation, kRotationTarget, "add a gobo channel"},
    {T::Iris, "iris linear", "add a iris preset", {}, {}, "switch iris preset to iris fix preset"},
    {T::Zoom, "zoom linear", "add a zoom preset", {}, {}, "switch zoom preset to zoom fix preset"},
    {T::Shutter, "shutter open", "add a shutter preset"},
    {T::Focus, "focus linear", "add a focus preset", {}, {}, "switch focus preset to focus fix preset"},
    {T::Frost, "frost linear", "add a frost preset", {}, {}, "switch frost preset to frost fix preset"},
    {T::Speed,
     "speed linear",
     "add a speed preset",
     "set target channel to speed preset",
     {},
     "switch speed preset to speed fix preset"},
    {T::Prism, {}, "add a prism preset"},
    {T::PrismRot, kFirstRotation, kAddRotation, kRotationTarget, "add a prism channel"},
    {T::PrismIndex, "index", kAddIndex, kIndexTarget, "add a prism channel"},
    {T::Lamp, "lamp on", "add a lamp preset"},
    {T::Filter, "filter linear", "add a filter preset", {}, {}, "switch filter preset to filter fix"},
    {T::Smoke, "smoke linear", "add a smoke preset", {}, {}, "switch smoke preset to smoke fix preset"},
};

Advice adviceFor(ChannelType type)
{
    for (const Advice& advice : kAdvice)
        if (advice.type == type) return advice;
    // Not an error: errors whose recommendation does not depend on the type are still explained in
    // full, and the others lose only the recommendation.
    return {type, nullptr, nullptr};
}

QString entry(const QString& title, const char* recommendation)
{
    // Without a recommendation the title is followed by an empty line, so an entry has the same
    // number of lines either way. For an Undef channel without presets, the second line is a tab
    // and "-recommended : add an undef preset".
    return title + '\n' + (recommendation ? QString("\t-recommended : ") + recommendation : QString()) + '\n';
}

QString explain(ChannelErrorType error, const Advice& advice)
{
    // There is no default case, so that a compiler which warns about unhandled enumerators can
    // point out a new error here.
    switch (error) {
    case E::DefaultPresetMissing:
        return entry(getWordText(Word::DefaultPresetMissing), advice.defaultPreset);
    case E::SimilarPresets:
        // Has no text of its own; checkReport still adds its line break, so the error shows up as
        // an empty line.
        return {};
    case E::EmptyChannel:
        return entry(getWordText(Word::EmptyChannel), advice.missingPreset);
    case E::EmptyName:
        return entry(getWordText(Word::EmptyName), "channel name can't be empty");
    case E::UndefPreset:
        return entry("Undef preset found", "check the undef preset type");
    case E::TargetChannelMissing:
        return entry("Missing target channel", advice.target);
    case E::MasterChannelMissing:
        return entry("Master channel missing", "define a master channel for the channel");
    case E::PresetTypeMissing:
        return entry("Preset of channel type missing", advice.missingPreset);
    case E::ShutterOpenPresetMissing:
        return entry("Shutter open preset missing", "add a shutter open preset");
    case E::BeamAngleTooHigh:
        return entry("Beam angle is too high", "check the preset beam angle");
    case E::IconNotFound:
        return entry("Icon not found", "check your icon folder");
    case E::RelatedChannelMissing:
        return entry("Channel missing", advice.relatedChannel);
    case E::RgbChannelMissing:
        return entry("Missing R/G/B channel", "add missing RGB channels");
    case E::CmyChannelMissing:
        return entry("Missing C/M/Y channel", "add missing CMY channels");
    case E::MicroChannelIndexError:
        return entry("Error in micro channel index", "redo MSB and LSB channel");
    case E::LinearPresetSameStartEnd:
        return entry("Linear preset with same dmx start and dmx stop values", advice.linear);
    }
    // Reached only by a number outside the enumeration.
    return {};
}

} // namespace

QString checkReport(ChannelType type, const QVector<ChannelErrorType>& errors)
{
    if (errors.isEmpty()) return "No error";
    const Advice advice = adviceFor(type);
    QString report;
    // entry already ends its text with a line break, so this second one leaves an empty line
    // between two errors.
    for (const ChannelErrorType error : errors)
        report += explain(error, advice) + '\n';
    return report;
}

} // namespace zephora
