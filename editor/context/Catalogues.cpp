/*
 * Builds the lists of presets that the palettes offer, from two built-in tables and from the icon
 * files on disk. buildPresetCatalogues fills the pages from the tables, then the Free page from
 * the icon folders, and the gobos last. The gobo step ends by indexing the icons of all pages,
 * which findIcon then searches by path. loadGoboCatalogue can also be called alone later; it
 * replaces one page and rebuilds the index.
 */
#include "editor/context/Catalogues.h"

#include "editor/controls/basic/Pictures.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"

#include <QDir>

namespace zephora {
namespace {

using Family = PresetFamily;
using Function = PresetFunction;

// A row becomes a CPresetParam in append. The icon is a bare file name whose folder follows from
// the family, so the picture must lie in that family's folder.
struct DefaultPreset
{
    Family family;
    const char* name;
    Function function;
    int parameter;
    const char* icon;
};

// The order of the rows within a family is the order of its page and sets each entry's position.
// Function and parameter don't identify a row: "Dimmer pulse close" and "Dimmer Random" share both
// and differ in name and icon.
constexpr DefaultPreset kDefaultPresets[] = {
    {Family::Dimmer, "Dimmer linear", Function::Dimmer, 0, "Dimmer"},
    {Family::Dimmer, "Dimmer simple", Function::DimmerFix, 0, "DimmerFix"},
    {Family::Dimmer, "Dimmer pulse open", Function::DimmerPulse, 0, "DimOpen"},
    {Family::Dimmer, "Dimmer pulse close", Function::DimmerPulse, 1, "DimClose"},
    {Family::Dimmer, "Dimmer Random", Function::DimmerPulse, 1, "DimRandom"},
    {Family::Iris, "Iris linear", Function::Iris, 0, "Iris"},
    {Family::Iris, "Iris simple", Function::IrisFix, 0, "IrisFix"},
    {Family::Iris, "Iris pulse open", Function::IrisPulse, 0, "IrisPulsOp"},
    {Family::Iris, "Iris pulse close", Function::IrisPulse, 1, "IrisPulsCl"},
    {Family::Zoom, "Zoom linear", Function::Zoom, 0, "Zoom"},
    {Family::Zoom, "Zoom simple", Function::ZoomFix, 0, "ZoomFix"},
    {Family::Shutter, "Shutter open", Function::ShutterOpen, 0, "ShutterOpen"},
    {Family::Shutter, "Shutter closed", Function::ShutterClosed, 0, "ShutterClose"},
    {Family::Shutter, "Blackout while moving", Function::BlackoutMoving, 0, "BlackOutMoving"},
    {Family::Shutter, "Strobe", Function::Strobe, 0, "ShutterStrob"},
    {Family::Shutter, "Strobe Off", Function::StrobeOff, 0, "ShutterStrobOff"},
    {Family::Shutter, "Flash", Function::Flash, 0, "ShutterStrobFlash"},
    {Family::Focus, "Focus linear", Function::Focus, 0, "Focus"},
    {Family::Focus, "Focus simple", Function::FocusFix, 0, "FocusFix"},
    {Family::Frost, "Frost linear", Function::Frost, 0, "Frost"},
    {Family::Frost, "Frost simple", Function::FrostFix, 0, "FrostFix"},
    {Family::Frost, "Frost pulse open", Function::FrostPulse, 0, "FrostPulsOp"},
    {Family::Frost, "Frost pulse close", Function::FrostPulse, 1, "FrostPulsCl"},
    {Family::Prism, "No Prism", Function::Prism, 0, "POpen"},
    {Family::Prism, "Prism 2F", Function::Prism, 1, "Prism2F"},
    {Family::Prism, "Prism 3F", Function::Prism, 2, "Prism3F"},
    {Family::Prism, "Prism 4F", Function::Prism, 3, "Prism4F"},
    {Family::Prism, "Prism 5F", Function::Prism, 4, "Prism5F"},
    {Family::Prism, "Prism 5FC", Function::Prism, 5, "Prism5FC"},
    {Family::Prism, "Prism 3FC", Function::Prism, 6, "Prism3FC"},
    {Family::Prism, "Prism 3FL", Function::Prism, 7, "Prism3FL"},
    {Family::Prism, "Prism 4FC", Function::Prism, 8, "Prism4FC"},
    {Family::Prism, "Prism 4FL", Function::Prism, 9, "Prism4FL"},
    {Family::Prism, "Prism 5FCL", Function::Prism, 10, "Prism5FCL"},
    {Family::Prism, "Prism 5FL", Function::Prism, 11, "Prism5FL"},
    {Family::Rotation, "Clockwise Rotation", Function::ColorRotation, 0, "RotRight"},
    {Family::Rotation, "Anti clockwise Rotation", Function::ColorRotation, 1, "RotLeft"},
    {Family::Rotation, "Rotation Index", Function::GoboIndex, 0, "RotIndex"},
    {Family::Rotation, "Rotation Off", Function::RotationOff, 0, "RotOff"},
    {Family::Rotation, "Gobo Shake", Function::GoboShake, 0, "GoboShake"},
    {Family::Speed, "Speed", Function::Speed, 0, "Speed"},
    {Family::Speed, "Speed tracking", Function::SpeedTracking, 0, "SpeedTracking"},
    {Family::Speed, "Speed simple", Function::SpeedFix, 0, "SpeedFix"},
    {Family::Lamp, "Lamp Off", Function::LampOff, 0, "LampOff"},
    {Family::Lamp, "Lamp On", Function::LampOn, 0, "LampOn"},
    {Family::Lamp, "Reset", Function::LampReset, 0, "Reset"},
    {Family::Filter, "Filter linear", Function::Filter, 0, "Filter"},
    {Family::Filter, "Filter simple", Function::FilterFix, 0, "FilterFix"},
    {Family::Roller, "Clockwise Roller", Function::RollerRotation, 0, "RollerRight"},
    {Family::Roller, "Anti clockwise Roller", Function::RollerRotation, 1, "RollerLeft"},
    {Family::Smoke, "Smoke off", Function::Smoke, 0, "SmokeOff"},
    {Family::Smoke, "Smoke linear", Function::Smoke, 0, "Smoke"},
    {Family::Smoke, "Smoke simple", Function::SmokeFix, 0, "SmokeFix"},
};

// These go to rotationTypes_ and not to the Rotation page, though their icons come from the same
// folder. In each left and right pair, parameter 0 is left and 1 is right.
constexpr DefaultPreset kRotationTypes[] = {
    {Family::Rotation, "Gobo Index", Function::GoboIndex, 0, "GoboIndex"},
    {Family::Rotation, "Prism Index", Function::PrismIndex, 0, "PrismIndex"},
    {Family::Rotation, "Color Rot Left", Function::ColorRotation, 0, "ColorRotLeft"},
    {Family::Rotation, "Color Rot Right", Function::ColorRotation, 1, "ColorRotRight"},
    {Family::Rotation, "Gobo Rot Left", Function::GoboRotation, 0, "GoboRotLeft"},
    {Family::Rotation, "Gobo Rot Right", Function::GoboRotation, 1, "GoboRotRight"},
    {Family::Rotation, "Prism Rot Left", Function::PrismRotation, 0, "PrismRotLeft"},
    {Family::Rotation, "Prism Rot Right", Function::PrismRotation, 1, "PrismRotRight"},
    {Family::Rotation, "GoboWheel Rot Left", Function::GoboWheelRotation, 0, "GoboWheelRotLeft"},
    {Family::Rotation, "GoboWheel Rot Right", Function::GoboWheelRotation, 1, "GoboWheelRotRight"},
};

// Each names the family's badge and, where it has one, its folder of icons.
constexpr std::array<const char*, kPresetFamilyCount> kFamilyNames = {
    "Color", "ColorFilters", "Dimmer", "Gobo", "Iris",   "Zoom",   "Shutter", "Focus", "Frost",
    "Prism", "Rotation",     "Speed",  "Lamp", "Filter", "Roller", "Smoke",   "Undef"};

// The order in which the folders are listed in the family "Free".
constexpr Family kIconFolders[] = {Family::Free,  Family::Shutter, Family::Iris,   Family::Rotation, Family::Frost,
                                   Family::Prism, Family::Smoke,   Family::Roller, Family::Speed,    Family::Dimmer,
                                   Family::Focus, Family::Zoom,    Family::Lamp,   Family::Filter};

// kPresetIconFolder is joined without a separator and so has to end in one, unlike kIconFolder.
// The family's number is the index into kFamilyNames, so that array must keep the order of
// PresetFamily; Free gives the folder "Undef".
QString folderOf(Family family)
{
    return QString(kPresetIconFolder) + kFamilyNames.at(size_t(family)) + '\\';
}

// A folder that isn't found gives an empty list, so its entries are simply absent. Sorting by name
// without regard to case fixes the order in which entries get their positions.
QFileInfoList listFiles(const QString& storedFolder, const QString& pattern)
{
    const QString folder = findInstalled(applicationFolder(), storedFolder);
    if (folder.isEmpty()) return {};
    return QDir(folder).entryInfoList({pattern}, QDir::Files, QDir::Name | QDir::IgnoreCase);
}

void append(QVector<CPresetParam>& catalogue, const DefaultPreset& row)
{
    const QString path = folderOf(row.family) + row.icon;
    // The size is read before the entry is added, so position equals the index: the third row gets
    // 2. A missing icon file gives a null pixmap, but the entry is still added.
    catalogue.append(
        {row.function, row.name, path, Catalogues::loadCatalogueIcon(path), catalogue.size(), row.parameter});
}

} // namespace

void Catalogues::buildPresetCatalogues()
{
    // Clearing first keeps a second call from doubling the entries.
    presetCatalogues_ = {};
    rotationTypes_.clear();
    for (const DefaultPreset& row : kRotationTypes)
        append(rotationTypes_, row);
    for (const DefaultPreset& row : kDefaultPresets)
        append(presetCatalogues_[size_t(row.family)], row);
    // The Free page must be filled before the gobos are loaded, since loadGoboCatalogue indexes
    // the icons of all pages at its end.
    loadPresetIconCatalogue();
    loadGoboCatalogue();
}

void Catalogues::loadGoboCatalogue()
{
    QStringList pictures;
    for (const QFileInfo& file : listFiles(kIconFolder, "*.evg"))
        pictures += file.completeBaseName();

    QVector<CPresetParam> gobos;
    for (const QFileInfo& file : listFiles(kIconFolder, "*.ico")) {
        const QString title = file.completeBaseName();
        // The title must start with a capital G and have a picture, whose letter case may differ:
        // GStar.ico with gstar.evg gives the gobo "Star". Other icons in the folder are passed
        // over.
        if (!title.startsWith('G') || !pictures.contains(title, Qt::CaseInsensitive)) continue;
        const CPresetParam gobo{Function::Gobo, title.mid(1), QString(kIconFolder) + '\\' + title,
                                loadIcon(file.filePath(), kIconSize), gobos.size()};
        // "Open" moves to the front but keeps its loading position. Dots, Open and Star, loaded in
        // that order, get positions 0, 1 and 2 and are listed as Open, Dots, Star.
        gobos.insert(gobo.name == "Open" ? 0 : gobos.size(), gobo);
    }
    presetCatalogues_[size_t(Family::Gobo)] = gobos;
    // The index holds its own pixmaps, so without a rebuild findIcon would miss new gobos and
    // still return removed ones.
    indexIcons();
    forgetIconProbes();
}

// Entries here have the function Undefined, even where kDefaultPresets links the same icon to a
// function. "Undef" heads the page, and the numbering runs on from folder to folder.
void Catalogues::loadPresetIconCatalogue()
{
    QVector<CPresetParam>& icons = presetCatalogues_[size_t(Family::Free)];
    append(icons, {Family::Free, "Undef", Function::Undefined, 0, "Undef"});
    for (const Family family : kIconFolders) {
        const QString folder = folderOf(family);
        for (const QFileInfo& file : listFiles(folder, "*.ico")) {
            const QString name = file.completeBaseName();
            icons.append(
                {Function::Undefined, name, folder + name, loadIcon(file.filePath(), kIconSize), icons.size()});
        }
    }
}

void Catalogues::indexIcons()
{
    iconsByPath_.clear();
    // Pages are read in the order of PresetFamily, and the first entry to claim a key keeps it.
    // GDots and Gdots each get their own spelling, while the lower-case key goes to the one listed
    // first. rotationTypes_ isn't indexed.
    for (const QVector<CPresetParam>& catalogue : presetCatalogues_)
        for (const CPresetParam& entry : catalogue)
            for (const QString& key : {entry.iconPath, entry.iconPath.toLower()})
                if (!iconsByPath_.contains(key)) iconsByPath_.insert(key, entry.icon);
}

QPixmap Catalogues::findIcon(const QString& iconPath) const
{
    return iconsByPath_.value(iconsByPath_.contains(iconPath) ? iconPath : iconPath.toLower());
}

QPixmap Catalogues::loadCatalogueIcon(const QString& iconPath)
{
    return loadIcon(findIconFile(applicationFolder(), iconPath), kIconSize);
}

QPixmap Catalogues::familyBadge(PresetFamily family)
{
    return editorPicture(QStringLiteral("families/") + kFamilyNames.at(size_t(family)));
}

QPixmap Catalogues::defaultPresetIcon()
{
    return editorPicture("presets/default");
}

QPixmap Catalogues::iconNotFound()
{
    return editorPicture("presets/notFound");
}

} // namespace zephora
