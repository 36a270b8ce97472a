// One parameter of a preset: a title above a picture of the effect, a value box and a slider.
#pragma once

#include <QPixmap>
#include <QWidget>

namespace zephora {

class CBitmapSliderZeph;
class CEditValue;
class CKorAnimate;
class CKorTitle;

// What a parameter counts, and how far.
struct ValueScale
{
    enum class Unit {
        Percent,
        Opening,    // of the beam, in degrees
        Angle,      // of an indexed gobo or prism, in degrees
        KiloKelvin, // from 1
        Frequency,  // in tenths of a hertz
    };

    static constexpr ValueScale percent() { return {Unit::Percent, 100}; }
    static constexpr ValueScale angle() { return {Unit::Angle, 720}; }
    static constexpr ValueScale frequency(int maximum = 100) { return {Unit::Frequency, maximum}; }

    bool isFrequency() const { return unit == Unit::Frequency; }
    QString text(int value) const;
    // Of a picture strip with that many frames: the frame for a value, and the milliseconds between two frames with
    // which the strip runs at a frequency (0 stops it).
    int frameFor(int value, int frameCount) const;
    static int periodFor(int value, int frameCount);

    Unit unit;
    int maximum;
};

// A picture strip of artwork/editor/effects.txt, played backwards on request.
QPixmap effectStrip(const QString& name, bool backwards = false);
// A frame for each colour temperature.
QPixmap temperatureStrip();

class ValueRow : public QWidget
{
    Q_OBJECT

public:
    enum class Bound { Minimum, Maximum, Only };

    ValueRow(Bound bound, QWidget* parent);

    // The value stays as it is given, even outside the scale, until the user changes it. Only a temperature is held
    // within the scale, as its colour is.
    void configure(const ValueScale& scale, const QPixmap& strip, int value);
    int value() const { return value_; }

private:
    int sliderOffset() const { return scale_.unit == ValueScale::Unit::KiloKelvin ? 0 : 1; }
    void showValue(bool isFinal);

    const Bound bound_;
    CKorTitle* const title_;
    CKorAnimate* const picture_;
    CEditValue* const box_;
    CBitmapSliderZeph* const slider_;
    ValueScale scale_ = ValueScale::percent();
    int frameCount_ = 1;
    int value_ = 0;
};

} // namespace zephora
