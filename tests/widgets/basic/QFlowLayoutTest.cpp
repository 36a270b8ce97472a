/*
 * Lays out widgets of a fixed size at several widths and checks the height and the positions that
 * follow when a row breaks.
 */
#include "widgets/basic/QFlowLayout.h"

#include <QWidget>
#include <gtest/gtest.h>

namespace {

TEST(QFlowLayoutTest, WrapsWhereTheWidthRunsOut)
{
    QWidget parent;
    auto* layout = new QFlowLayout(&parent, 4, 6, 6);
    EXPECT_EQ(layout->heightForWidth(100), 8);

    QList<QWidget*> items;
    for (int i = 0; i < 4; ++i) {
        items << new QWidget;
        items.last()->setFixedSize(100, 20);
        layout->addWidget(items.last());
    }
    items[3]->hide();

    // With margin 4 and spacing 6, three widgets need 4 + 3 * 100 + 2 * 6 + 4 = 320, so at 319 the
    // third wraps: 4 + 20 + 6 + 20 + 4 = 54. The hidden fourth takes no room.
    const struct
    {
        int width;
        int height;
    } cases[] = {{314 + 6, 28}, {319, 54}, {258, 54}, {214, 54}, {213, 80}, {50, 80}};
    for (const auto& c : cases)
        EXPECT_EQ(layout->heightForWidth(c.width), c.height) << c.width;

    layout->setGeometry(QRect(10, 10, 258, 54));
    EXPECT_EQ(items[0]->pos(), QPoint(14, 14));
    EXPECT_EQ(items[1]->pos(), QPoint(120, 14));
    EXPECT_EQ(items[2]->pos(), QPoint(14, 40));

    EXPECT_EQ(layout->itemAt(-1), nullptr);
    EXPECT_EQ(layout->takeAt(layout->count()), nullptr);
}

} // namespace
