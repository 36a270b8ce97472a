/*
 * Types a number into one box of the dialog and checks that the other is filled to hold all items.
 */
#include "widgets/patch/QMatrixInputDialog.h"

#include <QComboBox>
#include <QTest>
#include <gtest/gtest.h>

namespace {

TEST(QMatrixInputDialogTest, ProposesTheOtherNumber)
{
    QMatrixInputDialog dialog;
    dialog.setItems(10);
    const auto boxes = dialog.findChildren<QComboBox*>();
    // The other number is rounded up: 10 items in 3 need 4, as 3 * 3 = 9 is too few.
    const struct
    {
        int box;
        int chosen;
        std::pair<int, int> matrix;
    } cases[] = {{0, 3, {3, 4}}, {0, 5, {5, 2}}, {1, 10, {1, 10}}, {1, 4, {3, 4}}};
    EXPECT_EQ(dialog.matrix(), std::pair(0, 0));
    for (const auto& c : cases) {
        QTest::keyClicks(boxes[c.box], QString::number(c.chosen));
        EXPECT_EQ(dialog.matrix(), c.matrix);
        // A combo box joins keys typed in quick succession, so without the pause 3 and 5 would be
        // searched as "35".
        QTest::qWait(QApplication::keyboardInputInterval() + 10);
    }
}

} // namespace
