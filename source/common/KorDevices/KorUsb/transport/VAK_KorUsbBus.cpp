#include "KorDevices/KorUsb/transport/VAK_KorUsbBus.h"

#include "KorDevices/KorUsb/transport/VAK_UsbTransfert.h"
#include "devices/VAK_VakLibrary.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <algorithm>
#include <map>
#include <optional>

namespace {

constexpr std::int32_t kPartnerVendorId = 0x0962;

// From 0x0400 on, the odd number is the application and the even one before it the boot loader of the same model.
constexpr std::int32_t kDrivenProducts[] = {
    0x0101, 0x0201, 0x0301, 0x0302, 0x0303, 0x0400, 0x0401, 0x0410, 0x0411, 0x0420, 0x0421,
    0x0430, 0x0431, 0x0440, 0x0441, 0x0450, 0x0451, 0x0460, 0x0461, 0x0470, 0x0471, 0x0480,
    0x0481, 0x0500, 0x0501, 0x0510, 0x0511, 0x0520, 0x0521, 0x0530, 0x0531, 0x0540, 0x0541,
};
constexpr std::int32_t kOtherProducts[] = {0x0300, 0x0490, 0x0491, 0x0550, 0x0551, 0x8613};
constexpr std::int32_t kPartnerProducts[] = {0x1000, 0x2001, 0x3001};

template <std::size_t count>
bool contains(const std::int32_t (&products)[count], std::int32_t product)
{
    return std::find(std::begin(products), std::end(products), product) != std::end(products);
}

// Milliseconds between two scans of a search. With hot plug an arrival ends the wait at once; the scans then only catch
// hardware that was briefly held by someone else.
constexpr int kScanPause = 100;
constexpr int kScanPauseWithHotPlug = 1000;

struct Models
{
    VAK_Mutex mutex;
    std::map<std::int32_t, VAK_KorUsbBus::ModelConstructor> constructors;
};

Models& models()
{
    static auto* models = new Models; // needed until the very end of the process
    return *models;
}

// None when the device can't be opened.
std::optional<std::string> readProductName(VAK_UsbTransfert& transfert)
{
    if (!transfert.open()) return {};
    std::string name = transfert.getUsbDescriptorProductName();
    transfert.close();
    return name;
}

std::string placeOf(VAK_UsbTransfert& transfert)
{
    return "Usb Device: " + transfert.getPath();
}

} // namespace

// The result of probing a channel that is not listed.
struct VAK_KorUsbBus::Candidate
{
    std::unique_ptr<VAK_UsbDevice> built; // null when the hardware belongs to a listed device
    VAK_UsbDevice* device = nullptr;
    unsigned reason = OtherError;
    bool usable = false;
    std::string name;
};

// Reserves a new channel from its probe until its device is listed, so that no other device takes the hardware.
class VAK_KorUsbBus::Examination
{
public:
    Examination(VAK_KorUsbBus& bus, const std::shared_ptr<VAK_UsbTransfert>& transfert) : bus(bus)
    {
        VAK_MutexLocker locker(bus.listMutex);
        if (!bus.isTaken(*transfert)) bus.examined = transfert;
    }
    ~Examination()
    {
        VAK_MutexLocker locker(bus.listMutex);
        bus.examined.reset();
    }
    // False when the hardware belongs to somebody already.
    bool isPossible() const { return bus.examined != nullptr; }

private:
    VAK_KorUsbBus& bus;
};

// The hardware that somebody looks for.
struct VAK_KorUsbBus::Wanted
{
    std::int32_t vendorId;
    std::int32_t productId;
    std::string serialNumber;
    std::string socket;
    std::string uniqueId; // when the descriptor's serial number can't be relied on

    bool isModelOf(VAK_UsbTransfert& transfert) const { return transfert.matchesDevice(vendorId, productId, {}); }
    // Whether its place is enough to know it.
    bool isAtPlaceOf(VAK_UsbTransfert& transfert) const
    {
        return socket.empty() ? serialNumber.empty() : transfert.getSocket() == socket;
    }
    bool hasSerialNumber(const std::string& described) const
    {
        return !serialNumber.empty() && VAK_UsbTransfert::isSameSerialNumber(described, serialNumber);
    }
};

// A search in progress, in the bus's list for as long as it lives.
class VAK_KorUsbBus::TransfertWaiter
{
public:
    TransfertWaiter(VAK_KorUsbBus& bus, const Wanted& wanted) : wanted(wanted), bus(bus)
    {
        VAK_MutexLocker locker(bus.listMutex);
        bus.waiters.push_back(this);
    }
    ~TransfertWaiter()
    {
        VAK_MutexLocker locker(bus.listMutex);
        bus.waiters.remove(this);
    }

    bool awaits(VAK_UsbTransfert& transfert) const { return !found && wanted.isModelOf(transfert); }

    const Wanted& wanted;
    VAK_WaitCondition arrived;
    std::shared_ptr<VAK_UsbTransfert> found;

private:
    VAK_KorUsbBus& bus;
};

void VAK_KorUsbBus::registerModel(std::int32_t productId, ModelConstructor constructor)
{
    VAK_MutexLocker locker(models().mutex);
    models().constructors[productId] = std::move(constructor);
}

VAK_KorUsbBus::VAK_KorUsbBus() : VAK_Object("VAK_KorUsbBus") {}

VAK_KorUsbBus::~VAK_KorUsbBus() = default;

VAK_KorUsbBus::DriverType VAK_KorUsbBus::getDriverType(std::int32_t vendorId, std::int32_t productId)
{
    if (vendorId == kPartnerVendorId) return contains(kPartnerProducts, productId) ? NotDriven : Foreign;
    if (vendorId != kMakerVendorId) return Foreign;
    if (contains(kDrivenProducts, productId)) return Driven;
    return contains(kOtherProducts, productId) ? NotDriven : UnknownProduct;
}

bool VAK_KorUsbBus::enumerate(VAK_KeptFirmware kept)
{
    VAK_MutexLocker locker(*this);
    keptFirmware = kept;
    deleteDestroyedDevices();

    VAK_SoftwareProfile* profile = VAK_VakLibrary::currentSoftwareProfile();
    if (profile && profile->renewUsbDevicesOnEnumerate())
        removeAllDevices();
    else
        purgeDevices();

    Transferts present;
    if (!listUsbTransferts(present)) return false;
    for (const std::shared_ptr<VAK_UsbTransfert>& transfert : present)
        addUsbTransfert(transfert);
    return true;
}

// Lets go of devices that are not in use; those still plugged in are found anew.
void VAK_KorUsbBus::purgeDevices()
{
    for (unsigned index = getDeviceCount(); index-- > 0;) {
        VAK_UsbDevice* device = entries[index].device.get();
        if (!device->tryLock()) continue; // somebody works with it
        const bool purged = isUnused(*device);
        if (purged) device->close(VAK_Device::Closed);
        device->unlock();
        if (purged) destroyDevice(removeDevice(device));
    }
}

void VAK_KorUsbBus::addUsbTransfert(const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    const DriverType type = getDriverType(transfert->getVendorId(), transfert->getProductId());
    const Examination examination(*this, transfert);
    if (type == Foreign || !examination.isPossible()) return;
    if (type != Driven) {
        notifyDeviceFound(type, readProductName(*transfert).value_or(""), placeOf(*transfert));
        return;
    }
    Candidate candidate = examine(transfert);
    if (candidate.usable && candidate.built) insertDevice(std::move(candidate.built), transfert);
    notifyDeviceFound(candidate.reason, candidate.name, placeOf(*transfert));
}

unsigned VAK_KorUsbBus::getDeviceCount()
{
    VAK_MutexLocker locker(listMutex);
    return entries.size();
}

VAK_Device* VAK_KorUsbBus::getDevice(unsigned index)
{
    VAK_MutexLocker locker(listMutex);
    return index < entries.size() ? entries[index].device.get() : nullptr;
}

VAK_Device* VAK_KorUsbBus::getDeviceById(const std::string& uniqueId)
{
    VAK_MutexLocker locker(listMutex);
    for (const Entry& entry : entries)
        if (entry.uniqueId == uniqueId) return entry.device.get();
    return nullptr;
}

bool VAK_KorUsbBus::containsDevice(VAK_Device* device)
{
    VAK_MutexLocker locker(listMutex);
    return std::any_of(entries.begin(), entries.end(),
                       [device](const Entry& entry) { return entry.device.get() == device; });
}

void VAK_KorUsbBus::removeAllDevices()
{
    VAK_MutexLocker locker(*this);
    while (!entries.empty()) {
        VAK_UsbDevice* device = entries.back().device.get();
        device->close(VAK_Device::Closed);
        destroyDevice(removeDevice(device));
    }
    deleteDestroyedDevices();
}

std::unique_ptr<VAK_UsbDevice> VAK_KorUsbBus::factoryUsbDevice(const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    const std::int32_t vendorId = transfert->getVendorId();
    const std::int32_t productId = transfert->getProductId();
    if (vendorId != kMakerVendorId) {
        logError("[VAK_KorUsbBus::factoryUsbDevice]try to create an UsbDevice with a wrong VID: return Null " +
                 std::to_string(vendorId));
        return nullptr;
    }
    ModelConstructor constructor;
    {
        VAK_MutexLocker locker(models().mutex);
        const auto found = models().constructors.find(productId);
        if (found != models().constructors.end()) constructor = found->second;
    }
    if (!constructor) {
        logError("[VAK_KorUsbBus::factoryUsbDevice]try to create an UsbDevice with a wrong PID:VID: , return Null" +
                 std::to_string(productId) + ":" + std::to_string(vendorId));
        return nullptr;
    }
    return constructor(transfert, this);
}

VAK_KorUsbBus::Candidate VAK_KorUsbBus::examine(const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    Candidate candidate;
    candidate.built = factoryUsbDevice(transfert);
    candidate.device = candidate.built.get();
    candidate.usable = probeDevice(candidate.device, candidate.reason, keptFirmware);
    if (candidate.device && candidate.reason != OtherError) {
        candidate.name = candidate.device->getProductTypeName();
    } else if (const std::optional<std::string> described = readProductName(*transfert)) {
        candidate.name = *described;
    } else if (lastError() == VAK_PermissionDenied) {
        // The class of some models depends on their serial number. When nobody may read it, they aren't even probed.
        candidate.reason = PermissionDenied;
    }
    if (isGone(*transfert)) candidate.usable = false; // if it is back, its arrival follows
    if (!candidate.usable) return candidate;

    if (VAK_UsbDevice* former = findFormerDevice(candidate.built->getUniqueId())) {
        // It gets its hardware back and is no more open than before: the host opens it again as after any other
        // failure, and the universes go on with what they sent.
        candidate.built.reset();
        candidate.device = former;
        rebindUsbTransfert(*former, transfert);
    }
    return candidate;
}

void VAK_KorUsbBus::onDeviceArrival(std::shared_ptr<VAK_UsbTransfert> transfert)
{
    if (giveToWaiter(transfert)) return;
    VAK_MutexLocker locker(*this);
    if (getDriverType(transfert->getVendorId(), transfert->getProductId()) != Driven) return;
    const Examination examination(*this, transfert);
    if (!examination.isPossible()) return;

    Candidate candidate = examine(transfert);
    if (!candidate.usable) return;
    const bool accepted = notifyDevicePlugged(candidate.device, candidate.reason, candidate.name, placeOf(*transfert));
    if (!accepted || !candidate.built) return;
    insertDevice(std::move(candidate.built), transfert);
    notifyDeviceListChanged();
}

void VAK_KorUsbBus::onDeviceRemoval(const std::string& path, std::uint64_t time)
{
    VAK_MutexLocker locker(*this);
    VAK_UsbDevice* device = nullptr;
    std::shared_ptr<VAK_UsbTransfert> pulled; // goes after the list's lock
    {
        VAK_MutexLocker listLocker(listMutex);
        for (Entry& entry : entries) {
            if (!entry.transfert || entry.transfert->getPath() != path || entry.transfert->getFoundTime() > time)
                continue;
            pulled = entry.transfert;
            if (pulled->isRestartExpected())
                entry.transfert.reset();
            else
                device = entry.device.get();
        }
    }
    if (!device) return;

    {
        VAK_MutexLocker deviceLocker(*device);
        // The device was quicker, and plays again. If its new channel is gone as well, another notice follows.
        if (hasOtherTransfert(device, pulled)) return;
        device->close(VAK_Device::Disconnected);
        device->setUsbTransfert(nullptr);
        setListedTransfert(device, nullptr);
    }
    // If no listener accepts the removal, the device stays listed and gets its hardware back at the next plug-in.
    if (!notifyDeviceUnplugged(device)) return;
    destroyDevice(removeDevice(device));
    notifyDeviceListChanged();
}

bool VAK_KorUsbBus::rebindUsbTransfert(VAK_UsbDevice& device, std::shared_ptr<VAK_UsbTransfert> transfert)
{
    VAK_MutexLocker locker(device);
    if (device.isCommunicationOpen()) return true; // somebody else was quicker
    device.setUsbTransfert(nullptr);
    setListedTransfert(&device, nullptr);
    if (!transfert) {
        const std::string uniqueId = device.isKnownByDescriptor() ? std::string() : device.getUniqueId();
        transfert = searchUsbTransfert(
            {device.getVendorId(), device.getProductId(), device.getSerialNumberText(), {}, uniqueId});
    }
    if (!transfert || !setListedTransfert(&device, transfert)) return false;
    device.setUsbTransfert(std::move(transfert));
    return true;
}

std::shared_ptr<VAK_UsbTransfert> VAK_KorUsbBus::findUsbTransfert(std::int32_t vendorId, std::int32_t productId,
                                                                  const std::string& serialNumber, int timeout,
                                                                  const std::string& socket)
{
    const VAK_ElapsedTimer timer;
    const Wanted wanted{vendorId, productId, serialNumber, socket, {}};
    const int pause = hasHotPlugNotification() ? kScanPauseWithHotPlug : kScanPause;
    TransfertWaiter waiter(*this, wanted); // before the scan: no arrival is missed
    for (;;) {
        std::shared_ptr<VAK_UsbTransfert> present = searchUsbTransfert(wanted);
        VAK_MutexLocker locker(listMutex);
        if (!waiter.found && present && !isExaminedByBus(*present) && !isGone(*present)) {
            handOut(present);
            return present;
        }
        const std::int64_t remaining = timeout - std::int64_t(timer.elapsedMilliseconds());
        if (!waiter.found && remaining > 0) waiter.arrived.wait(&listMutex, std::min<std::int64_t>(remaining, pause));
        if (waiter.found) return waiter.found;
        if (remaining <= 0) {
            createError(VAK_TimeOut);
            return nullptr;
        }
    }
}

std::shared_ptr<VAK_UsbTransfert> VAK_KorUsbBus::searchUsbTransfert(const Wanted& wanted)
{
    Transferts present;
    if (!listUsbTransferts(present)) return nullptr;
    for (const std::shared_ptr<VAK_UsbTransfert>& transfert : present) {
        if (!wanted.isModelOf(*transfert) || isExaminedByBus(*transfert)) continue;
        if (wanted.isAtPlaceOf(*transfert)) return transfert;
        if (wanted.serialNumber.empty() || !transfert->open(false)) continue; // one of the others, in use
        const bool matches = wanted.hasSerialNumber(transfert->getUsbDescriptorSerialNumber());
        transfert->close();
        if (matches) return transfert;
        if (!wanted.uniqueId.empty() && !isTaken(*transfert) && readUniqueId(transfert) == wanted.uniqueId)
            return transfert;
    }
    return nullptr;
}

std::string VAK_KorUsbBus::readUniqueId(const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    const std::unique_ptr<VAK_UsbDevice> device = factoryUsbDevice(transfert);
    if (!device) return {};
    device->open(false);
    device->close();
    return device->getUniqueId();
}

bool VAK_KorUsbBus::giveToWaiter(std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    // Who knows it by its place gets it untouched; for the others it has to tell its serial number.
    if (giveToWaiter(transfert, {})) return true;
    {
        VAK_MutexLocker locker(listMutex);
        if (std::none_of(waiters.begin(), waiters.end(),
                         [&](const TransfertWaiter* waiter) { return waiter->awaits(*transfert); }))
            return false;
    }
    std::string serialNumber;
    if (transfert->open()) serialNumber = transfert->getUsbDescriptorSerialNumber();
    transfert->close();
    return giveToWaiter(transfert, serialNumber);
}

bool VAK_KorUsbBus::giveToWaiter(std::shared_ptr<VAK_UsbTransfert>& transfert, const std::string& serialNumber)
{
    VAK_MutexLocker locker(listMutex);
    for (TransfertWaiter* waiter : waiters) {
        if (!waiter->awaits(*transfert)) continue;
        if (!waiter->wanted.isAtPlaceOf(*transfert) && !waiter->wanted.hasSerialNumber(serialNumber)) continue;
        handOut(transfert);
        // Moved: as long as this thread held the channel, it would count as taken, even after the waiter let it go.
        waiter->found = std::move(transfert);
        waiter->arrived.wakeAll();
        return true;
    }
    return false;
}

void VAK_KorUsbBus::insertDevice(std::unique_ptr<VAK_UsbDevice> device,
                                 const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    std::string uniqueId = device->getUniqueId();
    VAK_MutexLocker locker(listMutex);
    const auto place = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) {
        return entry.transfert && entry.transfert->getPath() >= transfert->getPath();
    });
    entries.insert(place, {std::move(device), std::move(uniqueId), transfert});
}

std::unique_ptr<VAK_UsbDevice> VAK_KorUsbBus::removeDevice(const VAK_UsbDevice* device)
{
    VAK_MutexLocker locker(listMutex);
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [device](const Entry& entry) { return entry.device.get() == device; });
    std::unique_ptr<VAK_UsbDevice> removed = std::move(found->device);
    entries.erase(found);
    return removed;
}

// A listed device whose hardware is gone.
VAK_UsbDevice* VAK_KorUsbBus::findFormerDevice(const std::string& uniqueId)
{
    VAK_MutexLocker locker(listMutex);
    for (const Entry& entry : entries)
        if (entry.uniqueId == uniqueId && (!entry.transfert || isGone(*entry.transfert))) return entry.device.get();
    return nullptr;
}

// False when the hardware has gone meanwhile, is another device's, or the bus is about to decide whose it is.
bool VAK_KorUsbBus::setListedTransfert(const VAK_UsbDevice* device, std::shared_ptr<VAK_UsbTransfert> transfert)
{
    VAK_MutexLocker locker(listMutex);
    if (transfert && (isGone(*transfert) || isExaminedByBus(*transfert) || isListed(*transfert))) return false;
    for (Entry& entry : entries)
        if (entry.device.get() == device) entry.transfert.swap(transfert); // the old one goes after the lock
    return true;
}

bool VAK_KorUsbBus::isExaminedByBus(VAK_UsbTransfert& transfert)
{
    VAK_MutexLocker locker(listMutex);
    return examined && examined.get() != &transfert && examined->getPath() == transfert.getPath();
}

bool VAK_KorUsbBus::hasOtherTransfert(const VAK_UsbDevice* device, const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    VAK_MutexLocker locker(listMutex);
    return std::any_of(entries.begin(), entries.end(), [&](const Entry& entry) {
        return entry.device.get() == device && entry.transfert && entry.transfert != transfert;
    });
}

void VAK_KorUsbBus::handOut(const std::shared_ptr<VAK_UsbTransfert>& transfert)
{
    VAK_MutexLocker locker(listMutex);
    const auto isOver = [](const std::weak_ptr<VAK_UsbTransfert>& entry) { return entry.expired(); };
    handedOut.erase(std::remove_if(handedOut.begin(), handedOut.end(), isOver), handedOut.end());
    handedOut.push_back(transfert);
}

// Whether the plug was pulled after the channel was found. Hardware that is back by now has a new channel.
bool VAK_KorUsbBus::isGone(VAK_UsbTransfert& transfert)
{
    return transfert.getFoundTime() <= getRemovalTime(transfert.getPath());
}

// Whether the hardware at this place belongs to a listed device.
bool VAK_KorUsbBus::isListed(VAK_UsbTransfert& transfert)
{
    const std::string path = transfert.getPath();
    VAK_MutexLocker locker(listMutex);
    return std::any_of(entries.begin(), entries.end(),
                       [&](const Entry& entry) { return entry.transfert && entry.transfert->getPath() == path; });
}

// The same, or to somebody who searched for it.
bool VAK_KorUsbBus::isTaken(VAK_UsbTransfert& transfert)
{
    const std::string path = transfert.getPath();
    VAK_MutexLocker locker(listMutex);
    return isListed(transfert) ||
           std::any_of(handedOut.begin(), handedOut.end(), [&](const std::weak_ptr<VAK_UsbTransfert>& entry) {
               const std::shared_ptr<VAK_UsbTransfert> transfert = entry.lock();
               return transfert && transfert->getPath() == path && !isGone(*transfert);
           });
}
