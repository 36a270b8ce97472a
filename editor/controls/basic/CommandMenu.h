// A pop-up menu whose entries carry what they do. The chosen one runs after the menu has closed.
#pragma once

#include <QHash>
#include <QMenu>

#include <functional>

namespace zephora {

class CommandMenu
{
public:
    using Command = std::function<void()>;

    explicit CommandMenu(QWidget* parent) : menu_(parent) {}

    // The text is shown as it is: "&" marks no shortcut.
    QAction& add(const QString& text, Command command);
    QAction& addChecked(const QString& text, bool checked, Command command);
    void addSeparator() { menu_.addSeparator(); }

    QSize sizeHint() const { return menu_.sizeHint(); }
    void exec(const QPoint& globalPoint);

private:
    QMenu menu_;
    QHash<QAction*, Command> commands_;
};

} // namespace zephora
