/*
 * Pairs each menu entry with a function and runs the chosen one once the menu has returned.
 */
#include "editor/controls/basic/CommandMenu.h"

#include "support/dialogs/Dialogs.h"

namespace zephora {

QAction& CommandMenu::add(const QString& text, Command command)
{
    QAction* const action = menu_.addAction(QString(text).replace('&', QLatin1String("&&")));
    commands_.insert(action, std::move(command));
    return *action;
}

QAction& CommandMenu::addChecked(const QString& text, bool checked, Command command)
{
    QAction& action = add(text, std::move(command));
    action.setCheckable(true);
    action.setChecked(checked);
    return action;
}

void CommandMenu::exec(const QPoint& globalPoint)
{
    // An action missing from the table, such as null, gives an empty function, and nothing runs.
    // The menu's parent must not be null.
    if (const Command command = commands_.value(Dialogs::exec(menu_, *menu_.parentWidget(), globalPoint))) command();
}

} // namespace zephora
