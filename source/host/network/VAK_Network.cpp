/*
 * Finds this machine's Ethernet-type adapters with their IPv4 addresses and tells which of them
 * reach a given host. Host queries go through one process-wide cached list, guarded by a mutex and
 * filled on demand from the system, or from a replacement list when one has been installed. The
 * two liveness checks bypass the cache: one looks at the adapters' flags, the other at the
 * kernel's routing table. Lists are handed out as copies, so callers work on them without the
 * lock.
 */
#include "host/network/VAK_Network.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Object.h"

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>
#include <mutex>
#include <sstream>

#include <ifaddrs.h>
#include <net/if.h>
#include <net/if_arp.h>
#include <net/route.h>
#include <netpacket/packet.h>

namespace {

// The mutex guards the other three fields. `filled` is separate from `cached` so that an empty
// list counts as read, and so that an outdated list is still there when a new reading fails.
struct Adapters
{
    std::mutex mutex;
    std::vector<VAK_Network> cached;
    bool filled = false;
    std::optional<std::vector<VAK_Network>> replacement;
};

Adapters& adapters()
{
    static auto* shared = new Adapters; // asked by threads that may outlive static objects
    return *shared;
}

// Copies under the lock, so that the caller can walk the list while another thread installs a
// different one.
std::optional<std::vector<VAK_Network>> replacement()
{
    const std::lock_guard<std::mutex> locker(adapters().mutex);
    return adapters().replacement;
}

using SystemAdapters = std::unique_ptr<ifaddrs, decltype(&freeifaddrs)>;

// On failure the result is null. Otherwise it owns the whole system list, and pointers into that
// list are valid only as long as it lives.
SystemAdapters askSystem()
{
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) setSystemError(-1);
    return SystemAdapters(first, freeifaddrs);
}

// The link entry of an Ethernet or wireless adapter; loopback, PPP and tunnels are of other types.
const sockaddr_ll* ethernetLink(const ifaddrs& entry)
{
    // An adapter entry may come without an address, and only the AF_PACKET family has the layout
    // the cast relies on.
    if (!entry.ifa_addr || entry.ifa_addr->sa_family != AF_PACKET) return nullptr;
    const auto* link = reinterpret_cast<const sockaddr_ll*>(entry.ifa_addr);
    return link->sll_hatype == ARPHRD_ETHER ? link : nullptr;
}

VAK_HostAddress hostAddress(const sockaddr* systemAddress)
{
    VAK_HostAddress address;
    if (systemAddress) address.setSockAddr(*reinterpret_cast<const sockaddr_in*>(systemAddress));
    return address;
}

} // namespace

VAK_Network::VAK_Network(std::string name, const VAK_HostAddress& address, const VAK_HostAddress& mask,
                         std::vector<std::uint8_t> hardwareAddress)
    : name(std::move(name)), address(address), mask(mask), hardwareAddress(std::move(hardwareAddress))
{
}

VAK_HostAddress VAK_Network::broadcastAddress() const
{
    if (!address.isIPv4() || !mask.isIPv4()) return {};
    return VAK_HostAddress(address.toIPv4Address() | ~mask.toIPv4Address());
}

bool VAK_Network::contains(const VAK_HostAddress& host) const
{
    return address.isIPv4() && host.isIPv4() &&
           (mask.toIPv4Address() & address.toIPv4Address()) == (mask.toIPv4Address() & host.toIPv4Address());
}

bool VAK_Network::isLoopback() const
{
    return address.isIPv4() && address.toIPv4Address() >> 24 == 127;
}

std::vector<VAK_Network> VAK_Network::getCachedLocalNetWorks(bool refresh)
{
    Adapters& shared = adapters();
    {
        const std::lock_guard<std::mutex> locker(shared.mutex);
        // Only the flag is cleared. The old list stays in place to be returned if the reading
        // below fails, and the next call then tries again.
        if (refresh) shared.filled = false;
        if (shared.filled) return shared.cached;
    }
    // The system is asked without the lock held, which also matters because `getLocalNetWorks`
    // takes the same mutex to look for a replacement; holding it here would deadlock.
    std::vector<VAK_Network> networks;
    const bool read = getLocalNetWorks(networks);
    const std::lock_guard<std::mutex> locker(shared.mutex);
    if (read) {
        shared.cached = std::move(networks);
        shared.filled = true;
    }
    return shared.cached;
}

std::vector<VAK_Network> VAK_Network::getNetworksReaching(const VAK_HostAddress& host)
{
    std::vector<VAK_Network> networks = getCachedLocalNetWorks();
    networks.erase(std::remove_if(networks.begin(), networks.end(),
                                  [&host](const VAK_Network& network) { return !network.contains(host); }),
                   networks.end());
    return networks;
}

bool VAK_Network::getLocalNetWorks(std::vector<VAK_Network>& networks)
{
    if (const auto given = replacement()) {
        networks = *given;
        return true;
    }
    networks.clear();
    const SystemAdapters system = askSystem();
    if (!system) return false;
    // The system lists an adapter's link and IPv4 addresses as separate entries. The outer loop
    // picks the link entries, and the inner one searches from the head for the first IPv4 entry of
    // the same name. Adapters without one are left out.
    for (const ifaddrs* adapter = system.get(); adapter; adapter = adapter->ifa_next) {
        const sockaddr_ll* link = ethernetLink(*adapter);
        if (!link) continue;
        const ifaddrs* entry = system.get();
        while (entry && !(entry->ifa_addr && entry->ifa_addr->sa_family == AF_INET &&
                          std::strcmp(entry->ifa_name, adapter->ifa_name) == 0))
            entry = entry->ifa_next;
        if (!entry) continue;
        const VAK_HostAddress address = hostAddress(entry->ifa_addr);
        if (address.toIPv4Address() == 0) continue;
        networks.emplace_back(adapter->ifa_name, address, hostAddress(entry->ifa_netmask),
                              std::vector<std::uint8_t>(link->sll_addr, link->sll_addr + link->sll_halen));
    }
    return true;
}

bool VAK_Network::isNetworkAlive()
{
    if (const auto given = replacement()) return !given->empty();
    const SystemAdapters system = askSystem();
    // If the system refused, the list is null, the loop does not run and the answer is false.
    for (const ifaddrs* adapter = system.get(); adapter; adapter = adapter->ifa_next)
        if (ethernetLink(*adapter) && (adapter->ifa_flags & IFF_RUNNING)) return true;
    return false;
}

bool VAK_Network::isWanAlive()
{
    std::ifstream routes("/proc/net/route");
    std::string line;
    std::getline(routes, line); // the headings
    while (std::getline(routes, line)) {
        std::istringstream fields(line);
        std::string adapter;
        unsigned destination, gateway, flags, references, uses, metric, mask;
        fields >> adapter >> std::hex >> destination >> gateway >> flags >> references >> uses >> metric >> mask;
        // A default route has destination and mask 0. A line whose fields could not all be read is
        // passed over.
        if (fields && destination == 0 && mask == 0 && (flags & RTF_UP)) return true;
    }
    return false;
}

void VAK_Network::setLocalNetWorks(const std::optional<std::vector<VAK_Network>>& networks)
{
    Adapters& shared = adapters();
    const std::lock_guard<std::mutex> locker(shared.mutex);
    // An empty list inside the optional means a machine without adapters; only an empty optional
    // brings the system back. Clearing `filled` makes the next cached query pick up the change.
    shared.replacement = networks;
    shared.filled = false;
}

VAK_HostAddress getNetworkMaskForAdress(const VAK_HostAddress& host)
{
    const std::vector<VAK_Network> networks = VAK_Network::getNetworksReaching(host);
    if (networks.size() > 1) {
        VAK_Object log("VAK_KorNetBus");
        log.setLogSwitches(true, true, false);
        log.logWarning("[getNetworkMaskForAdress]Many network can reach " + host.toString());
    }
    // With several matches the first in list order wins, after the warning.
    if (!networks.empty()) return networks.front().getMask();

    // The ranges that Art-Net reserves: a node there answers broadcasts from any address.
    const std::uint32_t range = host.toIPv4Address() >> 24;
    if (host.isIPv4() && (range == 2 || range == 10)) return VAK_HostAddress(255, 0, 0, 0);

    errorLog() << VAK_Object::getTimeStamp() << "[Erro][VAK_KorNetBus]Device with host address" << host.toString()
               << "is not reacheable with current network adapter" << std::endl;
    return {};
}
