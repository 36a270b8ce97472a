// Gives the keyboard back to a tool window that had it before a dialog. Window managers leave it to the main window,
// and Alt+F4 would end the program. Lives on the stack while the dialog is open. GUI thread only.
#pragma once

#include <QPointer>
#include <QWidget>

class KeyboardReturn
{
public:
    KeyboardReturn();
    ~KeyboardReturn();

private:
    Q_DISABLE_COPY(KeyboardReturn)

    QPointer<QWidget> window_; // that had the keyboard
};
