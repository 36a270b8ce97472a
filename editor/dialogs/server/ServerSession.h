// The library server for the time of one action, with message boxes and waiting windows over a parent window.
#pragma once

#include "editor/server/LibraryServer.h"
#include "editor/server/ServerUser.h"

#include <memory>

class QDialog;
class QWidget;

namespace zephora {

class EditorContext;

class ServerSession final : private ServerUser
{
public:
    ServerSession(const EditorContext& context, QWidget* parent);
    ~ServerSession();

    LibraryServer* operator->() { return &server_; }
    // Tells the user how an action has ended, and returns `succeeded`.
    bool report(bool succeeded, const QString& success, const QString& failure);

private:
    void showMessage(const QString& caption, const QString& text) override;
    bool askYesNo(const QString& caption, const QString& text) override;
    void showProgress(const QString& title, int step, int steps) override;
    void showWaiting(const QString& title) override;
    void endWaiting() override;

    QWidget* const parent_;
    HttpExchange http_;
    LibraryServer server_;
    std::unique_ptr<QDialog> window_;
};

} // namespace zephora
