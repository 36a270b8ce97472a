// The library server on a port of the loopback. It keeps uploaded files and serves them again, and can be told to
// reply wrongly or late. It runs in the thread's event loop.
#pragma once

#include <QMap>
#include <QTcpServer>

#include <climits>

class SimulatedLibraryServer
{
public:
    enum class Fault {
        None,
        Status500,
        CutInHalf,
        Huge,    // announces an answer for which there is no memory
        Silence, // does nothing
        HangUp,  // does what was asked, then closes the connection without a reply
        Late,    // does what was asked, and holds the reply back for sendLateReplies
    };

    SimulatedLibraryServer();

    QString address() const;
    bool holdsReply() const { return !lateReplies_.isEmpty(); }
    // Sends at most that many more bytes of each reply that is held back.
    void sendLateReplies(int byteCount = INT_MAX);

    Fault fault = Fault::None;
    QByteArray loginReply = "<DTC>12<DTC>\r\n1.306<DTC>"; // to the right password
    QByteArray archive;
    // By their names below the server's library folder, with slashes.
    QMap<QString, QByteArray> files;
    QList<QByteArray> requests;

private:
    void serve(QTcpSocket& client);
    QByteArray answerForm(const QByteArray& form);
    QByteArray urlOf(const QString& name) const;

    QTcpServer server_;
    QMap<QTcpSocket*, QByteArray> lateReplies_;
};
