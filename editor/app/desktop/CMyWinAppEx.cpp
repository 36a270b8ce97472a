/*
 * Lets one process hold a lock file and listen on a mailbox, while later ones post their file name
 * to it. CheckSingleInstance() tries the lock first and the mailbox second, again and again,
 * because the holder may not listen yet or may be about to go.
 */
#include "editor/app/desktop/CMyWinAppEx.h"

#include "editor/app/desktop/CommandLine.h"

#include <QLockFile>
#include <QThread>

namespace zephora {

CMyWinAppEx::CMyWinAppEx()
{
    connect(&mailbox_, &Mailbox::received, this,
            [this](const QByteArray& message) { OnInstanceMessage(QString::fromUtf8(message)); });
}

CMyWinAppEx::~CMyWinAppEx() = default;

bool CMyWinAppEx::CheckSingleInstance(const QString& id, const CommandLine& commandLine)
{
    using Command = CommandLine::Command;
    if (commandLine.command != Command::FileNew && commandLine.command != Command::FileOpen) return true;
    // The other editor may be just starting, or just ending.
    constexpr int kAttempts = 50;
    constexpr int kPause = 100; // milliseconds
    // The pauses add up to 5 seconds at most; the attempts to connect come on top.
    for (int attempt = 0; attempt < kAttempts; ++attempt) {
        if (!IsInstanceRunning(id)) {
            // Opening removes an existing socket of this name, so it must wait until the lock is
            // held.
            mailbox_.open(id);
            return true;
        }
        if (PostInstanceMessage(id, commandLine.fileName)) break;
        QThread::msleep(kPause);
    }
    return false;
}

bool CMyWinAppEx::IsInstanceRunning(const QString& id)
{
    lock_ = std::make_unique<QLockFile>(Mailbox::pathOf(id + ".lock"));
    // Stale only when its process is gone, however old it is.
    lock_->setStaleLockTime(0);
    // Only a lock held by another counts as a running editor; other errors, such as missing
    // permission, let this one start.
    return !lock_->tryLock() && lock_->error() == QLockFile::LockFailedError;
}

bool CMyWinAppEx::PostInstanceMessage(const QString& id, const QString& fileName)
{
    return Mailbox::post(id, fileName.toUtf8());
}

} // namespace zephora
