// A turning wheel of the colours, twisted from ring to ring.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectSpiral : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Spiral";
    enum Parameter { Radius, ArmCount, Gradient };

    QEffectSpiral();
    QString name() const override { return kName; }

private:
    QImage renderFrame(int index) override;
};
