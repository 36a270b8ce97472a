// What several dialogs do alike with their window.
#pragma once

class QColor;
class QWidget;

namespace zephora {

// For the paint event of a dialog that holds a palette: the ground of the view, with a band along the top edge that
// fades into it.
void paintPaletteGround(QWidget& dialog, const QColor& bandStart);

} // namespace zephora
