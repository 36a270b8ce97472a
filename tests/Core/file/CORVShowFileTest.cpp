/*
 * Saves shows as XML text, loads them again and checks what comes back. Most tests use the text of
 * one rich show: some expect the same text after another save, others replace a piece of it
 * through loadWith() and look at what a changed or damaged file still yields. Further tests read
 * libraries from a temporary folder and small texts written by hand. The damaged flag tells
 * whether a load lost something, which is checked apart from whether it succeeded.
 */
#include "Core/file/ShowAttributes.h"
#include "support/ARACrypt.h"
#include "tests/Core/ShowBuilder.h"
#include "tests/Core/TestHost.h"

#include <QDir>
#include <QFile>
#include <QTemporaryDir>
#include <QXmlStreamWriter>

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

// EXPECT instead of ASSERT, because the fatal checks of GoogleTest work only in functions that
// return void.
QByteArray save(const CORVShow& show)
{
    QByteArray text;
    EXPECT_TRUE(show.SaveFile(text));
    return text;
}

// A show that has something of everything a file holds.
std::unique_ptr<CORVShow> richShow()
{
    auto show = std::make_unique<CORVShow>();
    show->SetNbUnivers(3);
    CORVShowConfig config;
    config.playCycle = true;
    config.nbChannel = 7;
    show->SetConfig(config);
    CZFLFixture* wash = show->Keep(dimmedRgb());
    // Equal to wash but a separate object. After loading, the fixtures of both must be there once
    // each.
    CZFLFixture* sameWash = show->Keep(dimmedRgb());
    CZFLFixture* head =
        show->Keep(library({channel(CZFLChannel::Pan), channel(CZFLChannel::Tilt)}, 2, "Maker\\Two heads"));

    CORVFixture* first = patchFixture(*show, wash, {10, 1});
    // Four channels from 510 reach past the end of the universe: 510, 511, 512 and then channel 1
    // of universe 3. Hence the three universes above.
    CORVFixture* second = patchFixture(*show, sameWash, {510, 2});
    CORVFixture* third = patchFixture(*show, head, {1, 1});
    CORVFixture* removed = patchFixture(*show, wash, {100, 1});
    first->SetOutModeValue(1, 77);
    second->GetPatchChannel(3)->midiShortcut.setMidi(0x901020);
    second->SetPosition({-5, 12});
    // These characters have a meaning in XML and come back only if they are escaped.
    third->SetName("<Left> & \"right\"");
    third->SetShortcut("q");
    third->SetInvertTilt(true);
    third->GetBeam(1)->SetPosition({3, 4});
    // An XML reader turns a bare carriage return in an attribute into a space, so it has to be
    // written as a character reference.
    third->GetPatchChannel(1)->keyShortcut.setKeyboard('\r');

    CPatchChannel* free = show->GetPatchChannel(CDmxAddr(300, 3));
    free->keyShortcut.setKeyboard('<');
    free->remoteShortcut.setRemote(CControlMessage::Slider, 9, 0);
    free->color = 5;
    free->outMode = CPatchChannel::AtLeastLevel;
    show->AddOutModeChannel(free);
    show->SetOutModeValue(free->address, 44);
    // XML has no character for Escape.
    show->GetPatchChannel(CDmxAddr(301, 3))->keyShortcut.setKeyboard(27);

    CORVFixtureGroup* group = show->Keep(std::make_unique<CORVFixtureGroup>("Back & front"));
    // The beams go in against the order of the addresses, so a group that returned in sorted order
    // would be noticed.
    group->AddBeam(third->GetBeam(1));
    group->AddBeam(first->GetBeam(0));
    show->AddFixtureGroup(group);

    CORVScene* scene = show->InsertScene();
    CORVSceneParam parameters;
    // The %1 would be filled in if the name ever served as a pattern for QString::arg(), and the é
    // needs a proper encoding.
    parameters.name = "Intro %1 \"é\"";
    parameters.nextScene = "Second";
    parameters.nbLoop = 4;
    parameters.jump = true;
    parameters.keyShortcut.setKeyboard(27);
    parameters.port.setInterfaceInput(8);
    parameters.timeTriggerOn = true;
    parameters.timeTrigger.SetTime1(7, 30);
    scene->SetParameters(parameters);
    scene->SetPosition({2, 1});
    scene->SetColor(200);
    // Lasts 65535 + 3 = 65538 ticks, more than 16 bits can hold.
    CORVStep* step = addStep(scene, 65535, 3);
    step->SetDimmer(60);
    setLevels(step, second, {1, 2, 3, 4});
    setLevels(step, removed, {9, 9, 9, 9});
    setLevels(step, first, {255, 0, 128, 1});
    step->SetDmxValue({200, 3}, 90, nullptr);
    // Left behind under fixtures, with and without values of their own in the step.
    step->SetDmxValue({11, 1}, 33, nullptr);
    step->SetDmxValue({2, 1}, 44, nullptr);
    // This step lasts one tick. The tests of damage recognise it by that when the first step is
    // lost.
    addStep(scene, 0, 1);
    addStep(show->InsertScene(), 1, 1);
    // Comes last, so that the step has already been given values for a fixture which the show no
    // longer has when it is saved.
    show->DeleteFixture(removed);
    return show;
}

class CORVShowFileTest : public testing::Test
{
protected:
    // Reads the rich show after a change of its text.
    std::unique_ptr<CORVShow> loadWith(const QByteArray& from, const QByteArray& to)
    {
        // Replaces each place where the text occurs, not just the first. The check below keeps a
        // test from passing unnoticed when the format changes and there is nothing left to
        // replace.
        QByteArray text = saved;
        EXPECT_TRUE(text.contains(from)) << from.constData();
        auto show = std::make_unique<CORVShow>();
        EXPECT_TRUE(show->LoadFile(text.replace(from, to), &damaged));
        // Plays one tick, so that what was loaded also goes through the output and not just
        // through the reader. The text must therefore leave at least one scene.
        show->SetCurrentScene(show->GetScene(0));
        show->SetMode(CORVShow::Live);
        show->Play();
        show->Process();
        return show;
    }

    TestHost host;
    // Members are initialised in this order, and saved is made from original.
    const std::unique_ptr<CORVShow> original = richShow();
    const QByteArray saved = save(*original);
    bool damaged = false;
};

} // namespace

TEST_F(CORVShowFileTest, aShowReturnsAsItWas)
{
    CORVShow show;
    // Set beforehand, so that the false below has to come from LoadFile().
    damaged = true;
    ASSERT_TRUE(show.LoadFile(saved, &damaged));
    EXPECT_FALSE(damaged);
    // Equal texts alone would not reveal a value that saving leaves out both times, so the values
    // are also checked one by one.
    EXPECT_EQ(save(show), saved);

    EXPECT_TRUE(show.IsPlayCycle());
    ASSERT_EQ(show.GetNumberofFixture(), 3) << "fixtures of equal library fixtures are there once";
    const CORVFixture* wash = show.GetFixtureByAddress({10, 1});
    const CORVFixture* reaching = show.GetFixtureByAddress({510, 2});
    const CORVFixture* head = show.GetFixtureByAddress({1, 1});
    EXPECT_EQ(wash->GetOutModeValue(1), 77);
    EXPECT_EQ(wash->GetOutModeChannels(), QList<CPatchChannel*>{wash->GetPatchChannel(1)});
    // Set as 0x901020: the last byte is no part of the key by which a message is recognised.
    EXPECT_EQ(reaching->GetPatchChannel(3)->midiShortcut.getKey(), 0x901000);
    EXPECT_EQ(reaching->GetPosition(), QPoint(-5, 12));
    EXPECT_EQ(head->GetShortcut(), "q");
    EXPECT_TRUE(head->IsInvertTilt());
    EXPECT_EQ(head->GetPatchChannel(1)->keyShortcut.keyText(), "\r");
    EXPECT_EQ(head->GetBeam(1)->GetPosition(), QPointF(3, 4));

    CPatchChannel* free = show.GetPatchChannel(CDmxAddr(300, 3));
    EXPECT_EQ(free->keyShortcut.keyText(), "<");
    EXPECT_EQ(free->remoteShortcut, original->GetPatchChannel(free->address)->remoteShortcut);
    EXPECT_EQ(free->color, 5);
    EXPECT_EQ(show.GetOutModeChannels(), QList<CPatchChannel*>{free});
    EXPECT_EQ(show.GetOutModeLevels().GetValue(free->address), 44);
    EXPECT_EQ(show.GetFixtureGroup(0)->GetBeams(), (QList<CORVFixtureBeam*>{head->GetBeam(1), wash->GetBeam(0)}));

    const CORVScene* scene = show.GetScene(0);
    const CORVScene* before = original->GetScene(0);
    EXPECT_EQ(scene->GetName(), before->GetName());
    EXPECT_EQ(scene->GetNextScene(), "Second");
    EXPECT_EQ(scene->GetNbLoop(), 4);
    EXPECT_EQ(scene->GetTriggerText(), before->GetTriggerText());
    EXPECT_EQ(scene->GetKeyShortcut(), before->GetKeyShortcut());
    ASSERT_EQ(scene->GetNumberofStep(), 2);
    const CORVStep* step = scene->GetStep(0);
    EXPECT_EQ(step->GetTotalTicks(), 65538);
    EXPECT_EQ(step->GetDimmer(), 60);
    EXPECT_TRUE(step->GetDmxData().IsSimilar(before->GetStep(0)->GetDmxData(), 0));
}

// Steps are written without QXmlStreamWriter.
TEST_F(CORVShowFileTest, theWholeTextLooksAsQtWritesIt)
{
    QXmlStreamReader xml(saved);
    QByteArray text;
    QXmlStreamWriter writer(&text);
    writer.setAutoFormatting(true);
    // Reads the saved text token by token and lets Qt write it anew. Tokens up to StartDocument
    // are skipped, as the text has no XML declaration, and so is white space, since the writer
    // makes its own indentation.
    while (!xml.atEnd())
        if (xml.readNext() > QXmlStreamReader::StartDocument && !xml.isWhitespace()) writer.writeCurrentToken(xml);
    EXPECT_EQ(text, saved);
}

TEST_F(CORVShowFileTest, aSnapshotKnowsNothingOfLaterChanges)
{
    // The changes below touch levels, names and an address, one after the other. Any data that the
    // snapshot shared with the show would alter the text.
    const ShowSnapshot snapshot = original->TakeSnapshot();
    CORVFixture* fixture = original->GetFixtureByAddress({10, 1});
    setLevels(original->GetScene(0)->GetStep(0), fixture, {1, 1, 1, 1});
    original->GetScene(0)->GetStep(0)->SetDmxValue({200, 3}, 91, nullptr);
    original->GetScene(0)->SetName("Renamed");
    fixture->SetName("Renamed");
    original->ChangeAddress(fixture, {20, 1});
    QByteArray text;
    ASSERT_TRUE(snapshot.Write(text));
    EXPECT_EQ(text, saved);
}

TEST_F(CORVShowFileTest, aTimeTriggerThatIsOffKeepsItsTime)
{
    CORVScene* scene = original->GetScene(0);
    scene->SetTimeTriggerOn(false);
    CORVShow show;
    ASSERT_TRUE(show.LoadFile(save(*original)));
    EXPECT_FALSE(show.GetScene(0)->IsTimeTriggerOn());
    EXPECT_EQ(show.GetScene(0)->GetTimeTrigger(), scene->GetTimeTrigger());
}

TEST_F(CORVShowFileTest, fixturesKeepTheirVersionOfALibrary)
{
    CORVShow show;
    patchFixture(show, show.Keep(dimmedRgb()), {1, 1});
    // Differs from the first in its channels, one instead of four, so the two must not be merged
    // as equal library fixtures are.
    patchFixture(show, show.Keep(library({channel(CZFLChannel::Red)})), {11, 1});
    CORVShow loaded;
    ASSERT_TRUE(loaded.LoadFile(save(show)));
    EXPECT_EQ(loaded.GetFixtureByAddress({1, 1})->GetNbChannel(), 4);
    EXPECT_EQ(loaded.GetFixtureByAddress({11, 1})->GetNbChannel(), 1);
}

// The levels are those that go out; what lies behind them returns as well.
TEST_F(CORVShowFileTest, aDimmedLampGoesOnAsBefore)
{
    CORVShow show;
    CORVFixture* lamp = patchFixture(
        show, show.Keep(library({channel(CZFLChannel::Red), channel(CZFLChannel::Green), channel(CZFLChannel::Blue)})),
        {1, 1});
    CORVStep* step = addStep(show.InsertScene(), 0, 1);
    step->GetFixtureDmx().SetFixtureColor(lamp, {255, 100, 0}, 0);
    // With the dimmer at 0 the three colour channels give 0, 0, 0. The colour 255, 100, 0 can be
    // seen again only if it is stored apart from these levels.
    step->GetFixtureDmx().SetFixtureDimmer(lamp, 0, 0);
    setOutModeDimmer(*lamp->GetFirstBeam(), 51);

    CORVShow loaded;
    const QByteArray text = save(show);
    ASSERT_TRUE(loaded.LoadFile(text));
    EXPECT_EQ(save(loaded), text);
    CORVFixture* again = loaded.GetFixtureByAddress({1, 1});
    EXPECT_TRUE(again->HasOutMode());
    EXPECT_EQ(again->GetOutModeDmx().GetBeamDimmer(0), 51);
    CFixtureDmx values = loaded.GetScene(0)->GetStep(0)->GetFixtureDmx(again);
    EXPECT_EQ(values.GetOutput(), (QVector<uchar>{0, 0, 0}));
    values.SetBeamDimmer(255, 0);
    EXPECT_EQ(values.GetOutput(), (QVector<uchar>{255, 100, 0}));
}

TEST_F(CORVShowFileTest, aLaserStaysInvertedLikeAHead)
{
    EXPECT_TRUE(save(*loadWith("ZFLFIXTTYPE=\"0\"", "ZFLFIXTTYPE=\"8\"")).contains("ITILT=\"1\""));
}

// Some shows list the fixtures of a library once for each of its equal copies.
TEST_F(CORVShowFileTest, aFixtureNamedTwiceIsNoDamage)
{
    const QByteArray end = "</FIXTURES>";
    const int start = saved.indexOf("<FIXTURES>");
    // The length runs from the opening tag to the end of the closing one, so the whole section is
    // doubled. The second copy names the same addresses and must change nothing.
    const QByteArray fixtures = saved.mid(start, saved.indexOf(end) + end.size() - start);
    EXPECT_EQ(save(*loadWith(fixtures, fixtures + fixtures)), saved);
    EXPECT_FALSE(damaged);
}

TEST_F(CORVShowFileTest, anOutModeReturnsWhenTheFixtureOnTheChannelLeaves)
{
    const CDmxAddr address(12, 1);
    // Channel 12 lies under the fixture at 10 to 13. The mode set here belongs to the universe's
    // own channel beneath it, and takes effect once the fixture is deleted.
    original->GetUniverseChannels(0).at(address.GetIndex())->outMode = CPatchChannel::FixedLevel;
    original->SetFreeOutModeValue(address, 99);
    CORVShow show;
    ASSERT_TRUE(show.LoadFile(save(*original)));
    show.SetCurrentScene(show.GetScene(0));
    show.SetMode(CORVShow::Live);
    show.Play();
    show.DeleteFixture(address);
    show.Process();
    EXPECT_EQ(show.GetOutputValue(address), 99);
}

TEST_F(CORVShowFileTest, anEmptyShowHasAllItsSections)
{
    const QByteArray text = save(CORVShow());
    for (const char* part :
         {"<KWMFILE VERSION=\"3\" TYPE=\"ORV2\" VERSION_SOFT=\"1.2.3\">\n    <CONFIGURATION NBUNIV",
          "<FLAG UNIVERSC_0=\"789c", "0000ffff\"/>", "<PATCH NBFIXTURE=\"0\"/>", "<SCENES NBSCENE=\"0\"/>"})
        EXPECT_TRUE(text.contains(part)) << part;
    EXPECT_FALSE(text.contains("FIXTUREGROUP"));
}

TEST_F(CORVShowFileTest, theRestOfALongerFileIsNoPartOfTheShow)
{
    CORVShow show;
    // A second half of a show after the closing tag is neither read nor counted as damage.
    ASSERT_TRUE(show.LoadFile(saved + saved.right(saved.size() / 2), &damaged));
    EXPECT_FALSE(damaged);
    EXPECT_EQ(save(show), saved);
}

TEST_F(CORVShowFileTest, ofABrokenFileTheWholeRestCounts)
{
    // Cuts the text at 0, 101, 202 and so on. Of these only the empty text is shorter than 70, so
    // from 101 bytes on each piece must load and report damage.
    for (int length = 0; length < saved.size() - 20; length += 101) {
        CORVShow show;
        damaged = false;
        if (!show.LoadFile(saved.left(length), &damaged)) {
            EXPECT_LT(length, 70);
            continue;
        }
        EXPECT_TRUE(damaged) << length;
        // A scene that was cut off before its first complete step must not stay behind without
        // steps.
        for (const CORVScene* scene : show.GetScenes())
            EXPECT_GT(scene->GetNumberofStep(), 0) << length;
    }
    CORVShow show;
    // Cuts into the only step of the second scene. That scene goes as a whole, while the first
    // keeps both of its steps.
    EXPECT_TRUE(show.LoadFile(saved.left(saved.lastIndexOf("</STEP>")), &damaged));
    EXPECT_EQ(show.GetNumberofFixture(), 3);
    EXPECT_EQ(show.GetNumberofScene(), 1);
    EXPECT_EQ(show.GetScene(0)->GetNumberofStep(), 2);
    EXPECT_FALSE(show.LoadFile("<OTHER/>"));

    const QByteArray damages[][2] = {{"<STEP DIMMERVAL=\"60\"", "<STEP <"},
                                     {"<FIXDMX NAME=\"Wash\"", "<FIXDMX NAME=\"Wash"},
                                     {"<FIXDMX NAME=\"Wash\" UNIVERS=\"1\" ADD", "<FIXDMXADD"},
                                     {"ADDRESS=\"510\" DATA=\"", "ADDRESS="},
                                     {"ADDRESS=\"510\" DATA=\"", "ADDRESS=\"510\" DATA=\"\" DATA=\""}};
    for (const auto& damage : damages) {
        // Reset for each case, since the one before has left it true.
        damaged = false;
        const auto spared = loadWith(damage[0], damage[1]);
        EXPECT_TRUE(damaged) << damage[1].constData();
        ASSERT_EQ(spared->GetNumberofScene(), 2) << "damage in one step spares the others";
        ASSERT_EQ(spared->GetScene(0)->GetNumberofStep(), 1);
        // The step that is left is the second one, with its single tick.
        EXPECT_EQ(spared->GetScene(0)->GetStep(0)->GetTotalTicks(), 1);
    }
    EXPECT_EQ(loadWith("<SCENE NAME", "<SCENE <")->GetScene(0)->GetNumberofStep(), 2) << "the steps of a broken scene";
}

TEST_F(CORVShowFileTest, stepsMayBeWrittenInAnyWayOfXml)
{
    const auto levels = [&](const char* from, const char* to) {
        const auto show = loadWith(from, to);
        return show->GetScene(0)->GetStep(0)->GetFixtureDmx(show->GetFixtureByAddress({510, 2})).GetOutput();
    };
    // Replaces a word by itself, which gives the levels of the unchanged file through the same
    // path as the other cases.
    const QVector<uchar> expected = levels("FIXDMX", "FIXDMX");
    EXPECT_EQ(expected.at(1), 2);
    EXPECT_EQ(levels("<FIXDMX NAME=\"Wash\"", "<FIXDMX  NAME='Wash'"), expected);
    // The reference &#53; stands for the digit 5, so the address is still 510. The unknown
    // attribute NEW has to be passed over.
    EXPECT_EQ(levels("ADDRESS=\"510\" DATA", "ADDRESS=\"&#53;10\" NEW=\"\" DATA"), expected);
    EXPECT_FALSE(damaged);
}

TEST_F(CORVShowFileTest, numbersOutOfRangeDoNoHarm)
{
    EXPECT_EQ(loadWith("NBUNIVERS=\"3\"", "NBUNIVERS=\"-2000000000\"")->GetNbUnivers(), 1);
    EXPECT_EQ(loadWith("NBUNIVERS=\"3\"", "NBUNIVERS=\"2000000000\"")->GetNbUnivers(), 255);
    // The negative fade counts as 0, which leaves the 3 ticks of waiting.
    EXPECT_EQ(loadWith("FADETIME=\"65535\"", "FADETIME=\"-9\"")->GetScene(0)->GetStep(0)->GetTotalTicks(), 3);
    // The text is the end of both FADETIME and WAITTIME, so both become 0 in the step of the
    // second scene. A step still lasts at least one tick.
    EXPECT_EQ(loadWith("TIME=\"1\"", "TIME=\"0\"")->GetScene(1)->GetStep(0)->GetTotalTicks(), 1);
    EXPECT_EQ(loadWith("DIMMERVAL=\"60\"", "DIMMERVAL=\"200\"")->GetScene(0)->GetStep(0)->GetDimmer(), 100);
    EXPECT_EQ(loadWith("ADDRESS=\"10\"", "ADDRESS=\"0\"")->GetNumberofFixture(), 2);
    // 66046 is 65536 + 510 and would pass for 510 if it were cut to 16 bits. In the same way 258
    // would become universe 2 in eight bits. Such fixtures are left out instead.
    EXPECT_EQ(loadWith("ADDRESS=\"10\"", "ADDRESS=\"66046\"")->GetNumberofFixture(), 2);
    EXPECT_TRUE(damaged) << "the next save would make the loss final";
    EXPECT_EQ(loadWith("UNIVERS=\"2\"", "UNIVERS=\"258\"")->GetNumberofFixture(), 2);
    // The beams of this fixture have the indexes 0 and 1, so -1 and 2 both miss. The group loses
    // that beam and keeps the other.
    EXPECT_EQ(loadWith("INDEX=\"1\"", "INDEX=\"-1\"")->GetFixtureGroup(0)->GetBeams().size(), 1);
    EXPECT_EQ(loadWith("INDEX=\"1\"", "INDEX=\"2\"")->GetFixtureGroup(0)->GetBeams().size(), 1);
    // Renaming the element hides it from the reader. Without a list of beams the fixture, which
    // had two, gets one.
    EXPECT_EQ(loadWith("ZFLBEAMS", "X")->GetFixtureByAddress({1, 1})->GetNbBeam(), 1);
    EXPECT_EQ(loadWith("ZFLPROPERTIES", "X")->GetFixtureByAddress({1, 1})->GetNbBeam(), 1);
    EXPECT_EQ(loadWith("ZFLCHANNEL", "X")->GetNumberofFixture(), 0) << "a fixture needs channels";
}

TEST_F(CORVShowFileTest, damagedBytesDoNoHarm)
{
    // There is nothing to compare here: the loads and the tick that loadWith() plays must simply
    // come to an end. Each start is tried twice, once with the rest of the old value behind it and
    // once alone, with the rest moved to an attribute X.
    for (const char* name : {"DATA", "OUTMODE", "FLAG", "UNIVERSC_0", "UNIVERSC_1"})
        for (const char* start : {"", "78", "789c0", "zz9c", "789cffff", "789c6360"}) {
            const QByteArray attribute = name + QByteArray("=\"");
            loadWith(attribute + "789c", attribute + start);
            loadWith(attribute + "789c", attribute + start + "\" X=\"");
        }
    // Fewer levels than the fixture has channels.
    const QByteArray levels = deflateShowData(QByteArray("\x01\x02\x03\x04", 4)).toHex();
    const QByteArray two = deflateShowData(QByteArray("\x07\x08", 2)).toHex();
    const auto show = loadWith("DATA=\"" + levels, "DATA=\"" + two);
    const CORVStep* step = show->GetScene(0)->GetStep(0);
    EXPECT_EQ(step->GetDmxValue({511, 2}), 8);
    EXPECT_EQ(step->GetDmxValue({1, 3}), 0);
    // A file can't make the program unpack more than a value of it can be.
    EXPECT_EQ(inflateShowData(deflateShowData(QByteArray(1000000, 'x'))).size(), 32768);
}

TEST_F(CORVShowFileTest, olderFilesKeepLevelsAndShortcutsInOtherPlaces)
{
    // Puts a plain list of numbers in the place of the packed levels, whose text moves to the
    // attribute X. The first entry is channel 1, an empty entry still takes up its place, and 300
    // is cut to eight bits, which gives 44.
    const auto show = loadWith("<DMX UNIVERSC_0=", "<DMX UNIVERS_0=\"9,,300,7,7,7\" X=");
    EXPECT_EQ(show->GetScene(1)->GetStep(0)->GetDmxValue({1, 1}), 9);
    EXPECT_EQ(show->GetScene(1)->GetStep(0)->GetDmxValue({3, 1}), 300 % 256);
    EXPECT_EQ(show->GetScene(1)->GetStep(0)->GetFixtureDmx().GetCount(), 1) << "the level is the fixture's";
    EXPECT_EQ(loadWith("KEYSHORTCUT=\"27\"", "SHORTCUT=\"k\"")->GetScene(0)->GetKeyShortcutText(), "k");
}

namespace {

// Gives the program a library folder of its own inside a temporary one. The level above it can
// hold files that must stay out of reach, and the whole is deleted with the fixture.
class LibraryFolderTest : public testing::Test
{
protected:
    void SetUp() override
    {
        ASSERT_TRUE(QDir(folder.path()).mkpath("Zephora/Maker"));
        host.folder = folder.path() + "/Zephora";
    }

    QString write(const QString& path, const QString& xml) const
    {
        // The key stream is applied to the bytes in place before they are written. The file is
        // closed when the function returns, so a test can load it right away.
        QByteArray bytes = xml.toLatin1();
        ARACrypt().ApplyKeyStream(ARACrypt::legacyKey(), bytes);
        QFile file(folder.path() + path);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(bytes);
        return file.fileName();
    }

    QTemporaryDir folder;
    TestHost host;
    // Two modes that differ in their number of channels, one and two. Tests ask for them by an
    // index from 0: index 1 is the mode with ZFLNUMMODE 2, and index 2 does not exist.
    const QString modes = R"(<KWMFILE><ZFLLIBRARY><ZFLPROPERTIES/><ZFLMODES>
        <ZFLMODE ZFLNUMMODE="1"><ZFLCHANNEL/></ZFLMODE>
        <ZFLMODE ZFLNUMMODE="2"><ZFLCHANNEL/><ZFLCHANNEL/></ZFLMODE></ZFLMODES></ZFLLIBRARY></KWMFILE>)";
};

} // namespace

TEST_F(LibraryFolderTest, librariesOfOlderFilesStayInTheirFolder)
{
    write("/Zephora/Maker/Wash.zfl2", modes);
    // This file does exist, so the names that lead to it fail because of where it lies and not
    // because nothing is there.
    write("/Outside.zfl2", modes);
    const auto load = [](const QByteArray& name) {
        CORVShow show;
        EXPECT_TRUE(show.LoadFile("<KWMFILE><PATCH><FIXTURES><LIBRARY NAME=\"" + name +
                                  "\"/><FIXTURE ADDRESS=\"5\"/></FIXTURES></PATCH></KWMFILE>"));
        return show.GetNumberofFixture();
    };
    // The name differs from the file in case, in the kind of slash and in the ending, and must
    // still find it.
    EXPECT_EQ(load("maker\\wash.zfl"), 1);
    EXPECT_TRUE(host.missingLibraries.isEmpty());
    // Both ways out of the folder are tried: up through the parent and by a full path. Each is
    // reported as a missing library.
    EXPECT_EQ(load("..\\Outside.zfl"), 0);
    EXPECT_EQ(load(folder.path().toUtf8() + "/Outside.zfl"), 0);
    EXPECT_EQ(host.missingLibraries.size(), 2) << "the user may choose another file";
}

TEST_F(LibraryFolderTest, aLoadedShowStillTellsTheModesOfAFixtureApart)
{
    const QString path = write("/Zephora/Maker/Wash.zfl2", modes);
    CORVShow show;
    patchFixture(show, show.GetZFLFixture(path, 1), {1, 1});
    CORVShow loaded;
    ASSERT_TRUE(loaded.LoadFile(save(show)));
    // The same object is expected, not an equal one read again from the file. Otherwise fixtures
    // added later would not share the library fixture of those that were loaded.
    EXPECT_EQ(loaded.GetZFLFixture(path, 1), loaded.GetFixtureByIndex(0)->GetZFLFixture());
    // Now the library fixture in the show differs from the one in the file, so finding it must not
    // depend on the two being equal.
    loaded.GetFixtureByIndex(0)->GetZFLFixture()->GetPanTiltShortcut().setRemoteKey(33554440);
    EXPECT_EQ(loaded.GetZFLFixture(path, 1), loaded.GetFixtureByIndex(0)->GetZFLFixture()) << "with what it learned";
    EXPECT_EQ(loaded.GetZFLFixture(path, 0)->GetNbChannel(), 1);
    EXPECT_EQ(loaded.GetZFLFixture(path + "x", 0), nullptr);
    EXPECT_EQ(loaded.GetZFLFixture(path, 2), nullptr) << "no other mode takes the place of one that is gone";
    ASSERT_TRUE(QFile::remove(path));
    EXPECT_EQ(loaded.GetZFLFixture(path, 1), loaded.GetFixtureByIndex(0)->GetZFLFixture()) << "the show holds it";
}

TEST(ShowFileSyntaxTest, anyWellFormedXmlGivesTheSameScene)
{
    const QByteArray scene = R"(<SCENE NAME="A &amp; b!" POSX="100" POSY="2147483647"><STEP WAITTIME="5"/></SCENE>)";
    const QByteArray hidden = R"(<SCENE NAME="hidden"><STEP WAITTIME="1"/></SCENE>)";
    // The hidden scene stands in a comment, a CDATA section and a processing instruction, where
    // markup is mere text. A reader that just searches for the tag would find two scenes. The
    // space in the first closing tag is allowed in XML.
    const QList<QByteArray> cases{scene + "</SCENES >", "<!-- " + hidden + " -->" + scene + "</SCENES>",
                                  scene + "<![CDATA[" + hidden + "]]></SCENES>",
                                  scene + "<?note " + hidden + "?></SCENES>"};
    for (const QByteArray& scenes : cases) {
        SCOPED_TRACE(scenes.constData());
        CORVShow show;
        bool damaged = true;
        ASSERT_TRUE(show.LoadFile("<KWMFILE><SCENES>" + scenes + "</KWMFILE>", &damaged));
        EXPECT_FALSE(damaged);
        ASSERT_EQ(show.GetNumberofScene(), 1);
        EXPECT_EQ(show.GetScene(0)->GetName(), "A & b!");
        EXPECT_EQ(show.GetScene(0)->GetNumberofStep(), 1);
        EXPECT_EQ(show.GetScene(0)->GetPosition(), QPoint()) << "sums with such a position would overflow";
    }
}
