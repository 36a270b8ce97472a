#pragma once

#include "host/network/VAK_HostAddress.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// One Ethernet or wireless adapter of this machine with its first IPv4 address. A value, not locked; the process keeps
// one cached list of them, which any thread may ask for.
class VAK_Network
{
public:
    VAK_Network() = default;
    VAK_Network(std::string name, const VAK_HostAddress& address, const VAK_HostAddress& mask,
                std::vector<std::uint8_t> hardwareAddress = {});

    const std::string& getName() const { return name; }
    const VAK_HostAddress& getAddress() const { return address; }
    const VAK_HostAddress& getMask() const { return mask; }
    const std::vector<std::uint8_t>& getHardwareAddress() const { return hardwareAddress; }

    // The address that reaches every host of this network.
    VAK_HostAddress broadcastAddress() const;
    bool contains(const VAK_HostAddress& host) const;
    bool isLoopback() const;

    // The list as it was first read, or read anew. When the system refuses, the former list stays.
    static std::vector<VAK_Network> getCachedLocalNetWorks(bool refresh = false);
    static std::vector<VAK_Network> getNetworksReaching(const VAK_HostAddress& host);

    // Asks the system; false with the error recorded when it refuses.
    static bool getLocalNetWorks(std::vector<VAK_Network>& networks);

    // A working connection to a local network, and one to the world beyond it.
    static bool isNetworkAlive();
    static bool isWanAlive();

    // Puts a list in the place of the system's adapters, so that tests and simulators can use the loopback network;
    // without one the system is asked again.
    static void setLocalNetWorks(const std::optional<std::vector<VAK_Network>>& networks);

private:
    std::string name;
    VAK_HostAddress address;
    VAK_HostAddress mask;
    std::vector<std::uint8_t> hardwareAddress;
};

// The mask of the local network that reaches the host. The ranges that Art-Net reserves, 2.0.0.0/8 and 10.0.0.0/8,
// count as reachable without one; for any other host the empty address.
VAK_HostAddress getNetworkMaskForAdress(const VAK_HostAddress& host);
