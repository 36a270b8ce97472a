/*
 * Runs the checks of a mode against the corrections that go with them. The usual course is to
 * build channels in the shared `mode`, see a check fail, apply the correction and see the check
 * pass. Some checks also collect presets in `list` or sets of alike presets in `groups`, which the
 * matching correction then takes as its input, so the check has to come first. Single rules are
 * called directly, while `scanner` applies them together to a whole mode or to a library file.
 */
#include "editor/check/CZFLScanner.h"
#include "editor/check/Corrections.h"
#include "editor/check/OutsideOperations.h"
#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/model/CMode.h"
#include "tests/editor/model/SampleFixtures.h"
#include "tests/editor/support/TemporaryInstallation.h"

#include <gtest/gtest.h>

namespace zephora {
namespace {

using F = PresetFunction;
using T = ChannelType;

class Check : public testing::Test
{
protected:
    CZFLChannel& add(T type) { return addChannel(mode, type); }

    static CZFLPreset& addIconPreset(CZFLChannel& channel, F function, const QString& fileName)
    {
        CZFLPreset& preset = addPreset(channel, function, fileName);
        preset.icon = R"(Zephora\icon\Presets\Some\)" + fileName;
        // Starts without the default mark, so a test can tell which preset a correction picked.
        preset.isDefault = false;
        return preset;
    }

    std::string channelNames() const
    {
        QStringList names;
        for (const auto& channel : mode.channels)
            names += channel->name;
        return names.join(' ').toStdString();
    }

    CMode mode;
    CZFLScanner scanner;
    QString message;
    PresetList list;
    SimilarGroups groups;
};

TEST_F(Check, AModeOfEveryTypePassesOnceItIsCorrected)
{
    for (int type = 0; type < kChannelTypeCount; ++type)
        add(T(type)).name.clear();
    EXPECT_FALSE(scanner.checkMode(mode));
    // 32 names, 22 empty channels and 21 of those without a preset of their type.
    EXPECT_EQ(mode.errorCount, 32 + 22 + 21);

    for (const auto& channel : mode.channels) {
        // Both corrections must report success; if naming failed, && would skip the preset.
        EXPECT_TRUE(setNameFromType(*channel) && addDefaultPreset(*channel));
        // Gathers the presets that need a target channel; assignTargetChannels works through that
        // list afterwards.
        checkTargetChannels(*channel, list, message);
    }
    EXPECT_EQ(list.size(), 8);
    EXPECT_TRUE(assignTargetChannels(mode, list));
    EXPECT_TRUE(scanner.checkMode(mode));
    // The channels were added in the order of their type numbers, so a type's number is also its
    // channel's index here, and `target` can be compared with it.
    EXPECT_EQ(mode.channel(int(T::Speed)).preset(0).target, int(T::Pan));
    EXPECT_EQ(mode.channel(int(T::Shake)).preset(0).target, int(T::Gobo));
    EXPECT_NE(dynamic_cast<CPreset*>(mode.channel(0).presets[0].get()), nullptr);
}

TEST_F(Check, OptionsAreSetByNumber)
{
    add(T::Red);
    // A lone Red fails while both options are on. Switching off either one is enough to let it
    // pass, so each is switched on again before the next round.
    for (const int rgb : {6, 7}) {
        scanner.setOptionByIndex(rgb, false);
        EXPECT_TRUE(scanner.checkMode(mode));
        scanner.setOptionByIndex(rgb, true);
        EXPECT_FALSE(scanner.checkMode(mode));
    }
    scanner.setOptionByIndex(19, false);
    EXPECT_FALSE(scanner.linearPresetOption);
}

TEST_F(Check, RulesNameWhatIsMissing)
{
    CZFLChannel& shake = add(T::Shake);
    addPreset(shake, F::RotationOff);
    EXPECT_FALSE(checkRelatedChannel(mode, shake, message));
    EXPECT_EQ(message, "Missing gobo channel\n");
    EXPECT_FALSE(checkPresetType(shake, message));
    EXPECT_EQ(message, "Missing a gobo shake type preset \n");

    shake.twoPresets = true;
    // The preset missing from the first set is accepted from the second one, although the rule
    // about the master channel still fails.
    shake.secondPresets = std::make_unique<CChannel>();
    addPreset(*shake.secondPresets, F::GoboShake);
    EXPECT_TRUE(checkPresetType(shake, message));
    EXPECT_FALSE(checkTwoPresetsMaster(shake, message));

    // Emptied first, because this check is expected to fail without giving a reason, and older
    // text would hide that.
    message.clear();
    EXPECT_FALSE(checkPresetType(add(T(40)), message));
    EXPECT_EQ(message, "");
}

TEST_F(Check, DefaultPresetIsChosenByIconThenFamilyThenOrder)
{
    CZFLChannel& dimmer = add(T::Dimmer);
    // Listed from worst to best, and braces evaluate from left to right, so they stand in the
    // channel in this order. The exact icon name "Dimmer" wins although it comes last; "dimmer"
    // then wins by its function, and "Other" is merely the first one left.
    const CZFLPreset* const candidates[] = {&addIconPreset(dimmer, F::Undefined, "Other"),
                                            &addIconPreset(dimmer, F::Dimmer, "dimmer"),
                                            &addIconPreset(dimmer, F::Dimmer, "Dimmer")};
    for (int best = 2; best >= 0; --best) {
        EXPECT_FALSE(checkDefaultPreset(dimmer, message));
        EXPECT_TRUE(setDefaultPreset(dimmer));
        EXPECT_TRUE(candidates[best]->isDefault);
        // Removing the winner leaves the channel without a default again, so the next round starts
        // from a failing check.
        dimmer.presets.pop_back();
    }
    EXPECT_FALSE(setDefaultPreset(dimmer));
}

TEST_F(Check, SimilarPresetsGetLabelsThatAreFree)
{
    CZFLChannel& wheel = add(T::Color);
    // GRP0 is in use by a preset outside the two groups, so new labels have to begin at GRP1.
    addPreset(wheel, F::Gobo, "Taken").id = "GRP0";
    for (const char* name : {"Red", "Red 2", "Red 3"})
        addPreset(wheel, F::Color, name).color = 255;
    for (const char* name : {"Open", "White"})
        addPreset(wheel, F::Color, name);
    // Alike means the same function and colour, not the same name: the three reds share 255, and
    // Open and White share the colour they were created with.
    ASSERT_TRUE(findSimilarPresets(wheel, groups, message));
    EXPECT_EQ(message, "Similar preset : \nRed = Red 2 = Red 3\n\nOpen = White\n");

    nameSimilarGroups(wheel, groups);
    EXPECT_EQ(wheel.presets[3]->id, "GRP1");
    EXPECT_EQ(wheel.presets[5]->id, "GRP2");
    EXPECT_EQ(wheel.nextPresetGroupId(), "GRP3");

    // One more of a kind that is already labelled joins the others in a single correction.
    addPreset(wheel, F::Color, "Clear");
    // The second search starts from an empty list, so that naming works on the new finding and not
    // on the groups of the first round. Clear has to end up with the label of Open and White.
    groups.clear();
    ASSERT_TRUE(findSimilarPresets(wheel, groups, message));
    nameSimilarGroups(wheel, groups);
    groups.clear();
    EXPECT_FALSE(findSimilarPresets(wheel, groups, message));
}

TEST_F(Check, SimilarPresetsOfOneNameAreLabelledWithTheOthers)
{
    CZFLChannel& wheel = add(T::Color);
    // Two members share a name. Labelling by name could reach the first White twice and leave the
    // other without a label, which the repeated search would find.
    for (const char* name : {"White", "Open", "White"})
        addPreset(wheel, F::Color, name);
    ASSERT_TRUE(findSimilarPresets(wheel, groups, message));
    nameSimilarGroups(wheel, groups);
    groups.clear();
    EXPECT_FALSE(findSimilarPresets(wheel, groups, message));
}

TEST_F(Check, ASpeedIsAimedAtPanWhereverItStands)
{
    add(T::Tilt);
    CZFLChannel& pan = add(T::Pan);
    // Pan stands at index 1 behind Tilt, so picking the first channel or the nearest one before a
    // fixed place would not do. The reference to it stays valid while Speed is added, since the
    // mode holds its channels by pointer.
    PresetList speeds{&addPreset(add(T::Speed), F::Speed)};
    CZFLPreset& speed = *speeds.first();
    EXPECT_TRUE(assignTargetChannels(mode, speeds));
    EXPECT_EQ(speed.targetChannel, &pan);
}

TEST_F(Check, AFineChannelDoesNotMakeAMixIncomplete)
{
    // Red has a coarse and a fine half while Green and Blue are single; the mix still counts as
    // complete.
    addPair(mode, T::Red);
    add(T::Green);
    add(T::Blue);
    EXPECT_TRUE(checkRgbNorm(mode, message));
}

TEST_F(Check, HalvesOfAPairFindEachOther)
{
    addPair(mode, T::Pan);
    CZFLChannel& coarse = mode.channel(0);
    CZFLChannel& fine = mode.channel(1);
    // 7 points past the two channels of this mode. The same fault reads differently from each
    // half, which is why both messages are tested.
    fine.index16 = 7;
    EXPECT_FALSE(checkMicroChannel(mode, fine, message));
    EXPECT_EQ(message, "Missing LSB channel \n");
    message.clear();
    EXPECT_FALSE(checkMicroChannel(mode, coarse, message));
    EXPECT_EQ(message, "LSB channel index is incorrect \n");
    EXPECT_TRUE(pairMicroChannel(mode, fine));
    EXPECT_TRUE(scanner.checkMode(mode));

    // Now both halves claim to be the coarse one, and pairing gives up.
    std::swap(fine.msb, fine.lsb);
    EXPECT_FALSE(pairMicroChannel(mode, coarse));
    // With the other channel a Tilt, no second Pan is left, so pairing succeeds by turning the
    // remaining one into a plain channel.
    fine.type = T::Tilt;
    EXPECT_TRUE(pairMicroChannel(mode, coarse));
    EXPECT_FALSE(coarse.msb || coarse.partner16);
}

TEST_F(Check, PairingLeavesTheSoundPairsOfOtherBeamsAlone)
{
    for (int i = 0; i < 5; ++i) {
        // Coarse halves land on 0, 2 and 4, fine ones on 1 and 3. Channels 0 and 1 are then linked
        // to each other, so channel 2 must take 3 instead of breaking up that pair, and channel 4
        // finds no free partner and loses its coarse mark.
        CZFLChannel& half = mode.insertChannel(i);
        half.type = T::Pan;
        half.name = "Pan";
        (i % 2 ? half.lsb : half.msb) = true;
    }
    mode.channelAt(0)->index16 = 1;
    mode.channelAt(1)->index16 = 0;

    EXPECT_TRUE(pairMicroChannel(mode, *mode.channelAt(2)));
    EXPECT_EQ(mode.channelAt(2)->index16, 3);
    EXPECT_TRUE(pairMicroChannel(mode, *mode.channelAt(4)));
    EXPECT_FALSE(mode.channelAt(4)->msb);
    EXPECT_TRUE(scanner.checkMode(mode));
}

TEST_F(Check, AColorMixIsCompletedInPlace)
{
    // New colours go next to a present neighbour: Green follows Red even when Pan separates it
    // from Blue, and Cyan goes directly before Magenta although Yellow stands first.
    const std::pair<std::vector<T>, const char*> cases[] = {
        {{T::Pan, T::Blue, T::Tilt}, "Pan Red Green Blue Tilt"},
        {{T::Green, T::Pan}, "Red Green Blue Pan"},
        {{T::Red, T::Pan, T::Blue}, "Red Green Pan Blue"},
        {{T::Yellow, T::Magenta}, "Yellow Cyan Magenta"},
    };
    for (const auto& [types, completed] : cases) {
        mode.freeChannels();
        for (const T type : types)
            add(type);
        EXPECT_FALSE(checkColorMixNorm(mode, message));
        // Both calls run for every case, so a mix of which no colour is present must count as
        // complete and add nothing.
        EXPECT_TRUE(completeRgb(mode) && completeCmy(mode));
        EXPECT_EQ(channelNames(), completed);
    }
}

TEST_F(Check, AMissingColorDoesNotDivideAPair)
{
    addPair(mode, T::Green);
    addPair(mode, T::Blue);
    // Red has to go in front of the whole Green pair, as a single channel.
    EXPECT_TRUE(completeRgb(mode));
    EXPECT_EQ(channelNames(), "Red Green Green Blue Blue");
}

TEST_F(Check, FunctionsFollowFromIcons)
{
    // `assigned` is what an undefined preset receives from its icon, `repaired` what replaces a
    // wrong function. They can differ: RotOff on a gobo channel is assigned RotationOff but
    // repaired to Undefined, and GoboWheelRotLeft is recognised by the repair alone.
    const struct
    {
        T type;
        const char* icon;
        F assigned;
        bool aimsAtItself;
        F repaired;
    } cases[] = {
        {T::Color, "colorrotleft", F::ColorRotation, true, F::ColorRotation},
        {T::ColorRot, "ColorRotLeft", F::ColorRotation, false, F::ColorRotation},
        {T::Prism, "Prism3F", F::Prism, false, F::Prism},
        {T::Gobo, "RotOff", F::RotationOff, true, F::Undefined},
        {T::GoboRot, "GoboWheelRotLeft", F::Undefined, false, F::GoboWheelRotation},
        {T::Dimmer, "Zoom", F::Undefined, false, F::Undefined},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.icon);
        CZFLChannel& channel = add(expected.type);
        CZFLPreset& preset = addIconPreset(channel, F::Undefined, expected.icon);
        CZFLPreset& left = addIconPreset(channel, F::Undefined, expected.icon);
        // This name exempts a preset: it keeps its undefined function through both corrections,
        // and the check below passes in spite of it.
        left.name = "NoFunction";
        EXPECT_FALSE(checkUndefPresets(channel, message));
        assignFunctionsFromIcons(channel);
        EXPECT_EQ(preset.function, expected.assigned);
        EXPECT_EQ(preset.targetChannel == &channel, expected.aimsAtItself);
        EXPECT_EQ(checkUndefPresets(channel, message), expected.assigned != F::Undefined);

        // Smoke fits none of the icons, so the repair has to replace it in every case, if need be
        // with Undefined.
        preset.function = F::Smoke;
        EXPECT_TRUE(repairFunctionsFromIcons(channel));
        EXPECT_EQ(preset.function, expected.repaired);
        EXPECT_EQ(left.function, F::Undefined);
    }
    CZFLChannel& zoom = add(T::Zoom);
    // The case of the icon name matters here: "zoom" leaves the result false and "Zoom" turns it
    // true, whereas assigning accepted "colorrotleft" above.
    addIconPreset(zoom, F::Dimmer, "zoom");
    EXPECT_FALSE(checkIconFunctions(zoom, message));
    addIconPreset(zoom, F::Dimmer, "Zoom");
    EXPECT_TRUE(checkIconFunctions(zoom, message));
}

TEST_F(Check, AShutterNeedsItsOpenPreset)
{
    CZFLChannel& shutter = add(T::Shutter);
    CZFLPreset& closed = addPreset(shutter, F::ShutterClosed);
    EXPECT_FALSE(setShutterOpenDefault(shutter));
    CZFLPreset& open = addIconPreset(shutter, F::Undefined, "ShutterOpen");
    EXPECT_FALSE(checkShutterOpenPreset(shutter, message));
    CZFLChannel& fine = add(T::Shutter);
    fine.lsb = true;
    EXPECT_TRUE(checkShutterOpenPreset(fine, message)); // it has no presets
    // The preset is recognised by its icon, as its function was left undefined.
    EXPECT_TRUE(setShutterOpenDefault(shutter));
    EXPECT_TRUE(checkShutterOpenPreset(shutter, message));
    EXPECT_TRUE(open.isDefault && !closed.isDefault);
}

TEST_F(Check, ZoomValuesAreRepaired)
{
    CZFLChannel& zoom = add(T::Zoom);
    CZFLPreset& linear = addPreset(zoom, F::Zoom, "Zoom", 0, 253);
    CZFLPreset& single = addPreset(zoom, F::Zoom, "Wide", 254, 254);
    addPreset(zoom, F::Zoom, "Wider", 255, 255);
    CZFLPreset& strobe = addPreset(zoom, F::Strobe);
    zoom.presets.back()->paramMax = 250;
    // The 250 belongs to a strobe preset, so it neither counts as an angle above 16 nor gets
    // clamped later. Raising the zoom preset to 17 is what trips the check.
    EXPECT_FALSE(isBeamAngleTooHigh(zoom, 16, message));
    linear.paramMax = 17;
    EXPECT_TRUE(isBeamAngleTooHigh(zoom, 16, message));
    clampZoomToBeamOpening(zoom, 16);
    EXPECT_FALSE(isBeamAngleTooHigh(zoom, 16, message));
    EXPECT_EQ(strobe.paramMax, 250);

    EXPECT_FALSE(checkPresetDefaultValues(zoom, list, message));
    EXPECT_TRUE(fixDefaultValues(list));
    // 253 is the end of this preset's range, 0 to 253.
    EXPECT_EQ(linear.dmxDefault, 253);

    // Only the first preset without a range counts.
    EXPECT_FALSE(checkLinearPresets(zoom, message));
    // False does not mean that nothing happened: the preset at 254 has become ZoomFix, while the
    // one at 255 keeps its function.
    EXPECT_FALSE(makeFixPreset(zoom));
    EXPECT_EQ(single.function, F::ZoomFix);
    EXPECT_TRUE(checkLinearPresets(zoom, message));
}

TEST_F(Check, UnknownBeamsAreRemovedOneByOne)
{
    CZFLChannel& red = add(T::Red);
    red.beams = {0, 5, 4, 6};
    // With 5 beams the valid numbers are 0 to 4. Each repair takes out one wrong entry, here 5 and
    // then 6, and returns false; true comes once there is nothing left to remove.
    for (int i = 0; i < 2; ++i)
        EXPECT_FALSE(checkBeamAssign(red, 5, message) || repairBeamAssign(red, 5));
    EXPECT_TRUE(repairBeamAssign(red, 5));
    EXPECT_EQ(red.beams, (QVector<quint8>{0, 4}));
}

TEST_F(Check, IconsAreProbedWhereTheyAreLoaded)
{
    const TemporaryInstallation here;
    here.writeIcon("Zephora/icon/GOpen.ico", Qt::white);
    CZFLChannel& wheel = add(T::Gobo);
    addPreset(wheel, F::Gobo).icon = "GOpen";
    // Its icon does not exist either, but a colour preset on a gobo wheel is not probed, so `list`
    // holds just the gobo preset.
    addIconPreset(wheel, F::Color, "Ignored");
    CZFLPreset& missing = addIconPreset(wheel, F::Gobo, "Missing");
    EXPECT_FALSE(checkPresetIcons(wheel, list, applicationFolder(), message));
    EXPECT_EQ(list, PresetList{&missing});
}

TEST_F(Check, ATextLibraryStaysOneWhenItsFileIsChecked)
{
    const TemporaryInstallation here;
    const QByteArray text = *writeZfl2002(sampleHead(), 0, ColorExport::RgbValues);
    EXPECT_TRUE(scanner.checkLibraryFile(here.write("Head.zfl", text)));
    // Checking must not rewrite the file in the other format, so the bytes are compared.
    EXPECT_EQ(here.read("Head.zfl"), text);

    CLibZFL head = sampleHead();
    // A single empty channel name is enough to fail the whole file.
    head.modes[0]->channels[0]->name.clear();
    EXPECT_FALSE(scanner.checkLibraryFile(here.write("Head.zfl2", writeZfl2(head))));
    EXPECT_FALSE(scanner.checkLibraryFile(here.path("Missing.zfl2")));
}

} // namespace
} // namespace zephora
