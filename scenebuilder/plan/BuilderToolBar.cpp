#include "scenebuilder/plan/BuilderToolBar.h"

#include "support/QtTralex.h"

#include <QActionGroup>
#include <QScreen>

namespace {
constexpr QSize kIconSize(24, 24);
// The bars decide how narrow the scene builder can be. With small icons it fits a screen of 900 pixels.
constexpr QSize kSmallIconSize(16, 16);
constexpr int kNarrowScreen = 1100;
} // namespace

BuilderToolBar::BuilderToolBar(QWidget* parent) : QToolBar(parent)
{
    setIconSize(screen()->availableSize().width() < kNarrowScreen ? kSmallIconSize : kIconSize);
}

QAction* BuilderToolBar::addCommand(const char* icon, const char* text)
{
    return addAction(QIcon(icon), QtTralex::tr(text));
}

QAction* BuilderToolBar::addChoice(QActionGroup* group, const char* icon, const char* text)
{
    QAction* action = addCommand(icon, text);
    action->setCheckable(true);
    action->setData(group->actions().size());
    action->setChecked(group->actions().isEmpty());
    return group->addAction(action);
}

void BuilderToolBar::addMenu(QAction* action, QMenu* menu, QToolButton::ToolButtonPopupMode mode)
{
    auto* button = static_cast<QToolButton*>(widgetForAction(action));
    button->setMenu(menu);
    button->setPopupMode(mode);
}

void BuilderToolBar::addStretch()
{
    auto* spacer = new QWidget;
    spacer->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    addWidget(spacer);
}
