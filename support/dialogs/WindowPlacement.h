// Keeps dialogs within reach on small screens. GUI thread only.
#pragma once

#include <QRect>

class QWidget;

// The part of the screen that the contents of a dialog can take, with its title bar and frame still in sight. Empty
// while the dialog has no place yet.
QRect roomOnScreen(const QWidget& dialog);

// For a show or resize event: shrinks the dialog to that room as far as it allows, and moves it in. Of a dialog that is
// still too large, the title bar stays in sight. Window managers don't do this for tool windows or dialogs that grow.
void keepOnScreen(QWidget& dialog);
