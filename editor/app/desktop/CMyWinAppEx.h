// The base of the application object: only one editor runs for each user. A second start hands its file to the first
// and ends.
#pragma once

#include "editor/app/desktop/Mailbox.h"

#include <memory>

class QLockFile;

namespace zephora {

struct CommandLine;

class CMyWinAppEx : public QObject
{
    Q_OBJECT

public:
    CMyWinAppEx();
    ~CMyWinAppEx() override;

    // Returns false if another editor runs and has been handed the request. Commands other than New and Open always
    // run by themselves.
    bool CheckSingleInstance(const QString& id, const CommandLine& commandLine);

protected:
    // A second start named that file; empty if it named none.
    virtual void OnInstanceMessage(const QString& fileName) = 0;

private:
    // Returns false, and holds the lock from then on, if this is the first editor.
    bool IsInstanceRunning(const QString& id);
    static bool PostInstanceMessage(const QString& id, const QString& fileName);

    std::unique_ptr<QLockFile> lock_;
    Mailbox mailbox_; // closed before the lock is given up
};

} // namespace zephora
