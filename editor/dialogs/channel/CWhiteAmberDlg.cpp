/*
 * Edits the two end colours of a channel's range. The radio buttons load a ready-made pair or the
 * channel's own into CWAColors, which holds the colours. In custom mode that control and the
 * colour picker keep each other in step over one active end. The channel itself is only read; the
 * edited pair is available through colors().
 */
#include "editor/dialogs/channel/CWhiteAmberDlg.h"

#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/palette/CColorPicker.h"
#include "editor/dialogs/DialogButtons.h"
#include "editor/model/CZFLChannel.h"
#include "editor/support/Words.h"
#include "support/dialogs/WindowPlacement.h"

#include <QGridLayout>
#include <QPainter>
#include <QRadioButton>

namespace zephora {
namespace {

constexpr ColorRef kWarmWhite = makeColorRef(254, 255, 178);

} // namespace

CWAColors::CWAColors(QWidget* parent) : DrawnControl(parent)
{
    setMinimumSize(312, 70);
}

// Leaves activeEnd_ alone, so the same end stays selected when the range changes.
void CWAColors::setRange(ColorRef first, ColorRef second, bool customMode)
{
    ends_ = {first, second};
    customMode_ = customMode;
    update();
}

// Emits nothing, so a colour that comes from the picker isn't sent back to it.
void CWAColors::setActiveColor(ColorRef color)
{
    ends_[activeEnd_] = color;
    update();
}

QRect CWAColors::endBox(int end) const
{
    // In custom mode the first box moves from x = 10 to x = 70, clear of the W and A boxes and
    // their letters, which start at x = 35. The second box hangs on the right edge: at a width of
    // 312 it starts at x = 282.
    return {end == 1 ? width() - 30 : customMode_ ? 70 : 10, 10, 20, 20};
}

void CWAColors::paintLive(QPainter& painter)
{
    const auto drawBox = [&](const QRect& box, ColorRef color, const QString& letter = {}) {
        painter.fillRect(box, toQColor(color));
        drawFrame(painter, box, Qt::gray);
        drawTextLine(painter, box.translated(25, 0), letter, Qt::black, Qt::AlignLeft | Qt::AlignVCenter);
    };
    painter.fillRect(rect(), Qt::white);
    painter.setFont(cellFont(14));
    if (customMode_) {
        drawBox(kWhiteBox, kWhite, "W");
        drawBox(kAmberBox, kAmber, "A");
        // Painted before the end boxes, so that only a rim of 2 pixels stays visible around the
        // active one.
        painter.fillRect(endBox(activeEnd_).adjusted(-2, -2, 2, 2), kHighlightFrame);
    }
    drawBox(endBox(0), firstColor());
    drawBox(endBox(1), secondColor());
    // Starts level with the first box, which in custom mode also keeps the bar clear of the amber
    // box.
    const QRect bar = rectFromEdges(endBox(0).left(), 40, width() - 10, height() - 10);
    fillHorizontalGradient(painter, bar, {toQColor(firstColor()), toQColor(secondColor())});
    drawFrame(painter, bar, kNeutralFrame);
    drawFrame(painter, rect(), kNeutralFrame);
}

void CWAColors::onMousePress(const MouseInput& mouse)
{
    if (!customMode_ || !mouse.isLeft()) return;
    // W and A recolour the active end, while the box of the other end only moves the selection
    // there. In each case the colour that is now active is reported, so the picker follows. A
    // press elsewhere, or on the end already active, changes nothing.
    if (kWhiteBox.contains(mouse.point))
        setActiveColor(kWhite);
    else if (kAmberBox.contains(mouse.point))
        setActiveColor(kAmber);
    else if (endBox(1 - activeEnd_).contains(mouse.point))
        activeEnd_ = 1 - activeEnd_;
    else
        return;
    update();
    emit colorChosen(activeColor());
}

CWhiteAmberDlg::CWhiteAmberDlg(EditorContext& context, const CZFLChannel& channel, QWidget* parent)
    : QDialog(parent), colors_(new CWAColors(nullptr)),
      picker_(new CColorPicker(context, PaletteMode::SingleChoice, false, nullptr))
{
    setWindowTitle(channel.name);
    auto* ranges = new QGridLayout;
    const auto addRange = [&](Word::Id word, ColorRef first, ColorRef second) {
        auto* button = new QRadioButton(getWordText(word));
        button->setChecked(word == Word::Custom);
        // The count is read before the button is added: the fourth button finds 3 and goes to row
        // 1, column 0.
        ranges->addWidget(button, ranges->count() / 3, ranges->count() % 3);
        // The colours are captured by value, so a click on Custom loads the pair that the channel
        // had when the dialog opened.
        connect(button, &QAbstractButton::clicked, this, [=] { showRange(first, second, word == Word::Custom); });
    };
    addRange(Word::ColdWhite, 0, kWhite);
    addRange(Word::WarmWhite, 0, kWarmWhite);
    addRange(Word::Amber, 0, kAmber);
    addRange(Word::Custom, channel.colorMin, channel.colorMax);

    auto* column = new QVBoxLayout(this);
    column->setSizeConstraint(QLayout::SetFixedSize);
    column->addLayout(ranges);
    column->addWidget(colors_);
    column->addWidget(picker_, 0, Qt::AlignHCenter);
    column->addLayout(makeOkCancelRow(*this));

    connect(colors_, &CWAColors::colorChosen, picker_, &CColorPicker::setColor);
    connect(picker_, &CColorPicker::colorChanged, colors_, &CWAColors::setActiveColor);
    showRange(channel.colorMin, channel.colorMax, true);
}

void CWhiteAmberDlg::showRange(ColorRef first, ColorRef second, bool customMode)
{
    colors_->setRange(first, second, customMode);
    picker_->setVisible(customMode);
    // Has to follow setRange, since activeColor() reads the new pair.
    if (customMode) picker_->setColor(colors_->activeColor());
}

void CWhiteAmberDlg::resizeEvent(QResizeEvent*)
{
    // Showing the picker makes the dialog grow, as its layout fixes the size to the contents, and
    // it could then reach past the edge of the screen.
    keepOnScreen(*this);
}

} // namespace zephora
