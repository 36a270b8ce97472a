#pragma once

#include "KorDevices/KorUsb/bront2/ButtonSettings.h"

#include <cstddef>
#include <cstdint>

// What a rising edge at the panel's input does. The numbers are those of the device.
enum class PortFunction : std::uint8_t { Disabled, Toggle, Next, NextOrOff, TurnOn, TurnOff, Port1 };

// The state machine of a Bront2 panel as it lies in the parameter block: a row for each event (short touch, touch and
// hold, two of the firmware's own, the input) that gives for each mode the mode that follows; then timing words, and
// flags that say from which of sixteen templates it was made. A view of the block, which must outlive it.
class ModeProgram
{
public:
    static constexpr std::size_t kSize = 188;
    // This word, like the hold time, has a setting item of its own: encoding leaves it alone.
    static constexpr std::size_t kSwitchOnSceneOffset = 186;

    explicit ModeProgram(std::uint8_t* record) : record(record) {}

    // False for a program that was not made from one of the templates.
    bool isRecognised() const;

    // Of a program that is not recognised, only the power-up mode is read.
    void decodeButtonSettings(ButtonSettings& settings) const;
    // For panels with one touch button and an input.
    void encodeButtonSettings(const ButtonSettings& settings, PortFunction port);

    // The same for the panel with a key for each action, which knows no gestures.
    void decodeKeySettings(ButtonSettings& settings) const;
    void encodeKeySettings(const ButtonSettings& settings);

private:
    std::uint8_t* row(int event) const;
    unsigned flags() const;
    void writeTemplate(const ButtonSettings& settings);
    void encodePort(PortFunction port, PlayMode switchOnMode);

    std::uint8_t* const record;
};
