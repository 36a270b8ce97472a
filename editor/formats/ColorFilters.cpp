/*
 * Turns the parsed catalogue file into manufacturers with their filters. Elements of other names
 * are skipped, and so are manufacturers left without a filter, which keeps the promise that colors
 * is never empty. Doubts about the file are returned as warnings.
 */
#include "editor/formats/ColorFilters.h"

#include "editor/formats/MiniXml.h"
#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"

namespace zephora {
namespace {

CColorMan readColorManufacturer(const MiniXmlNode& node)
{
    // Without a name the result has no colours either, and loadColorFilters() drops it.
    const std::optional<QString> name = node.attribute("Name");
    if (!name) return {};
    CColorMan manufacturer{*name, {}};
    for (const MiniXmlNode& child : node.children) {
        if (child.name != "Color") continue;
        CColorParam filter;
        // An unreadable colour leaves the filter white, its first value.
        miniXmlGetRgb(child, filter.color);
        filter.name = child.attribute("Name").value_or(QString());
        // Taken before the filter is appended, so the first one gets 0.
        filter.number = manufacturer.colors.size();
        filter.index = miniXmlGetIndex(child);
        manufacturer.colors += filter;
    }
    return manufacturer;
}

} // namespace

ColorFilterCatalogue loadColorFilters(const QString& appFolder)
{
    const auto root = miniXmlLoadFile(findInstalled(appFolder, QString(kPresetIconFolder) + "ColorFilter.xml"));
    if (!root) return {};

    ColorFilterCatalogue catalogue;
    if (root->attribute("Author") != kColorFilterAuthor)
        catalogue.warnings.push_back({"Author error", QString("The author is not %1!").arg(kColorFilterAuthor)});
    // A missing attribute also differs. Another author only warns, but another version ends the
    // reading with no manufacturers.
    if (root->attribute("Version") != "1.0") {
        catalogue.warnings.push_back({"Version error", "Wrong version!"});
        return catalogue;
    }
    for (const MiniXmlNode& child : root->children) {
        if (child.name != "Manufacturer") continue;
        const CColorMan manufacturer = readColorManufacturer(child);
        if (!manufacturer.colors.isEmpty()) catalogue.colorManufacturers += manufacturer;
    }
    return catalogue;
}

} // namespace zephora
