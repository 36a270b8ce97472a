// The base of the scene builder's tool bars. GUI thread.
#pragma once

#include <QToolBar>
#include <QToolButton>

class QActionGroup;

class BuilderToolBar : public QToolBar
{
public:
    explicit BuilderToolBar(QWidget* parent = nullptr);

    // Rows of icons decide how narrow the scene builder can be. Smaller ones let it fit a screen 900 pixels wide.
    static QSize iconSizeForScreen(int side);

    // The text is translated.
    QAction* addCommand(const char* icon, const char* text);
    // One of the group's choices, which are numbered by their data; the first one is checked.
    QAction* addChoice(QActionGroup* group, const char* icon, const char* text);
    // Gives the button of one of its actions a menu.
    void addMenu(QAction* action, QMenu* menu, QToolButton::ToolButtonPopupMode mode);
    // What follows stands at the right end.
    void addStretch();

    // Wide enough for all its buttons: none is hidden behind an arrow.
    QSize minimumSizeHint() const override { return sizeHint(); }
};
