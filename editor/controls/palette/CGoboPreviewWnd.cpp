/*
 * Reads a gobo picture from a file and paints it unscaled from the top left corner on black, with
 * the frame last so that the picture can't cover it.
 */
#include "editor/controls/palette/CGoboPreviewWnd.h"

#include "editor/controls/basic/Painting.h"
#include "editor/goboeditor/GoboFiles.h"

#include <QPainter>

namespace zephora {

CGoboPreviewWnd::CGoboPreviewWnd(QWidget* parent) : DrawnControl(parent)
{
    setFixedSize(120, 120);
    hide();
}

void CGoboPreviewWnd::loadGoboFile(const QString& path)
{
    picture_ = readGoboFile(path).image();
    update();
}

void CGoboPreviewWnd::paintLive(QPainter& painter)
{
    painter.fillRect(rect(), Qt::black);
    painter.drawImage(0, 0, picture_);
    drawFrame(painter, rect(), kNeutralFrame);
}

} // namespace zephora
