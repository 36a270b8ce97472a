// The panel of a position effect, with its path.
#pragma once

#include "scenebuilder/panels/effects/QWidgetEffect.h"

class QControlPositionEffect;

class QWidgetPosEffect : public QWidgetEffect
{
    Q_OBJECT

public:
    explicit QWidgetPosEffect(QWidget* parent = nullptr);

private:
    void effectChanged() override;

    QControlPositionEffect* path_;
};
