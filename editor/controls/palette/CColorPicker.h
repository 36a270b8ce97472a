// Chooses a colour, or the two of a half colour: on a wheel and a value bar, as numbers, or from the screen. In a
// view's palette its swatch is dragged into a channel.
#pragma once

#include "editor/controls/basic/CDIB.h"
#include "editor/controls/palette/CellGrid.h"
#include "editor/controls/palette/Hsv.h"

#include <array>

class QCheckBox;
class QScrollBar;
class QSpinBox;

namespace zephora {

class Eyedropper;

class CColorPicker : public DrawnControl
{
    Q_OBJECT

public:
    CColorPicker(EditorContext& context, PaletteMode mode, bool withHalfColor, QWidget* parent);

    ColorRef firstColor() const { return colors_[0]; }
    ColorRef secondColor() const { return colors_[1]; }
    // Sets the colour that is being edited: the second one after a right press in two-colour mode, else the first.
    void setColor(ColorRef color);
    // Also switches two-colour mode on.
    void setTwoColors(ColorRef first, ColorRef second);
    bool isTwoColorMode() const;
    // The colour or half-colour preset that the swatch shows.
    CCurPreset preset() const;
    void updateTexts();

    QPoint wheelCentre() const { return origin() + QPoint(125, 110); }
    QRect valueBar() const { return {origin() + QPoint(246, 50), QSize(20, 168)}; }
    QRect swatch() const { return {origin() + QPoint(235, 7), QSize(40, 32)}; }
    QSize sizeHint() const override;

signals:
    // After every change, with the first colour.
    void colorChanged(zephora::ColorRef color);
    // A double click in single-choice mode.
    void confirmed();

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override;
    bool onWheel(int notches) override;
    bool focusNextPrevChild(bool next) override;

private:
    enum class Grip { None, Wheel, ValueBar, Swatch };
    enum Field { Red, Green, Blue, Hue, Saturation, Value, FieldCount };

    QPoint origin() const;
    QRect fieldRect(int field) const;
    void placeChildren();
    void drawSwatch(QPainter& painter) const;
    void drawMarkers(QPainter& painter) const;
    void chooseTarget(Qt::MouseButton button);
    void pick(const QPoint& point);
    void onFieldEdited(int field);
    void publish(ColorRef color, const Hsv& hsv);
    void setSwatchHot(bool hot);
    void beginDrag();

    EditorContext& context_;
    const PaletteMode mode_;
    QScrollBar* const scrollBar_; // counts pixels
    Eyedropper* const eyedropper_;
    std::array<QSpinBox*, FieldCount> fields_;
    QCheckBox* halfColor_ = nullptr;
    CDIB valueBarImage_;

    std::array<ColorRef, 2> colors_{kWhite, kWhite};
    int target_ = 0;
    Hsv hsv_; // of the target; it keeps the hue of a grey
    Grip grip_ = Grip::None;
    QPoint pressPoint_;
    bool swatchHot_ = false;
};

} // namespace zephora
