/*
 * Drives two animated page containers and compares what holds right after a call with what holds
 * after the slide. The stacked widget keeps its old current index until the slide is over, while
 * the tab widget changes its index at once and lets the pages follow. State is therefore checked
 * first without running the event loop, and then once a signal or the visibility of a page shows
 * the end.
 */
#include "widgets/basic/QAnimateTabWidget.h"
#include "widgets/basic/SlidingStackedWidget.h"

#include <QLabel>
#include <QSignalSpy>
#include <QTest>
#include <gtest/gtest.h>

namespace {

TEST(SlidingStackedWidgetTest, KnowsWhereTheNextPageComesFrom)
{
    const struct
    {
        bool vertical;
        bool wrap;
        int from;
        void (*slide)(SlidingStackedWidget&);
        int to;
        // In a stack of 200 by 100, {1, 0} is (200, 0), just right of the visible area, and {0,
        // -1} is (0, -100), just above it. {0, 0} stands for a call that changes nothing.
        QPoint arrivesFrom; // in widths and heights
    } cases[] = {
        {false, false, 0, [](SlidingStackedWidget& s) { s.slideInNext(); }, 1, {1, 0}},
        {false, false, 2, [](SlidingStackedWidget& s) { s.slideInNext(); }, 2, {0, 0}},
        {false, true, 2, [](SlidingStackedWidget& s) { s.slideInNext(); }, 0, {1, 0}},
        {true, true, 2, [](SlidingStackedWidget& s) { s.slideInNext(); }, 0, {0, 1}},
        {false, false, 0, [](SlidingStackedWidget& s) { s.slideInPrev(); }, 0, {0, 0}},
        {false, false, 1, [](SlidingStackedWidget& s) { s.slideInIdx(-1); }, 2, {-1, 0}},
        {false, false, 0, [](SlidingStackedWidget& s) { s.slideInIdx(2); }, 2, {1, 0}},
        {true, false, 0, [](SlidingStackedWidget& s) { s.slideInIdx(1); }, 1, {0, 1}},
        {true, false, 1, [](SlidingStackedWidget& s) { s.slideInIdx(0); }, 0, {0, -1}},
    };
    // The direction follows the number asked for, not the page reached: -1 from page 1 ends on
    // page 2 but arrives from the left, and wrapping from 2 to 0 arrives from the right.
    for (const auto& c : cases) {
        QWidget window;
        auto* stack = new SlidingStackedWidget(&window);
        for (int i = 0; i < 3; ++i)
            stack->addWidget(new QLabel(QString::number(i)));
        stack->resize(200, 100);
        stack->setVerticalMode(c.vertical);
        stack->setWrap(c.wrap);
        stack->setSpeed(10);
        stack->setCurrentIndex(c.from);
        window.show();

        QSignalSpy finished(stack, &SlidingStackedWidget::animationFinished);
        c.slide(*stack);
        EXPECT_EQ(stack->widget(c.to)->pos(), QPoint(c.arrivesFrom.x() * 200, c.arrivesFrom.y() * 100));
        // Nothing slides when the target is the starting page, so the first operand keeps the test
        // from waiting for a signal.
        EXPECT_TRUE(c.to == c.from || finished.wait(30000));
        EXPECT_EQ(stack->currentIndex(), c.to);
        EXPECT_EQ(stack->currentWidget()->pos(), QPoint(0, 0));
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(stack->widget(i)->isVisible(), i == c.to);
    }
}

TEST(SlidingStackedWidgetTest, ANewSlideCompletesTheRunningOne)
{
    QWidget window;
    auto* stack = new SlidingStackedWidget(&window);
    // The stack is still empty, so neither call has a page to slide to.
    stack->slideInNext();
    stack->slideInIdx(0);
    for (int i = 0; i < 3; ++i)
        stack->addWidget(new QLabel(QString::number(i)));
    window.show();
    stack->slideInIdx(1);
    EXPECT_EQ(stack->currentIndex(), 0);
    // The running slide is finished before the new one starts, which makes page 1 current by the
    // time this returns.
    stack->slideInIdx(2);
    EXPECT_EQ(stack->currentIndex(), 1);
    // Made after the second slide has begun, this spy can only catch the end of that one.
    EXPECT_TRUE(QSignalSpy(stack, &SlidingStackedWidget::animationFinished).wait(30000));
    EXPECT_EQ(stack->currentIndex(), 2);
    EXPECT_TRUE(stack->widget(2)->isEnabled());
}

TEST(SlidingStackedWidgetTest, ShowsAPageWhenTheArrivingOneIsTakenAway)
{
    QWidget window;
    auto* stack = new SlidingStackedWidget(&window);
    for (int i = 0; i < 2; ++i)
        stack->addWidget(new QLabel(QString::number(i)));
    window.show();
    stack->slideInIdx(1);
    // The slide has to end and report it although its target is gone, and leave page 0 usable.
    delete stack->widget(1);
    EXPECT_TRUE(QSignalSpy(stack, &SlidingStackedWidget::animationFinished).wait(30000));
    EXPECT_TRUE(stack->widget(0)->isVisible());
    EXPECT_TRUE(stack->widget(0)->isEnabled());
}

TEST(QAnimateTabWidgetTest, IsOnItsNewTabAtOnce)
{
    QAnimateTabWidget tabs;
    for (const char* name : {"Setup", "Editor", "Live"})
        tabs.addTab(new QLabel(name), name);
    tabs.resize(400, 300);
    tabs.show();

    QSignalSpy changed(&tabs, &QTabWidget::currentChanged);
    tabs.setCurrentIndex(2);
    EXPECT_EQ(tabs.currentIndex(), 2);
    ASSERT_EQ(changed.count(), 1);
    EXPECT_EQ(changed[0][0].toInt(), 2);
    const int width = tabs.widget(2)->width();
    // The new page starts one page width to the right while the old one is still visible. The old
    // one's hiding then marks the end of the slide.
    EXPECT_EQ(tabs.widget(2)->x(), width);
    EXPECT_TRUE(tabs.widget(0)->isVisible());
    EXPECT_TRUE(QTest::qWaitFor([&] { return !tabs.widget(0)->isVisible(); }, 30000));
    EXPECT_EQ(tabs.widget(2)->x(), 0);

    tabs.setCurrentIndex(2);
    EXPECT_EQ(changed.count(), 1);
}

TEST(QAnimateTabWidgetTest, NothingCountsAsOpaqueWhileItFades)
{
    QAnimateTabWidget tabs;
    QWidget* parts[2];
    for (QWidget*& part : parts) {
        auto* page = new QWidget;
        // The attribute sits on a child, so clearing it has to reach below the page itself. It
        // promises that a widget fills all its pixels, which does not hold while a fade makes them
        // translucent.
        part = new QWidget(page);
        part->setAttribute(Qt::WA_OpaquePaintEvent);
        tabs.addTab(page, "Page");
    }
    tabs.show();

    tabs.setCurrentIndex(1);
    for (const QWidget* part : parts)
        EXPECT_FALSE(part->testAttribute(Qt::WA_OpaquePaintEvent));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !tabs.widget(0)->isVisible(); }, 30000));
    for (const QWidget* part : parts)
        EXPECT_TRUE(part->testAttribute(Qt::WA_OpaquePaintEvent));
}

TEST(QAnimateTabWidgetTest, ShowsThePageThatWasStillLeaving)
{
    QAnimateTabWidget tabs;
    for (const char* name : {"Setup", "Editor"})
        tabs.addTab(new QLabel(name), name);
    tabs.show();
    tabs.setCurrentIndex(1);
    delete tabs.widget(1);
    // No event loop has run since the delete, so page 0 has to be visible as soon as that returns.
    EXPECT_TRUE(tabs.widget(0)->isVisible());
}

TEST(QAnimateTabWidgetTest, SurvivesTabsThatComeAndGoWhileItSlides)
{
    QAnimateTabWidget tabs;
    for (const char* name : {"Setup", "Editor", "Live"})
        tabs.addTab(new QLabel(name), name);
    tabs.show();
    tabs.setCurrentIndex(1);
    // Removes the page that is leaving. Editor moves from index 1 to 0, and the tab added next
    // gets index 2.
    delete tabs.widget(0);
    tabs.addTab(new QLabel("Stand alone"), "Stand alone");
    tabs.setCurrentIndex(2);
    // Removes the page that is arriving, which leaves Editor and Live.
    delete tabs.widget(2);
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return tabs.currentWidget()->x() == 0 && !tabs.currentWidget()->graphicsEffect(); }, 30000));
    EXPECT_EQ(tabs.count(), 2);
    EXPECT_TRUE(tabs.currentWidget()->isVisible());
    EXPECT_EQ(tabs.currentWidget()->x(), 0);
}

} // namespace
