// RenderKeypadPictures FONT OUT.cpp: draws the labels that the keypad with a display shows in languages it has no
// letters for, and writes them as the source file behind VAK_Tables::keypadPictures.

#include <ft2build.h>
#include FT_FREETYPE_H

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <vector>

namespace {

// Places of the faces in the font: they differ in how they draw the characters that both languages write.
enum Face { Japanese = 0, Chinese = 2 };

// The width is in pixels and fixed for each label; draw refuses a text that does not fit into it.
struct Label
{
    const char* fileName;
    int width;
    Face face;
    const char32_t* text;
};

constexpr int kHeight = 20;
constexpr int kFontHeight = 16;
constexpr int kBaseline = 15; // rows from the top

// The order in which the devices are given the files.
constexpr Label kLabels[] = {
    {"ColorChinese.bmp", 43, Chinese, U"颜色"},      {"ColorRussian.bmp", 90, Japanese, U"Цвет"},
    {"DimmerJapanese.bmp", 80, Japanese, U"明るさ"}, {"SceneChinese.bmp", 43, Chinese, U"场景"},
    {"SceneRussian.bmp", 90, Japanese, U"Сцена"},    {"SpeedJapanese.bmp", 80, Japanese, U"スピード"},
    {"ColorJapanese.bmp", 80, Japanese, U"カラー"},  {"DimmerChinese.bmp", 44, Chinese, U"亮度"},
    {"DimmerRussian.bmp", 90, Japanese, U"Яркость"}, {"SceneJapanese.bmp", 80, Japanese, U"シーン"},
    {"SpeedChinese.bmp", 44, Chinese, U"速度"},      {"SpeedRussian.bmp", 90, Japanese, U"Скорость"},
};

// Ends the program when the condition fails, so the code after a call may rely on it.
void require(bool condition, const std::string& problem)
{
    if (condition) return;
    std::fprintf(stderr, "RenderKeypadPictures: %s\n", problem.c_str());
    std::exit(1);
}

// Black coverage of the label, top row first.
std::vector<std::uint8_t> draw(FT_Face face, const Label& label)
{
    const std::u32string text = label.text;
    // The first pass only adds up the advances, since the width must be known before the text can
    // be centred. FreeType gives advances in 64ths of a pixel.
    int textWidth = 0;
    for (char32_t character : text) {
        require(FT_Load_Char(face, character, FT_LOAD_DEFAULT) == 0, "glyph missing");
        textWidth += face->glyph->advance.x / 64;
    }
    require(textWidth <= label.width, std::string(label.fileName) + " is too narrow for its text");

    std::vector<std::uint8_t> coverage(label.width * kHeight);
    // A text of 32 pixels in a label of 43 starts at column 5.
    int pen = (label.width - textWidth) / 2;
    for (char32_t character : text) {
        require(FT_Load_Char(face, character, FT_LOAD_RENDER) == 0, "glyph missing");
        const FT_GlyphSlot glyph = face->glyph;
        for (int row = 0; row < static_cast<int>(glyph->bitmap.rows); ++row)
            for (int column = 0; column < static_cast<int>(glyph->bitmap.width); ++column) {
                const int x = pen + glyph->bitmap_left + column;
                // bitmap_top counts upwards from the baseline while rows count downwards: a glyph
                // with top 14 starts in row 1.
                const int y = kBaseline - glyph->bitmap_top + row;
                // Glyphs may reach beyond their advance, so the width check above does not keep
                // every pixel inside. The pixels are merged with "or", so that a glyph does not
                // wipe out a neighbour that it overlaps.
                if (x >= 0 && x < label.width && y >= 0 && y < kHeight)
                    coverage[y * label.width + x] |= glyph->bitmap.buffer[row * glyph->bitmap.pitch + column];
            }
        pen += glyph->advance.x / 64;
    }
    return coverage;
}

// Builds the complete file in memory while it is constructed. The order of the put calls is the
// layout of the file, so none may be moved or left out.
class BmpFile
{
public:
    // Black on white, 16 bits a pixel: 5 red, 6 green, 5 blue.
    BmpFile(int width, const std::vector<std::uint8_t>& coverage)
    {
        constexpr int fileHeaderSize = 14;
        constexpr int infoHeaderSize = 124;  // version 5
        constexpr int pixelsPerMetre = 2835; // 72 an inch
        constexpr int bitFields = 3;
        // BMP rows are filled up to a multiple of four bytes: 43 pixels take 86 bytes and become
        // 88.
        const int stride = (width * 2 + 3) / 4 * 4;

        put(2, 0x4D42); // "BM"
        put(4, fileHeaderSize + infoHeaderSize + stride * kHeight);
        put(4, 0);
        // Where the pixels start, counted from the beginning of the file: 138.
        put(4, fileHeaderSize + infoHeaderSize);

        put(4, infoHeaderSize);
        put(4, width);
        // A positive height means that the bottom row comes first, hence the loop below that
        // counts down.
        put(4, kHeight);
        put(2, 1);
        put(2, 16);
        put(4, bitFields);
        put(4, stride * kHeight);
        put(4, pixelsPerMetre);
        put(4, pixelsPerMetre);
        put(4, 0);
        put(4, 0);
        // Red, green, blue and alpha; the empty last mask says that there is no alpha.
        for (std::uint32_t mask : {0xF800, 0x07E0, 0x001F, 0x0000})
            put(4, mask);
        put(4, 0x73524742); // sRGB
        // Leaves the remaining header fields zero and brings the size to the 138 bytes announced
        // as the start of the pixels.
        bytes.resize(fileHeaderSize + infoHeaderSize);

        for (int row = kHeight - 1; row >= 0; --row) {
            // Taken before the row is written, so that the resize after it adds just the filling
            // bytes.
            const std::size_t end = bytes.size() + stride;
            for (int column = 0; column < width; ++column) {
                const int white = 255 - coverage[row * width + column];
                // Drops the low bits of each channel: full coverage gives 0, none gives 0xFFFF,
                // and a coverage of 127 gives 0x8410.
                put(2, white >> 3 << 11 | white >> 2 << 5 | white >> 3);
            }
            bytes.resize(end);
        }
    }

    std::vector<std::uint8_t> bytes;

private:
    void put(int size, std::uint32_t value)
    {
        // Low byte first, as BMP wants it: 0x4D42 is written as 42 4D.
        for (int byte = 0; byte < size; ++byte)
            bytes.push_back(static_cast<std::uint8_t>(value >> 8 * byte));
    }
};

} // namespace

int main(int argc, char** argv)
{
    require(argc == 3, "FONT OUT.cpp");
    FT_Library library = nullptr;
    require(FT_Init_FreeType(&library) == 0, "no FreeType");
    std::ofstream out(argv[2]);
    out << "#include \"runtime/VAK_Tables.h\"\n\nnamespace {\n\n";
    std::string rows;
    for (const Label& label : kLabels) {
        FT_Face face = nullptr;
        require(FT_New_Face(library, argv[1], label.face, &face) == 0, std::string("no font in ") + argv[1]);
        // A width of 0 means the same as the height.
        FT_Set_Pixel_Sizes(face, 0, kFontHeight);
        const std::vector<std::uint8_t> file = BmpFile(label.width, draw(face, label)).bytes;
        FT_Done_Face(face);

        // The part before the dot names the array: "ColorChinese.bmp" becomes kColorChinese.
        const std::string name = std::string(label.fileName, std::string(label.fileName).find('.'));
        out << "constexpr unsigned char k" << name << "[] = {";
        // The cast to int matters: a stream would write a uint8_t as a character, not as a number.
        for (std::size_t index = 0; index < file.size(); ++index)
            out << (index % 32 == 0 ? "\n    " : "") << int(file[index]) << ",";
        out << "\n};\n\n";
        // The table refers to the arrays, so its rows are collected here and written after the
        // last of them, in the order of kLabels.
        rows += "        {k" + name + ", sizeof k" + name + ", \"" + label.fileName + "\"},\n";
    }
    FT_Done_FreeType(library);
    out << "} // namespace\n\nconst std::vector<VAK_Tables::KeypadPicture>& VAK_Tables::keypadPictures()\n{\n"
           "    static const auto& pictures = *new std::vector<KeypadPicture>{\n"
        << rows << "    };\n    return pictures;\n}\n";
    // Closing flushes the buffer, so the check that follows also sees errors of the last write.
    out.close();
    require(static_cast<bool>(out), std::string("can't write ") + argv[2]);
}
