#include "tests/KorDevices/KorNet/NetBench.h"
#include "tests/KorDevices/LooseCable.h"

namespace {

class LooseNetCableTest : public NetBench, protected LooseCable, public testing::WithParamInterface<const char*>
{
protected:
    LooseNetCableTest() : NetBench(20) {}

    void pullAtRequest(int number) override { hardware->state()->requestsUntilCut = number; }
    bool isPulled() override { return hardware->state()->silent; }
    bool holdCable() override
    {
        auto state = hardware->state();
        state->requestsUntilCut = -1;
        return state->silent;
    }
    // In the same place the link outlives the gap, and the interface gets what was sent meanwhile.
    void plugIn(bool elsewhere) override
    {
        if (elsewhere) hardware->moveTo(++place);
        hardware->state()->silent = false;
        if (elsewhere) hardware->announce(); // the bus would find it with its next poll
    }
    bool playsAgain() override { return playFrame(); }
    Storage readStorage() override
    {
        const SimulatedEthernet::State state = hardware->snapshot();
        return {state.name, state.files, state.image};
    }

    std::uint8_t place = 2;
};

// One for each way in which the models use the link.
INSTANTIATE_TEST_SUITE_P(Ethernet, LooseNetCableTest, testing::Values("Lnk1", "Kavel7BNet", "Kavel7CNet"),
                         [](const auto& info) { return std::string(info.param); });

TEST_P(LooseNetCableTest, PlaysAgainAfterItFellOut)
{
    ASSERT_TRUE(plugAndOpen(GetParam()));
    reconnect(*device);
    testMemory(*device);
    writeShows(*device);
    // The others take no settings over Ethernet.
    if (GetParam() == std::string("Lnk1")) commitSettings(*device);
}

} // namespace
