#include "KorDevices/KorUsb/bront2/ModeProgram.h"

#include "runtime/VAK_ByteOrder.h"

#include <algorithm>
#include <numeric>

namespace {

enum Event { ShortTouch, TouchAndHold, FirstOwnEvent, SecondOwnEvent, InputEdge, EventCount };

enum Flag : unsigned {
    NoOffState = 0x01,
    NoSceneMode = 0x02,
    NoDimmerMode = 0x04,
    NoColorMode = 0x08,
    GesturesSwapped = 0x40 // the short touch switches off, holding changes the mode
};
constexpr unsigned kKnownFlags = NoOffState | NoSceneMode | NoDimmerMode | NoColorMode | GesturesSwapped;

constexpr std::size_t kRowSize = 20;
constexpr std::size_t kModeCount = 3; // a row has the three modes first, then their three off states
constexpr std::size_t kHoldTimeOffset = 180;
constexpr std::size_t kFlagsOffset = 182;
constexpr std::size_t kPowerUpModeOffset = 184;
constexpr std::size_t kWordSize = 2;
constexpr std::uint8_t kNoTransition = 0xFF;

// Indexed by the four low flags. For each event and each PlayMode in turn: the mode that follows, or '-' for none.
constexpr const char* kTemplates[16][EventCount] = {
    {"201012-", "345012-", "012012-", "012012-", "345012-"}, {"201----", "012----", "012----", "012----", "012----"},
    {"2-00-2-", "3-50-2-", "0-20-2-", "0-20-2-", "3-50-2-"}, {"2-00-2-", "0-20-2-", "0-20-2-", "0-20-2-", "3-50-2-"},
    {"-21-12-", "-45-12-", "-12-12-", "-12-12-", "-45-12-"}, {"-21----", "-12----", "-12----", "-12----", "-12----"},
    {"--2--2-", "--5--2-", "--2--2-", "--2--2-", "--5--2-"}, {"--2--2-", "--2--2-", "--2--2-", "--2--2-", "--5--2-"},
    {"10-012-", "34-012-", "01-012-", "01-012-", "34-012-"}, {"10-----", "01-----", "01-----", "01-----", "01-----"},
    {"0--0---", "3--0---", "0--0---", "0--0---", "3--0---"}, {"0--0-2-", "0--0-2-", "0--0-2-", "0--0-2-", "3--0-2-"},
    {"-1--12-", "-4--12-", "-1--12-", "-1--12-", "-4--12-"}, {"-1-----", "-1-----", "-1-----", "-1-----", "-1-----"},
    {"---3---", "---3---", "---3---", "---3---", "---3---"}, {"0123457", "0123457", "0123457", "0120457", "0150457"},
};

// Behind the rows; the other words there are 0.
constexpr struct
{
    std::size_t offset;
    std::uint16_t value;
} kTimingWords[] = {{100, 500}, {102, 800}, {104, 500}, {140, 10}, {142, 800}, {144, 30}};

// Lets three states in a row lead to one mode.
void leadTo(std::uint8_t* states, PlayMode mode)
{
    std::fill_n(states, kModeCount, static_cast<std::uint8_t>(mode));
}

// Lets the states from `first` up to `end` stay as they are.
void stay(std::uint8_t* row, std::size_t first, std::size_t end)
{
    std::iota(row + first, row + end, static_cast<std::uint8_t>(first));
}

} // namespace

std::uint8_t* ModeProgram::row(int event) const
{
    return record + event * kRowSize;
}

unsigned ModeProgram::flags() const
{
    return static_cast<unsigned>(readLowByteFirst(record + kFlagsOffset, kWordSize));
}

bool ModeProgram::isRecognised() const
{
    return (flags() & ~kKnownFlags) == 0;
}

void ModeProgram::decodeKeySettings(ButtonSettings& settings) const
{
    const auto powerUpMode = static_cast<std::int16_t>(readLowByteFirst(record + kPowerUpModeOffset, kWordSize));
    settings.powerUpMode = static_cast<PlayMode>(powerUpMode);
    if (!isRecognised()) return;

    settings.onOffButton = flags() & NoOffState ? Gesture::Disabled : Gesture::TouchAndHold;
    settings.sceneModeEnabled = !(flags() & NoSceneMode);
    settings.dimmerModeEnabled = !(flags() & NoDimmerMode);
    settings.colorModeEnabled = !(flags() & NoColorMode);

    const std::uint8_t* afterOff = row(SecondOwnEvent) + kModeCount;
    const bool fixed = afterOff[0] < kModeCount && afterOff[0] == afterOff[1] && afterOff[0] == afterOff[2];
    settings.switchOnMode = fixed ? static_cast<PlayMode>(afterOff[0]) : PlayMode::Last;
}

void ModeProgram::decodeButtonSettings(ButtonSettings& settings) const
{
    decodeKeySettings(settings);
    if (!isRecognised()) return;
    const bool swapped = flags() & GesturesSwapped;
    if (swapped && settings.hasOffState()) settings.onOffButton = Gesture::ShortTouch;
    if (settings.enabledModes().size() == 1)
        settings.changeModeButton = Gesture::Disabled;
    else
        settings.changeModeButton = swapped ? Gesture::TouchAndHold : Gesture::ShortTouch;
}

void ModeProgram::writeTemplate(const ButtonSettings& settings)
{
    unsigned index = 0;
    if (!settings.hasOffState()) index |= NoOffState;
    if (!settings.sceneModeEnabled) index |= NoSceneMode;
    if (!settings.dimmerModeEnabled) index |= NoDimmerMode;
    if (!settings.colorModeEnabled) index |= NoColorMode;

    std::fill(record, row(EventCount), kNoTransition);
    for (int event = 0; event < EventCount; ++event)
        for (std::size_t state = 0; const char next = kTemplates[index][event][state]; ++state)
            if (next != '-') row(event)[state] = static_cast<std::uint8_t>(next - '0');

    std::fill(row(EventCount), record + kHoldTimeOffset, 0);
    for (const auto& word : kTimingWords)
        writeLowByteFirst(record + word.offset, kWordSize, word.value);
    writeLowByteFirst(record + kFlagsOffset, kWordSize, index);
    writeLowByteFirst(record + kPowerUpModeOffset, kWordSize, static_cast<std::uint16_t>(settings.powerUpMode));
}

void ModeProgram::encodeKeySettings(const ButtonSettings& settings)
{
    writeTemplate(settings);
    if (settings.switchOnMode == PlayMode::Last) return;
    for (const Event event : {ShortTouch, TouchAndHold, FirstOwnEvent, SecondOwnEvent})
        leadTo(row(event) + kModeCount, settings.switchOnMode);
}

void ModeProgram::encodeButtonSettings(const ButtonSettings& settings, PortFunction port)
{
    writeTemplate(settings);
    if (settings.switchOnMode != PlayMode::Last)
        for (const Event event : {ShortTouch, FirstOwnEvent, SecondOwnEvent})
            leadTo(row(event) + kModeCount, settings.switchOnMode);
    if (settings.onOffButton == Gesture::ShortTouch || settings.changeModeButton == Gesture::TouchAndHold) {
        record[kFlagsOffset] |= GesturesSwapped;
        std::swap_ranges(row(ShortTouch), row(ShortTouch) + kModeCount, row(TouchAndHold));
    }
    encodePort(port, settings.switchOnMode);
}

// The templates let the input toggle between on and off.
void ModeProgram::encodePort(PortFunction port, PlayMode switchOnMode)
{
    std::uint8_t* input = row(InputEdge);
    switch (port) {
    case PortFunction::Disabled:
    case PortFunction::Next:
    case PortFunction::Port1:
        stay(input, 0, kRowSize);
        break;
    case PortFunction::TurnOn:
        if (switchOnMode == PlayMode::Last)
            stay(input, 0, kModeCount);
        else
            leadTo(input, switchOnMode);
        break;
    case PortFunction::TurnOff:
        stay(input, kModeCount, 2 * kModeCount);
        break;
    default:
        break;
    }
}
