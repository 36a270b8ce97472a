/*
 * Checks the export of fixtures to the scrambled text library and the import back. A mode becomes
 * a record of channel and preset slots, then lines of text, then scrambled bytes or a file, and
 * the tests enter and leave this chain at different stages. The format holds less than the model,
 * so several tests expect another type, icon or colour to come back than the one that went in.
 */
#include "editor/formats/LibraryFile.h"
#include "editor/formats/text/CLibZFL2002Fast.h"
#include "editor/formats/text/Conversion2002.h"
#include "editor/formats/text/IconNames2002.h"
#include "editor/formats/text/Lines2002.h"
#include "editor/formats/text/PresetConversion2002.h"
#include "editor/model/ColorTemperature.h"
#include "editor/support/IconFiles.h"
#include "editor/support/ScrambledLines.h"
#include "tests/editor/model/SampleFixtures.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;
constexpr ColorExport kRgb = ColorExport::RgbValues;

// Takes plain lines and scrambles them first, so its callers also pass the decoding. The lines
// must have letters that the format knows, as the result of scrambling is used unchecked. A failed
// load fails the test, but the fixture is returned all the same.
CLibZFL imported(const QStringList& lines)
{
    CLibZFL fixture;
    EXPECT_TRUE(loadZfl2002(fixture, *scrambleLines2002(lines)));
    return fixture;
}

// "name start-end" for each preset of a channel with this line.
std::string importedRanges(const QString& line)
{
    const CLibZFL fixture = imported({"ZFLNBCHANNEL=1", "ZFLCH001=" + line});
    QStringList ranges;
    for (const auto& preset : fixture.modes.at(0)->channels.at(0)->presets)
        ranges += QString("%1 %2-%3").arg(preset->name).arg(preset->dmxStart).arg(preset->dmxEnd);
    return ranges.join(", ").toStdString();
}

TEST(TextLibrary, ExportsAHead)
{
    const TemporaryInstallation here;
    const QString path = here.path("Head.zfl");
    ASSERT_TRUE(exportZfl2002(sampleHead(), 0, kRgb, path));
    // The 37 lines before ZFLAMPPAN and the 9 from there on make 46, and the last one ends with a
    // line break too.
    EXPECT_EQ(here.read("Head.zfl").count("\r\n"), 46);
    EXPECT_EQ(countFileLines(path), 46);
    EXPECT_EQ(here.read("Head.zfl").replace("\r\n", "\n"), writeZfl2002(sampleHead(), 0, kRgb));

    const QStringList lines = unscrambleLines2002(here.read("Head.zfl"));
    // Channel numbers count from 1 and 0 means none; dimmer and colour are lists between bars.
    EXPECT_EQ(lines.mid(0, 17).join(' ').toStdString(),
              "ZFLVERSION=5 ZFLTYPE=LYRE ZFL3DOBJECT=Heads\\Head.x1 ZFLTYPEDRAW=202 ZFLTYPESIZEDRAW=X=-1|Y=-1|Z=-1 "
              "ZFLMOVING=16 ZFLNBCHANNEL=6 ZFLX=1 ZFLMX=2 ZFLY=3 ZFLMY=4 ZFLCYAN=0 ZFLMAGENTA=0 ZFLYELLOW=0 "
              "ZFLTYPEDIMMER=|6| ZFLTYPESHUTTER= ZFLTYPECOLOR=|5|");
    // Angles are in hundredths: 36000 is 360 degrees and 1600 is 16.
    EXPECT_EQ(lines.mid(37).join(' ').toStdString(),
              "ZFLAMPPAN=36000 ZFLAMPTILT=22000 ZFLOUVBEAM=1600 ZFLCH001=Pan ZFLCH002=Pan ZFLCH003=Tilt ZFLCH004=Tilt "
              "ZFLCH005=Color[White,0,0,9,A,,2|16777215][Red,15,10,19,,,2|255] "
              "ZFLCH006=Dimmer[Dimmer,0,0,255,A,JIntensity,12|0|100]");

    CLibZFL2002Fast summary;
    EXPECT_TRUE(readZflSummary(path, summary));
    EXPECT_EQ(summary.kind, "LYRE");
    EXPECT_EQ(summary.channelCount, 6);

    CLibZFL read;
    bool converted = false;
    ASSERT_TRUE(loadZfl2File(read, path, &converted));
    EXPECT_TRUE(converted);
    // Pan and Tilt have two lines each; the import makes the first Tilt the coarse half and ties
    // the fine one to it by a pointer into the same mode.
    EXPECT_TRUE(read.modes[0]->channels[2]->msb);
    EXPECT_EQ(read.modes[0]->channels[3]->partner16, read.modes[0]->channelAt(2));
}

TEST(TextLibrary, KeepsEveryChannelTypeButNoIncompleteMix)
{
    for (int type = 0; type < kChannelTypeCount; ++type) {
        // Relies on the three types of a mix standing side by side in the enum, from Red or from
        // Cyan.
        const int firstOfMix = type >= int(T::Cyan) ? int(T::Cyan) : int(T::Red);
        // A colour of a mix comes back as Undef while its two partners are missing. WhiteAmber
        // needs none.
        const bool isMix = isColorMixType(T(type)) && T(type) != T::WhiteAmber;
        CLibZFL fixture;
        CZFLMode& mode = addMode(fixture);
        addChannel(mode, T(type));
        const auto importedType = [&] {
            return imported(toZfl2002(fixture, 0, kRgb)->lines()).modes.at(0)->channels[0]->type;
        };
        EXPECT_EQ(importedType(), isMix ? T::Undef : T(type));
        for (int other = firstOfMix; other < firstOfMix + 3; ++other)
            if (other != type) addChannel(mode, T(other));
        EXPECT_EQ(importedType(), T(type));
    }
}

TEST(TextLibrary, RefusesTooManyChannelsWithoutTouchingTheFile)
{
    const TemporaryInstallation here;
    const QString path = here.write("Wall.zfl", "old");
    CLibZFL fixture;
    CZFLMode& mode = addMode(fixture);
    while (mode.channelCount() < 299)
        addChannel(mode, T::Dimmer);
    // 299 channels still fit; one more is refused before the old file is touched.
    EXPECT_TRUE(writeZfl2002(fixture, 0, kRgb));
    addChannel(mode, T::Dimmer);
    EXPECT_FALSE(exportZfl2002(fixture, 0, kRgb, path));
    EXPECT_EQ(here.read("Wall.zfl"), "old");
}

TEST(TextLibrary, RefusesLettersThatItLacks)
{
    const TemporaryInstallation here;
    CLibZFL fixture;
    CZFLChannel& channel = addChannel(addMode(fixture), T::Color);
    channel.name = "Цвет";
    addPreset(channel, F::Color, "Żółty");
    addPreset(channel, F::Color, "Größe €");
    // Channel and preset names are reported in order. The third name is not among them, as the
    // format has its letters.
    EXPECT_EQ(unfitNames2002(fixture, 0), QStringList({"Цвет", "Żółty"}));
    EXPECT_FALSE(writeZfl2002(fixture, 0, kRgb));
    EXPECT_FALSE(exportZfl2002(fixture, 0, kRgb, here.write("Wheel.zfl", "old")));
    EXPECT_EQ(here.read("Wheel.zfl"), "old");
}

TEST(TextLibrary, APanelIsAsWideAsItsZoom)
{
    // The zoom's maximum replaces the 60 of the panel: 40 stays 40, while 5 rises to 16.
    for (const int angle : {5, 40}) {
        CLibZFL panel;
        panel.fixtureType = FixtureType::Panel;
        panel.beamOpening = 60;
        addPreset(addChannel(addMode(panel), T::Zoom), F::Zoom).paramMax = angle;
        EXPECT_EQ(imported(toZfl2002(panel, 0, kRgb)->lines()).beamOpening, qMax(angle, 16));
    }
}

TEST(TextLibrary, SeparatorsInNamesShiftNothing)
{
    CLibZFL fixture;
    CZFLChannel& channel = addChannel(addMode(fixture), T::Color);
    channel.name = "Wheel [1]\n";
    addPreset(channel, F::Color, "Red,[dark]\r\né€").color = 128;
    // Brackets enclose a preset and commas part its fields, so in names they become round brackets
    // and spaces. A line break also becomes one space, which is the one after Wheel (1).
    EXPECT_EQ(unscrambleLines2002(*writeZfl2002(fixture, 0, kRgb)).last(),
              "ZFLCH001=Wheel (1) [Red (dark) é€,0,0,255,A,,2|128]");
}

TEST(TextLibrary, ImportFillsGapsAndRemovesOverlaps)
{
    // Presets are sorted by their start, and each gap gets a preset of its own, such as 0-9 before
    // a.
    EXPECT_EQ(importedRanges("c[b,0,30,40,,,0][a,0,10,20,,,0]"),
              "Undef range 1 0-9, a 10-20, Undef range 2 21-29, b 30-40, Undef range 3 41-255");
    // b would lie inside a, so it shrinks to the first free value, 101, and c starts after it at
    // 102.
    EXPECT_EQ(importedRanges("c[a,0,0,100,][b,0,50,60,][c,0,50,255,]"), "a 0-100, b 101-101, c 102-255");
    // With no value left after a, b is squeezed to 255.
    EXPECT_EQ(importedRanges("c[a,0,0,255,][b,0,200,210,]"), "a 0-255, b 255-255");
    // 300 and 999 are cut to 255, an empty start is 0, and a bracket that never closes is ignored.
    EXPECT_EQ(importedRanges("c[b,,300,999,][a,,,254,][cut"), "a 0-254, b 255-255");
    EXPECT_EQ(importedRanges("c"), "");
}

TEST(TextLibrary, IgnoresWhatExceedsItsSlots)
{
    // The count is cut to 500, and the numbers 000, 501 and -01 fall outside 1 to 500. Channel 500
    // brings 300 presets on one very long line, of which 257 are kept.
    const CLibZFL fixture = imported(
        {"ZFLNBCHANNEL=99999999999", "ZFLCH000=a", "ZFLCH501=b", "ZFLCH-01=c",
         "ZFLCH500=d" +
             QString("[a name that makes the line very long" + QString(60, '.') + ",0,0,255,]").repeated(300)});
    ASSERT_EQ(fixture.modes.at(0)->channelCount(), 500);
    EXPECT_EQ(fixture.modes[0]->channels[499]->presetCount(), 257);
}

TEST(TextLibrary, AcceptsOnlyKnownVersionsAndWholeLines)
{
    // 19 is taken, 20 and 0 are refused. A first line that names no version passes, an empty one
    // doesn't.
    const std::pair<const char*, bool> firstLines[] = {
        {"ZFLVERSION=19", true}, {"ZFLVERSION=20", false}, {"ZFLVERSION=0", false}, {"UNKNOWN=1", true}, {"", false}};
    for (const auto& [line, accepted] : firstLines)
        EXPECT_EQ(CLibZFL2002().read(*scrambleLines2002({line, "ZFLNBCHANNEL=0"})), accepted) << line;
}

TEST(TextLibrary, ImportsPropertiesByKind)
{
    const struct
    {
        QStringList lines;
        FixtureType type;
        const char* object;
        // A missing or negative pan takes the default of the kind, 360 for a head and 170 for a
        // scan. A beam of 50 hundredths becomes 1 degree, and a missing one 16.
        int pan, beam, sizeX;
    } cases[] = {
        {{"ZFLTYPE=LYRE", "ZFLTYPEDRAW=12", "ZFLOUVBEAM=50"}, FixtureType::Head, "L012.x1", 360, 1, -1},
        {{"ZFLTYPE=SCAN", "ZFLTYPEDRAW=-1", "ZFLAMPPAN=-1"}, FixtureType::Scan, "Trads\\Changer.x", 170, 16, -1},
        {{"ZFLTYPE=PANEL", "ZFL3DOBJECT=a.x", "ZFLTYPESIZEDRAW=X=|Z=3"},
         FixtureType::Panel,
         "Panels\\Panel.x1",
         0,
         16,
         0},
        {{"ZFLVERSION=4", "ZFLTYPE=Scan", "ZFL3DOBJECT=a.x", "ZFLTYPESIZEDRAW=X=5"},
         FixtureType::Conventional,
         "a.x",
         0,
         16,
         -1},
    };
    // An empty X= reads as 0, and a missing size stays -1. Scan in mixed case is no known type and
    // gives Conventional.
    for (const auto& expected : cases) {
        const CLibZFL fixture = imported(expected.lines + QStringList("ZFLNBCHANNEL=0"));
        SCOPED_TRACE(qPrintable(expected.lines.join(' ')));
        EXPECT_EQ(fixture.fixtureType, expected.type);
        EXPECT_EQ(fixture.object3DFile, expected.object);
        EXPECT_EQ(fixture.panAmplitude, expected.pan);
        EXPECT_EQ(fixture.beamOpening, expected.beam);
        EXPECT_EQ(fixture.sizeX, expected.sizeX);
    }
}

TEST(TextLibrary, ConvertsEveryFunctionBothWays)
{
    const struct
    {
        F function;
        const char* text;
        // Stays the function itself unless a case says otherwise: several functions share a code
        // or have none, such as DimmerFix, which returns as Dimmer with equal ends.
        F comesBackAs = function;
    } cases[] = {
        {F::Color, "2|255"},
        {F::HalfColor, "3|255|16777215"},
        {F::ColorRotation, "4|5|1|120|340|7|200"},
        {F::Dimmer, "12|12|34"},
        {F::DimmerFix, "12|12|12", F::Dimmer},
        {F::DimmerPulse, "13|1|0|120|340"},
        {F::Gobo, "5|1|0"},
        {F::GoboRotation, "8|5|1|120|340|0|255"},
        {F::GoboIndex, "7|5|12|34"},
        {F::GoboShake, "9|5|120|340"},
        {F::GoboWheelRotation, "6|5|1|120|340|7|200"},
        {F::Iris, "17|12|34"},
        {F::IrisFix, "17|12|12", F::Iris},
        {F::IrisPulse, "18|1|0|120|340"},
        {F::Zoom, "14|1200|3400"},
        {F::ZoomFix, "14|1200|1200", F::Zoom},
        {F::LampOn, "22|1|12"},
        {F::LampOff, "0", F::Undefined},
        {F::LampReset, "0", F::Undefined},
        {F::ShutterOpen, "25"},
        {F::ShutterClosed, "15"},
        {F::BlackoutMoving, "0", F::Undefined},
        {F::StrobeOff, "0", F::Undefined},
        {F::Strobe, "16|0|120|340"},
        {F::Flash, "16|0|120|340", F::Strobe},
        {F::Focus, "21|12|34"},
        {F::FocusFix, "21|12"},
        {F::Frost, "20|12|34"},
        {F::FrostFix, "20|12"},
        {F::FrostPulse, "20|0|120|340"},
        {F::Speed, "19|12|34|4|1"},
        {F::SpeedTracking, "19|12|34|4|1", F::Speed},
        {F::SpeedFix, "19|12|4|1"},
        {F::Prism, "10|3|1"},
        {F::PrismRotation, "11|5|1|120|340"},
        {F::Filter, "23|255|16777215"},
        {F::FilterFix, "23|255"},
        {F::Smoke, "24|12|34"},
        {F::SmokeFix, "24|12"},
        {F::PrismIndex, "0", F::Undefined},
        {F::RollerRotation, "0", F::Undefined},
        {F::RotationOff, "0", F::Undefined},
    };
    // The numbers differ, so a field in the wrong place shows in the text. Rotations write the
    // target 4 as 5, counted from 1, but Speed writes it as 4. Speeds of 12 tenths become 120
    // hundredths, and a zoom of 12 degrees becomes 1200.
    CZFLPreset preset;
    preset.color = 255;
    preset.target = 4;
    preset.paramMin = 12;
    preset.paramMax = 34;
    preset.levelMin = 7;
    preset.levelMax = 200;
    preset.prismType = 3;
    preset.effect = preset.priority = preset.rotary = true;
    for (const auto& expected : cases) {
        preset.function = expected.function;
        const zflPreset2002 slot = toZfl2002(preset, kRgb);
        EXPECT_EQ(slot.function.toStdString(), expected.text);
        CZFLPreset back;
        fromZfl2002(back, slot);
        EXPECT_EQ(back.function, expected.comesBackAs) << expected.text;
        // What comes back must export to the same text, even where the function changed.
        EXPECT_EQ(toZfl2002(back, kRgb).function.toStdString(), expected.text);
    }
}

// "Lamp on" and "Lamp off" have one code.
TEST(TextLibrary, TellsOppositeFunctionsByTheirIcons)
{
    const std::pair<F, const char*> cases[] = {{F::LampOn, "Lamp\\LampOn"},
                                               {F::LampOff, "Lamp\\LampOff"},
                                               {F::LampReset, "Lamp\\Reset"},
                                               {F::ShutterClosed, "Shutter\\ShutterClose"},
                                               {F::StrobeOff, "Shutter\\ShutterStrobOff"}};
    for (const auto& [function, icon] : cases) {
        CZFLPreset preset;
        preset.function = function;
        // The function text of LampOff, LampReset and StrobeOff is just 0, so the icon path is
        // what brings the function back.
        preset.icon = QString(kPresetIconFolder) + icon;
        CZFLPreset back;
        fromZfl2002(back, toZfl2002(preset, kRgb));
        EXPECT_EQ(back.function, function) << icon;
    }
}

TEST(TextLibrary, KeepsTheCoarseHalvesOf16BitPairs)
{
    CLibZFL fixture;
    CZFLMode& mode = *fixture.modes.emplace_back(std::make_unique<CZFLMode>());
    for (const ChannelType type : {ChannelType::Red, ChannelType::Dimmer, ChannelType::Pan})
        for (const bool isFine : {false, true}) {
            CZFLChannel& channel = *mode.channels.emplace_back(std::make_unique<CZFLChannel>());
            channel.type = type;
            channel.index = mode.channelCount() - 1;
            channel.msb = !isFine;
            channel.lsb = isFine;
        }
    CLibZFL back;
    // Converts the records directly, with no text lines between, and here a lone Red pair keeps
    // its coarse type. The fine halves of Red and Dimmer become Undef, while the fine Pan stays
    // Pan.
    fromZfl2002(back, *toZfl2002(fixture, 0, kRgb));
    const ChannelType expected[] = {ChannelType::Red,   ChannelType::Undef, ChannelType::Dimmer,
                                    ChannelType::Undef, ChannelType::Pan,   ChannelType::Pan};
    for (int i = 0; i < 6; ++i)
        EXPECT_EQ(back.modes[0]->channels[i]->type, expected[i]) << i;
}

TEST(TextLibrary, AnEmittersNameTellsItsColor)
{
    // The words are found in either case and beside other text, as in AMBER 2. The constants have
    // blue in the high byte and red in the low one.
    const std::pair<const char*, ColorRef> cases[] = {
        {"White", kWhite}, {"Warm white", kWhite}, {"AMBER 2", 0x00BEFF}, {"Lime", 0x00FFBE}, {"UV", 0xFF006A}};
    for (const auto& [name, color] : cases) {
        CLibZFL fixture;
        addChannel(addMode(fixture), T::WhiteAmber).name = name;
        EXPECT_EQ(imported(toZfl2002(fixture, 0, kRgb)->lines()).modes.at(0)->channels[0]->colorMax, color) << name;
    }
}

TEST(TextLibrary, ImportsShortFunctionTexts)
{
    EXPECT_EQ(formatFunction2002(parseFunction2002("6|2")), "6|2|0|0|1000");
    const CLibZFL fixture = imported({"ZFLNBCHANNEL=1", "ZFLCH001=c[a,0,0,0,,,5][b,1,1,1,,,6|2][c,2,2,255,,,23|" +
                                                            QString::number(temperatureColors[3]) + "|16777215]"});
    const auto& presets = fixture.modes.at(0)->channels[0]->presets;
    EXPECT_FALSE(presets[0]->rotary || presets[0]->shake);
    EXPECT_EQ(presets[0]->icon, R"(Zephora\icon\gquestion)");
    EXPECT_EQ(presets[1]->levelMin, 0);
    // A filter's colour is turned into its step, from which filterColor() finds the same colour.
    EXPECT_EQ(filterColor(presets[2]->paramMin), temperatureColors[3]);
}

TEST(TextLibrary, TranslatesIconNames)
{
    // A path below the preset icons, its name, and the path that the name reads as.
    const char* const cases[][3] = {
        {R"(Dimmer\DimClose)", "JDimClose", R"(Dimmer\DimClose)"},
        {R"(Dimmer\DimmerFix)", "JIntensity", R"(Dimmer\Dimmer)"},
        {R"(Undef\Color07)", "CColor07", R"(Undef\Color07)"},
        {R"(Undef\Color20)", "CColor", R"(Undef\Color)"},
        {R"(Undef\Movement03)", "ZMovement3", R"(Undef\Movement03)"},
        {R"(Other\Xyz)", "xyz", R"(Undef\xyz)"},
    };
    CZFLPreset preset;
    // Names lose detail: DimmerFix reads as Dimmer and Color20 as the plain Color, while
    // Movement03 gets its zero back. An unknown name lands under Undef.
    for (const auto& [path, name, readAs] : cases) {
        preset.icon = QString(kPresetIconFolder) + path;
        EXPECT_EQ(iconNameFor2002(preset), name);
        EXPECT_EQ(translateIconFrom2002(name, FunctionCode2002::Undefined), QString(kPresetIconFolder) + readAs);
    }
    // With a gobo or colour code the name is an icon directly in the icon folder, not one below
    // the presets.
    EXPECT_EQ(translateIconFrom2002("GOpen", FunctionCode2002::Gobo), R"(Zephora\icon\GOpen)");
    EXPECT_EQ(translateIconFrom2002("red", FunctionCode2002::ColorValue), R"(Zephora\icon\red)");
}

TEST(TextLibrary, CarriesColorsThroughIcons)
{
    const TemporaryInstallation here;
    // The icons must exist before the export looks for the nearest. GRed matches red exactly, yet
    // the export takes cs_red, so a red of 255 returns as 250.
    here.writeIcon("Zephora/icon/cs_red.ico", QColor(250, 0, 0));
    here.writeIcon("Zephora/icon/cs_white.ico", Qt::white);
    here.writeIcon("Zephora/icon/GRed.ico", Qt::red);
    // A library that was imported before has a question mark for an icon, which is no colour.
    const CLibZFL head = imported(toZfl2002(sampleHead(), 0, kRgb)->lines());
    const QStringList lines = toZfl2002(head, 0, ColorExport::NearestIcons)->lines();
    EXPECT_TRUE(lines.at(44).contains("[White,0,0,9,A,cs_white,1][Red,15,10,19,,cs_red,1]"));
    EXPECT_EQ(imported(lines).modes.at(0)->channels[4]->presets[1]->color, makeColorRef(250, 0, 0));
}

} // namespace
} // namespace zephora
