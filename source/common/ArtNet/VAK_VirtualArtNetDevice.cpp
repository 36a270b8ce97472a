#include "ArtNet/VAK_VirtualArtNetDevice.h"

#include "host/network/VAK_Network.h"
#include "runtime/VAK_Tables.h"

#include <climits>

using ArtNet::NodeInfo;

namespace {

constexpr std::uint16_t kUnregisteredOem = 0x00FF;
constexpr std::uint16_t kFirmwareVersion = 0x0102;

std::atomic<unsigned> lastSerialNumber{0};

} // namespace

class VAK_VirtualArtNetDevice::VAK_VirtualArtNetDeviceDmxUniverse : public VAK_ArtNetDeviceDmxUniverse
{
public:
    VAK_VirtualArtNetDeviceDmxUniverse(VAK_VirtualArtNetDevice& device, unsigned index)
        : VAK_Object("VAK_VirtualArtNetDevice::VAK_VirtualArtNetDeviceDmxUniverse"),
          VAK_ArtNetDeviceDmxUniverse(device, index)
    {
        merger->attach(this, &device, index);
    }

    // The line of a removed port gets an index beyond all ports.
    void moveTo(unsigned port)
    {
        index = port;
        VAK_MutexLocker locker(mergerMutex);
        if (merger) merger->attach(this, &device, port);
    }

    void merge(const VAK_HostAddress& sender, const ArtNet::DmxFrame& received)
    {
        VAK_DmxSecurisedBuffer frame(received.count);
        frame.setValues(received.levels, received.count);
        {
            VAK_MutexLocker locker(mergerMutex);
            if (merger) {
                merger->input(sender, frame);
                frame = merger->getMergedFrame();
            }
        }
        dispatchDmxIn(&device, static_cast<int>(index.load()), 0, frame);
    }

    Merger* getMerger()
    {
        VAK_MutexLocker locker(mergerMutex);
        return merger;
    }

    Merger* setMerger(Merger* other)
    {
        VAK_MutexLocker locker(mergerMutex);
        if (other != ownMerger.get()) ownMerger.reset();
        return merger = other;
    }

private:
    VAK_Mutex mergerMutex;
    std::unique_ptr<Merger> ownMerger = std::make_unique<VAK_DmxLtpMerger<VAK_HostAddress>>();
    Merger* merger = ownMerger.get();
};

VAK_VirtualArtNetDevice::VAK_VirtualArtNetDevice(VAK_ArtNetBus& bus, const VAK_HostAddress& address,
                                                 const VAK_HostAddress& mask)
    : VAK_Object("VAK_VirtualArtNetDevice"), VAK_BasicArtNetDevice(bus, mask), serialNumber(++lastSerialNumber)
{
    info.address = address;
    info.firmwareVersion = kFirmwareVersion;
    info.oemCode = kUnregisteredOem;
    info.estaCode = VAK_Tables::kArtNetManufacturerCode;
    for (const int id : {VAK_ArtNetInterfaceId, VAK_VirtualArtNetInterfaceId})
        offerInterface(id, static_cast<VAK_ArtNetInterface*>(this), Availability::Always);
}

std::string VAK_VirtualArtNetDevice::getUniqueId()
{
    return "ARTNET:VirtualDevice#" + std::to_string(serialNumber);
}

// --- What it announces ---

template <class Value>
void VAK_VirtualArtNetDevice::change(Value NodeInfo::*field, const Value& value)
{
    {
        VAK_MutexLocker locker(infoMutex);
        if (info.*field == value) return;
        info.*field = value;
    }
    notifyChanged();
}

bool VAK_VirtualArtNetDevice::setShortName(const std::string& name)
{
    change(&NodeInfo::shortName, name.substr(0, ArtNet::kShortNameSize - 1));
    return true;
}

bool VAK_VirtualArtNetDevice::setLongName(const std::string& name)
{
    change(&NodeInfo::longName, name.substr(0, ArtNet::kLongNameSize - 1));
    return true;
}

void VAK_VirtualArtNetDevice::setOemCode(std::uint16_t code)
{
    change(&NodeInfo::oemCode, code);
}

void VAK_VirtualArtNetDevice::setEstaCode(const std::string& code)
{
    change(&NodeInfo::estaCode, code.substr(0, 2));
}

void VAK_VirtualArtNetDevice::setStyle(int style)
{
    change(&NodeInfo::style, style);
}

void VAK_VirtualArtNetDevice::setArtNetGeneration(int generation)
{
    change(&NodeInfo::generation, generation);
}

// --- Ports ---

bool VAK_VirtualArtNetDevice::setPortAddresses(std::uint8_t net, std::uint8_t subNet, const ArtNet::Universes& inputs,
                                               const ArtNet::Universes& outputs)
{
    const auto setUniverse = [](std::uint16_t& address, std::uint8_t universe) {
        address = (address & 0xFFF0) | (universe & 0x0F);
    };
    {
        VAK_MutexLocker locker(infoMutex);
        info.net = net;
        info.subNet = subNet;
        for (unsigned i = 0; i < ArtNet::kPortsPerPacket && i < info.ports.size(); ++i) {
            setUniverse(info.ports[i].inputAddress, inputs[i]);
            setUniverse(info.ports[i].outputAddress, outputs[i]);
        }
    }
    notifyChanged();
    return true;
}

unsigned VAK_VirtualArtNetDevice::addPort(int protocol, bool inputs, std::uint16_t inputAddress, bool outputs,
                                          std::uint16_t outputAddress)
{
    const int type =
        (protocol & ArtNet::ProtocolMask) | (inputs ? ArtNet::Inputs : 0) | (outputs ? ArtNet::Outputs : 0);
    unsigned port = 0;
    {
        VAK_MutexLocker locker(infoMutex);
        port = getPortCount();
        info.ports.push_back({static_cast<std::uint8_t>(type), inputAddress, outputAddress});
    }
    notifyConfigurationChanged(this);
    notifyChanged();
    return port;
}

void VAK_VirtualArtNetDevice::removePort(unsigned port)
{
    {
        VAK_MutexLocker locker(*this); // no frame goes out between the two steps
        {
            VAK_MutexLocker info(infoMutex);
            if (port >= this->info.ports.size()) return;
            this->info.ports.erase(this->info.ports.begin() + port);
        }
        const auto moveTo = [](VAK_DmxUniverse* universe, unsigned index) {
            if (universe) static_cast<VAK_VirtualArtNetDeviceDmxUniverse*>(universe)->moveTo(index);
        };
        moveTo(removeUniverse(port), UINT_MAX);
        const std::vector<VAK_DmxUniverse*> left = madeUniverses();
        for (unsigned index = port; index < left.size(); ++index)
            moveTo(left[index], index);
    }
    notifyConfigurationChanged(this);
    notifyChanged();
}

std::unique_ptr<VAK_DmxUniverse> VAK_VirtualArtNetDevice::makeUniverse(unsigned port)
{
    return std::make_unique<VAK_VirtualArtNetDeviceDmxUniverse>(*this, port);
}

VAK_VirtualArtNetDevice::VAK_VirtualArtNetDeviceDmxUniverse* VAK_VirtualArtNetDevice::findUniverse(unsigned port)
{
    return static_cast<VAK_VirtualArtNetDeviceDmxUniverse*>(getUniverse(port));
}

VAK_VirtualArtNetDevice::Merger* VAK_VirtualArtNetDevice::getMerger(unsigned port)
{
    auto* universe = findUniverse(port);
    return universe ? universe->getMerger() : nullptr;
}

VAK_VirtualArtNetDevice::Merger* VAK_VirtualArtNetDevice::setMerger(unsigned port, Merger* merger)
{
    auto* universe = findUniverse(port);
    return universe ? universe->setMerger(merger) : nullptr;
}

// --- What others send ---

void VAK_VirtualArtNetDevice::onDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender)
{
    const VAK_HostAddress address = getIpAddress();
    if (sender != address && !VAK_Network({}, address, getNetworkMask()).contains(sender)) return;
    const ArtNet::OpCode opCode = ArtNet::opCodeOf(datagram);
    if (opCode == ArtNet::OpCode::Poll && answersPolls) sendPollReply(sender);
    if (opCode == ArtNet::OpCode::Dmx)
        if (const auto frame = ArtNet::readDmx(datagram)) onArtDmx(*frame, sender);
}

void VAK_VirtualArtNetDevice::sendPollReply(const VAK_HostAddress& poller)
{
    ArtNet::Bytes reply;
    {
        VAK_MutexLocker locker(infoMutex);
        reply = ArtNet::makePollReply(info);
    }
    sendRaw(reply, poller);
}

void VAK_VirtualArtNetDevice::onArtDmx(const ArtNet::DmxFrame& frame, const VAK_HostAddress& sender)
{
    const std::vector<unsigned> ports = findInputPorts(frame.portAddress);
    for (const unsigned port : ports)
        if (auto* universe = findUniverse(port)) universe->merge(sender, frame);
    if (!ports.empty() || !addsPorts) return;
    const unsigned port = addPort(ArtNet::Dmx512, true, frame.portAddress, false, 0);
    newPortListeners.notify(&NewPortListener::onNewPort, this, port, frame.portAddress);
}
