/*
 * Turns the tools and colours into edits of the fixtures selected on the grid. Paste, duplicate
 * and delete push undo commands, which the stack runs at once; rename and colours change the
 * fixtures directly under a locker and then emit edited(). Copy only fills the clipboard. Tool bar
 * and context menu share the same actions, so both ways end in the same handlers.
 */
#include "views/setup/PatchTools.h"

#include "Core/commands/fixtures/AddFixtureCommand.h"
#include "Core/commands/fixtures/DeleteFixtureCommand.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "views/ColorActions.h"
#include "widgets/patch/QControlPatch.h"

#include <QActionGroup>
#include <QInputDialog>
#include <QMenu>
#include <QSpinBox>
#include <QToolBar>
#include <QUndoStack>

#include <algorithm>

namespace {

void prepare(QInputDialog& question, const char* title, const char* label)
{
    question.setWindowTitle(QtTralex::tr(title));
    question.setLabelText(QtTralex::tr(label));
    // The dialog takes its width from what is in it, and the title is longer.
    question.setStyleSheet(QStringLiteral("QLabel { min-width: 280px; }"));
}

} // namespace

PatchTools::PatchTools(QControlPatch& grid, QSpinBox& number, QToolBar& toolBar, QWidget* view)
    : QObject(view), view_(view), grid_(grid), number_(number), colors_(new QActionGroup(this))
{
    // Each action is stored at its enum value; OnMenuToolsPatch uses that position to turn an
    // action back into a Tool.
    const auto addTool = [&](Tool tool, const char* icon, const char* text) {
        tools_[tool] = toolBar.addAction(QIcon(icon), QtTralex::tr(text));
    };
    addTool(Copy, ":/copy.png", "Copy");
    addTool(Paste, ":/paste.png", "Paste");
    toolBar.addSeparator();
    addTool(Duplicate, ":/duplicate.png", "Duplicate");
    addTool(Rename, ":/rename.png", "Rename");
    addTool(Delete, ":/delete.png", "Delete");
    // This serves the context menu as well: the tool bar also reports its actions when they are
    // triggered from a menu.
    connect(&toolBar, &QToolBar::actionTriggered, this, &PatchTools::OnMenuToolsPatch);

    addColorActions(*colors_);
    connect(colors_, &QActionGroup::triggered, this, &PatchTools::OnMenuColors);
    grid.setContextMenuPolicy(Qt::CustomContextMenu);
    connect(&grid, &QWidget::customContextMenuRequested, this, &PatchTools::ShowControlPatchMenu);
}

void PatchTools::followSelection()
{
    // Paste is offered only while nothing is selected and something has been copied; the other
    // four need a selection.
    followUniverse();
    tools_[Paste]->setEnabled(grid_.selectedFixtures().isEmpty() && !clipboard_.empty());
}

void PatchTools::followUniverse()
{
    for (const Tool tool : {Copy, Duplicate, Rename, Delete})
        tools_[tool]->setEnabled(!grid_.selectedFixtures().isEmpty());
}

void PatchTools::disable()
{
    for (QAction* tool : tools_)
        tool->setEnabled(false);
}

void PatchTools::OnMenuToolsPatch(QAction* action)
{
    // For an unknown action, find gives the end, so the result is ToolCount and no case applies.
    switch (std::find(tools_.begin(), tools_.end(), action) - tools_.begin()) {
    case Copy:
        // The clipboard shares ownership of the fixtures themselves and takes no snapshot: they
        // outlive a deletion from the patch, and later changes to them show in the clipboard too.
        clipboard_.clear();
        for (CORVFixture* fixture : grid_.selectedFixtures())
            clipboard_.push_back(fixture->shared_from_this());
        // Enabled although the copied fixtures are still selected, which followSelection would not
        // allow.
        tools_[Paste]->setEnabled(true);
        break;
    case Paste:
        pasteFixtures();
        break;
    case Duplicate:
        duplicateFixture();
        break;
    case Rename:
        renameFixtures();
        break;
    case Delete:
        theApp()->undoStack()->push(new DeleteFixtureCommand(grid_.selectedFixtures()));
        break;
    }
    // The address from the context menu counts for one tool only. The next Paste from the tool bar
    // starts at channel 1 of the shown universe again.
    pasteAddress_ = 1;
}

void PatchTools::pasteFixtures()
{
    QList<CORVFixture*> models;
    for (const auto& fixture : clipboard_)
        models.append(fixture.get());
    theApp()->undoStack()->push(new AddFixtureCommand(models, grid_.inUniverse(pasteAddress_), number_.value() + 1));
}

void PatchTools::duplicateFixture()
{
    const CORVShow& show = *theApp()->currentShow();
    // The last selected fixture is the model, and its copies are to start right behind it: at
    // address 10 with 5 channels, first is 15.
    const CORVFixture& model = *grid_.selectedFixtures().last();
    const int channels = model.GetNbChannel();
    const int first = model.GetAddress().GetAddress() + channels;
    // Counts all channels from first to the end of the last universe, taken or not. With two
    // universes of 512 and the first one shown, first = 15 leaves 2 * 512 - 15 + 1 = 1010
    // channels, so at most 202 copies of 5 channels are offered.
    const int channelsLeft = (show.GetNbUnivers() - grid_.universe()) * CDmxAddr::kChannelsPerUniverse - first + 1;

    QInputDialog question(view_, Qt::Tool);
    prepare(question, "Duplicate Fixture(s)", "Number:");
    question.setInputMode(QInputDialog::IntInput);
    question.setIntRange(1, qMax(1, channelsLeft / channels));
    if (Dialogs::exec(question) != QDialog::Accepted) return;

    const CDmxAddr start = grid_.inUniverse(first);
    // Checks the first copy alone: it must end inside the shown universe, on free channels. With
    // 512 channels, 4 of them fit from 509 on (513 is not above 513) but not from 510.
    if (first + channels > CDmxAddr::kChannelsPerUniverse + 1 || !show.IsAddressFree(start, channels)) {
        Dialogs::warning(view_, QtTralex::tr("Error"), QtTralex::tr("Unable to insert all fixtures"));
        return;
    }
    const int number = number_.value();
    const int count = question.intValue();
    theApp()->undoStack()->push(new AddFixtureCommand(model.GetZFLFixture(), start, number, count));
    number_.setValue(number + count);
}

void PatchTools::renameFixtures()
{
    QInputDialog question(view_, Qt::Tool);
    prepare(question, "Rename Fixture(s)", "New name:");
    // The names can't be brought back, so an OK without an entry changes nothing.
    if (Dialogs::exec(question) != QDialog::Accepted || question.textValue().trimmed().isEmpty()) return;
    {
        // The inner block ends the locker before the repaint and the signal, so that slots run
        // without it.
        const QORVTimerLocker locker("PatchTools::renameFixtures ");
        int position = 0;
        // The entry "Par" gives "Par.1", "Par.2" and so on in the order of the selection; a single
        // fixture gets ".1" as well. Passing both texts to one arg() call keeps a "%2" typed by
        // the user from being replaced.
        for (CORVFixture* fixture : grid_.selectedFixtures())
            fixture->SetName(QStringLiteral("%1.%2").arg(question.textValue(), QString::number(++position)));
    }
    grid_.update();
    emit edited();
}

void PatchTools::OnMenuColors(QAction* action)
{
    // The position of an action in its group is the colour's number, so the order made by
    // addColorActions matters.
    const int color = colors_->actions().indexOf(action);
    const QList<CORVFixture*>& fixtures = grid_.selectedFixtures();
    const auto hasAlready = [color](const CORVFixture* fixture) { return fixture->GetColor() == color; };
    // Also true for an empty selection, so nothing is then reported as edited.
    if (std::all_of(fixtures.begin(), fixtures.end(), hasAlready)) return;
    {
        const QORVTimerLocker locker("PatchTools::OnMenuColors ");
        for (CORVFixture* fixture : fixtures)
            fixture->SetColor(color);
    }
    emit edited();
    theApp()->refreshAll();
}

void PatchTools::ShowControlPatchMenu(const QPoint& point)
{
    // Must be set before the menu runs, as Paste is handled while it is still open.
    pasteAddress_ = grid_.addressAt(point);
    // The menu only borrows the actions; when it goes, they stay with the tool bar and the colour
    // group.
    QMenu menu;
    menu.addActions({tools_[Copy], tools_[Paste]});
    menu.addSeparator();
    menu.addActions({tools_[Duplicate], tools_[Rename], tools_[Delete]});
    QMenu* colors = menu.addMenu(QtTralex::tr("Colors"));
    colors->addActions(colors_->actions());
    colors->setEnabled(!grid_.selectedFixtures().isEmpty());
    Dialogs::exec(menu, grid_, grid_.mapToGlobal(point));
}
