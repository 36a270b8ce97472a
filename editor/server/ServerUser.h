// What the client of the library server tells and asks its user. The texts may come from the server: they are plain.
#pragma once

#include <QString>

namespace zephora {

class ServerUser
{
public:
    virtual void showMessage(const QString& caption, const QString& text) = 0;
    virtual bool askYesNo(const QString& caption, const QString& text) = 0;

    // Each shows its window until endWaiting. Calling it again keeps the window painted.
    virtual void showProgress(const QString& title, int step, int steps) = 0;
    virtual void showWaiting(const QString& title) = 0;
    virtual void endWaiting() = 0;

protected:
    ~ServerUser() = default;
};

} // namespace zephora
