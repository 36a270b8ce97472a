// The row of buttons at the foot of the editor's dialogs.
#pragma once

class QDialog;
class QLayout;
class QPushButton;
class QString;

namespace zephora {

// At least 80 x 25, and wider where its text needs it.
QPushButton* makeDialogButton(const QString& text);
// "OK" and "Cancel" at the right, which accept and reject the dialog. The caller adds the row to the dialog's layout.
QLayout* makeOkCancelRow(QDialog& dialog);
QLayout* makeOkCancelRow(QDialog& dialog, const QString& okText, const QString& cancelText);

} // namespace zephora
