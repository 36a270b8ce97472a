/*
 * Passes what the controls ask of the active document on to the view that is set, with a default
 * while there is none. The ending of a drag also clears its flag in the shared drag state.
 */
#include "editor/context/EditorContext.h"

#include <utility>

namespace zephora {

DocumentBase* EditorContext::activeDocument() const
{
    return activeView_ ? &activeView_->document() : nullptr;
}

void EditorContext::setActiveDocModified(bool modified)
{
    if (activeView_) activeDocument()->SetModifiedFlag(modified);
}

int EditorContext::getActiveBeamOpening() const
{
    return activeView_ ? activeDocument()->library.beamOpening : 0;
}

bool EditorContext::commitPendingEdits()
{
    return activeView_ && activeView_->commitPendingEdits();
}

bool EditorContext::endDrag(DragSource source, const QPoint& point)
{
    drag.cursors.releaseDragCursors();
    const std::pair<bool&, DragKind> flags[] = {{drag.dragChannelType, DragKind::ChannelType},
                                                {drag.dragPendingPresets, DragKind::PendingPresets},
                                                {drag.dragTileOut, DragKind::TileOut},
                                                {drag.dragPresetOut, DragKind::PresetOut}};
    for (const auto& [isSet, kind] : flags) {
        // The flag is cleared before finishDrag runs, so a nested call doesn't finish the same
        // drag twice. The first set flag ends the loop; a later one stays set.
        if (!std::exchange(isSet, false)) continue;
        if (activeView_) activeView_->finishDrag(kind, source, point);
        return true;
    }
    return false;
}

} // namespace zephora
