/*
 * Draws the switches for several addresses and reads the picture back, pixel by pixel, as a row of
 * ten bits.
 */
#include "widgets/patch/QControlDipSwitch.h"

#include <QImage>
#include <gtest/gtest.h>

namespace {

TEST(QControlDipSwitchTest, ShowsTheBitsOfTheAddress)
{
    // 300 is 4 + 8 + 32 + 256, which sets the third, fourth, sixth and ninth switch. 1025 is 1024
    // + 1 and looks like 1, as only the lowest ten bits have a switch.
    const struct
    {
        int address;
        const char* switches; // from the first to the tenth
    } cases[] = {
        {1, "1000000000"}, {300, "0011010010"}, {511, "1111111110"}, {512, "0000000001"}, {1025, "1000000000"}};
    QControlDipSwitch dip;
    for (const auto& c : cases) {
        // A lever moves when its bit does.
        dip.setAddress(~c.address);
        const QImage inverted = dip.grab().toImage();
        dip.setAddress(c.address);
        const QImage image = dip.grab().toImage();
        QString shown;
        for (int i = 0; i < 10; ++i) {
            const QPoint above(17 + 7 * i, 8);
            EXPECT_NE(image.pixel(above), inverted.pixel(above)) << c.address;
            shown += image.pixelColor(above) == dip.palette().color(QPalette::Highlight) ? '1' : '0';
        }
        EXPECT_EQ(shown, c.switches) << c.address;
    }
}

} // namespace
