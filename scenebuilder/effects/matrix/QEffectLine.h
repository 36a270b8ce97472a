// Two opposite wedges that turn round the centre, over the first colour.
#pragma once

#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"

class QEffectLine : public QEffectMatrixColor
{
public:
    static constexpr char kName[] = "Line";
    enum Parameter { Length };

    QEffectLine();
    QString name() const override { return kName; }

private:
    QImage renderFrame(int index) override;
};
