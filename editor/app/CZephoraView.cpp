#include "editor/app/CZephoraView.h"

#include "editor/app/ViewLayout.h"
#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"

#include <QPainter>

namespace zephora {

CZephoraView::CZephoraView(EditorContext& context, DocumentBase& document, QWidget* parent)
    : DrawnControl(parent), context_(context), document_(document)
{
    setAttribute(Qt::WA_OpaquePaintEvent);
}

CZephoraView::~CZephoraView()
{
    if (context_.getActiveView() == this) context_.setActiveView(nullptr);
}

bool CZephoraView::commitPendingEdits()
{
    return false;
}

void CZephoraView::finishDrag(DragKind, DragSource, const QPoint&) {}

void CZephoraView::refreshAll()
{
    update();
}

void CZephoraView::reloadDocument()
{
    refreshAll();
}

void CZephoraView::openParameters() {}

QVector<const CZFLMode*> CZephoraView::editedModes() const
{
    QVector<const CZFLMode*> modes;
    for (const auto& mode : document_.library.modes)
        modes += mode.get();
    return modes;
}

int CZephoraView::beamsNeeded() const
{
    return document_.library.beamCount();
}

bool CZephoraView::checkAllModes()
{
    return true;
}

void CZephoraView::exportModes() {}

void CZephoraView::paintLive(QPainter& painter)
{
    painter.fillRect(rect(), kViewGround);
    painter.drawPixmap(0, 0, editorPicture("view/background"));
}

void CZephoraView::resizeEvent(QResizeEvent*)
{
    layoutControls();
}

void CZephoraView::layoutControls()
{
    [[maybe_unused]] const ViewLayout layout = ViewLayout::forSize(size());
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

void CZephoraView::updateDragCursor()
{
    DragState& drag = context_.drag;
    if (drag.dragChannelType || drag.dragPendingPresets)
        drag.cursors.show(CursorKind::Forbidden);
    else if (drag.dragTileOut || drag.dragPresetOut)
        drag.cursors.show(CursorKind::Remove);
}

DrawnControl* CZephoraView::wheelReceiver(const QPoint& point, DrawnControl* underPointer)
{
    const ViewLayout layout = ViewLayout::forSize(size());
    if (layout.presetPalette.contains(point))
        wheelTarget_ = WheelTarget::PresetPalette;
    else if (layout.channelStrip.contains(point))
        wheelTarget_ = WheelTarget::ChannelStrip;
    return underPointer;
}

} // namespace zephora
