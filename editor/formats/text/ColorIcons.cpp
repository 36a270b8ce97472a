/*
 * Finds the plain colour icon that comes nearest to a colour. The icons with "cs_" in their names
 * are read into a list, each with the colour of its corner pixel, and nearestColorIcon compares
 * against that list alone. The list is kept until the application folder changes.
 */
#include "editor/formats/text/ColorIcons.h"

#include "editor/support/ApplicationFolder.h"
#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/PictureReader.h"

#include <QDir>

#include <algorithm>

namespace zephora {
namespace {

struct ColorIcon
{
    QString name;
    ColorRef color;
};

QVector<ColorIcon> scanColorIcons()
{
    const QString folder = findInstalled(applicationFolder(), kIconFolder);
    if (folder.isEmpty()) return {};
    QVector<ColorIcon> icons;
    for (const QFileInfo& file : QDir(folder).entryInfoList({"*.ico"}, QDir::Files, QDir::Name | QDir::IgnoreCase)) {
        const QString name = file.completeBaseName();
        if (name.contains("cs_")) icons.append({name, iconCornerColor(name)});
    }
    return icons;
}

const QVector<ColorIcon>& colorIcons()
{
    static QString scannedFolder;
    static QVector<ColorIcon> icons;
    // Icons added to the same folder later aren't seen. A change of folder replaces the list
    // behind the returned reference.
    if (scannedFolder != applicationFolder()) {
        scannedFolder = applicationFolder();
        icons = scanColorIcons();
    }
    return icons;
}

} // namespace

ColorRef iconCornerColor(const QString& icon)
{
    const QString file = findIconFile(applicationFolder(), icon);
    const QImage picture = readPictureFile(file);
    return picture.isNull() ? kWhite : colorRefFromRgb(picture.pixel(0, 0));
}

QString nearestColorIcon(ColorRef color)
{
    const QVector<ColorIcon>& icons = colorIcons();
    // Of icons that are equally near the first one wins, which is the first by name, as the folder
    // is listed in that order.
    const auto nearest = std::min_element(icons.begin(), icons.end(), [color](const ColorIcon& a, const ColorIcon& b) {
        return colorDistance(a.color, color) < colorDistance(b.color, color);
    });
    return nearest == icons.end() ? QString() : nearest->name;
}

} // namespace zephora
