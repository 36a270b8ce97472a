/*
 * Checks the links between the channels of a fixture mode. They are kept as indexes and turned
 * into pointers by resolveLinks, so the tests look at what happens to them when links are
 * resolved, channels are inserted, or modes and channels are copied for the editor. Resets,
 * palette colours and the texts of check results are covered too.
 */
#include "editor/model/CMode.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"
#include "tests/editor/model/SampleFixtures.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

// Sets indexes only; the pointers stay unset until resolveLinks runs. The index may name a channel
// that doesn't exist.
CZFLChannel& addTwoPresetsChannel(CZFLMode& mode, int masterIndex)
{
    CZFLChannel& channel = addChannel(mode, T::GoboRot);
    channel.twoPresets = true;
    channel.masterIndex = masterIndex;
    channel.secondPresets = std::make_unique<CZFLChannel>();
    addPreset(*channel.secondPresets, F::GoboIndex).target = 0;
    return channel;
}

TEST(FixtureModel, ResetsAndCopiesOnlyProperties)
{
    CLibZFL fixture = sampleHead();
    fixture.creator = "Me";
    fixture.beamPositions = {{0, 0}, {1, 0}};
    CLibZFL other;
    other.fixtureType = FixtureType(12);
    fixture.copyProperties(other);
    // Has to follow copyProperties, since the icon depends on the type copied there. The creator
    // isn't copied, but the beams are.
    fixture.setDefaultIcon();
    EXPECT_EQ(fixture.creator, "Me");
    EXPECT_EQ(fixture.beamCount(), 1);
    EXPECT_TRUE(fixture.icon.endsWith("Smoke.ico"));

    // The argument decides whether the modes go as well.
    fixture.resetProperties(false);
    EXPECT_EQ(fixture.creator, "NULL");
    EXPECT_EQ(fixture.modeCount(), 1);
    fixture.resetProperties(true);
    EXPECT_EQ(fixture.modeCount(), 0);
}

TEST(FixtureModel, ResolvesLinks)
{
    CZFLMode mode;
    CZFLChannel& wheel = addChannel(mode, T::Gobo);
    CZFLChannel& rotation = addTwoPresetsChannel(mode, 0);
    CZFLChannel& chained = addTwoPresetsChannel(mode, 1);
    // No channel has the index 99, so this link must end as null and not point anywhere.
    CZFLChannel& orphan = addTwoPresetsChannel(mode, 99);
    addTwoPresetsChannel(mode, 3);
    addPair(mode, T::Dimmer);
    CZFLPreset& dimmer = addPreset(*mode.channelAt(5), F::Dimmer);
    resolveLinks(mode);

    EXPECT_EQ(rotation.secondPresets->presets[0]->targetChannel, &wheel);
    // The link leads to the direct master, channel 1, and isn't followed on to the wheel.
    EXPECT_EQ(chained.masterChannel, &rotation);
    EXPECT_EQ(rotation.masterChannel, &wheel);
    // Being a master doesn't give one.
    EXPECT_EQ(wheel.masterChannel, nullptr);
    EXPECT_EQ(orphan.masterChannel, nullptr);
    EXPECT_EQ(dimmer.fineChannel, mode.channelAt(6));
    EXPECT_EQ(mode.channelAt(6)->partner16, mode.channelAt(5));
}

TEST(FixtureModel, InsertingAChannelMovesTheIndexesAlong)
{
    CZFLMode mode;
    addPair(mode, T::Pan);
    const CZFLChannel& rotation = addTwoPresetsChannel(mode, 1);
    // The pair moves from 0 and 1 to 1 and 2, so every stored index has to grow with it: the
    // master from 1 to 2, and the target in the second group from 0 to 1.
    mode.insertChannel(0);
    EXPECT_EQ(mode.channelAt(1)->index16, 2);
    EXPECT_EQ(rotation.index, 3);
    EXPECT_EQ(rotation.masterIndex, 2);
    EXPECT_EQ(rotation.secondPresets->presets[0]->target, 1);
}

TEST(EditorModel, ACopyNeverPointsIntoItsSource)
{
    CLibZFL fixture = sampleHead();
    CZFLMode& source = *fixture.modes[0];
    addTwoPresetsChannel(source, 4);
    fixture.resolveLinks();

    // A channel copied alone has no neighbours of its own, so its links must be null. They would
    // otherwise dangle once the source is gone.
    const CChannel single(*source.channelAt(6));
    EXPECT_EQ(single.masterChannel, nullptr);
    EXPECT_EQ(single.secondGroup()->preset(0).targetChannel, nullptr);

    const CMode mode(source);
    // In a copied mode the links lead to the channels of the copy, which is why addresses are
    // compared.
    EXPECT_EQ(mode.channel(0).partner16, &mode.channel(1));
    EXPECT_EQ(mode.channel(6).secondGroup()->preset(0).targetChannel, &mode.channel(0));
}

TEST(EditorModel, ForgetsCopiedObjectsWhenTheyAreDestroyed)
{
    {
        // The block destroys the mode before the check. Each of the three pointers has to be
        // cleared then, or pasting would use freed memory.
        CMode mode(*sampleHead().modes[0]);
        copiedObjects() = {&mode, &mode.channel(4), &mode.channel(4).preset(1)};
    }
    EXPECT_FALSE(copiedObjects().copiedMode || copiedObjects().copiedChannel || copiedObjects().copiedPreset);
}

TEST(EditorModel, ColorsEachGroupOfPresets)
{
    CZFLChannel source;
    // The first and last presets share an id and so a colour, although others stand between them.
    for (const char* id : {"GRP0", "", "GRP1", "GRP0"})
        addPreset(source, F::Gobo).id = id;
    const CChannel channel(source);
    EXPECT_EQ(channel.preset(0).paletteColor, makeColorRef(149, 147, 177));
    EXPECT_EQ(channel.preset(1).paletteColor, 0u);
    EXPECT_EQ(channel.preset(2).paletteColor, makeColorRef(51, 153, 254));
    EXPECT_EQ(channel.preset(3).paletteColor, channel.preset(0).paletteColor);
}

TEST(EditorModel, ExplainsCheckResults)
{
    CChannel channel;
    channel.type = T::Zoom;
    EXPECT_EQ(channel.checkPresets(), "No error");
    channel.addError(ChannelErrorType::EmptyChannel);
    channel.addError(ChannelErrorType::SimilarPresets);
    // An error added twice is reported once, and an empty channel hides the similar presets.
    channel.addError(ChannelErrorType::EmptyChannel);
    EXPECT_EQ(channel.checkPresets(), "Empty channel\n\t-recommended : add a zoom preset\n\n\n");
    // The text follows the current type, and for this one there is no recommendation.
    channel.type = T::Pan;
    EXPECT_EQ(channel.checkPresets(), "Empty channel\n\n\n\n");
}

} // namespace
} // namespace zephora
