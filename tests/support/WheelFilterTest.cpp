#include "support/WheelFilter.h"

#include <QApplication>
#include <QScrollArea>
#include <QScrollBar>
#include <QSlider>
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
        page->resize(200, 2000);
        slider->setParent(page);
        slider->setGeometry(0, 100, 200, 100);
        area.setWidget(page);
        area.resize(220, 400);
        area.setFocusPolicy(Qt::StrongFocus);
        area.show();
        area.activateWindow();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&area));
        area.setFocus();
        qApp->installEventFilter(&filter);
    }

    void turn(const QPoint& point)
    {
        QWheelEvent wheel(point, area.mapToGlobal(point), {}, {0, -120}, Qt::NoButton, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&wheel); // only those go on to the parents
        qApp->notify(area.windowHandle(), &wheel);
    }
    // Ends the movement, and scrolls back.
    void pause()
    {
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
    turn({100, 20});
    area.verticalScrollBar()->setValue(0);
    turn(onSlider);
    EXPECT_EQ(slider->value(), 50) << "began as scrolling";

    pause();
    turn(onSlider);
    EXPECT_NE(slider->value(), 50);
    EXPECT_EQ(area.verticalScrollBar()->value(), 0);
}

} // namespace
