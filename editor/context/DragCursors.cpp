/*
 * Keeps one override cursor for the length of a drag and swaps it when the kind changes. The
 * setters store a picture and show Forbidden, show changes the sign, and releaseDragCursors ends
 * it. kind_ records whether an override is in place, so that one setOverrideCursor is matched by
 * one restoreOverrideCursor.
 */
#include "editor/context/DragCursors.h"

#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"
#include "support/style/QORVStyle.h"

#include <QGuiApplication>
#include <QPainter>

namespace zephora {
namespace {

QPixmap signOf(CursorKind kind)
{
    if (kind == CursorKind::Allowed) return editorPicture("cursors/allowed");
    return editorPicture(kind == CursorKind::Forbidden ? "cursors/forbidden" : "cursors/remove");
}

QRect centred(const QSize& size, const QSize& whole)
{
    return {QPoint(whole.width() / 2 - size.width() / 2, whole.height() / 2 - size.height() / 2), size};
}

} // namespace

void DragCursors::setDragIconCursor(const QPixmap& icon, const QSize& size)
{
    // show ignores a kind that is already up, so without this reset a new picture would not appear
    // while Forbidden is shown.
    releaseDragCursors();
    dragged_ = icon;
    size_ = size;
    show(CursorKind::Forbidden);
}

void DragCursors::setDragColorCursor(const QColor& color, const QSize& size)
{
    setDragTwoColorCursor(color, color, size);
}

void DragCursors::setDragTwoColorCursor(const QColor& first, const QColor& second, const QSize& size)
{
    QPixmap swatch(size);
    swatch.fill(first);
    // The painter is a temporary that ends with this statement, before the swatch is passed on.
    QPainter(&swatch).fillRect(0, 0, size.width() / 2, size.height(), second);
    setDragIconCursor(swatch, size);
}

void DragCursors::show(CursorKind kind)
{
    if (kind == kind_) return;
    const bool wasShown = kind_ != CursorKind::None;
    kind_ = kind;
    if (kind == CursorKind::None) return QGuiApplication::restoreOverrideCursor();
    const QCursor cursor = kind == CursorKind::Resize ? QCursor(Qt::SplitVCursor) : QORVStyle::cursor(compose(kind));
    if (wasShown)
        QGuiApplication::changeOverrideCursor(cursor);
    else
        QGuiApplication::setOverrideCursor(cursor);
}

void DragCursors::releaseDragCursors()
{
    dragged_ = QPixmap();
    size_ = QSize();
    show(CursorKind::None);
}

QPixmap DragCursors::compose(CursorKind kind) const
{
    const QPixmap sign = signOf(kind);
    const QSize whole = size_.expandedTo(logicalSize(sign));
    // The pixmap is sized in device pixels: a logical 32 x 32 at a ratio of 2 needs 64 x 64.
    QPixmap result(whole * sign.devicePixelRatio());
    result.setDevicePixelRatio(sign.devicePixelRatio());
    result.fill(Qt::transparent);
    QPainter painter(&result);
    drawPicture(painter, centred(size_, whole), dragged_);
    drawPicture(painter, centred(logicalSize(sign), whole), sign);
    return result;
}

} // namespace zephora
