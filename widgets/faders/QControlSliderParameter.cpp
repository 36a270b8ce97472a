/*
 * Keeps a name, a horizontal slider and a number side by side. The slider alone holds the value
 * and its limits, so a value set by code takes the same path as one set by hand: through
 * onValueChanged() to the number and on to the valueChanged signal.
 */
#include "widgets/faders/QControlSliderParameter.h"

#include <QHBoxLayout>
#include <QLabel>
#include <QSlider>

QControlSliderParameter::QControlSliderParameter(QWidget* parent)
    : QWidget(parent), name_(new QLabel(this)), slider_(new QSlider(Qt::Horizontal, this)),
      valueText_(new QLabel(QStringLiteral("000"), this))
{
    name_->setMinimumWidth(100);
    slider_->setGeometry(0, 0, 130, 20);
    slider_->setTickInterval(1);

    auto* row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(name_);
    row->addWidget(slider_);
    row->addWidget(valueText_);

    connect(slider_, &QSlider::valueChanged, this, &QControlSliderParameter::onValueChanged);
    connect(slider_, &QSlider::sliderReleased, this, &QControlSliderParameter::onSliderReleased);
}

void QControlSliderParameter::setText(const QString& text)
{
    name_->setText(text);
}

void QControlSliderParameter::setMinimum(int minimum)
{
    slider_->setMinimum(minimum);
}

void QControlSliderParameter::setMaximum(int maximum)
{
    slider_->setMaximum(maximum);
}

void QControlSliderParameter::setValue(int value)
{
    // QSlider pulls the value into its limits and reports it only if it differs from the old one.
    slider_->setValue(value);
}

int QControlSliderParameter::value() const
{
    return slider_->value();
}

void QControlSliderParameter::onValueChanged(int value)
{
    // Filled up with zeros, so 7 shows as 007.
    valueText_->setText(QStringLiteral("%1").arg(value, 3, 10, QLatin1Char('0')));
    emit valueChanged(slider_->value());
}

void QControlSliderParameter::onSliderReleased()
{
    emit valueChanged(slider_->value());
}
