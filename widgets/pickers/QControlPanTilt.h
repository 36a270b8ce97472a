// Aims moving heads and scanners: a pad for both axes, a bar for pan below it and one for tilt beside it. Drags on the
// free area are relative and scaled by a precision that the mouse wheel changes, so that a small widget aims finely.
// Values are 16-bit. Holds a range of two points when the user works on several beams. GUI thread.
#pragma once

#include "widgets/pickers/PickerRanges.h"
#include "widgets/remote/QControlRemotePopup.h"

#include <QPixmap>
#include <QTimer>

class QControlPanTilt : public QControlRemotePopup
{
    Q_OBJECT

public:
    // The pad is 2 * halfSize + 1 pixels wide and high. Callers tell moving heads (1) from scanners (0) with the last
    // argument; both get the same pad.
    QControlPanTilt(QWidget* parent, int halfSize, int headType = 0);

    // Shows one position, or a range when start isn't negative. Emits nothing.
    void setPositions(const QPoint& end, const QPoint& start);
    RangePoint positions() const { return range_; }
    // The fixture's pan amplitude in degrees; marks each half turn on the pad.
    void setPanRange(int degrees);
    int precision() const { return precision_; }

public slots:
    void stopDrawingPrecision();
    // Holds the tilt, or the pan, still while the pad is dragged.
    void lockX(bool lock);
    void lockY(bool lock);
    void unlock(bool);
    void setPrecision(int precision, bool emitSignal = false);

signals:
    void positionChanging(const RangePoint& pos, PositionPart part = PositionPart::Both);
    void positionChanged(const RangePoint& pos);
    void precisionChanged(int precision);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void emitFinalValue() override { emit positionChanged(range_); }
    void applyCommand(const CControlMessage& message) override;

private:
    enum class Area { None, Pad, PanBar, TiltBar };
    enum class Grip { Free, Start, End };
    struct Zone
    {
        Area area = Area::None;
        Grip grip = Grip::Free;
    };

    QPoint toValue(const QPointF& pixel) const;
    QPointF toPixel(const QPoint& value) const;
    void updateHoverZone(const QPoint& point);
    void setZone(Zone zone);
    void widenRange(const QPoint& value);
    void dragFree(const QPoint& movement);
    void dragPoint(const QPoint& value, const QPoint& globalPoint);
    void renderBackground();
    void paintPrecision(QPainter& painter) const;
    void paintPosition(QPainter& painter, const QPoint& pixel) const;

    QRect tiltBar_;
    QRect panBar_;
    QRect pad_;
    RangePoint range_;
    Zone zone_;
    HandleDrag handleDrag_{this};
    QPixmap background_;
    int precision_ = 25;
    int wheelRemainder_ = 0; // touch pads turn in fractions of a notch
    int panRange_ = 360;
    QTimer precisionTimer_;
    bool showingPrecision_ = false;
    bool lockX_ = false;
    bool lockY_ = false;
};
