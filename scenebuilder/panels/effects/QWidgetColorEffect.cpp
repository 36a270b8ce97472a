/*
 * Ties a colour-matrix effect to a box on the plan: whichever beams have their centre in the box
 * play the effect, each at its relative place in it. Choosing a generator hands the new effect to
 * box and palette, and changed colours go back to the effect. updateBox has to be called again
 * whenever the box or the beams may have moved.
 */
#include "scenebuilder/panels/effects/QWidgetColorEffect.h"

#include "scenebuilder/effects/EffectLocker.h"
#include "scenebuilder/effects/EffectRegistries.h"
#include "scenebuilder/effects/matrix/QEffectMatrixColor.h"
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "widgets/pickers/QControlColorPalette.h"

namespace {

constexpr int kFirstBoxSize = 100;

} // namespace

QWidgetColorEffect::QWidgetColorEffect(QViewScene2D* plan, const QPoint& corner, QWidget* parent)
    : QWidgetEffect(matrixEffects(), parent), plan_(plan), palette_(new QControlColorPalette)
{
    setView(palette_);
    connect(palette_, &QControlColorPalette::colorChanged, this, &QWidgetColorEffect::ColorPaletteChanged);
    // There is no box yet, so effectChanged passes it over; the box gets the effect from its own
    // constructor below.
    OnButtonGroupEffectsClicked(0);
    box_ = new QViewItemBox(corner.x(), corner.y(), kFirstBoxSize, kFirstBoxSize, matrix());
    plan->addBox(box_);
}

QWidgetColorEffect::~QWidgetColorEffect()
{
    // The box refers to the effect, which the base class destroys only after this.
    plan_->deleteBox(box_);
}

QEffectMatrixColor* QWidgetColorEffect::matrix() const
{
    return static_cast<QEffectMatrixColor*>(effect());
}

void QWidgetColorEffect::effectChanged()
{
    if (box_) box_->setEffect(matrix());
    palette_->setColors(matrix()->colors());
    palette_->setVisible(!matrix()->colors().isEmpty());
}

void QWidgetColorEffect::ColorPaletteChanged(const QVector<QColor>& colors)
{
    const EffectLocker locker("QWidgetColorEffect::ColorPaletteChanged ");
    // An empty palette belongs to an effect without colours and must not be written back.
    if (!colors.isEmpty()) matrix()->setColors(colors);
}

void QWidgetColorEffect::updateBox()
{
    const QRectF area = box_->sceneArea();
    QList<CORVFixtureBeam*> beams;
    std::vector<EffectLayer::Spot> spots;
    for (const QViewItemFixtureBeam* item : plan_->beamItems()) {
        const QPointF centre = item->scenePos() + QViewItemFixtureBeam::kCentre;
        if (!area.contains(centre)) continue;
        const QPointF offset = centre - area.topLeft();
        beams.append(item->beam());
        // The place is a fraction of the box: with the box at (200, 100) and 100 by 100 in size, a
        // beam centred at (250, 125) gets (0.5, 0.25).
        spots.push_back({item->beam(), {offset.x() / area.width(), offset.y() / area.height()}});
    }

    // The search is done before locking. Beams and spots are then replaced under one lock, so that
    // they always match.
    const EffectLocker locker("QWidgetColorEffect::updateBox ");
    playOn(beams);
    layer()->spots.swap(spots);
    box_->setImage(layer()->frame);
}
