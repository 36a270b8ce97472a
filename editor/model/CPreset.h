// A preset while its channel is being edited: the model's values and what the preset editor adds to them.
#pragma once

#include "editor/model/CZFLPreset.h"

namespace zephora {

class CPreset : public CZFLPreset
{
public:
    CPreset() = default;
    // Copies have no links, since those belong to the source's mode, and no palette colour.
    explicit CPreset(const CZFLPreset& source);
    CPreset(const CPreset& source);
    CPreset& operator=(const CPreset&) = delete;
    ~CPreset() override;

    bool isGobo() const { return function == PresetFunction::Gobo; }
    bool isPrism() const { return function == PresetFunction::Prism; }
    bool isColor() const { return function == PresetFunction::Color || function == PresetFunction::HalfColor; }
    bool isLamp() const { return function == PresetFunction::LampOn || function == PresetFunction::LampOff; }
    bool isRotation() const { return needsTarget(function); }
    // Whether the preset has a properties dialog.
    bool hasProperties() const;

    // A linear dimmer or iris, which lets all light through at the end of its range.
    bool opensAtEnd() const { return function == PresetFunction::Dimmer || function == PresetFunction::Iris; }
    // The end of the range if the preset opens there, and its middle otherwise.
    int usualDefaultValue() const;
    bool hasUsualDefaultValue() const { return dmxDefault == usualDefaultValue(); }
    void resetDefaultValue() { dmxDefault = usualDefaultValue(); }

    // The catalogue entry that the preset was made from; -1 if none.
    int catalogueGroup = -1;
    int cataloguePosition = -1;
    // The default value that the author has set, or -1. PresetRanges remembers it while the range doesn't hold it, and
    // forgets it when `dmxDefault` is no longer the value that took its place.
    int ownDefault = -1;
    int rangedDefault = -1;    // the value that took its place
    bool marked = false;       // part of the multiple selection
    ColorRef paletteColor = 0; // of its group of alike presets; 0 if none
};

} // namespace zephora
