#include "devices/display/VAK_Bitmap.h"

#include "devices/display/VAK_Font.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_WString.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <thread>
#include <unistd.h>

#include <gtest/gtest.h>

namespace {

constexpr std::uint32_t kRed = 0xFF0000FF, kGreen = 0xFF00FF00, kBlue = 0xFFFF0000, kWhite = 0xFFFFFFFF;

std::string fontFile()
{
    return std::filesystem::read_symlink("/proc/self/exe").replace_filename("font.ttc");
}

std::string written(const VAK_Bitmap& bitmap, int bits)
{
    std::ostringstream stream;
    EXPECT_TRUE(bitmap.writeToStream(stream, bits));
    return stream.str();
}

unsigned number(const std::string& file, std::size_t offset, std::size_t size)
{
    unsigned value = 0;
    for (std::size_t i = 0; i < size; ++i)
        value |= unsigned{static_cast<unsigned char>(file[offset + i])} << 8 * i;
    return value;
}

bool load(VAK_Bitmap& bitmap, const std::string& file)
{
    const std::string path = testing::TempDir() + "bitmap-" + std::to_string(getpid()) + ".bmp"; // tests run at once
    std::ofstream(path, std::ios::binary) << file;
    const bool loaded = bitmap.loadFromFile(path);
    std::remove(path.c_str());
    return loaded;
}

// A BMP with the old 40-byte header.
std::string bmp(int width, int height, int bits, int compression, const std::string& colours, const std::string& data)
{
    std::string file = "BM";
    const auto add = [&file](int value, int size) {
        for (int i = 0; i < size; ++i)
            file += static_cast<char>(std::int64_t{value} >> 8 * i);
    };
    add(0, 8);
    add(54 + static_cast<int>(colours.size()), 4);
    add(40, 4);
    add(width, 4);
    add(height, 4);
    add(1, 2);
    add(bits, 2);
    add(compression, 4);
    add(0, 4);
    add(0, 8);
    add(static_cast<int>(colours.size()) / 4, 4);
    add(0, 4);
    return file + colours + data;
}

std::string rows(const VAK_Bitmap& bitmap)
{
    std::string text;
    for (int y = bitmap.getHeight() - 1; y >= 0; --y) {
        for (int x = 0; x < bitmap.getWidth(); ++x)
            text += bitmap.getPixels()[y * bitmap.getWidth() + x] & 0xFFFFFF ? '#' : '.';
        text += '/';
    }
    return text;
}

using namespace std::string_literals;
const std::string kBlackAndWhite = "\0\0\0\0\xFF\xFF\xFF\0"s;

} // namespace

TEST(Bitmap, WritesTheFormatsThatDevicesRead)
{
    VAK_Bitmap bitmap;
    ASSERT_TRUE(bitmap.create(106, 20));
    bitmap.fill(0x00FFFFFF);
    const std::string file = written(bitmap, 16);
    EXPECT_EQ(file.size(), 4362U);
    EXPECT_EQ(number(file, 2, 4), 4362U);
    EXPECT_EQ(number(file, 28, 2), 16U);
    EXPECT_EQ(number(file, 30, 4), 3U);
    EXPECT_EQ(number(file, 54, 4), 0xF800U);
    EXPECT_EQ(number(file, 58, 4), 0x07E0U);
    EXPECT_EQ(number(file, 62, 4), 0x001FU);

    ASSERT_TRUE(bitmap.create(1, 1));
    bitmap.fill(0x008000FF); // red 255, blue 128
    EXPECT_EQ(number(written(bitmap, 8), 122 + 4 * 256, 4), 135U);
    EXPECT_EQ(number(written(bitmap, 4), 122 + 4 * 16, 4), 0xB0U);
    std::ostringstream stream;
    EXPECT_FALSE(bitmap.writeToStream(stream, 2));
    EXPECT_TRUE(stream.str().empty());
}

TEST(Bitmap, ReadsBackWhatItWrote)
{
    VAK_Bitmap bitmap, copy;
    ASSERT_TRUE(bitmap.create(3, 2)); // rows of odd width, filled up in every format
    const std::uint32_t colours[] = {kRed, kGreen, kBlue, kWhite, 0xFF000000, kRed};
    for (int i = 0; i < 6; ++i)
        bitmap.setPixel(i % 3, i / 3, colours[i]);
    EXPECT_EQ(bitmap.getPixels()[3], kRed) << "the top left pixel stands first in the last row";
    for (const int bits : {4, 8, 16, 24, 32}) {
        ASSERT_TRUE(load(copy, written(bitmap, bits))) << bits;
        EXPECT_EQ(copy.getBitCount(), bits);
        for (int i = 0; i < 6; ++i)
            EXPECT_EQ(copy.getPixels()[i] | 0xFF000000, bitmap.getPixels()[i]) << bits << " bits, pixel " << i;
    }
}

TEST(Bitmap, ReadsEveryKindOfFile)
{
    const struct
    {
        const char* name;
        std::string file;
        std::string expected; // from the top; empty when the file is refused
    } cases[] = {
        {"one bit, padded rows", bmp(10, 2, 1, 0, kBlackAndWhite, "\x80\x40\0\0\x01\x80\0\0"s),
         ".......##./#........#/"},
        {"top row first", bmp(2, -2, 24, 0, "", "\xFF\xFF\xFF\0\0\0\0\0\0\0\0\0\0\0\0\0"s), "#./../"},
        {"run lengths", bmp(4, 2, 8, 1, kBlackAndWhite, "\x02\1\0\0\0\x03\0\1\1\0\0\1"s), ".##./##../"},
        {"a move", bmp(4, 2, 8, 1, kBlackAndWhite, "\0\x02\1\1\x02\1\0\1"s), ".##./..../"},
        {"an index beyond the colour table", bmp(1, 1, 8, 0, kBlackAndWhite, "\xC8\0\0\0"s), "./"},
        {"a run beyond the picture", bmp(4, 1, 8, 1, kBlackAndWhite, "\x05\1\0\1"s), ""},
        {"a move beyond the picture", bmp(4, 1, 8, 1, kBlackAndWhite, "\0\x02\0\x09\1\1\0\1"s), ""},
        {"run lengths cut short", bmp(4, 2, 8, 1, kBlackAndWhite, "\x04\1"s), ""},
        {"pixels cut short", bmp(2, 2, 24, 0, "", "\xFF\xFF\xFF\0\0\0\0\0"s), ""},
        {"more pixels than memory", bmp(0x7FFFFFFF, 0x7FFFFFFF, 32, 0, "", "1234"), ""},
        {"a height without its positive", bmp(1, static_cast<int>(0x80000000), 8, 1, "", "\0\1"s), ""},
        {"four-bit run lengths", bmp(1, 1, 4, 2, kBlackAndWhite, "\1\1\0\1"s), ""},
        {"an embedded JPEG", bmp(1, 1, 0, 4, "", "1234"), ""},
        {"another kind of file", "GIF89a" + std::string(100, 0), ""},
        {"no more than its name", "BM", ""},
    };
    for (const auto& item : cases) {
        VAK_Bitmap bitmap;
        bitmap.create(5, 5);
        EXPECT_EQ(load(bitmap, item.file), !item.expected.empty()) << item.name;
        EXPECT_EQ(rows(bitmap), item.expected) << item.name;
    }
    VAK_Bitmap kept;
    kept.create(1, 1);
    EXPECT_FALSE(kept.loadFromFile("/no/such/file.bmp"));
    EXPECT_EQ(kept.getWidth(), 1) << "a file that does not open changes nothing";
    EXPECT_FALSE(kept.create(-1, 5));
    EXPECT_TRUE(kept.create(5, 0));
}

TEST(Bitmap, AFolderIsNoPicture)
{
    EXPECT_FALSE(VAK_Bitmap().loadFromFile(testing::TempDir()));
}

TEST(Bitmap, UnpacksPixelsByTheirMasks)
{
    const std::uint8_t packed[] = {0x1F, 0xF8, 0x20, 0x08}; // 5-6-5: red and blue full; 1 in red and green
    VAK_Bitmap bitmap;
    ASSERT_TRUE(bitmap.loadFromPixels(packed, 2, 1, 0xF800, 0x07E0, 0x001F, 0));
    EXPECT_EQ(bitmap.getPixels()[0], 0x00FF00FFU);
    EXPECT_EQ(bitmap.getPixels()[1], 0x0000070FU);
    EXPECT_FALSE(bitmap.loadFromPixels(nullptr, 2, 1, 0xF800, 0x07E0, 0x001F, 0));
}

namespace {

class DisplayText : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(font.loadFontFile(fontFile()));
        ASSERT_TRUE(bitmap.create(106, 20));
        bitmap.fill(kWhite);
    }

    // The columns between which something is drawn, within some rows.
    std::pair<int, int> inked(int fromRow, int toRow) const
    {
        std::pair<int, int> columns{bitmap.getWidth(), -1};
        for (int y = fromRow; y < toRow; ++y)
            for (int x = 0; x < bitmap.getWidth(); ++x)
                if (bitmap.getPixels()[(bitmap.getHeight() - 1 - y) * bitmap.getWidth() + x] != kWhite) {
                    columns.first = std::min(columns.first, x);
                    columns.second = std::max(columns.second, x);
                }
        return columns;
    }

    VAK_Font font;
    VAK_Bitmap bitmap;
};

} // namespace

TEST_F(DisplayText, StandsCentredInItsLine)
{
    ASSERT_TRUE(bitmap.drawTextLines({L"HH", L"H"}, 0, kWhite, font));
    const auto [left, right] = inked(0, 9);
    const auto [lowerLeft, lowerRight] = inked(10, 20);
    EXPECT_NEAR(left + right, 105, 3);
    EXPECT_NEAR(lowerLeft + lowerRight, 105, 3);
    EXPECT_LT(left, lowerLeft);
    EXPECT_EQ(inked(8, 10).second, -1) << "capitals stand on the baseline at row 8";
}

TEST_F(DisplayText, IsShortenedInLinesAndCutOffAlone)
{
    const auto drawn = [this](auto draw) {
        bitmap.fill(kWhite);
        EXPECT_TRUE(draw());
        return written(bitmap, 32);
    };
    const VAK_WString wide(L"12345678901234567890"), fitting(L"1234567890");
    const auto shortened = drawn([&] { return bitmap.drawTextLines({wide}, 0, kWhite, font); });
    EXPECT_EQ(shortened, drawn([&] { return bitmap.drawText(fitting, 0, kWhite, font); }));
    drawn([&] { return bitmap.drawText(wide, 0, kWhite, font); });
    EXPECT_LE(inked(0, 20).first, 3);
    EXPECT_GE(inked(0, 20).second, 102);
}

TEST_F(DisplayText, MeasuresWhatTheFaceHas)
{
    ASSERT_TRUE(font.setPixelSize(18));
    const std::uint32_t two = font.getTextWidth(L"Aб");
    EXPECT_GT(two, 0U);
    EXPECT_EQ(font.getTextWidth(L"A\xFFFFб"), two) << "a character that the face lacks takes no room";
    EXPECT_EQ(font.getTextWidth(L"場景"), 2U * 18 * 64);
}

TEST_F(DisplayText, IsRefusedWithoutAUsableFont)
{
    VAK_Font empty;
    EXPECT_FALSE(bitmap.drawText(L"H", 0, kWhite, empty));
    EXPECT_EQ(lastError(), VAK_UsageError);
    EXPECT_FALSE(empty.loadFontFile(__FILE__));
    std::thread([this] {
        EXPECT_FALSE(bitmap.drawText(L"H", 0, kWhite, font));
        EXPECT_EQ(lastError(), VAK_WrongThread);
    }).join();
    EXPECT_FALSE(bitmap.drawTextLines(std::vector<VAK_WString>(10, L"H"), 0, kWhite, font)) << "lines of two pixels";
    EXPECT_EQ(inked(0, 20).second, -1);
}
