// Stripes of the colours that slide along a direction, by one whole cycle in a period.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectChasing : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Chasing";
    enum Parameter { ColorWidth, Angle, Gradient };

    QEffectChasing();
    QString name() const override { return kName; }

private:
    QImage renderFrame(int index) override;
};
