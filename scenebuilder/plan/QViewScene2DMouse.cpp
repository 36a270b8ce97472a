// What the mouse does on the plan. Only boxes get mouse events themselves; fixtures are selected and moved from here.
#include "scenebuilder/plan/QViewItemBox.h"
#include "scenebuilder/plan/QViewItemFixture.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"

#include <QApplication>
#include <QGraphicsSceneMouseEvent>
#include <QGraphicsView>

namespace {

// Halving and adding 110 lifts a component of 0 to 110 and one of 255 to 237, so a dark highlight
// gives a pale fill too. The alpha of 100 lets the items under the band show through.
QColor rubberBandFill(const QColor& highlight)
{
    const auto pale = [](int component) { return qMin(component / 2 + 110, 255); };
    return {pale(highlight.red()), pale(highlight.green()), pale(highlight.blue()), 100};
}

} // namespace

// Gives the items under a scene position, topmost first. The scene needs at least one view,
// because the transform of the first is used to hit items that ignore the zoom. The rubber band
// lies under the pointer while it is dragged and is taken out, so callers can treat the first
// entry as what the user points at.
QList<QGraphicsItem*> QViewScene2D::itemsAt(const QPointF& position) const
{
    QList<QGraphicsItem*> found =
        items(position, Qt::IntersectsItemShape, Qt::DescendingOrder, views().constFirst()->transform());
    found.removeOne(rubberBand_);
    return found;
}

void QViewScene2D::mousePressEvent(QGraphicsSceneMouseEvent* event)
{
    QGraphicsItem* item = itemsAt(event->scenePos()).value(0);
    // Kept from the first button on. A second press during the same gesture must not overwrite it,
    // since cancelGesture() goes back to it and the release compares with it.
    if (!mouseDown_) selectionBefore_ = selection();
    // If the pressed button is the only one held, a gesture still open has missed its release and
    // is dropped here.
    if (event->buttons() == event->button()) endGesture();
    // A second button changes nothing about a drag.
    if (gesture_ != Gesture::None) return;
    event->accept();
    hasMoved_ = false;

    // mouseDown_ stays false for a box, so its release neither selects beams nor emits
    // beamsChosen().
    if (auto* box = qgraphicsitem_cast<QViewItemBox*>(item); box && event->button() == Qt::LeftButton) {
        gesture_ = Gesture::Box;
        emit boxPressed(box);
        // The blocker comes after boxPressed(), which it would swallow too. From here on the
        // scene's own signals stay silent while the selection is emptied and the box takes the
        // press.
        const QSignalBlocker blocker(this);
        clearSelectionLists();
        return QGraphicsScene::mousePressEvent(event);
    }

    mouseDown_ = true;
    // The pen paints wherever it is pressed, but the paint bucket on an empty place goes on to the
    // selection below.
    if (tool_ == Tool::Pen || (tool_ == Tool::PaintBucket && item)) return paintAt(*event);
    if (event->button() != Qt::LeftButton) return;

    const bool isPlain = event->modifiers() == Qt::NoModifier;
    // Shift draws a band even when the press lands on an item, and keeps what is selected. A press
    // with Ctrl on an item enters neither branch: gesture_ stays None, and the release adds the
    // beam as a click.
    if (!item || event->modifiers() & Qt::ShiftModifier) {
        if (isPlain) changeSelection([this] { clearSelectionLists(); });
        startRubberBand(event->scenePos());
    } else if (isPlain) {
        // Pressing an item that is already selected keeps the whole selection, so that a drag
        // moves the group. Pressing another one replaces the selection first.
        changeSelection([this, item] {
            if (!item->isSelected()) clearSelectionLists();
            item->setSelected(true);
        });
        gesture_ = Gesture::Moving;
        lastPosition_ = event->scenePos();
        // Has to follow the change of selection, as these are the fixtures that will move and that
        // cancelGesture() puts back.
        for (QViewItemFixture* each : qAsConst(selectedFixtures_))
            positionsBefore_.insert(each, each->pos());
    }
}

void QViewScene2D::mouseMoveEvent(QGraphicsSceneMouseEvent* event)
{
    // Comes first, so that a move without buttons ends a lost gesture and then counts as hovering
    // below.
    if (!event->buttons()) letGo();
    if ((gesture_ == Gesture::Moving || gesture_ == Gesture::Box) && !hasMoved(*event)) return;
    if (gesture_ == Gesture::Moving)
        moveSelection(*event);
    else if (gesture_ == Gesture::RubberBand)
        growRubberBand(event->scenePos());
    else if (mouseDown_ && tool_ == Tool::Pen)
        paintAt(*event);
    else if (!event->buttons())
        for (QViewItemBox* box : qAsConst(boxes_))
            box->offerHandle(event->scenePos());
    QGraphicsScene::mouseMoveEvent(event);
}

void QViewScene2D::mouseReleaseEvent(QGraphicsSceneMouseEvent* event)
{
    // The box gets its release before the gesture ends, and with two buttons down the gesture
    // lasts until both are up.
    if (gesture_ == Gesture::Box) {
        const QSignalBlocker blocker(this);
        QGraphicsScene::mouseReleaseEvent(event);
        if (!event->buttons()) endGesture();
        return;
    }
    if (event->buttons()) return;
    // Read now because endGesture() resets it inside the change below.
    const bool wasDown = mouseDown_;
    changeSelection([this, event] {
        // A trail has already selected its beams on the way; the other modes select by the
        // finished outline here.
        if (gesture_ == Gesture::RubberBand && selectionMode_ != SelectionMode::DragOver)
            selectAllOf(items(rubberBandPath_, Qt::IntersectsItemShape, Qt::AscendingOrder));
        const bool isClick = mouseDown_ && gesture_ == Gesture::None && tool_ == Tool::Select;
        // A band also takes what lies under the pointer, so a Shift click, whose band has no area,
        // still selects its beam.
        if (isClick || gesture_ == Gesture::RubberBand) selectAllOf(itemsAt(event->scenePos()));
        endGesture();
    });
    if (wasDown && selection() != selectionBefore_) emit beamsChosen();
    QGraphicsScene::mouseReleaseEvent(event);
}

// Another window may have got the release, such as the pad that a fixture's key opens.
void QViewScene2D::letGo()
{
    if (auto* box = qgraphicsitem_cast<QViewItemBox*>(mouseGrabberItem())) box->endDrag();
    const bool wasDown = mouseDown_;
    endGesture();
    if (wasDown && selection() != selectionBefore_) emit beamsChosen();
}

// Undoes the gesture. The positions are put back before endGesture() forgets them, and the
// selection is restored only if the press was not on a box.
void QViewScene2D::cancelGesture()
{
    for (auto moved = positionsBefore_.cbegin(); moved != positionsBefore_.cend(); ++moved)
        moved.key()->setPos(moved.value());
    if (auto* box = qgraphicsitem_cast<QViewItemBox*>(mouseGrabberItem())) box->cancelDrag();
    const bool wasDown = mouseDown_;
    endGesture();
    if (wasDown) changeSelection([this] { selectBeams(selectionBefore_); });
}

// Can be called with no gesture open: the exchange leaves a null pointer, and deleting null does
// nothing. Deleting the band also takes it out of the scene.
void QViewScene2D::endGesture()
{
    positionsBefore_.clear();
    delete std::exchange(rubberBand_, nullptr);
    gesture_ = Gesture::None;
    mouseDown_ = false;
}

// Paints only if the topmost item is a beam. It looks at buttons(), not button(), because a move
// event names no single button. With both held, left wins and gives type 0.
void QViewScene2D::paintAt(const QGraphicsSceneMouseEvent& event)
{
    auto* beam = qgraphicsitem_cast<QViewItemFixtureBeam*>(itemsAt(event.scenePos()).value(0));
    if (!beam || !(event.buttons() & (Qt::LeftButton | Qt::RightButton))) return;
    const uchar type = event.buttons() & Qt::LeftButton ? 0 : 1;
    if (tool_ == Tool::Pen)
        emit itemDrawedWithPen(beam, type);
    else
        emit itemDrawedWithPaint(beam, type);
}

// A press that trembles only selects.
bool QViewScene2D::hasMoved(const QGraphicsSceneMouseEvent& event)
{
    const QPoint way = event.screenPos() - event.buttonDownScreenPos(Qt::LeftButton);
    // Once far enough, the answer stays true until the next gesture, so dragging back to the start
    // still moves the items. With a drag distance of 10, a way of (6, 4) counts and (5, 4) does
    // not.
    hasMoved_ = hasMoved_ || way.manhattanLength() >= QApplication::startDragDistance();
    return hasMoved_;
}

void QViewScene2D::moveSelection(const QGraphicsSceneMouseEvent& event)
{
    // lastPosition_ is untouched while hasMoved() holds moves back, so the first step covers the
    // whole way since the press and the fixtures don't lag behind the pointer.
    const QPointF step = event.scenePos() - std::exchange(lastPosition_, event.scenePos());
    for (QViewItemFixture* item : qAsConst(selectedFixtures_))
        if (item->flags() & QGraphicsItem::ItemIsMovable) item->moveBy(step.x(), step.y());
}

void QViewScene2D::startRubberBand(const QPointF& position)
{
    gesture_ = Gesture::RubberBand;
    pressPosition_ = position;
    rubberBandPath_ = QPainterPath(position);
    // A trail gets no brush, since Qt would fill an open path as if it were closed.
    const bool isTrail = selectionMode_ == SelectionMode::DragOver;
    rubberBand_ = addPath(rubberBandPath_, QPen(palette().highlight(), 4, isTrail ? Qt::SolidLine : Qt::DashLine),
                          isTrail ? QBrush() : rubberBandFill(palette().color(QPalette::Highlight)));
}

void QViewScene2D::growRubberBand(const QPointF& position)
{
    // The rectangle is built anew from the press point each time. Dragging up or left gives a
    // negative size, which normalized() turns round. The other modes append to the path.
    if (selectionMode_ == SelectionMode::Rectangle) {
        rubberBandPath_.clear();
        rubberBandPath_.addRect(QRectF(pressPosition_, position).normalized());
    } else {
        rubberBandPath_.lineTo(position);
    }
    rubberBand_->setPath(rubberBandPath_);
    if (selectionMode_ == SelectionMode::DragOver) changeSelection([&] { selectAllOf(itemsAt(position.toPoint())); });
}

// Fixtures follow their beams.
void QViewScene2D::selectAllOf(const QList<QGraphicsItem*>& items)
{
    for (QGraphicsItem* item : items)
        if (item->type() == QViewItemFixtureBeam::Type) item->setSelected(true);
}
