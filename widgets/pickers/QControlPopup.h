// The base of the pickers (pan/tilt pad, presets ring, colour wheels). A picker either pops up over other widgets,
// growing out of its centre and shrinking away when it closes, or is embedded in a panel at full size. Popped-up
// pickers delete themselves when they close, unless their owner clears Qt::WA_DeleteOnClose. GUI thread.
#pragma once

#include "widgets/pickers/RelativeDrag.h"
#include "widgets/remote/QRemoteItem.h"

#include <QPainterPath>
#include <QPixmap>
#include <QPointer>
#include <QWidget>

class QAction;
class QActionGroup;
class QPainter;
class QPropertyAnimation;

class QControlPopup : public QWidget, public QRemoteItem
{
    Q_OBJECT
    Q_PROPERTY(double scale READ scale WRITE setScale)

public:
    explicit QControlPopup(QWidget* parent = nullptr);

    // Shows the picker over everything, centred on the position as far as the screen allows; without `animate` it grows
    // faster.
    void popup(const QPoint& globalPos, bool animate);
    // Shows an embedded picker.
    void showNow();
    bool isPoppedUp() const { return poppedUp_; }
    // What the release of the mouse button does, without waiting for it.
    void endGesture();
    // While the user works with the picker, nobody else may change what it shows: the next movement starts from there.
    virtual bool isInHand() const { return buttonHeld_; }

    // In range mode the user works on several beams, and presses widen the range between start and end.
    virtual void setRangeMode(bool on);
    bool isRangeMode() const { return rangeMode_; }

    double scale() const { return scale_; }
    void setScale(double scale);

    // Round pickers: the angle of a point around the centre, in radians, 0 to the right and growing counter-clockwise;
    // the point at an angle in degrees; a point's distance from the centre.
    double angleAt(const QPoint& point) const;
    QPoint pointAt(double angleDegrees, double radius) const;
    double distanceFromCenter(const QPoint& point) const;
    // angleAt in degrees.
    double degreesAt(const QPoint& point) const;

public slots:
    // Closes a popped-up picker with the shrinking animation.
    void OnHide();

signals:
    // Once for each popup(), however the picker was closed: what it changed can be recorded.
    void closed();

protected slots:
    virtual void OnMenuRemote(QAction* action) = 0;

protected:
    bool event(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    // Tells where a gesture has led: on the release of the button, or when the picker is closed before it.
    virtual void emitFinalValue() = 0;

    // What a popped-up picker covers. Without a compositing window manager the rest would be black.
    virtual QRegion shape() const { return rect(); }
    // A mark that the mouse drags around a ring: where the mouse would be at an angle in degrees, also between two
    // pixels, and the angle of such a place.
    QPointF markAt(double degrees, double radius) const;
    double degreesOfMark(const QPointF& mark) const;
    // Where round pickers paint their centre: in the middle of the centre pixel.
    QPointF paintCenter() const { return QRectF(rect()).center(); }
    // What round pickers paint around it: the exact point at an angle in degrees, a ring, and the part of a ring that
    // sweeps counter-clockwise from an angle.
    QPointF paintPointAt(double degrees, double radius) const;
    QPainterPath ring(double outer, double inner) const;
    QPainterPath ringSector(double outer, double inner, double from, double sweep) const;
    // The pixels around the centre, for the shape of round pickers.
    QRegion disc(int radius) const;
    // The start of every paint event: clears a popped-up picker and paints it at the size it has grown to.
    void beginPainting(QPainter& painter);
    // The disc under a round picker that has popped up. It hides what would show through between the rings.
    void paintBody(QPainter& painter, double radius) const;
    // The entries of the picker's context menu, learn and clear in this order, made on first use; the chosen one goes
    // to OnMenuRemote.
    QActionGroup* learnActions(const QString& learn, const QString& clear);

    bool buttonHeld_ = false;
    RelativeDrag relativeDrag_;

private slots:
    void onClosed();

private:
    bool mouseEvent(QMouseEvent& event);
    QPropertyAnimation* animateScale(double end, int duration);
    // What the picker covers at the size that it has grown to.
    QRegion scaledShape() const;

    QPointer<QPropertyAnimation> animation_;
    // The screen under the picker, with which it blends its smooth edge. Null where a compositor does that.
    QPixmap backdrop_;
    QActionGroup* learnActions_ = nullptr;
    double scale_ = 1.0;
    bool poppedUp_ = false;
    bool closing_ = false;
    // A press has reached the picker since it popped up.
    bool pressed_ = false;
    // Where the last press was, and whether it was a pull.
    QPoint pressPoint_;
    bool hasPulled_ = false;
    bool rangeMode_ = false;
};
