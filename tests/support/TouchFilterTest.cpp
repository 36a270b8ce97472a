/*
 * Sends touches to buttons and popups and checks that they still work as mouse clicks after a
 * touch has lost its window, and while two fingers are down at once. The fixture sends each press
 * and release as a touch sequence of its own, so a test can leave out a release.
 */
#include "support/TouchFilter.h"

#include <QApplication>
#include <QPushButton>
#include <QtTest>

#include <gtest/gtest.h>

namespace {

class TouchFilterTest : public testing::Test
{
protected:
    void press(int finger, QWidget& widget, const QPoint& point = {5, 5})
    {
        QTest::touchEvent(&widget, screen).press(finger, point, &widget);
    }
    void lift(int finger, QWidget& widget) { QTest::touchEvent(&widget, screen).release(finger, {5, 5}, &widget); }

    TouchFilter filter;
    QTouchDevice* const screen = QTest::createTouchDevice();
};

TEST_F(TouchFilterTest, FingersGoOnWorkingWhenATapHasClosedTheWindowUnderIt)
{
    // Each touch gets a new number, so none is taken for the one that was left without an end.
    int finger = 0;
    QPushButton button("Play");
    button.show();
    int clicks = 0;
    QObject::connect(&button, &QPushButton::clicked, [&clicks] { ++clicks; });
    const auto tap = [&] {
        press(++finger, button);
        lift(finger, button);
    };
    tap();
    EXPECT_EQ(clicks, 1);
    // The popup goes in both ways: merely hidden, or deleted on closing.
    for (const bool isDeleted : {false, true}) {
        auto* picker = new QWidget(nullptr, Qt::Popup);
        picker->setAttribute(Qt::WA_DeleteOnClose, isDeleted);
        picker->setGeometry(300, 300, 50, 50);
        picker->show();
        // The window system has nobody any more to tell that this finger was lifted.
        press(++finger, *picker, {-10, -10});
        EXPECT_EQ(QApplication::activePopupWidget(), nullptr);
        // Deletion on close is deferred, and no event loop runs here to carry it out.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        if (!isDeleted) delete picker;
        tap();
        tap();
    }
    // One tap at first and two in each of the two rounds.
    EXPECT_EQ(clicks, 5);
}

// As X tells it to a picker that has gone meanwhile.
TEST_F(TouchFilterTest, TheEndOfATouchReachesAWindowThatIsThere)
{
    QPushButton button("Play");
    button.show();
    // The last element is the window the event is for, here one that is gone. The filter changes
    // the array in place, so afterwards it has to name a window that belongs to a widget.
    quint32 event[] = {35, 0, 20, 0, 0, 0, 12345};
    filter.nativeEventFilter("xcb_generic_event_t", event, nullptr);
    EXPECT_TRUE(QWidget::find(event[6]));
}

TEST_F(TouchFilterTest, ASecondFingerLeavesTheMouseToTheFirst)
{
    QPushButton held("Flash");
    QPushButton other("Other window");
    other.show();
    held.show();
    QCoreApplication::processEvents(); // the button that loses the focus isn't held any more
    press(1, held);
    // The first finger is reported as resting while the second goes down elsewhere. Neither its
    // press nor its release may reach a button as a mouse event: other stays up and held stays
    // down until finger 1 is lifted.
    QTest::touchEvent(&other, screen).stationary(1).press(2, {5, 5}, &other);
    EXPECT_FALSE(other.isDown());
    QTest::touchEvent(&other, screen).stationary(1).release(2, {5, 5}, &other);
    EXPECT_TRUE(held.isDown());
    lift(1, held);
    EXPECT_FALSE(held.isDown());
}

} // namespace
