/*
 * Builds the four controls of the view and passes most calls on to the one that does the work. The
 * modes being edited are held by the channel strip, so checking, exporting and the document's
 * questions about them end there. The state of a drag is shared through the context: the view sets
 * the cursor while the pointer is over its own ground and reports a release there, and finishDrag
 * carries out what a drop means for the controls.
 */
#include "editor/app/CZephoraView.h"

#include "editor/app/ViewLayout.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/CDrawEffects.h"
#include "editor/controls/fixture/CLibParams.h"
#include "editor/controls/palette/CDrawPresets.h"
#include "editor/controls/presets/CChannelPresets.h"

#include <QPainter>

namespace zephora {

CZephoraView::CZephoraView(EditorContext& context, DocumentBase& document, QWidget* parent)
    : DrawnControl(parent), context_(context), document_(document)
{
    // Qt then doesn't erase the background before painting, so paintLive has to cover the whole
    // rectangle itself.
    setAttribute(Qt::WA_OpaquePaintEvent);
    fixtureSummary_ = new CLibParams(context, document, this);
    effectPalette_ = new CDrawEffects(context, this);
    presetPalette_ = new CDrawPresets(context, this);
    channelStrip_ = new CDrawChannels(context, document, this);
    // Keeps the channel count in the summary in step with the strip's mode.
    connect(channelStrip_, &CDrawChannels::modeChanged, fixtureSummary_, &CLibParams::setChannelCount);
    connect(channelStrip_, &CDrawChannels::presetFamilyRequested, presetPalette_, &CDrawPresets::selectFamily);
}

CZephoraView::~CZephoraView()
{
    // Another view may have become the active one by now, and must stay so. If it is still this
    // one, the context would keep a dangling pointer.
    if (context_.getActiveView() == this) context_.setActiveView(nullptr);
}

bool CZephoraView::commitPendingEdits()
{
    return channelStrip_->commitPendingEdits();
}

// The source is the control that reports the release, as onMouseRelease does with View. A channel
// type is dropped only if the strip reports it, and pending presets are inserted only if the
// preset editor does.
void CZephoraView::finishDrag(DragKind kind, DragSource source, const QPoint& point)
{
    switch (kind) {
    case DragKind::ChannelType:
        effectPalette_->update();
        if (source == DragSource::ChannelStrip) channelStrip_->dropChannelType(point);
        break;
    case DragKind::PendingPresets:
        // The palette keeps its selection only when the button is released over the palette
        // itself.
        if (source != DragSource::PresetPalette) presetPalette_->clearSelection();
        if (source == DragSource::PresetEditor) channelStrip_->presetEditor().insertPendingPresets();
        break;
    // This kind and the next look at neither source nor point: once they get here, the dragged
    // item is deleted.
    case DragKind::TileOut:
        channelStrip_->deleteDraggedChannel();
        break;
    case DragKind::PresetOut:
        channelStrip_->presetEditor().deleteDraggedPreset();
        break;
    }
}

void CZephoraView::refreshAll()
{
    fixtureSummary_->updateTexts();
    effectPalette_->updateTexts();
    presetPalette_->updateTexts();
    channelStrip_->refreshLibrary();
    update();
}

void CZephoraView::reloadDocument()
{
    channelStrip_->loadFixture();
    refreshAll();
}

void CZephoraView::openParameters()
{
    fixtureSummary_->openParameters();
}

// The result points to the strip's own modes and holds no copies, so it must not be kept beyond a
// change to them.
QVector<const CZFLMode*> CZephoraView::editedModes() const
{
    QVector<const CZFLMode*> modes;
    for (int i = 0; i < channelStrip_->modes().modeCount(); ++i)
        modes += &channelStrip_->modes().mode(i);
    return modes;
}

int CZephoraView::beamsNeeded() const
{
    return channelStrip_->modes().beamsNeeded();
}

bool CZephoraView::checkAllModes()
{
    return channelStrip_->checkAllModes();
}

void CZephoraView::exportModes()
{
    channelStrip_->exportModes();
}

void CZephoraView::paintLive(QPainter& painter)
{
    painter.fillRect(rect(), kViewGround);
    painter.drawPixmap(0, 0, editorPicture("view/background"));
    const QPixmap corner = editorPicture("view/corner");
    // Widget coordinates are logical, so the picture's logical size places it flush with the
    // bottom right corner on a scaled screen too.
    painter.drawPixmap(width() - logicalSize(corner).width(), height() - logicalSize(corner).height(), corner);
}

void CZephoraView::resizeEvent(QResizeEvent*)
{
    layoutControls();
}

void CZephoraView::layoutControls()
{
    const ViewLayout layout = ViewLayout::forSize(size());
    fixtureSummary_->setGeometry(layout.fixtureSummary);
    effectPalette_->setGeometry(layout.effectPalette);
    presetPalette_->setGeometry(layout.presetPalette);
    channelStrip_->setGeometry(layout.channelStrip);
}

void CZephoraView::onMousePress(const MouseInput& mouse)
{
    if (mouse.isLeft()) commitPendingEdits();
}

void CZephoraView::onMouseMove(const MouseInput&)
{
    updateDragCursor();
}

void CZephoraView::onMouseRelease(const MouseInput& mouse)
{
    if (mouse.isLeft()) context_.endDrag(DragSource::View, mouse.point);
}

// Nothing can be dropped on the view's own ground, while a tile or preset dragged out to it is to
// be removed. Without a drag the cursor is left alone.
void CZephoraView::updateDragCursor()
{
    DragState& drag = context_.drag;
    if (drag.dragChannelType || drag.dragPendingPresets)
        drag.cursors.show(CursorKind::Forbidden);
    else if (drag.dragTileOut || drag.dragPresetOut)
        drag.cursors.show(CursorKind::Remove);
}

// Goes by the areas of the layout, and not just by the control under the pointer. Outside the
// palette and the strip that control is kept, and wheelTarget_ still names the last one used.
DrawnControl* CZephoraView::wheelReceiver(const QPoint& point, DrawnControl* underPointer)
{
    const ViewLayout layout = ViewLayout::forSize(size());
    if (layout.presetPalette.contains(point)) {
        wheelTarget_ = WheelTarget::PresetPalette;
        return presetPalette_->wheelReceiver(point, underPointer);
    }
    if (!layout.channelStrip.contains(point)) return underPointer;

    CChannelPresets& editor = channelStrip_->presetEditor();
    // The lower part starts one pixel before the full band height. With the strip's top at 300 and
    // a band of 100, y = 399 belongs to it and 398 doesn't.
    const bool isBelowBand = point.y() - layout.channelStrip.top() >= kStripBandHeight - 1;
    // While the preset editor has no channel, the strip takes the wheel below the band as well.
    wheelTarget_ = isBelowBand && editor.channel() ? WheelTarget::PresetEditor : WheelTarget::ChannelStrip;
    if (wheelTarget_ == WheelTarget::PresetEditor) return &editor;
    return channelStrip_;
}

} // namespace zephora
