/*
 * Edits one or two colours through a wheel, a value bar, six number boxes and an eyedropper. Their
 * changes all end in publish, which stores the colour under target_ with its hsv_, refreshes the
 * boxes and the bar and emits colorChanged. chooseTarget settles beforehand which of the two
 * colours is meant. A press sets grip_, by which later moves either pick a colour or start a drag
 * of the swatch, until onGestureEnd clears it. Wheel, bar, swatch and boxes are placed from
 * origin(), so scrolling moves them together.
 */
#include "editor/controls/palette/CColorPicker.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/palette/Eyedropper.h"
#include "editor/dialogs/Refusals.h"
#include "editor/support/Words.h"

#include <QCheckBox>
#include <QLineEdit>
#include <QPainter>
#include <QScrollBar>
#include <QSpinBox>
#include <QWheelEvent>
#include <QtMath>

#include <utility>

namespace zephora {
namespace {

constexpr int kWheelRadius = 100;
constexpr int kMarkerReach = 4; // how far the marker at an end of the value bar stands out
constexpr int kScrollBarWidth = 16;
constexpr int kScrollStep = 18;

// Rounds down, so the offset (71, 71), 100.4 pixels long, still counts as within the wheel's
// radius of 100.
int distanceOf(const QPoint& offset)
{
    return int(std::hypot(offset.x(), offset.y()));
}

// Hue 0 lies to the right and grows counter-clockwise; the centre is white.
void drawWheel(QPainter& painter, const QPointF& centre)
{
    QConicalGradient hues(centre, 0);
    // Seven stops, 60 degrees apart; the last repeats hue 0 and so closes the circle without a
    // seam.
    for (int sector = 0; sector <= 6; ++sector)
        hues.setColorAt(sector / 6.0, QColor::fromHsv(sector % 6 * 60, 255, 255));
    // White fades from opaque at the centre to transparent at the rim. Laid over the hues, it
    // shows the saturation growing outwards.
    QRadialGradient whiteness(centre, kWheelRadius);
    whiteness.setStops({{0, Qt::white}, {1, QColor(255, 255, 255, 0)}});
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    for (const QBrush& layer : {QBrush(hues), QBrush(whiteness)}) {
        painter.setBrush(layer);
        painter.drawEllipse(centre, kWheelRadius + 1, kWheelRadius + 1);
    }
    painter.restore();
}

class NumberField : public QSpinBox
{
public:
    using QSpinBox::QSpinBox;

protected:
    // A number that is too large becomes the largest. Qt would drop its last digit, and so turn 300 into 30.
    QValidator::State validate(QString& text, int& cursor) const override
    {
        // toInt gives 0 for text that is no number, which therefore goes on to the check of
        // QSpinBox unchanged.
        if (locale().toInt(text) > maximum()) {
            text = QString::number(maximum());
            cursor = text.size();
            showLimits(*lineEdit(), minimum(), maximum());
        }
        return QSpinBox::validate(text, cursor);
    }

    // The wheel scrolls the picker.
    void wheelEvent(QWheelEvent* event) override { event->ignore(); }
};

} // namespace

CColorPicker::CColorPicker(EditorContext& context, PaletteMode mode, bool withHalfColor, QWidget* parent)
    : DrawnControl(parent), context_(context), mode_(mode), scrollBar_(new QScrollBar(Qt::Vertical, this)),
      eyedropper_(new Eyedropper(this))
{
    for (int field = 0; field < FieldCount; ++field) {
        QSpinBox* const box = fields_[field] = new NumberField(this);
        box->setRange(0, field == Hue ? 359 : 255);
        box->setAlignment(Qt::AlignCenter);
        // In a view the keyboard belongs to the channel strip until a box is clicked.
        box->setFocusPolicy(mode == PaletteMode::DragSource ? Qt::ClickFocus : Qt::StrongFocus);
        connect(box, qOverload<int>(&QSpinBox::valueChanged), this, [this, field] { onFieldEdited(field); });
    }
    // Without this box halfColor_ stays null and the picker never enters two-colour mode.
    if (withHalfColor) {
        halfColor_ = new QCheckBox(this);
        halfColor_->setFocusPolicy(fields_[Red]->focusPolicy());
        connect(halfColor_, &QCheckBox::toggled, this, [this](bool on) {
            eyedropper_->acceptsRightButton = on;
            // The second colour cannot be edited once the mode is off, so each switch goes back to
            // the first.
            target_ = 0;
            setColor(firstColor());
        });
    }
    scrollBar_->setSingleStep(kScrollStep);
    connect(scrollBar_, &QScrollBar::valueChanged, this, &CColorPicker::placeChildren);
    // As in onMousePress, a true result of commitPendingEdits cancels the action.
    connect(eyedropper_, &Eyedropper::armed, this, [this](Qt::MouseButton button) {
        if (context_.commitPendingEdits())
            eyedropper_->disarm();
        else
            chooseTarget(button);
    });
    connect(eyedropper_, &Eyedropper::picked, this, [this](const QColor& color) { setColor(toColorRef(color)); });

    // Each pixel holds the number of its row, so publish recolours the bar by replacing the
    // palette alone. The 168 rows fit into a byte.
    valueBarImage_.create(valueBar().width(), valueBar().height());
    for (int row = 0; row < valueBarImage_.height(); ++row)
        std::fill_n(valueBarImage_.row(row), valueBarImage_.width(), quint8(row));
    updateTexts();
    // Has to come last, because publish fills the boxes and reads the height of the bar's image.
    setColor(kWhite);
}

void CColorPicker::setColor(ColorRef color)
{
    publish(color, rgbToHsv(color));
}

void CColorPicker::setTwoColors(ColorRef first, ColorRef second)
{
    // The pair is stored before the box is checked, because the toggled handler publishes the
    // first colour at once. A box that was already checked sends no signal, so the target is reset
    // here too.
    colors_ = {first, second};
    if (halfColor_) halfColor_->setChecked(true);
    target_ = 0;
    setColor(first);
}

bool CColorPicker::isTwoColorMode() const
{
    return halfColor_ && halfColor_->isChecked();
}

CCurPreset CColorPicker::preset() const
{
    CCurPreset entry;
    entry.kind = isTwoColorMode() ? PresetFunction::HalfColor : PresetFunction::Color;
    entry.name = getWordText(isTwoColorMode() ? Word::HalfColor : Word::Color);
    entry.color = firstColor();
    if (isTwoColorMode()) entry.color2 = secondColor();
    return entry;
}

void CColorPicker::updateTexts()
{
    if (halfColor_) halfColor_->setText(getWordText(Word::HalfColor));
}

// Takes the colour in both forms, so that a hue set on the wheel or in a box is not computed back
// from RGB, where a grey has none.
void CColorPicker::publish(ColorRef color, const Hsv& hsv)
{
    colors_[target_] = color;
    hsv_ = hsv;
    // Two equal halves would be no half colour.
    if (isTwoColorMode() && firstColor() == secondColor()) colors_[1] = kWhite;

    const QColor rgb = toQColor(color);
    const int numbers[FieldCount] = {rgb.red(), rgb.green(), rgb.blue(), hsv.hue, hsv.saturation, hsv.value};
    for (int field = 0; field < FieldCount; ++field) {
        // Otherwise setValue would call onFieldEdited while some boxes still hold the numbers of
        // the old colour.
        const QSignalBlocker blocker(fields_[field]);
        // An equal number is not set again, which leaves the text alone in the box that is being
        // typed in.
        if (fields_[field]->value() != numbers[field]) fields_[field]->setValue(numbers[field]);
    }

    const int rows = valueBarImage_.height();
    std::array<quint8, 3 * 256> shades{};
    for (int row = 0; row < rows; ++row) {
        // Brightest at the top: of 168 rows, row 0 gets the value 253 and row 167 gets 0.
        const ColorRef shade = hsvToRgb({hsv.hue, hsv.saturation, int((rows - 1 - row) * (255.0 / rows))});
        for (int part = 0; part < 3; ++part)
            shades[3 * row + part] = quint8(shade >> 8 * part);
    }
    valueBarImage_.setPalette(shades.data());
    update();
    emit colorChanged(firstColor());
}

void CColorPicker::onFieldEdited(int field)
{
    const auto number = [this](Field which) { return fields_[which]->value(); };
    // Relies on Field listing red, green and blue before Hue.
    if (field < Hue) return setColor(makeColorRef(number(Red), number(Green), number(Blue)));
    // Published as typed, since a way through RGB and back could change the numbers in the other
    // HSV boxes.
    const Hsv hsv{number(Hue), number(Saturation), number(Value)};
    publish(hsvToRgb(hsv), hsv);
}

// In a view Tab stays among the fields, which take the keyboard only after a click.
bool CColorPicker::focusNextPrevChild(bool next)
{
    QVector<QWidget*> stops(fields_.begin(), fields_.end());
    if (halfColor_) stops += halfColor_;
    const int current = stops.indexOf(focusWidget());
    // Qt also comes here when the picker is hidden, to take the keyboard away from it.
    if (mode_ != PaletteMode::DragSource || current < 0 || !isVisible()) return DrawnControl::focusNextPrevChild(next);
    // A step back adds size - 1 rather than subtracting 1, so the index never turns negative: with
    // 7 stops, 0 leads to 6.
    stops[(current + (next ? 1 : stops.size() - 1)) % stops.size()]->setFocus(next ? Qt::TabFocusReason
                                                                                   : Qt::BacktabFocusReason);
    return true;
}

QSize CColorPicker::sizeHint() const
{
    return {312, halfColor_ ? 330 : 296};
}

QPoint CColorPicker::origin() const
{
    // A picker that scrolls moves its contents 10 pixels to the left, which makes room for the
    // scroll bar.
    return {scrollBar_->maximum() > 0 ? 6 : 16, -scrollBar_->value()};
}

QRect CColorPicker::fieldRect(int field) const
{
    // Three boxes to a row: field 4, the saturation, lies in column 1 of row 1, at (122, 262) from
    // the origin.
    return {origin() + QPoint(32 + field % 3 * 90, 232 + field / 3 * 30), QSize(58, 24)};
}

void CColorPicker::resizeEvent(QResizeEvent*)
{
    // With a size hint of 330 and a height of 300 the scroll bar runs from 0 to 30.
    scrollBar_->setRange(0, qMax(0, sizeHint().height() - height()));
    scrollBar_->setPageStep(height());
    scrollBar_->setGeometry(width() - kScrollBarWidth, 0, kScrollBarWidth, height());
    scrollBar_->setVisible(scrollBar_->maximum() > 0);
    // Needed although valueChanged is connected to it: that signal stays away if the value still
    // fits the new range, while origin() may have shifted sideways.
    placeChildren();
}

void CColorPicker::placeChildren()
{
    eyedropper_->move(origin() + QPoint(4, 10));
    for (int field = 0; field < FieldCount; ++field)
        fields_[field]->setGeometry(fieldRect(field));
    if (halfColor_) halfColor_->setGeometry({origin() + QPoint(14, 299), QSize(256, 24)});
    // The wheel and the letters are part of the cached picture and would stay at the old origin.
    dropCachedPicture();
}

void CColorPicker::paintCached(QPainter& painter)
{
    painter.fillRect(rect(), Qt::white);
    drawWheel(painter, wheelCentre());
    painter.setFont(cellFont(18, QFont::Bold));
    for (int field = 0; field < FieldCount; ++field) {
        const QRect box = fieldRect(field);
        // The letters follow the order of Field.
        drawTextLine(painter, {box.left() - 24, box.top(), 24, box.height()}, QString("%1: ").arg("RGBHSV"[field]),
                     {120, 120, 120}, Qt::AlignRight | Qt::AlignVCenter);
    }
}

void CColorPicker::paintLive(QPainter& painter)
{
    painter.drawImage(valueBar(), valueBarImage_.toImage());
    drawFrame(painter, valueBar(), kNeutralFrame);
    drawSwatch(painter);
    drawMarkers(painter);
}

void CColorPicker::drawSwatch(QPainter& painter) const
{
    // beginDrag clears grip_ as the drag starts, so from then on the pending presets keep the
    // swatch highlighted.
    const bool isHeld = grip_ == Grip::Swatch || context_.drag.dragPendingPresets;
    if (swatchHot_ || isHeld) drawHighlight(painter, swatch(), isHeld);
    const auto fill = [&](const QRect& area, ColorRef color) {
        painter.fillRect(area, toQColor(color));
        drawFrame(painter, area, kNeutralFrame);
    };
    const QRect inner = swatch().adjusted(3, 3, -3, -3);
    fill(inner, firstColor());
    if (isTwoColorMode()) fill(inner.adjusted(inner.width() / 2, 0, 0, 0), secondColor());
}

// Black inside white, which shows on every colour.
void CColorPicker::drawMarkers(QPainter& painter) const
{
    const double angle = qDegreesToRadians(double(hsv_.hue));
    const double radius = hsv_.saturation * double(kWheelRadius) / 255;
    // The sine is negated because y grows downwards: hue 90 at full saturation lies 100 pixels
    // above the centre.
    const QPoint onWheel = wheelCentre() + QPoint(int(std::cos(angle) * radius), -int(std::sin(angle) * radius));
    const QRect bar = valueBar();
    const int onBar = bottomEdge(bar) - bar.height() * hsv_.value / 255;
    for (const QRect& marker :
         {QRect(onWheel - QPoint(5, 5), QSize(10, 10)), QRect(bar.left() - 2, onBar - 4, bar.width() + 4, 8)}) {
        drawFrame(painter, marker, Qt::black);
        drawFrame(painter, marker.adjusted(1, 1, -1, -1), Qt::white);
    }
}

void CColorPicker::chooseTarget(Qt::MouseButton button)
{
    const int target = button == Qt::RightButton ? 1 : 0;
    // If the target stays, nothing is published: setColor would derive hsv_ anew and lose the hue
    // of a grey.
    if (std::exchange(target_, target) != target) setColor(colors_[target]);
}

void CColorPicker::pick(const QPoint& point)
{
    // Starts from the current colour, so the wheel leaves the value alone and the bar leaves hue
    // and saturation.
    Hsv hsv = hsv_;
    if (grip_ == Grip::Wheel) {
        const QPoint offset = point - wheelCentre();
        // atan2 gives -180 to 180 degrees. A point straight below the centre yields -90, which
        // becomes hue 270.
        const int degrees = int(qRadiansToDegrees(std::atan2(double(-offset.y()), double(offset.x()))));
        hsv.hue = degrees < 0 ? degrees + 360 : degrees;
        // The captured mouse may move far outside the wheel, where the saturation stays at 255.
        hsv.saturation = qMin(255, distanceOf(offset) * 255 / kWheelRadius);
    } else {
        // A point 84 pixels above the foot of the bar, half its height, gives 127. Points beyond
        // its ends are limited to 0 or 255.
        hsv.value = qBound(0, (bottomEdge(valueBar()) - point.y()) * 255 / valueBar().height(), 255);
    }
    publish(hsvToRgb(hsv), hsv);
}

void CColorPicker::setSwatchHot(bool hot)
{
    if (std::exchange(swatchHot_, hot) != hot) update();
}

void CColorPicker::beginDrag()
{
    if (grip_ != Grip::Swatch) return;
    // Cleared first, so that a held swatch starts one drag only, although both moving and leaving
    // lead here.
    grip_ = Grip::None;
    dragPresets(context_, {preset()});
}

void CColorPicker::onMousePress(const MouseInput& mouse)
{
    if (!(mouse.isLeft() || (mouse.isRight() && isTwoColorMode())) || context_.commitPendingEdits()) return;
    chooseTarget(mouse.button);
    pressPoint_ = mouse.point;
    if (swatch().contains(mouse.point)) {
        // The swatch does not capture the mouse, so that onMouseMove gets past pick to the test
        // for a drag.
        if (mode_ == PaletteMode::DragSource && mouse.isLeft()) grip_ = Grip::Swatch;
        return update();
    }
    const bool isOnWheel = distanceOf(mouse.point - wheelCentre()) <= kWheelRadius;
    // The bar can also be gripped a little beyond its ends, where the marker stands out.
    if (!isOnWheel && !valueBar().adjusted(0, -kMarkerReach, 0, kMarkerReach).contains(mouse.point)) return;
    captureMouse();
    grip_ = isOnWheel ? Grip::Wheel : Grip::ValueBar;
    // A click alone already picks. The grip must be set by now, since pick chooses between wheel
    // and bar by it.
    pick(mouse.point);
}

void CColorPicker::onDoubleClick(const MouseInput& mouse)
{
    // Elsewhere the second click of a quick pair counts as an ordinary press, so no pick is lost.
    if (!mouse.isLeft() || !swatch().contains(mouse.point)) return onMousePress(mouse);
    if (mode_ == PaletteMode::DragSource)
        appendPresets(context_, {preset()});
    else
        emit confirmed();
}

void CColorPicker::onMouseMove(const MouseInput& mouse)
{
    if (hasCapture()) return pick(mouse.point);
    // Runs on moves without a button too; beginDrag ignores them unless the swatch is held.
    if (isDragDistance(pressPoint_, mouse.point)) beginDrag();
    setSwatchHot(mode_ == PaletteMode::DragSource && swatch().contains(mouse.point));
}

void CColorPicker::onMouseRelease(const MouseInput& mouse)
{
    releaseCapture();
    if (mouse.isLeft()) context_.endDrag(DragSource::PresetPalette, mouse.point);
}

void CColorPicker::onGestureEnd()
{
    grip_ = Grip::None;
    update();
}

void CColorPicker::onMouseLeave()
{
    // A fast mouse can leave before a move has covered the drag distance, so leaving with the
    // swatch held also starts the drag.
    beginDrag();
    setSwatchHot(false);
}

bool CColorPicker::onWheel(int notches)
{
    // The scroll bar limits the value to its range.
    scrollBar_->setValue(scrollBar_->value() - notches * kScrollStep);
    return true;
}

} // namespace zephora
