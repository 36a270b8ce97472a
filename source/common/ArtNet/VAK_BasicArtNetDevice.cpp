#include "ArtNet/VAK_BasicArtNetDevice.h"

#include "ArtNet/VAK_ArtNetBus.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <algorithm>

VAK_BasicArtNetDevice::VAK_BasicArtNetDevice(VAK_ArtNetBus& bus, const VAK_HostAddress& mask)
    : VAK_Object("VAK_BasicArtNetDevice"), bus(bus), mask(mask)
{
    offerInterface(VAK_EthernetInterfaceId, static_cast<VAK_EthernetInterface*>(this));
    offerInterface(VAK_ArtNetInterfaceId, static_cast<VAK_ArtNetInterface*>(this));
    offerInterface(VAK_DmxIoInterfaceId, static_cast<VAK_DmxIoInterface*>(this));
}

int VAK_BasicArtNetDevice::getProductType()
{
    return VAK_Tables::ArtNetDevice;
}

int VAK_BasicArtNetDevice::getBusType()
{
    return bus.getBusType();
}

bool VAK_BasicArtNetDevice::getMacAddress(std::vector<unsigned char>& mac)
{
    const ArtNet::Mac own = read(&ArtNet::NodeInfo::mac);
    mac.insert(mac.end(), own.begin(), own.end());
    return true;
}

bool VAK_BasicArtNetDevice::setMac(const std::vector<unsigned char>& mac)
{
    VAK_MutexLocker locker(infoMutex);
    if (mac.size() < info.mac.size()) {
        createError(VAK_InvalidArgument);
        return false;
    }
    std::copy_n(mac.begin(), info.mac.size(), info.mac.begin());
    return true;
}

bool VAK_BasicArtNetDevice::notSupported()
{
    createError(VAK_NotSupported);
    return false;
}

bool VAK_BasicArtNetDevice::canCommunicate(bool force)
{
    if (isCommunicationOpen()) return bus.checkCallerThread(force);
    createError(VAK_DeviceNotOpen);
    return false;
}

bool VAK_BasicArtNetDevice::sendPoll(std::uint8_t talkToMe)
{
    return sendTo(ArtNet::makePoll(talkToMe), getIpAddress());
}

bool VAK_BasicArtNetDevice::sendTo(const ArtNet::Bytes& packet, const VAK_HostAddress& address)
{
    VAK_UdpSocket* socket = bus.openSocket();
    return socket && socket->sendTo(packet.data(), packet.size(), address, ArtNet::kUdpPort);
}

bool VAK_BasicArtNetDevice::sendRaw(const ArtNet::Bytes& packet, const VAK_HostAddress& address)
{
    if (!broadcast) return sendTo(packet, address);
    VAK_UdpSocket* socket = bus.openSocket();
    return socket && socket->broadcast(packet, ArtNet::kUdpPort);
}

bool VAK_BasicArtNetDevice::sendFrame(const ArtNet::Bytes& packet)
{
    const auto open = [this] {
        if (dmxSocket.bindForSending(ArtNet::kUdpPort)) // nodes may insist on this source port
            return dmxSocket.enableBroadcast() && dmxSocket.setSendBufferSize(VAK_ArtNetBus::kSocketBufferSize);
        if (dmxSocket.isValid()) dmxSocket.close();
        return false;
    };
    if (broadcast) return sendRaw(packet, getIpAddress());
    return (dmxSocket.isValid() || open()) &&
           dmxSocket.sendTo(packet.data(), packet.size(), getIpAddress(), ArtNet::kUdpPort);
}

std::unique_ptr<VAK_DmxUniverse> VAK_BasicArtNetDevice::createUniverse(unsigned port)
{
    if (port < getPortCount() && getPortProtocol(port) == ArtNet::Dmx512) return makeUniverse(port);
    createError(VAK_NotSupported);
    return nullptr;
}

std::unique_ptr<VAK_DmxUniverse> VAK_BasicArtNetDevice::makeUniverse(unsigned port)
{
    return std::make_unique<VAK_ArtNetDeviceDmxUniverse>(*this, port);
}

VAK_BasicArtNetDevice::VAK_ArtNetDeviceDmxUniverse::VAK_ArtNetDeviceDmxUniverse(VAK_BasicArtNetDevice& device,
                                                                                unsigned index)
    : VAK_Object("VAK_ArtNetDevice"),
      VAK_DmxUniverse({ArtNet::kSlots, device.canInput(index), device.canOutput(index)}), device(device), index(index)
{
}

bool VAK_BasicArtNetDevice::VAK_ArtNetDeviceDmxUniverse::setMode(int newMode)
{
    if (!hasCapability(static_cast<unsigned>(newMode))) return false;
    mode = newMode;
    return true;
}

bool VAK_BasicArtNetDevice::VAK_ArtNetDeviceDmxUniverse::sendDmx(const VAK_DmxSecurisedBuffer& frame)
{
    VAK_MutexLocker locker(device);
    if (!device.canCommunicate()) return false;
    // The frames of a port that was removed would go to port address 0, which belongs to somebody else.
    const unsigned port = index;
    if (port >= device.getPortCount()) {
        createError(VAK_OutOfBounds);
        return false;
    }
    // 0 would tell the receiver to ignore the order.
    sequence = sequence == 255 ? 1 : sequence + 1;

    std::uint8_t levels[ArtNet::kSlots];
    const unsigned count = frame.getValues(levels, std::min(frame.size(), getChannelCount()));
    const ArtNet::Bytes packet = ArtNet::makeDmx(sequence, static_cast<std::uint8_t>(port + 1),
                                                 {device.getOutputPortAddress(port), levels, count});
    if (device.sendFrame(packet)) {
        ++frameCount;
        return true;
    }
    if (lastError() == VAK_NetworkUnreachable) device.close(Disconnected);
    return false;
}
