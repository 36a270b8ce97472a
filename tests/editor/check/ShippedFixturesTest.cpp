// The fixtures that ship, in the hands of the editor and then of the main program.
#include "Core/library/CZFLFixture.h"
#include "editor/check/CZFLScanner.h"
#include "editor/check/OutsideOperations.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/formats/TextLosses.h"
#include "editor/model/CLibZFL.h"
#include "editor/model/EnumSet.h"
#include "editor/support/ApplicationFolder.h"

#include <QDirIterator>
#include <QTemporaryDir>
#include <QXmlStreamWriter>

#include <gtest/gtest.h>

namespace {

using zephora::CLibZFL;

// Loads the fixtures one after another and hands each to the test together with its path. The
// ASSERT here returns from this function only, so the first file that fails to load ends the walk,
// and the count below is then not checked. A fatal failure inside the callback leaves just the
// callback, and the walk goes on with the next file.
void forEachShippedFixture(const std::function<void(const QString& path, CLibZFL& fixture)>& test)
{
    int count = 0;
    // The iterator advances in the body through next(), while the loop header only counts.
    // Subfolders are not entered, because no iterator flag asks for them.
    for (QDirIterator files(zephora::applicationFolder() + "/Zephora/Generic", {"*.zfl2"}); files.hasNext(); ++count) {
        SCOPED_TRACE(qPrintable(files.next()));
        CLibZFL fixture;
        ASSERT_TRUE(loadZfl2File(fixture, files.filePath()));
        test(files.filePath(), fixture);
    }
    // Without a lower bound, a missing or empty folder would let the tests pass without a single
    // fixture tested.
    EXPECT_GT(count, 10);
}

// Everything that the main program reads from a library file, as it would store it in a show.
std::string asTheMainProgramSeesIt(const QString& path)
{
    // Reads the file through the main program's own class, not the editor's, so the comparison
    // does not depend on the editor reading back what it wrote itself.
    CZFLFixture fixture(path);
    EXPECT_GT(fixture.GetNbMode(), 0);
    QString text;
    QXmlStreamWriter writer(&text);
    writer.setAutoFormatting(true);
    // The mode is selected before each WriteXml, so the text holds one piece for every mode, in
    // their order.
    for (int mode = 0; mode < fixture.GetNbMode(); ++mode) {
        fixture.SetMode(mode);
        fixture.WriteXml(writer);
    }
    // The saved copy lies in another folder than the original. Its path has to go from the text,
    // or the two would differ by that alone.
    return text.remove(fixture.GetPath()).toStdString();
}

TEST(ShippedFixtures, AreTheSameToTheMainProgramAfterASave)
{
    const QTemporaryDir folder;
    forEachShippedFixture([&](const QString& path, CLibZFL& fixture) {
        // The file name is kept, so the copy differs from the original in its folder only. The
        // folder vanishes with its content at the end of the test.
        const QString saved = folder.filePath(QFileInfo(path).fileName());
        ASSERT_TRUE(saveZfl2File(fixture, saved));
        EXPECT_EQ(asTheMainProgramSeesIt(saved), asTheMainProgramSeesIt(path));
    });
}

// The text format has one pan, one tilt and one colour mix, and knows no other 16-bit pairs.
bool fitsTextFormat(const zephora::CZFLMode& mode, const zephora::CZFLChannel& channel)
{
    using T = zephora::ChannelType;
    // A rival would need the same place in the text format. The address comparison keeps a channel
    // from being its own rival, and comparing lsb keeps the coarse and the fine half of a pair
    // from being rivals. Two colour mix types whose numbers are 3 apart count as one field.
    const auto isRival = [&](const auto& other) {
        const bool sameField = other->type == channel.type ||
                               (isColorMixType(other->type) && std::abs(int(other->type) - int(channel.type)) == 3);
        return other.get() != &channel && sameField && other->lsb == channel.lsb;
    };
    // Just the channels of the header compete for a place. The others fit whatever else the mode
    // holds.
    const bool inHeader = isContinuous(channel.type) && channel.type != T::RollerX && channel.type != T::WhiteAmber;
    return !inHeader || std::none_of(mode.channels.begin(), mode.channels.end(), isRival);
}

void expectSamePresets(const zephora::CZFLChannel& read, const zephora::CZFLChannel& original)
{
    using F = PresetFunction;
    // For these functions a preset may come back with another function, colour, target or smallest
    // parameter, so those four are left out of the comparison. Name, DMX range, default value and
    // flags still have to agree.
    constexpr zephora::EnumSet<F> kMerged{F::DimmerFix,      F::IrisFix,        F::ZoomFix,
                                          F::BlackoutMoving, F::Flash,          F::SpeedTracking,
                                          F::PrismIndex,     F::RollerRotation, F::RotationOff};
    const auto values = [](const zephora::CZFLPreset& p) {
        return std::tuple(p.name.toStdString(), p.dmxStart, p.dmxEnd, p.dmxDefault, p.isDefault, p.showDimmer);
    };
    // Stops here if the counts differ, since the loop reads both lists with the same index.
    ASSERT_EQ(read.presetCount(), original.presetCount());
    for (int i = 0; i < read.presetCount(); ++i) {
        const zephora::CZFLPreset& a = *read.presets[i];
        const zephora::CZFLPreset& b = *original.presets[i];
        EXPECT_EQ(values(a), values(b));
        if (kMerged.contains(b.function)) continue;
        EXPECT_EQ(std::tuple(a.function, a.color, a.target, a.paramMin),
                  std::tuple(b.function, b.color, b.target, b.paramMin))
            << qPrintable(b.name);
    }
}

TEST(ShippedFixtures, KeepWhatTheTextFormatCanHold)
{
    forEachShippedFixture([](const QString&, CLibZFL& fixture) {
        for (int index = 0; index < fixture.modeCount(); ++index) {
            CLibZFL read;
            // The text format is written for one mode at a time, so whatever the index was, the
            // mode read back is number 0.
            ASSERT_TRUE(loadZfl2002(read, *writeZfl2002(fixture, index, zephora::ColorExport::RgbValues)));
            // A fixture that came from the text format has nothing left that the format could
            // lose: the set of its losses must be empty.
            EXPECT_TRUE(findTextLosses(read).isPartOf({})) << "is asked about what is lost already";
            const zephora::CZFLMode& mode = *fixture.modes[index];
            ASSERT_EQ(read.modes[0]->channelCount(), mode.channelCount());
            for (const auto& original : mode.channels) {
                const zephora::CZFLChannel& channel = *read.modes[0]->channelAt(original->index);
                SCOPED_TRACE(qPrintable(original->name));
                EXPECT_EQ(channel.name, original->name);
                // Another type is accepted only where two channels compete for one place in the
                // header.
                EXPECT_TRUE(channel.type == original->type || !fitsTextFormat(mode, *original));
                if (original->takesPresets()) expectSamePresets(channel, *original);
            }
        }
    });
}

// Runs the rules over one channel and joins their messages. An empty result means that no rule had
// anything to say; what the rules return is ignored.
QString findings(const CLibZFL& fixture, const zephora::CZFLMode& mode, const zephora::CZFLChannel& channel)
{
    QString all;
    // Each rule gets a fresh message and a fresh preset list, so none sees what an earlier one
    // left there.
    const auto run = [&all](auto rule) {
        QString message;
        zephora::PresetList presets;
        rule(presets, message);
        all += message;
    };
    run([&](auto&, auto& m) {
        zephora::SimilarGroups groups;
        findSimilarPresets(channel, groups, m);
    });
    run([&](auto&, auto& m) { checkMicroChannel(mode, channel, m); });
    run([&](auto&, auto& m) { checkShutterOpenPreset(channel, m); });
    run([&](auto&, auto& m) { checkTwoPresetsMaster(channel, m); });
    run([&](auto&, auto& m) { checkBeamAssign(channel, fixture.beamCount(), m); });
    run([&](auto&, auto& m) { checkLinearPresets(channel, m); });
    run([&](auto&, auto& m) { checkUndefPresets(channel, m); });
    run([&](auto&, auto& m) { checkIconFunctions(channel, m); });
    run([&](auto&, auto& m) { isBeamAngleTooHigh(channel, fixture.beamOpening, m); });
    run([&](auto& presets, auto& m) { checkTargetChannels(channel, presets, m); });
    run([&](auto& presets, auto& m) { checkPresetIcons(channel, presets, zephora::applicationFolder(), m); });
    // The second presets are a channel of their own and may have second presets in turn, so the
    // call repeats until there are none.
    return channel.secondPresets ? all + findings(fixture, mode, *channel.secondPresets) : all;
}

TEST(ShippedFixtures, PassTheCheck)
{
    forEachShippedFixture([](const QString&, CLibZFL& fixture) {
        for (const auto& mode : fixture.modes) {
            // The scanner judges the mode as a whole, the rules below each channel, and both have
            // to be content.
            EXPECT_TRUE(zephora::CZFLScanner().checkMode(*mode));
            for (const auto& channel : mode->channels)
                EXPECT_EQ(findings(fixture, *mode, *channel).toStdString(), "") << qPrintable(channel->name);
        }
    });
}

} // namespace
