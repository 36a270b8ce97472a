/*
 * Draws the picture of a switch block and paints a lever for each address bit over it, in the
 * upper position for a set bit and the lower one for a clear bit.
 */
#include "widgets/patch/QControlDipSwitch.h"

#include "support/style/QORVStyle.h"

#include <QPainter>

namespace {

// Where the levers lie on the picture.
constexpr int kSwitches = 10;
constexpr int kPitch = 7;
constexpr QRect kOn(16, 6, 4, 5);
constexpr QRect kOff(16, 11, 4, 5);

} // namespace

QControlDipSwitch::QControlDipSwitch(QWidget* parent) : QWidget(parent)
{
    setFixedSize(90, 30);
}

void QControlDipSwitch::setAddress(int address)
{
    address_ = address;
    update();
}

void QControlDipSwitch::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.drawPixmap(rect(), QORVStyle::picture(QStringLiteral(":/Resources/dipswitch.png"), devicePixelRatioF()));
    for (int bit = 0; bit < kSwitches; ++bit) {
        // Address 5 is binary 101, so the first and the third lever are on.
        const bool isOn = (address_ >> bit) & 1;
        QColor color = palette().color(isOn ? QPalette::Highlight : QPalette::WindowText);
        if (!isOn) color.setAlphaF(0.6);
        painter.fillRect((isOn ? kOn : kOff).translated(bit * kPitch, 0), color);
    }
}
