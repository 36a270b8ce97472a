// Messages between programs of one user: a mailbox is a local socket in the user's runtime folder, and a message is
// all that is written to it over one connection. GUI thread only.
#pragma once

#include <QLocalServer>

namespace zephora {

class Mailbox : public QObject
{
    Q_OBJECT

public:
    Mailbox();

    // Takes the name over from a program that has ended without removing its socket.
    bool open(const QString& name);

    // Returns false if no mailbox of that name is open.
    static bool post(const QString& name, const QByteArray& message);
    // The names of all sockets in the folder, open or left behind.
    static QStringList names();
    // Empty for a name that would lead out of the folder.
    static QString pathOf(const QString& name);

signals:
    void received(const QByteArray& message);

private:
    void acceptSenders();

    QLocalServer server_;
};

} // namespace zephora
