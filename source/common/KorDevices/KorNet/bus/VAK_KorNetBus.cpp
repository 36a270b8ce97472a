/*
 * Keeps the device list and routes every datagram to it. Answers from listed interfaces refresh
 * their entry at once; the others go to a running search or, without one, to the answer thread.
 * Both ways end in making a device, probing it and inserting it, but an enumeration inserts
 * whatever passes the probe, while a hot-plugged device also needs a listener's consent. Removal
 * goes in two steps: a device leaves the list first and is freed later by deleteDestroyedDevices.
 */
#include "KorDevices/KorNet/bus/VAK_KorNetBus.h"

#include "KorDevices/KorNet/KorNetModels.h"
#include "KorDevices/KorNet/bus/KorNetBusThreads.h"
#include "KorDevices/KorNet/protocol/KorNetTimes.h"
#include "KorDevices/KorNet/session/VAK_KorNetDevice.h"
#include "devices/VAK_VakLibrary.h"
#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>

namespace {

// More than any installation has: whoever forges answers fills the lists no further.
constexpr std::size_t kMostListed = 512;
constexpr std::size_t kMostRefused = 1024;

std::atomic<VAK_KorNetBus*> currentBus{nullptr};

} // namespace

// Polls the networks, and has the answers to itself for as long as it lives.
class VAK_KorNetBus::Search
{
public:
    // The order matters: the lock waits for an earlier search to end, leftovers are thrown away,
    // and collecting is on before the poll goes out, so that no early answer is missed. The clock
    // starts once the lock is held, so the broadcast counts towards the search time but the wait
    // for another search doesn't.
    explicit Search(VAK_KorNetBus& bus) : bus(bus), locker(bus.searchMutex)
    {
        bus.pendingRecords.takeAll();
        bus.collecting = true;
        bus.port.broadcastPoll();
    }
    // Runs before the members are destroyed, so the flag is off before the lock lets the next
    // search in.
    ~Search() { bus.collecting = false; }

    // The next answer. When the time since the start is over, those that have come by then, and then nothing.
    std::optional<KorNetRecord> next(int milliseconds)
    {
        while (!isOver) {
            // The limit counts from the start of the search, not from this call: with a limit of
            // 2000 ms and 1500 gone, it waits at most 500. A take that was woken without a record
            // just leads to another round.
            const std::int64_t left = milliseconds - std::int64_t(currentMicroseconds() - start) / 1000;
            isOver = left <= 0 || bus.isShuttingDown();
            if (isOver)
                rest = bus.pendingRecords.takeAll();
            else if (auto record = bus.pendingRecords.take(static_cast<int>(left)))
                return record;
        }
        if (rest.empty()) return {};
        const KorNetRecord record = rest.front();
        rest.pop_front();
        return record;
    }

    std::uint64_t microsecondsUntil(const KorNetRecord& record) const
    {
        // An answer stamped just before the start gives 0; the plain unsigned difference would
        // wrap round to a huge number.
        return std::max(record.arrival, start) - start;
    }

private:
    VAK_KorNetBus& bus;
    const VAK_MutexLocker locker;
    const std::uint64_t start = currentMicroseconds();
    bool isOver = false;
    std::deque<KorNetRecord> rest;
};

VAK_KorNetBus* VAK_KorNetBus::instance()
{
    if (!currentBus) {
        registerEthernetBus();
        // The result is not needed here, since the constructor of the bus sets currentBus.
        VAK_VakLibrary::instance()->createBus(VAK_EthernetBus);
    }
    return currentBus;
}

VAK_KorNetBus::VAK_KorNetBus()
    : VAK_Object("VAK_KorNetBus"),
      port([this](const KorNet::Bytes& datagram, const VAK_HostAddress& sender) { onDatagram(datagram, sender); }),
      linkServer(port), answerThread(std::make_unique<AnswerThread>(*this)),
      aliveThread(std::make_unique<KorNetAlive>(*this))
{
    // The threads start last, when the members they use have been built.
    currentBus = this;
    answerThread->start();
    aliveThread->start();
}

VAK_KorNetBus::~VAK_KorNetBus()
{
    shutdown();
    VAK_KorNetBus::removeAllDevices();
    VAK_KorNetBus* self = this;
    // Cleared only if it still points to this bus, so a bus made in the meantime stays registered.
    currentBus.compare_exchange_strong(self, nullptr);
}

void VAK_KorNetBus::shutdown()
{
    // Set before the wake-ups, so that a woken search sees it and ends instead of waiting on. The
    // queues remember the wake even if nobody is waiting at that moment.
    shuttingDown = true;
    aliveThread->requestStop();
    answerThread->requestStop();
    newRecords.wake();
    pendingRecords.wake();
    port.shutdown();
    aliveThread->wait();
    answerThread->wait();
    // Taking the mutex waits for a search still running in another thread, which uses the members
    // of the bus.
    const VAK_MutexLocker searchEnded(searchMutex);
}

bool VAK_KorNetBus::enumerate(VAK_KeptFirmware kept)
{
    VAK_MutexLocker locker(*this);
    // Kept also for the devices that the answer thread probes later in offerDevice.
    keptFirmware = kept;
    if (!VAK_Network::isNetworkAlive()) return true;
    // Freeing comes before purging, so the devices purged now stay in memory until a later
    // clean-up, and a caller's old pointer finds them Destroyed.
    deleteDestroyedDevices();
    purgeDevices();
    if (!port.getUdpSocket()) return false;

    Search search(*this);
    std::vector<VAK_HostAddress> checked;
    std::optional<KorNetRecord> record = search.next(KorNet::kShortestSearch);
    if (!record) return true;
    const auto firstAnswerTime = static_cast<int>(search.microsecondsUntil(*record) / 1000);
    // A slow first answer lengthens the search. With limits of 2000 and 7000 ms, a product of 900
    // gives 2000, 3500 stays, and 9000 gives 7000.
    const int window =
        std::clamp(KorNet::kSearchFactor * firstAnswerTime, KorNet::kShortestSearch, KorNet::kLongestSearch);
    for (; record; record = search.next(window))
        checkAnswer(*record, checked);
    return true;
}

bool VAK_KorNetBus::findDevice(std::uint32_t serialNumber, std::uint64_t* microseconds)
{
    if (!VAK_Network::isNetworkAlive()) {
        createError(VAK_NetworkUnreachable);
        return false;
    }
    if (!port.getUdpSocket()) return false;

    // Only the search mutex is taken, not the bus lock, as the list isn't changed. Answers
    // collected here are used for the comparison and then dropped.
    Search search(*this);
    while (const std::optional<KorNetRecord> record = search.next(KorNet::kLongestSearch)) {
        if (record->answer.serialNumber != serialNumber) continue;
        if (microseconds) *microseconds = search.microsecondsUntil(*record);
        return true;
    }
    createError(VAK_TimeOut);
    return false;
}

bool VAK_KorNetBus::checkCallerThread(bool force)
{
    if (force || !port.isReceiveThread()) return true;
    createError(VAK_WrongThread);
    return false;
}

void VAK_KorNetBus::onDatagram(const KorNet::Bytes& datagram, const VAK_HostAddress& sender)
{
    if (const std::optional<KorNet::Answer> answer = KorNet::readAnswer(datagram)) {
        const KorNetRecord record{*answer, sender, currentMicroseconds()};
        const bool listed = refreshDevice(record);
        // Lets the answer thread apply the stored answer now and not only when its pause is over.
        if (listed) newRecords.wake();
        if (collecting)
            pendingRecords.add(record);
        else if (!listed)
            newRecords.add(record);
    } else if (const DevicePointer device = getDeviceBySender(sender)) {
        device->onDeviceDatagram(datagram);
    }
}

bool VAK_KorNetBus::refreshDevice(const KorNetRecord& record)
{
    VAK_MutexLocker locker(listMutex);
    for (Entry& entry : entries) {
        if (!entry.record.answer.isFromSameInterface(record.answer)) continue;
        entry.record = record;
        // Called with the list lock held on the receive thread, so the device may only note the
        // answer; applyPoolAnswer does the rest on the answer thread.
        entry.device->onPoolAnswer(record);
        return true;
    }
    return false;
}

// Lets go of devices that are not in use; those that still answer are found anew.
void VAK_KorNetBus::purgeDevices()
{
    // getDevices returns a copy, so removeDevice can shorten the list during the loop.
    for (const DevicePointer& device : getDevices()) {
        if (!device->tryLock()) continue; // somebody works with it
        if (isUnused(*device)) removeDevice(device);
        device->unlock();
    }
}

// An answer during an enumeration.
void VAK_KorNetBus::checkAnswer(const KorNetRecord& record, std::vector<VAK_HostAddress>& checked)
{
    if (record.answer.family == KorNet::Family::Kavel7C) return; // only offered to the hot-plug listeners
    if (std::find(checked.begin(), checked.end(), record.address) != checked.end()) return;
    // Noted before anything is tried: the poll goes out three times, and a device that failed its
    // probe isn't probed again for a repeated answer.
    checked.push_back(record.address);
    if (!isNew(record.answer) || getDeviceBySender(record.address)) return;

    const DevicePointer device = factoryNetDevice(record);
    if (!device) {
        // Only an address outside the local networks is reported; an unknown serial number is
        // passed over silently.
        if (lastError() == VAK_DeviceDisconnected) reportUnreachable(record);
        return;
    }
    unsigned reason = OtherError;
    if (probeDevice(device.get(), reason, keptFirmware)) insertDevice(record, device);
    // Listeners hear of the device whether or not it passed the probe; the reason tells them
    // which.
    notifyDeviceFound(reason, device->getProductTypeName(), "IP: " + record.address.toString());
}

// An answer at any other time.
void VAK_KorNetBus::offerDevice(const KorNetRecord& record)
{
    // Waits while an enumeration holds the bus lock, so the test below sees what that has just
    // inserted.
    VAK_MutexLocker locker(*this);
    const bool refused = std::any_of(refusedAnswers.begin(), refusedAnswers.end(), [&](const KorNet::Answer& answer) {
        return answer.isFromSameInterface(record.answer);
    });
    if (refused || !isNew(record.answer)) return;

    const DevicePointer device = factoryNetDevice(record);
    unsigned reason = OtherError;
    if (!probeDevice(device.get(), reason, keptFirmware)) return;
    const std::string place = "Name: " + device->getNameParameter() + "\nIP: " + record.address.toString();
    if (notifyDevicePlugged(device.get(), reason, device->getProductTypeName(), place)) {
        insertDevice(record, device);
        // Remembered so that the same interface isn't offered again at each poll. Once 1024 are
        // noted, further refused ones are offered anew.
        notifyDeviceListChanged();
    } else if (refusedAnswers.size() < kMostRefused) {
        refusedAnswers.push_back(record.answer);
    }
}

// A device that nobody lets go of stays listed, and can be opened again when the interface is back.
void VAK_KorNetBus::offerRemovals()
{
    std::vector<DevicePointer> lost;
    {
        VAK_MutexLocker locker(listMutex);
        // Taken out in one go, because offerRemoval needs the bus lock, which must not be
        // requested while the list lock is held.
        lost.swap(lostDevices);
    }
    for (const DevicePointer& device : lost)
        offerRemoval(device);
}

void VAK_KorNetBus::offerRemoval(const DevicePointer& device)
{
    VAK_MutexLocker locker(*this);
    if (device->isOpen()) return; // it came back while a search had the lock
    // It may have been removed since it was lost. If the listeners decline, it stays listed.
    if (!containsDevice(device.get()) || !notifyDeviceUnplugged(device.get())) return;
    removeDevice(device);
    notifyDeviceListChanged();
}

VAK_KorNetBus::DevicePointer VAK_KorNetBus::factoryNetDevice(const KorNetRecord& record)
{
    if (getNetworkMaskForAdress(record.address).isValid()) return makeKorNetDevice(*this, record);
    logError("[VAK_KorNetBus::factoryNetDevice]Cannot find netowrk mask for IP" + record.address.toString() +
             " for device with SN = " + std::to_string(record.answer.serialNumber));
    // checkAnswer recognises this case by the error code.
    createError(VAK_DeviceDisconnected);
    return nullptr;
}

void VAK_KorNetBus::reportUnreachable(const KorNetRecord& record)
{
    const std::string description = KorNet::nameOf(record.answer.family) + " (" + record.answer.name + ")";
    std::string text = "a " + description + " with IP:" + record.address.toString() +
                       "\nis not reacheable, because this device is not properly configured to be reach by one of the "
                       "following network adapter(s):\n";
    for (const VAK_Network& network : VAK_Network::getCachedLocalNetWorks())
        text += network.getName() + " " + network.getAddress().toString() + "/" + network.getMask().toString() + "\n";
    notifyDeviceFound(kUnreachableReason, description, text);
}

unsigned VAK_KorNetBus::getDeviceCount()
{
    VAK_MutexLocker locker(listMutex);
    return entries.size();
}

VAK_Device* VAK_KorNetBus::getDevice(unsigned index)
{
    VAK_MutexLocker locker(listMutex);
    // The bare pointer doesn't keep the device alive; it holds until the device is removed and
    // then freed by deleteDestroyedDevices.
    return index < entries.size() ? entries[index].device.get() : nullptr;
}

VAK_Device* VAK_KorNetBus::getDeviceById(const std::string& uniqueId)
{
    for (const DevicePointer& device : getDevices())
        if (device->getUniqueId() == uniqueId) return device.get();
    return nullptr;
}

bool VAK_KorNetBus::containsDevice(VAK_Device* device)
{
    VAK_MutexLocker locker(listMutex);
    return std::any_of(entries.begin(), entries.end(),
                       [device](const Entry& entry) { return entry.device.get() == device; });
}

void VAK_KorNetBus::removeAllDevices()
{
    VAK_MutexLocker locker(*this);
    for (const DevicePointer& device : getDevices())
        removeDevice(device);
    VAK_KorNetBus::deleteDestroyedDevices();
}

void VAK_KorNetBus::deleteDestroyedDevices()
{
    // Also called with the bus lock already held, by enumerate and removeAllDevices, so this
    // relies on a thread being able to take that lock twice.
    VAK_MutexLocker locker(*this);
    // An operation that began before a device was taken out of use ends first.
    for (const DevicePointer& device : removedDevices)
        const VAK_MutexLocker ended(*device);
    removedDevices.clear();
}

std::vector<VAK_KorNetBus::DevicePointer> VAK_KorNetBus::getDevices()
{
    VAK_MutexLocker locker(listMutex);
    std::vector<DevicePointer> devices;
    for (const Entry& entry : entries)
        devices.push_back(entry.device);
    return devices;
}

VAK_KorNetBus::DevicePointer VAK_KorNetBus::getDeviceBySender(const VAK_HostAddress& sender)
{
    VAK_MutexLocker locker(listMutex);
    for (const Entry& entry : entries)
        if (entry.record.address == sender) return entry.device;
    return nullptr;
}

bool VAK_KorNetBus::isNew(const KorNet::Answer& answer)
{
    VAK_MutexLocker locker(listMutex);
    // With 512 entries nothing counts as new, which stops both enumeration and hot-plugging from
    // adding more.
    return entries.size() < kMostListed && std::none_of(entries.begin(), entries.end(), [&](const Entry& entry) {
               return entry.record.answer.isFromSameInterface(answer);
           });
}

void VAK_KorNetBus::addLostDevice(const DevicePointer& device)
{
    {
        VAK_MutexLocker locker(listMutex);
        lostDevices.push_back(device);
    }
    // Sends the answer thread into its next round, which begins with the answers and then offers
    // the removals.
    newRecords.wake();
}

void VAK_KorNetBus::insertDevice(const KorNetRecord& record, DevicePointer device)
{
    VAK_MutexLocker locker(listMutex);
    // Finds the first entry whose address isn't lower: between 10, 20 and 30, a 25 goes before 30.
    const auto place = std::find_if(entries.begin(), entries.end(),
                                    [&](const Entry& entry) { return !(entry.record.address < record.address); });
    entries.insert(place, {record, std::move(device)});
}

// With the bus lock held. The device is only set aside, so that a thread that still knows it finds the state
// Destroyed and not freed memory.
void VAK_KorNetBus::removeDevice(const DevicePointer& device)
{
    // Closed first and then marked, so that Destroyed is the state that remains.
    device->close(VAK_Device::Closed);
    device->setState(VAK_Device::Destroyed);
    removedDevices.push_back(device);
    VAK_MutexLocker locker(listMutex);
    // The device must be listed, since erase can't take the end iterator. Callers ensure it by
    // holding the bus lock from the moment they looked it up.
    entries.erase(
        std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) { return entry.device == device; }));
}
