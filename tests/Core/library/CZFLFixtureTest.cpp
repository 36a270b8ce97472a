/*
 * Writes a small scrambled library file into a temporary folder, loads it as a CZFLFixture and
 * checks the modes, channels, presets and beams that come out. Other tests pass a fixture through
 * the inline XML that a show holds, by way of inlineText and readInline, and compare the copy with
 * its source. Channel numbers in the tests are positions within a mode of kSpot, so moving a
 * channel there shifts the expectations and the indexes inside the XML as well.
 */
#include "Core/library/CZFLFixture.h"
#include "support/ARACrypt.h"
#include "tests/Core/ShowBuilder.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QXmlStreamReader>
#include <QXmlStreamWriter>

#include <gtest/gtest.h>

namespace {

// Two modes, numbered 4 and 9. In the first: pan in 16 bits, a gobo channel whose presets depend on the level of its
// selector, a white channel with presets of its own, and a dimmer of the second beam.
const char kSpot[] = R"(<?xml version="1.0" encoding="UTF-16"?>
<KWMFILE TYPE="ZFLLIBRARY2008" VERSION="2"><ZFLLIBRARY>
<ZFLPROPERTIES ZFLFIXTTYPE="1" ZFLAMPLIPAN="540" ZFLPANCENTER="300" ZFLLAMPTYPE="Caf)"
                     "\xE9"
                     R"(" ZFLCOLOR="255">
  <ZFLBEAMS><ZFLBEAM ZFLBEAMPOSX="50.000000" ZFLBEAMPOSY="25"/><ZFLBEAM ZFLBEAMPOSX="100" ZFLBEAMPOSY="nan"/></ZFLBEAMS>
</ZFLPROPERTIES>
<ZFLMODES>
 <ZFLMODE ZFLNUMMODE="4">
  <ZFLCHANNEL ZFLCHANNELTYPE="1" ZFLCHANNELNAME="Pan" ZFLCHANNELMSB="1" ZFLCHANNEL16BITSINDEX="1"/>
  <ZFLCHANNEL ZFLCHANNELTYPE="1" ZFLCHANNELNAME="Fine" ZFLCHANNELLSB="1" ZFLCHANNEL16BITSINDEX="0"/>
  <ZFLCHANNEL ZFLCHANNELTYPE="22" ZFLCHANNELNAME="Selector"/>
  <ZFLCHANNEL ZFLCHANNELTYPE="8" ZFLCHANNELNAME="Gobo" ZFLCHANNEL2PRESETS="1" ZFLCHANNEL2PRESETSINDEX="2">
   <ZFLCHANNELDMXRANGES>
    <ZFLCHANNELDMXRANGE ZFLCHANNELRANGEINDEX="0" ZFLCHANNELRANGEMIN="0" ZFLCHANNELRANGEMAX="127"/>
    <ZFLCHANNELDMXRANGE ZFLCHANNELRANGEINDEX="1" ZFLCHANNELRANGEMIN="128" ZFLCHANNELRANGEMAX="255"/>
   </ZFLCHANNELDMXRANGES>
   <ZFLPRESETS>
    <ZFLPRESET ZFLPRESETTYPE="7" ZFLPRESETNAME="Dots" ZFLPRESETDMXEND="9" ZFLPRESETCOLOR="255" ZFLPRESETROTARY="1"
               ZFLPRESETSELFROTARY="1" ZFLPRESETPARAMMAX="20" ZFLPRESETTARGET="3" TAPDKSHORTCUT="33554439"/>
    <ZFLPRESET ZFLPRESETTYPE="7" ZFLPRESETNAME="Star" ZFLPRESETDMXSTART="10" ZFLPRESETDMXEND="255"
               ZFLPRESETROTARY="1" ZFLPRESETSELFROTARY="1" TAPDKSHORTCUT="11536128"/>
   </ZFLPRESETS>
   <ZFLPRESETS2>
    <ZFLPRESET ZFLPRESETTYPE="8" ZFLPRESETNAME="Turn" ZFLPRESETDMXEND="255" ZFLPRESETTARGET="3"/>
   </ZFLPRESETS2>
  </ZFLCHANNEL>
  <ZFLCHANNEL ZFLCHANNELTYPE="31" ZFLCHANNELNAME="White" ZFLCHANNELCOLORMIN="16711680" ZFLCHANNELCOLORMAX="-1">
   <ZFLPRESETS><ZFLPRESET ZFLPRESETTYPE="19" ZFLPRESETNAME="Own" ZFLPRESETDMXEND="300"/></ZFLPRESETS>
  </ZFLCHANNEL>
  <ZFLCHANNEL ZFLCHANNELTYPE="7" ZFLCHANNELNAME="Dimmer">
   <ZFLBEAMS><ZFLBEAM ZFLBEAMINDEX="5"/><ZFLBEAM ZFLBEAMINDEX="7"/><ZFLBEAM ZFLBEAMINDEX="1"/></ZFLBEAMS>
  </ZFLCHANNEL>
 </ZFLMODE>
 <ZFLMODE ZFLNUMMODE="9"><ZFLCHANNEL ZFLCHANNELTYPE="2"/></ZFLMODE>
</ZFLMODES>
</ZFLLIBRARY></KWMFILE>)";

// Library files in a folder of the test's own.
class CZFLFixtureTest : public testing::Test
{
protected:
    // Scrambles the text with the key and returns the path of the file. Each call within a test
    // overwrites the same Spot.zfl2, so a fixture has to be loaded before the next call. The file
    // is closed when the function returns, which puts the content on disk before the caller opens
    // it.
    QString store(const QByteArray& text, const QString& key = ARACrypt::legacyKey())
    {
        const QString folder = folder_.path() + "/Zephora/build/Zephora/Maker";
        QDir().mkpath(folder);
        QByteArray content = text;
        ARACrypt().ApplyKeyStream(key, content);
        QFile file(folder + "/Spot.zfl2");
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
        return file.fileName();
    }

    QTemporaryDir folder_;
};

QString inlineText(const CZFLFixture& fixture)
{
    QString text;
    QXmlStreamWriter writer(&text);
    fixture.WriteXml(writer);
    return text;
}

// The reader must stand on the start element when ReadXml is called, and ReadXml must leave it on
// the matching end element; otherwise whoever reads the surrounding show would lose its place.
void readInline(CZFLFixture& fixture, const QString& text)
{
    QXmlStreamReader reader(text);
    ASSERT_TRUE(reader.readNextStartElement());
    fixture.ReadXml(reader);
    EXPECT_TRUE(reader.isEndElement());
    EXPECT_EQ(reader.name(), "ZFLLIBRARY");
}

TEST_F(CZFLFixtureTest, ReadsAFileUnderEitherKey)
{
    for (const QString& key : {ARACrypt::showFileKey(), ARACrypt::legacyKey()}) {
        const CZFLFixture fixture(store(kSpot, key));
        EXPECT_EQ(fixture.GetPath(), "Maker/Spot.zfl2");
        // The XML holds no such name; it matches the file name in lower case.
        EXPECT_EQ(fixture.GetName(), "spot");
        EXPECT_EQ(fixture.GetNbMode(), 2);
        EXPECT_EQ(fixture.GetMode(1)->GetNumber(), 9);
        EXPECT_EQ(fixture.GetNbChannel(), 6);
        // Mode 2 is past the last one, which counts as no channels instead of failing.
        EXPECT_EQ(fixture.GetNbChannel(2), 0);
        EXPECT_EQ(fixture.GetProperties().panAmplitude, 540);
        // Only the low byte is kept: 300 becomes 44.
        EXPECT_EQ(fixture.GetProperties().panCenter, 300 % 256);
        // The text declares UTF-16 but holds the single byte E9, so the declaration must be
        // ignored and the bytes read as Latin-1.
        EXPECT_EQ(fixture.GetProperties().lampType, QString::fromLatin1("Caf\xE9"));
        // Library files keep red in the low byte, so 255 is pure red.
        EXPECT_EQ(fixture.GetProperties().color, QColor(Qt::red));
        // Positions in the file are percentages: 50 and 25 become 0.5 and 0.25. The "nan" of the
        // second beam must end up as 0.
        EXPECT_EQ(fixture.GetBeam(0).GetPosition(), QPointF(0.5, 0.25));
        EXPECT_EQ(fixture.GetBeam(1).GetPosition(), QPointF(1, 0));
    }
}

TEST_F(CZFLFixtureTest, AChannelWhoseBeamsAreMissingDoesNotTakeTheOthers)
{
    // The dimmer now names beams 5, 7 and 6, while the fixture has only 0 and 1. A list left empty
    // this way must not be taken for a channel without a list, neither from the file nor after the
    // trip through a show.
    CZFLFixture fixture(store(QByteArray(kSpot).replace(R"(ZFLBEAMINDEX="1")", R"(ZFLBEAMINDEX="6")")));
    CZFLFixture inShow;
    readInline(inShow, inlineText(fixture));
    for (CZFLFixture* loaded : {&fixture, &inShow}) {
        loaded->SetMode(0);
        EXPECT_FALSE(loaded->BeamHasDimmer(0) || loaded->BeamHasDimmer(1));
    }
}

TEST_F(CZFLFixtureTest, CountsChannelsInAQuickRead)
{
    // The quick read counts the channels of each mode but does not read what they are, hence the
    // undefined type below.
    const CZFLFixture fixture(store(kSpot), true);
    EXPECT_EQ(fixture.GetNbChannel(0), 6);
    EXPECT_EQ(fixture.GetNbChannel(1), 1);
    EXPECT_EQ(fixture.GetChannel(0)->GetType(), CZFLChannel::Undefined);
}

TEST_F(CZFLFixtureTest, LinksTheChannelsOfAMode)
{
    CZFLFixture fixture(store(kSpot));
    CZFLChannel* pan = fixture.GetChannel(0);
    CZFLChannel* selector = fixture.GetChannel(2);
    CZFLChannel* gobo = fixture.GetChannel(3);
    CZFLChannel* dimmer = fixture.GetChannel(5);

    EXPECT_EQ(pan->GetPairChannel(), fixture.GetChannel(1));
    EXPECT_EQ(fixture.GetBeamPanTilt(0).pan, pan);
    // The gobo channel names index 2 as the one that chooses between its two preset lists, and the
    // link makes that channel a selector.
    EXPECT_EQ(gobo->GetTwoListPartner(), selector);
    EXPECT_TRUE(selector->IsSelector());
    // Target 3 is a channel index within the mode, here the gobo channel itself.
    EXPECT_EQ(gobo->GetPreset(0)->targetChannel, gobo);

    // Beams 5 and 7 don't exist and are dropped; only 1 stays.
    EXPECT_EQ(dimmer->GetBeamIndexes(), QVector<quint8>{1});
    EXPECT_FALSE(fixture.BeamHasDimmer(0));
    EXPECT_EQ(fixture.GetBeamDimmerChannel(1), dimmer);
    EXPECT_TRUE(fixture.ModeHasChannel(dimmer));
    EXPECT_FALSE(fixture.ModeHasChannel(dimmer, 1));

    // Beam lookups follow the current mode: mode 1 has a single tilt channel and no dimmer.
    fixture.SetMode(1);
    EXPECT_FALSE(fixture.BeamHasDimmer(1));
    EXPECT_EQ(fixture.GetBeamPanTilt(0).tilt, fixture.GetChannel(0));
}

// Many files give white, amber and UV a beam each, as if they were lamps of their own.
TEST(CZFLFixture, WhiteAmberAndUvShineThroughOneLens)
{
    using namespace ShowBuilder;
    // Colours are given with blue in the high byte and red in the low one, so 0x00B0FF is amber
    // and 0xFF006A a violet.
    const auto emitter = [](int beam, int color) {
        return QStringLiteral("<ZFLCHANNEL ZFLCHANNELTYPE=\"31\" ZFLCHANNELCOLORMAX=\"%1\"><ZFLBEAMS>"
                              "<ZFLBEAM ZFLBEAMINDEX=\"%2\"/></ZFLBEAMS></ZFLCHANNEL>")
            .arg(color)
            .arg(beam);
    };
    constexpr int kWhite = 0xFFFFFF;
    const QString red = channel(CZFLChannel::Red);
    const auto par = library({red, emitter(0, kWhite), emitter(1, 0x00B0FF), emitter(2, 0xFF006A)}, 3);
    ASSERT_EQ(par->GetNbBeam(), 1);
    EXPECT_EQ(par->GetBeam(0).GetEmitters().size(), 3);
    // Three white cells are three lamps.
    EXPECT_EQ(library({emitter(0, kWhite), emitter(1, kWhite), emitter(2, kWhite)}, 3)->GetNbBeam(), 3);
}

TEST_F(CZFLFixtureTest, FindsThePresetThatALevelSelects)
{
    const CZFLFixture fixture(store(kSpot));
    const CZFLChannel* gobo = fixture.GetChannel(3);
    // The second argument is the level of the selector. Up to 127 it falls into range 0 and the
    // first list applies; from 128 on it is range 1 and the second list. So value 10 gives "Star"
    // at 127 and "Turn" at 128.
    EXPECT_EQ(gobo->GetPresetByValue(9, 0)->name, "Dots");
    EXPECT_EQ(gobo->GetPresetByValue(10, 127)->name, "Star");
    EXPECT_EQ(gobo->GetPresetByValue(10, 128)->name, "Turn");
    // Preset numbers run on through both lists: 0 and 1 are in the first, 2 is the first of the
    // second.
    EXPECT_EQ(gobo->GetRangeOfPreset(gobo->GetPreset(2)), 1);

    // A colour channel shows its two colours first; after them come the presets of the file.
    const CZFLChannel* white = fixture.GetChannel(4);
    EXPECT_EQ(white->GetNbPreset(), 2);
    // The minimum colour 16711680 is 0xFF0000, which is blue in the byte order of library files.
    EXPECT_EQ(white->GetPresetByValue(0)->color2, QColor(Qt::blue));
    EXPECT_EQ(white->GetPreset(1)->dmxEnd, 300 % 256);
}

// A show keeps a copy of the fixture in its current mode. What is written for the copy's own copy tells whether
// anything got lost on the way.
TEST_F(CZFLFixtureTest, KeepsEverythingInTheCopyOfAShow)
{
    CZFLFixture fixture(store(kSpot));
    // This preset is made from the channel's colours and is not in the library file, so its
    // shortcut survives only if the copy stores it too.
    fixture.GetChannel(4)->GetPreset(0)->shortcut.setRemoteKey(33554440);
    const QString text = inlineText(fixture);
    // The copy writes red as 0xFF0000, the reverse of the library's byte order. Reading has to
    // tell the two apart, or red would come back as blue.
    EXPECT_TRUE(text.contains("ZFLCOLOR=\"16711680\""));
    CZFLFixture copy;
    readInline(copy, text);

    EXPECT_EQ(copy.GetNbMode(), 1);
    // Sameness is judged against the current mode of the other fixture, which is why switching
    // that one to mode 1 at the end breaks it.
    EXPECT_TRUE(copy.IsSame(fixture));
    EXPECT_EQ(inlineText(copy), text);

    const CZFLChannel* gobo = copy.GetChannel(3);
    EXPECT_EQ(gobo->GetPresetByValue(10, 128)->name, "Turn");
    EXPECT_EQ(gobo->GetPreset(0)->shortcut.getKey(), 33554439);
    // One attribute holds both kinds of shortcut; the source is told from the number itself.
    EXPECT_EQ(gobo->GetPreset(0)->shortcut.getSource(), CControlMessage::Remote);
    EXPECT_EQ(gobo->GetPreset(1)->shortcut.getSource(), CControlMessage::Midi);
    EXPECT_EQ(gobo->GetPreset(0)->target, 3);
    // "Star" names no target, which must stay -1 and not turn into channel 0.
    EXPECT_EQ(gobo->GetPreset(1)->target, -1);
    EXPECT_EQ(copy.GetChannel(4)->GetNbPreset(), 2);
    EXPECT_EQ(copy.GetChannel(4)->GetPreset(0)->shortcut.getKey(), 33554440);
    EXPECT_EQ(copy.GetChannel(4)->GetPreset(1)->name, "Own");
    EXPECT_EQ(copy.GetProperties().color, QColor(Qt::red));
    EXPECT_EQ(copy.GetNbBeam(), 2);

    fixture.SetMode(1);
    EXPECT_FALSE(copy.IsSame(fixture));
}

// A copy without properties, whose white channel holds its own colours once more, as older shows write it.
TEST(CZFLFixture, CopiesOfOlderShowsAreCompleteAndRepeatNothing)
{
    CZFLFixture old;
    readInline(old, R"(<ZFLLIBRARY><ZFLMODES><ZFLMODE ZFLNUMMODE="1">
        <ZFLCHANNEL ZFLCHANNELTYPE="31" ZFLCHANNELNAME="White" ZFLCHANNELCOLORMAX="-1"><ZFLPRESETS>
          <ZFLPRESET ZFLPRESETTYPE="1" ZFLPRESETNAME="White" ZFLPRESETDMXEND="255" ZFLPRESETCOLOR="-1"/>
        </ZFLPRESETS></ZFLCHANNEL>
        <ZFLCHANNEL ZFLCHANNELTYPE="8">
          <ZFLPRESETS><ZFLPRESET ZFLPRESETTYPE="7" ZFLPRESETINDEX="1"/></ZFLPRESETS>
          <ZFLPRESETS2><ZFLPRESET ZFLPRESETTYPE="10"/></ZFLPRESETS2>
        </ZFLCHANNEL></ZFLMODE></ZFLMODES></ZFLLIBRARY>)");
    CZFLFixture copy;
    readInline(copy, inlineText(old));
    // Without properties there is no beam list, and the fixture still gets one beam.
    EXPECT_EQ(copy.GetNbBeam(), 1);
    // The stored white preset equals the one made from the channel's colours, so the two must
    // become one.
    EXPECT_EQ(copy.GetChannel(0)->GetNbPreset(), 1);
    // One preset from each list: the second list is kept even though the channel names no
    // selector.
    ASSERT_EQ(copy.GetChannel(1)->GetNbPreset(), 2);
    EXPECT_TRUE(copy.GetChannel(1)->GetPreset(0)->indexed);
}

TEST_F(CZFLFixtureTest, ReadsWhatThereIsOfADamagedFile)
{
    EXPECT_EQ(CZFLFixture(folder_.path() + "/missing.zfl2").GetNbChannel(), 0);
    EXPECT_EQ(CZFLFixture(store("no library at all")).GetNbChannel(), 0);
    // This one unscrambles to proper XML but holds no library, so there are no modes.
    EXPECT_EQ(CZFLFixture(store("<KWMFILE><SHOW/></KWMFILE>")).GetNbMode(), 0);
    // Cut off at every 97th byte: reading ends, and never reads past what is there.
    const QByteArray whole(kSpot);
    // Length 0 gives an empty file. The bound is 6 because the first mode has six channels, and a
    // cut can only lose some of them.
    for (int length = 0; length < whole.size(); length += 97)
        EXPECT_LE(CZFLFixture(store(whole.left(length))).GetNbChannel(), 6);
}

} // namespace
