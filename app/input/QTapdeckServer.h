// The link to the remote-control app on a phone or tablet: one UDP socket in a thread of its own. The app finds the
// program, sends what its user moves, and is told when a bound control changes here. Owned by the application object.
#pragma once

#include "Core/show/CControlMessage.h"

#include <QHostAddress>
#include <QSemaphore>
#include <QStringList>
#include <QThread>

#include <atomic>

class QUdpSocket;

class QTapdeckServer : public QThread
{
    Q_OBJECT

public:
    static constexpr quint16 kPort = 4003;

    // Port 0 takes any free one.
    explicit QTapdeckServer(quint16 port = kPort);
    // Ends the thread and waits for it.
    ~QTapdeckServer() override;

    // True once an app has announced itself.
    bool isReady() const { return ready_; }
    // The port in use, 0 when binding failed. Waits until the thread has its socket.
    quint16 port();

    // Tells the app that spoke last the new value of one of its elements. Any thread.
    void sendElementValue(const CControlMessage& message);

signals:
    // One change of an element; emitted in the server's thread.
    void msgReceived(CControlMessage message);

private:
    void run() override;
    // These three run in the server's thread.
    void readPendingDatagrams();
    void processDatagram(const QStringList& fields);
    void reply(const QString& text);

    const quint16 wantedPort_;
    std::atomic<bool> ready_{false};
    std::atomic<quint16> boundPort_{0};
    // Released once the socket is bound and the thread accepts calls.
    QSemaphore listening_;
    QUdpSocket* socket_ = nullptr;
    // Who spoke last; the server's thread alone uses them.
    QHostAddress peer_;
    quint16 peerPort_ = 0;
};
