// The panel of a colour-matrix effect, with its colours. The beams under its box on the plan play it.
#pragma once

#include "scenebuilder/panels/effects/QWidgetEffect.h"

class QControlColorPalette;
class QEffectMatrixColor;
class QViewItemBox;
class QViewScene2D;

class QWidgetColorEffect : public QWidgetEffect
{
    Q_OBJECT

public:
    // Puts its box on the plan with the corner there, and takes it away when it goes. The plan outlives the panel.
    QWidgetColorEffect(QViewScene2D* plan, const QPoint& corner, QWidget* parent = nullptr);
    ~QWidgetColorEffect() override;

    QViewItemBox* box() const { return box_; }
    // Shows the frame that was previewed last, and finds the beams that are under the box now.
    void updateBox();

private:
    QEffectMatrixColor* matrix() const;
    void effectChanged() override;
    void ColorPaletteChanged(const QVector<QColor>& colors);

    QViewScene2D* plan_;
    QViewItemBox* box_ = nullptr;
    QControlColorPalette* palette_;
};
