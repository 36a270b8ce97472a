#include "KorDevices/models/bront3/DisplayPictures.h"

#include "StandAlone/sampled/VAK_SsaShow.h"
#include "StandAlone/sampled/VAK_Writer.h"
#include "devices/display/VAK_Bitmap.h"
#include "devices/display/VAK_Font.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <sstream>

namespace {

using Names = std::vector<VAK_WString>;

constexpr int kWidth = 106; // although the file names say 105
constexpr int kRowHeight = 20;
constexpr int kBitsPerPixel = 16;
constexpr std::uint32_t kWhite = 0xFFFFFF;
constexpr std::uint32_t kBlack = 0;

Names sceneNames(const VAK_SsaShow& show)
{
    Names names;
    for (const auto& [number, scene] : show.scenes())
        if (scene) names.push_back(scene->name());
    return names;
}

Names zoneNames(const VAK_SsaShow& show)
{
    Names names;
    for (unsigned slot = 0; slot < show.zoneCount(); ++slot)
        if (const VAK_SsaZone* zone = show.zone(slot)) names.push_back(zone->name());
    return names;
}

bool drawNames(const Names& names, VAK_Font& font, std::ostream& file)
{
    VAK_Bitmap picture;
    if (!picture.create(kWidth, kRowHeight * static_cast<int>(names.size()))) return false;
    picture.fill(kWhite);
    return picture.drawTextLines(names, kBlack, kWhite, font) && picture.writeToStream(file, kBitsPerPixel);
}

} // namespace

bool DisplayPictures::writeNames(const VAK_SsaShow& show, VAK_Writer& writer, std::uint32_t& step, std::uint32_t total)
{
    VAK_Font font;
    if (!font.loadFontFile(VAK_Tables::fontPath())) {
        createError(VAK_MissingFont);
        return false;
    }
    const auto write = [&](const char* fileName, const Names& names) {
        std::stringstream file;
        if (!drawNames(names, font, file)) return false;
        writer.beginStep(step, total, "Writing Scene Name");
        return writer.writeFile(fileName, file, 0);
    };
    return write("SceneName_105x20.bmp", sceneNames(show)) && write("ZoneName_105x20.bmp", zoneNames(show));
}

bool DisplayPictures::writeLabels(VAK_Writer& writer, std::uint32_t& step, std::uint32_t total)
{
    for (const VAK_Tables::KeypadPicture& picture : VAK_Tables::keypadPictures()) {
        const std::string name = picture.fileName;
        writer.beginStep(step, total, "Writing International File: " + name);
        if (!writer.writeFile("Language\\" + name, VAK_ByteArray(picture.data, picture.data + picture.size)))
            return false;
    }
    return true;
}
