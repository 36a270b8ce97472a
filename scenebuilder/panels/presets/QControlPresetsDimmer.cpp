/*
 * Makes the dimmer preset that the object owns and hands the ring a plain pointer to it, starting
 * at its default level.
 */
#include "scenebuilder/panels/presets/QControlPresetsDimmer.h"

#include "Core/library/CZFLPreset.h"

QControlPresetsDimmer::QControlPresetsDimmer(QWidget* parent, int radius)
    : QControlPresets(parent, nullptr, radius), dimmer_(CZFLPreset::CreateDimmerPreset())
{
    addPreset(dimmer_.get(), dimmer_->dmxDefault);
}

QControlPresetsDimmer::~QControlPresetsDimmer() = default;
