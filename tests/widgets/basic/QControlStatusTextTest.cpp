/*
 * Checks that after a change of text the screen shows the same picture as after a complete
 * repaint. Each text follows another that shares some, all or none of its characters' places, up
 * to one that is too long and an empty one.
 */
#include "widgets/basic/QControlStatusText.h"

#include <QCoreApplication>
#include <QScreen>
#include <QTest>
#include <gtest/gtest.h>

TEST(QControlStatusTextTest, APartlyRepaintedTextIsTheWholeText)
{
    QControlStatusText status;
    status.resize(200, 20);
    status.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&status));
    const auto onScreen = [&status] {
        QCoreApplication::processEvents();
        // Reads the screen, because rendering the widget anew would hide remains of the old text.
        return status.screen()->grabWindow(status.winId()).toImage();
    };
    QImage previous = onScreen();
    for (const char* text : {"001 - Fade 00s04", "001 - Fade 00s08", "002 - Fade 01s08", "002 - Hold 01s08", "2",
                             "A text that is much too long for the room that it has", ""}) {
        status.setText(text);
        const QImage partly = onScreen();
        EXPECT_FALSE(partly == previous) << text;
        status.repaint();
        previous = onScreen();
        EXPECT_TRUE(partly == previous) << text;
    }
}
