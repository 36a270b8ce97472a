// Works the tabs of the main window as a user does: by the texts of tools and buttons, with the mouse and the keys.
#pragma once

#include "tests/widgets/FaderHelp.h"
#include "tests/window/WindowTest.h"
#include "views/editor/QStepItemModel.h"
#include "views/editor/QViewEditorList.h"
#include "widgets/patch/QControlFixtureList.h"

#include <QAction>
#include <QComboBox>
#include <QGraphicsItem>
#include <QGraphicsView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QTabWidget>

// The helpers look up widgets in the window on each call and keep none, so openWindow() has to
// come first.
class WindowUserTest : public WindowTest
{
protected:
    // What happened is over, and editors that were closed are gone.
    static void settle()
    {
        QCoreApplication::processEvents();
        // processEvents() alone leaves objects given to deleteLater() alive while no event loop
        // runs, so their deletion is forced here.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
    void goTo(ViewTab tab)
    {
        window->findChild<QTabWidget*>()->setCurrentIndex(tab);
        settle();
    }
    void use(const QString& tool)
    {
        for (QAction* action : window->findChildren<QAction*>()) {
            if (action->text() != tool) continue;
            EXPECT_TRUE(action->isEnabled()) << tool.toStdString();
            // Only the first action with the text is triggered. A disabled one fails the test and
            // does nothing.
            action->trigger();
            return;
        }
        ADD_FAILURE() << "there is no " << tool.toStdString();
    }
    static void click(QAbstractItemView& list, const QModelIndex& index)
    {
        // A row out of sight has no place in the viewport that a click could hit.
        list.scrollTo(index);
        QTest::mouseClick(list.viewport(), Qt::LeftButton, {}, list.visualRect(index).center());
    }
    // Opens the editor of a cell.
    static QLineEdit* edit(QAbstractItemView& list, const QModelIndex& cell)
    {
        click(list, cell);
        QTest::mouseDClick(list.viewport(), Qt::LeftButton, {}, list.visualRect(cell).center());
        // Null when the cell has opened no editor, so callers check it.
        return list.viewport()->findChild<QLineEdit*>();
    }
    void patch(const QString& type, int count)
    {
        auto& library = *window->findChild<QControlFixtureList*>();
        // Searches all levels of the tree from the first row and stops at the first hit.
        const QModelIndexList found =
            library.model()->match(library.model()->index(0, 0), Qt::DisplayRole, type, 1, Qt::MatchRecursive);
        ASSERT_FALSE(found.isEmpty()) << type.toStdString();
        // A tree that is still unfolding takes no clicks.
        library.setAnimated(false);
        // A row under a folded parent has no rectangle to click on.
        library.expand(found.first().parent());
        click(library, found.first());
        for (const QLabel* label : window->findChildren<QLabel*>())
            if (label->text() == "Number of fixtures")
                static_cast<QComboBox*>(label->buddy())->setCurrentText(QString::number(count));
        for (QPushButton* button : window->findChildren<QPushButton*>())
            if (button->text() == "Patch") button->click();
    }

    // Addresses count from 1: address 1 is the first fader found, at index 0.
    QControlChannel& fader(int address) const { return *window->findChildren<QControlChannel*>().at(address - 1); }
    void drag(int address, int level) const { dragFader(fader(address), level); }

    // The lists are told apart only by the order in which they are found: scenes first, steps
    // second.
    QViewEditorList& scenes() const { return *window->findChildren<QViewEditorList*>()[0]; }
    QViewEditorList& steps() const { return *window->findChildren<QViewEditorList*>()[1]; }
    void typeTime(int step, QStepItemModel::Column column, const QString& time)
    {
        QLineEdit* editor = edit(steps(), steps().model()->index(step, column));
        ASSERT_TRUE(editor);
        QTest::keyClicks(editor, time);
        QTest::keyClick(editor, Qt::Key_Return);
        // Removes the closed editor, or the next edit() could find it instead of the new one.
        settle();
    }
    void callScene(int number)
    {
        const auto* grid = window->centralWidget()->findChild<QGraphicsView*>();
        // Scene 1 is the lowest item in the stacking order. Its pos() serves as a scene position,
        // which holds for items without a parent.
        const QGraphicsItem* button = grid->scene()->items(Qt::AscendingOrder).at(number - 1);
        QTest::mouseClick(grid->viewport(), Qt::LeftButton, {}, grid->mapFromScene(button->pos()));
    }
};
