/*
 * Checks what a patched fixture does with its channels: addresses that run over the end of a
 * universe, channel flags, inverted and swapped pan and tilt, shortcuts, fixed output levels and
 * names in texts. Each test builds a fixture type, keeps it alive in a local variable, puts one or
 * more fixtures on it and reads the results back through them or their beams.
 */
#include "Core/patch/CORVFixture.h"
#include "tests/Core/ShowBuilder.h"

#include <gtest/gtest.h>

using namespace ShowBuilder;

namespace {

std::unique_ptr<CZFLFixture> movingHead()
{
    // The number of each coarse or fine channel is the index of its other half: channel 0 names 1,
    // and channel 1 names 0.
    return library({coarse(CZFLChannel::Pan, 1), fine(CZFLChannel::Pan, 0), coarse(CZFLChannel::Tilt, 3),
                    fine(CZFLChannel::Tilt, 2), channel(CZFLChannel::Red)});
}

} // namespace

TEST(CORVFixtureTest, channelsReachIntoTheNextUniverse)
{
    const auto wash = library({channel(0), channel(0), channel(0), channel(0), channel(0), channel(0)});
    CORVFixture fixture(wash.get());
    // The six channels lie at 510 to 512 in universe 1 and at 1 to 3 in universe 2.
    fixture.SetAddress({510, 1});
    EXPECT_EQ(fixture.GetPatchChannel(2)->address, CDmxAddr(512, 1));
    EXPECT_EQ(fixture.GetPatchChannel(3)->address, CDmxAddr(1, 2));
    EXPECT_TRUE(fixture.ContainsAddress({3, 2}));
    EXPECT_FALSE(fixture.ContainsAddress({4, 2}));
    EXPECT_FALSE(fixture.ContainsAddress({509, 1}));
    // Address 2 in universe 2 is the fifth channel, index 4.
    fixture.SetDmxValue(CDmxAddr(2, 2), 77);
    EXPECT_EQ(fixture.GetDmxValue(4), 77);

    CDmxUniverses levels;
    levels.SetValue({3, 2}, 33);
    fixture.SetDmxFromUniverse(levels);
    EXPECT_EQ(fixture.GetDmxValue(5), 33);
}

TEST(CORVFixtureTest, coloursAreDimmedWhereThereIsNoDimmer)
{
    const auto dimmed = dimmedRgb();
    const auto plain =
        library({channel(CZFLChannel::Red), channel(CZFLChannel::GoboWheel), channel(CZFLChannel::Zoom)});
    EXPECT_EQ(CORVFixture(dimmed.get()).GetPatchChannel(0)->GetFlag(), 0xC0);
    EXPECT_EQ(CORVFixture(dimmed.get()).GetPatchChannel(1)->GetFlag(), 0x80);
    // Without a dimmer the red channel carries the brightness itself and has the bit 0x40, which
    // the second channel of the dimmed lamp lacks.
    EXPECT_EQ(CORVFixture(plain.get()).GetPatchChannel(0)->GetFlag(), 0xC0);
    EXPECT_EQ(CORVFixture(plain.get()).GetPatchChannel(1)->GetFlag(), 0x00);
    EXPECT_EQ(CORVFixture(plain.get()).GetPatchChannel(2)->GetFlag(), 0x80);
}

TEST(CORVFixtureTest, panAndTiltAreInvertedThenSwapped)
{
    const auto head = movingHead();
    CORVFixture fixture(head.get());
    const auto levels = [&fixture] {
        return QVector<int>{fixture.GetDmxValue(0), fixture.GetDmxValue(1), fixture.GetDmxValue(2),
                            fixture.GetDmxValue(3)};
    };
    fixture.SetInvertPan(true);
    fixture.GetFirstBeam()->SetPanTilt(0x1234, 0x5678);
    // Inversion is 0xFFFF - 0x1234 = 0xEDCB, high byte first.
    EXPECT_EQ(levels(), (QVector<int>{0xED, 0xCB, 0x56, 0x78}));
    EXPECT_EQ(fixture.GetFirstBeam()->GetPan(), 0x1234);
    fixture.SetSwapPanTilt(true);
    fixture.GetFirstBeam()->SetPanTilt(0x1234, 0x5678);
    EXPECT_EQ(levels(), (QVector<int>{0x56, 0x78, 0xED, 0xCB}));
    // The pan channels now hold the tilt, 0x5678. Reading undoes the inversion but not the swap:
    // 0xFFFF - 0x5678 = 0xA987.
    EXPECT_EQ(fixture.GetFirstBeam()->GetPan(), 0xA987);
}

TEST(CORVFixtureTest, onlyMovingFixturesHaveAShortcut)
{
    const auto head = movingHead();
    const auto wash = dimmedRgb();
    CORVFixture moving(head.get());
    CORVFixture fixed(wash.get());
    moving.SetShortcut("q");
    fixed.SetShortcut("q");
    EXPECT_EQ(moving.GetShortcut(), "q");
    EXPECT_EQ(fixed.GetShortcut(), "");
}

TEST(CORVFixtureTest, theOutModeEndsWithItsLastChannel)
{
    const auto wash = dimmedRgb();
    CORVFixture fixture(wash.get());
    fixture.SetOutModeValue(1, 40);
    // The mode is chosen before the value, and setting the value must not put it back to
    // FixedLevel.
    fixture.GetPatchChannel(2)->outMode = CPatchChannel::AtLeastLevel;
    fixture.SetOutModeValue(2, 50);
    EXPECT_EQ(fixture.GetPatchChannel(1)->outMode, CPatchChannel::FixedLevel);
    EXPECT_EQ(fixture.GetPatchChannel(2)->outMode, CPatchChannel::AtLeastLevel);
    fixture.SetOutModeValue(1, -1);
    EXPECT_TRUE(fixture.HasOutMode());
    fixture.SetOutModeValue(2, -1);
    EXPECT_FALSE(fixture.HasOutMode());
    // Ending the mode with -1 keeps the old value of 40.
    EXPECT_EQ(fixture.GetOutModeValue(1), 40);
}

TEST(CORVFixtureTest, namesStandInTheTooltipAsTheyAre)
{
    const auto wash = dimmedRgb();
    CORVFixture fixture(wash.get());
    // The percent sign and digit look like a placeholder, and must not be replaced by the texts
    // that are filled in after the name.
    fixture.SetName("50%2 wash");
    fixture.SetAddress({12, 3});
    EXPECT_EQ(fixture.GetToolTip(), "Name: 50%2 wash\nLibrary: wash\nUniverse: 3\nAddress: 12\nNumber of channels: 4");

    const auto bar = library({channel(CZFLChannel::Red)}, 2);
    CORVFixture twoBeams(bar.get());
    twoBeams.SetName("Bar%1");
    // Beams are counted from 0 in the name too.
    EXPECT_EQ(twoBeams.GetBeam(1)->GetName(), "Bar%1 Beam 1");
}
