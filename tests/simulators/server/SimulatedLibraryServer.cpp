/*
 * Turns each complete HTTP request into one reply. The body comes from the stored files, the
 * archive or answerForm, and the fault then decides what of it is sent and when. Forms write to
 * the same map that downloads read, so an upload can be fetched at once. A late reply waits in
 * lateReplies_, under its socket, until sendLateReplies has sent the last of it.
 */
#include "simulators/server/SimulatedLibraryServer.h"

#include <QTcpSocket>

namespace {

// One marker opens the list and one closes each field, with line breaks between fields. An empty
// list is a single marker.
QByteArray fieldList(const QByteArrayList& fields)
{
    return "<DTC>" + fields.join("<DTC>\r\n") + (fields.isEmpty() ? "" : "<DTC>");
}

QByteArray unescaped(QByteArray data)
{
    // No replacement puts in a character that occurs in a marker, so the order of these calls
    // doesn't matter.
    return data.replace("<AND>", "&")
        .replace("<PLUS>", "+")
        .replace("<PCT>", "%")
        .replace("<DBQ>", "\"")
        .replace("<SPQ>", "'")
        .replace("<ATS>", "\\");
}

} // namespace

SimulatedLibraryServer::SimulatedLibraryServer()
{
    // Without a port given, the system picks a free one; address() has to ask for it.
    server_.listen(QHostAddress::LocalHost);
    QObject::connect(&server_, &QTcpServer::newConnection, [this] {
        while (QTcpSocket* client = server_.nextPendingConnection())
            QObject::connect(client, &QTcpSocket::readyRead, [this, client] { serve(*client); });
    });
}

QString SimulatedLibraryServer::address() const
{
    return QString("http://127.0.0.1:%1").arg(server_.serverPort());
}

QByteArray SimulatedLibraryServer::urlOf(const QString& name) const
{
    return (address() + "/ZFL2/" + name).toLatin1();
}

void SimulatedLibraryServer::serve(QTcpSocket& client)
{
    // Peeking leaves the bytes in the socket, so a request that arrives in parts is seen from its
    // start each time.
    const QByteArray request = client.peek(client.bytesAvailable());
    const int headerEnd = request.indexOf("\r\n\r\n");
    if (headerEnd < 0) return;
    const QString header = request.left(headerEnd);
    const QByteArray form = request.mid(headerEnd + 4);
    // Without a Content-Length the number reads as 0, and the request is complete with its header.
    if (form.size() < header.section("Content-Length: ", 1).section('\r', 0, 0).toInt()) return;
    client.readAll();
    // Comes before answerForm, so a form is neither recorded nor stored.
    if (fault == Fault::Silence) return;

    const QString path = QByteArray::fromPercentEncoding(header.section(' ', 1, 1).toLatin1());
    // An unknown name gives an empty body with status 200.
    QByteArray body = path == "/Synchro.zip" ? archive : files.value(path.section("/ZFL2/", 1));
    if (path == "/ZFL_Lib/ZFL_Lib_Process.php") body = answerForm(form);
    QByteArray reply = fault == Fault::Status500 ? "HTTP/1.1 500 Broken\r\n" : "HTTP/1.1 200 OK\r\n";
    // Huge announces 2^40 bytes but sends the real body; CutInHalf announces the full length and
    // sends half.
    const qint64 length = fault == Fault::Huge ? 1LL << 40 : body.size();
    reply += "Connection: close\r\nContent-Length: " + QByteArray::number(length) + "\r\n\r\n";
    reply += fault == Fault::CutInHalf ? body.left(body.size() / 2) : body;
    if (fault == Fault::Late) {
        lateReplies_[&client] = reply;
        return;
    }
    if (fault != Fault::HangUp) client.write(reply);
    client.disconnectFromHost();
}

void SimulatedLibraryServer::sendLateReplies(int byteCount)
{
    // keys() is a copy, so entries can be removed inside the loop.
    for (QTcpSocket* client : lateReplies_.keys()) {
        QByteArray& reply = lateReplies_[client];
        if (client->state() == QTcpSocket::ConnectedState) client->write(reply.left(byteCount));
        // Shortened even if the client has gone, so that its entry runs out as well. With a
        // byteCount of 60, a reply of 100 bytes takes two calls.
        reply = reply.mid(byteCount);
        if (!reply.isEmpty()) continue;
        lateReplies_.remove(client);
        client->disconnectFromHost();
    }
}

QByteArray SimulatedLibraryServer::answerForm(const QByteArray& form)
{
    requests += form;
    QMap<QByteArray, QByteArray> values;
    // Split before decoding: a password sent as p%26w stays in one piece until text() decodes it.
    for (const QByteArray& pair : form.split('&'))
        values[pair.left(pair.indexOf('='))] = pair.mid(pair.indexOf('=') + 1);
    const auto text = [&values](const QByteArray& key) {
        return QString::fromLatin1(QByteArray::fromPercentEncoding(values[key]));
    };
    const auto name = [&text](const QByteArray& number) { return text("FILE_NAME" + number).replace('\\', '/'); };

    const QByteArray mode = values["MODE"];
    QByteArrayList fields;
    if (mode == "LOGIN") return text("PASSWORD") == "p&w" ? loginReply : "0";
    if (mode == "SYNCHRO") return address().toLatin1() + "/Synchro.zip\r\n";
    if (mode == "EMAILDATA")
        return fieldList({"7|8", "A spot|A wash", "1|99", "ann@example.org|bob@example.org", "German|Latin",
                          "North|South", "north@example.org|south@example.org", "English|German", "South", "German",
                          "Betreff", "Eins<LF>Zwei"});
    if (mode == "SEARCH") {
        for (const QString& file : files.keys())
            if (file.endsWith(".zfl2") && file.contains(text("LIB_NAME"))) fields << urlOf(file) << "C";
        return fieldList(fields);
    }
    for (const QByteArray number : {"1", "2"}) {
        // Looked up before the write below, so the first upload of a file is answered as not
        // existing, the next one as existing.
        const bool exists = files.contains(name(number));
        fields << (exists ? "1" : "0") << (exists ? "2030-1-2 3:4:5" : "NULL") << (exists ? urlOf(name(number)) : "");
        if (values["WRITE" + number] == "1") files[name(number)] = unescaped(values["DATA" + number]);
    }
    // Modes not handled above come through the loop too and can store files, but get only the
    // short answer.
    return mode == "SEND1" ? fieldList(fields) : "1\r\n";
}
