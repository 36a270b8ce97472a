/*
 * Holds the picture being drawn and turns mouse input, commands and clipboard content into steps
 * that can be undone. BeginChange() keeps the old picture in previous_, and Commit() moves it to
 * the undo history; a drag stays between the two for as long as stroke_ is set. Changing the tool,
 * opening a picture, undo, redo and the commands that change the picture end a running stroke
 * first, so that previous_ is never overwritten while it is still needed.
 */
#include "editor/goboeditor/CKORImageEditorPicture.h"

#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"
#include "support/style/QORVStyle.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QMouseEvent>
#include <QPainter>

#include <algorithm>
#include <functional>
#include <utility>

namespace zephora {
namespace {

constexpr int kCell = 2;
constexpr int kUndoLimit = 16;
constexpr int kCheckerSize = 4;
constexpr QRgb kDarkSquare = qRgb(235, 235, 235);
constexpr QRgb kLightSquare = qRgb(255, 255, 255);
// Stands for "nothing drawn" on the clipboard.
constexpr QRgb kButtonFace = qRgb(240, 240, 240);
constexpr char kAlphaFormat[] = "Alpha Bitmap Image";

// The widget is one pixel larger than its cells, and a drag can leave it, so the result may lie
// outside the picture.
QPoint pictureAt(const QMouseEvent& event)
{
    return {event.x() / kCell, event.y() / kCell};
}

QCursor cursorOf(GoboTool tool)
{
    switch (tool) {
    case GoboTool::Pencil:
        return QORVStyle::cursor({editorPicture("gobo/pencilCursor"), 2, 21});
    case GoboTool::Fill:
        return QORVStyle::cursor({editorPicture("gobo/fillCursor"), 3, 21});
    case GoboTool::Picker:
        return pipetteCursor();
    default:
        return Qt::CrossCursor;
    }
}

} // namespace

CKORImageEditorPicture::CKORImageEditorPicture(QWidget* parent) : QWidget(parent)
{
    setFixedSize(kGoboSize * kCell + 1, kGoboSize * kCell + 1);
    setTool(tool_);
}

void CKORImageEditorPicture::setTool(GoboTool tool)
{
    endStroke();
    tool_ = tool;
    setCursor(cursorOf(tool));
}

// --- History ---

void CKORImageEditorPicture::BeginChange()
{
    // A stroke that is still open needs previous_ for its own step, so it must be committed before
    // that is overwritten.
    endStroke();
    previous_ = current_;
    current_ = previous_.shifted();
}

void CKORImageEditorPicture::Commit()
{
    // A new step makes the undone ones unreachable. With 16 steps kept, the 17th pushes out the
    // oldest.
    redo_.clear();
    if (undo_.size() >= kUndoLimit) undo_.removeFirst();
    undo_.append(std::exchange(previous_, {}));
    update();
    emit historyChanged();
}

void CKORImageEditorPicture::travel(QVector<CAlphaBitmap>& from, QVector<CAlphaBitmap>& to)
{
    // An open stroke becomes a step first, so Undo during a drag takes back that drag. Redo then
    // does nothing, because Commit() has emptied its history.
    endStroke();
    if (from.isEmpty()) return;
    to.append(std::exchange(current_, from.takeLast()));
    update();
    emit historyChanged();
}

void CKORImageEditorPicture::open(const CAlphaBitmap& picture)
{
    endStroke();
    current_ = picture;
    markSaved();
    undo_.clear();
    redo_.clear();
    update();
    emit historyChanged();
}

void CKORImageEditorPicture::markSaved()
{
    saved_ = current_;
    isDrawnOn_ = false;
}

bool CKORImageEditorPicture::isChanged() const
{
    // Pixels are compared, not steps, so undoing back to the saved picture counts as unchanged.
    if (current_.showsAnything()) return current_.image() != saved_.image();
    // Clearing and shifting don't set isDrawnOn_, so a gobo that was opened and then only cleared
    // raises no question.
    if (!isDrawnOn_) return false;
    // What was cleared can still be undone.
    const auto cleared = std::find_if(undo_.crbegin(), undo_.crend(), std::mem_fn(&CAlphaBitmap::showsAnything));
    return cleared != undo_.crend() && cleared->image() != saved_.image();
}

// --- Commands ---

void CKORImageEditorPicture::replacePicture(const CAlphaBitmap& picture)
{
    isDrawnOn_ = true;
    change(picture);
}

void CKORImageEditorPicture::change(const CAlphaBitmap& picture)
{
    endStroke();
    // A key that is held down would push all other steps out of the history.
    if (picture.image() == current_.image()) return;
    BeginChange();
    current_ = picture;
    Commit();
}

void CKORImageEditorPicture::Shift(const QPoint& offset)
{
    change(current_.shifted(offset));
}

void CKORImageEditorPicture::Copy() const
{
    auto* data = new QMimeData;
    data->setImageData(current_.hasAlpha() ? current_.image() : current_.flattened(kButtonFace));
    // Paste() asks only whether this format is present, so the content of the single byte doesn't
    // matter.
    if (current_.hasAlpha()) data->setData(kAlphaFormat, QByteArray(1, 0));
    QGuiApplication::clipboard()->setMimeData(data);
}

void CKORImageEditorPicture::Paste()
{
    const QClipboard& clipboard = *QGuiApplication::clipboard();
    const QImage image = clipboard.image();
    if (image.isNull()) return;
    const bool hasAlpha = image.hasAlphaChannel() || clipboard.mimeData()->hasFormat(kAlphaFormat);
    replacePicture(CAlphaBitmap::composePicture(image, {}, hasAlpha, kButtonFace));
}

// --- The mouse ---

void CKORImageEditorPicture::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    const QPoint point = pictureAt(*event);
    // Picking changes nothing in the picture, so it returns before BeginChange() and leaves no
    // step.
    if (tool_ == GoboTool::Picker) {
        emit colorPicked(current_.PixelAt(point));
        return;
    }
    BeginChange();
    isDrawnOn_ = true;
    if (tool_ == GoboTool::Fill) {
        current_.floodFill(point, color_);
        Commit();
        return;
    }
    // A pencil stroke that starts on its own colour erases.
    stroke_ = Stroke{point, std::nullopt, current_.PixelAt(point) == color_ ? kTransparentColor : color_};
    // Draws at the press already, so that a click without a move leaves a dot.
    continueStroke(point);
}

void CKORImageEditorPicture::mouseMoveEvent(QMouseEvent* event)
{
    if (stroke_) continueStroke(pictureAt(*event));
}

void CKORImageEditorPicture::continueStroke(const QPoint& point)
{
    // A shape is drawn anew on the picture as it was at the press.
    if (tool_ != GoboTool::Pencil) current_ = previous_.shifted();
    if (tool_ == GoboTool::Line)
        current_.drawLine(stroke_->press, point, color_);
    else if (tool_ == GoboTool::Rectangle)
        current_.drawRectangle(stroke_->press, point, color_);
    else if (tool_ == GoboTool::Ellipse)
        current_.drawEllipse(stroke_->press, point, color_);
    else if (stroke_->last)
        current_.drawLine(*stroke_->last, point, stroke_->pencilColor);
    else
        current_.setPixel(point, stroke_->pencilColor);
    // The next pencil line starts here. A fast mouse skips pixels, and setting single points would
    // leave gaps.
    stroke_->last = point;
    update();
}

void CKORImageEditorPicture::mouseReleaseEvent(QMouseEvent* event)
{
    if (event->button() == Qt::LeftButton) endStroke();
}

// Escape takes back what is being drawn. Without a stroke it is the dialog's.
void CKORImageEditorPicture::keyPressEvent(QKeyEvent* event)
{
    if (event->key() != Qt::Key_Escape || !stroke_) return event->ignore();
    // The stroke is dropped without Commit(), so both histories stay as they were before the
    // press.
    stroke_.reset();
    current_ = std::exchange(previous_, {});
    update();
}

bool CKORImageEditorPicture::event(QEvent* event)
{
    // A dialog that opens takes the release away.
    if (event->type() == QEvent::WindowDeactivate || event->type() == QEvent::Hide) endStroke();
    return QWidget::event(event);
}

void CKORImageEditorPicture::endStroke()
{
    // Tests and clears in one go, so a call without a stroke does nothing.
    if (std::exchange(stroke_, std::nullopt)) Commit();
}

void CKORImageEditorPicture::paintEvent(QPaintEvent*)
{
    QImage shown(size(), QImage::Format_RGB32);
    // Rows count from the bottom.
    for (int row = 0; row < height(); ++row) {
        for (int x = 0; x < width(); ++x) {
            // The squares are shifted by one pixel: x = 0 gives 0, 1 to 4 give 1, and 5 to 8 give
            // 2.
            const bool isDark = ((row + kCheckerSize - 1) / kCheckerSize + (x + kCheckerSize - 1) / kCheckerSize) % 2;
            // Spreads the picture over twice its size plus one: x from 0 to 2 shows column 0, then
            // 3 and 4 show column 1. The last x still falls in the last column, so the index stays
            // inside the picture.
            const QPoint point(x * kGoboSize / width(), kGoboSize - 1 - row * kGoboSize / height());
            const QRgb pixel = current_.isNull() ? 0 : current_.image().pixel(point);
            shown.setPixel(x, height() - 1 - row, blendOnto(isDark ? kDarkSquare : kLightSquare, pixel));
        }
    }
    QPainter painter(this);
    painter.drawImage(0, 0, shown);
    drawFrame(painter, rect(), Qt::black);
}

} // namespace zephora
