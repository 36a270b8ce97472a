// Edits the colours between which a white or amber channel runs: one of three ready-made ranges, or the user's own.
#pragma once

#include "editor/controls/basic/DrawnControl.h"
#include "editor/support/ColorRef.h"

#include <QDialog>

#include <array>

namespace zephora {

class CColorPicker;
class CZFLChannel;
class EditorContext;

// A box for each end of the range, above the gradient between them. In custom mode a click chooses the end to edit, or
// makes it white or amber.
class CWAColors : public DrawnControl
{
    Q_OBJECT

public:
    static constexpr QRect kWhiteBox{10, 10, 20, 20};
    static constexpr QRect kAmberBox{10, 40, 20, 20};

    explicit CWAColors(QWidget* parent);

    ColorRef firstColor() const { return ends_[0]; }
    ColorRef secondColor() const { return ends_[1]; }
    ColorRef activeColor() const { return ends_[activeEnd_]; }
    void setRange(ColorRef first, ColorRef second, bool customMode);
    void setActiveColor(ColorRef color);
    QRect endBox(int end) const;

signals:
    // With the colour of the end that is now being edited.
    void colorChosen(zephora::ColorRef color);

protected:
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput& mouse) override;

private:
    std::array<ColorRef, 2> ends_{0, kWhite};
    int activeEnd_ = 1;
    bool customMode_ = true;
};

class CWhiteAmberDlg : public QDialog
{
    Q_OBJECT

public:
    CWhiteAmberDlg(EditorContext& context, const CZFLChannel& channel, QWidget* parent);

    const CWAColors& colors() const { return *colors_; }

protected:
    void resizeEvent(QResizeEvent* event) override;

private:
    void showRange(ColorRef first, ColorRef second, bool customMode);

    CWAColors* const colors_;
    CColorPicker* const picker_;
};

} // namespace zephora
