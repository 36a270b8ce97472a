/*
 * Finds the help text of a preset function, and converts between channel types and their places in
 * the palette. The two conversions count differently: the list puts eight single channels before
 * the rows, so list position 8 is palette row 0. channelTypeFromListPos takes a list position,
 * while channelStyleIndex returns a row.
 */
#include "editor/context/CatalogueLookups.h"

#include "editor/support/Words.h"

namespace zephora {
namespace {

using Function = PresetFunction;

struct HelpText
{
    Function first;
    Function last;
    Word::Id word;
};

// Ranges include both ends and rest on the order of the values in PresetFunction, so a function
// inserted between a first and its last gets that row's text. The first matching row wins.
constexpr HelpText kHelpTexts[] = {
    {Function::ColorRotation, Function::ColorRotation, Word::HelpColorRotation},
    {Function::Dimmer, Function::DimmerFix, Word::HelpDimmer},
    {Function::DimmerPulse, Function::DimmerPulse, Word::HelpDimmerPulse},
    {Function::GoboRotation, Function::GoboRotation, Word::HelpGoboRotation},
    {Function::GoboIndex, Function::GoboIndex, Word::HelpGoboIndex},
    {Function::GoboShake, Function::GoboShake, Word::HelpGoboShake},
    {Function::GoboWheelRotation, Function::GoboWheelRotation, Word::HelpGoboWheelRotation},
    {Function::Iris, Function::IrisFix, Word::HelpIris},
    {Function::IrisPulse, Function::IrisPulse, Word::HelpIrisPulse},
    {Function::Zoom, Function::ZoomFix, Word::HelpZoom},
    {Function::Strobe, Function::Flash, Word::HelpStrobe},
    {Function::Focus, Function::FocusFix, Word::HelpFocus},
    {Function::Frost, Function::FrostFix, Word::HelpFrost},
    {Function::Speed, Function::SpeedFix, Word::HelpSpeed},
    {Function::PrismRotation, Function::PrismIndex, Word::HelpPrismRotation},
    {Function::Filter, Function::FilterFix, Word::HelpFilter},
    {Function::RollerRotation, Function::RollerRotation, Word::HelpRoller},
    {Function::Smoke, Function::SmokeFix, Word::HelpSmoke},
    {Function::FrostPulse, Function::FrostPulse, Word::FrostPulse},
};

// The channel-type list starts with the single channels that the rows "CMY", "RGB" and "Pan / Tilt" are made of.
constexpr ChannelType kComponents[] = {ChannelType::Yellow, ChannelType::Magenta, ChannelType::Cyan, ChannelType::Blue,
                                       ChannelType::Green,  ChannelType::Red,     ChannelType::Tilt, ChannelType::Pan};
constexpr int kComponentCount = int(std::size(kComponents));
constexpr int kWhiteAmberRow = 26;

bool hasNumberedRow(ChannelType type)
{
    return type >= ChannelType::RollerX && type <= ChannelType::Smoke;
}

} // namespace

QString effectHelpText(PresetFunction function)
{
    for (const HelpText& row : kHelpTexts)
        if (function >= row.first && function <= row.last) return getWordText(row.word);
    return {};
}

ChannelType channelTypeFromListPos(int position)
{
    // A listPosition of -8 arrives here as 0 and gives Yellow; -1 arrives as 7 and gives Pan.
    if (position >= 0 && position < kComponentCount) return kComponents[position];
    const int row = position - kComponentCount;
    if (row == kWhiteAmberRow) return ChannelType::WhiteAmber;
    // Rows count from 0 and the numbered types from 1: position 10 is row 2, which stands for the
    // type with value 3 if that has a numbered row.
    const auto type = ChannelType(row + 1);
    return hasNumberedRow(type) ? type : ChannelType::Undef;
}

int channelStyleIndex(ChannelType type)
{
    // WhiteAmber has a fixed row, so it is settled before the arithmetic.
    if (type == ChannelType::WhiteAmber) return kWhiteAmberRow;
    return hasNumberedRow(type) ? int(type) - 1 : 0;
}

} // namespace zephora
