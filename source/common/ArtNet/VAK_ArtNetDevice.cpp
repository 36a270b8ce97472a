#include "ArtNet/VAK_ArtNetDevice.h"

#include "ArtNet/VAK_ArtNetBus.h"
#include "runtime/VAK_Error.h"
#include "runtime/VAK_Text.h"

#include <algorithm>
#include <utility>

namespace {

constexpr char kPicture[] = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 120">
  <rect x="10" y="25" width="220" height="70" rx="7" fill="#33393d" stroke="#15171a" stroke-width="2"/>
  <path fill="#15171a" stroke="#8b9499" stroke-width="2" d="M26 48H58V68H50V74H34V68H26Z"/>
  <circle cx="30" cy="39" r="2.5" fill="#47c65a"/><circle cx="54" cy="39" r="2.5" fill="#f8b500"/>
  <g fill="#15171a" stroke="#8b9499" stroke-width="2">
    <circle cx="91" cy="60" r="14"/><circle cx="128" cy="60" r="14"/>
    <circle cx="165" cy="60" r="14"/><circle cx="202" cy="60" r="14"/>
  </g>
  <path fill="none" stroke="#009bc4" stroke-width="4" stroke-linecap="round"
        d="M85 57h.1M97 57h.1M91 66h.1M122 57h.1M134 57h.1M128 66h.1M159 57h.1M171 57h.1M165 66h.1M196 57h.1M208 57h.1M202 66h.1"/>
</svg>)svg";

constexpr int kPauseBeforeAsking = 500; // milliseconds
constexpr std::uint8_t kProgram = ArtNet::AddressRequest::kProgram;

std::uint8_t programmed(std::uint8_t fourBits)
{
    return (fourBits & 0x0F) | kProgram;
}

std::uint8_t unchanged(std::uint8_t value)
{
    return value & ~kProgram;
}

} // namespace

VAK_ArtNetDevice::VAK_ArtNetDevice(VAK_ArtNetBus& bus, const ArtNet::Bytes& pollReply, const VAK_HostAddress& mask)
    : VAK_Object("VAK_ArtNetDevice"), VAK_BasicArtNetDevice(bus, mask)
{
    offerInterface(VAK_FirmwareManagementInterfaceId, static_cast<VAK_FirmwareManagementInterface*>(this),
                   Availability::Always);
    keepReply(pollReply);
    uniqueId = uniqueIdOf(info);
}

std::string VAK_ArtNetDevice::uniqueIdOf(const ArtNet::NodeInfo& node)
{
    std::string id = "ARTNET";
    if (node.mac == ArtNet::Mac{})
        id += ':' + node.address.toString();
    else
        for (const std::uint8_t byte : node.mac)
            id += formatString(":%02x", byte);
    return node.bindIndex == 0 ? id : id + '#' + std::to_string(node.bindIndex);
}

std::string VAK_ArtNetDevice::getSvgPicture()
{
    return kPicture;
}

// --- What the node sends ---

void VAK_ArtNetDevice::onDatagram(const ArtNet::Bytes& datagram, const VAK_HostAddress& sender)
{
    const ArtNet::OpCode opCode = ArtNet::opCodeOf(datagram);
    if (opCode == ArtNet::OpCode::PollReply && isOwnReply(datagram, sender)) takeReply(datagram, sender);
    if (sender != getIpAddress()) return;
    switch (opCode) {
    case ArtNet::OpCode::Dmx:
        if (const auto frame = ArtNet::readDmx(datagram)) onArtDmx(*frame);
        break;
    case ArtNet::OpCode::IpProgReply:
        if (const auto settings = ArtNet::readIpProgReply(datagram)) {
            ArtNet::Bytes changed = getPollReply();
            ArtNet::applyIpSettings(changed, *settings);
            keepReply(std::move(changed));
        }
        break;
    default:
        break;
    }
}

// Also from a new address, if the node has a hardware address to know it by.
bool VAK_ArtNetDevice::isOwnReply(const ArtNet::Bytes& other, const VAK_HostAddress& sender)
{
    VAK_MutexLocker locker(infoMutex);
    return ArtNet::areFromSamePorts(reply, other) &&
           (sender == info.address || ArtNet::readPollReply(reply)->mac != ArtNet::Mac{});
}

// Some makers give many nodes the same hardware address. So another address is that of this node only if nobody answers
// at the present one any more.
void VAK_ArtNetDevice::takeReply(const ArtNet::Bytes& newReply, const VAK_HostAddress& sender)
{
    const VAK_HostAddress present = getIpAddress();
    if (sender == present || ArtNet::readPollReply(newReply)->address == present) {
        replyFromElsewhere.clear();
        keepReply(newReply);
        return;
    }
    if (replyFromElsewhere.empty()) {
        isAsked = false;
        waiting.restart();
    }
    replyFromElsewhere = newReply;
}

// Nodes of one hardware address mostly answer the same poll. Who asked at once would ask without end if another
// controller did so, too, since both hear each answer.
void VAK_ArtNetDevice::followMove(int replyWait)
{
    if (replyFromElsewhere.empty()) return;
    if (static_cast<int>(waiting.elapsedMilliseconds()) < (isAsked ? replyWait : kPauseBeforeAsking)) return;
    if (isAsked) return keepReply(std::exchange(replyFromElsewhere, {}));
    isAsked = true;
    waiting.restart();
    sendPoll(VAK_ArtNetBus::kTalkToMe);
}

void VAK_ArtNetDevice::keepReply(ArtNet::Bytes newReply)
{
    newReply.resize(ArtNet::kPollReplySize);
    {
        VAK_MutexLocker locker(infoMutex);
        if (newReply == reply) return;
        reply = std::move(newReply);
        info = *ArtNet::readPollReply(reply);
    }
    notifyChanged();
}

void VAK_ArtNetDevice::onArtDmx(const ArtNet::DmxFrame& frame)
{
    for (const unsigned port : findInputPorts(frame.portAddress)) {
        VAK_DmxUniverse* universe = port < getPortCount() ? getUniverse(port) : nullptr;
        if (!universe) continue;
        VAK_MutexLocker locker(*this);
        const int mode = universe->getMode();
        if (isOpen() && (mode == VAK_DmxUniverse::Input || mode == VAK_DmxUniverse::InputEvents))
            universe->dispatchDmxInBytes(this, static_cast<int>(port), 0, frame.levels, frame.count);
    }
}

ArtNet::Bytes VAK_ArtNetDevice::getPollReply()
{
    VAK_MutexLocker locker(infoMutex);
    return reply;
}

ArtNet::PortSwitches VAK_ArtNetDevice::portSwitches()
{
    VAK_MutexLocker locker(infoMutex);
    return *ArtNet::readPortSwitches(reply);
}

std::uint8_t VAK_ArtNetDevice::getInputUniverse(unsigned port)
{
    return port < ArtNet::kPortsPerPacket ? portSwitches().inputs[port] : 0;
}

std::uint8_t VAK_ArtNetDevice::getOutputUniverse(unsigned port)
{
    return port < ArtNet::kPortsPerPacket ? portSwitches().outputs[port] : 0;
}

bool VAK_ArtNetDevice::getMacAddress(std::vector<unsigned char>& mac)
{
    const ArtNet::Mac announced = ArtNet::readPollReply(getPollReply())->mac;
    mac.insert(mac.end(), announced.begin(), announced.end());
    return true;
}

bool VAK_ArtNetDevice::getConfiguration(Configuration& configuration)
{
    configuration.dhcp = isDhcp();
    configuration.address = getIpAddress();
    configuration.mask = configuration.gateway = {};
    return true;
}

// --- Requests to the node ---

bool VAK_ArtNetDevice::sendRequest(const ArtNet::Bytes& packet)
{
    VAK_MutexLocker locker(*this);
    return canCommunicate() && sendTo(packet, getIpAddress());
}

ArtNet::AddressRequest VAK_ArtNetDevice::currentAddressing()
{
    ArtNet::AddressRequest request{read(&ArtNet::NodeInfo::bindIndex), getShortName(), getLongName(),
                                   unchanged(getNet()), unchanged(getSubNet())};
    const ArtNet::PortSwitches switches = portSwitches();
    std::transform(switches.inputs.begin(), switches.inputs.end(), request.inputs.begin(), unchanged);
    std::transform(switches.outputs.begin(), switches.outputs.end(), request.outputs.begin(), unchanged);
    return request;
}

bool VAK_ArtNetDevice::setShortName(const std::string& name)
{
    ArtNet::AddressRequest request = currentAddressing();
    request.shortName = name;
    return sendRequest(ArtNet::makeAddress(request));
}

bool VAK_ArtNetDevice::setLongName(const std::string& name)
{
    ArtNet::AddressRequest request = currentAddressing();
    request.longName = name;
    return sendRequest(ArtNet::makeAddress(request));
}

bool VAK_ArtNetDevice::setPortAddresses(std::uint8_t net, std::uint8_t subNet, const ArtNet::Universes& inputs,
                                        const ArtNet::Universes& outputs)
{
    ArtNet::AddressRequest request = currentAddressing();
    request.net = getArtNetGeneration() == 3 ? net | kProgram : 0;
    request.subNet = programmed(subNet);
    std::transform(inputs.begin(), inputs.end(), request.inputs.begin(), programmed);
    std::transform(outputs.begin(), outputs.end(), request.outputs.begin(), programmed);
    return sendRequest(ArtNet::makeAddress(request));
}

bool VAK_ArtNetDevice::setInputs(std::uint32_t inputs)
{
    return sendRequest(ArtNet::makeInput(read(&ArtNet::NodeInfo::bindIndex), portSwitches().count, inputs));
}

bool VAK_ArtNetDevice::sendTimeCode(std::uint32_t time, std::uint8_t type)
{
    return sendRequest(ArtNet::makeTimeCode(time, type));
}

// This one and the next are also sent while the device is closed.
bool VAK_ArtNetDevice::sendCommand(std::uint8_t command)
{
    ArtNet::AddressRequest request = currentAddressing();
    request.command = command;
    return sendTo(ArtNet::makeAddress(request), getIpAddress());
}

bool VAK_ArtNetDevice::setConfiguration(const Configuration& configuration)
{
    return sendTo(ArtNet::makeIpProg({configuration.address, configuration.mask, configuration.dhcp}), getIpAddress());
}

bool VAK_ArtNetDevice::sendBootloaderRequest(bool)
{
    createError(VAK_UsageError);
    return false;
}

VAK_Device* VAK_ArtNetDevice::enterBootloader(bool)
{
    createError(VAK_UsageError);
    return nullptr;
}
