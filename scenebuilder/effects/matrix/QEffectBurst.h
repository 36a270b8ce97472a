// Rings of the colours that grow out of the centre.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectBurst : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Burst";
    enum Parameter { ColorWidth, Gradient };

    QEffectBurst();
    QString name() const override { return kName; }

private:
    QImage renderFrame(int index) override;
};
