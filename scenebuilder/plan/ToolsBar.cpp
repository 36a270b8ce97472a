/*
 * Fills the tool bar of the plan and carries out its buttons. Choosing a tool leads to
 * OnMenuTools(), which sets the pointer of the view and the tool of the plan. The selection
 * commands run inside the plan's chooseBeams(), so they change the selection directly and leave
 * the rest to it. The constructor ends by applying the checked tool, so view and plan agree with
 * the bar from the start.
 */
#include "scenebuilder/plan/ToolsBar.h"

#include "scenebuilder/plan/QGraphicsView2D.h"
#include "scenebuilder/plan/QViewItemFixtureBeam.h"
#include "scenebuilder/plan/QViewScene2D.h"
#include "support/style/QORVStyle.h"

#include <QActionGroup>

namespace {

using Order = QViewScene2D::Order;

// In the order of QViewScene2D::Tool. The icon is the pointer as well.
struct ToolButton
{
    const char* icon;
    const char* text;
    QPoint hotSpot;
};
constexpr ToolButton kTools[] = {{":/selectArea.png", "Select fixture(s)", {5, 5}},
                                 {":/pen.png", "Pen", {0, 20}},
                                 {":/paint.png", "Paint bucket", {20, 20}}};

} // namespace

ToolsBar::ToolsBar(QGraphicsView2D* view) : view_(view), plan_(view->plan())
{
    auto* tools = new QActionGroup(this);
    // The number of a choice is its place in kTools, and OnMenuTools() reads it back from the
    // action's data.
    for (const ToolButton& tool : kTools)
        addChoice(tools, tool.icon, tool.text);
    connect(tools, &QActionGroup::triggered, this, &ToolsBar::OnMenuTools);
    addSeparator();

    const auto add = [this](const char* icon, const char* text, void (ToolsBar::*command)()) {
        connect(addCommand(icon, text), &QAction::triggered, this,
                [this, command] { plan_->chooseBeams([&] { (this->*command)(); }); });
    };
    add(":/selectAll.png", "Select all fixtures", &ToolsBar::selectAll);
    add(":/selectInvert.png", "Invert the selection of the fixtures", &ToolsBar::invertSelection);
    add(":/selectOdd.png", "Select odd fixtures", &ToolsBar::selectOdd);
    add(":/selectInvertIndex.png", "Invert index", &ToolsBar::invertIndex);
    // Setting a check mark does not emit triggered(), so the first tool is applied by hand. One
    // choice must be checked by now.
    OnMenuTools(tools->checkedAction());
}

void ToolsBar::OnMenuTools(QAction* tool)
{
    const int number = tool->data().toInt();
    const ToolButton& button = kTools[number];
    view_->viewport()->setCursor(
        QORVStyle::cursor({QIcon(button.icon).pixmap(24), button.hotSpot.x(), button.hotSpot.y()}));
    // The pen starts with nothing selected; the other tools keep the selection.
    plan_->changeSelection([this, number] {
        plan_->setTool(QViewScene2D::Tool(number));
        if (plan_->tool() == QViewScene2D::Tool::Pen) plan_->clearSelectionLists();
    });
}

void ToolsBar::selectAll()
{
    plan_->clearSelectionLists();
    for (QViewItemFixtureBeam* item : plan_->beamItems(Order::Address))
        item->setSelected(true);
}

// Collects first and selects afterwards, so that the loop does not test a state it has already
// changed.
void ToolsBar::invertSelection()
{
    QList<CORVFixtureBeam*> others;
    for (const QViewItemFixtureBeam* item : plan_->beamItems())
        if (!item->isSelected()) others.append(item->beam());
    plan_->selectBeams(others);
}

void ToolsBar::selectOdd()
{
    plan_->clearSelectionLists();
    int number = 0;
    // Disabled beams are not counted: of five enabled ones the first, third and fifth are
    // selected, wherever disabled ones stand between them.
    for (QViewItemFixtureBeam* item : plan_->beamItems(Order::Address))
        if (item->isEnabled()) item->setSelected(number++ % 2 == 0);
}

void ToolsBar::invertIndex()
{
    const QList<QViewItemFixtureBeam*> items = plan_->selectedBeams();
    if (items.isEmpty()) return;
    // Counts down from the order of the last beam, so 1, 2, 3 becomes 3, 2, 1.
    int number = items.last()->selectionOrder();
    for (QViewItemFixtureBeam* item : items)
        item->setSelectionOrder(number--);
}
