// The fixtures that ship with the program, as the build leaves them beside it.
#include "Core/library/CZFLFixture.h"

#include <QDirIterator>

#include <gtest/gtest.h>

namespace {

// A relative path, so the test has to run in the directory that holds Zephora.
const QString kLibrary = QStringLiteral("Zephora/Generic");

// Walks the presets in order, with next as the level at which the following band has to start. A
// band that ends at 9 demands a start at 10.
void checkPresets(const CZFLChannel& channel, int beamOpening)
{
    int next = 0;
    for (int i = 0; i < channel.GetNbPreset(); ++i) {
        const CZFLPreset& preset = *channel.GetPreset(i);
        SCOPED_TRACE(preset.name.toStdString());
        // Position 0 begins a new row of bands, which counts from level 0 again.
        if (preset.position == 0) next = 0;
        EXPECT_EQ(preset.dmxStart, next) << "bands leave no level out";
        EXPECT_TRUE(preset.ContainsLevel(preset.dmxDefault));
        EXPECT_EQ(preset.GetIcoImage().isNull(), preset.type == CZFLPreset::Color) << preset.icon.toStdString();
        // A target number and the channel it was resolved to must be present together or absent
        // together.
        EXPECT_EQ(preset.target >= 0, preset.targetChannel != nullptr);
        if (preset.type == CZFLPreset::Zoom) {
            EXPECT_LE(preset.paramMax, beamOpening);
        }
        next = preset.dmxEnd + 1;
    }
    if (channel.IsPresetChannel()) {
        // The last band ended at 255.
        EXPECT_EQ(next, 256);
    }
}

TEST(ShippedLibrary, IsWhole)
{
    int count = 0;
    for (QDirIterator files(kLibrary, {"*.zfl2"}, QDir::Files); files.hasNext(); ++count) {
        CZFLFixture fixture(files.next());
        SCOPED_TRACE(fixture.GetName().toStdString());
        ASSERT_GT(fixture.GetNbMode(), 0);
        const QString icon = fixture.GetProperties().icon;
        EXPECT_FALSE(QImage(QString(icon).replace('\\', '/')).isNull()) << icon.toStdString();
        for (int mode = 0; mode < fixture.GetNbMode(); ++mode) {
            // The channels read below are those of the chosen mode.
            fixture.SetMode(mode);
            for (int i = 0; i < fixture.GetNbChannel(); ++i) {
                const CZFLChannel& channel = *fixture.GetChannel(i);
                SCOPED_TRACE(channel.GetName().toStdString());
                EXPECT_FALSE(channel.GetName().isEmpty());
                if (channel.Is16BitPart()) {
                    EXPECT_EQ(channel.GetPairChannel()->GetPairChannel(), &channel);
                }
                checkPresets(channel, fixture.GetProperties().beamOpening);
            }
        }
    }
    // Without this, an empty or misplaced folder would pass, as the loop would not run at all.
    EXPECT_GE(count, 14);
}

} // namespace
