#pragma once

#include "KorDevices/KorNet/bus/KorNetRecord.h"
#include "KorDevices/KorNet/protocol/KorNetLinkRules.h"
#include "KorDevices/models/KorModel.h"
#include "devices/interfaces/VAK_EthernetInterface.h"
#include "host/network/VAK_UdpSocket.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <atomic>
#include <memory>

class KorNetSession;
class VAK_KorNetBus;

// Base of the maker's interfaces on Ethernet. What the interface is, it says in its discovery answers; a full opening
// adds a session: a TCP link for commands and a UDP socket for DMX. The bus owns the device.
//
// Commands run under the device lock and may hold it for seconds. Answers and DMX don't need it: a silent interface
// delays neither the discovery of others nor the playback.
class VAK_KorNetDevice : public virtual KorModel, public virtual VAK_EthernetInterface
{
public:
    ~VAK_KorNetDevice() override;

    // For the bus.

    // Takes the identity and the address at once, on the receive thread.
    void onPoolAnswer(const KorNetRecord& record);
    // Does what the last answer means for the state: the interface is busy or free, or has moved and is opened again.
    // False while somebody else holds the device lock.
    bool applyPoolAnswer();
    // Any other datagram from the interface's address, on the receive thread.
    virtual void onDeviceDatagram(const KorNet::Bytes&) {}
    bool sendAlive();

    // For the parts of the device. All but the commands may be called on any thread.

    KorNet::Family getFamily() const { return family; }
    const KorNet::LinkRules& getLinkRules() { return KorNet::linkRulesOf(family, getFirmwareVersion()); }
    bool sendPool();
    // Polls until the interface answers; VAK_TimeOut when it doesn't in time.
    bool waitPoolAnswer(int milliseconds, std::uint64_t* microseconds = nullptr);
    // Whether DMX can go in and out now; VAK_UsageError in another working mode.
    bool checkLive();
    // Never waits. Closes the device when the network is gone.
    bool sendDatagram(const KorNet::DmxDatagram& datagram);
    // One that came to the session's own socket; never waits.
    bool receiveDatagram(KorNet::Bytes& datagram, VAK_HostAddress& sender)
    {
        return udpSocket.receiveFrom(datagram, sender);
    }
    virtual bool getHardwareInfo() { return notSupported(); }
    // Whether a long wait should end because the device or the bus is being closed.
    bool isCancelled() const;
    // The interface gets no frames meanwhile.
    bool isTransferringFile() const { return transferringFile; }

    // Commands, with the device lock held. A close from another thread ends a wait. When the link is lost, or an answer
    // doesn't come, the device is closed, in a state in which the host opens it again.
    bool sendCommand(KorNet::Bytes record);
    bool sendCommand(KorNet::Command command) { return sendCommand(KorNet::makeRecord(family, command)); }
    // Waits in tries of KorNet::kTryTime.
    bool receiveAnswer(KorNet::Bytes& answer, std::size_t length, int milliseconds);
    // The same for a command that may go without an answer, or is sent again: a time-out leaves the device open.
    bool awaitAnswer(KorNet::Bytes& answer, std::size_t length, int milliseconds);

    // VAK_Device
    void close(int newState = Closed) override;
    bool restart(bool hotPlugExpected, bool waitForDevice) override;
    bool isCommunicationOpen() override;
    int getBusType() override;

    // VAK_KorDevice
    bool canQueryProtocolSupport() override { return false; }
    bool queryProtocolSupport(bool& accepted) override;
    bool setMode(int mode) override;
    bool checkTransferReady(bool allowListenerThread) override;
    // No block can be read: what is known came with the last answer.
    bool updateParameters(bool) override { return true; }

    // VAK_KorSettingsInterface
    bool reloadSettings() override;
    std::string getNameParameter() override;
    void setNameParameter(const std::string& name) override;
    std::string getPasswordParameter() override;
    void setPasswordParameter(const std::string& password) override;
    bool writeParameterBlock(const void*, std::size_t) override { return notSupported(); }
    bool readParameterBlock(void*, std::size_t) override { return notSupported(); }

    // VAK_FirmwareManagementInterface: there is no boot loader on the network.
    std::int64_t getFirmwareBuildTime() override { return 0; }
    bool isFirmwareUpdateSupported() override { return false; }
    bool updateFirmware(VAK_FirmwareChannel channel) override;
    bool sendBootloaderRequest(bool hotPlugExpected) override;
    VAK_Device* enterBootloader(bool hotPlugExpected) override;

    // VAK_DmxIoInterface
    bool isDmxReady() override { return setMode(LiveDmx); }

    // VAK_EthernetInterface
    VAK_HostAddress getIpAddress() override;
    VAK_HostAddress getNetworkMask() override;
    bool getMacAddress(std::vector<unsigned char>&) override { return notSupported(); }
    bool canSetAddress() override { return false; }
    Capabilities getCapabilities() override { return {}; }
    bool setConfiguration(const Configuration&) override { return notSupported(); }
    bool getConfiguration(Configuration&) override { return notSupported(); }
    bool locateOnNetwork(std::uint64_t* microseconds = nullptr) override;

protected:
    // What a record is acknowledged with: an answer of `length` bytes that begins with `expected`, within `tries`
    // time-outs of a second.
    struct Acknowledge
    {
        KorNet::Bytes expected;
        std::size_t length;
        int tries;
    };

    // Holds the device lock and keeps frames from the interface.
    class FileTransfer
    {
    public:
        explicit FileTransfer(VAK_KorNetDevice& device);
        ~FileTransfer();

    private:
        VAK_KorNetDevice& device;
        const VAK_MutexLocker locker;
        const bool isNested;
    };

    // The wait for an interface that restarts: whoever waits also opens it. When the wait has ended without that, or
    // there was none, it is left to the host, in state Disconnected.
    class ReturnWait
    {
    public:
        explicit ReturnWait(VAK_KorNetDevice& device);
        ~ReturnWait();
        // Whether the host has closed the device meanwhile.
        bool isGivenUp() const;

    private:
        VAK_KorNetDevice& device;
    };

    // The model's constructor goes on with takeFirstAnswer.
    VAK_KorNetDevice(VAK_KorNetBus& bus, const KorNetRecord& record);
    void takeFirstAnswer(const KorNetRecord& record);

    // False with VAK_NotSupported.
    static bool notSupported();

    bool connect(bool full) override;
    bool initialize(bool full) override;
    bool writeParameters(const void* block, std::size_t size) override;
    std::unique_ptr<VAK_DmxUniverse> makeUniverse(unsigned index, const VAK_DmxCapabilities& capabilities) override;

    // Under the answer's lock.
    virtual void setPoolAnswer(const KorNet::Answer& answer);
    // Whether the device is in state Busy while its answers say so.
    virtual bool showsBusyState() { return true; }
    // A password that was read another way; an edited one stays.
    void takePassword(const std::string& password);
    // Name and password have been written: a reload returns to them, also before the next answer has come.
    void markIdentityStored();
    std::uint32_t getMemoryUnits() const { return memoryUnits; }

    // VAK_CommunicationError for another answer.
    bool readAcknowledge(const Acknowledge& acknowledge);
    // Sends a chunk until it is acknowledged, at most `sends` times.
    bool sendChunk(const KorNet::Bytes& record, const Acknowledge& acknowledge, int sends);
    // For an interface that restarts: polls all networks, half a second a round, and opens it where it answers.
    bool reopenWhenBack(int rounds);
    VAK_KorNetBus& bus;

private:
    bool startSession();
    void endSession();
    // Whether answers come from another address, and none from that of the session.
    bool hasMoved();
    void closeAfterError(int newState);
    void handleLinkError();
    bool awaitAcknowledge(const Acknowledge& acknowledge);
    bool giveUp();

    std::uint64_t getAnswerCount();
    bool waitForAnswerAfter(std::uint64_t count, int milliseconds);

    const KorNet::Family family;
    std::unique_ptr<KorNetSession> session; // guarded by the device lock
    VAK_UdpSocket udpSocket;                // open while there is a session
    std::atomic<bool> transferringFile{false};
    std::atomic<int> closeRequests{0}; // that wait for the device lock
    std::atomic<bool> returnAwaited{false};

    std::atomic<bool> busyFlag{false};
    std::atomic<std::uint32_t> protocolVersion{0};
    std::atomic<std::uint32_t> memoryUnits{0};
    std::atomic<bool> answerApplied{true};

    VAK_Mutex answerMutex; // guards what follows, and name and password
    VAK_WaitCondition answerCondition;
    std::uint64_t answerCount = 0;
    KorNet::Answer lastAnswer;
    VAK_HostAddress address;
    VAK_HostAddress mask;
    VAK_HostAddress sessionAddress;
};
