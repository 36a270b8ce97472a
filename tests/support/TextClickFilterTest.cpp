/*
 * Checks that a slight movement during a click doesn't change the selection in a text field, while
 * a real drag still selects. The filter is installed on the application, so the events sent to the
 * field pass through it first.
 */
#include "support/TextClickFilter.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>

#include <gtest/gtest.h>

namespace {

class TextClickFilterTest : public testing::Test
{
protected:
    TextClickFilterTest() { qApp->installEventFilter(&filter); }

    // What is selected once the button went down just before the middle of the first letter and the pointer moved on.
    QString selectedBy(QEvent::Type press, int way)
    {
        field.deselect();
        QPoint start(0, field.height() / 2);
        // Stops at the last pixel that still belongs to the position before the first letter. One
        // pixel further right, the cursor would be behind it, so even a way of 2 crosses the
        // border.
        while (field.cursorPositionAt(start + QPoint(1, 0)) == 0)
            ++start.rx();
        const QPoint end = start + QPoint(way, 0);
        for (const auto& [type, point] : {std::pair(press, start), {QEvent::MouseMove, end}}) {
            QMouseEvent event(type, point, Qt::LeftButton, Qt::LeftButton, {});
            QApplication::sendEvent(&field, &event);
        }
        return field.selectedText();
    }

    TextClickFilter filter;
    QLineEdit field{"888"};
};

TEST_F(TextClickFilterTest, AHandThatTremblesChangesNoSelection)
{
    EXPECT_EQ("", selectedBy(QEvent::MouseButtonPress, 2));
    EXPECT_EQ("888", selectedBy(QEvent::MouseButtonDblClick, 2));
    EXPECT_EQ("8", selectedBy(QEvent::MouseButtonPress, field.fontMetrics().horizontalAdvance("8")));
}

} // namespace
