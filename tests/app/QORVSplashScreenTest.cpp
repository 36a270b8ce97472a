#include "app/QORVSplashScreen.h"

#include <gtest/gtest.h>

namespace {

// The first row of the picture that has anything but black in it; -1 for none.
int firstWrittenRow(const QImage& image)
{
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (image.pixelColor(x, y) != Qt::black) return y;
    return -1;
}

TEST(QORVSplashScreen, LinesStandBelowEachOther)
{
    QPixmap picture(300, 300);
    picture.fill(Qt::black);
    int rows[3];
    for (int line = 0; line < 3; ++line) {
        QORVSplashScreen splash(picture);
        for (int i = 0; i <= line; ++i)
            splash.addMessage("H", i == line ? Qt::white : Qt::black);
        rows[line] = firstWrittenRow(splash.grab().toImage());
    }
    EXPECT_GE(rows[0], 150);
    EXPECT_EQ(rows[1], rows[0] + 20);
    EXPECT_EQ(rows[2], rows[0] + 40);
}

} // namespace
