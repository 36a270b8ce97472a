/*
 * Shows the path of a position effect above its sliders; buttons, parameters and beams are left to
 * the base class.
 */
#include "scenebuilder/panels/effects/QWidgetPosEffect.h"

#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/position/QEffectPosition.h"
#include "widgets/pickers/QControlPositionEffect.h"

QWidgetPosEffect::QWidgetPosEffect(QWidget* parent)
    : QWidgetEffect(positionEffects(), parent), path_(new QControlPositionEffect)
{
    // The path comes first, since choosing a generator calls effectChanged.
    setView(path_, Qt::AlignHCenter);
    OnButtonGroupEffectsClicked(0);
}

void QWidgetPosEffect::effectChanged()
{
    path_->setEffect(static_cast<QEffectPosition*>(effect()));
}
