/*
 * Copies presets for editing without their links, and works out which have a dialog and which
 * default value is usual.
 */
#include "editor/model/CPreset.h"

#include "editor/model/CopiedObjects.h"

namespace zephora {

CPreset::CPreset(const CZFLPreset& source) : CZFLPreset(source)
{
    fineChannel = nullptr;
    targetChannel = nullptr;
}

CPreset::CPreset(const CPreset& source) : CPreset(static_cast<const CZFLPreset&>(source))
{
    catalogueGroup = source.catalogueGroup;
    cataloguePosition = source.cataloguePosition;
    marked = source.marked;
}

CPreset::~CPreset()
{
    if (copiedObjects().copiedPreset == this) copiedObjects().copiedPreset = nullptr;
}

bool CPreset::hasProperties() const
{
    using F = PresetFunction;
    if (function == F::ShutterOpen || function == F::ShutterClosed || function == F::BlackoutMoving) return false;
    // Relies on the order of PresetFunction: a function added between these two gets a dialog
    // unless it is excluded above.
    return function >= F::ColorRotation && function <= F::FrostPulse;
}

int CPreset::usualDefaultValue() const
{
    // A range of 10 to 20 gives 20 for a dimmer and 15 otherwise.
    return opensAtEnd() ? dmxEnd : (dmxStart + dmxEnd) / 2;
}

} // namespace zephora
