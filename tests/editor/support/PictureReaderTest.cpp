/*
 * Checks that the reader limits the size of a picture by its real dimensions. The PNG data is made
 * in memory, one pixel high, and read both bare and wrapped as an icon whose header gives a
 * harmless size, so trusting the header would let the wide one through.
 */
#include "editor/support/PictureReader.h"

#include <QBuffer>
#include <QtEndian>

#include <gtest/gtest.h>

namespace zephora {
namespace {

QByteArray pngOf(int width)
{
    QBuffer file;
    QImage(width, 1, QImage::Format_Mono).save(&file, "png");
    return file.data();
}

// An icon file whose header says 48 x 48, whatever the picture is.
QByteArray iconOf(const QByteArray& png)
{
    constexpr char kHeader[] = {0, 0, 1, 0, 1, 0, 48, 48, 0, 0, 1, 0, 32, 0};
    // The picture starts behind the 14 header bytes and the 8 of the place: its length, then this
    // offset.
    constexpr quint32 kStart = 22;
    QByteArray place(8, 0);
    qToLittleEndian<quint32>(png.size(), place.data());
    qToLittleEndian<quint32>(kStart, place.data() + 4);
    return QByteArray(kHeader, sizeof kHeader) + place + png;
}

TEST(PictureReader, RefusesHugePicturesInsideIconsToo)
{
    EXPECT_EQ(readPicture(pngOf(8000)).width(), 8000);
    EXPECT_EQ(readPicture(iconOf(pngOf(8000)), "ico").width(), 8000);
    EXPECT_TRUE(readPicture(pngOf(9000)).isNull());
    EXPECT_TRUE(readPicture(iconOf(pngOf(9000)), "ico").isNull());
}

} // namespace
} // namespace zephora
