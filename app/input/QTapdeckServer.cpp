/*
 * Speaks a small text protocol over UDP: a datagram is a row of names and values joined by "&",
 * and the first must be an action. The thread binds the socket, opens the semaphore for whoever
 * waits on it and then serves datagrams in its event loop. Changes of elements leave as a signal;
 * answers, and values from other threads, go through reply() to the address that spoke last. Calls
 * from outside are posted to the socket, since it may be used in its own thread alone.
 */
#include "app/input/QTapdeckServer.h"

#include <QColor>
#include <QCoreApplication>
#include <QUdpSocket>

namespace {

struct Word
{
    const char* text;
    int number;
};
constexpr Word kTypes[] = {{"sld", CControlMessage::Slider},
                           {"btn", CControlMessage::Button},
                           {"cw", CControlMessage::ColorWheel},
                           {"pt", CControlMessage::Point},
                           {"dial", CControlMessage::Dial}};
constexpr Word kEvents[] = {
    {"down", CControlMessage::Down}, {"move", CControlMessage::Move}, {"up", CControlMessage::Up}};

template <size_t Count>
int numberOf(const Word (&words)[Count], const QString& text, int otherwise)
{
    for (const Word& word : words)
        if (text == QLatin1String(word.text)) return word.number;
    return otherwise;
}

// Hue, saturation and brightness as an opaque colour word; black for numbers out of range or missing.
int colourWord(const QStringList& parts)
{
    constexpr int kBlack = static_cast<int>(0xFF000000u);
    if (parts.size() < 3) return kBlack;
    const int hue = parts[0].toInt();
    const int saturation = parts[1].toInt();
    const int brightness = parts[2].toInt();
    if (hue < 0 || hue > 359 || saturation < 0 || saturation > 255 || brightness < 0 || brightness > 255) return kBlack;
    // The word has its top bit set, so as an int it is negative: "0,255,255" is pure red,
    // 0xFFFF0000, which is -65536.
    return static_cast<int>(QColor::fromHsv(hue, saturation, brightness).rgb());
}

int valueOf(int type, const QString& text)
{
    const QStringList parts = text.split(',');
    switch (type) {
    case CControlMessage::ColorWheel:
        return colourWord(parts);
    case CControlMessage::Point:
        if (parts.size() < 2) return 0;
        // The first number fills the upper 16 bits, the second the lower: "2,3" gives 131075.
        // Unsigned arithmetic wraps where an int would overflow, which is from 32768 in the first
        // number on.
        return static_cast<int>(static_cast<quint32>(parts[0].toInt()) * 65536u +
                                static_cast<quint32>(parts[1].toInt()));
    default:
        return text.toInt();
    }
}

// The message of an "update_element": fields of a name and a value with "=" between.
CControlMessage messageOf(const QStringList& fields)
{
    CControlMessage message;
    message.setRemote(CControlMessage::NoElement, 0, 0);
    QString valueText;
    // Filled only when a known type comes after the value: "value=5&type=sld" gives 5,
    // "type=sld&value=5" gives 0.
    QString typedValueText;
    for (const QString& each : fields) {
        const QStringList field = each.split('=');
        if (field.size() < 2) continue;
        if (field[0] == "id") {
            message.id = field[1].toInt();
        } else if (field[0] == "value") {
            valueText = field[1];
        } else if (field[0] == "event") {
            message.event = numberOf(kEvents, field[1], message.event);
        } else if (field[0] == "type") {
            const int type = numberOf(kTypes, field[1], CControlMessage::NoElement);
            if (type == CControlMessage::NoElement) continue;
            // The app sends the value before the type that tells how to read it.
            message.type = type;
            typedValueText = valueText;
        }
    }
    message.value = valueOf(message.type, typedValueText);
    return message;
}

} // namespace

QTapdeckServer::QTapdeckServer(quint16 port) : wantedPort_(port) {}

QTapdeckServer::~QTapdeckServer()
{
    if (!isRunning() && !isFinished()) return; // never started
    // Once the permit is there, socket_ is set. Posted to the socket, exit() runs in the server's
    // thread, and if exec() hasn't begun yet, the call waits in the queue.
    listening_.acquire();
    if (socket_)
        QMetaObject::invokeMethod(
            socket_, [this] { exit(0); }, Qt::QueuedConnection);
    wait();
}

quint16 QTapdeckServer::port()
{
    // The one permit is a gate: it is given back at once so that later callers pass, too. The
    // thread must have been started, else this waits for good.
    listening_.acquire();
    listening_.release();
    return boundPort_;
}

void QTapdeckServer::sendElementValue(const CControlMessage& message)
{
    listening_.acquire();
    const QString text = QString("action=update_element&id=%1&value=%2").arg(message.id).arg(message.getValue());
    QMetaObject::invokeMethod(
        socket_, [this, text] { reply(text); }, Qt::QueuedConnection);
    listening_.release();
}

void QTapdeckServer::run()
{
    QUdpSocket socket;
    socket_ = &socket;
    if (socket.bind(QHostAddress::Any, wantedPort_))
        boundPort_ = socket.localPort();
    else
        qWarning(" QTapdeckServer bind() error");
    // The QThread object belongs to the thread that created it, so the socket, which belongs to
    // this one, is the context of the call.
    connect(
        &socket, &QUdpSocket::readyRead, &socket, [this] { readPendingDatagrams(); }, Qt::DirectConnection);
    // Also after a failed bind, so that port() can return 0 instead of waiting.
    listening_.release();
    exec();
}

void QTapdeckServer::readPendingDatagrams()
{
    // The system drops a damaged datagram after it was announced. The socket tells of the next one only if somebody has
    // tried to read it.
    do {
        constexpr int kLargest = 0xFFFF;
        QByteArray data(kLargest, Qt::Uninitialized);
        QHostAddress peer;
        quint16 port = 0;
        const qint64 size = socket_->readDatagram(data.data(), data.size(), &peer, &port);
        if (size < 0) return;
        peer_ = peer;
        peerPort_ = port;
        data.truncate(static_cast<int>(size));
        processDatagram(QString::fromUtf8(data).split('&'));
    } while (socket_->hasPendingDatagrams());
}

void QTapdeckServer::processDatagram(const QStringList& fields)
{
    // Splitting even an empty text gives one field, so first() has something to return.
    const QStringList request = fields.first().split('=');
    if (request.size() < 2 || request[0] != "action") return;

    if (request[1] == "discover") {
        reply("action=alive&name=" + QCoreApplication::applicationName() + "&learn_mode=1");
    } else if (request[1] == "ready") {
        ready_ = true;
    } else if (request[1] == "update_element") {
        ready_ = true;
        emit msgReceived(messageOf(fields.mid(1)));
    }
}

void QTapdeckServer::reply(const QString& text)
{
    if (!peer_.isNull()) socket_->writeDatagram(text.toLocal8Bit(), peer_, peerPort_);
}
