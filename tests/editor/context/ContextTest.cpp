/*
 * Checks the data that the editor holds in its context: the catalogues of presets, icons and
 * colours, the lookups between channel types and list rows, the settings file, and the state of a
 * drag. The catalogue test on the shipped data uses the ready context of its fixture. The tests
 * that need files of their own create a PrivateHome first, write into it and only then load, so
 * the order of these steps matters. The drag test sets the shared drag state by hand and expects
 * one click to clear all of it.
 */
#include "editor/context/CatalogueLookups.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PrivateHome.h"

namespace zephora {
namespace {

TEST_F(ContextTest, EveryCatalogueEntryThatShipsHasItsIcon)
{
    const Catalogues& catalogues = context.catalogues;
    QVector<CPresetParam> entries = catalogues.rotationTypes();
    // Every family needs a badge, but those numbered before Dimmer have no presets, and their
    // catalogue must be empty.
    for (int number = 0; number < kPresetFamilyCount; ++number) {
        const auto family = PresetFamily(number);
        EXPECT_FALSE(Catalogues::familyBadge(family).isNull()) << number;
        EXPECT_EQ(catalogues.presets(family).isEmpty(), family < PresetFamily::Dimmer) << number;
        entries += catalogues.presets(family);
    }
    // The path is looked up in capitals to show that the letter case of an entry need not match
    // that of the file.
    for (const CPresetParam& entry : entries)
        EXPECT_EQ(catalogues.findIcon(entry.iconPath.toUpper()).size(), QSize(26, 26)) << qPrintable(entry.iconPath);
    EXPECT_GE(catalogues.presets(PresetFamily::Free).size(), 346);
    EXPECT_EQ(catalogues.colorManufacturers.size(), 3);
    EXPECT_TRUE(loadColorFilters(applicationFolder()).warnings.isEmpty());
}

// GLone has no .evg and gsmall no capital G, so both are left out. The position counts the pairs
// by name: Bars 0, Dots 1, Open 2. Open is then listed first but keeps its 2.
TEST(Catalogues, AGoboIsAPairOfFilesAndOpenComesFirst)
{
    const PrivateHome home;
    for (const char* name : {"GBars.ico", "GBars.evg", "GDots.ico", "GDots.evg", "GLone.ico", "GOpen.ico", "GOpen.evg",
                             "gsmall.ico", "gsmall.evg"})
        home.write(QString("Zephora/icon/") + name);
    Catalogues catalogues;
    catalogues.buildPresetCatalogues();

    QStringList found;
    for (const CPresetParam& gobo : catalogues.presets(PresetFamily::Gobo))
        found += gobo.name + QString::number(gobo.position);
    EXPECT_EQ(found.join(' '), "Open2 Bars0 Dots1");
    ASSERT_EQ(catalogues.presets(PresetFamily::Free).size(), 1);
    EXPECT_EQ(catalogues.presets(PresetFamily::Free).first().name, "Undef");
}

// Needs a file system that tells upper and lower case apart, as the second gobo would otherwise
// overwrite the first.
TEST(Catalogues, GobosThatDifferOnlyInLetterCaseKeepTheirOwnIcons)
{
    const PrivateHome home;
    const std::pair<QString, QColor> gobos[] = {{"GStar", Qt::red}, {"Gstar", Qt::blue}};
    for (const auto& [name, color] : gobos) {
        home.write("Zephora/icon/" + name + ".evg");
        QPixmap icon(16, 16);
        icon.fill(color);
        ASSERT_TRUE(icon.save(home.path("Zephora/icon/" + name + ".ico")));
    }
    Catalogues catalogues;
    catalogues.loadGoboCatalogue();

    for (const auto& [name, color] : gobos)
        EXPECT_EQ(catalogues.findIcon(R"(Zephora\icon\)" + name).toImage().pixelColor(5, 5), color);
    // No file is spelled like this, so the lookup falls back to one that differs in case only.
    // Which of the two it finds is left open.
    EXPECT_FALSE(catalogues.findIcon(R"(ZEPHORA\icon\GSTAR)").isNull());
}

TEST(CatalogueLookups, RowsAndTypesLeadToEachOther)
{
    for (int number = 0; number < kChannelTypeCount; ++number) {
        const auto type = ChannelType(number);
        // The types 3 to 24 and 31 have a row. For them the way to the list and back must end at
        // the same type, for the others at Undef.
        const bool hasRow = (number >= 3 && number <= 24) || number == 31;
        EXPECT_EQ(channelTypeFromListPos(channelStyleIndex(type) + 8), hasRow ? type : ChannelType::Undef) << number;
    }
    EXPECT_EQ(channelTypeFromListPos(0), ChannelType::Yellow);
    EXPECT_EQ(channelTypeFromListPos(7), ChannelType::Pan);
    for (const int position : {-1, 9, 32, 33, 35})
        EXPECT_EQ(channelTypeFromListPos(position), ChannelType::Undef) << position;
    EXPECT_EQ(effectHelpText(PresetFunction::SpeedTracking), "Specify the speed effect min/max values");
    EXPECT_EQ(effectHelpText(PresetFunction::Gobo), "");
}

TEST(Settings, ReadsBothLineEndsAndWritesTwoLines)
{
    // The rows cover plain line feeds, a line without a key, a last line without an end, and
    // unknown values. A language is accepted in any case and written in capitals, but "zfl" in
    // small letters is no known format and becomes ALL, as LATIN becomes ENGLISH.
    const struct
    {
        const char* file;
        const char* written;
    } cases[] = {
        {"ZFLFORMAT=ZFL2\nLANGUAGE=german\n", "LANGUAGE=GERMAN\r\nZFLFORMAT=ZFL2\r\n"},
        {"=x\r\nLANGUAGE=Traditional Chinese\r\nZFLFORMAT=ZFL", "LANGUAGE=TRADITIONAL CHINESE\r\nZFLFORMAT=ZFL\r\n"},
        {"ZFLFORMAT=zfl\r\nLANGUAGE=LATIN\r\n", "LANGUAGE=ENGLISH\r\nZFLFORMAT=ALL\r\n"},
    };
    const PrivateHome home;
    for (const auto& row : cases) {
        home.write("_Zephor.ini", row.file);
        Settings settings;
        EXPECT_TRUE(settings.readSettings());
        settings.writeSettings();
        EXPECT_EQ(home.read("_Zephor.ini").toStdString(), row.written);
    }
}

TEST_F(EditorTest, ADragThatEndsOnTheGroundLeavesNothingBehind)
{
    // Puts the drag into the state it has while presets are carried, without the gesture that
    // leads there.
    context.drag.dragPendingPresets = true;
    context.drag.cursors.setDragTwoColorCursor(Qt::red, Qt::blue, {25, 25});
    const QImage cursor = QGuiApplication::overrideCursor()->pixmap().toImage();
    EXPECT_EQ(cursor.pixelColor(23, 14), Qt::blue);
    EXPECT_EQ(cursor.pixelColor(24, 14), Qt::red) << "the odd column is the right half's";

    mouse.click(view, {5, 5});
    EXPECT_FALSE(context.drag.dragPendingPresets);
    EXPECT_EQ(QGuiApplication::overrideCursor(), nullptr);
    // The click has ended the drag already, so a second end finds nothing to do and says so.
    EXPECT_FALSE(context.endDrag(DragSource::View, {}));
}

} // namespace
} // namespace zephora
