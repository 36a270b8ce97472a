// The library server on a port of the loopback. It keeps uploaded files and serves them again, and can be told to
// answer wrongly. It runs in the thread's event loop.
#pragma once

#include <QMap>
#include <QTcpServer>

class SimulatedLibraryServer
{
public:
    enum class Fault { None, Status500, CutInHalf, Silence };

    SimulatedLibraryServer();

    QString address() const;

    Fault fault = Fault::None;
    QByteArray archive;
    // By their names below the server's library folder, with slashes.
    QMap<QString, QByteArray> files;
    QList<QByteArray> requests;

private:
    void serve(QTcpSocket& client);
    QByteArray answerForm(const QByteArray& form);
    QByteArray urlOf(const QString& name) const;

    QTcpServer server_;
};
