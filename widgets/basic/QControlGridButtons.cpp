#include "widgets/basic/QControlGridButtons.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"

#include <QCoreApplication>
#include <QGraphicsObject>
#include <QGraphicsView>
#include <QScrollBar>
#include <QVBoxLayout>
#include <QWheelEvent>
#include <QtMath>

namespace {

// The buttons fill the height, so that there is mostly nothing to scroll but the width: the wheel does that.
class GridView : public QGraphicsView
{
public:
    // Opaque, so that a progress bar repaints nothing behind the grid.
    explicit GridView(QWidget* parent) : QGraphicsView(parent) { viewport()->setAttribute(Qt::WA_OpaquePaintEvent); }

protected:
    void drawBackground(QPainter* painter, const QRectF& area) override
    {
        painter->fillRect(area, QColor(palette().color(QPalette::Window).rgb()));
    }

    void wheelEvent(QWheelEvent* event) override
    {
        if (verticalScrollBar()->maximum() > verticalScrollBar()->minimum())
            QGraphicsView::wheelEvent(event);
        else
            QCoreApplication::sendEvent(horizontalScrollBar(), event);
    }
};

} // namespace

QControlGridButtons::QControlGridButtons(MakeButton makeButton, QWidget* parent)
    : QWidget(parent), makeButton_(std::move(makeButton)), view_(new GridView(this)), scene_(new QGraphicsScene(this))
{
    setObjectName(QStringLiteral("transparent"));
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMouseTracking(true);
    view_->setAlignment(Qt::AlignLeft | Qt::AlignTop);
    view_->setScene(scene_);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(view_);
}

void QControlGridButtons::addSceneButton(CORVScene* scene, int cell)
{
    QGraphicsObject* button = makeButton_(scene);
    const CORVShow* show = theApp()->currentShow();
    if (show && show->GetCurrentScene() == scene) button->setSelected(true);
    // Another scene may have got the place while this one was disabled.
    if (scene->GetPosition().isNull() || !scene_->items(button->pos()).isEmpty()) button->setPos(freeCellFrom(cell));
    scene_->addItem(button);
    updateSceneRect();
}

void QControlGridButtons::clearButtons()
{
    scene_->clear();
}

void QControlGridButtons::advance()
{
    scene_->advance();
}

void QControlGridButtons::setScrollPosition(int position)
{
    view_->horizontalScrollBar()->setValue(position);
}

void QControlGridButtons::showSelected()
{
    const QList<QGraphicsItem*> selected = scene_->selectedItems();
    if (!selected.isEmpty()) view_->ensureVisible(selected.first(), 0, 0);
}

QRect QControlGridButtons::cellRect(int cell) const
{
    const int rows = qMax(1, height() / kCellHeight);
    return {kCellWidth * (cell / rows), kCellHeight * (cell % rows), kCellWidth, kCellHeight};
}

void QControlGridButtons::resizeEvent(QResizeEvent* event)
{
    QWidget::resizeEvent(event);
    updateSceneRect();
}

// A button that was moved there would be hidden.
QPointF QControlGridButtons::freeCellFrom(int cell) const
{
    QPointF centre = QRectF(cellRect(cell)).center();
    while (!scene_->items(centre).isEmpty())
        centre = QRectF(cellRect(++cell)).center();
    return centre;
}

// Whole cells around all buttons, so that none is cut off however far the grid is scrolled, but without the margins at
// the outside: they are the room that a scroll bar takes.
void QControlGridButtons::updateSceneRect()
{
    const QRectF buttons = scene_->itemsBoundingRect();
    const int left = qMin(0, qFloor(buttons.left() / kCellWidth));
    const int top = qMin(0, qFloor(buttons.top() / kCellHeight));
    const int right = qCeil(buttons.right() / kCellWidth);
    const int bottom = qCeil(buttons.bottom() / kCellHeight);
    const QRect cells(left * kCellWidth, top * kCellHeight, (right - left) * kCellWidth, (bottom - top) * kCellHeight);
    scene_->setSceneRect(cells.adjusted(kMargin, kMargin, -kMargin, -kMargin));
}
