#include "cryptography/VAK_UsbKorEccCryptography.h"

#include "devices/kor/VAK_UsbRequests.h"
#include "runtime/VAK_Error.h"

#include <cstring>
#include <numeric>
#include <vector>

#include <gtest/gtest.h>

namespace {

// The interface's side of the agreement: it knows the private number of its model's key and counts the key stream
// along.
class SimulatedInterface : public VAK_UsbRequests
{
public:
    SimulatedInterface()
    {
        p256MakeKeyPair(modelPoint, modelNumber);
        p256MakeKeyPair(freshPoint, freshNumber);
        p256Compress(modelKey, modelPoint);
    }

    std::vector<std::uint8_t> decipher(std::vector<std::uint8_t> frame)
    {
        for (std::size_t i = 0; i + 4 <= frame.size(); i += 4) {
            std::uint32_t word;
            std::memcpy(&word, &frame[i], 4);
            word ^= keyStream.next();
            std::memcpy(&frame[i], &word, 4);
        }
        return frame;
    }

    bool checkTransferReady(bool) override { return true; }
    void handleUsbError(std::int32_t) override {}
    bool onKeyExchanged() override { return true; }

    bool readControlTransfert(const VAK_UsbControlRequest& request) override
    {
        EXPECT_TRUE(request.request == 33 && request.index == 1 && request.length == 1);
        ++stateReads;
        *static_cast<std::uint8_t*>(request.data) = state;
        return !unplugged;
    }
    bool writeControlTransfert(const VAK_UsbControlRequest& request) override
    {
        EXPECT_TRUE(request.request == 33 && request.index == 1 && request.length == 1);
        if (state == 3 && obeys) state = 4;
        return true;
    }
    bool readControlData(std::uint8_t, std::uint16_t index, std::uint32_t length, void* buffer) override
    {
        EXPECT_TRUE(index == 0 && length == 64);
        std::memcpy(buffer, &freshPoint, length);
        return true;
    }
    bool writeControlData(std::uint8_t, std::uint16_t index, const void* data, std::uint32_t length,
                          std::uint32_t) override
    {
        EXPECT_TRUE(index == 0 && length == 64);
        P256Point host, withModel, withFresh;
        std::memcpy(&host, data, length);
        EXPECT_TRUE(p256Multiply(withModel, host, modelNumber) && p256Multiply(withFresh, host, freshNumber));
        IsaacRandom<3>::Words key;
        for (std::size_t i = 0; i < 32; ++i)
            reinterpret_cast<std::uint8_t*>(key.data())[i] = withModel.x[i] ^ withFresh.x[i];
        keyStream.randinit(true, key);
        state = stateAfterExchange;
        return true;
    }

    std::uint8_t state = 1;
    std::uint8_t stateAfterExchange = 3;
    bool obeys = true;
    bool unplugged = false;
    int stateReads = 0;
    P256CompressedKey modelKey;
    P256Point freshPoint;

private:
    P256Point modelPoint;
    P256Number modelNumber, freshNumber;
    IsaacRandom<3> keyStream;
};

class Model : public VAK_UsbKorEccCryptography
{
public:
    explicit Model(SimulatedInterface& device)
        : VAK_Object("Model"), VAK_UsbKorEccCryptography(device), key(device.modelKey)
    {
    }
    const P256CompressedKey& getModelKey() const override { return key; }

private:
    P256CompressedKey key;
};

std::vector<std::uint8_t> frame(std::size_t size)
{
    std::vector<std::uint8_t> levels(size);
    std::iota(levels.begin(), levels.end(), 0);
    return levels;
}

} // namespace

TEST(SessionCipher, TheInterfaceReadsEveryFrame)
{
    SimulatedInterface device;
    Model model(device);
    ASSERT_TRUE(model.negotiateSessionKey());
    for (const std::size_t size : {512, 514, 3, 512}) {
        std::vector<std::uint8_t> sent = frame(size);
        ASSERT_TRUE(model.encrypt(sent));
        EXPECT_EQ(sent == frame(size), size < 4);
        EXPECT_EQ(device.decipher(sent), frame(size));
    }
    EXPECT_EQ(device.stateReads, 4) << "once the key is in force, frames cost no request";
}

TEST(SessionCipher, FramesAreGivenUpUntilTheKeyIsInForce)
{
    SimulatedInterface device;
    device.stateAfterExchange = 1;
    Model model(device);
    ASSERT_TRUE(model.negotiateSessionKey());

    std::vector<std::uint8_t> sent = frame(512);
    const auto refusedWith = [&](int code) {
        createError(VAK_NoError);
        return !model.encrypt(sent) && sent == frame(512) && lastError() == code;
    };
    EXPECT_TRUE(refusedWith(VAK_TryAgain));
    device.obeys = false;
    device.state = 3;
    EXPECT_TRUE(refusedWith(VAK_TryAgain));
    device.unplugged = true;
    EXPECT_TRUE(refusedWith(VAK_NoError)) << "the transfer's own error is what counts";

    device.unplugged = false;
    device.obeys = true;
    ASSERT_TRUE(model.encrypt(sent));
    EXPECT_EQ(device.decipher(sent), frame(512)) << "no refused frame has moved the key stream";
}

TEST(SessionCipher, RefusesADeviceThatIsNotReadyOrLies)
{
    SimulatedInterface device;
    Model model(device);
    for (const int state : {0, 2}) {
        device.state = static_cast<std::uint8_t>(state);
        EXPECT_FALSE(model.negotiateSessionKey());
        EXPECT_EQ(lastError(), VAK_TryAgain);
        EXPECT_EQ(device.state, state) << "nothing was exchanged";
    }
    device.state = 1;
    device.freshPoint.x[7] ^= 1;
    EXPECT_FALSE(model.negotiateSessionKey());
    EXPECT_EQ(lastError(), VAK_CommunicationError);
}

namespace {

struct HandMovedTimer
{
    static inline std::uint64_t seconds = 0;
    void restart() { seconds = 0; }
    std::uint64_t elapsedSeconds() const { return seconds; }
};

} // namespace

TEST(SessionCipher, TakesASilentDeviceAtItsWordAfterAMinute)
{
    for (const int state : {0, 1, 2, -1}) {
        KeySession<3, HandMovedTimer> session;
        session.begin({}, state);
        const auto ready = [&] {
            return session.isSessionReady([state] { return state; }, [] { FAIL() << "nobody waits for a go-ahead"; });
        };
        HandMovedTimer::seconds = 60;
        EXPECT_FALSE(ready());
        HandMovedTimer::seconds = 61;
        EXPECT_TRUE(ready());
    }
}
