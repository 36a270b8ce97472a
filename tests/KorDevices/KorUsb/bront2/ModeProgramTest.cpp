/*
 * Checks the two encodings that ModeProgram writes into a byte record, one for button settings and
 * one for key settings. The first test sends many ButtonSettings through encoder and decoder and
 * compares the fields; the second compares chosen bytes with literal values. The program works
 * directly on the vector's memory, so the vector has to outlive it, and the tests can look at the
 * bytes without asking the program.
 */
#include "KorDevices/KorUsb/bront2/ModeProgram.h"

#include <gtest/gtest.h>

#include <numeric>
#include <tuple>

namespace {

using Bytes = std::vector<std::uint8_t>;

auto fieldsOf(const ButtonSettings& s)
{
    return std::make_tuple(s.onOffButton, s.changeModeButton, s.enabledModes(), s.switchOnMode, s.powerUpMode);
}

// With these gestures: every set of modes, every switch-on mode and every power-up mode that the choices offer.
std::vector<ButtonSettings> everySetting(Gesture onOff, Gesture changeMode)
{
    std::vector<ButtonSettings> all;
    // Each of the three low bits stands for one play mode, so 5 enables the first and the third.
    // Counting from 1 leaves out the set without any mode.
    for (int modes = 1; modes < 8; ++modes) {
        ButtonSettings settings{onOff, changeMode, bool(modes & 1), bool(modes & 2), bool(modes & 4)};
        for (const PlayMode switchOn : settings.switchOnChoices()) {
            settings.switchOnMode = switchOn;
            // The choices are asked for after switchOnMode is set, so they may depend on it.
            for (const PlayMode powerUp : settings.powerUpChoices()) {
                settings.powerUpMode = powerUp;
                all.push_back(settings);
            }
        }
    }
    return all;
}

TEST(ModeProgram, DecodingGivesBackWhatWasEncoded)
{
    const auto gestures = {Gesture::ShortTouch, Gesture::TouchAndHold, Gesture::Disabled};
    // The record is not cleared between encodings, so each one has to overwrite what the one
    // before it left. The filler shows at the end which bytes no encoding touched.
    Bytes record(ModeProgram::kSize, 0x55);
    ModeProgram program(record.data());
    for (const Gesture onOff : gestures)
        for (const Gesture changeMode : gestures)
            for (const ButtonSettings& settings : everySetting(onOff, changeMode)) {
                // One gesture cannot serve both functions, but both may be Disabled at once.
                const bool clash = onOff == changeMode && onOff != Gesture::Disabled;
                // A single mode, and only that, has no gesture to change it.
                if (clash || (settings.enabledModes().size() == 1) != (changeMode == Gesture::Disabled)) continue;
                // The port function is encoded but is not among the compared fields, so decoding
                // must give the same settings for each port.
                for (int port = 0; port <= 6; ++port) {
                    program.encodeButtonSettings(settings, static_cast<PortFunction>(port));
                    ButtonSettings decoded;
                    program.decodeButtonSettings(decoded);
                    ASSERT_EQ(fieldsOf(decoded), fieldsOf(settings));
                }
            }
    for (const Gesture off : {Gesture::TouchAndHold, Gesture::Disabled})
        for (const ButtonSettings& settings : everySetting(off, Gesture::ShortTouch)) {
            program.encodeKeySettings(settings);
            ButtonSettings decoded;
            program.decodeKeySettings(decoded);
            ASSERT_EQ(fieldsOf(decoded), fieldsOf(settings));
        }
    for (const std::size_t kept : {180, 181, 186, 187})
        EXPECT_EQ(record[kept], 0x55);
}

// A round trip cannot notice an encoder and a decoder that agree on a wrong layout; literal bytes
// can.
TEST(ModeProgram, WritesTheBytesThatTheFirmwareReads)
{
    ButtonSettings settings;
    settings.setOnOffButton(Gesture::ShortTouch);
    settings.switchOnMode = PlayMode::Scene;
    settings.powerUpMode = PlayMode::OffNextScene;
    Bytes record(ModeProgram::kSize);
    ModeProgram program(record.data());
    const auto at = [&](std::size_t offset, std::size_t size) {
        return Bytes(&record[offset], &record[offset + size]);
    };

    program.encodeButtonSettings(settings, PortFunction::Disabled);
    EXPECT_EQ(at(0, 7), (Bytes{3, 4, 5, 1, 1, 1, 0xFF}));
    EXPECT_EQ(at(20, 7), (Bytes{2, 0, 1, 0, 1, 2, 0xFF}));
    EXPECT_EQ(at(40, 6), (Bytes{0, 1, 2, 1, 1, 1}));
    // With the port disabled, entry n of this table holds n itself.
    Bytes unchanged(20);
    std::iota(unchanged.begin(), unchanged.end(), 0);
    EXPECT_EQ(at(80, 20), unchanged);
    // These are pairs with the low byte first: 0xF4, 1 is 244 + 256 = 500, and 0x20, 3 is 32 + 768
    // = 800.
    EXPECT_EQ(at(100, 8), (Bytes{0xF4, 1, 0x20, 3, 0xF4, 1, 0, 0}));
    EXPECT_EQ(at(140, 6), (Bytes{10, 0, 0x20, 3, 30, 0}));
    EXPECT_EQ(at(182, 4), (Bytes{0x40, 0, 4, 0}));

    program.encodeButtonSettings(settings, PortFunction::TurnOn);
    EXPECT_EQ(at(80, 6), (Bytes{1, 1, 1, 0, 1, 2}));
    program.encodeButtonSettings(settings, PortFunction::TurnOff);
    EXPECT_EQ(at(80, 6), (Bytes{3, 4, 5, 3, 4, 5}));

    settings.dimmerModeEnabled = false;
    program.encodeKeySettings(settings);
    EXPECT_EQ(at(0, 6), (Bytes{0xFF, 2, 1, 1, 1, 1}));
    EXPECT_EQ(at(20, 6), (Bytes{0xFF, 4, 5, 1, 1, 1}));
    EXPECT_EQ(at(182, 2), (Bytes{4, 0}));
}

} // namespace
