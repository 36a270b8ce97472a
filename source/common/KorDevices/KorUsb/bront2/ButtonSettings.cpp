#include "KorDevices/KorUsb/bront2/ButtonSettings.h"

#include <algorithm>

namespace {

PlayMode offBefore(PlayMode mode)
{
    return static_cast<PlayMode>(static_cast<int>(mode) + static_cast<int>(PlayMode::OffNextDimmer));
}

void giveWay(Gesture& other, Gesture taken)
{
    if (other == Gesture::Disabled || taken == Gesture::Disabled) return;
    other = taken == Gesture::ShortTouch ? Gesture::TouchAndHold : Gesture::ShortTouch;
}

void keepAmong(PlayMode& mode, const std::vector<PlayMode>& choices)
{
    if (!choices.empty() && std::find(choices.begin(), choices.end(), mode) == choices.end()) mode = choices.front();
}

} // namespace

std::vector<PlayMode> ButtonSettings::enabledModes() const
{
    std::vector<PlayMode> modes;
    if (sceneModeEnabled) modes.push_back(PlayMode::Scene);
    if (colorModeEnabled) modes.push_back(PlayMode::Color);
    if (dimmerModeEnabled) modes.push_back(PlayMode::Dimmer);
    return modes;
}

std::vector<PlayMode> ButtonSettings::switchOnChoices() const
{
    std::vector<PlayMode> choices = enabledModes();
    if (choices.size() > 1) choices.insert(choices.begin(), PlayMode::Last);
    return choices;
}

std::vector<PlayMode> ButtonSettings::powerUpChoices() const
{
    std::vector<PlayMode> choices;
    for (const PlayMode mode : enabledModes()) {
        choices.push_back(mode);
        if (hasOffState() && (switchOnMode == PlayMode::Last || switchOnMode == mode))
            choices.push_back(offBefore(mode));
    }
    return choices;
}

void ButtonSettings::setOnOffButton(Gesture gesture)
{
    onOffButton = gesture;
    giveWay(changeModeButton, gesture);
}

void ButtonSettings::setChangeModeButton(Gesture gesture)
{
    changeModeButton = gesture;
    giveWay(onOffButton, gesture);
}

void ButtonSettings::setModeEnabled(PlayMode mode, bool enabled)
{
    if (mode == PlayMode::Scene) sceneModeEnabled = enabled;
    if (mode == PlayMode::Dimmer) dimmerModeEnabled = enabled;
    if (mode == PlayMode::Color) colorModeEnabled = enabled;
    if (enabled && changeModeButton == Gesture::Disabled) enableOnly(mode);
}

void ButtonSettings::settle()
{
    if (changeModeButton == Gesture::Disabled && enabledModes().size() != 1) enableOnly(PlayMode::Scene);
    keepAmong(switchOnMode, switchOnChoices());
    keepAmong(powerUpMode, powerUpChoices());
}

void ButtonSettings::enableOnly(PlayMode mode)
{
    sceneModeEnabled = mode == PlayMode::Scene;
    dimmerModeEnabled = mode == PlayMode::Dimmer;
    colorModeEnabled = mode == PlayMode::Color;
}
