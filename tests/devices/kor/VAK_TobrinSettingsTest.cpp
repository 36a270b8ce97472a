/*
 * Checks how the choice of the default infrared file is held back until commitIrFile() writes it
 * to the device's file store. The simulator's hasFileStore and diskFull make the write fail, and
 * its files map shows what arrived.
 */
#include "devices/kor/VAK_TobrinSettings.h"

#include "devices/kor/VAK_MakerData.h"
#include "runtime/VAK_Error.h"
#include "tests/devices/kor/SimulatedKorDevice.h"

#include <gtest/gtest.h>

namespace {

class VAK_TobrinSettingsTest : public testing::Test
{
protected:
    // The switch is static and would outlast the test, so TearDown() turns it off again.
    void SetUp() override { VAK_MakerData::acceptStandIns(true); }
    void TearDown() override { VAK_MakerData::acceptStandIns(false); }

    SimulatedKorDevice device;
    VAK_TobrinSettings settings{&device};
    bool changed = false;
};

TEST_F(VAK_TobrinSettingsTest, ChoiceOfTheInfraredFileWaitsUntilItIsWritten)
{
    EXPECT_FALSE(settings.isDefaultIrFileInstalled());
    settings.setDefaultIrFile(true);
    // A pending choice is already reported as installed, although nothing has been written.
    EXPECT_TRUE(settings.isDefaultIrFileInstalled());

    device.hasFileStore = false;
    EXPECT_FALSE(settings.commitIrFile(changed));
    EXPECT_EQ(lastError(), VAK_InternalError);
    device.hasFileStore = true;
    device.diskFull = true;
    EXPECT_FALSE(settings.commitIrFile(changed));
    // Neither failed commit sets the flag or forgets the choice, so the third attempt can still
    // write the file.
    EXPECT_FALSE(changed);
    device.diskFull = false;
    EXPECT_TRUE(settings.commitIrFile(changed));
    EXPECT_TRUE(changed);
    EXPECT_EQ(device.files["ir.ini"].size(), 1353u);
    EXPECT_TRUE(settings.isDefaultIrFileInstalled());

    // One flipped bit with the size unchanged: the installed file is compared by content.
    device.files["ir.ini"].back() ^= 1;
    EXPECT_FALSE(settings.isDefaultIrFileInstalled());
}

TEST_F(VAK_TobrinSettingsTest, CustomFileStaysAsItIs)
{
    device.files["ir.ini"] = {1, 2, 3};
    settings.setDefaultIrFile(false);
    EXPECT_TRUE(settings.commitIrFile(changed));
    EXPECT_FALSE(changed);
    EXPECT_EQ(device.files["ir.ini"].size(), 3u);
}

TEST_F(VAK_TobrinSettingsTest, RealInterfaceIsNeverGivenTheStandIn)
{
    VAK_MakerData::acceptStandIns(false);
    settings.setDefaultIrFile(true);
    EXPECT_FALSE(settings.commitIrFile(changed));
    EXPECT_EQ(lastError(), VAK_MakerDataMissing);
    EXPECT_TRUE(device.files.empty());
    // Unlike a failed write, this refusal drops the choice, so a second commit has nothing to do
    // and succeeds.
    EXPECT_TRUE(settings.commitIrFile(changed)) << "the next commits have other things to write";
}

TEST_F(VAK_TobrinSettingsTest, ChoicesAreNamed)
{
    EXPECT_EQ(VAK_TobrinSettings::getIrModeChoices().size(), 3u);
    EXPECT_EQ(VAK_TobrinSettings::getPagesPriorityChoice(1).toNamedVariant().getName(), "Alphabetic (A > B)");
    // Three modes exist, numbered from 0, so 3 is just past the last.
    EXPECT_FALSE(VAK_TobrinSettings::getIrModeChoice(3).toNamedVariant().isValid());
}

} // namespace
