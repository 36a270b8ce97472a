#include "KorDevices/KorNet/protocol/KorNetProtocol.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>

namespace {

using namespace KorNet;

Bytes tagged(const char* tag, const Bytes& rest, std::size_t size = 0)
{
    Bytes bytes(std::max(size, 8 + rest.size()));
    std::copy(rest.begin(), rest.end(), std::copy_n(tag, 8, bytes.begin()));
    return bytes;
}

TEST(KorNetProtocol, BuildsDatagramsByteForByte)
{
    EXPECT_EQ(makePoll(Family::Bront1), tagged("Bront_U1", {0, 0, 8, 0, 0, 0}));
    EXPECT_EQ(makeConnectRequest(Family::Kavel7B, 0xC0A8010A, 2430),
              tagged("Kavel_7B", {7, 0, 0xA8, 0xC0, 0x0A, 0x01, 0x7E, 0x09}));

    const Bytes levels(600, 9);
    const auto bytesOf = [](const DmxDatagram& datagram) {
        return Bytes(datagram.bytes.begin(), datagram.bytes.begin() + datagram.size);
    };
    EXPECT_EQ(bytesOf(makeDmxOut(Family::Kavel7C, 2, levels.data(), 2)),
              tagged("Kavel_7C", {23, 0, 0, 0, 2, 0, 2, 0, 9, 9}, 528));
    EXPECT_EQ(bytesOf(makeLnk1DmxOut(0x0102, levels.data(), 1)), tagged("Corvane_", {20, 0, 2, 1, 1, 0, 9}, 526));
    EXPECT_EQ(numberAt(bytesOf(makeDmxOut(Family::Bront3A, 0, levels.data(), levels.size())), 14, 2), 512u);
}

TEST(KorNetProtocol, ReadsEachFormOfAnAnswer)
{
    struct Case
    {
        std::uint8_t command;
        std::size_t size;
        std::uint32_t serialNumber, memoryUnits, protocolVersion;
        bool busy;
    };
    // Each byte of the datagram is its own offset.
    for (const Case& expected :
         {Case{201, 56, 0x27262524, 0x31302F2E, 0x37363534, true}, Case{201, 55, 0x27262524, 0x31302F2E, 0, true},
          Case{201, 51, 0x27262524, 0x31302F2E, 0, true}, Case{1, 42, 0x2120, 0x2928, 0, false},
          Case{1, 56, 0x2120, 0x2928, 0, false}}) {
        Bytes datagram(56);
        std::iota(datagram.begin(), datagram.end(), 0);
        putText(datagram, 0, 30, std::string("Bront_3A") + char(expected.command) + "-TENLETTERSpass");
        putNumber(datagram, 30, 2, 123);
        datagram[50] = 1;
        datagram.resize(expected.size);

        const std::optional<Answer> answer = readAnswer(datagram);
        ASSERT_TRUE(answer) << expected.size;
        EXPECT_EQ(answer->family, Family::Bront3A);
        EXPECT_EQ(answer->name, "TENLETTERS");
        EXPECT_EQ(answer->password, "pass");
        EXPECT_EQ(answer->firmwareVersion, 0x0123);
        EXPECT_EQ(answer->serialNumber, expected.serialNumber);
        EXPECT_EQ(answer->memoryUnits, expected.memoryUnits);
        EXPECT_EQ(answer->protocolVersion, expected.protocolVersion);
        EXPECT_EQ(answer->busy, expected.busy);
    }
    for (const Bytes& other : {tagged("Bront_3A", {201}, 50), tagged("Bront_3A", {1}, 41), tagged("Bront_3A", {2}, 56),
                               tagged("Bront_3B", {201}, 56), Bytes()})
        EXPECT_FALSE(readAnswer(other));
}

} // namespace
