/*
 * Turns and lines up the plan's selected fixtures. An arrangement takes their sizes, computes
 * places and lets the items glide there, after which the view fits the plan; a turn happens at
 * once. Sizes and items are both fetched in selection order, because places are matched to items
 * by index. canMove() decides whether any of this is offered, and each change of it has to go
 * through OnMoveEnable() to reach the items and buttons.
 */
#include "scenebuilder/plan/PlanToolBar.h"

#include "scenebuilder/plan/Arrangements.h"
#include "scenebuilder/plan/QGraphicsView2D.h"
#include "scenebuilder/plan/QViewItemFixture.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "support/QtTralex.h"
#include "widgets/patch/QMatrixInputDialog.h"

#include <QActionGroup>
#include <QLabel>
#include <QMenu>
#include <QParallelAnimationGroup>
#include <QVariantAnimation>

namespace {

constexpr int kMoveMSecs = 1000;
constexpr int kTurnDegrees = 45;

} // namespace

PlanToolBar::PlanToolBar(QGraphicsView2D* view) : view_(view), plan_(view->plan())
{
    move_ = addCommand(":/move.png", "Enable move fixture(s)");
    move_->setCheckable(true);
    connect(move_, &QAction::triggered, this, &PlanToolBar::OnMoveEnable);
    rotate_ = addCommand(":/rotate.png", "Rotate fixture(s)");
    connect(rotate_, &QAction::triggered, this, &PlanToolBar::OnRotate);
    addSeparator();
    addArrangements();
    addSeparator();
    connect(addCommand(":/zoomMinus.png", "Zoom minus"), &QAction::triggered, view, &QGraphicsView2D::zoomOut);
    connect(addCommand(":/zoomPlus.png", "Zoom plus"), &QAction::triggered, view, &QGraphicsView2D::zoomIn);
    connect(addCommand(":/zoomFit.png", "General zoom"), &QAction::triggered, view, &QGraphicsView2D::OnFitOnScreen);

    addStretch();
    auto* label = new QLabel(QtTralex::tr("Selection mode: "));
    label->setIndent(8);
    addWidget(label);
    auto* modes = new QActionGroup(this);
    addChoice(modes, ":/selectArea.png", "Rectangle");
    addChoice(modes, ":/selectLasso.png", "Lasso");
    addChoice(modes, ":/selectDrag.png", "Drag Over");
    // A choice's data is its number in the group, so the choices must be added in the order of the
    // SelectionMode values.
    connect(modes, &QActionGroup::triggered, this,
            [this](QAction* mode) { plan_->setSelectionMode(QViewScene2D::SelectionMode(mode->data().toInt())); });
    // Comes last, since it ends in updateActions(), which uses rotate_ and arrangements_.
    setMoveEnabled(true);
}

void PlanToolBar::addArrangements()
{
    auto* matrices = new QMenu(this);
    const QIcon icon(":/square.png");
    QAction* square = matrices->addAction(icon, QtTralex::tr("Move in square matrix"), this, &PlanToolBar::OnPosSquare);
    QAction* custom = matrices->addAction(icon, QtTralex::tr("Move in custom matrix"), this, &PlanToolBar::OnPosCustom);
    // One action serves as the button and as the first entry of its menu, so both are enabled and
    // disabled together.
    addAction(square);
    addMenu(square, matrices, QToolButton::MenuButtonPopup);
    arrangements_ = {square, custom};

    const auto add = [this](const char* icon, const char* text, void (PlanToolBar::*arrange)()) {
        arrangements_.append(addCommand(icon, text));
        connect(arrangements_.last(), &QAction::triggered, this, arrange);
    };
    add(":/circle.png", "Move in circle", &PlanToolBar::OnPosCircle);
    add(":/horizontal.png", "Move in H line", &PlanToolBar::OnPosHLine);
    add(":/vertical.png", "Move in V line", &PlanToolBar::OnPosVLine);
}

void PlanToolBar::setMoveEnabled(bool enabled)
{
    move_->setChecked(enabled);
    // setChecked() does not emit triggered(), so the slot must be called here.
    OnMoveEnable();
}

void PlanToolBar::setMoveLocked(bool locked)
{
    // The check mark stays untouched, so unlocking brings back the user's choice.
    move_->setEnabled(!locked);
    OnMoveEnable();
}

bool PlanToolBar::canMove() const
{
    return move_->isEnabled() && move_->isChecked();
}

void PlanToolBar::OnMoveEnable()
{
    for (QViewItemFixture* item : plan_->fixtureItems())
        item->setFlag(QGraphicsItem::ItemIsMovable, canMove());
    updateActions();
}

void PlanToolBar::updateActions()
{
    // With moving off the count is 0, which disables everything below. Turning needs one fixture,
    // lining up two.
    const int count = canMove() ? plan_->selectedFixtures().size() : 0;
    rotate_->setEnabled(count >= 1);
    for (QAction* action : qAsConst(arrangements_))
        action->setEnabled(count >= 2);
}

void PlanToolBar::finishMoving()
{
    // Jumping to the end time sets the final positions, so what follows starts from where the
    // fixtures were going. A finished animation is deleted a little later, so the pointer alone
    // does not tell that it runs.
    if (animation_ && animation_->state() == QAbstractAnimation::Running) animation_->setCurrentTime(kMoveMSecs);
}

void PlanToolBar::OnRotate()
{
    finishMoving();
    const QTransform turn = QTransform().rotate(kTurnDegrees);
    // Positions are the corners of discs, and it is the discs' centres that go round.
    const QPointF pivot = plan_->selectedFixturesRect().center() - QViewItemFixtureBeam::kCentre;
    for (QViewItemFixture* item : plan_->selectedFixtures()) {
        // An item 50 to the right of the pivot ends up 35.4 to the right and 35.4 below: an eighth
        // of a turn clockwise.
        item->setPos(pivot + turn.map(item->pos() - pivot));
        item->setTransform(turn);
        item->applyTransform();
    }
}

void PlanToolBar::OnPosSquare()
{
    // The root is cut: 10 fixtures get 3 columns, and so three full rows and a fourth with one.
    moveInMatrix(squareColumns(plan_->selectedFixtures().size()));
}

void PlanToolBar::OnPosCustom()
{
    const auto [rows, columns] =
        QMatrixInputDialog::getMatrix(window(), QtTralex::tr("Custom matrix"), plan_->selectedFixtures().size());
    if (rows > 0) moveInMatrix(columns);
}

void PlanToolBar::OnPosHLine()
{
    // As many columns as fixtures make a single row. With none selected this is 0, which
    // moveInMatrix() ignores.
    moveInMatrix(plan_->selectedFixtures().size());
}

void PlanToolBar::OnPosVLine()
{
    moveInMatrix(1);
}

void PlanToolBar::OnPosCircle()
{
    const QVector<QSizeF> sizes = selectedSizes();
    // arrangeInCircle() reads the first size, so it must not get an empty list.
    if (sizes.isEmpty()) return;
    moveTo(arrangeInCircle(sizes, plan_->selectedFixturesRect().center() - QViewItemFixtureBeam::kCentre));
}

QVector<QSizeF> PlanToolBar::selectedSizes() const
{
    QVector<QSizeF> sizes;
    for (const QViewItemFixture* item : plan_->selectedFixtures(QViewScene2D::Order::Selection))
        sizes.append(item->boundingRect().size());
    return sizes;
}

void PlanToolBar::moveInMatrix(int columns)
{
    // arrangeInMatrix() divides by the number of columns.
    if (columns > 0) moveTo(arrangeInMatrix(selectedSizes(), columns, plan_->selectedFixturesRect().topLeft()));
}

void PlanToolBar::moveTo(const QVector<QPointF>& places)
{
    finishMoving();
    auto* all = new QParallelAnimationGroup(this);
    // The selection must still be the one the places were computed for, or places[i] belongs to
    // another item or does not exist.
    const QList<QViewItemFixture*> items = plan_->selectedFixtures(QViewScene2D::Order::Selection);
    for (int i = 0; i < items.size(); ++i) {
        // The glides are children of the group and are deleted with it.
        auto* glide = new QVariantAnimation(all);
        glide->setDuration(kMoveMSecs);
        glide->setStartValue(items[i]->pos());
        glide->setEndValue(places[i]);
        // The connection ends with the item, which may be deleted on its way.
        connect(glide, &QVariantAnimation::valueChanged, items[i],
                [item = items[i]](const QVariant& place) { item->setPos(place.toPointF()); });
    }
    // Also emitted when finishMoving() cuts the glide short.
    connect(all, &QAbstractAnimation::finished, view_, &QGraphicsView2D::OnFitOnScreen);
    animation_ = all;
    // The group deletes itself when it stops; animation_ is a QPointer and turns null then.
    all->start(QAbstractAnimation::DeleteWhenStopped);
}
