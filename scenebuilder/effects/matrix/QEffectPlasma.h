// The sum of four cosine waves whose phases drift, coloured through a palette.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

#include <array>

class QEffectPlasma : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Plasma";
    enum Parameter { SizeX, SizeX2, SizeY, SizeY2, SpeedX, SpeedX2, SpeedY, SpeedY2 };

    QEffectPlasma();
    QString name() const override { return kName; }
    void setColors(const QVector<QColor>& colors) override;

private:
    QImage renderFrame(int index) override;
    void buildPalette();

    std::array<QRgb, 256> palette_;
};
