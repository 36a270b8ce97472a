// What the palettes offer: the default presets of each family, the gobos and preset icons found below "Zephora/icon",
// the rotation types and the colour filters. Loaded at start-up; only the gobos change afterwards.
#pragma once

#include "editor/context/CPresetParam.h"
#include "editor/formats/ColorFilters.h"

#include <QHash>
#include <QVector>

#include <array>

namespace zephora {

class Catalogues
{
public:
    static constexpr int kIconSize = 26;

    // Reads the icons below the application folder.
    void buildPresetCatalogues();
    // Replaces the gobos. "Open" comes first.
    void loadGoboCatalogue();

    const QVector<CPresetParam>& presets(PresetFamily family) const { return presetCatalogues_.at(size_t(family)); }
    const QVector<CPresetParam>& rotationTypes() const { return rotationTypes_; }

    // The icon of the entry with that path, or else of the first one that has it in another letter case ("Gstar" and
    // "GStar" can both exist). Null if there is none.
    QPixmap findIcon(const QString& iconPath) const;
    // Reads an icon from its file; null if the file is missing.
    static QPixmap loadCatalogueIcon(const QString& iconPath);

    // Built-in pictures: 20 x 20 for a family, 26 x 26 for a preset without icon and for one whose icon is missing.
    static QPixmap familyBadge(PresetFamily family);
    static QPixmap defaultPresetIcon();
    static QPixmap iconNotFound();

    QVector<CColorMan> colorManufacturers; // as loadColorFilters gives them

private:
    void loadPresetIconCatalogue();
    void indexIcons();

    std::array<QVector<CPresetParam>, kPresetFamilyCount> presetCatalogues_;
    QVector<CPresetParam> rotationTypes_;
    QHash<QString, QPixmap> iconsByPath_; // each under its own spelling and in lower case
};

} // namespace zephora
