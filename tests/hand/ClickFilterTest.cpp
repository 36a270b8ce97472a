#include "support/ClickFilter.h"
#include "tests/hand/Hand.h"

#include <QApplication>
#include <QDialog>
#include <QListWidget>
#include <QPushButton>
#include <QTest>

#include <gtest/gtest.h>

namespace {

class ClickFilterTest : public testing::Test
{
protected:
    ClickFilterTest()
    {
        qApp->installEventFilter(&filter);
        window.setGeometry(200, 200, 400, 300);
    }
    void show()
    {
        window.show();
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    }

    ClickFilter filter;
    QWidget window;
    int clicks = 0;
};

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
        hand.pause(QApplication::doubleClickInterval());
        hand.click(point);
    });
    EXPECT_EQ(clicks, 1);
}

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
        hand.doubleClick({250, 250});
        EXPECT_FALSE(hand.see([&] { return popup.isVisible(); }));
    });
    EXPECT_EQ(clicks, 1);
}

TEST_F(ClickFilterTest, ADoubleClickDeletesOnce)
{
    QPushButton button(&window);
    ClickFilter::markDeleting(&button);
    QObject::connect(&button, &QPushButton::clicked, [this] { ++clicks; });
    show();
    Hand::run([&](Hand& hand) { hand.doubleClick(hand.at(button)); });
    EXPECT_EQ(clicks, 1);
}

TEST_F(ClickFilterTest, APressThatSlipsIntoTheNextRowSelectsOne)
{
    QListWidget list(&window);
    list.setSelectionMode(QAbstractItemView::ExtendedSelection);
    list.addItems({"1", "2", "3", "4"});
    show();
    const QRect first = list.visualItemRect(list.item(0));
    Hand::run([&](Hand& hand) {
        hand.click(hand.at(*list.viewport(), first.bottomLeft() + QPoint(5, 0)));
        EXPECT_EQ(hand.see([&] { return list.selectedItems(); }), QList{list.item(0)});
        hand.drag(hand.at(*list.viewport(), first.center()),
                  hand.at(*list.viewport(), first.center() + QPoint(0, 2 * first.height())));
    });
    EXPECT_EQ(list.selectedItems().size(), 3);
}

} // namespace
