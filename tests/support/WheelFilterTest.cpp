/*
 * Checks whether a turn of the wheel scrolls the page or changes the field under the pointer. A
 * field changes only if the user has chosen it, by mouse or keyboard, and if the movement didn't
 * begin as scrolling. The tests send wheel events to the native window and call pause() where a
 * new movement is to begin; without it, the next turn still belongs to the last one.
 */
#include "support/WheelFilter.h"

#include <QApplication>
#include <QDialog>
#include <QFormLayout>
#include <QLineEdit>
#include <QScrollArea>
#include <QScrollBar>
#include <QSlider>
#include <QSpinBox>
#include <QTabBar>
#include <QTest>
#include <QVBoxLayout>
#include <QWheelEvent>
#include <QWindow>

#include <gtest/gtest.h>

namespace {

// A page that scrolls, with a slider in it.
class WheelFilterTest : public testing::Test
{
protected:
    WheelFilterTest()
    {
        auto* page = new QWidget;
        // The page is five times as high as the area, so there is room to scroll. It takes
        // ownership of the slider, and the area that of the page.
        page->resize(200, 2000);
        slider->setParent(page);
        slider->setGeometry(0, 100, 200, 100);
        area.setWidget(page);
        area.resize(220, 400);
        area.setFocusPolicy(Qt::StrongFocus);
        area.show();
        area.activateWindow();
        // Focus takes effect only in an active window. The area then takes it, so that the slider
        // isn't chosen from the start.
        EXPECT_TRUE(QTest::qWaitForWindowActive(&area));
        area.setFocus();
        qApp->installEventFilter(&filter);
    }

    static void turn(const QWidget& window, const QPoint& point)
    {
        // One notch towards the user: it scrolls down, and lowers a number by one step.
        QWheelEvent wheel(point, window.mapToGlobal(point), {}, {0, -120}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wheel); // only those go on to the parents
        qApp->notify(window.windowHandle(), &wheel);
    }
    void turn(const QPoint& point) { turn(area, point); }
    // Ends the movement, and scrolls back.
    void pause()
    {
        // Has to be longer than the time after which the filter takes a turn for a new movement.
        // Scrolling back puts the slider under the same point of the window again.
        QTest::qWait(450);
        area.verticalScrollBar()->setValue(0);
    }

    WheelFilter filter;
    QScrollArea area;
    QSlider* slider = new QSlider(Qt::Horizontal);
};

TEST_F(WheelFilterTest, ScrollingScrollsUnlessTheSliderWasChosen)
{
    slider->setValue(50);
    const QPoint onSlider(100, 150);
    turn(onSlider);
    EXPECT_EQ(slider->value(), 50);
    EXPECT_GT(area.verticalScrollBar()->value(), 0);

    pause();
    slider->setFocus();
    // This point lies above the slider, which begins at 100, so the movement begins as scrolling.
    // The page is then put back without a pause, and the next turn continues that movement
    // although the slider has the focus by now.
    turn({100, 20});
    area.verticalScrollBar()->setValue(0);
    turn(onSlider);
    EXPECT_EQ(slider->value(), 50) << "began as scrolling";

    pause();
    turn(onSlider);
    EXPECT_NE(slider->value(), 50);
    EXPECT_EQ(area.verticalScrollBar()->value(), 0);
}

TEST_F(WheelFilterTest, OnlyTheUserChooses)
{
    QDialog dialog;
    auto* layout = new QVBoxLayout(&dialog);
    auto* number = new QSpinBox;
    auto* tabs = new QTabBar;
    layout->addWidget(number);
    layout->addWidget(tabs);
    tabs->addTab("1");
    tabs->addTab("2");
    number->setValue(50);
    dialog.show();
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    // The field has the focus merely because it comes first in the dialog, which doesn't count as
    // chosen.
    ASSERT_TRUE(number->hasFocus());
    const auto turnBoth = [&] {
        // Each widget gets one turn in a movement of its own. The result holds the number and the
        // current tab, so a change in the wrong one shows too.
        for (const QWidget* widget : {static_cast<QWidget*>(number), static_cast<QWidget*>(tabs)}) {
            pause();
            turn(dialog, widget->geometry().center());
        }
        return std::pair(number->value(), tabs->currentIndex());
    };
    EXPECT_EQ(turnBoth(), std::pair(50, 0));
    for (const Qt::Key key : {Qt::Key_Alt, Qt::Key_Super_L}) // of Alt+Tab, or of the desktop's overview
        QTest::keyClick(number, key);
    {
        // Another dialog takes the focus and a key, then goes. Neither that key nor the returning
        // focus may count as a choice of number.
        QDialog question;
        QSpinBox field(&question);
        question.show();
        question.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&question));
        QTest::keyClick(&field, Qt::Key_Escape);
    }
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    EXPECT_EQ(turnBoth(), std::pair(50, 0)) << "the focus has only come back";
    // The click has to go to the line edit within the spin box, found by the object name Qt gives
    // it.
    QTest::mouseClick(number->findChild<QWidget*>("qt_spinbox_lineedit"), Qt::LeftButton);
    EXPECT_EQ(turnBoth(), std::pair(49, 0));
    QTest::keyClick(number, Qt::Key_Tab);
    ASSERT_TRUE(tabs->hasFocus());
    pause();
    turn(dialog, tabs->geometry().center());
    EXPECT_EQ(tabs->currentIndex(), 1);
    // Tab has chosen the tabs and given up the number, which stays at 49. The tabs are at the last
    // one already, so another notch can't move them on.
    EXPECT_EQ(turnBoth(), std::pair(49, 1));
    EXPECT_TRUE(tabs->hasFocus()) << "the wheel takes the keyboard from nobody";
}

TEST_F(WheelFilterTest, AShortcutChoosesAFieldOfANewWindow)
{
    QDialog dialog;
    auto* form = new QFormLayout(&dialog);
    auto* number = new QSpinBox;
    form->addRow("Name", new QLineEdit);
    form->addRow("&Number", number);
    number->setValue(50);
    dialog.show();
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    // Alt+N is the shortcut of the label "&Number" and moves the focus from the name to its field.
    // That is a choice by the user, so a single notch leads from 50 to 49.
    QTest::keyClick(&dialog, Qt::Key_N, Qt::AltModifier);
    ASSERT_TRUE(number->hasFocus());
    turn(dialog, number->geometry().center());
    EXPECT_EQ(number->value(), 49);
}

} // namespace
