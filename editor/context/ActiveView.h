// What controls and dialogs may ask of the view that the user works in. CZephoraView implements it.
#pragma once

#include "editor/context/DragState.h"

namespace zephora {

class CDrawChannels;
class CDrawEffects;
class CDrawPresets;
class CLibParams;
class DocumentBase;

class ActiveView
{
public:
    virtual DocumentBase& document() const = 0;

    virtual CLibParams* fixtureSummary() const = 0;
    virtual CDrawEffects* effectPalette() const = 0;
    virtual CDrawPresets* presetPalette() const = 0;
    virtual CDrawChannels* channelStrip() const = 0;

    // Ends an open in-place edit. Returns whether there was one.
    virtual bool commitPendingEdits() = 0;
    // Carries out a drop. The point is in the coordinates of the control that got the release.
    virtual void finishDrag(DragKind kind, DragSource source, const QPoint& point) = 0;

protected:
    ~ActiveView() = default;
};

} // namespace zephora
