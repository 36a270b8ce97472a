// What several dialogs do alike with their window.
#pragma once

class QColor;
class QWidget;

namespace zephora {

// For the resize event of a dialog that grows with a choice: moves it up until its buttons are on the screen.
void keepOnScreen(QWidget& dialog);

// For the paint event of a dialog that holds a palette: the ground of the view, with a band along the top edge that
// fades into it.
void paintPaletteGround(QWidget& dialog, const QColor& bandStart);

} // namespace zephora
