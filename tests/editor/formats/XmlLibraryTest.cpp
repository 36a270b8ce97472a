/*
 * Checks that a fixture library survives being written as scrambled XML and read back, and that
 * the reader copes with odd and damaged input. Some tests build a CLibZFL, send it through
 * writeZfl2 and readZfl2 and compare fields; others hand the reader a document written by hand,
 * wrapped by document() and passed through scrambled(). One test pins the exact text as well,
 * because a mistake made alike in writer and reader would cancel out in a round trip. The last
 * tests turn to refusals, random damage and failed writes.
 */
#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/formats/xml/CKorFile.h"
#include "editor/model/ColorTemperature.h"
#include "support/ARACrypt.h"
#include "tests/editor/model/SampleFixtures.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <gtest/gtest.h>

#include <random>

#include <csignal>
#include <sys/resource.h>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Applying the key stream twice gives the text back, so the same call scrambles plain XML and
// unscrambles what writeZfl2 returns. The text is taken by value, which leaves the caller's array
// as it was.
QByteArray scrambled(QByteArray text, const QString& key = ARACrypt::legacyKey())
{
    ARACrypt().ApplyKeyStream(key, text);
    return text;
}

QByteArray document(const QByteArray& library)
{
    return "<KWMFILE><ZFLLIBRARY>" + library + "</ZFLLIBRARY></KWMFILE>";
}

// Uses EXPECT because ASSERT can't stand in a function that returns a value. After a failed read
// the test therefore goes on with whatever the library holds.
CLibZFL savedAndRead(CLibZFL& fixture)
{
    CLibZFL read;
    EXPECT_TRUE(readZfl2(read, writeZfl2(fixture)));
    return read;
}

TEST(XmlLayer, BuildsAndWalksATree)
{
    CXmlDocumentWrapper xml;
    ASSERT_TRUE(xml.loadText("<a> <b i='0'/><c/><b i='1'/></a>"));
    CKorXmlTree root = xml.rootElement();
    // The blank before the first b is a text node and counts as a child: blank, b, c, b.
    EXPECT_EQ(root.childCount(), 4);
    EXPECT_EQ(root.findChild("b", 1).attributeValueAt(0), "1");
    EXPECT_FALSE(root.findChild("b", 2).isValid());

    // The position counts text nodes too, so the new element lands right behind the blank. Setting
    // z again replaces its value in place, which leaves two attributes with y still second.
    CXmlNodeWrapper added = root.insertElement(1, "n");
    added.setAttribute("z", 1);
    added.setAttribute("y", 0.125F);
    added.setAttribute("z", true);
    EXPECT_EQ(added.attributeCount(), 2);
    EXPECT_EQ(added.attributeNameAt(1), "y");
    EXPECT_EQ(root.childAt(1).xmlText(), R"(<n z="True" y="0.125000"/>)");

    // A failed load also drops the tree that was there before. The root is then invalid: it has no
    // children, and writing to it throws.
    EXPECT_FALSE(xml.loadText("<a>"));
    EXPECT_EQ(xml.rootElement().childCount(), 0);
    EXPECT_THROW(xml.rootElement().setAttribute("a", 1), XmlError);
}

TEST(XmlLibrary, HasTheLayoutOfTheFormat)
{
    CLibZFL fixture;
    addMode(fixture);
    CZFLChannel& channel = addChannel(addMode(fixture), T::GoboRot);
    channel.twoPresets = true;
    channel.masterIndex = 0;
    channel.ranges = {{0, 127, 1}};
    channel.beams = {3};
    channel.secondPresets = std::make_unique<CZFLChannel>();
    addPreset(*channel.secondPresets, F::GoboIndex, "Index").target = 0;

    const QByteArray content = writeZfl2(fixture);
    // These bytes pin the key stream itself. The comparisons below unscramble with the class that
    // scrambled, so they wouldn't notice if it changed.
    EXPECT_EQ(content.left(9).toHex(' '), "fc c3 a6 64 91 d7 77 b0 cd");
    const QByteArray xml = scrambled(content);
    EXPECT_TRUE(
        xml.startsWith(R"(<KWMFILE TYPE="ZFLLIBRARY2008" VERSION="2"><ZFLLIBRARY><ZFLPROPERTIES ZFLFIXTFAMILY="0")"));
    EXPECT_TRUE(xml.contains(R"(ZFLINVPAN="False")") && xml.contains(R"(_Generic\Head.ico")"));
    EXPECT_EQ(xml.mid(xml.indexOf("<ZFLMODES")).toStdString(),
              R"(<ZFLMODES ZFLNBMODE="2"><ZFLMODE ZFLNBCHANNEL="0"/><ZFLMODE ZFLNBCHANNEL="1">)"
              R"(<ZFLCHANNEL ZFLCHANNELTYPE="9" )"
              R"(ZFLCHANNELNAME="Gobo rot" ZFLCHANNELTYPEINDEX="0" ZFLCHANNELMINPRESETID="0" ZFLCHANNELMSB="0" )"
              R"(ZFLCHANNELLSB="0" ZFLCHANNEL2PRESETS="1" ZFLCHANNEL2PRESETSINDEX="0">)"
              R"(<ZFLCHANNELDMXRANGES ZFLCHANNELNBRANGE="1"><ZFLCHANNELDMXRANGE ZFLCHANNELRANGEMIN="0" )"
              R"(ZFLCHANNELRANGEMAX="127" ZFLCHANNELRANGEINDEX="1"/></ZFLCHANNELDMXRANGES>)"
              R"(<ZFLBEAMS ZFLNBBEAM="1"><ZFLBEAM ZFLBEAMINDEX="3"/></ZFLBEAMS><ZFLPRESETS ZFLNBPRESET="0"/>)"
              R"(<ZFLPRESETS2 ZFLNBPRESET="1"><ZFLPRESET ZFLPRESETTYPE="9" ZFLPRESETNAME="Index" )"
              R"(ZFLPRESETDMXSTART="0" ZFLPRESETDMXEND="255" ZFLPRESETDMXDEFAULT="0" ZFLPRESETSHOWDIMMER="0" )"
              R"(ZFLPRESETDEFAULTPRESET="1" ZFLPRESETTARGET="0" ZFLPRESETPARAMMIN="0" ZFLPRESETPARAMMAX="0" )"
              R"(ZFLPRESETLEVELMIN="0" ZFLPRESETLEVELMAX="255" ZFLPRESETEFFECTTYPE="0" ZFLPRESETRANDOM="0" )"
              R"(ZFLPRESETPRIORITY="0"/></ZFLPRESETS2></ZFLCHANNEL></ZFLMODE></ZFLMODES></ZFLLIBRARY></KWMFILE>)");

    CLibZFL read = savedAndRead(fixture);
    EXPECT_EQ(read.modeCount(), 2) << "an empty mode keeps its place";
    EXPECT_EQ(scrambled(writeZfl2(read)), xml);
}

TEST(XmlLibrary, KeepsBeamPositionsOverManySaves)
{
    CLibZFL fixture;
    fixture.beamPositions = {{0.125F, 1.05F}, {2.10F, 2.12F}};
    // Adds 5300 positions from -5.00 to 259.95 in steps of 0.05, values that binary fractions
    // mostly can't hold exactly. They must come back equal after five saves, without drifting.
    for (int hundredths = -500; hundredths < 26000; hundredths += 5)
        fixture.beamPositions.append({hundredths / 100.0F, 0});
    QVector<zflBeamPos> expected = fixture.beamPositions;
    // 0.125 doesn't fit the precision of the file and comes back as 0.12. That happens in the
    // first save; later ones must not move it further.
    expected[0].x = 0.12F;
    for (int save = 0; save < 5; ++save)
        fixture = savedAndRead(fixture);
    ASSERT_EQ(fixture.beamCount(), expected.size());
    for (int i = 0; i < expected.size(); ++i) {
        ASSERT_EQ(fixture.beamPositions[i].x, expected[i].x);
        ASSERT_EQ(fixture.beamPositions[i].y, expected[i].y);
    }
}

TEST(XmlLibrary, KeepsAnyName)
{
    // Tab and line break survive only if they are written as character references, since XML turns
    // them into blanks inside an attribute. The control character isn't allowed in XML 1.0 and is
    // dropped. The third name is UTF-8 that was once read as Latin-1, and it is repaired.
    const std::pair<QString, QString> names[] = {
        {"é € Ж 😀 <\"'>\t\n", "é € Ж 😀 <\"'>\t\n"}, {"a\x11z", "az"}, {"10Âµs", "10µs"}, {"R&B+G", "R and B plus G"}};
    for (const auto& [written, read] : names) {
        CLibZFL fixture;
        addPreset(addChannel(addMode(fixture), T::Color), F::Color, written);
        EXPECT_EQ(savedAndRead(fixture).modes.at(0)->channels[0]->presets[0]->name.toStdString(), read.toStdString());
    }
}

TEST(XmlLibrary, RestoresWhatDependsOnTheFunction)
{
    CLibZFL fixture;
    CZFLChannel& channel = addChannel(addMode(fixture), T::Undef);
    CZFLPreset& filter = addPreset(channel, F::Filter);
    // The parameters of a filter count colours from 1, so 3 means temperatureColors[2]. 900 lies
    // beyond the table and ends at its last entry.
    filter.paramMin = 3;
    filter.paramMax = 900;

    const CLibZFL read = savedAndRead(fixture);
    const auto& presets = read.modes.at(0)->channels[0]->presets;
    EXPECT_EQ(presets[0]->color, temperatureColors[2]);
    EXPECT_EQ(presets[0]->color2, temperatureColors.back());
}

TEST(XmlLibrary, KeepsHowAWheelMovesAndHowItWouldStart)
{
    CLibZFL fixture;
    CZFLChannel& channel = addChannel(addMode(fixture), T::Undef);
    for (const F function : {F::Gobo, F::Prism}) {
        // The three bits of flags run through all eight combinations of the switches, and paramMax
        // differs each time, so that presets in the wrong order would show.
        for (int flags = 0; flags < 8; ++flags) {
            CZFLPreset& preset = addPreset(channel, function);
            preset.rotary = flags & 1;
            preset.indexed = flags & 2;
            preset.selfRotary = flags & 4;
            preset.paramMin = 7;
            preset.paramMax = 100 + flags;
        }
    }
    addPreset(channel, F::LampOn).paramMin = 12;

    const CLibZFL read = savedAndRead(fixture);
    for (int i = 0; i < channel.presetCount(); ++i) {
        const CZFLPreset& a = *channel.presets[i];
        const CZFLPreset& b = *read.modes.at(0)->channels[0]->presets[i];
        EXPECT_EQ(std::tuple(a.rotary, a.indexed, a.selfRotary, a.paramMin, a.paramMax),
                  std::tuple(b.rotary, b.indexed, b.selfRotary, b.paramMin, b.paramMax))
            << i;
    }

    // Older files leave the start values out.
    const QByteArray older = document(R"(<ZFLPROPERTIES/><ZFLMODES><ZFLMODE><ZFLCHANNEL><ZFLPRESETS>
        <ZFLPRESET ZFLPRESETTYPE="7"/><ZFLPRESET ZFLPRESETTYPE="31" ZFLPRESETINDEX="1"/><ZFLPRESET ZFLPRESETTYPE="17"/>
        </ZFLPRESETS></ZFLCHANNEL></ZFLMODE></ZFLMODES>)");
    // Reading replaces the modes of the fixture, so `channel` from above must not be used after
    // this line.
    ASSERT_TRUE(readZfl2(fixture, scrambled(older)));
    const auto& presets = fixture.modes.at(0)->channels.at(0)->presets;
    EXPECT_EQ(presets.at(0)->paramMax, 100);
    EXPECT_EQ(presets.at(1)->paramMax, 720);
    EXPECT_EQ(presets.at(2)->paramMin, 10);
}

TEST(XmlLibrary, ReadsFilesOfOtherWriters)
{
    // The declared encoding is wrong on purpose and must be ignored. The bytes 80 81 E9 are no
    // valid UTF-8 and are read as Windows-1252 instead.
    const QByteArray xml =
        "<?xml version='1.0' encoding='UTF-16'?>\n" +
        document("\n<Other/><ZFLPROPERTIES ZFLINVPAN='true' ZFLINVTILT='1' ZFLWEIGHT=' 12kg' ZFLPANCENTER='257' "
                 "zflsizex='4' ZFLLAMPTYPE='\x80\x81\xE9' ZFLCREATOR=''/>");
    CLibZFL fixture;
    // Starts as true so that the false below can only come from the reader.
    bool converted = true;
    ASSERT_TRUE(readZfl2(fixture, scrambled(xml, ARACrypt::showFileKey()), &converted));
    EXPECT_FALSE(converted);
    // Only the word counts as true, in either case, while '1' doesn't. A number is read up to its
    // first letter, 257 wraps round to 1 as in a byte, and names of attributes must match in case,
    // so sizeX keeps its default.
    EXPECT_TRUE(fixture.invertPan);
    EXPECT_FALSE(fixture.invertTilt);
    EXPECT_EQ(fixture.weight, 12);
    EXPECT_EQ(fixture.panCenter, 1);
    EXPECT_EQ(fixture.sizeX, -1);
    EXPECT_EQ(fixture.lampType, "€\u0081é");
    EXPECT_EQ(fixture.creator, "Unknown");
}

TEST(XmlLibrary, TakesOnlyTheChannelsThatStandInAMode)
{
    // Channels stand here in five wrong or right places: outside the modes, directly in the mode,
    // inside another channel, and in an entity used at both levels. Only the two written directly
    // in the mode count.
    const QByteArray text =
        R"(<!DOCTYPE KWMFILE [<!ENTITY e "<ZFLCHANNEL ZFLCHANNELNAME='entity'><a/></ZFLCHANNEL>">]>)" +
        document(R"(<ZFLPROPERTIES/><ZFLCHANNEL ZFLCHANNELNAME="outside"/><ZFLMODES><ZFLMODE>
        <ZFLCHANNEL ZFLCHANNELNAME="first"> <ZFLCHANNEL ZFLCHANNELNAME="nested"/> &e; </ZFLCHANNEL> &e;
        <ZFLCHANNEL ZFLCHANNELNAME="second"><ZFLPRESETS><ZFLPRESET/></ZFLPRESETS></ZFLCHANNEL></ZFLMODE></ZFLMODES>)");
    CLibZFL fixture;
    ASSERT_TRUE(readZfl2(fixture, scrambled(text)));
    const CZFLMode& mode = *fixture.modes.at(0);
    ASSERT_EQ(mode.channelCount(), 2);
    EXPECT_EQ(mode.channels[0]->name, "first");
    EXPECT_EQ(mode.channels[1]->name, "second");
    EXPECT_EQ(mode.channels[1]->presetCount(), 1);
}

TEST(XmlLibrary, NeverLoadsOutsideEntities)
{
    const TemporaryInstallation here;
    // The outside file holds just what the document lacks. If the entity were loaded, reading
    // would succeed, so the refusal shows that it wasn't.
    const QByteArray secret = here.write("secret", "<ZFLPROPERTIES/>").toUtf8();
    CLibZFL fixture;
    EXPECT_FALSE(
        readZfl2(fixture, scrambled("<!DOCTYPE KWMFILE [<!ENTITY e SYSTEM '" + secret + "'>]>" + document("&e;"))));
}

TEST(XmlLibrary, ReadsFilesOfAnySizeButNoEntitiesWithoutEnd)
{
    CLibZFL fixture;
    EXPECT_TRUE(readZfl2(fixture, scrambled(document("<ZFLPROPERTIES/>" + QByteArray(11'000'000, ' ')))));

    // Each entity holds the previous one ten times, so e19 would grow from 11 characters to 11 x
    // 10^19. The reader has to give up long before that.
    QByteArray entities = "<!ENTITY e0 'a long text'>";
    for (int i = 1; i < 20; ++i)
        entities +=
            "<!ENTITY e" + QByteArray::number(i) + " '" + ("&e" + QByteArray::number(i - 1) + ';').repeated(10) + "'>";
    const QByteArray text = "<!DOCTYPE KWMFILE [" + entities + "]>" + document("<ZFLPROPERTIES ZFLCREATOR='&e19;'/>");
    EXPECT_FALSE(readZfl2(fixture, scrambled(text)));
}

TEST(LibraryFiles, RefusesWhatIsNoLibrary)
{
    const QByteArray xml = document("<ZFLPROPERTIES/>");
    for (const QByteArray& content : {QByteArray(), QByteArray("a=b\n"), xml, scrambled(xml, "another key"),
                                      scrambled(document("")), scrambled("<KWMFILE/>"), scrambled("<Other/>")}) {
        // Starts with a filled library, to show that a refused file leaves no modes of the old one
        // behind.
        CLibZFL fixture = sampleHead();
        EXPECT_FALSE(readZfl2(fixture, content)) << content.constData();
        EXPECT_EQ(fixture.modeCount(), 0);
    }
}

TEST(LibraryFiles, DamageIsNeverTakenForAnEmptyLibrary)
{
    CLibZFL head = sampleHead();
    // The fixed seed makes each run damage the same bytes, so a failure can be repeated.
    std::mt19937 random(1);
    const auto tryToRead = [](const QByteArray& content) {
        CLibZFL fixture;
        if (!readZfl2(fixture, content)) return;
        // Being refused is fine, but an accepted file must still have its mode and a channel. The
        // check stops here otherwise, since the export below needs mode 0.
        ASSERT_EQ(fixture.modeCount(), 1);
        EXPECT_GT(fixture.modes[0]->channelCount(), 0);
        writeZfl2002(fixture, 0, ColorExport::RgbValues);
        savedAndRead(fixture);
    };
    for (const QByteArray& whole : {writeZfl2(head), *writeZfl2002(head, 0, ColorExport::RgbValues)}) {
        // Cuts at every 37th length and also after each line break, where a text file still looks
        // complete.
        for (int length = 0; length < whole.size(); ++length)
            if (length % 37 == 0 || whole[length] == '\n') tryToRead(whole.left(length + 1));
        for (int round = 0; round < 300; ++round) {
            QByteArray damaged = whole;
            // Every tenth round overwrites as many bytes as the file has, at random places; the
            // others change one.
            for (int count = round % 10 == 0 ? whole.size() : 1; count > 0; --count)
                damaged[int(random() % whole.size())] = char(random());
            tryToRead(damaged);
        }
    }
}

TEST(LibraryFiles, AFailedWriteLeavesTheOldFile)
{
    const TemporaryInstallation here;
    const QString path = here.write("Head.zfl2", "old");
    CLibZFL head = sampleHead();
    EXPECT_FALSE(saveZfl2File(head, here.path("missing/Head.zfl2")));

    // A full disk.
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Only the soft limit falls to 100 bytes. The hard limit stays, because an ordinary process
    // couldn't raise it again afterwards.
    const rlimit small{100, limit.rlim_max};
    // Going over the limit raises SIGXFSZ, which would end the process. Ignored, it lets the write
    // fail with an error instead.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    // The export runs only if the save has failed, so false means that both failed.
    const bool saved = saveZfl2File(head, path) || exportZfl2002(head, 0, ColorExport::RgbValues, path);
    // The limit holds for the whole process, so it is lifted before the results are checked.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, handler);

    EXPECT_FALSE(saved);
    EXPECT_EQ(here.read("Head.zfl2"), "old");
    // The old file is the only one left, so the failed writes leave no partial file beside it.
    EXPECT_EQ(QDir(applicationFolder()).entryList(QDir::Files).size(), 1);
}

} // namespace
} // namespace zephora
