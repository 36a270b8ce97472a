#pragma once

#include "host/network/VAK_HostAddress.h"

#include <atomic>
#include <cstdint>
#include <deque>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// Makes the loopback the only adapter that the hardware library knows, for as long as it lives.
class LoopbackAdapter
{
public:
    LoopbackAdapter();
    ~LoopbackAdapter();
    LoopbackAdapter(const LoopbackAdapter&) = delete;
    LoopbackAdapter& operator=(const LoopbackAdapter&) = delete;
};

// One of the maker's Ethernet interfaces at an address of the loopback network, with a thread of its own. It speaks the
// protocol from the device's side and shares no code with the host's.
class SimulatedEthernet
{
public:
    using Bytes = std::vector<std::uint8_t>;

    struct Model
    {
        const char* name;
        const char* tag;
        std::uint32_t serialNumber;
        std::uint16_t firmware; // 121 is 1.21
        std::size_t commandSize;
        bool acknowledges; // keep-alives, modes, erasing and closing; these models have the remote-control port
    };
    // "Lnk1", "Bront1ANet", "Bront1BNet", "Bront3ANet", "Kavel7BNet", "Kavel7CNet"; null for any other name.
    static const Model* findModel(const std::string& name);

    // What can happen to an answer on the command link. Late ones take a second and a half on the library's clock.
    enum class Fault { Late, HalfLate, Lost, Wrong, TooMuchData, LinkLost };

    // All that a test may look at or change, through `state`.
    struct State
    {
        std::string name = "HALL";
        std::string password = "secret";
        std::uint32_t serialNumber = 0;
        std::uint16_t firmware = 0;
        std::uint32_t protocolVersion = 0;
        std::uint32_t memoryUnits = 64 * 1024;
        std::int64_t buildTime = 1407143640;

        bool busy = false;      // says so although it has no session
        bool silent = false;    // the cable is out
        bool staysAway = false; // falls silent at the next restart
        bool connectsBack = true;
        bool refusesRemote = false;
        std::map<int, Fault> faults; // by the number of the answer: 0 is the next one
        int requestsUntilCut = -1;   // then it falls silent instead of taking the next one; negative for never

        int mode = 3;
        bool linked = false;
        int sessions = 0;
        int restarts = 0;
        int polls = 0;
        Bytes connectRequest;
        std::vector<int> commands;        // on the command link
        std::vector<Bytes> universeModes; // bytes 10 to 13 of those commands
        std::vector<int> sequenceBytes;   // of the file chunks
        std::map<std::string, Bytes> files;
        Bytes image;      // Lnk1
        Bytes parameters; // Lnk1

        std::map<int, Bytes> frames;           // the last datagram of each universe
        std::vector<std::uint64_t> frameTimes; // of the first universe, in currentMicroseconds

        int remoteConnections = 0;
        std::vector<Bytes> remoteRecords;
    };

    // The state, locked to the end of the expression: hardware.state()->mode.
    class LockedState
    {
    public:
        LockedState(std::recursive_mutex& mutex, State& state) : lock(mutex), state(state) {}
        State* operator->() { return &state; }

    private:
        std::unique_lock<std::recursive_mutex> lock;
        State& state;
    };

    // At 127.0.0.<host>.
    explicit SimulatedEthernet(const std::string& model, std::uint8_t host = 2);
    ~SimulatedEthernet();
    SimulatedEthernet(const SimulatedEthernet&) = delete;
    SimulatedEthernet& operator=(const SimulatedEthernet&) = delete;

    LockedState state() { return {mutex, data}; }
    // Copies, for comparing.
    State snapshot();
    VAK_HostAddress getAddress();
    // The levels of a universe's last frame; empty before the first.
    Bytes levels(int universe);

    // Sends the discovery answer unasked.
    void announce();
    // Drops the link and takes another address.
    void moveTo(std::uint8_t host);
    void dropLink();
    void sendDmxIn(int universe, const Bytes& levels, int claimedCount);

    // The tag and these bytes.
    Bytes record(const Bytes& rest, std::size_t size = 0) const;
    // Anything at all, on each of the three ways to the host.
    void sendDatagram(const Bytes& datagram);
    void sendOnLink(const Bytes& bytes);
    void sendOnRemote(const Bytes& bytes);

private:
    struct Connection
    {
        int descriptor = -1;
        Bytes received;
    };
    struct Delayed
    {
        std::uint64_t due;
        Bytes bytes;
    };

    bool isLnk1() const { return model.commandSize == 1022; }
    void bindTo(std::uint8_t host);
    void run();
    void serve();
    bool isCutNow();

    void onDatagram(const Bytes& datagram);
    void connectBack(const Bytes& request);
    void onCommand(const Bytes& command);
    void onLnk1Command(const Bytes& command);
    void onFileChunk(const Bytes& command);
    Bytes readFileChunk(const Bytes& request);
    void restart();
    void answer(Bytes bytes);
    void serveRemote();

    const Model& model;
    std::recursive_mutex mutex; // guards everything
    State data;
    VAK_HostAddress address;
    int broadcastSocket = -1;
    int datagramSocket = -1;
    int remoteListener = -1;
    Connection link;
    Connection remote;
    bool sessionStarted = false;
    std::deque<Delayed> outgoing;
    std::uint64_t backAt = 0; // the end of a restart
    bool answersOnceMore = false;
    Bytes openFile;
    int lastSequence = -1;
    std::size_t readPosition = 0;

    std::atomic<bool> stopping{false};
    std::thread thread;
};
