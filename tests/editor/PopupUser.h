// Answers the editor's menus and dialogs the moment they open. Unless told otherwise it dismisses them.
#pragma once

#include "support/dialogs/Dialogs.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>
#include <QTimer>

namespace zephora {

inline void pressKey(QWidget& widget, Qt::Key key)
{
    QKeyEvent event(QEvent::KeyPress, key, Qt::NoModifier);
    QApplication::sendEvent(&widget, &event);
}

class PopupUser
{
public:
    PopupUser()
    {
        current_ = this;
        Dialogs::setRunner([](const std::function<void()>& popup) {
            QTimer::singleShot(0, [] { current_->answer(); });
            popup();
        });
    }
    ~PopupUser()
    {
        Dialogs::setRunner([](const std::function<void()>& popup) { popup(); });
    }

    // The entries to choose in the next menus.
    QStringList choices;
    // Asked once `choices` is used up; null dismisses the menu.
    std::function<QAction*(QMenu&)> onMenu;
    // Returns whether to accept the dialog.
    std::function<bool(QDialog&)> onDialog;

    // Separated by ", "; a disabled entry is in brackets, and a checked one starts with "*".
    QString lastMenu;
    QStringList messages;

private:
    void answer()
    {
        if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) return answerMenu(*menu);
        auto& dialog = *static_cast<QDialog*>(QApplication::activeModalWidget());
        auto* box = qobject_cast<QMessageBox*>(&dialog);
        if (box) messages += box->text();
        if (box || (onDialog && onDialog(dialog)))
            dialog.accept();
        else if (dialog.isVisible())
            dialog.reject();
    }

    void answerMenu(QMenu& menu)
    {
        const QString wanted = choices.isEmpty() ? QString() : choices.takeFirst();
        QAction* chosen = wanted.isEmpty() && onMenu ? onMenu(menu) : nullptr;
        QStringList entries;
        for (QAction* action : menu.actions()) {
            if (action->isSeparator()) continue;
            const QString text = (action->isChecked() ? "*" : "") + action->text();
            entries += action->isEnabled() ? text : '[' + text + ']';
            if (action->text() == wanted) chosen = action;
        }
        lastMenu = entries.join(", ");
        if (chosen && chosen->isEnabled() && !chosen->isSeparator()) {
            menu.setActiveAction(chosen);
            pressKey(menu, Qt::Key_Return);
        }
        menu.close();
    }

    static inline PopupUser* current_ = nullptr;
};

} // namespace zephora
