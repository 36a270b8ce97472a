// Every dialog, menu and message box of both programs runs through here, so that the main program can release the
// playback mutex while one is open: the lights never stop for a question. GUI thread only.
#pragma once

#include <QMessageBox>
#include <QString>

#include <functional>

class QDialog;
class QFileDialog;
class QMenu;
class QAction;
class QPoint;

namespace Dialogs {

// A runner calls the function that shows a dialog and waits for the user, and can release locks around it.
using Runner = void (*)(const std::function<void()>& dialog);
void setRunner(Runner runner);

// Where nobody can answer, nothing is asked: a dialog is a line in the log, and counts as closed without an answer.
void setUnattended(bool unattended);

int exec(QDialog& dialog);
// For a dialog that needs no user, since something else closes it.
int execBusy(QDialog& dialog);
// After a dialog, window managers give the keyboard to the main window, and Alt+F4 would end the program. So a tool
// window that had it asks for it; any other window, or none, is left alone. The two functions above see to this.
void returnKeyboard(QWidget* window);
// The menu belongs to the window of that widget: Wayland places it there.
QAction* exec(QMenu& menu, const QWidget& owner, const QPoint& globalPosition);

// Closing a question is never Yes: it is Cancel, else No. Where No would destroy something, offer Cancel as well.
QMessageBox::StandardButton answerOfClosing(QMessageBox::StandardButtons buttons);

// Ends the program as if its user had closed it. The main window goes first: it asks about all that would be lost, and
// stays open with all others if the user cancels.
void closeAllWindows();
// Asks the same, and closes nothing. False if the user cancels.
bool mayCloseMainWindow();
// Closes the menu or dialog that is open in front of all others, as if its user had given no answer.
void closeFront();

// Message boxes; text from files and devices is shown as plain text.
void information(QWidget* parent, const QString& title, const QString& text);
void warning(QWidget* parent, const QString& title, const QString& text);
void critical(QWidget* parent, const QString& title, const QString& text);
// Left to Qt, the default button depends on the desktop: Enter could drop the user's work.
QMessageBox::StandardButton question(QWidget* parent, const QString& title, const QString& text,
                                     QMessageBox::StandardButtons buttons, QMessageBox::StandardButton defaultButton);

// File choosers; empty when cancelled. The save form adds the suffix where the user doesn't type it.
QString openFileName(QWidget* parent, const QString& caption, const QString& folder, const QString& filter);
QString saveFileName(QWidget* parent, const QString& caption, const QString& path, const QString& filter,
                     const QString& suffix);
QString existingFolder(QWidget* parent, const QString& caption, const QString& folder);
// Runs a chooser that the caller has set up.
QString chooseFile(QFileDialog& dialog);
// Returns true if there is no such file, or if the user agrees to replace it.
bool mayReplace(QWidget* parent, const QString& caption, const QString& file);
// Asks about a file of the user's own that has got another content meanwhile.
bool mayReplaceChanged(QWidget* parent, const QString& caption, const QString& file);

} // namespace Dialogs
