// The range editor of the two-presets dialog: the segments of DmxSegments as boxes, with handles between them that are
// dragged. Dragging an end handle, or Ctrl and a press on an inner one, opens an empty segment.
#pragma once

#include "editor/controls/basic/DrawnControl.h"
#include "editor/controls/channels/DmxSegments.h"

class QScrollBar;

namespace zephora {

class CDmxRange : public DrawnControl
{
    Q_OBJECT

public:
    explicit CDmxRange(QWidget* parent = nullptr);

    void setRanges(const QVector<zflDmxRange>& ranges);
    const DmxSegments& segments() const { return segments_; }

    // In the control's coordinates, as scrolled.
    QRect segmentRect(int index) const;
    QRect handleRect(int handle) const;

protected:
    void paintCached(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onCaptureLost() override { draggedHandle_ = -1; }

private:
    void updateScrollBar();
    QRect drawRect() const;
    int handleAt(const QPoint& point) const;
    void openEmptySegment(int handle);
    void showSegmentMenu(int index, const QPoint& globalPoint);

    DmxSegments segments_;
    QScrollBar* const scrollBar_;
    int draggedHandle_ = -1;
    int lastX_ = 0;
};

} // namespace zephora
