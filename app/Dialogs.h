// Every dialog that a click opens runs through here: the lights never stop for a question. The playback mutex, which a
// handler may hold at several levels, is free for as long as the dialog is open. GUI thread only.
#pragma once

#include <QMessageBox>
#include <QString>

class QDialog;
class QMenu;
class QAction;
class QPoint;

namespace Dialogs {

int exec(QDialog& dialog);
QAction* exec(QMenu& menu, const QPoint& globalPosition);

// Message boxes; text from files and devices is shown as plain text.
void information(QWidget* parent, const QString& title, const QString& text);
void warning(QWidget* parent, const QString& title, const QString& text);
void critical(QWidget* parent, const QString& title, const QString& text);
QMessageBox::StandardButton question(QWidget* parent, const QString& title, const QString& text,
                                     QMessageBox::StandardButtons buttons,
                                     QMessageBox::StandardButton defaultButton = QMessageBox::NoButton);

// File choosers; empty when cancelled. The save form adds the suffix where the user doesn't type it.
QString openFileName(QWidget* parent, const QString& caption, const QString& folder, const QString& filter);
QString saveFileName(QWidget* parent, const QString& caption, const QString& path, const QString& filter,
                     const QString& suffix);

} // namespace Dialogs
