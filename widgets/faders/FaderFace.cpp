/*
 * Paints a fader's face mostly by copying pictures made beforehand. layOut divides the height,
 * setLabels takes the texts, and both call invalidate; paint prepares the pictures again when they
 * are not ready or the device's density differs. Faders that look alike share the background
 * through QPixmapCache, the heading with its texts is each fader's own, and levels are copied from
 * one tall picture of all numbers. Over these, paint adds what the state changes, where the area
 * to repaint reaches it.
 */
#include "widgets/faders/FaderFace.h"

#include "Core/patch/CPatchChannel.h"
#include "app/UserOptions.h"
#include "support/style/QORVStyle.h"
#include "widgets/basic/WidgetPainting.h"

#include <QPainter>
#include <QPixmapCache>
#include <QWidget>
#include <QtMath>

#include <map>

namespace {

// Like the other rectangles here, in the fader's own coordinates; paint moves them by the origin.
constexpr QRect kNumberBox(2, 2, 27, 16);
// The rows that have a text of the fader's own.
constexpr QRect kAddressRows(0, 0, FaderFace::kPitch, FaderFace::kValueBox.top());
// QRect::bottom() is the last row inside a rectangle, hence the + 1 below the value box and the -
// 1 above the swatch.
constexpr QRect kNameRows(QPoint(0, FaderFace::kValueBox.bottom() + 1),
                          QPoint(FaderFace::kPitch - 1, FaderFace::kSwatch.top() - 1));
constexpr int kModeButtonAboveBottom = 26;
// With the groove's top at 115 and a handle 30 high, the handle at level 255 starts exactly here.
constexpr int kTrackTop = 100;
constexpr int kTrackOverhang = 5; // below the track's end
constexpr int kGrooveTop = 115;
constexpr int kGrooveLeft = 14;
constexpr int kGrooveWidth = 4;
constexpr QSize kHandleSize(22, 30);
constexpr int kHandleLeft = 5;
constexpr int kStripHeight = 32;
// What the groove leaves free above and below it. A shorter fader shows its boxes and no track.
constexpr int kAroundGroove = 135;
constexpr int kScaleMarks = 18;
constexpr int kNameFontSize = 9;

constexpr QColor kMark(0, 155, 196);
// Translucent, like the next one: the ground that paintMergeMode fills first shows through.
constexpr QColor kLtp(248, 181, 0, 200);
constexpr QColor kHtp(197, 217, 39, 200);

// A gradient from left to right, down to a darker shade.
QLinearGradient shaded(const QColor& color, int darkerBy)
{
    // Subtracts and stops at 0: kMark (0, 155, 196) darkened by 100 ends in (0, 55, 96).
    const auto darker = [darkerBy](int level) { return qMax(0, level - darkerBy); };
    QLinearGradient gradient(0, 0, 1, 0);
    // Makes 0 to 1 span whatever shape is filled, so one gradient fits boxes and grooves of any
    // size.
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    gradient.setColorAt(0, color);
    gradient.setColorAt(1, QColor(darker(color.red()), darker(color.green()), darker(color.blue())));
    return gradient;
}

// A picture that all faders share stays in the processor's cache from one fader to the next.
template <class Draw>
QPixmap sharedPicture(const QString& key, Draw draw)
{
    QPixmap picture;
    // The assignment inside the call keeps the picture for the caller even if the cache refuses
    // it. The cache may also drop it later, and then it is drawn again.
    if (!QPixmapCache::find(key, &picture)) QPixmapCache::insert(key, picture = draw());
    return picture;
}

// Where a number lies in the picture of all numbers, in its pixels.
QRect numberCell(uchar number, qreal density)
{
    // Rounded to whole pixels before it is multiplied, so all cells are equally high: with cells
    // of 20 pixels, number 3 starts at 60.
    const QSize size = FaderFace::kValueBox.size() * density;
    return {QPoint(0, number * size.height()), size};
}

// The numbers 0 to 255, one below the other: drawing a text takes much longer than copying a picture of it.
const QPixmap& allNumbers(const QColor& color, const QWidget& fader, qreal density)
{
    // Kept for the whole run, one picture for each colour and density. The map never moves its
    // entries, so a returned reference outlasts later insertions. The font is not part of the key:
    // the first fader that asks provides it.
    static std::map<std::pair<QRgb, qreal>, QPixmap> pictures;
    QPixmap& picture = pictures[{color.rgba(), density}];
    if (!picture.isNull()) return picture;
    // From the top of the first cell to the bottom of the last, 256 cells in all.
    picture = QPixmap((numberCell(0, density) | numberCell(255, density)).size());
    picture.setDevicePixelRatio(density);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::TextAntialiasing, false);
    painter.setFont(fader.font());
    painter.setPen(color);
    for (int number = 0; number <= 255; ++number) {
        // Back from pixels to the painter's units. Starting from numberCell keeps each text within
        // the cell that paintLevel later cuts out, even where the density makes the box's height a
        // fraction.
        const QRectF box(QPointF(0, numberCell(number, density).top() / density), FaderFace::kValueBox.size());
        painter.drawText(box, Qt::AlignCenter, QString::number(number));
    }
    return picture;
}

} // namespace

void FaderFace::layOut(bool forLive)
{
    // Example with a height of 400 and a button: the button's top is at 374, the track zone is 279
    // high from 100, and the groove is 239 high from 115, ending 20 above the button.
    forLive_ = forLive;
    const int buttonTop = fader_.height() - kModeButtonAboveBottom;
    const bool hasButton = forLive && buttonTop > kNameArea.bottom();
    // Without a button the rectangle is empty and lies at the fader's bottom edge, so its top
    // still tells where the track has to end.
    modeButton_ = hasButton ? QRect(QPoint(kValueBox.left(), buttonTop), kValueBox.size())
                            : QRect(kValueBox.left(), fader_.height(), kValueBox.width(), 0);
    const bool hasTrack = modeButton_.top() > kAroundGroove;
    trackZone_ = QRect(0, kTrackTop, fader_.width(), hasTrack ? modeButton_.top() + kTrackOverhang - kTrackTop : 0);
    groove_ = QRect(kGrooveLeft, kGrooveTop, kGrooveWidth, hasTrack ? modeButton_.top() - kAroundGroove : 0);
    invalidate();
}

QRect FaderFace::handleRect(int level) const
{
    // Centres the handle on the level's point in the groove, with 255 at the top. In a groove 239
    // high the handle's top is at 100 for level 255, 219 for 128 and 339 for 0.
    const int top = groove_.top() - groove_.height() * (level - 255) / 255 - kHandleSize.height() / 2;
    return {QPoint(kHandleLeft, top), kHandleSize};
}

QRect FaderFace::handleStrip(int from, int to) const
{
    // Covers the handle's old place, which has to be erased, and its new one. The result is
    // widened to whole strips counted from the track's top, so faders at different levels more
    // often report the same edges. In a groove 239 high, 255 to 250 touches rows 0 to 33 of the
    // track and gives two strips, 64 high.
    const QRect moved = (handleRect(from) | handleRect(to)).translated(0, -kTrackTop);
    const int first = moved.top() / kStripHeight;
    const int count = moved.bottom() / kStripHeight - first + 1;
    return QRect(0, kTrackTop + first * kStripHeight, kWidth, count * kStripHeight) & trackZone_;
}

void FaderFace::setLabels(const Labels& labels)
{
    labels_ = labels;
    invalidate();
}

void FaderFace::paint(QPainter& painter, const QPoint& origin, const QRect& area, const State& state,
                      const Colors& colors)
{
    // The density changes, for example, when the window moves to another screen.
    if (!isPrepared_ || density_ != painter.device()->devicePixelRatioF())
        preparePictures(colors, painter.device()->devicePixelRatioF());
    // The area in the fader's coordinates, for the tests below. The pictures are drawn whole, so
    // the caller's clip, as FaderBank sets it, keeps them inside the area.
    const QRect part = area.translated(-origin);
    painter.drawPixmap(origin, background_);
    // The heading contains the background of its rows, value box included. It therefore has to
    // come before the merge mode and the level, which are painted into that box.
    if (part.intersects(kAddressRows) || part.intersects(kNameRows)) painter.drawPixmap(origin, heading_);

    // Before the level, because it fills the value box on which the digits stand.
    if (forLive_) paintMergeMode(painter, origin, part, state.mergeMode);
    const bool isHeld = forLive_ && state.mergeMode != CPatchChannel::NoOutMode;
    if (part.intersects(kValueBox)) paintLevel(painter, origin, state.level, isHeld ? Qt::white : colors.text);

    if (part.intersects(kSwatch)) {
        // A left colour with an alpha of 0 stands for no colour.
        if (state.swatchColor.left.alpha() > 0) painter.fillRect(kSwatch.translated(origin), state.swatchColor.brush());
        if (!state.swatchIcon.isNull()) {
            painter.setRenderHint(QPainter::SmoothPixmapTransform);
            painter.drawPixmap(kSwatch.translated(origin), state.swatchIcon);
        }
    }
    if (!part.intersects(trackZone_)) return;
    // Covers the plain groove of the background with a highlighted one; the handle follows, so
    // that it lies on top.
    if (state.isMarked) {
        painter.setPen(kMark);
        painter.setBrush(shaded(kMark, 100));
        painter.drawRoundedRect(groove_.translated(origin), 2, 2);
    }
    if (const QRect handle = handleRect(state.level); part.intersects(handle))
        painter.drawPixmap(origin + handle.topLeft(), handle_);
}

void FaderFace::paintLevel(QPainter& painter, const QPoint& origin, uchar level, const QColor& color) const
{
    const int mode = UserOptions::current().DisplayDmxMode;
    // In other modes the box stays without a number.
    if (mode != UserOptions::Percent && mode != UserOptions::DmxValue) return;
    // Level 128 shows as 50 and 255 as 100; level 1 rounds down to 0.
    const uchar number = mode == UserOptions::Percent ? qRound(level * 100 / 255.0) : level;
    painter.drawPixmap(origin + kValueBox.topLeft(), allNumbers(color, fader_, density_), numberCell(number, density_));
}

void FaderFace::paintMergeMode(QPainter& painter, const QPoint& origin, const QRect& part, int mergeMode) const
{
    const bool isLtp = mergeMode == CPatchChannel::FixedLevel;
    const bool isHtp = mergeMode == CPatchChannel::AtLeastLevel;
    // A mode that is neither of the two shows the button that is off and leaves the value box as
    // it is.
    if (part.intersects(modeButton_)) {
        const char* picture = isLtp   ? ":/Resources/LTPButtonOn.png"
                              : isHtp ? ":/Resources/HTPButtonOn.png"
                                      : ":/Resources/LTPButtonOff.png";
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawPixmap(modeButton_.translated(origin), QORVStyle::picture(picture, density_));
    }
    if ((!isLtp && !isHtp) || !part.intersects(kValueBox)) return;
    // On a dark ground in every theme, for the white digits.
    const QRect box = kValueBox.adjusted(1, 1, 0, 0).translated(origin);
    // The default colours, not those that the caller passed to paint.
    painter.fillRect(box, Colors().box);
    painter.fillRect(box, isLtp ? kLtp : kHtp);
}

void FaderFace::preparePictures(const Colors& colors, qreal density)
{
    isPrepared_ = true;
    density_ = density;
    // The handle looks the same on all faders, so the density is enough for a key.
    handle_ = sharedPicture(QStringLiteral("fader handle %1").arg(density), [density] {
        QPixmap handle = QORVStyle::picture(QStringLiteral(":/Resources/handle.png"), density)
                             .scaled(kHandleSize * density, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        // The picture was scaled to device pixels, 44x60 at a density of 2; the ratio makes it
        // appear as 22x30 again.
        handle.setDevicePixelRatio(density);
        return handle;
    });

    // The key must name what makes one background differ from another. Anything new that
    // drawBackground depends on belongs here too, or a fader would get the picture of another one.
    QString key = QStringLiteral("fader %1 %2 %3").arg(fader_.height()).arg(density).arg(forLive_);
    // An invalid colour gets a sign of its own: its name would read like opaque black, which
    // paintFrame treats differently.
    for (const QColor& color : {labels_.fixtureColor, fader_.palette().color(QPalette::Window), colors.box,
                                colors.boxEdge, colors.groove, colors.scale})
        key += color.isValid() ? color.name(QColor::HexArgb) : QStringLiteral("#");
    background_ = sharedPicture(key, [&] { return drawBackground(colors); });
    // After the background, from which the heading is copied.
    heading_ = drawHeading(colors);
}

QPixmap FaderFace::drawBackground(const Colors& colors) const
{
    // Without an alpha channel the picture is copied to the screen, not blended.
    // Rounded up: at a density of 1.25 every fourth fader would leave a column of pixels unpainted.
    QPixmap background(qCeil(kPitch * density_), qCeil(fader_.height() * density_));
    background.setDevicePixelRatio(density_);
    // rgb() drops the alpha; filling with a translucent colour would give the picture an alpha
    // channel.
    background.fill(fader_.palette().color(QPalette::Window).rgb());
    QPainter painter(&background);
    // The picture is one pitch wide. What lies beyond the fader itself keeps the window's colour.
    painter.setClipRect(fader_.rect());
    paintStyledBackground(painter, fader_);
    paintFrame(painter);
    painter.setPen(colors.boxEdge);
    painter.setBrush(shaded(colors.box, 15));
    painter.drawRect(kValueBox);
    painter.drawRect(kNameArea);
    if (!trackZone_.isEmpty()) paintTrack(painter, colors);
    return background;
}

// In the fixture's colour.
void FaderFace::paintFrame(QPainter& painter) const
{
    // Without a fixture colour the two lines take the mark's colour and the face gets no tint.
    const QColor color = labels_.fixtureColor.isValid() ? labels_.fixtureColor : kMark;
    if (labels_.fixtureColor.isValid()) {
        // A dark tint would turn a light theme grey.
        const bool isLight = fader_.palette().color(QPalette::Window).lightness() > 127;
        // A factor below 100 makes lighter() darken: 50 halves the brightness.
        QColor tint = isLight ? color : color.lighter(50);
        tint.setAlpha(isLight ? 20 : 40);
        painter.fillRect(fader_.rect(), tint);
    }
    painter.setPen(QPen(color, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, 0, fader_.width(), 0);
    painter.setPen(QPen(color, 5, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, fader_.height() - 4, fader_.width(), fader_.height() - 4);
}

QPixmap FaderFace::drawHeading(const Colors& colors) const
{
    // Copied in device pixels, hence the density. Starting from the background, the texts lie on
    // an opaque ground and the heading can simply replace these rows.
    QPixmap heading = background_.copy(0, 0, background_.width(), qCeil(kSwatch.top() * density_));
    QPainter painter(&heading);
    painter.setRenderHint(QPainter::TextAntialiasing, false);
    // An address of 0 or less leaves the number box empty.
    if (labels_.address > 0) {
        painter.setPen(fader_.palette().color(QPalette::WindowText));
        painter.drawText(kNumberBox, Qt::AlignCenter, QString::number(labels_.address));
    }

    painter.setPen(colors.text);
    QFont small = painter.font();
    small.setPixelSize(kNameFontSize);
    painter.setFont(small);
    // Measured after the small font is set, or the names would be shortened for the wrong width.
    const QFontMetrics metrics(painter.font());
    const QRect lines = kNameArea.adjusted(1, 0, 0, 0);
    const auto drawName = [&](const QString& name, int top) {
        // Each name takes a quarter of the area's height, so the two fill its upper half.
        const QRect line(lines.left(), top, lines.width(), kNameArea.height() / 4);
        painter.drawText(line, Qt::AlignLeft | Qt::AlignVCenter,
                         metrics.elidedText(name, Qt::ElideRight, line.width()));
    };
    drawName(labels_.fixture, lines.top());
    drawName(labels_.channel, lines.top() + kNameArea.height() / 4);
    return heading;
}

void FaderFace::paintTrack(QPainter& painter, const Colors& colors) const
{
    painter.setPen(colors.scale);
    for (int i = 1; i <= kScaleMarks; ++i) {
        // 18 marks divide the groove into 19 gaps, and none falls on an end. In a groove 239 high
        // that starts at 115, the first is at 129 and the last at 343.
        const int y = groove_.top() + int(i * groove_.height() / (kScaleMarks + 1.0)) + 2;
        painter.drawLine(groove_.left() - 3, y, groove_.right() + 3, y);
    }
    // Drawn over the marks, of which short ends remain on both sides.
    painter.setBrush(shaded(colors.groove, 39));
    painter.drawRoundedRect(groove_, 2, 2);
}
