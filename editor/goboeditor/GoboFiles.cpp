/*
 * Converts between picture files and the editor's bitmaps. A gobo is a PNG that is scrambled
 * before writing and unscrambled after reading, with an icon of the same name beside it. Encoders
 * return empty bytes on failure and write() refuses those, so a writer's caller sees one false for
 * every cause. The reading functions return a null bitmap instead when no picture could be
 * decoded.
 */
#include "editor/goboeditor/GoboFiles.h"

#include "editor/support/PictureReader.h"
#include "editor/support/WholeFile.h"
#include "support/ScrambledResource.h"

#include <QBuffer>
#include <QDir>
#include <QFileInfo>
#include <QtEndian>

#include <gif_lib.h>

namespace zephora {
namespace {

constexpr int kIconSize = 48;
constexpr int kBmpDepthOffset = 28;

struct Format
{
    const char* extension;
    const char* name; // as Qt's writers know it
    // When false, exportPicture() flattens the picture before encoding it.
    bool keepsAlpha;
};
constexpr Format kFormats[] = {
    {"bmp", "bmp", false}, {"gif", "gif", true},   {"jpg", "jpg", false}, {"jpeg", "jpg", false},  {"png", "png", true},
    {"ico", "ico", true},  {"tiff", "tiff", true}, {"tif", "tiff", true}, {"wbmp", "wbmp", false}, {"jp2", "jp2", true},
    {"pnm", "ppm", false}, {"pgm", "pgm", false},  {"ppm", "ppm", false}};

const Format* pictureFormatFromExtension(const QString& extension)
{
    for (const Format& format : kFormats)
        if (extension.toLower() == format.extension) return &format;
    return nullptr;
}

// Qt reads GIF but doesn't write it.
QByteArray encodeGif(const QImage& image)
{
    constexpr int kColors = 256;
    // GIF has no partial transparency, so the thresholds make each pixel either opaque or clear
    // while the colours are reduced to at most 256.
    QImage indexed = image.convertToFormat(QImage::Format_Indexed8, Qt::ThresholdDither | Qt::ThresholdAlphaDither);
    GifColorType colors[kColors]{};
    GraphicsControlBlock control{DISPOSAL_UNSPECIFIED, false, 0, NO_TRANSPARENT_COLOR};
    for (int i = 0; i < indexed.colorCount(); ++i) {
        const QRgb color = indexed.color(i);
        colors[i] = {GifByteType(qRed(color)), GifByteType(qGreen(color)), GifByteType(qBlue(color))};
        // A GIF image can name one transparent entry, so the first clear colour is taken. Without
        // one the control block says that there is none.
        if (qAlpha(color) == 0 && control.TransparentColor == NO_TRANSPARENT_COLOR) control.TransparentColor = i;
    }
    const ColorMapObject table{kColors, 8, false, colors};
    GifByteType extension[4];
    const int extensionSize = int(EGifGCBToExtension(&control, extension));

    QByteArray bytes;
    const auto append = [](GifFileType* file, const GifByteType* data, int count) {
        static_cast<QByteArray*>(file->UserData)->append(reinterpret_cast<const char*>(data), count);
        return count;
    };
    GifFileType* file = EGifOpen(&bytes, append, nullptr);
    if (!file) return {};
    // The extension that carries the transparent entry belongs to GIF89a, so the newer version has
    // to be set before the header is written.
    EGifSetGifVersion(file, true);
    // The format fixes this order: the control extension must stand before the image it applies
    // to. The first failure skips the rest.
    bool isWritten = EGifPutScreenDesc(file, indexed.width(), indexed.height(), 8, 0, &table) &&
                     EGifPutExtension(file, GRAPHICS_EXT_FUNC_CODE, extensionSize, extension) &&
                     EGifPutImageDesc(file, 0, 0, indexed.width(), indexed.height(), false, nullptr);
    for (int y = 0; isWritten && y < indexed.height(); ++y)
        isWritten = EGifPutLine(file, indexed.scanLine(y), indexed.width());
    // Closing comes first in the condition, so the file is also closed and released after a failed
    // line.
    return EGifCloseFile(file, nullptr) && isWritten ? bytes : QByteArray();
}

// Empty on failure.
QByteArray encode(const QImage& image, const QByteArray& format)
{
    if (image.isNull()) return {};
    if (format == "gif") return encodeGif(image);
    QBuffer buffer;
    return image.save(&buffer, format.constData()) ? buffer.data() : QByteArray();
}

bool write(const QString& path, const QByteArray& bytes)
{
    // A failed encoding stops here, before the file that may already be at the path is touched.
    return !bytes.isEmpty() && replaceFileContent(path, bytes);
}

CAlphaBitmap stretched(const QImage& image, bool keepsAlpha)
{
    if (image.isNull()) return {};
    const QSize size(kGoboSize, kGoboSize);
    const QImage scaled =
        image.size() == size ? image : image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return CAlphaBitmap::composePicture(scaled, {}, keepsAlpha);
}

bool hasAlphaBetween(int lowest, int highest, const QImage& image)
{
    // Both bounds are inclusive. A null image has no rows and gives false.
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const int alpha = qAlpha(image.pixel(x, y)); alpha >= lowest && alpha <= highest) return true;
    return false;
}

// Qt takes the fourth bytes of the pixels for their alpha only if the header says so, which a short one can't.
QByteArray withAlphaMask(QByteArray bmp)
{
    constexpr int kPixelsOffset = 10;
    constexpr int kHeaderSizeOffset = 14;
    constexpr int kCompressionOffset = 30;
    constexpr int kMasksOffset = 54;
    constexpr char kShortHeader = 40;
    constexpr char kLongHeader = 108;
    constexpr char kUsesMasks = 3;
    constexpr char kMasks[kLongHeader - kShortHeader] =
        "\0\0\xFF\0\0\xFF\0\0\xFF\0\0\0\0\0\0\xFF"; // red, green, blue, alpha
    if (bmp.size() < kMasksOffset || bmp.at(kHeaderSizeOffset) < kShortHeader || bmp.at(kCompressionOffset) != 0)
        return bmp;
    // Whatever the old header holds beyond 40 bytes makes way for the 68 bytes of masks. With a
    // header of 40 nothing is replaced and the pixel offset grows from 54 to 122; with 124, 84
    // bytes go and 138 becomes 122.
    const int replaced = bmp.at(kHeaderSizeOffset) - kShortHeader;
    char* const pixels = bmp.data() + kPixelsOffset;
    // Must be done before replace(), which may move the buffer and leave this pointer dangling.
    qToLittleEndian(qFromLittleEndian<quint32>(pixels) + quint32(sizeof kMasks) - replaced, pixels);
    bmp[kHeaderSizeOffset] = kLongHeader;
    bmp[kCompressionOffset] = kUsesMasks;
    return bmp.replace(kMasksOffset, replaced, QByteArray(kMasks, sizeof kMasks));
}

} // namespace

QString goboPathFor(const QString& chosen)
{
    const QFileInfo file(chosen);
    // Case counts: Gstar.evg stays, star.evg becomes Gstar.evg, and gstar.evg becomes Ggstar.evg.
    return file.fileName().startsWith('G') ? chosen : file.dir().filePath('G' + file.fileName());
}

bool writeGoboFile(const CAlphaBitmap& picture, const QString& path)
{
    if (!picture.showsAnything()) return false;
    QByteArray bytes = encode(picture.image(), "png");
    scrambleResource(bytes);
    return write(path, bytes);
}

bool writeGoboIcon(const CAlphaBitmap& picture, const QString& goboPath)
{
    if (picture.isNull()) return false;
    const QString ending = QStringLiteral(".evg");
    // Gstar.evg and Gstar.EVG both give Gstar.ico. Any other ending stays in the name, and .ico
    // follows it.
    const QString stem = goboPath.endsWith(ending, Qt::CaseInsensitive) ? goboPath.chopped(ending.size()) : goboPath;
    return write(stem + ".ico", encode(picture.image().scaledToWidth(kIconSize, Qt::SmoothTransformation), "ico"));
}

bool namesPictureFormat(const QString& path)
{
    return pictureFormatFromExtension(QFileInfo(path).suffix());
}

bool exportPicture(const CAlphaBitmap& picture, const QString& path)
{
    const Format* format = pictureFormatFromExtension(QFileInfo(path).suffix());
    if (!format || picture.isNull()) return false;
    return write(path,
                 encode(format->keepsAlpha ? picture.image() : picture.flattened(kTransparentColor), format->name));
}

CAlphaBitmap readGoboFile(const QString& path)
{
    QByteArray bytes = readFileContent(path).value_or(QByteArray());
    unscrambleResource(bytes);
    const QImage image = readPicture(bytes, "png");
    // Only partly transparent pixels count as alpha here; a picture whose alpha is just 0 or 255
    // is composed as one without.
    return stretched(image, hasAlphaBetween(1, 254, image));
}

CAlphaBitmap importPicture(const QString& path)
{
    const QByteArray bytes = readFileContent(path).value_or(QByteArray());
    const QByteArray extension = QFileInfo(path).suffix().toLower().toLatin1();
    const bool isBmp = bytes.startsWith("BM");
    // Only at 32 bits does a pixel have a fourth byte that could hold alpha. The size is checked
    // first, since a damaged file may end before the depth.
    bool hasAlpha = isBmp && bytes.size() > kBmpDepthOffset && bytes.at(kBmpDepthOffset) == 32;
    QImage image = readBestPicture(hasAlpha ? withAlphaMask(bytes) : bytes, extension, kGoboSize);
    // Many programs know no alpha and leave its bytes at 0.
    if (hasAlpha && !hasAlphaBetween(1, 255, image)) {
        hasAlpha = false;
        // Drops the zero alpha, which would otherwise make the whole picture transparent.
        image = image.convertToFormat(QImage::Format_RGB32);
    }
    // Only bitmap data under the name .bmp goes on at its own size and with its alpha. The rest,
    // such as the same data named .dib, is stretched to the gobo size without alpha; a null image
    // comes back as a null bitmap.
    if (image.isNull() || !isBmp || extension != "bmp") return stretched(image, false);
    return CAlphaBitmap::composePicture(image, {}, hasAlpha);
}

} // namespace zephora
