/*
 * Plays network DMX nodes on the loopback interface with real sockets. One thread per device
 * alternates between serve, which handles what has arrived while holding the mutex, and a short
 * poll without it, when a test can read the state or step in. A host polls by datagram, then asks
 * for a connection, which the device opens back to it; commands on that link pass through
 * onCommand to answer, where faults are applied before the reply is queued. The mutex must stay
 * recursive, since serve reaches methods that lock it again.
 */
#include "simulators/SimulatedEthernet.h"

#include "host/network/VAK_Network.h"
#include "runtime/VAK_ByteOrder.h"
#include "runtime/threads/VAK_ElapsedTimer.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <utility>

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

using Bytes = SimulatedEthernet::Bytes;

// The tag has eight characters in every entry, because records are built and compared with exactly
// eight. The number before the flag is the size of a command on the link.
constexpr SimulatedEthernet::Model kModels[] = {
    {"Lnk1", "Corvane_", 3520, 134, 1022, false},         {"Bront1ANet", "Bront_U1", 1001, 119, 1460, false},
    {"Bront1BNet", "Bront_U1", 20001, 119, 1460, false},  {"Bront3ANet", "Bront_3A", 650123, 103, 600, true},
    {"Kavel7BNet", "Kavel_7B", 107123, 121, 1460, false}, {"Kavel7CNet", "Kavel_7C", 107456, 100, 600, true},
};

constexpr std::uint16_t kPort = 2430;
constexpr std::uint16_t kRemotePort = 2431;
constexpr std::size_t kImageChunk = 792;
constexpr std::uint64_t kLateMicroseconds = 1500000;
constexpr std::uint64_t kRestartMicroseconds = 600000;

// A function, since ORV2_simulated makes its interface before main().
VAK_HostAddress hostAddress()
{
    return {127, 0, 0, 1};
}

const SimulatedEthernet::Model& requireModel(const std::string& name)
{
    if (const SimulatedEthernet::Model* model = SimulatedEthernet::findModel(name)) return *model;
    throw std::invalid_argument("no Ethernet model " + name);
}

sockaddr_in endpoint(const VAK_HostAddress& address, std::uint16_t port)
{
    sockaddr_in result = address.sockAddr();
    result.sin_port = htons(port);
    return result;
}

// SO_REUSEADDR must be set before bind: on Linux it lets several simulated devices share the
// broadcast address and port, and each gets the broadcasts. Port 0 leaves the choice to the
// system.
int boundSocket(int type, const VAK_HostAddress& address, std::uint16_t port)
{
    const int descriptor = ::socket(AF_INET, type | SOCK_CLOEXEC, 0);
    const int on = 1;
    ::setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    if (type != SOCK_DGRAM) ::setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const sockaddr_in local = endpoint(address, port);
    if (::bind(descriptor, reinterpret_cast<const sockaddr*>(&local), sizeof local) != 0)
        throw std::runtime_error("can't bind " + address.toString() + ": " + std::strerror(errno));
    return descriptor;
}

void closeSocket(int& descriptor)
{
    if (descriptor >= 0) ::close(std::exchange(descriptor, -1));
}

// Appends what is there; false when the peer has closed.
bool receiveInto(Bytes& bytes, int descriptor)
{
    std::uint8_t buffer[4096];
    const ssize_t count = ::recv(descriptor, buffer, sizeof buffer, MSG_DONTWAIT);
    if (count > 0) bytes.insert(bytes.end(), buffer, buffer + count);
    // An empty queue is no closing, hence the test for EAGAIN. One call takes at most 4096 bytes
    // of a stream or a single datagram.
    return count > 0 || (count < 0 && errno == EAGAIN);
}

void sendTo(int descriptor, const Bytes& bytes)
{
    // MSG_NOSIGNAL turns a peer that has gone into an error instead of a signal that would end the
    // process.
    if (descriptor >= 0) ::send(descriptor, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
}

Bytes takeFront(Bytes& bytes, std::size_t size)
{
    Bytes front(bytes.begin(), bytes.begin() + size);
    bytes.erase(bytes.begin(), bytes.begin() + size);
    return front;
}

std::size_t wordAt(const Bytes& bytes, std::size_t offset)
{
    // The low byte comes first: 0x10, 0x02 gives 0x0210, which is 528.
    return readLowByteFirst(&bytes[offset], 2);
}

std::string textAt(const Bytes& bytes, std::size_t offset, std::size_t size)
{
    const auto begin = bytes.begin() + offset;
    return std::string(begin, std::find(begin, begin + size, 0));
}

void putText(Bytes& bytes, std::size_t offset, const std::string& text)
{
    // Writes no final zero and checks no length, so the buffer must be zeroed and the text must
    // fit its field.
    std::copy(text.begin(), text.end(), &bytes[offset]);
}

} // namespace

LoopbackAdapter::LoopbackAdapter()
{
    VAK_Network::setLocalNetWorks(std::vector<VAK_Network>{{"lo", hostAddress(), {255, 0, 0, 0}}});
}

LoopbackAdapter::~LoopbackAdapter()
{
    VAK_Network::setLocalNetWorks(std::nullopt);
}

const SimulatedEthernet::Model* SimulatedEthernet::findModel(const std::string& name)
{
    for (const Model& model : kModels)
        if (name == model.name) return &model;
    return nullptr;
}

SimulatedEthernet::SimulatedEthernet(const std::string& modelName, std::uint8_t host) : model(requireModel(modelName))
{
    data.serialNumber = model.serialNumber;
    data.firmware = model.firmware;
    data.parameters.assign(62, 0);
    putText(data.parameters, 0, data.name);
    putText(data.parameters, 10, data.password);
    writeLowByteFirst(&data.parameters[22], 2, data.serialNumber);
    // Address and mask have the bytes of each pair swapped: 127.0.0.host is stored as 0, 127,
    // host, 0. The host byte is therefore at 28 + 2 = 30, where moveTo and onLnk1Command look for
    // it.
    const Bytes network{0, 127, host, 0, 0, 255, 0, 0};
    std::copy(network.begin(), network.end(), &data.parameters[28]);

    // On Linux a socket bound to the device's own address gets no broadcasts, so they need a
    // second one. The thread starts last, because it uses the sockets at once.
    broadcastSocket = boundSocket(SOCK_DGRAM, {127, 255, 255, 255}, kPort);
    bindTo(host);
    thread = std::thread([this] { run(); });
}

SimulatedEthernet::~SimulatedEthernet()
{
    stopping = true;
    // The sockets are closed only after the thread has ended; its poll lasts 2 ms at most, so the
    // wait is short.
    thread.join();
    for (int* descriptor : {&broadcastSocket, &datagramSocket, &remoteListener, &link.descriptor, &remote.descriptor})
        closeSocket(*descriptor);
}

void SimulatedEthernet::bindTo(std::uint8_t host)
{
    address.set(127, 0, 0, host);
    closeSocket(datagramSocket);
    datagramSocket = boundSocket(SOCK_DGRAM, address, kPort);
    // serveRemote opens the listener again, at the new address, on its next pass.
    closeSocket(remoteListener);
}

SimulatedEthernet::State SimulatedEthernet::snapshot()
{
    const std::lock_guard lock(mutex);
    return data;
}

VAK_HostAddress SimulatedEthernet::getAddress()
{
    const std::lock_guard lock(mutex);
    return address;
}

Bytes SimulatedEthernet::levels(int universe)
{
    const std::lock_guard lock(mutex);
    const Bytes& frame = data.frames[universe];
    if (frame.empty()) return {};
    // The level count is the word just before the levels. Capped at 512 it stays inside the frame,
    // whose accepted sizes are 14 + 512 and 16 + 512 bytes.
    const std::size_t offset = isLnk1() ? 14 : 16;
    return Bytes(frame.begin() + offset,
                 frame.begin() + offset + std::min<std::size_t>(wordAt(frame, offset - 2), 512));
}

Bytes SimulatedEthernet::record(const Bytes& rest, std::size_t size) const
{
    // The first byte of the rest lands at index 8, where the command code is read; whatever the
    // rest doesn't fill stays zero.
    Bytes bytes(std::max(size, 8 + rest.size()));
    std::copy_n(model.tag, 8, bytes.begin());
    std::copy(rest.begin(), rest.end(), bytes.begin() + 8);
    return bytes;
}

void SimulatedEthernet::announce()
{
    const std::lock_guard lock(mutex);
    Bytes bytes = record({201}, 56);
    putText(bytes, 10, data.name);
    putText(bytes, 20, data.password);
    writeLowByteFirst(&bytes[30], 2, data.firmware);
    writeLowByteFirst(&bytes[32], 4, 7);
    writeLowByteFirst(&bytes[36], 4, data.serialNumber);
    writeLowByteFirst(&bytes[46], 4, data.memoryUnits);
    bytes[50] = data.busy || data.linked;
    writeLowByteFirst(&bytes[52], 4, data.protocolVersion);
    sendDatagram(bytes);
}

void SimulatedEthernet::moveTo(std::uint8_t host)
{
    const std::lock_guard lock(mutex);
    dropLink();
    bindTo(host);
    data.parameters[30] = host;
}

void SimulatedEthernet::dropLink()
{
    const std::lock_guard lock(mutex);
    // The thread may be waiting on the socket, which keeps it open.
    if (link.descriptor >= 0) ::shutdown(link.descriptor, SHUT_RDWR);
    closeSocket(link.descriptor);
    // Neither half a command nor a waiting answer may reach the next link, which again begins with
    // a record of 14 bytes.
    link.received.clear();
    outgoing.clear();
    data.linked = sessionStarted = false;
}

// The claimed count is written as given, so a test can announce more levels than it sends. The
// record has room for 528 - 16 = 512 levels.
void SimulatedEthernet::sendDmxIn(int universe, const Bytes& levels, int claimedCount)
{
    Bytes bytes = record({21}, 528);
    writeLowByteFirst(&bytes[12], 2, universe);
    writeLowByteFirst(&bytes[14], 2, claimedCount);
    std::copy(levels.begin(), levels.end(), &bytes[16]);
    sendDatagram(bytes);
}

void SimulatedEthernet::sendDatagram(const Bytes& datagram)
{
    const std::lock_guard lock(mutex);
    const sockaddr_in host = endpoint(hostAddress(), kPort);
    ::sendto(datagramSocket, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&host),
             sizeof host);
}

void SimulatedEthernet::sendOnLink(const Bytes& bytes)
{
    const std::lock_guard lock(mutex);
    sendTo(link.descriptor, bytes);
}

void SimulatedEthernet::sendOnRemote(const Bytes& bytes)
{
    const std::lock_guard lock(mutex);
    sendTo(remote.descriptor, bytes);
}

void SimulatedEthernet::run()
{
    while (!stopping) {
        std::vector<pollfd> watched;
        {
            const std::lock_guard lock(mutex);
            serve();
            watched = {{broadcastSocket, POLLIN, 0}, {datagramSocket, POLLIN, 0}};
            // While the device is silent its streams are not read, so watching them would make
            // poll return at once, over and over. A descriptor of -1 is ignored by poll.
            if (!data.silent)
                for (const int descriptor : {link.descriptor, remote.descriptor, remoteListener})
                    watched.push_back({descriptor, POLLIN, 0});
        }
        ::poll(watched.data(), watched.size(), 2);
    }
}

void SimulatedEthernet::serve()
{
    if (!data.silent) serveRemote();
    if (!data.silent && link.descriptor >= 0) {
        const bool open = receiveInto(link.received, link.descriptor);
        // The first record of a session has 14 bytes, later ones the model's command size. The cut
        // is tested last, so it counts whole records only, and a record that meets it stays in the
        // buffer.
        while (link.received.size() >= (sessionStarted ? model.commandSize : 14) && !isCutNow())
            onCommand(takeFront(link.received, std::exchange(sessionStarted, true) ? model.commandSize : 14));
        // Answers leave in the order they were queued, so a late one holds back those behind it.
        for (; !outgoing.empty() && outgoing.front().due <= currentMicroseconds(); outgoing.pop_front())
            sendOnLink(outgoing.front().bytes);
        if (!open && !data.silent) dropLink();
    }
    // Datagrams are read even in silence and then dropped, unlike the bytes on the link.
    for (const int descriptor : {broadcastSocket, datagramSocket}) {
        Bytes datagram;
        if (receiveInto(datagram, descriptor) && datagram.size() >= 14 && !data.silent &&
            std::equal(model.tag, model.tag + 8, datagram.begin()))
            onDatagram(datagram);
    }
}

// On the link, what was sent meanwhile arrives when the cable is back.
bool SimulatedEthernet::isCutNow()
{
    // With 2, two requests are served and the third silences the device. The counter then rests at
    // -1, which means no cut, so the device stays reachable once a test ends the silence.
    if (data.requestsUntilCut >= 0 && data.requestsUntilCut-- == 0) data.silent = true;
    return data.silent;
}

void SimulatedEthernet::onDatagram(const Bytes& datagram)
{
    const int command = datagram[8];
    const bool isRequest = command == 0 || command == 7;
    if (isRequest && isCutNow()) return;
    // Until the restart is over nothing is handled, except that the first poll still gets an
    // answer, which is not counted in polls.
    if (currentMicroseconds() < backAt) {
        if (command == 0 && std::exchange(answersOnceMore, false)) announce();
    } else if (command == 0 && datagram.size() == 14) {
        ++data.polls;
        announce();
    } else if (command == 7 && datagram.size() == 16) {
        data.connectRequest = datagram;
        if (data.connectsBack && !data.linked) connectBack(datagram);
    } else if (data.linked && data.mode == 2 && command == (isLnk1() ? 20 : 23) &&
               datagram.size() == (isLnk1() ? 526u : 528u)) {
        const int universe = isLnk1() ? 0 : wordAt(datagram, 12);
        data.frames[universe] = datagram;
        // Only universe 0 is timed, so a set of universes adds one time and not one each.
        if (universe == 0) data.frameTimes.push_back(currentMicroseconds());
    }
}

void SimulatedEthernet::connectBack(const Bytes& request)
{
    // Swaps the pairs back: bytes 10 to 13 holding 0, 127, 1, 0 mean 127.0.0.1. The port follows
    // at 14.
    const sockaddr_in host =
        endpoint(VAK_HostAddress(request[11], request[10], request[13], request[12]), wordAt(request, 14));
    link.descriptor = boundSocket(SOCK_STREAM, address, 0);
    data.linked = ::connect(link.descriptor, reinterpret_cast<const sockaddr*>(&host), sizeof host) == 0;
    if (!data.linked) dropLink();
}

void SimulatedEthernet::onCommand(const Bytes& command)
{
    // A record that is out of step shows as -1.
    const int code = std::equal(model.tag, model.tag + 8, command.begin()) ? command[8] : -1;
    data.commands.push_back(code);
    if (isLnk1()) onLnk1Command(command);
    switch (code) {
    case 0:
        // Firmware below 103 answers with 51 bytes instead of 56, except on the model whose own
        // firmware is 100.
        if (model.acknowledges) answer(record({201}, data.firmware >= 103 || model.firmware == 100 ? 56 : 51));
        break;
    case 5:
        data.mode = wordAt(command, 10);
        if (model.acknowledges) answer(Bytes(command.begin(), command.begin() + 12));
        break;
    case 24:
        data.universeModes.emplace_back(command.begin() + 10, command.begin() + 14);
        break;
    case 30:
        if (!isLnk1()) onFileChunk(command);
        break;
    case 31:
        if (!isLnk1()) answer(readFileChunk(command));
        break;
    case 33:
        data.files.clear();
        if (model.acknowledges) answer(record({33}));
        break;
    case 45:
        restart();
        break;
    case 46: {
        Bytes bytes = record({46}, 18);
        writeLowByteFirst(&bytes[10], 8, data.buildTime);
        answer(bytes);
        break;
    }
    case 60:
        dropLink();
        break;
    case 70:
        ++data.sessions;
        break;
    }
}

void SimulatedEthernet::onLnk1Command(const Bytes& command)
{
    const std::size_t index = command[9];
    Bytes bytes = record({32, command[9]}, 1022);
    switch (command[8]) {
    case 10:
        data.parameters.assign(command.begin() + 10, command.begin() + 72);
        data.name = textAt(data.parameters, 0, 10);
        data.password = textAt(data.parameters, 10, 10);
        // A new host byte closes the link and both sockets bound to the old address, so it is
        // acted on only when it differs.
        if (data.parameters[30] != (address.toIPv4Address() & 0xFF)) moveTo(data.parameters[30]);
        return;
    case 11:
        bytes[8] = 12;
        std::copy(data.parameters.begin(), data.parameters.end(), &bytes[10]);
        return answer(bytes);
    case 30:
        data.image.resize(wordAt(command, 10) * kImageChunk);
        std::copy_n(&command[12], kImageChunk, &data.image.at(index * kImageChunk));
        return answer(bytes);
    case 31:
        // The answer for chunk 0 tells how many chunks there are, the others how long a chunk is.
        writeLowByteFirst(&bytes[10], 2, index == 0 ? data.image.size() / kImageChunk : kImageChunk);
        if (index * kImageChunk < data.image.size())
            std::copy_n(&data.image[index * kImageChunk], kImageChunk, &bytes[12]);
        return answer(bytes);
    }
}

void SimulatedEthernet::onFileChunk(const Bytes& command)
{
    const int sequence = command[41];
    data.sequenceBytes.push_back(sequence);
    // A sequence byte equal to the last one marks a record sent again: it is answered but not
    // appended. Sequence 0 starts the file afresh even then, which gives the same content.
    const bool repeated = sequence == std::exchange(lastSequence, sequence);
    const std::string name = textAt(command, 9, 32);
    if (sequence == 255) {
        // The first 255 has already emptied openFile, so storing again on a repeat would replace
        // the file with nothing.
        if (!repeated || !data.files.count(name)) data.files[name] = std::exchange(openFile, {});
        if (!model.acknowledges) return;
    } else if (sequence == 0 || !repeated) {
        if (sequence == 0) openFile.clear();
        openFile.insert(openFile.end(), &command[44], &command[44] + wordAt(command, 42));
    }
    answer(record({32}, 556));
}

Bytes SimulatedEthernet::readFileChunk(const Bytes& request)
{
    Bytes bytes = record({32}, 556);
    const auto file = data.files.find(textAt(request, 9, 32));
    if (file == data.files.end()) {
        std::fill(bytes.begin() + 42, bytes.end(), 0xCD); // a host must go by the sequence byte alone
        return bytes;
    }
    if (request[41] == 0) readPosition = 0;
    const std::size_t length = std::min<std::size_t>(512, file->second.size() - readPosition);
    // Only a full chunk promises more. A file of 1000 bytes goes out as 512 with 1 and 488 with 2;
    // one of 1024 needs a third answer of length 0 with 2.
    bytes[41] = length == 512 ? 1 : 2;
    writeLowByteFirst(&bytes[42], 2, length);
    std::copy_n(file->second.begin() + readPosition, length, &bytes[44]);
    readPosition += length;
    return bytes;
}

void SimulatedEthernet::restart()
{
    dropLink();
    ++data.restarts;
    data.mode = 3;
    backAt = currentMicroseconds() + kRestartMicroseconds;
    answersOnceMore = true;
    data.silent |= data.staysAway;
    const auto firmware = std::find_if(data.files.begin(), data.files.end(), [](const auto& file) {
        return file.first.find("_Firmware.bin") != std::string::npos;
    });
    // A test may have set an older firmware; a stored firmware file brings the model's own number
    // back.
    if (firmware != data.files.end()) data.firmware = model.firmware;
}

void SimulatedEthernet::answer(Bytes bytes)
{
    // The key is the number of answers still to come before the fault. A fault at 2 moves to 1 and
    // then to 0 with the next two answers, which go out unharmed, and strikes the third.
    std::map<int, Fault> faults = std::exchange(data.faults, {});
    for (const auto& [number, fault] : faults)
        if (number > 0) data.faults[number - 1] = fault;

    std::uint64_t due = 0;
    if (faults.count(0)) {
        switch (faults[0]) {
        case Fault::HalfLate:
            // The first half is due at once, and the rest follows after the delay as an entry of
            // its own.
            outgoing.push_back({0, takeFront(bytes, bytes.size() / 2)});
            [[fallthrough]];
        case Fault::Late:
            due = currentMicroseconds() + kLateMicroseconds;
            break;
        case Fault::Lost:
            return;
        case Fault::Wrong:
            bytes[8] = 99;
            break;
        case Fault::TooMuchData:
            writeLowByteFirst(&bytes.at(isLnk1() ? 10 : 42), 2, 0xFFFF);
            break;
        case Fault::LinkLost:
            return dropLink();
        }
    }
    outgoing.push_back({due, std::move(bytes)});
}

void SimulatedEthernet::serveRemote()
{
    if (!model.acknowledges || data.refusesRemote) {
        if (remoteListener >= 0) ::shutdown(remoteListener, SHUT_RDWR);
        closeSocket(remoteListener);
    } else if (remoteListener < 0) {
        // The listener doesn't block, so accept4 returns at once when nobody calls, and the thread
        // goes on. A new caller replaces the one before.
        remoteListener = boundSocket(SOCK_STREAM | SOCK_NONBLOCK, address, kRemotePort);
        ::listen(remoteListener, 5);
    } else if (const int accepted = ::accept4(remoteListener, nullptr, nullptr, SOCK_CLOEXEC); accepted >= 0) {
        closeSocket(remote.descriptor);
        remote = {accepted, {}};
        ++data.remoteConnections;
    }
    if (remote.descriptor < 0) return;
    if (!receiveInto(remote.received, remote.descriptor)) closeSocket(remote.descriptor);
    // The code at index 8 decides the size, so nine bytes must be there before a record can be
    // measured.
    while (remote.received.size() > 8) {
        const int code = remote.received[8];
        const std::size_t size = code == 101 ? 12 : code == 109 ? 24 : model.commandSize;
        if (remote.received.size() < size) break;
        data.remoteRecords.push_back(takeFront(remote.received, size));
        if (code == 9) sendOnRemote(record({9, 0, 8}, 14));
        // A fault at 0, of whatever kind, swallows this answer and is used up; remote answers
        // don't count the other faults down.
        if (code == 31 && !data.faults.erase(0)) sendOnRemote(readFileChunk(data.remoteRecords.back()));
    }
}
