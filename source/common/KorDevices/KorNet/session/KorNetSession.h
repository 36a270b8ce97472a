#pragma once

#include "KorDevices/KorNet/protocol/KorNetProtocol.h"

#include <memory>

class VAK_TcpSocket;

// The command link to one interface: records of a fixed size go out, and some are followed by an answer whose length
// the command knows. The stream has no other framing, so this class keeps it in step when answers come late or in
// pieces. Owned by its device and used with the device lock held.
class KorNetSession
{
public:
    explicit KorNetSession(std::unique_ptr<VAK_TcpSocket> socket);
    ~KorNetSession();

    // Starts a command: drops what earlier ones left unread, then sends the record, filled with zeros to the size.
    // Fails with VAK_DisconnectedByPeer when the interface has closed the link.
    bool send(KorNet::Bytes record, std::size_t size);
    // Sends a record again whose answer has not come; that answer may still arrive.
    bool sendAgain(KorNet::Bytes record, std::size_t size);

    // Waits for an answer of this length. What has arrived of it is kept when the time runs out.
    bool receive(KorNet::Bytes& answer, std::size_t length, int milliseconds);

    // Whether a failure means only that nothing came in time. After any other one the link is of no more use.
    static bool isTimeOut(int error);

private:
    bool dropUnread();

    const std::unique_ptr<VAK_TcpSocket> socket;
    KorNet::Bytes received;       // the beginning of the next answer
    std::size_t missedLength = 0; // of the answer for which the time ran out last; 0 after one that came
};
