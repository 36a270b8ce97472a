#pragma once

#include <vector>

// What a Bront2 wall panel does with its lights. The numbers are those of the device.
enum class PlayMode : int { Last = -1, Dimmer, Scene, Color, OffNextDimmer, OffNextScene, OffNextColor };

// How its button is touched for an action.
enum class Gesture : int { ShortTouch, TouchAndHold, Disabled };

// The modes of a Bront2 panel and how one gets from one to the other, as the user sets them. The device keeps them as a
// mode program (ModeProgram.h).
struct ButtonSettings
{
    Gesture onOffButton = Gesture::TouchAndHold; // disabled: the panel has no off state
    Gesture changeModeButton = Gesture::ShortTouch;
    bool sceneModeEnabled = true;
    bool dimmerModeEnabled = true;
    bool colorModeEnabled = true;
    PlayMode switchOnMode = PlayMode::Last;
    PlayMode powerUpMode = PlayMode::Scene;

    bool hasOffState() const { return onOffButton != Gesture::Disabled; }
    std::vector<PlayMode> enabledModes() const;
    std::vector<PlayMode> switchOnChoices() const;
    std::vector<PlayMode> powerUpChoices() const;

    // One gesture can't serve both actions: the other action gets the other gesture, unless one of them is disabled.
    void setOnOffButton(Gesture gesture);
    void setChangeModeButton(Gesture gesture);
    // Without a gesture to change the mode, enabling one mode disables the others.
    void setModeEnabled(PlayMode mode, bool enabled);
    // Replaces what the other settings rule out. Call it after every change.
    void settle();

private:
    void enableOnly(PlayMode mode);
};
