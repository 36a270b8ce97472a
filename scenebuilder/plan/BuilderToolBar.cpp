/*
 * Makes tool bar buttons from an icon and a text, in the order of the calls. addMenu() needs an
 * action that is already on the bar, because it fetches the button made for it.
 */
#include "scenebuilder/plan/BuilderToolBar.h"

#include "support/QtTralex.h"

#include <QActionGroup>
#include <QGuiApplication>
#include <QScreen>

BuilderToolBar::BuilderToolBar(QWidget* parent) : QToolBar(parent)
{
    setIconSize(iconSizeForScreen(24));
}

QSize BuilderToolBar::iconSizeForScreen(int side)
{
    constexpr int kNarrowScreen = 1100;
    // Two thirds on a narrow screen: 24 becomes 16.
    if (QGuiApplication::primaryScreen()->availableSize().width() < kNarrowScreen) side = side * 2 / 3;
    return {side, side};
}

QAction* BuilderToolBar::addCommand(const char* icon, const char* text)
{
    return addAction(QIcon(icon), QtTralex::tr(text));
}

QAction* BuilderToolBar::addChoice(QActionGroup* group, const char* icon, const char* text)
{
    QAction* action = addCommand(icon, text);
    action->setCheckable(true);
    // Number and check mark are set before the action joins the group: the first one finds it
    // empty and gets 0.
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
