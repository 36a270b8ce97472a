// Flames that are lit at random along the bottom and rise, coloured by their heat.
#pragma once

#include "scenebuilder/effects/matrix/HeatField.h"
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

#include <array>

class QEffectFire : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Fire";
    enum Parameter { NumberOfFlames, FlameWidth, FlameHeight, Hotspot };

    QEffectFire();
    QString name() const override { return kName; }
    const QImage& frame(int tick) override;

private:
    QImage renderFrame(int index) override;
    void parametersChanged() override;
    void buildPalette();
    // Burns through the frames from `first` to `last`.
    void simulate(int first, int last);
    void lightFlames(int index);

    HeatField heat_;
    std::array<QRgb, 256> palette_;
    std::array<int, 5000> randomValues_;
};
