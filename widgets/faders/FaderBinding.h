// What a fader is bound to: a patch channel's fixture, its library channel, the beams that use it, and the channels
// that change together with it. It points into the show and the library; all of it is empty for a free channel.
#pragma once

#include "Core/library/SplitColor.h"

#include <QList>

class CORVFixture;
class CORVFixtureBeam;
class CPatchChannel;
class CZFLChannel;
class CZFLPreset;
class QControlPopup;
class QWidget;

struct FaderBinding
{
    // The picture under the names: the preset that the level selects, or the beam's colour.
    struct Swatch
    {
        SplitColor color = Qt::transparent;
        const CZFLPreset* preset = nullptr; // of a preset that shows its icon

        bool operator!=(const Swatch& other) const { return color != other.color || preset != other.preset; }
    };

    explicit FaderBinding(CPatchChannel* patchChannel = nullptr);

    Swatch currentSwatch() const;
    // A colour follows the beam's other channels, and a two-list channel's preset follows its selector.
    bool swatchFollowsOtherChannels() const;
    // A preset channel with fewer than two presets offers no choice.
    bool hasTooFewPresets() const;
    // The presets ring, colour wheel or pan/tilt pad, set to the channel's values. Null if the channel has none.
    QControlPopup* makePicker(QWidget* parent) const;

    CPatchChannel* channel;
    CORVFixture* fixture;
    CZFLChannel* libraryChannel;
    QList<CORVFixtureBeam*> beams;

private:
    QControlPopup* makePresetPicker(QWidget* parent) const;
    QControlPopup* makeColorPicker(QWidget* parent) const;
    QControlPopup* makePanTiltPicker(QWidget* parent) const;
};
