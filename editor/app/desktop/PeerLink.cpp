/*
 * Exchanges text lines with one peer program through mailboxes. start() listens before it looks
 * for the peer, so that an answer to the greeting finds the mailbox open. handle() turns incoming
 * lines into signals, and post() writes to the mailbox name kept in peerWindow_.
 */
#include "editor/app/desktop/PeerLink.h"

#include "editor/context/Settings.h"
#include "editor/support/ApplicationFolder.h"

#include <QDir>

namespace zephora {
namespace {

QString requestedLibrary()
{
    const QDir folder(applicationFolder());
    QString path;
    for (const auto& [key, value] : readKeyValues(folder.filePath("libpath")))
        if (key == "PATH") path = value;
    // Without a PATH the result stays empty instead of becoming the folder itself.
    return path.isEmpty() ? path : folder.absoluteFilePath(path.replace('\\', '/'));
}

} // namespace

void PeerLink::start()
{
    connect(&mailbox_, &Mailbox::received, this, [this](const QByteArray& message) {
        for (const QByteArray& line : message.split('\n'))
            handle(line);
    });
    mailbox_.open(kEditorMailbox);
    findPeerWindow();
}

bool PeerLink::post(Message message, const QString& first, int second) const
{
    // Fields are parted by blanks, so the first parameter must hold none.
    const QStringList fields = {QString::number(message), first, QString::number(second)};
    return Mailbox::post(peerWindow_, fields.join(' ').toUtf8() + '\n');
}

void PeerLink::findPeerWindow()
{
    for (const QString& name : Mailbox::names()) {
        if (!name.contains("ZephZFL2") || name.contains("Microsoft")) continue;
        peerWindow_ = name;
        // post() sends to peerWindow_, which is therefore set before the attempt. A socket left
        // behind refuses the connection, and the next name is tried.
        if (post(EditorIsHere, kEditorMailbox)) return;
    }
    // Mailbox::post() returns false for an empty name, which is how messages without a peer are
    // dropped.
    peerWindow_.clear();
}

void PeerLink::handle(const QByteArray& line)
{
    // The empty piece after the final newline gives number 0, which matches no case.
    const QStringList fields = QString::fromUtf8(line).simplified().split(' ');
    switch (fields.first().toInt()) {
    case PeerRegisters:
        peerWindow_ = fields.value(1);
        post(EditorIsHere, kEditorMailbox);
        break;
    case OpenLibrary:
        emit openRequested(requestedLibrary());
        break;
    case SetCheckOption:
        emit checkOptionRequested(fields.value(1).toInt(), fields.value(2) == "1");
        break;
    }
}

} // namespace zephora
