/*
 * Types digits into combo boxes while a NumberFilter watches the whole application, and checks
 * which entry becomes current. In a long numbered list, digits typed in a row form one number;
 * among names, a digit leads to the next name that begins with it. Each case has its own filter
 * and box, so nothing typed earlier has an influence.
 */
#include "support/NumberFilter.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QSignalSpy>
#include <QTest>
#include <gtest/gtest.h>

namespace {

TEST(NumberFilter, ATypedNumberFindsItsOwnEntry)
{
    // Entry 0 is "Always", so the index equals the number. "300" has no entry and leaves the box
    // at 8.
    const struct
    {
        int from;
        const char* typed;
        int found;
    } cases[] = {{8, "4", 4}, {8, "40", 40}, {17, "1", 1}, {17, "11", 11}, {8, "300", 8}, {8, "25", 25}, {8, "2nd", 2}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.typed);
        NumberFilter filter;
        qApp->installEventFilter(&filter);
        QComboBox box;
        box.addItem("Always");
        for (int number = 1; number <= 100; ++number)
            box.addItem(number == 2 ? "2nd encore" : QString("%1 times").arg(number));
        box.setCurrentIndex(each.from);
        QSignalSpy activated(&box, qOverload<int>(&QComboBox::activated));
        QTest::keyClicks(&box, each.typed);
        EXPECT_EQ(box.currentIndex(), each.found);
        // No signal at all is fine only if the entry stays the same.
        EXPECT_EQ(activated.isEmpty() ? each.from : activated.last().first().toInt(), each.found);

        box.setCurrentIndex(each.from);
        QTest::keyClick(&box, Qt::Key_Space); // opens the list
        QTest::keyClicks(box.view(), each.typed);
        EXPECT_EQ(box.view()->currentIndex().row(), each.found);
        box.hidePopup();

        // In an editable box the digits are text and have to arrive unchanged.
        box.setEditable(true);
        box.clearEditText();
        QTest::keyClicks(&box, each.typed);
        EXPECT_EQ(box.currentText(), each.typed);
    }
}

TEST(NumberFilter, ADigitFindsTheNextNameThatBeginsWithIt)
{
    // The search goes round: from 3, "2" leads back to 2. No name begins with "23", so its first
    // digit decides.
    const struct
    {
        int from;
        const char* typed;
        int found;
    } cases[] = {{0, "8", 1}, {0, "80s", 1}, {0, "2", 2}, {2, "2", 3}, {3, "2", 2}, {-1, "23", 2}};
    for (const auto& each : cases) {
        NumberFilter filter;
        qApp->installEventFilter(&filter);
        QComboBox box;
        box.addItems({"", "80s medley", "2nd act", "2 hearts"});
        box.setCurrentIndex(each.from);
        QTest::keyClicks(&box, each.typed);
        EXPECT_EQ(box.currentIndex(), each.found) << each.typed;
    }
}

} // namespace
