/*
 * Checks how the Bront2 wall panels keep their settings in the parameter block, after the shared
 * `EveryUsbModel` suite has run on the table below. The models store the same settings at
 * different offsets, so several tests go through `kLayouts` and compare bytes after a commit. The
 * fixture helpers work with the texts a user sees, and `word` reads what the hardware holds. The
 * fixture is a settings listener too, which lets a test see the order in which settings change
 * each other.
 */
#include "tests/KorDevices/EveryUsbModel.h"

#include "runtime/VAK_ByteOrder.h"
#include "simulators/SimulatedBront2.h"

#include <algorithm>

namespace {

using Bytes = std::vector<std::uint8_t>;
using Texts = std::vector<std::string>;

const UsbModelCase kModels[] = {
    {"Bront2A", "KOR:BRONT2:400123", {4, 5, 15}, 1, 128, 15, UsbModelCase::AlwaysWithRestart, 13052},
    {"Bront2B", "KOR:BRONT2B:450123", {4, 5, 15}, 1, 512, 11, UsbModelCase::AlwaysWithRestart, 26196},
    {"Bront2C", "KOR:BRONT2C:454123", {4, 5, 15}, 1, 128, 14, UsbModelCase::ChangesOnly, 23160},
};
INSTANTIATE_TEST_SUITE_P(Bront2, EveryUsbModel, testing::ValuesIn(kModels), testing::PrintToStringParamName());

// Offsets in the parameter block, apart from `sceneCount`, the number of scenes offered as
// choices. The words for modes and starting scene lie at fixed distances from `program`: for
// Bront2A, 102 + 184 gives 286 for the mode after power up.
const struct
{
    const char* model;
    std::size_t powerUpScene, dimmerRange, sceneValues, program, sceneCount;
} kLayouts[] = {{"Bront2A", 88, 97, 99, 102, 24}, {"Bront2B", 84, 91, 93, 98, 99}, {"Bront2C", 84, 91, 93, 96, 24}};

class Bront2 : public UsbBench, public VAK_SettingItem::Listener
{
protected:
    static std::string textOf(const VAK_Variant& value)
    {
        return value.getType() == VAK_VariantType::Named ? value.toNamedVariant().getName() : value.toString();
    }
    std::string valueOf(const std::string& name) { return textOf(item(name).getValue()); }
    Texts choicesOf(const std::string& name)
    {
        Texts texts;
        for (const VAK_Variant& choice : item(name).getChoices())
            texts.push_back(textOf(choice));
        return texts;
    }
    // Sets a setting by the text of its choice. A text that is not offered makes `at` throw, since
    // `find` then returns the end, so a misspelt choice can't pass unnoticed.
    void choose(const std::string& name, const std::string& text)
    {
        const Texts texts = choicesOf(name);
        const VAK_Variant choice =
            item(name).getChoices().at(std::find(texts.begin(), texts.end(), text) - texts.begin());
        item(name).setValue(choice, true);
    }
    // Reads two bytes of the hardware's block, low byte first.
    std::uint64_t word(std::size_t offset) { return readLowByteFirst(&hardware->parameters[offset], 2); }

    void valueChanged(VAK_SettingItem* changed, const VAK_Variant& value) override
    {
        heard.push_back(changed->getName() + "=" + textOf(value));
    }
    void rangeChanged(VAK_SettingItem*, const VAK_Variant&, const VAK_Variant&) override {}
    void enabledChanged(VAK_SettingItem*, bool) override {}
    void choicesChanged(VAK_SettingItem*, const std::vector<VAK_Variant>&) override {}
    void itemRemoved(VAK_SettingItem*) override {}
    void TearDown() override { bus.reset(); } // while this listener lives

    Texts heard;
};

TEST_F(Bront2, KeepsItsSettingsWhereItsFirmwareReadsThem)
{
    for (const auto& layout : kLayouts) {
        SCOPED_TRACE(layout.model);
        ASSERT_TRUE(plugAndOpen(layout.model));
        EXPECT_EQ(choicesOf("Starting Scene After Power Up").size(), layout.sceneCount);
        choose("Starting Scene After Power Up", "3");
        // A value that is not among the choices is ignored, so scene 3 from the line before
        // remains.
        item("Starting Scene After Power Up").setValue("no such scene", true);
        choose("Starting Scene After Switch On", "last Scene played");
        item("Range").setValue(1, true);
        item("Color/Dimmer").setValue(2, true);
        item("Dimmer Mode").setValue(false, true);
        choose("Default Mode After Switch On", "Color");
        choose("Default Mode After Power Up", "Off (next Color)");
        ASSERT_TRUE(device->commitSettings());

        // Scenes are stored counted from 0, so scene 3 is 2. "last Scene played" has no number and
        // is stored as 0xFFFF.
        EXPECT_EQ(word(layout.powerUpScene), 2u);
        EXPECT_EQ(hardware->parameters[layout.dimmerRange], 1);
        EXPECT_EQ(hardware->parameters[layout.sceneValues], 2);
        EXPECT_EQ(word(layout.program + 182), 4u);
        EXPECT_EQ(word(layout.program + 184), 5u);
        EXPECT_EQ(word(layout.program + 186), 0xFFFFu);

        ASSERT_TRUE(plugAndOpen(hardware)); // a device object that knows nothing
        EXPECT_EQ(valueOf("Default Mode After Switch On"), "Color");
        // The choices have to be worked out from the stored program. Dimmer is missing because its
        // mode was switched off before the commit.
        EXPECT_EQ(choicesOf("Default Mode After Power Up"), (Texts{"Scene", "Color", "Off (next Color)"}));
        EXPECT_EQ(valueOf("Starting Scene After Switch On"), "last Scene played");
    }
}

TEST_F(Bront2, AProgramThatIsNotRecognisedSurvivesOtherChanges)
{
    for (const auto& layout : kLayouts) {
        SCOPED_TRACE(layout.model);
        const auto panel = makeSimulatedInterface(layout.model);
        // Overwrites 186 bytes from the start of the program, including the two mode words at 182
        // and 184, with something that matches no program the device object can build.
        std::fill_n(&panel->parameters[layout.program], 186, 0x23);
        Bytes expected = panel->parameters;
        ASSERT_TRUE(plugAndOpen(panel));

        item("Name").setValue("FOYER", true);
        std::copy_n("FOYER", 5, &expected[SimulatedInterface::kNameOffset]);
        choose("Starting Scene After Power Up", "2");
        expected[layout.powerUpScene] = 1;
        ASSERT_TRUE(device->commitSettings());
        // Compares the whole block: only the name and the starting scene may differ, and the
        // unknown program must not be replaced by a newly built one.
        EXPECT_EQ(hardware->parameters, expected);
    }
}

TEST_F(Bront2, ShowsAndKeepsAPowerUpModeThatIsNotAmongTheChoices)
{
    constexpr std::size_t powerUpMode = 286;
    const auto panel = makeSimulatedInterface("Bront2A");
    // 0xFFFF is shown as "last Mode". It has to survive a commit that changes something else, and
    // gives way only when the user picks another mode, here Scene, stored as 1.
    std::fill_n(&panel->parameters[powerUpMode], 2, 0xFF);
    ASSERT_TRUE(plugAndOpen(panel));
    EXPECT_EQ(valueOf("Default Mode After Power Up"), "last Mode");

    choose("Function", "Turn Off (rising edge)");
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(word(powerUpMode), 0xFFFFu);

    choose("Default Mode After Power Up", "Scene");
    ASSERT_TRUE(device->commitSettings());
    EXPECT_EQ(word(powerUpMode), 1u);
}

TEST_F(Bront2, TheGesturesAndModesFollowEachOther)
{
    ASSERT_TRUE(plugAndOpen("Bront2A"));
    for (const char* name : {"ON To OFF", "Change Mode", "Dimmer Mode"})
        item(name).addListener(this);

    choose("Change Mode", "Touch and Hold");
    // The gesture that has to make way changes first and is reported first, before the setting
    // that the user changed.
    EXPECT_EQ(heard, (Texts{"ON To OFF=Short Touch", "Change Mode=Touch and Hold"}));
    EXPECT_TRUE(item("Hold Time").isEnabled());
    item("Hold Time").setValue(750, true);

    choose("Change Mode", "Disabled");
    // Without a way to change the mode only one mode is left, and the settings that depend on a
    // change are disabled.
    EXPECT_EQ(choicesOf("Default Mode After Switch On"), Texts{"Scene"});
    EXPECT_FALSE(item("Hold Time").isEnabled() || item("Scene Mode").isEnabled());
    // Switching one mode on now switches the other off, and the mode after power up follows it.
    item("Dimmer Mode").setValue(true, true);
    EXPECT_EQ(valueOf("Scene Mode"), "false");
    EXPECT_EQ(valueOf("Default Mode After Power Up"), "Dimmer");

    choose("ON To OFF", "Disabled");
    EXPECT_FALSE(item("Default Mode After Switch On").isEnabled() ||
                 item("Starting Scene After Switch On").isEnabled());
    choose("Function", "Turn Off (rising edge)");
    ASSERT_TRUE(device->commitSettings());
    // The hold time is written although its setting is disabled by now.
    EXPECT_EQ(word(282), 750u);
    EXPECT_EQ(word(284), 11u);
    EXPECT_EQ(hardware->parameters[100], 5);
    EXPECT_EQ(Bytes(&hardware->parameters[185], &hardware->parameters[188]), (Bytes{3, 4, 5}));
}

TEST_F(Bront2, WaitsForABusyPanelButNotForEver)
{
    for (const char* model : {"Bront2B", "Bront2C"}) {
        ASSERT_TRUE(plugAndOpen(model));
        auto& panel = static_cast<SimulatedBront2&>(*hardware);
        // One busy answer means two polls: the first finds the panel busy, the second finds it
        // ready.
        panel.busyPolls = 1;
        EXPECT_TRUE(device->setMode(VAK_KorUsbDevice::LiveDmx));
        EXPECT_EQ(takeRequests(), (Texts{"6(2)", "<38(0)", "<38(0)"}));
        panel.busyPolls = 1000;
        EXPECT_FALSE(device->setMode(VAK_KorUsbDevice::LiveDmx));
        EXPECT_EQ(lastError(), VAK_TimeOut);
        // Ends the busy state, so that nothing done with this panel later has to wait for it.
        panel.busyPolls = 0;
    }
}

TEST_F(Bront2, ACommitThatFailsLeavesTheUnplugToTheBus)
{
    ASSERT_TRUE(plugAndOpen("Bront2A"));
    // Shared ownership keeps the channel alive for the last line, whatever the failed commit does
    // to the device.
    const auto channel = device->getUsbTransfert()->shared_from_this();
    hardware->stalledRequests = {SimulatedInterface::ParameterBlock};
    // No setting has been changed, yet this model writes its block at each commit, so the stalled
    // request makes it fail. The expected restart must be taken back then, or the bus would take a
    // real unplug for part of it.
    EXPECT_FALSE(device->commitSettings());
    EXPECT_FALSE(channel->isRestartExpected());
}

} // namespace
