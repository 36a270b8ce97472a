#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <netinet/in.h>

class VAK_WString;

// An IPv4 host address, or none. IPv6 exists only as a family: such an address is told apart, never compared or
// printed. A value, not locked.
class VAK_HostAddress
{
public:
    VAK_HostAddress() = default;
    VAK_HostAddress(std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint8_t d) { set(a, b, c, d); }
    // The first byte of the dotted form is the most significant one.
    explicit VAK_HostAddress(std::uint32_t number) { set(number); }

    void set(std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint8_t d);
    void set(std::uint32_t number);

    bool isIPv4() const { return address.sin_family == AF_INET; }
    bool isIPv6() const { return address.sin_family == AF_INET6; }
    bool isValid() const { return isIPv4() || isIPv6(); }

    std::uint32_t toIPv4Address() const;
    // "Invalid Adress" without an address.
    std::string toString() const;

    // Only two IPv4 addresses are ever equal or in order.
    bool operator==(const VAK_HostAddress& other) const;
    bool operator!=(const VAK_HostAddress& other) const;
    bool operator<(const VAK_HostAddress& other) const;

    // One of this machine's own, by the cached list of local networks.
    bool isLocalAddress() const;

    static const VAK_HostAddress& broadcastAddress(); // 255.255.255.255
    static const VAK_HostAddress& nullAddress();

    // The first address of a host name or dotted text; the empty address with the error recorded when there is none.
    static VAK_HostAddress getHostByName(const std::string& name);
    static VAK_HostAddress getHostByName(const VAK_WString& name);
    static std::vector<VAK_HostAddress> getHostsByName(const std::string& name);

    // The system's form, with port 0.
    const sockaddr_in& sockAddr() const { return address; }
    void setSockAddr(const sockaddr_in& systemAddress);

private:
    bool comparable(const VAK_HostAddress& other) const;

    sockaddr_in address{};
};
