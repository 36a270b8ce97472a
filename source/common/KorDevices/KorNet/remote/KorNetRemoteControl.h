#pragma once

#include "KorDevices/KorNet/remote/RemoteControlProtocol.h"
#include "devices/interfaces/VAK_RemoteControlInterface.h"
#include "host/network/VAK_TcpSocket.h"
#include "runtime/threads/VAK_ElapsedTimer.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <memory>

class VAK_KorNetDevice;

// The remote-control link of an Ethernet interface: a TCP connection of its own, independent of the session. Callers
// send on their threads; a RemoteControlThread reads, and calls the listeners. A member of its device.
class KorNetRemoteControl : public VAK_RemoteControlInterface
{
public:
    KorNetRemoteControl(VAK_KorNetDevice& device, const RemoteControlProtocol& protocol);
    ~KorNetRemoteControl() override;

    std::vector<std::string> getVariableNames() const override { return protocol.variableNames; }
    std::vector<std::string> getKeyNames() const override { return protocol.keyNames; }
    std::set<int> getKeyEvents(const std::string& keyName) const override;

    // A listener may stop the link, but neither start it nor read a file.
    bool start() override;
    void stop(int errorCode = 0) override;

    bool sendEvent(const std::string& keyName, std::uint8_t event, int value) override;
    bool sendCommand(int first, int second, int third, int fourth, int fifth) override;
    bool readFile(const std::string& fileName, std::vector<std::uint8_t>& data) override;

private:
    class RemoteControlThread;

    struct FileRead
    {
        std::string name;
        KorNet::Bytes data;
        bool isPending = false;
        int result = 0;
        VAK_ElapsedTimer chunkTimer;
    };

    bool connectRemoteSocket();
    void disconnectRemoteSocket();
    bool checkActive() const;
    // Fills the record with zeros up to the size.
    bool send(KorNet::Bytes record, std::size_t size = 0);

    // The link's thread. False, with the error recorded, when the link can't go on.
    bool readRecords();
    bool readRecord(bool& hadOurTag);
    bool reconnect();
    void handleStatus(const RemoteControlProtocol::Layout& layout, const KorNet::Bytes& record);
    void handleFileChunk(const KorNet::Bytes& record);

    // With the link's mutex held.
    bool requestChunk();
    void endRead(int result);

    VAK_KorNetDevice& device;
    const RemoteControlProtocol& protocol;

    VAK_Mutex controlMutex; // one start or stop at a time; the link's thread never takes it
    std::atomic<bool> stopWanted{false};

    VAK_Mutex linkMutex; // guards sending and the file read
    VAK_TcpSocket remoteSocket;
    bool isConnected = false;
    FileRead fileRead;
    VAK_WaitCondition readEnded;

    // The link's thread only.
    bool firstStatus = true;
    std::map<const RemoteControlProtocol::Layout*, KorNet::Bytes> lastStatus;

    const std::unique_ptr<RemoteControlThread> remoteThread;
};
