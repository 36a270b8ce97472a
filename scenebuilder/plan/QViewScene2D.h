// The plan: fixtures with their beams, the boxes of colour effects, and what the mouse does to them with each tool. It
// keeps the selection in order. Shown by exactly one view; GUI thread.
#pragma once

#include "scenebuilder/plan/BeamPicture.h"

#include <QGraphicsScene>
#include <QHash>
#include <QPainterPath>

#include <functional>

class CORVFixture;
class CZFLFixture;
class QAction;
class QViewItemBox;
class QViewItemFixture;
class QViewItemFixtureBeam;

class QViewScene2D : public QGraphicsScene
{
    Q_OBJECT

public:
    enum class Tool { Select, Pen, PaintBucket };
    enum class SelectionMode { Rectangle, Lasso, DragOver };
    enum class Order { TopmostFirst, Selection, Address, Number };

    explicit QViewScene2D(QObject* parent = nullptr);
    ~QViewScene2D() override;

    // --- What stands on it ---
    // Those that were never placed are laid out in a square, selected, and fade in.
    void addFixtures(const QList<CORVFixture*>& fixtures);
    void removeFixtures();
    QList<QViewItemFixture*> fixtureItems(Order order = Order::TopmostFirst) const;
    QList<QViewItemFixtureBeam*> beamItems(Order order = Order::TopmostFirst) const;
    // The scene owns a box until it deletes it.
    void addBox(QViewItemBox* box);
    void deleteBox(QViewItemBox* box);
    const QList<QViewItemBox*>& boxes() const { return boxes_; }
    // The bounds of all fixtures and boxes.
    QRectF usedRect() const;

    // --- Tools ---
    Tool tool() const { return tool_; }
    void setTool(Tool tool) { tool_ = tool; }
    SelectionMode selectionMode() const { return selectionMode_; }
    void setSelectionMode(SelectionMode mode) { selectionMode_ = mode; }
    const DisplayOptions& options() const { return options_; }
    bool isMouseDown() const { return mouseDown_; }
    // Ends what the mouse is doing; what it moved returns to its place, and what was selected is selected again.
    void cancelGesture();

    // --- The selection ---
    // Runs a change of many items, and emits selectionChanged once.
    void changeSelection(const std::function<void()>& change);
    // The same for what the user selects; emits beamsChosen as well.
    void chooseBeams(const std::function<void()>& change);
    void clearSelectionLists();
    void updateSelectionLists();
    // Replaces the selection, and numbers the beams in this order. Emits nothing.
    void selectBeams(const QList<CORVFixtureBeam*>& beams);
    // Only fixtures of this type can be selected, and all of them are if none was; null stands for every type.
    void setCategory(const CZFLFixture* type);
    QList<QViewItemFixture*> selectedFixtures(Order order = Order::Address) const;
    QList<QViewItemFixtureBeam*> selectedBeams(Order order = Order::Selection) const;
    // The show's beams behind them, in selection order.
    QList<CORVFixtureBeam*> selection() const;
    QRectF selectedFixturesRect() const;
    int takeSelectionNumber() { return selectionCounter_++; }

public slots:
    // Lets the beams follow the live values; with the playback mutex held.
    void advance();
    void OnContextMenu(QAction* action);

signals:
    // The user has selected other beams, or the same ones in another order. A page or a refresh only emits
    // selectionChanged.
    void beamsChosen();
    // The type is 0 for the left button and 1 for the right one.
    void itemDrawedWithPen(QGraphicsItem* item, uchar type);
    void itemDrawedWithPaint(QGraphicsItem* item, uchar type);
    // The user takes hold of a box. The selection is dropped for it, without selectionChanged.
    void boxPressed(QViewItemBox* box);

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent* event) override;
    void drawBackground(QPainter* painter, const QRectF& rect) override;
    void mousePressEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent* event) override { mousePressEvent(event); }
    void mouseMoveEvent(QGraphicsSceneMouseEvent* event) override;
    void mouseReleaseEvent(QGraphicsSceneMouseEvent* event) override;

private:
    // What the mouse is doing while a button is down.
    enum class Gesture { None, Box, Moving, RubberBand };

    void placeNewFixtures(const QList<CORVFixture*>& fixtures);
    // Topmost first, without the rubber band.
    QList<QGraphicsItem*> itemsAt(const QPointF& position) const;
    void paintAt(const QGraphicsSceneMouseEvent& event);
    void startRubberBand(const QPointF& position);
    void growRubberBand(const QPointF& position);
    bool hasMoved(const QGraphicsSceneMouseEvent& event);
    void moveSelection(const QGraphicsSceneMouseEvent& event);
    void selectAllOf(const QList<QGraphicsItem*>& items);
    // What was done so far stays.
    void letGo();
    void endGesture();

    QList<QViewItemFixture*> fixtures_; // bottommost first
    QList<QViewItemBox*> boxes_;
    QList<QViewItemFixture*> selectedFixtures_;
    QList<QViewItemFixtureBeam*> selectedBeams_;
    int selectionCounter_ = 1;

    DisplayOptions options_;
    Tool tool_ = Tool::Select;
    SelectionMode selectionMode_ = SelectionMode::Rectangle;

    bool mouseDown_ = false;
    QList<CORVFixtureBeam*> selectionBefore_; // before the mouse went down; they may be gone
    Gesture gesture_ = Gesture::None;
    QPointF pressPosition_;
    QPointF lastPosition_;
    bool hasMoved_ = false;
    QHash<QViewItemFixture*, QPointF> positionsBefore_; // of the fixtures that are being moved
    QGraphicsPathItem* rubberBand_ = nullptr;
    QPainterPath rubberBandPath_;
};
