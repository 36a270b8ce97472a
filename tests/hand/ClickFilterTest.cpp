/*
 * Sends real pointer and keyboard input to small Qt windows while a ClickFilter sits on the
 * application, and checks what double-clicks, slipping clicks and disturbed drags bring about. A
 * test puts its widgets into the fixture's window, shows it, and then gives Hand::run a script.
 * The script runs on a second thread while the main thread handles events, and hand.see fetches
 * values from the GUI thread. Expectations after Hand::run can read widgets directly, because the
 * script's thread has been joined by then.
 */
#include "support/ClickFilter.h"
#include "support/dialogs/Dialogs.h"
#include "tests/hand/Hand.h"

#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>
#include <QSlider>
#include <QSplitter>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>
#include <QTreeView>

#include <gtest/gtest.h>

namespace {

// The filter is declared before the window and so is destroyed after it. Qt drops an event filter
// when its object is destroyed, so each test gets a fresh one without removing the last.
class ClickFilterTest : public testing::Test
{
protected:
    ClickFilterTest()
    {
        qApp->installEventFilter(&filter);
        // Tests rely on these numbers: the window covers x 200 to 599 and y 200 to 499, so pop-ups
        // at 300, 300 lie inside it and tool windows at 800, 200 beside it.
        window.setGeometry(200, 200, 400, 300);
    }
    // Call it after the child widgets are made: a child that is added to a visible window stays
    // hidden until it is shown itself. The wait keeps the hand from pressing where no window is
    // yet.
    void show()
    {
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    }

    ClickFilter filter;
    QWidget window;
    int clicks = 0;
};

// The first click closes the dialog on its release, so the second press falls on the button that
// fills the window below. Counting `pressed` instead of `clicked` catches even a press without its
// release.
TEST_F(ClickFilterTest, ADoubleClickThatClosesADialogHitsNothingBelowIt)
{
    QPushButton below(&window);
    below.resize(window.size());
    QObject::connect(&below, &QPushButton::pressed, [this] { ++clicks; });
    show();
    QDialog dialog(&window);
    QPushButton ok("OK", &dialog);
    QObject::connect(&ok, &QPushButton::clicked, &dialog, &QDialog::accept);
    dialog.open();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&dialog));
    Hand::run([&](Hand& hand) {
        const QPoint point = hand.at(ok);
        hand.doubleClick(point);
        EXPECT_TRUE(hand.see([&] { return dialog.isHidden() && clicks == 0; }));
        // After this interval the next click is a new one and not part of the double-click; it has
        // to get through.
        hand.pause(QApplication::doubleClickInterval());
        hand.click(point);
    });
    EXPECT_EQ(clicks, 1);
}

// The opener reacts to the press, so the second click lands on Cancel, which fills the pop-up, and
// would close it again. In the second double-click the first click closes the pop-up, and the next
// press would hit the opener and raise the count to 2.
TEST_F(ClickFilterTest, ADoubleClickOpensOrClosesAPopUpWindowAndNothingElse)
{
    QPushButton opener(&window);
    opener.resize(window.size());
    QWidget popup(&window, Qt::Popup);
    popup.setGeometry(300, 300, 100, 100);
    QPushButton cancel("Cancel", &popup);
    cancel.resize(popup.size());
    QObject::connect(&opener, &QPushButton::pressed, [&] {
        ++clicks;
        popup.show();
    });
    QObject::connect(&cancel, &QPushButton::clicked, &popup, &QWidget::close);
    show();
    Hand::run([&](Hand& hand) {
        hand.doubleClick(popup.geometry().center());
        EXPECT_TRUE(hand.see([&] { return popup.isVisible(); }));
        hand.pause(QApplication::doubleClickInterval());
        hand.doubleClick(popup.geometry().center());
        EXPECT_FALSE(hand.see([&] { return popup.isVisible(); }));
    });
    EXPECT_EQ(clicks, 1);
}

// A scene that is pressed twice beside an open picker has to start, but a picker there must not be set back.
TEST_F(ClickFilterTest, ADoubleClickBesideAPopUpWindowClosesItAndIsOneClick)
{
    struct Field : QWidget
    {
        using QWidget::QWidget;
        void mousePressEvent(QMouseEvent*) override { ++presses; }
        // QWidget's own handler passes a double-click on to mousePressEvent, so without this
        // override it would be counted as a press.
        void mouseDoubleClickEvent(QMouseEvent*) override { ++doubleClicks; }
        int presses = 0, doubleClicks = 0;
    } field(&window);
    field.resize(window.size());
    QWidget popup(&window, Qt::Popup);
    popup.setGeometry(300, 300, 100, 100);
    show();
    popup.show();
    Hand::run([&](Hand& hand) {
        hand.doubleClick({250, 250});
        EXPECT_FALSE(hand.see([&] { return popup.isVisible(); }));
    });
    EXPECT_EQ(field.presses, 1);
    EXPECT_EQ(field.doubleClicks, 0);
}

TEST_F(ClickFilterTest, ADoubleClickOpensOrClosesAWindowWhereOneButtonDoesBoth)
{
    QPushButton button(&window);
    ClickFilter::countOnce(&button);
    QWidget tools(&window, Qt::Tool);
    tools.setGeometry(800, 200, 100, 100);
    QObject::connect(&button, &QPushButton::clicked, [&] { tools.setVisible(tools.isHidden()); });
    show();
    Hand::run([&](Hand& hand) {
        hand.doubleClick(hand.at(button));
        // Each click that gets through toggles the tools, so two of them would leave the window as
        // it was.
        EXPECT_TRUE(tools.isVisible());
        hand.pause(QApplication::doubleClickInterval());
        hand.doubleClick(hand.at(button));
    });
    EXPECT_FALSE(tools.isVisible());
}

// In the Live tab, quick presses on the same button all count.
TEST_F(ClickFilterTest, EveryPressCountsWhateverOpensMeanwhile)
{
    QPushButton button(&window);
    QWidget message(&window, Qt::Tool);
    message.setGeometry(800, 200, 100, 100);
    QObject::connect(&button, &QPushButton::pressed, [this] { ++clicks; });
    show();
    QTimer blinking;
    QObject::connect(&blinking, &QTimer::timeout, [&] { message.setVisible(message.isHidden()); });
    // A click holds the button for about 100 ms, so the message comes and goes during and between
    // the presses. Without countOnce, two double-clicks have to give 2 * 2 = 4 presses.
    blinking.start(50);
    Hand::run([&](Hand& hand) {
        hand.doubleClick(hand.at(button));
        hand.doubleClick(hand.at(button));
    });
    EXPECT_EQ(clicks, 4);
}

TEST_F(ClickFilterTest, ADoubleClickDeletesOnce)
{
    QPushButton button(&window);
    ClickFilter::countOnce(&button);
    QObject::connect(&button, &QPushButton::clicked, [this] { ++clicks; });
    show();
    Hand::run([&](Hand& hand) { hand.doubleClick(hand.at(button)); });
    EXPECT_EQ(clicks, 1);
}

TEST_F(ClickFilterTest, ADoubleClickClosesOneTab)
{
    QTabWidget tabs(&window);
    tabs.setTabsClosable(true);
    for (int i = 0; i < 4; ++i)
        tabs.addTab(new QWidget, "Tab");
    // When the first tab goes, the next one moves into its place with its close button under the
    // pointer. A second click that counted would leave 2 of the 4 tabs.
    QObject::connect(&tabs, &QTabWidget::tabCloseRequested, &tabs, &QTabWidget::removeTab);
    show();
    Hand::run([&](Hand& hand) { hand.doubleClick(hand.at(*tabs.tabBar()->tabButton(0, QTabBar::RightSide))); });
    EXPECT_EQ(tabs.count(), 3);
}

// The folder opens under the pointer, and the files in it would be selected.
TEST_F(ClickFilterTest, ATypedNameSurvivesADoubleClickOnAFolder)
{
    const QTemporaryDir folder;
    const QDir shows(folder.filePath("Shows"));
    ASSERT_TRUE(shows.mkpath("."));
    for (const char* name : {"a", "b"})
        ASSERT_TRUE(QFile(shows.filePath(name)).open(QIODevice::WriteOnly));
    show();
    QFileDialog dialog(&window, "Save", folder.path());
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setViewMode(QFileDialog::Detail);
    // The call waits until Hand::run handles events. Made here directly, it would have to return
    // before the script could start.
    QTimer::singleShot(0, [&] { Dialogs::chooseFile(dialog); });
    QString name;
    Hand::run([&](Hand& hand) {
        auto& files = *dialog.findChild<QTreeView*>("treeView");
        const auto firstRow = [&] { return files.visualRect(files.model()->index(0, 0, files.rootIndex())); };
        ASSERT_TRUE(hand.waitUntil([&] { return files.isVisible() && !firstRow().isEmpty(); }));
        hand.type("gala");
        hand.doubleClick(hand.at(*files.viewport(), hand.see(firstRow).center()));
        ASSERT_TRUE(hand.waitUntil([&] { return dialog.directory() == shows; }));
        name = hand.see([&] { return dialog.findChild<QLineEdit*>()->text(); });
    });
    EXPECT_EQ(name, "gala");
}

TEST_F(ClickFilterTest, WhatIsTypedAfterADoubleClickReplacesTheWholeNumber)
{
    QLineEdit field("255", &window);
    show();
    Hand::run([&](Hand& hand) {
        QPoint end(0, field.height() / 2);
        // Looks for the first x at which a click puts the cursor behind the first digit. If that
        // is 7, the press comes at 5, before the digit, and the slip of 3 ends at 8, behind it.
        // The number must stay selected as a whole all the same, or typing would leave some of its
        // digits.
        while (field.cursorPositionAt(end) == 0)
            ++end.rx();
        hand.doubleClick(hand.at(field, end - QPoint(2, 0)), {3, 1});
        hand.type("42");
    });
    EXPECT_EQ(field.text(), "42");
}

TEST_F(ClickFilterTest, AClickOnTheHandleOfASliderMovesNothing)
{
    QSlider slider(Qt::Horizontal, &window);
    slider.setRange(0, 1000);
    slider.setValue(500);
    slider.resize(300, 20);
    show();
    Hand::run([&](Hand& hand) {
        // At most 300 pixels stand for 1000 values, so a slip of 3 pixels would shift the slider
        // by 10 or more if it counted.
        hand.click(hand.at(slider), Qt::LeftButton, {3, 1});
        EXPECT_EQ(slider.value(), 500);
        hand.drag(hand.at(slider), hand.at(slider) + QPoint(50, 0));
    });
    EXPECT_GT(slider.value(), 500);
}

// The desktop does that when a screen goes, for example.
TEST_F(ClickFilterTest, ASliderThatIsHeldStandsStillWhenItsWindowChanges)
{
    QSlider slider(Qt::Horizontal, &window);
    slider.setRange(0, 1000);
    slider.setValue(500);
    slider.resize(300, 20);
    show();
    Hand::run([&](Hand& hand) {
        const QPoint start = hand.at(slider);
        hand.moveTo(start);
        hand.press();
        hand.moveTo(start + QPoint(30, 0));
        const int value = hand.see([&] { return slider.value(); });
        EXPECT_GT(value, 500);
        // The window moves 100 pixels to the left under a pointer that stands still, so the next
        // movement by one pixel would look to the slider like one of about 100. The lambda returns
        // true because `see` needs an answer that it can store.
        hand.see([&] {
            window.setGeometry(100, 200, 350, 300);
            return true;
        });
        hand.pause();
        hand.moveTo(start + QPoint(31, 0));
        EXPECT_EQ(hand.see([&] { return slider.value(); }), value);
        hand.release();
        hand.drag(hand.at(slider) + QPoint(30, 0), hand.at(slider));
    });
    EXPECT_LT(slider.value(), 550);
}

TEST_F(ClickFilterTest, ASecondButtonDuringTheDragOfASplitterChangesNothing)
{
    QSplitter splitter(Qt::Vertical, &window);
    // Without opaque resizing the handle moves when the drag ends, not during it, so its final
    // place shows whether the right button ended the drag early or spoiled it.
    splitter.setOpaqueResize(false);
    splitter.addWidget(new QWidget);
    splitter.addWidget(new QWidget);
    splitter.resize(400, 300);
    show();
    QWidget& handle = *splitter.handle(1);
    const int before = handle.y();
    Hand::run([&](Hand& hand) {
        const QPoint start = hand.at(handle);
        hand.moveTo(start);
        hand.press();
        hand.moveTo(start + QPoint(0, 50));
        hand.press(Qt::RightButton);
        hand.release(Qt::RightButton);
        hand.release();
        hand.pause();
    });
    EXPECT_EQ(handle.y(), before + 50);
}

TEST_F(ClickFilterTest, NoMenuTakesTheReleaseOfWhatIsDragged)
{
    window.setContextMenuPolicy(Qt::CustomContextMenu);
    int menus = 0;
    QObject::connect(&window, &QWidget::customContextMenuRequested, [&] { ++menus; });
    show();
    Hand::run([&](Hand& hand) {
        hand.click(hand.at(window), Qt::RightButton);
        EXPECT_EQ(menus, 1);
        hand.press();
        hand.moveTo(hand.at(window) + QPoint(0, 50));
        hand.press(Qt::RightButton);
        hand.release(Qt::RightButton);
        hand.release();
        hand.pause();
    });
    EXPECT_EQ(menus, 1);
}

TEST_F(ClickFilterTest, APressThatSlipsIntoTheNextRowSelectsOne)
{
    QListWidget list(&window);
    list.setSelectionMode(QAbstractItemView::ExtendedSelection);
    list.addItems({"1", "2", "3", "4"});
    show();
    const QRect first = list.visualItemRect(list.item(0));
    Hand::run([&](Hand& hand) {
        // The press is on the last line of pixels of the first row, and the default slip goes 2
        // pixels down. In a row of 17 pixels that is from y = 16 to 18, which is in the second row
        // and would extend the selection.
        hand.click(hand.at(*list.viewport(), first.bottomLeft() + QPoint(5, 0)));
        EXPECT_EQ(hand.see([&] { return list.selectedItems(); }), QList{list.item(0)});
        hand.drag(hand.at(*list.viewport(), first.center()),
                  hand.at(*list.viewport(), first.center() + QPoint(0, 2 * first.height())));
    });
    EXPECT_EQ(list.selectedItems().size(), 3);
}

} // namespace
