/*
 * Tests that the grid places buttons made by a callback: a scene with a position of its own keeps
 * it, one without is put in the cell it is given. The test first adds a button to a grid without
 * height, then places two in a visible grid and checks position, selection and scroll area.
 */
#include "widgets/basic/QControlGridButtons.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"

#include <QGraphicsObject>
#include <QGraphicsView>
#include <gtest/gtest.h>

namespace {

// Its rectangle is centred on its position, so positions in this test are the middles of buttons.
class Button : public QGraphicsObject
{
public:
    explicit Button(const CORVScene* scene)
    {
        setFlag(ItemIsSelectable);
        setPos(scene->GetPosition());
    }
    QRectF boundingRect() const override { return {-75, -30, 150, 60}; }
    void paint(QPainter*, const QStyleOptionGraphicsItem*, QWidget*) override {}
};

TEST(QControlGridButtonsTest, PlacesTheButtonsOfTheScenes)
{
    auto owned = std::make_unique<CORVShow>();
    CORVShow* show = owned.get();
    theApp()->replaceShow(std::move(owned));
    CORVScene* unplaced = show->InsertScene();
    CORVScene* placed = show->InsertScene();
    placed->SetPosition(QPoint(320, 70));
    show->SetCurrentScene(placed);

    QControlGridButtons grid([](CORVScene* scene) { return new Button(scene); });
    auto* view = grid.findChild<QGraphicsView*>();
    grid.resize(500, 0);
    grid.addSceneButton(unplaced, 0);
    EXPECT_EQ(view->scene()->items().size(), 1) << "it hears the scene's learned commands, seen or not";
    grid.clearButtons();

    grid.resize(500, 200);
    EXPECT_EQ(grid.cellRect(3), QRect(160, 70, 160, 70));
    grid.addSceneButton(unplaced, 3);
    grid.addSceneButton(placed, 4);
    // Ascending order returns items of equal height in the stack as they were added, so the
    // unplaced button comes first.
    const auto items = view->scene()->items(Qt::AscendingOrder);
    ASSERT_EQ(items.size(), 2);
    // The middle of cell 3: 160 + 160 / 2 = 240 and 70 + 70 / 2 = 105.
    EXPECT_EQ(items[0]->pos(), QPointF(240, 105));
    EXPECT_FALSE(items[0]->isSelected());
    EXPECT_EQ(items[1]->pos(), QPointF(320, 70));
    EXPECT_TRUE(items[1]->isSelected());
    // No button is cut off at the end of the scrolled grid.
    EXPECT_TRUE(view->sceneRect().contains(items[1]->sceneBoundingRect()));

    grid.clearButtons();
    EXPECT_TRUE(view->scene()->items().isEmpty());
    theApp()->replaceShow(nullptr);
}

} // namespace
