/*
 * Paints a round colour picker and turns presses, drags, a colour dialog and incoming commands
 * into changes of two colours, the start and the end of a range. A press fixes which component is
 * held and how; moves then go to dragMark or dragSpan, which edit a copy and hand it to
 * changeColors to be stored, repainted and announced. The release reports the finished value.
 * Radii come from Rings for painting and hit testing alike, and the free functions translate
 * between component values and angles. Angles run counter-clockwise from the right, as in Qt's
 * conical gradients.
 */
#include "widgets/pickers/QControlColorWheel.h"

#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/dialogs/Dialogs.h"
#include "widgets/basic/WidgetPainting.h"

#include <QActionGroup>
#include <QColorDialog>
#include <QConicalGradient>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QToolTip>
#include <cmath>
#include <utility>

namespace {

// The rings of both modes, for a widget of 2 * radius + 1 pixels; they all lie around its centre.
struct Rings
{
    // Members are initialised in the order of their declaration, and several are computed from
    // earlier ones, so that order has to stay. For radius 100 the HSV radii from the outside in
    // are 100, 70, 62, 57, 33 and 28, those of the RGB mode 100, 54 and 45.
    explicit Rings(int radius)
        : hueOuter(radius), hueInner(2 * (2 * radius / 6) + 4), markerInner(hueInner - 8), arcOuter(hueInner - 13),
          arcInner(2 * radius / 6), centre(arcInner - 5), rgbOuter(radius), rgbInner((2 * radius + 1) / 4 + 4),
          rgbCentre(rgbInner - 9)
    {
    }

    int hueOuter;
    int hueInner; // the marker ring, with the six sectors, begins here
    int markerInner;
    int arcOuter; // saturation on the left, value on the right
    int arcInner;
    int centre;
    int rgbOuter;
    int rgbInner;
    int rgbCentre;
};

// A pop-up window closes at a click outside it, but not at the one that picks a colour from the screen.
class PopupColorDialog : public QColorDialog
{
public:
    using QColorDialog::QColorDialog;

protected:
    void mousePressEvent(QMouseEvent* event) override
    {
        // While the dialog itself has grabbed the mouse, the press stops here; otherwise the base
        // class handles it and may close the window.
        if (mouseGrabber() != this) QColorDialog::mousePressEvent(event);
    }
};

// Half the gap between the saturation and the value arc, in pixels.
constexpr int kHalfGap = 3;
// How near to a mark, in degrees or levels, the mouse takes hold of it.
constexpr int kGrabDistance = 10;

const QColor kOutline(88, 88, 88, 190);

double wrapped(double degrees)
{
    // The result of fmod has the sign of its first argument, so -30 stays -30 here and becomes 330
    // in the next line.
    const double rest = std::fmod(degrees, 360);
    return rest < 0 ? rest + 360 : rest;
}

// Where a component's value is marked on its ring, and which value lies at an angle. Saturation runs down the left
// half, value up the right one.
int angleOfValue(ColorPart which, int value)
{
    switch (which) {
    case ColorPart::Hue:
        return value;
    case ColorPart::Saturation:
        // Saturation 0 is marked at 260 degrees, near the bottom, and 255 at 98, near the top: the
        // angle falls as the value rises. paintMarks has to swap the ends of the span for that
        // reason.
        return 260 - value * 162 / 255;
    case ColorPart::Brightness: {
        // Value 0 lies at 280 degrees and 255 at 440, which is 80 after the wrap, so this arc runs
        // across the zero angle on the right.
        const int angle = value * 160 / 255 + 280;
        return angle > 360 ? angle - 360 : angle;
    }
    case ColorPart::Red:
        return int(value * 120 / 255.0 - 30);
    case ColorPart::Green:
        return int(value * 120 / 255.0 + 90);
    case ColorPart::Blue:
        return int(value * 120 / 255.0 + 210);
    case ColorPart::Whole:
    case ColorPart::Light:
        break;
    }
    return 0;
}

// Red, green and blue take a third of the ring each. A mouse that runs on past an end of its arc stays beyond that end,
// until the other end is nearer.
int valueOnArc(double degreesFromStart)
{
    constexpr double kArc = 120;
    const double position = wrapped(degreesFromStart);
    // Results can lie outside 0 to 255, and dragMark and widenRange clamp them. At 130 degrees
    // from the start the value is 276, clamped to 255; at 250 degrees the position counts as -110,
    // which gives -233, clamped to 0.
    return int((position > 2 * kArc ? position - 360 : position) * 255 / kArc);
}

int valueAtAngle(ColorPart which, double angle)
{
    switch (which) {
    case ColorPart::Hue:
        return int(angle) % 360;
    case ColorPart::Saturation:
        return int(255 - (angle - 100) * 255 / 162);
    case ColorPart::Brightness:
        // The two branches meet at the right of the circle: angle 0 gives 127, and angles just
        // below 360 come close to it from below. The bottom, 270, gives 0. Angles on the left half
        // yield values beyond the scale, which a drag has to clamp.
        return int(angle <= 180 ? angle * 127 / 90 + 127 : (angle - 270) * 127 / 90);
    case ColorPart::Red:
        return valueOnArc(angle + 30);
    case ColorPart::Green:
        return valueOnArc(angle - 90);
    case ColorPart::Blue:
        return valueOnArc(angle - 210);
    case ColorPart::Whole:
    case ColorPart::Light:
        break;
    }
    return 0;
}

// The reverse of valueAtAngle, for the middle of a value's step. What is painted lies a little beside it.
double angleThatGives(ColorPart which, int value)
{
    // Half a step is added because valueAtAngle truncates. An angle exactly on the edge of a step
    // could come back as the neighbouring value through rounding, and a mark would shift when it
    // is merely taken hold of.
    const double middle = value + 0.5;
    switch (which) {
    case ColorPart::Hue:
        return middle;
    case ColorPart::Saturation:
        return 100 + (255 - middle) * 162 / 255;
    case ColorPart::Brightness:
        // Values below 127 lie before the zero angle and need the full turn added: 0 gives about
        // 270.4 degrees, and 127 about 0.4.
        return (middle - 127) * 90 / 127 + (middle < 127 ? 360 : 0);
    case ColorPart::Red:
        return middle * 120 / 255 - 30;
    case ColorPart::Green:
        return middle * 120 / 255 + 90;
    case ColorPart::Blue:
        return middle * 120 / 255 + 210;
    case ColorPart::Whole:
    case ColorPart::Light:
        break;
    }
    return 0;
}

// A mark can't drag saturation and value down to where the colour, and with it the hue, is lost.
int minimumOf(ColorPart which)
{
    return which == ColorPart::Saturation || which == ColorPart::Brightness ? 1 : 0;
}

// A hue has no meaning on black: give the colour what it lacks to show it.
void makeVisible(QColor& color)
{
    // Just a part that is zero is raised, and it goes to full. A grey of value 128 gets saturation
    // 255 and keeps its 128.
    if (color.hsvSaturation() == 0) setPart(color, ColorPart::Saturation, 255);
    if (color.value() == 0) setPart(color, ColorPart::Brightness, 255);
}

bool isBlack(const QColor& color)
{
    return color.value() == 0;
}

// Turning the hue of black lights the colours up.
void lightUp(QColor& turned, QColor& other)
{
    // The colour being turned decides alone. If it is not black, both stay as they are, even when
    // the other one is black; if it is, both are completed so that a hue can show on them.
    if (!isBlack(turned)) return;
    makeVisible(turned);
    makeVisible(other);
}

QConicalGradient hueGradient(const QPointF& center)
{
    QConicalGradient gradient(center, 0);
    // Seven stops for six colours: the last one is red again, like the first, so that the ring
    // closes without a seam. Hue h lies at angle h, which is what angleOfValue and valueAtAngle
    // assume.
    for (int i = 0; i <= 6; ++i)
        gradient.setColorAt(i / 6.0, QColor::fromHsv(i * 60 % 360, 255, 255));
    return gradient;
}

// Six sectors of one colour each, centred on 0, 60, 120 ... degrees.
QConicalGradient sectorGradient(const QPointF& center)
{
    constexpr double kEdge = 0.001;
    QConicalGradient gradient(center, 0);
    for (int i = 0; i <= 6; ++i) {
        const QColor color = QColor::fromHsv(i * 60 % 360, 255, 255);
        // Each colour has a stop at both edges of its sector, which keeps it flat in between.
        // Yellow, for example, runs from 1/12 to 3/12 less kEdge. Without that small distance two
        // neighbours would share a position, the later stop would replace the earlier, and the
        // colours would blend. The clamps split red, the sector around 0, between both ends of the
        // gradient.
        gradient.setColorAt(qMax(0.0, (2 * i - 1) / 12.0), color);
        gradient.setColorAt(qMin(1.0, (2 * i + 1) / 12.0 - kEdge), color);
    }
    return gradient;
}

QConicalGradient saturationValueGradient(const QPointF& center, const QColor& color)
{
    const int hue = partOf(color, ColorPart::Hue);
    // For black without saturation the value arc rises to the pure hue instead of to white. A grey
    // that is not black keeps its saturation of 0 and gets an arc from black to white.
    const int saturation = isBlack(color) && color.hsvSaturation() == 0 ? 255 : color.hsvSaturation();
    // The gradient starts at the top and runs down the left side, from the full colour to white,
    // then up the right side from black. The jump from white to black at the bottom falls into the
    // gap that paintEvent cuts out.
    QConicalGradient gradient(center, 90);
    gradient.setColorAt(0, QColor::fromHsv(hue, 255, 255));
    gradient.setColorAt(0.499, Qt::white);
    gradient.setColorAt(0.501, Qt::black);
    gradient.setColorAt(1, QColor::fromHsv(hue, saturation, 255));
    return gradient;
}

// Each arc shows what the colour becomes along it.
QConicalGradient rgbGradient(const QPointF& center, const QColor& color)
{
    const int red = color.red();
    const int green = color.green();
    const int blue = color.blue();
    // The start of -30 degrees matches the red arc in angleOfValue. One third passes into the next
    // between about 89.6 and 90 degrees, and likewise at the other borders; paintEvent leaves
    // those degrees unpainted, so the blend isn't seen.
    QConicalGradient gradient(center, -30);
    gradient.setColorAt(0, QColor(0, green, blue));
    gradient.setColorAt(0.3323, QColor(255, green, blue));
    gradient.setColorAt(0.3333, QColor(red, 0, blue));
    gradient.setColorAt(0.6657, QColor(red, 255, blue));
    gradient.setColorAt(0.6667, QColor(red, green, 0));
    gradient.setColorAt(0.999, QColor(red, green, 255));
    return gradient;
}

constexpr ColorPart kHsvComponents[] = {ColorPart::Hue, ColorPart::Saturation, ColorPart::Brightness};
constexpr ColorPart kRgbComponents[] = {ColorPart::Red, ColorPart::Green, ColorPart::Blue};

} // namespace

QControlColorWheel::QControlColorWheel(QWidget* parent, int radius, bool centrePreview)
    : QControlRemotePopup(parent, CControlMessage::ColorWheel), radius_(radius), centrePreview_(centrePreview)
{
    // Moves have to arrive without a pressed button too, as mouseMoveEvent then keeps the zone and
    // the cursor up to date.
    setMouseTracking(true);
    setAttribute(Qt::WA_TranslucentBackground);
    setAttribute(Qt::WA_DeleteOnClose);
    setCursor(Qt::PointingHandCursor);
    // An odd width and height give the widget a middle pixel, at coordinate radius in both
    // directions. The size stays fixed, which also lets the wheel image be kept once it is drawn.
    setFixedSize(2 * radius + 1, 2 * radius + 1);
}

void QControlColorWheel::setColor(const QColor& color)
{
    colors_.end = color.isValid() ? color : QColor(Qt::black);
    colors_.start = colors_.end;
    update();
}

void QControlColorWheel::setDisplayMode(DisplayMode mode)
{
    displayMode_ = mode;
    update();
}

void QControlColorWheel::changeColors(const QColor& end, const QColor& start, ColorPart part)
{
    // The old colours are kept for the comparison below. Callers therefore have to pass edited
    // copies: with colors_ changed in place, nothing would seem to have moved and no signal would
    // follow.
    const RangeColor before = std::exchange(colors_, {start.isValid() ? start : end, end});
    update();
    // A whole colour is announced even if it equals the one before; the test for movement applies
    // to single parts.
    if (part == ColorPart::Whole) return emit colorChanging(colors_, part);

    // At the end of its scale a part doesn't move, and other lamps don't follow it there.
    const auto hasMoved = [part](const QColor& from, const QColor& to) {
        // Leaving or reaching black counts as movement even if the part keeps its number, for
        // instance when a hue is set to the value it already had and the colour lights up.
        return partOf(from, part) != partOf(to, part) || isBlack(from) != isBlack(to);
    };
    if (!hasMoved(before.start, colors_.start) && !hasMoved(before.end, colors_.end)) return;
    const bool wasBlack = isBlack(before.start) || isBlack(before.end);
    const bool isHsvPart = part == ColorPart::Hue || part == ColorPart::Saturation || part == ColorPart::Brightness;
    // When an HSV part changes on a colour that was black, two signals go out, Light first and
    // then the part itself, both with the same new colours.
    if (wasBlack && isHsvPart) emit colorChanging(colors_, ColorPart::Light);
    emit colorChanging(colors_, part);
}

void QControlColorWheel::computeCursorPositionFromColor(const QColor& color)
{
    changeColors(color, color, ColorPart::Whole);
}

bool QControlColorWheel::isInCentre(const QPoint& point) const
{
    return distanceFromCenter(point) <= Rings(radius_).centre;
}

ColorPart QControlColorWheel::componentAt(const QPoint& point) const
{
    const Rings rings(radius_);
    const double distance = distanceFromCenter(point);
    if (displayMode_ == Hsv) {
        if (distance >= rings.markerInner && distance <= rings.hueOuter) return ColorPart::Hue;
        // Whole stands for every place without a component: the middle, the space between the
        // marker ring and the arcs, and the gap between the two arcs. The gap has the same half
        // width here as in paintEvent.
        const int x = point.x() - rect().center().x();
        if (distance < rings.arcInner || distance > rings.arcOuter || qAbs(x) < kHalfGap) return ColorPart::Whole;
        return x < 0 ? ColorPart::Saturation : ColorPart::Brightness;
    }
    if (distance < rings.rgbInner || distance > rings.rgbOuter) return ColorPart::Whole;
    // Turned by 30 degrees, the thirds begin at 0, 120 and 240. An angle of 100 becomes 130 and
    // belongs to green. The unpainted degrees between the arcs count as part of them.
    const double angle = wrapped(degreesAt(point) + 30);
    return angle < 120 ? ColorPart::Red : angle < 240 ? ColorPart::Green : ColorPart::Blue;
}

QControlColorWheel::Zone QControlColorWheel::zoneAt(const QPoint& point) const
{
    const ColorPart which = componentAt(point);
    if (which == ColorPart::Whole) return {};

    const int value = valueAtAngle(which, degreesAt(point));
    const int start = partOf(colors_.start, which);
    const int end = partOf(colors_.end, which);
    const auto distance = [&](int mark) {
        const int difference = qAbs(mark - value);
        // Hue distances go the shorter way round: 355 and 5 are 10 apart, not 350.
        return which == ColorPart::Hue ? qMin(difference, 360 - difference) : difference;
    };
    // Start has to be strictly nearer, so with equal marks, as for a single colour, the grip is
    // End.
    if (distance(start) < distance(end) && distance(start) < kGrabDistance) return {which, Grip::Start};
    if (distance(end) < kGrabDistance) return {which, Grip::End};

    // Hue is tested along the circle: in a range from 350 to 20, the value 5 is 15 steps from the
    // start, and the span is 30. With equal marks the rest of an arc counts as Span, so that a
    // single value can be moved from anywhere on it, while the hue ring gives Free and a click
    // there picks a sector.
    bool between = start < value && value < end;
    if (which == ColorPart::Hue)
        between = start != end && wrapped(value - start) <= wrapped(end - start);
    else if (start == end)
        between = true;
    return {which, between ? Grip::Span : Grip::Free};
}

void QControlColorWheel::updateZone(const QPoint& point)
{
    zone_ = zoneAt(point);
    switch (zone_.grip) {
    case Grip::Start:
    case Grip::End:
        setCursor(Qt::PointingHandCursor);
        break;
    case Grip::Span:
        setCursor(isRangeMode() && zone_.component != ColorPart::Hue ? Qt::ArrowCursor : Qt::SizeVerCursor);
        break;
    case Grip::Free:
        // A click on the hue ring takes the sector's colour.
        setCursor(zone_.component == ColorPart::Hue ? Qt::PointingHandCursor : Qt::ArrowCursor);
        break;
    }
}

void QControlColorWheel::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    // A popped-up wheel closes at a press outside its circle or in its middle. This comes before
    // the preview's test, so the middle opens the dialog just in a wheel that isn't popped up.
    if (isPoppedUp() && (distanceFromCenter(event->pos()) > radius_ || isInCentre(event->pos()))) {
        OnHide();
        return;
    }
    if (centrePreview_ && isInCentre(event->pos())) {
        openColorDialog();
        return;
    }
    buttonHeld_ = true;
    dragRest_ = 0;
    relativeDrag_.beginWithPress(event->globalPos());
    // The order matters from here on: widenRange reads the zone and may change both its grip and
    // the colours, and the mark handed to the drag has to be the one that results.
    updateZone(event->pos());
    if (isRangeMode()) widenRange(event->pos());
    const int mark = partOf(zone_.grip == Grip::Start ? colors_.start : colors_.end, zone_.component);
    handleDrag_.begin(event->pos(), markAt(angleThatGives(zone_.component, mark), distanceFromCenter(event->pos())),
                      HandleDrag::kShortDistance);
    // Taken after widenRange, and compared at the release: if the end colour's hue is still the
    // same, the press counts as a click.
    pressedHue_ = partOf(colors_.end, ColorPart::Hue);
}

// A press outside the range pulls its nearer end there, so that the drag goes on from the mouse.
void QControlColorWheel::widenRange(const QPoint& point)
{
    const ColorPart which = zone_.component;
    if (which == ColorPart::Whole) return;
    // The ends of a range are taken as they are; from the mark of a single value a range is pulled out.
    const bool isOnMark = zone_.grip == Grip::Start || zone_.grip == Grip::End;
    if (isOnMark && partOf(colors_.start, which) != partOf(colors_.end, which)) return;

    // Near the ends of an arc the angle yields values beyond the scale; at the very top, for
    // instance, saturation comes to 270.
    const int value = qBound(0, valueAtAngle(which, degreesAt(point)), which == ColorPart::Hue ? 359 : 255);
    RangeColor colors = colors_;
    // In a range from 50 to 100, a press at 150 moves the end there and grips it, and one at 20
    // does so with the start. At 70 nothing changes and the whole span is dragged.
    if (value > partOf(colors.end, which)) {
        setPart(colors.end, which, value);
        zone_.grip = Grip::End;
    } else if (value < partOf(colors.start, which)) {
        setPart(colors.start, which, value);
        zone_.grip = Grip::Start;
    } else {
        return;
    }
    changeColors(colors.end, colors.start, which);
}

void QControlColorWheel::mouseMoveEvent(QMouseEvent* event)
{
    if (!buttonHeld_) {
        updateZone(event->pos());
        return;
    }
    // The zone isn't looked up again during a drag, so the component held at the press stays in
    // hand when the mouse leaves its ring.
    switch (zone_.grip) {
    case Grip::Start:
    case Grip::End:
        if (const auto mark = handleDrag_.move(event->pos())) dragMark(*mark, event->globalPos());
        break;
    case Grip::Span:
        // Widget coordinates grow downwards, hence the sign.
        dragSpan(-relativeDrag_.move(event->globalPos()).y());
        break;
    case Grip::Free:
        break;
    }
}

void QControlColorWheel::dragMark(const QPointF& point, const QPoint& globalPoint)
{
    const ColorPart which = zone_.component;
    const bool draggingStart = zone_.grip == Grip::Start;
    RangeColor colors = colors_;
    QColor& dragged = draggingStart ? colors.start : colors.end;
    QColor& other = draggingStart ? colors.end : colors.start;
    // Has to be known before anything is set, as the two parts differ once the dragged one has its
    // new value. Equal parts move as one, which keeps a single colour single.
    const bool together = partOf(dragged, which) == partOf(other, which);

    int value = valueAtAngle(which, degreesOfMark(point));
    if (which == ColorPart::Hue) {
        lightUp(dragged, other);
    } else {
        value = qBound(minimumOf(which), value, 255);
        // One end of a range stops at the other: with the end at 100, a start dragged to 130
        // becomes 100. Hue has no such order, since its range may run across 0.
        if (!together) value = draggingStart ? qMin(value, partOf(other, which)) : qMax(value, partOf(other, which));
    }
    setPart(dragged, which, value);
    if (together) setPart(other, which, value);

    const auto digits = [](int number) { return QStringLiteral("%1").arg(number, 3, 10, QLatin1Char('0')); };
    QToolTip::showText(
        globalPoint,
        QStringLiteral("RGB: %1 - %2 - %3").arg(digits(dragged.red()), digits(dragged.green()), digits(dragged.blue())),
        this);
    changeColors(colors.end, colors.start, which);
}

// Moves both colours by the vertical movement of the mouse. Hue turns against it; hue and the RGB components take two
// pixels for a step.
void QControlColorWheel::dragSpan(int upwards)
{
    const ColorPart which = zone_.component;
    int steps = upwards;
    if (which != ColorPart::Saturation && which != ColorPart::Brightness) {
        // The division truncates and the remainder waits for the next move, so slow movements
        // aren't lost. Moving up by 3 gives one step and leaves 1; another pixel completes the
        // second step and leaves 0. It works the same way downwards, with a negative remainder.
        steps = (upwards + dragRest_) / 2;
        dragRest_ += upwards - 2 * steps;
    }
    if (steps == 0) return;
    setCursor(Qt::BlankCursor);

    RangeColor colors = colors_;
    if (which == ColorPart::Hue) lightUp(colors.end, colors.start);
    for (QColor* color : {&colors.start, &colors.end}) {
        const int value = partOf(*color, which);
        // Hue wraps, so 2 less 5 steps is 357. The other parts are clamped for each colour by
        // itself, so a range pushed against an end of the scale narrows: 200 to 250 moved up by 10
        // becomes 210 to 255.
        setPart(*color, which, which == ColorPart::Hue ? int(wrapped(value - steps)) : qBound(0, value + steps, 255));
    }
    changeColors(colors.end, colors.start, which);
}

void QControlColorWheel::mouseReleaseEvent(QMouseEvent* event)
{
    // A press that closed the wheel or opened the dialog never set buttonHeld_, so its release
    // reports nothing.
    if (event->button() != Qt::LeftButton || !buttonHeld_) return;
    buttonHeld_ = false;
    const QPoint point = mapFromGlobal(relativeDrag_.end(event->globalPos()));
    const bool isClick = partOf(colors_.end, ColorPart::Hue) == pressedHue_;
    // Snapping comes before emitFinalValue, so that the reported colour is the snapped one.
    // updateZone in between also brings back the cursor that dragSpan has hidden.
    if (zone_.component == ColorPart::Hue && componentAt(point) == ColorPart::Hue && isClick && !isRangeMode())
        snapToSector(point);
    updateZone(point);
    emitFinalValue();
}

void QControlColorWheel::snapToSector(const QPoint& point)
{
    // The shift by 30 centres each sector on its hue, as in sectorGradient: 340 becomes 10 and
    // gives 0, and 100 becomes 130 and gives 120.
    const int hue = int(wrapped(degreesAt(point) + 30)) / 60 * 60;
    const bool single = colors_.start == colors_.end;
    QColor end = colors_.end;
    makeVisible(end);
    setPart(end, ColorPart::Hue, hue);
    QColor start = colors_.start;
    setPart(start, ColorPart::Hue, hue);
    // Reported as Whole, because makeVisible may have changed saturation and value along with the
    // hue.
    changeColors(end, single ? end : start, ColorPart::Whole);
}

void QControlColorWheel::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    if (centrePreview_ && !isPoppedUp() && isInCentre(event->pos())) {
        openColorDialog();
        return;
    }
    const ColorPart which = componentAt(event->pos());
    if (displayMode_ == Rgb && which == ColorPart::Whole) return;

    // Qt sends this event in place of the second press, so the drag is begun here and the release
    // that follows reports the value. The empty zone keeps moves from dragging and that release
    // from snapping to a sector.
    buttonHeld_ = true;
    relativeDrag_.begin(event->globalPos());
    zone_ = {};
    QColor color = colors_.end;
    // On the hue ring, in the middle or in a gap, the colour goes to full saturation and value and
    // keeps its hue. On another arc just that component goes to 255. Either way the end colour
    // replaces both, which ends a range.
    if (which == ColorPart::Hue || which == ColorPart::Whole) {
        setPart(color, ColorPart::Saturation, 255);
        setPart(color, ColorPart::Brightness, 255);
        changeColors(color, color, ColorPart::Whole);
    } else {
        setPart(color, which, 255);
        changeColors(color, color, which);
    }
}

bool QControlColorWheel::isInHand() const
{
    // The saved colours exist from the opening of the dialog until its colour is accepted or
    // dropped, so they also serve as the sign that it is open.
    return QControlPopup::isInHand() || colorsBeforeDialog_;
}

void QControlColorWheel::openColorDialog()
{
    if (!colorDialog_) {
        colorDialog_ = new PopupColorDialog(this);
        colorDialog_->setWindowFlags(Qt::Popup);
        connect(colorDialog_, &QColorDialog::currentColorChanged, this,
                &QControlColorWheel::computeCursorPositionFromColor);
        connect(colorDialog_, &QColorDialog::accepted, this, &QControlColorWheel::OncolorDialogClose);
        connect(colorDialog_, &QColorDialog::rejected, this, &QControlColorWheel::dropDialogColors);
        // The tried colours are dropped at once, the window closes later. Closing rejects the
        // dialog, which calls dropDialogColors again; by then nothing is saved and that call does
        // nothing. The dialog is the context of the connection, which therefore ends with it.
        connect(theApp(), &ORV::changesAboutToEnd, colorDialog_, [this] {
            if (!colorsBeforeDialog_) return;
            dropDialogColors();
            // Its window has to wait for the window system.
            QORVTimerLocker::afterwards(colorDialog_, [this] { colorDialog_->close(); });
        });
    }
    // Opening it a second time would save the tried colours over those from before.
    if (colorDialog_->isVisible()) return;
    colorsBeforeDialog_ = colors_;
    // Setting the initial colour would otherwise make the dialog report it, and the wheel would
    // pass it on as a change by the user.
    const QSignalBlocker blocker(colorDialog_);
    colorDialog_->setCurrentColor(colors_.end);
    colorDialog_->show();
    emit colorsTried(colorDialog_);
}

void QControlColorWheel::OncolorDialogClose()
{
    // Cleared before the signal, so that receivers no longer find the wheel in hand because of the
    // dialog, and a later drop has nothing to restore.
    colorsBeforeDialog_.reset();
    emit colorChanged({QColor(), colors_.end});
}

void QControlColorWheel::dropDialogColors()
{
    if (!colorsBeforeDialog_) return;
    // The colours are back in place before colorsDropped goes out, so a receiver that asks for
    // them gets the old ones.
    colors_ = *std::exchange(colorsBeforeDialog_, {});
    update();
    emit colorsDropped();
}

void QControlColorWheel::contextMenuEvent(QContextMenuEvent* event)
{
    if (isPoppedUp()) return;
    if (!modeActions_) {
        modeActions_ = new QActionGroup(this);
        for (const char* text : {"HSV", "RGB"})
            modeActions_->addAction(text)->setCheckable(true);
        connect(modeActions_, &QActionGroup::triggered, this, &QControlColorWheel::OnContextMenu);
    }
    // The actions stand in the order of DisplayMode, and the mode serves as their index here and
    // in OnContextMenu; a new mode has to be added at the same position in both. The group owns
    // the actions, so they outlive the menu, which is local.
    modeActions_->actions()[displayMode_]->setChecked(true);
    QMenu menu;
    menu.addActions(modeActions_->actions());
    menu.addSeparator();
    menu.addActions(learnMenu()->actions());
    Dialogs::exec(menu, *this, event->globalPos());
}

void QControlColorWheel::OnContextMenu(QAction* action)
{
    setDisplayMode(modeActions_->actions().indexOf(action) == Rgb ? Rgb : Hsv);
}

void QControlColorWheel::applyCommand(const CControlMessage& message)
{
    const QColor color(QRgb(message.getValue()));
    // Takes the same way as a colour tried in the dialog: each message is announced as a change,
    // and the Up event also as a finished one.
    computeCursorPositionFromColor(color);
    if (message.getEvent() == CControlMessage::Up) emit colorChanged({QColor(), color});
}

// The parts of the HSV wheel that no colour changes.
void QControlColorWheel::drawWheelImage()
{
    const Rings rings(radius_);
    const QPointF center = paintCenter();
    wheelImage_ = emptyPicture(*this);
    QPainter painter(&wheelImage_);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(kOutline);
    painter.setBrush(hueGradient(center));
    painter.drawPath(ring(rings.hueOuter, rings.hueInner));
    painter.setPen(Qt::NoPen);
    painter.setBrush(sectorGradient(center));
    painter.drawPath(ring(rings.hueInner, rings.markerInner));
}

void QControlColorWheel::paintCentre(QPainter& painter, double radius) const
{
    // The start colour fills the middle and passes into the end colour at the rim; a single colour
    // gives an even disc.
    QRadialGradient gradient(paintCenter(), radius);
    gradient.setColorAt(0, colors_.start);
    gradient.setColorAt(1, colors_.end);
    painter.setPen(kOutline);
    painter.setBrush(gradient);
    painter.drawEllipse(paintCenter(), radius, radius);
}

// The marks of both colours on a component's ring, and the span between them.
void QControlColorWheel::paintMarks(QPainter& painter, ColorPart which) const
{
    // Each mark has an edge that stands out where the mark itself is like the colour under it.
    struct Look
    {
        QColor mark;
        QColor edge;
        QColor span;
    };
    static const Look kHueLook{Qt::white, QColor(0, 0, 0, 160), QColor(125, 125, 125, 150)};
    static const Look kSaturationLook{Qt::black, QColor(255, 255, 255, 160), QColor(125, 125, 125, 150)};
    static const Look kOtherLook{QColor(230, 230, 230), QColor(0, 0, 0, 160), QColor(255, 255, 255, 150)};
    const Look& look = which == ColorPart::Hue          ? kHueLook
                       : which == ColorPart::Saturation ? kSaturationLook
                                                        : kOtherLook;
    constexpr double kMarkWidth = 5;

    const Rings rings(radius_);
    // The comparisons with Brightness rely on the order of ColorPart, in which the HSV components
    // have to come before red, green and blue.
    const double outer = which == ColorPart::Hue          ? rings.hueOuter
                         : which <= ColorPart::Brightness ? rings.arcOuter
                                                          : rings.rgbOuter;
    const double inner = which == ColorPart::Hue          ? rings.markerInner
                         : which <= ColorPart::Brightness ? rings.arcInner
                                                          : rings.rgbInner;
    const int start = partOf(colors_.start, which);
    const int end = partOf(colors_.end, which);
    const auto drawMark = [&](int value) {
        const int angle = angleOfValue(which, value);
        const QLineF mark(paintPointAt(angle, inner), paintPointAt(angle, outer));
        // Two strokes make one mark: the edge is 5 pixels wide, the mark on it 3, which leaves a
        // pixel of edge on both sides.
        painter.setPen(QPen(look.edge, kMarkWidth, Qt::SolidLine, Qt::FlatCap));
        painter.drawLine(mark);
        painter.setPen(QPen(look.mark, kMarkWidth - 2, Qt::SolidLine, Qt::FlatCap));
        painter.drawLine(mark);
    };
    if (start != end) {
        // On the hue ring the span covers only the markers. Saturation runs clockwise.
        const double spanOuter = which == ColorPart::Hue ? rings.hueInner : outer;
        // The sector is filled towards growing angles. Saturation 50 lies at 229 degrees and 200
        // at 133, so the fill begins at the end mark and covers 96 degrees; unswapped it would go
        // the other way round, over 264.
        const int from = angleOfValue(which, which == ColorPart::Saturation ? end : start);
        const int to = angleOfValue(which, which == ColorPart::Saturation ? start : end);
        painter.fillPath(ringSector(spanOuter, inner, from, wrapped(to - from)), look.span);
        drawMark(start);
    }
    // Drawn last, the end mark lies on top where the two overlap, and it is the one mark of a
    // single value.
    drawMark(end);
}

// Without the preview the middle is a hole.
QRegion QControlColorWheel::shape() const
{
    return disc(radius_ + 2);
}

void QControlColorWheel::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    beginPainting(painter);
    paintBody(painter, radius_ - 1);
    const Rings rings(radius_);
    const QPointF center = paintCenter();

    if (displayMode_ == Hsv) {
        // Drawn at the first painting in HSV mode and then reused, as it depends on nothing but
        // the fixed radius.
        if (wheelImage_.isNull()) drawWheelImage();
        painter.drawPixmap(0, 0, wheelImage_);
        if (centrePreview_) paintCentre(painter, rings.centre);
        QPainterPath gap;
        gap.addRect(center.x() - kHalfGap, 0, 2 * kHalfGap, height());
        painter.fillPath(ring(rings.arcOuter, rings.arcInner).subtracted(gap),
                         saturationValueGradient(center, colors_.end));
        for (ColorPart which : kHsvComponents)
            paintMarks(painter, which);
        return;
    }
    if (centrePreview_) paintCentre(painter, rings.rgbCentre);
    // Each arc leaves a degree free at both ends.
    for (int from : {-29, 91, 211})
        painter.fillPath(ringSector(rings.rgbOuter, rings.rgbInner, from, 118), rgbGradient(center, colors_.end));
    for (ColorPart which : kRgbComponents)
        paintMarks(painter, which);
}
