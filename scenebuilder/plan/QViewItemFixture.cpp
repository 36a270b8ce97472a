/*
 * Draws a fixture's body as one outline around the discs of its beams, and keeps the show's
 * fixture in step with the item. Outline and bounds are worked out from the beam items, so
 * updateOutline has to follow whatever moves them. Position changes reach the show through
 * itemChange, once the item is on a plan.
 */
#include "scenebuilder/plan/QViewItemFixture.h"

#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/QORVTimerLocker.h"
#include "scenebuilder/plan/Arrangements.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"

#include <QApplication>
#include <QPainter>
#include <QStyleOptionGraphicsItem>

namespace {

constexpr int kMargin = 4;
// Library positions are multiplied by this: (1, 0) becomes (52, 0), which leaves 2 between discs
// of 50.
constexpr int kBeamPitch = QViewItemFixtureBeam::kSize + 2;
// Shows a dark fixture on a dark plan.
const QColor kRimColor(128, 128, 128, 150);

} // namespace

QViewItemFixture::QViewItemFixture(CORVFixture* fixture) : fixture_(fixture)
{
    setFlags(ItemIsMovable | ItemIsSelectable | ItemSendsGeometryChanges);
    setAcceptHoverEvents(true);
    setCacheMode(DeviceCoordinateCache);
    setPos(fixture->GetPosition());
    for (CORVFixtureBeam* beam : fixture->GetBeams())
        beams_.append(new QViewItemFixtureBeam(beam, this));
    updateOutline();
}

void QViewItemFixture::setAllSelected(bool selected)
{
    for (QViewItemFixtureBeam* beam : qAsConst(beams_))
        beam->setSelected(selected);
    setSelected(selected);
}

// Fixtures of another type than the presets page's are disabled, and faint.
void QViewItemFixture::setPresence(double share)
{
    setOpacity(isEnabled() ? share : share * 0.3);
}

void QViewItemFixture::spreadBeams()
{
    for (int i = 0; i < beams_.size(); ++i)
        beams_[i]->setPos(fixture_->GetZFLFixture()->GetBeam(i).GetPosition() * kBeamPitch);
    updateOutline();
}

void QViewItemFixture::applyTransform()
{
    // scenePos() includes the transformation, so this has to come before resetTransform. A beam at
    // (52, 0) in an item scaled by 2 ends up at (104, 0).
    for (QViewItemFixtureBeam* beam : qAsConst(beams_))
        beam->setPos(beam->scenePos() - pos());
    resetTransform();
    updateOutline();
}

void QViewItemFixture::updateOutline()
{
    prepareGeometryChange();
    outline_.clear();
    // Keeps the overlap of two discs filled; Qt's default rule would leave a hole there.
    outline_.setFillRule(Qt::WindingFill);
    for (const QViewItemFixtureBeam* beam : qAsConst(beams_))
        outline_.addEllipse(beam->boundingRect().translated(beam->pos()));
    bounds_ = childrenBoundingRect().adjusted(-kMargin, -kMargin, kMargin, kMargin);
}

void QViewItemFixture::paint(QPainter* painter, const QStyleOptionGraphicsItem* option, QWidget*)
{
    beginPainting(*painter);
    const bool isLit = isEnabled() && (option->state & (QStyle::State_Selected | QStyle::State_MouseOver));
    // The black fill then covers the inner half of the pen, so 2 of the highlight's 4 units remain
    // visible.
    painter->strokePath(outline_, isLit ? QPen(QApplication::palette().highlight(), kMargin) : QPen(kRimColor, 3));
    painter->fillPath(outline_, Qt::black);
}

QVariant QViewItemFixture::itemChange(GraphicsItemChange change, const QVariant& value)
{
    if (change == ItemPositionHasChanged && plan()) {
        const QORVTimerLocker locker("QViewItemFixture::itemChange ");
        // While the mouse is down the show gets the snapped point, and the item stays where it was
        // dragged. A move that snaps to the fixture's present position marks nothing, which is why
        // the comparison comes before SetPosition.
        const QPoint position = plan()->isMouseDown() ? snapToGrid(pos().toPoint()) : pos().toPoint();
        if (position != fixture_->GetPosition()) markMoved(*fixture_);
        fixture_->SetPosition(position);
    } else if (change == ItemEnabledHasChanged) {
        setPresence(1);
    }
    return PlanItem::itemChange(change, value);
}
