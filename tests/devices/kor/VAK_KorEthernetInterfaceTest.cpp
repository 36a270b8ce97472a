/*
 * Checks that the Ethernet configuration of a KOR device is stored and read through the device's
 * setting items. The fixture opens a simulated device and attaches a minimal port to it; each test
 * then decides through onBuildSettings which items exist. Writing a configuration fills those
 * items and commits them, and reading collects it from them again.
 */
#include "devices/kor/VAK_KorEthernetInterface.h"

#include "runtime/VAK_Error.h"
#include "tests/devices/kor/SimulatedKorDevice.h"

#include <gtest/gtest.h>

namespace {

class Port : public VAK_KorEthernetInterface
{
public:
    // VAK_Object is a virtual base, so the most derived class has to construct it itself.
    explicit Port(VAK_KorDevice* device) : VAK_Object("Port"), VAK_KorEthernetInterface(device) {}
    VAK_HostAddress getIpAddress() override { return VAK_HostAddress::nullAddress(); }
    VAK_HostAddress getNetworkMask() override { return VAK_HostAddress::nullAddress(); }
    bool getMacAddress(std::vector<unsigned char>&) override { return false; }
    bool locateOnNetwork(std::uint64_t*) override { return false; }
};

class VAK_KorEthernetInterfaceTest : public testing::Test
{
protected:
    void SetUp() override { ASSERT_TRUE(device.open(true)); }

    SimulatedKorDevice device;
    // Declared after device, so the device exists before the port points to it and is destroyed
    // after it.
    Port port{&device};
    const VAK_EthernetInterface::Configuration fixed{
        true, false, {192, 168, 1, 5}, {255, 255, 255, 0}, {192, 168, 1, 1}};
};

TEST_F(VAK_KorEthernetInterfaceTest, ConfigurationGoesThroughTheSettings)
{
    device.onBuildSettings = [this] { port.buildSettings(false); };
    ASSERT_TRUE(port.setConfiguration(fixed));
    EXPECT_EQ(device.writes, 1);
    EXPECT_EQ(device.values[VAK_KorEthernetInterface::AddressItem].toUInt(), 0xC0A80105u);

    VAK_EthernetInterface::Configuration read;
    ASSERT_TRUE(port.getConfiguration(read));
    EXPECT_TRUE(read.enabled);
    EXPECT_EQ(read.gateway, fixed.gateway);
    EXPECT_FALSE(port.hasMac());
    EXPECT_FALSE(port.setMac({1, 2, 3, 4, 5, 6}));

    VAK_EthernetInterface::Configuration incomplete = fixed;
    incomplete.mask = VAK_HostAddress();
    incomplete.dhcp = true;
    incomplete.address.set(10, 0, 0, 9);
    EXPECT_FALSE(port.setConfiguration(incomplete));
    EXPECT_EQ(lastError(), VAK_NotSupported);
    ASSERT_TRUE(port.getConfiguration(read));
    EXPECT_FALSE(read.dhcp);
    EXPECT_EQ(read.address, fixed.address);
}

TEST_F(VAK_KorEthernetInterfaceTest, OnlyAddressAndMaskAreRequired)
{
    device.onBuildSettings = [this] {
        for (int id : {VAK_KorEthernetInterface::AddressItem, VAK_KorEthernetInterface::MaskItem})
            device.addSettingItem(new VAK_SettingItem(id, &device, "Ethernet", "", "", VAK_VariantType::UInt));
    };
    ASSERT_TRUE(port.setConfiguration(fixed));
    VAK_EthernetInterface::Configuration read;
    // No gateway item exists here, so getConfiguration() must leave this preset value alone, while
    // address and mask come from their items. For the same reason, setConfiguration() above
    // succeeds although the gateway it was given has no place to go.
    read.gateway.set(10, 0, 0, 1);
    ASSERT_TRUE(port.getConfiguration(read));
    EXPECT_EQ(read.address, fixed.address);
    EXPECT_EQ(read.gateway, VAK_HostAddress(10, 0, 0, 1));
    EXPECT_FALSE(port.getCapabilities().canBeDisabled);
    EXPECT_TRUE(port.canSetAddress());
}

} // namespace
