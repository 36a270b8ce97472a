/*
 * Turns short names into resource paths for pixmaps, icons and the pipette cursor, and prepares
 * icons read from disk or tinted at run time. Sizes passed in are logical; the screen's density is
 * applied here.
 */
#include "editor/controls/basic/Pictures.h"

#include "editor/support/PictureReader.h"
#include "support/style/QORVStyle.h"

#include <QGuiApplication>

namespace zephora {
namespace {

constexpr QPoint kPipetteTip(2, 21);

QString resourceName(const QString& name)
{
    return QLatin1String(":/editor/") + name + QLatin1String(".png");
}

QRgb blendPixelBurn(QRgb pixel, QRgb color)
{
    // With a colour channel of 100, a pixel at 200 becomes 45 and one at 100 becomes 0; a white
    // pixel takes the colour itself.
    const auto burn = [&](int (*channel)(QRgb)) { return qMax(0, channel(pixel) + channel(color) - 255); };
    return qRgb(burn(qRed), burn(qGreen), burn(qBlue));
}

} // namespace

QPixmap editorPicture(const QString& name)
{
    // QPixmap keeps what it has read in the pixmap cache.
    return QORVStyle::picture(resourceName(name), qGuiApp->devicePixelRatio());
}

QIcon editorIcon(const QString& name)
{
    return QIcon(resourceName(name));
}

QPixmap loadIcon(const QString& path, int size)
{
    const QImage picture = readIconFile(path);
    if (picture.isNull()) return {};
    const qreal density = qGuiApp->devicePixelRatio();
    // At density 2, a size of 32 gives 64 by 64 pixels, which the next call makes count as 32
    // again. A picture that isn't square is stretched.
    QPixmap icon = QPixmap::fromImage(
        picture.scaled(QSize(size, size) * density, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    icon.setDevicePixelRatio(density);
    return icon;
}

QSize logicalSize(const QPixmap& picture)
{
    return picture.size() / picture.devicePixelRatio();
}

QCursor pipetteCursor()
{
    return QORVStyle::cursor({editorPicture("cursors/pipette"), kPipetteTip.x(), kPipetteTip.y()});
}

QPixmap colorizeIcon(const QPixmap& icon, const QColor& color)
{
    // Premultiplied, so that transparent pixels count as black.
    QImage image = icon.toImage().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y) {
        auto* row = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x)
            row[x] = blendPixelBurn(row[x], color.rgb());
    }
    return QPixmap::fromImage(image);
}

} // namespace zephora
