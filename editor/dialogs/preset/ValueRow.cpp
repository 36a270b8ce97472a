#include "editor/dialogs/preset/ValueRow.h"

#include "editor/controls/basic/CBitmapSliderZeph.h"
#include "editor/controls/basic/CEditValue.h"
#include "editor/controls/basic/CKorAnimate.h"
#include "editor/controls/basic/CKorTitle.h"
#include "editor/controls/basic/Pictures.h"
#include "editor/model/ColorTemperature.h"
#include "editor/support/Words.h"

#include <QGridLayout>
#include <QPainter>

namespace zephora {
namespace {

using Unit = ValueScale::Unit;

constexpr int kFrameWidth = CKorAnimate::kFrameSize.width();

Word::Id titleOf(Unit unit, bool isMaximum)
{
    if (unit == Unit::Frequency) return isMaximum ? Word::MaximumFrequency : Word::MinimumFrequency;
    if (unit == Unit::Angle) return isMaximum ? Word::AngleMax : Word::AngleMin;
    return isMaximum ? Word::Maximum : Word::Minimum;
}

} // namespace

QString ValueScale::text(int value) const
{
    if (unit == Unit::Frequency) return QString::asprintf("%2.2f Hz", value / 10.0);
    return QString::number(value) + (unit == Unit::Percent ? " %" : unit == Unit::KiloKelvin ? " k (x1K)" : " °");
}

int ValueScale::frameFor(int value, int frameCount) const
{
    const qint64 frame = unit == Unit::KiloKelvin ? value
                         : unit == Unit::Angle    ? value % 360 * frameCount / 360
                                                  : qint64(value) * frameCount / qMax(1, maximum);
    return int(qBound<qint64>(0, frame, frameCount - 1));
}

int ValueScale::periodFor(int value, int frameCount)
{
    return value <= 0 ? 0 : int(1000 / (value / 10.0 * frameCount));
}

QPixmap effectStrip(const QString& name, bool backwards)
{
    const QPixmap strip = editorPicture("effects/" + name);
    if (!backwards) return strip;
    QPixmap reversed = strip;
    QPainter painter(&reversed);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    const int pixels = strip.height(); // of a frame's side
    const int frameCount = strip.width() / pixels;
    for (int frame = 0; frame < frameCount; ++frame)
        painter.drawPixmap(QRect(QPoint(frame * kFrameWidth, 0), CKorAnimate::kFrameSize), strip,
                           QRect((frameCount - 1 - frame) * pixels, 0, pixels, pixels));
    painter.end();
    return reversed;
}

QPixmap temperatureStrip()
{
    QPixmap strip = effectStrip("filter");
    QPainter painter(&strip);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    for (int frame = 0; frame < logicalSize(strip).width() / kFrameWidth; ++frame)
        painter.fillRect(QRect(QPoint(frame * kFrameWidth, 0), CKorAnimate::kFrameSize), toQColor(filterColor(frame)));
    painter.end();
    return strip;
}

ValueRow::ValueRow(Bound bound, QWidget* parent)
    : QWidget(parent), bound_(bound), title_(new CKorTitle({}, this)), picture_(new CKorAnimate(this)),
      box_(new CEditValue(this)), slider_(new CBitmapSliderZeph(this))
{
    title_->setVisible(bound != Bound::Only);
    picture_->setFixedSize(60, 60);
    box_->setFixedWidth(84);
    box_->setAlignment(Qt::AlignCenter);
    box_->slider = slider_;

    auto* grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(title_, 0, 0, 1, 2);
    grid->addWidget(picture_, 1, 0, 2, 1, Qt::AlignCenter);
    grid->addWidget(box_, 1, 1, Qt::AlignCenter);
    grid->addWidget(slider_, 2, 1, Qt::AlignCenter);

    const auto follow = [this](bool isFinal) {
        return [this, isFinal](int position) {
            value_ = position - sliderOffset();
            showValue(isFinal);
        };
    };
    connect(slider_, &CBitmapSliderZeph::moving, this, follow(false));
    connect(slider_, &CBitmapSliderZeph::moved, this, follow(true));
}

void ValueRow::configure(const ValueScale& scale, const QPixmap& strip, int value)
{
    scale_ = scale;
    value_ = scale.unit == Unit::KiloKelvin ? qBound(1, value, scale.maximum) : value;
    title_->setTitle(getWordText(titleOf(scale.unit, bound_ == Bound::Maximum)));
    box_->step = scale.isFrequency() ? 10 : 1;
    box_->maxValue = scale.maximum / box_->step;
    box_->offset = sliderOffset();
    slider_->setLook(scale.unit == Unit::KiloKelvin ? CBitmapSliderZeph::Look::ColorTemperature
                                                    : CBitmapSliderZeph::Look::Round);
    slider_->setRange(1, scale.maximum + sliderOffset());
    slider_->setPos(qMin(value, scale.maximum) + sliderOffset());
    frameCount_ = logicalSize(strip).width() / kFrameWidth;
    picture_->load(strip, frameCount_);
    picture_->play(0);
    showValue(true);
}

void ValueRow::showValue(bool isFinal)
{
    box_->setText(scale_.text(value_));
    if (!scale_.isFrequency())
        picture_->setFrame(scale_.frameFor(value_, frameCount_));
    else if (isFinal)
        picture_->play(ValueScale::periodFor(value_, frameCount_));
}

} // namespace zephora
