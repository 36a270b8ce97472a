// Keeps a dialog that holds more than a few clicks of work from being lost by Escape or by the close button of its
// window: both ask about changes. Cancel still drops them at once. Owned by the dialog.
#pragma once

#include <QObject>

#include <functional>

class QDialog;

namespace zephora {

class WorkGuard : public QObject
{
public:
    // Where confirming the dialog does more than keep the work, `dropQuestion` is asked: Yes drops it, No goes back.
    WorkGuard(QDialog& dialog, std::function<bool()> hasChanges, const QString& dropQuestion = {});

    bool eventFilter(QObject* dialog, QEvent* event) override;

private:
    // Returns false if the dialog stays open or was confirmed.
    bool mayDrop();

    QDialog& dialog_;
    const std::function<bool()> hasChanges_;
    const QString dropQuestion_;
};

} // namespace zephora
