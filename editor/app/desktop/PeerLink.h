// The messages between the editor and a peer program, which has a mailbox with "ZephZFL2" in its name. The editor's
// own is "Zephora.messages". A message is a line of three fields: its number and two parameters, such as "1430 4 1".
#pragma once

#include "editor/app/desktop/Mailbox.h"

namespace zephora {

class PeerLink : public QObject
{
    Q_OBJECT

public:
    enum Message {
        EditorExits = 1425,
        PeerRegisters = 1426, // the name of the peer's mailbox
        OpenLibrary = 1427,   // the file "libpath" in the application folder names it
        EditorIsHere = 1428,  // the name of the editor's mailbox
        LibraryOpened = 1429,
        SetCheckOption = 1430,     // the option's index, and 1 for on
        CheckOptionChanged = 1431, // the same
    };
    static constexpr char kEditorMailbox[] = "Zephora.messages";

    // Opens the editor's mailbox and greets a peer that is already running.
    void start();
    // Does nothing without a peer.
    bool post(Message message, const QString& first = "0", int second = 0) const;

signals:
    // The receiver posts LibraryOpened when it is done.
    void openRequested(const QString& path);
    void checkOptionRequested(int index, bool on);

private:
    void findPeerWindow();
    void handle(const QByteArray& line);

    Mailbox mailbox_;
    QString peerWindow_; // the name of its mailbox
};

} // namespace zephora
