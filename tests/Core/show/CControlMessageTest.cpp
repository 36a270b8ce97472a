/*
 * Checks how a control message turns MIDI bytes, keyboard input and remote keys into something
 * that can be stored and compared. A message is learned or restored from its key, then compared
 * with one that is played; equality goes by the control and leaves the value out.
 */
#include "Core/show/CControlMessage.h"

#include <gtest/gtest.h>

namespace {

TEST(CControlMessage, KeepsMidiCommandsByStatusAndFirstByte)
{
    CControlMessage played;
    played.setMidiBytes(0x90, 60, 127);
    // Status 0x90 and note 60, which is 0x3C, fill the two upper bytes; the lowest stays 0,
    // because the speed goes into the value.
    EXPECT_EQ(played.getKey(), 0x903C00);
    EXPECT_EQ(played.getValue(), 255);
    played.setMidiBytes(0x90, 60, 64);
    // 127 has to reach the full 255, and on that scale 64 gives 64 * 255 / 127 = 128.
    EXPECT_EQ(played.getValue(), 128);

    CControlMessage stored;
    stored.setMidi(played.getKey());
    EXPECT_EQ(stored, played);
    EXPECT_EQ(stored.getValue(), 0);
    EXPECT_EQ(stored.getSource(), CControlMessage::Midi);
}

// A motor fader sends them, with a fine half that is different in each place.
TEST(CControlMessage, TakesAllPitchBendsOfAChannelForOneControl)
{
    CControlMessage learned;
    CControlMessage played;
    learned.setMidiBytes(0xE1, 0x31, 64);
    played.setMidiBytes(0xE1, 0x02, 127);
    EXPECT_EQ(played, learned);
    EXPECT_EQ(played.getValue(), 255);
    learned.setMidi(0xE13100); // as older shows keep it
    EXPECT_EQ(played, learned);
}

TEST(CControlMessage, ANoteOffLetsGoOfThePad)
{
    CControlMessage pressed;
    CControlMessage released;
    pressed.setMidiBytes(0x93, 60, 100);
    released.setMidiBytes(0x83, 60, 64); // with the speed of the finger
    // Status 0x83 means the same pad as 0x93, and its value is 0 whatever speed comes with it.
    EXPECT_EQ(released, pressed);
    EXPECT_EQ(released.getValue(), 0);
    EXPECT_FALSE(released.isPress());
}

TEST(CControlMessage, RestoresRemoteCommandsFromTheirKey)
{
    // The second key has its top bit set and is negative as an int; its id is still the low three
    // bytes, 1.
    for (int key : {0x02000007, int(0xFF000001)}) {
        CControlMessage message;
        message.setRemoteKey(key);
        EXPECT_EQ(message.getKey(), key);
        EXPECT_EQ(message.id, key & 0xFFFFFF);
    }
}

TEST(CControlMessage, KeepsItsOwnEventWhenItTakesOverAnother)
{
    CControlMessage pressed;
    pressed.setKeyboard("K", 3);
    pressed.event = CControlMessage::Up;
    CControlMessage learned;
    learned.set(pressed);
    // set() takes over the control but not the event, so the Up of the pressed key doesn't come
    // along.
    EXPECT_EQ(learned.getEvent(), CControlMessage::Move);
    EXPECT_EQ(learned.keyText(), "K");

    learned.setKeyboard(QString(), 0);
    EXPECT_EQ(learned, pressed);
    learned.clear();
    EXPECT_TRUE(learned.isNull());
    EXPECT_EQ(learned.keyText(), "");
}

} // namespace
