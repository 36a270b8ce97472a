#include "host/network/VAK_HostAddress.h"

#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Object.h"
#include "runtime/VAK_WString.h"

#include <algorithm>
#include <memory>

#include <arpa/inet.h>
#include <netdb.h>

namespace {

constexpr int kHostNotFound = 11001; // the system error of a name that nobody knows

std::vector<VAK_HostAddress> resolve(const std::string& name)
{
    addrinfo wanted{};
    wanted.ai_family = AF_INET;
    wanted.ai_socktype = SOCK_DGRAM; // one answer for each address, not one for each kind of socket
    addrinfo* answers = nullptr;
    const int result = getaddrinfo(name.c_str(), nullptr, &wanted, &answers);
    if (result != 0) {
        setSystemError(result == EAI_SYSTEM ? -1 : kHostNotFound);
        return {};
    }
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> owner(answers, freeaddrinfo);
    std::vector<VAK_HostAddress> addresses;
    for (const addrinfo* answer = answers; answer; answer = answer->ai_next) {
        addresses.emplace_back();
        addresses.back().setSockAddr(*reinterpret_cast<const sockaddr_in*>(answer->ai_addr));
    }
    return addresses;
}

} // namespace

void VAK_HostAddress::set(std::uint8_t a, std::uint8_t b, std::uint8_t c, std::uint8_t d)
{
    set(std::uint32_t{a} << 24 | std::uint32_t{b} << 16 | std::uint32_t{c} << 8 | d);
}

void VAK_HostAddress::set(std::uint32_t number)
{
    address = {};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(number);
}

void VAK_HostAddress::setSockAddr(const sockaddr_in& systemAddress)
{
    address = systemAddress;
    address.sin_port = 0;
}

std::uint32_t VAK_HostAddress::toIPv4Address() const
{
    return ntohl(address.sin_addr.s_addr);
}

std::string VAK_HostAddress::toString() const
{
    if (!isValid()) return "Invalid Adress";
    char text[INET_ADDRSTRLEN] = "";
    if (isIPv4()) inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
    return text;
}

bool VAK_HostAddress::comparable(const VAK_HostAddress& other) const
{
    if (isIPv4() && other.isIPv4()) return true;
    errorLog() << VAK_Object::getTimeStamp() << "[Erro][VAK_HostAddress]todo IPv6" << std::endl;
    return false;
}

bool VAK_HostAddress::operator==(const VAK_HostAddress& other) const
{
    return comparable(other) && toIPv4Address() == other.toIPv4Address();
}

bool VAK_HostAddress::operator!=(const VAK_HostAddress& other) const
{
    if (isIPv6()) return !(*this == other); // logs that it can't be compared
    return !isIPv4() || !other.isIPv4() || toIPv4Address() != other.toIPv4Address();
}

bool VAK_HostAddress::operator<(const VAK_HostAddress& other) const
{
    return comparable(other) && toIPv4Address() < other.toIPv4Address();
}

bool VAK_HostAddress::isLocalAddress() const
{
    const std::vector<VAK_Network> networks = VAK_Network::getCachedLocalNetWorks();
    return std::any_of(networks.begin(), networks.end(),
                       [this](const VAK_Network& network) { return network.getAddress() == *this; });
}

const VAK_HostAddress& VAK_HostAddress::broadcastAddress()
{
    static const VAK_HostAddress everybody(255, 255, 255, 255);
    return everybody;
}

const VAK_HostAddress& VAK_HostAddress::nullAddress()
{
    static const VAK_HostAddress nobody;
    return nobody;
}

VAK_HostAddress VAK_HostAddress::getHostByName(const std::string& name)
{
    const std::vector<VAK_HostAddress> addresses = resolve(name);
    return addresses.empty() ? VAK_HostAddress() : addresses.front();
}

VAK_HostAddress VAK_HostAddress::getHostByName(const VAK_WString& name)
{
    return getHostByName(name.toUtf8());
}

std::vector<VAK_HostAddress> VAK_HostAddress::getHostsByName(const std::string& name)
{
    VAK_Object log("VAK_HostAddress");
    log.setLogSwitches(true, true, true);
    log.infoStream() << "[Info][VAK_HostAddress::getHostsByName] start name resolution: " << name << std::endl;
    std::vector<VAK_HostAddress> addresses = resolve(name);
    for (std::size_t i = 0; i < addresses.size(); ++i)
        log.infoStream() << i << ") " << addresses[i].toString() << std::endl;
    if (addresses.empty())
        errorLog() << "[Error][VAK_HostAddress::getHostsByName]Could not resolve hostName :" << name << std::endl;
    return addresses;
}
