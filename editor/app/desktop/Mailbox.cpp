/*
 * Carries byte messages over local sockets. post() connects, writes and closes; on the other side
 * acceptSenders() waits for that disconnection, which marks the end of the message, and emits
 * received() from the event loop.
 */
#include "editor/app/desktop/Mailbox.h"

#include <QDir>
#include <QLocalSocket>
#include <QStandardPaths>

namespace zephora {
namespace {

constexpr int kPostTimeout = 2000; // milliseconds
constexpr int kLargestMessage = 1 << 16;

QDir folder()
{
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
}

} // namespace

Mailbox::Mailbox()
{
    server_.setSocketOptions(QLocalServer::UserAccessOption);
    connect(&server_, &QLocalServer::newConnection, this, &Mailbox::acceptSenders);
}

bool Mailbox::open(const QString& name)
{
    server_.close();
    // A socket file left by a dead program would make listen() fail. One in use would be removed
    // too, so the caller must know that the name is free.
    QLocalServer::removeServer(pathOf(name));
    return server_.listen(pathOf(name));
}

bool Mailbox::post(const QString& name, const QByteArray& message)
{
    if (pathOf(name).isEmpty()) return false;
    QLocalSocket socket;
    socket.connectToServer(pathOf(name), QIODevice::WriteOnly);
    if (!socket.waitForConnected(kPostTimeout)) return false;
    socket.write(message);
    // Without this wait the socket would be destroyed on return with bytes still in its buffer.
    while (socket.bytesToWrite() > 0)
        if (!socket.waitForBytesWritten(kPostTimeout)) return false;
    return true;
}

QStringList Mailbox::names()
{
    // Sockets are listed under QDir::System; QDir::Time puts the newest first.
    return folder().entryList(QDir::System, QDir::Time);
}

QString Mailbox::pathOf(const QString& name)
{
    return name.isEmpty() || name.contains('/') ? QString() : folder().filePath(name);
}

void Mailbox::acceptSenders()
{
    while (QLocalSocket* socket = server_.nextPendingConnection()) {
        socket->setReadBufferSize(kLargestMessage);
        // The message is read into the capture at once, so the queued call does not need the
        // socket. An empty message is delivered too.
        connect(socket, &QLocalSocket::disconnected, this, [this, socket] {
            // Queued: a receiver may open a dialog, which must not run inside the socket's own handler.
            QMetaObject::invokeMethod(
                this, [this, message = socket->readAll()] { emit received(message); }, Qt::QueuedConnection);
            socket->deleteLater();
        });
    }
}

} // namespace zephora
