// The cursors of a drag: the dragged picture under a sign that tells what a release would do. The one that is shown
// holds over every window until releaseDragCursors.
#pragma once

#include <QPixmap>

namespace zephora {

enum class CursorKind {
    None,
    Allowed,   // a pointing hand
    Forbidden, // a prohibition sign
    Remove,    // a red cross
    Resize,    // up and down arrows, without the dragged picture
};

class DragCursors
{
public:
    DragCursors() = default;
    DragCursors(const DragCursors&) = delete;
    DragCursors& operator=(const DragCursors&) = delete;
    ~DragCursors() { releaseDragCursors(); }

    // These set the dragged picture and show the cursor Forbidden. A null icon leaves the signs alone.
    void setDragIconCursor(const QPixmap& icon, const QSize& size);
    void setDragColorCursor(const QColor& color, const QSize& size);
    // The second colour fills the left half.
    void setDragTwoColorCursor(const QColor& first, const QColor& second, const QSize& size);

    // None returns to the cursor of the widget under the pointer.
    void show(CursorKind kind);
    CursorKind cursorKind() const { return kind_; }
    // Drops the dragged picture and shows None.
    void releaseDragCursors();

    // The dragged picture with the sign of a kind, both centred.
    QPixmap compose(CursorKind kind) const;

private:
    QPixmap dragged_;
    QSize size_;
    CursorKind kind_ = CursorKind::None;
};

} // namespace zephora
