#include "devices/dmx/VAK_DmxUniverse.h"

#include <gtest/gtest.h>

namespace {

struct Universe : VAK_DmxUniverse
{
    explicit Universe(const VAK_DmxCapabilities& capabilities) : VAK_Object("Universe"), VAK_DmxUniverse(capabilities)
    {
    }
    bool sendDmx(const VAK_DmxSecurisedBuffer&) override { return false; }
    unsigned getSize() override { return 512; }
    int getKindCode() override { return 1; }
    bool setMode(int newMode) override
    {
        mode = newMode;
        return true;
    }
    void count(unsigned sent, unsigned skipped)
    {
        frameCount += sent;
        skippedCount += skipped;
    }
};

struct Listener : VAK_DmxInEvent::DmxInEventCallBack
{
    void onDmxIn(VAK_Device*, int universe, int value, const VAK_DmxSecurisedBuffer& frame) override
    {
        EXPECT_EQ(universe, 2);
        EXPECT_EQ(value, 7);
        lastLevel = frame.at(frame.size() - 1);
        source->removeDmxInListener(this);
    }
    VAK_DmxInEvent* source = nullptr;
    int lastLevel = -1;
};

} // namespace

TEST(VAK_DmxUniverse, KnowsItsCapabilities)
{
    Universe output({24, false, true});
    EXPECT_EQ(output.getChannelCount(), 24u);
    EXPECT_TRUE(output.hasCapability(VAK_DmxUniverse::Output));
    for (const unsigned mode : {0, 2, 3, 4})
        EXPECT_FALSE(output.hasCapability(mode)) << mode;
    EXPECT_EQ(Universe({600, true, true}).getChannelCount(), 512u);
    EXPECT_EQ(Universe({}).getChannelCount(), 0u);
}

TEST(VAK_DmxUniverse, CountsDroppedFrames)
{
    Universe universe({512, true, true});
    universe.setMode(VAK_DmxUniverse::Output);
    EXPECT_EQ(universe.getSkipRatio(), 0);
    universe.count(10, 5);
    EXPECT_EQ(universe.getSkipRatio(), 0.5);
    universe.setMode(VAK_DmxUniverse::InputEvents);
    EXPECT_EQ(universe.getSkipRatio(), 5.0 / 15);
    universe.resetFrameCount();
    EXPECT_EQ(universe.getFrameCount(), 0u);
    EXPECT_EQ(universe.getSkippedFrameCount(), 5u);
}

TEST(VAK_DmxUniverse, KeepsTheLastReceivedFrame)
{
    Universe universe({512, true, false});
    VAK_DmxSecurisedBuffer frame(3);
    universe.getDmxIn(frame);
    EXPECT_EQ(frame, VAK_DmxSecurisedBuffer::emptyUniverse());

    Listener listener;
    listener.source = &universe;
    universe.addDmxInListener(&listener);
    const uint8_t levels[] = {1, 2, 3};
    universe.dispatchDmxInBytes(nullptr, 2, 7, levels, 3);
    universe.dispatchDmxInBytes(nullptr, 2, 7, levels, 2);
    EXPECT_EQ(listener.lastLevel, 3) << "a listener that left is not called";
    universe.getDmxIn(frame);
    EXPECT_EQ(frame.size(), 2u);
    EXPECT_EQ(frame[1], 2);
}
