/*
 * Finds Art-Net nodes by broadcasting polls and keeps the list of devices made from their replies.
 * One thread receives everything: it turns replies of unknown nodes into devices and hands
 * datagrams to the listed ones. The list holds plain pointers, while nodes and virtualDevices own
 * the objects. listMutex guards these lists for short moments, and deliveryMutex keeps a device
 * from being closed while it is handed a datagram. Where both are needed, deliveryMutex is taken
 * first.
 */
#include "ArtNet/VAK_ArtNetBus.h"

#include "ArtNet/VAK_ArtNetDevice.h"
#include "ArtNet/VAK_VirtualArtNetDevice.h"
#include "devices/VAK_VakLibrary.h"
#include "host/network/VAK_Network.h"
#include "runtime/VAK_Error.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr std::size_t kShortestDatagram = 9;
// More than any installation has, though some nodes count once for each port: whoever forges replies fills the list no
// further.
constexpr std::size_t kMostNodes = 1024;

// UDP may lose a datagram, so the poll is repeated.
constexpr int kPollPasses = 3;
// Milliseconds.
constexpr int kShortestPollPause = 20;
// The pause is 20 plus 0 to 23, so 20 to 43 milliseconds.
constexpr int kPollPauseSpread = 24;
constexpr unsigned kLongestEchoWait = 100;
constexpr int kEchoCheckInterval = 10;
// Also the receive timeout of the socket, so that devices are looked after even when nothing
// arrives.
constexpr unsigned kMoveCheckInterval = 500;

} // namespace

void registerArtNetBus()
{
    VAK_VakLibrary::registerBus(VAK_ArtNetBusType, [] { return std::make_unique<VAK_ArtNetBus>(); });
}

VAK_ArtNetBus::VAK_ArtNetBus() : VAK_Object("VAK_ArtNetBus"), VAK_Thread("VAK_ArtNetBus") {}

// The order matters. The stop is requested before the shutdown, so that the woken thread leaves
// its loop without logging an error. The devices go last, when the thread no longer uses them.
VAK_ArtNetBus::~VAK_ArtNetBus()
{
    requestStop();
    if (isSocketOpen) socket.shutdown(true, true); // wakes the receive thread
    stop();
    removeAllVirtualDevices();
    // Named with its class, because a destructor does not reach the overrides of derived classes
    // anyway.
    VAK_ArtNetBus::removeAllDevices();
}

// --- The list ---

VAK_ArtNetBus::Devices VAK_ArtNetBus::listedDevices()
{
    VAK_MutexLocker locker(listMutex);
    return listed;
}

unsigned VAK_ArtNetBus::getDeviceCount()
{
    VAK_MutexLocker locker(listMutex);
    return static_cast<unsigned>(listed.size());
}

VAK_Device* VAK_ArtNetBus::getDevice(unsigned index)
{
    VAK_MutexLocker locker(listMutex);
    return index < listed.size() ? listed[index] : nullptr;
}

VAK_Device* VAK_ArtNetBus::getDeviceById(const std::string& uniqueId)
{
    VAK_MutexLocker locker(listMutex);
    for (VAK_Device* device : listed)
        if (device->getUniqueId() == uniqueId) return device;
    return nullptr;
}

bool VAK_ArtNetBus::containsDevice(VAK_Device* device)
{
    VAK_MutexLocker locker(listMutex);
    return std::find(listed.begin(), listed.end(), device) != listed.end();
}

// Keeps the list sorted by address. A device with an address already listed goes before the others
// that have it.
void VAK_ArtNetBus::insertDevice(VAK_BasicArtNetDevice* device)
{
    const VAK_HostAddress address = device->getIpAddress();
    const auto isBefore = [&address](VAK_BasicArtNetDevice* other) { return other->getIpAddress() < address; };
    VAK_MutexLocker locker(listMutex);
    listed.insert(std::find_if_not(listed.begin(), listed.end(), isBefore), device);
}

// The insertion locks listMutex a second time, so that mutex has to be recursive. The lock of the
// bus is not taken: enumerate() holds it while it sleeps, and the receive thread must list nodes
// meanwhile.
void VAK_ArtNetBus::insertNode(std::unique_ptr<VAK_BasicArtNetDevice> node)
{
    VAK_MutexLocker locker(listMutex);
    insertDevice(node.get());
    nodes.push_back(std::move(node));
}

// Waits until the receive thread has finished its current delivery. The device must be off the
// list before, or the next delivery would pick it up again.
void VAK_ArtNetBus::retire(std::unique_ptr<VAK_Device> device)
{
    VAK_MutexLocker delivery(deliveryMutex);
    device->close();
    destroyDevice(std::move(device));
}

// Virtual devices leave the list but are still owned by virtualDevices, ready to be published
// again.
void VAK_ArtNetBus::removeAllDevices()
{
    VAK_MutexLocker locker(*this);
    decltype(nodes) removed;
    {
        VAK_MutexLocker lists(listMutex);
        listed.clear();
        // The nodes are taken out under listMutex but retired after its release. The receive
        // thread holds deliveryMutex when it asks for listMutex, so waiting the other way round
        // could block both for good.
        removed.swap(nodes);
    }
    for (auto& node : removed)
        retire(std::move(node));
    deleteDestroyedDevices();
}

void VAK_ArtNetBus::lockAllDevices()
{
    lock();
    // The devices locked by this call are remembered as one level of a stack. The matching unlock
    // then frees exactly these, even if the list has changed since.
    for (VAK_Device* device : lockedDevices.emplace_back(listedDevices()))
        device->lock();
}

bool VAK_ArtNetBus::tryLockAllDevices()
{
    if (!tryLock()) return false;
    // An empty level is pushed before the first attempt. If the third device refuses,
    // unlockAllDevices() frees the two already taken and the bus, and nothing else.
    lockedDevices.emplace_back();
    for (VAK_BasicArtNetDevice* device : listedDevices()) {
        if (!device->tryLock()) {
            unlockAllDevices();
            return false;
        }
        lockedDevices.back().push_back(device);
    }
    return true;
}

void VAK_ArtNetBus::unlockAllDevices()
{
    for (VAK_Device* device : lockedDevices.back())
        device->unlock();
    // Popped before the unlock, because the lock of the bus protects this stack.
    lockedDevices.pop_back();
    unlock();
}

// --- Virtual devices ---

VAK_ArtNetBus::DevicePointer VAK_ArtNetBus::makeVirtualDevice(const VAK_HostAddress& address,
                                                              const VAK_HostAddress& mask)
{
    return std::make_unique<VAK_VirtualArtNetDevice>(*this, address, mask);
}

// The device is owned from now on but gets into the list only with the next search.
VAK_VirtualArtNetDevice* VAK_ArtNetBus::addVirtualDevice(DevicePointer device)
{
    VAK_MutexLocker locker(*this);
    VAK_MutexLocker lists(listMutex);
    return virtualDevices.emplace_back(std::move(device)).get();
}

unsigned VAK_ArtNetBus::getVirtualDeviceCount()
{
    VAK_MutexLocker locker(listMutex);
    return static_cast<unsigned>(virtualDevices.size());
}

VAK_VirtualArtNetDevice* VAK_ArtNetBus::getVirtualDevice(unsigned index)
{
    VAK_MutexLocker locker(listMutex);
    return index < virtualDevices.size() ? virtualDevices[index].get() : nullptr;
}

// An index past the end changes nothing. The device may not be listed yet, and then the erase on
// the list removes nothing.
void VAK_ArtNetBus::removeVirtualDevice(unsigned index)
{
    VAK_MutexLocker locker(*this);
    DevicePointer device;
    {
        VAK_MutexLocker lists(listMutex);
        if (index >= virtualDevices.size()) return;
        device = std::move(virtualDevices[index]);
        virtualDevices.erase(virtualDevices.begin() + index);
        listed.erase(std::remove(listed.begin(), listed.end(), device.get()), listed.end());
    }
    retire(std::move(device));
}

void VAK_ArtNetBus::publishVirtualDevices()
{
    // Asks by index until nullptr comes back, so listMutex is not held while a device is
    // announced.
    for (unsigned i = 0; VAK_VirtualArtNetDevice* device = getVirtualDevice(i); ++i) {
        insertDevice(device);
        announce(device->getShortName(), device->getIpAddress());
    }
}

// --- Searching ---

bool VAK_ArtNetBus::enumerate(VAK_KeptFirmware)
{
    if (!VAK_Network::isNetworkAlive()) return true;
    VAK_MutexLocker locker(*this);
    removeAllDevices();
    // Set before the poll, because the first replies can arrive while it is still being repeated.
    // The receive thread reads it to tell a search from a node that was plugged in later.
    enumerating = true;
    const bool isSent = sendPoll();
    publishVirtualDevices();
    if (isSent)
        sleep(replyWait);
    else
        logError("[VAK_ArtNet::enumerate]fail sendPool");
    enumerating = false;
    return isSent;
}

VAK_UdpSocket* VAK_ArtNetBus::openSocket()
{
    if (isSocketOpen) return &socket;
    VAK_MutexLocker locker(socket);
    // Asked again under the lock, since another thread may have opened the socket in the meantime.
    if (isSocketOpen) return &socket;
    if (!socket.bind(ArtNet::kUdpPort, true)) return nullptr;
    socket.enableBroadcast();
    socket.setReceiveBufferSize(kSocketBufferSize);
    socket.setSendBufferSize(kSocketBufferSize);
    socket.setTimeout(kMoveCheckInterval);
    isSocketOpen = true;
    // The thread starts last, when the socket is bound and has its timeout. If the bind fails, no
    // thread runs and the next call tries again.
    start();
    return &socket;
}

bool VAK_ArtNetBus::sendPoll()
{
    if (!openSocket()) return false;
    const ArtNet::Bytes poll = ArtNet::makePoll(kTalkToMe);
    for (int pass = 0; pass < kPollPasses; ++pass) {
        if (!socket.broadcast(poll.data(), poll.size(), ArtNet::kUdpPort, this)) return false;
        sleep(kShortestPollPause + std::rand() % kPollPauseSpread);
    }
    return true;
}

// The next datagram of a broadcast waits until the last one has come back to the socket.
void VAK_ArtNetBus::delay()
{
    const VAK_ElapsedTimer timer;
    // handleDatagram() counts the polls that come back. With 4 seen, this waits for the count to
    // reach 5, looking every 10 milliseconds, and gives up after about 100 if the echo is lost.
    while (ownPollCount <= ownPollsSeen && timer.elapsedMilliseconds() < kLongestEchoWait)
        sleep(kEchoCheckInterval);
    ownPollsSeen = ownPollCount.load();
}

// Refuses a call from the receive thread with an error, unless it is forced.
bool VAK_ArtNetBus::checkCallerThread(bool force)
{
    if (force || !isCurrentThread()) return true;
    createError(VAK_WrongThread);
    return false;
}

// --- The receive thread ---

intptr_t VAK_ArtNetBus::run()
{
    ArtNet::Bytes datagram;
    VAK_HostAddress sender;
    // followMoves() stands in the loop's head so that it runs after a datagram as well, in spite
    // of the continue.
    for (; !isStopRequested(); followMoves()) {
        if (socket.receiveFrom(datagram, sender)) {
            handleDatagram(datagram, sender);
            continue;
        }
        const int error = lastError();
        // The timeout is the normal case on a quiet network and is not worth a log entry.
        const bool isHarmless =
            error == VAK_NetworkTimeOut || error == VAK_Interrupted || error == VAK_OperationNotPermitted;
        if (!isHarmless && !isStopRequested()) logError("[VAK_KorNetBus::run] Error " + std::to_string(error));
    }
    return 0;
}

void VAK_ArtNetBus::handleDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender)
{
    if (datagram.size() < kShortestDatagram) return;
    const ArtNet::OpCode opCode = ArtNet::opCodeOf(datagram);
    // Feeds delay(), which waits for this echo.
    if (opCode == ArtNet::OpCode::Poll && sender.isLocalAddress()) ++ownPollCount;
    if (opCode == ArtNet::OpCode::PollReply) {
        // Replies from this computer end here and reach no device. The size test is also what
        // addDeviceToCheck() relies on.
        if (sender.isLocalAddress() || datagram.size() < ArtNet::kPollReplySize) return;
        if (auto node = addDeviceToCheck(datagram, sender))
            enumerating ? onPollReplyEnumerating(std::move(node)) : onPollReplyHotPlug(std::move(node));
    }
    // A node listed just above is already among the devices that get this reply.
    VAK_MutexLocker delivery(deliveryMutex);
    // The list is read with deliveryMutex held, so none of these devices can be retired before the
    // loop is through.
    for (VAK_BasicArtNetDevice* device : listedDevices())
        device->onDatagram(datagram, sender);
}

void VAK_ArtNetBus::followMoves()
{
    VAK_MutexLocker delivery(deliveryMutex);
    for (VAK_BasicArtNetDevice* device : listedDevices())
        device->followMove(replyWait);
}

std::unique_ptr<VAK_BasicArtNetDevice> VAK_ArtNetBus::addDeviceToCheck(const ArtNet::Bytes& reply,
                                                                       const VAK_HostAddress& sender)
{
    // Taken out of the optional without a test, so the reply must have its full size.
    const ArtNet::NodeInfo node = *ArtNet::readPollReply(reply);
    // A known node gives nullptr, and so does a new one once 1024 devices are listed. Virtual
    // devices count towards that limit.
    if (getDeviceCount() >= kMostNodes || getDeviceById(VAK_ArtNetDevice::uniqueIdOf(node))) return nullptr;
    const VAK_HostAddress mask = getNetworkMaskForAdress(sender);
    if (!mask.isValid()) {
        logError("[VAK_ArtNetBus::addDeviceToCheck]Cannot find netowrk mask for IP" + sender.toString() +
                 " for device " + node.shortName);
        // The user is told only during a search. The device is made in either case, with the
        // invalid mask.
        if (enumerating) reportUnreachableNode(node.shortName, sender);
    }
    return std::make_unique<VAK_ArtNetDevice>(*this, reply, mask);
}

void VAK_ArtNetBus::reportUnreachableNode(const std::string& name, const VAK_HostAddress& address)
{
    std::string text = "a ArtNert device \"" + name + "\" with IP:" + address.toString() +
                       "\nis not reacheable, because this device is not properly configured to be reach by one of the "
                       "following network adapter(s):\n";
    for (const VAK_Network& adapter : VAK_Network::getCachedLocalNetWorks())
        text += adapter.getName() + ' ' + adapter.getAddress().toString() + '/' + adapter.getMask().toString() + '\n';
    notifyDeviceFound(kUnreachableNode, "ArtNet " + name, text);
}

void VAK_ArtNetBus::announce(const std::string& name, const VAK_HostAddress& address)
{
    notifyDeviceFound(0, name, "IP: " + address.toString());
}

void VAK_ArtNetBus::onPollReplyEnumerating(std::unique_ptr<VAK_BasicArtNetDevice> node)
{
    // Once it is listed, another thread can remove it.
    const std::string name = node->getShortName();
    const VAK_HostAddress address = node->getIpAddress();
    insertNode(std::move(node));
    announce(name, address);
}

void VAK_ArtNetBus::onPollReplyHotPlug(std::unique_ptr<VAK_BasicArtNetDevice> node)
{
    const std::string place = "Name: " + node->getShortName() + "\nIP: " + node->getIpAddress().toString();
    // If the answer is no, the node is destroyed on return. It stays unknown, so its next reply
    // brings the question again.
    if (!notifyDevicePlugged(node.get(), 0, node->getProductTypeName(), place)) return;
    insertNode(std::move(node));
    // Sent after the insertion, so that whoever reads the list now finds the new node.
    notifyDeviceListChanged();
}
