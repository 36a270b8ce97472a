/*
 * Paints a picture button that is bare at rest, faded when disabled and framed on a gradient while
 * hovered or pressed, looking the picture up by name at each paint.
 */
#include "editor/controls/channels/StripButton.h"

#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"

#include <QPainter>

namespace zephora {
namespace {

QPixmap darkened(QPixmap glyph)
{
    QPainter painter(&glyph);
    // SourceIn keeps the alpha of the glyph and replaces its colour, so the fill reaches only what
    // the glyph covers.
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(glyph.rect(), QColor(59, 68, 74));
    painter.end();
    return glyph;
}

} // namespace

StripButton::StripButton(QWidget* parent) : QAbstractButton(parent)
{
    setFixedSize(23, 23);
    setFocusPolicy(Qt::NoFocus);
    // Makes Qt repaint the button when the mouse enters or leaves, on which the underMouse() test
    // in paintEvent relies.
    setAttribute(Qt::WA_Hover);
}

void StripButton::setPicture(const QString& name, bool isWhiteGlyph)
{
    picture_ = name;
    isWhiteGlyph_ = isWhiteGlyph;
    update();
}

void StripButton::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    QPixmap picture = editorPicture(picture_);
    if (!isEnabled()) {
        painter.setOpacity(0.35);
    } else if (underMouse() || isDown()) {
        fillVerticalGradient(painter, rect(), isDown() ? kPressedGradient : kHotGradient);
        drawFrame(painter, rect(), kHighlightFrame);
        if (isWhiteGlyph_) picture = darkened(picture);
    }
    painter.drawPixmap(isDown() ? QPoint(3, 3) : QPoint(2, 2), picture);
}

} // namespace zephora
