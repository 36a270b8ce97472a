/*
 * Shows one universe as a grid of cells and lets the mouse select, move and add fixtures on it. A
 * press records where it began and either selects a fixture or opens the rubber band; enough
 * movement on a selection starts a drag. The drag events work out a preview, and dropping a
 * selection acts on what the last preview found, while the place of a library fixture is worked
 * out again at the drop. Moves go onto the undo stack, additions leave as a signal. The selection
 * holds plain pointers, so it must be emptied before its fixtures are deleted.
 */
#include "widgets/patch/QControlPatch.h"

#include "Core/commands/fixtures/ChangeFixtureAddressCommand.h"
#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/ORV.h"
#include "support/style/QORVStyle.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/basic/WidgetPainting.h"
#include "widgets/patch/QControlFixtureList.h"

#include <QApplication>
#include <QDrag>
#include <QDragEnterEvent>
#include <QHelpEvent>
#include <QMimeData>
#include <QPainter>
#include <QRubberBand>
#include <QToolTip>
#include <QUndoStack>

#include <algorithm>

namespace {

constexpr int kColumns = 32;
constexpr int kRows = 16;
constexpr int kCell = 25;
// The grid has to hold exactly this many cells: 32 columns times 16 rows are 512.
constexpr int kLastAddress = CDmxAddr::kChannelsPerUniverse;

// Both are translucent, so that the numbers or fixtures below a preview stay readable.
constexpr QColor kFree(0, 155, 196, 100);
constexpr QColor kTaken(196, 0, 0, 100);

// How one channel of a fixture is drawn: its tile in the strip ":/Resources/fixtureBack.png", and the insets of the
// shade that marks a selected fixture and of the bar in the fixture's colour, which is divided between the channels.
struct ChannelLook
{
    int tile;
    QMargins shade;
    QMargins bar;
};
// Tiles lie one cell width apart in the strip. The bar's insets of 21 above and 1 below leave 3 of
// the 25 pixels for its height.
constexpr ChannelLook kFirst{0, {2, 2, 0, 1}, {2, 21, 1, 1}};
constexpr ChannelLook kMiddle{25, {0, 2, 0, 1}, {0, 21, 1, 1}};
constexpr ChannelLook kLast{50, {0, 2, 1, 1}, {0, 21, 1, 1}};
constexpr ChannelLook kOnly{75, {1, 1, 1, 1}, {2, 21, 1, 1}};

const ChannelLook& lookOf(int channel, int channels)
{
    // Must be tested first: the only channel is the first and the last at once and would otherwise
    // get the look of a first one.
    if (channels == 1) return kOnly;
    if (channel == 0) return kFirst;
    return channel == channels - 1 ? kLast : kMiddle;
}

class SelectionMimeData : public QMimeData
{
public:
    SelectionMimeData() { setData(QStringLiteral("Fixture"), QByteArray()); }
};

QRect cellOf(int address)
{
    // Address 33 is the first of the second row: 32 % 32 gives x = 0, and 32 / 32 gives y = 25.
    // Addresses must start at 1.
    return {(address - 1) % kColumns * kCell, (address - 1) / kColumns * kCell, kCell, kCell};
}

// Runs down a cell and would reach the lower colour only at twice its height.
QBrush downwards(const QColor& from, const QColor& to)
{
    // In units of the filled rectangle, so one brush fits every cell. As the gradient ends at 2,
    // the lower edge gets an even mix of both colours.
    QLinearGradient gradient(0, 0, 0, 2);
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    gradient.setColorAt(0, from);
    gradient.setColorAt(1, to);
    return gradient;
}

// The address of the fixture's first channel as the universe counts, from 1 on; below 1 if it begins in the one before.
int firstIn(int universe, const CORVFixture& fixture)
{
    // The index runs on through all universes from 0. Index 520 is address 9 in universe 1, and
    // 521, beyond the last one, in universe 0.
    return fixture.GetAddress().GetIndex() - universe * kLastAddress + 1;
}

// Also with a part of its channels only: shows from elsewhere have fixtures that reach into the next universe.
bool isIn(int universe, const CORVFixture& fixture)
{
    const int first = firstIn(universe, fixture);
    // The second test asks whether the last channel reaches address 1. With first = -1, three
    // channels end at 1 and count, two end at 0 and don't.
    return first <= kLastAddress && first + fixture.GetNbChannel() > 1;
}

void drawChannels(QPainter& painter, const CORVFixture& fixture, int first, const QPixmap& tiles, bool selected)
{
    const QColor color = QORVStyle::getPaletteColor(fixture.GetColor());
    const QBrush bar = downwards(selected ? color.darker(200) : color, QColor(255, 255, 255, 200));
    const QBrush shade = downwards(QColor(0, 0, 0, 50), QColor(0, 0, 0, 100));
    for (int channel = 0; channel < fixture.GetNbChannel(); ++channel) {
        // These channels belong to the universe before and have no cell here.
        if (first + channel < 1) continue;
        const QRect cell = cellOf(first + channel);
        const ChannelLook& look = lookOf(channel, fixture.GetNbChannel());
        const qreal density = tiles.devicePixelRatio();
        // The source is given in the picture's own pixels, the target in the widget's. At a ratio
        // of 2, the tile at 50 is read from 100 on, 50 pixels wide.
        painter.drawPixmap(QRectF(cell), tiles, QRectF(look.tile * density, 0, kCell * density, kCell * density));
        if (selected) painter.fillRect(cell.marginsRemoved(look.shade), shade);
        painter.fillRect(cell.marginsRemoved(look.bar), bar);
    }
}

// A fixture that goes on in the next row shows its name in each row that has room for it, and at least in the widest.
void drawNames(QPainter& painter, const CORVFixture& fixture, int first, bool selected)
{
    painter.setPen(QColor(255, 255, 255, selected ? 255 : 200));
    QVector<QRect> parts;
    const int last = qMin(first + fixture.GetNbChannel() - 1, kLastAddress);
    // Cuts the fixture into one piece for each row. Five channels from address 30 on give 30 to 32
    // and 33 to 34.
    for (int from = qMax(first, 1); from <= last;) {
        const int endOfRow = ((from - 1) / kColumns + 1) * kColumns;
        const int to = qMin(last, endOfRow);
        parts.append((cellOf(from) | cellOf(to)).adjusted(2, 2, -2, -2));
        from = to + 1;
    }
    const auto isNarrower = [](const QRect& left, const QRect& right) { return left.width() < right.width(); };
    const QRect& widest = *std::max_element(parts.begin(), parts.end(), isNarrower);
    for (const QRect& part : qAsConst(parts)) {
        const QString name = painter.fontMetrics().elidedText(fixture.GetName(), Qt::ElideRight, part.width());
        // A name that differs from its elided form didn't fit. Comparing rectangles is enough to
        // find the widest piece, since no two pieces share a row.
        if (name != fixture.GetName() && part != widest) continue;
        // The name of a selected fixture is pressed down.
        painter.drawText(selected ? part : part.translated(-1, -1), Qt::AlignCenter, name);
    }
}

} // namespace

QControlPatch::QControlPatch(QWidget* parent)
    : QWidget(parent), rubberBand_(new QRubberBand(QRubberBand::Rectangle, this))
{
    // One pixel more for the lines at the right and at the bottom.
    setFixedSize(kColumns * kCell + 1, kRows * kCell + 1);
    // Needed for the widget's own selection as well, which is moved by a drag that ends here.
    setAcceptDrops(true);
}

QMimeData* QControlPatch::dragData()
{
    return new SelectionMimeData;
}

bool QControlPatch::isSelection(const QMimeData* data)
{
    // The class of the object decides, not the name of its format, which other data could bear
    // too.
    return dynamic_cast<const SelectionMimeData*>(data);
}

void QControlPatch::setUniverse(int index)
{
    // The selection stays as it is, so a drag can go on while the universe changes below it.
    universe_ = index;
    update();
}

QList<CORVFixture*> QControlPatch::selectedFixtures() const
{
    QList<CORVFixture*> inSight;
    for (CORVFixture* fixture : selection_)
        if (isIn(universe_, *fixture)) inSight.append(fixture);
    return inSight;
}

void QControlPatch::clearSelection()
{
    // Sends no selectionChanged, so the caller has to tell others itself.
    selection_.clear();
    update();
}

int QControlPatch::addressAt(const QPoint& point) const
{
    // The division comes before the multiplication, so that y is rounded down to a whole row. The
    // point (60, 30) gives 32 + 2 + 1 = 35.
    return qBound(1, point.y() / kCell * kColumns + point.x() / kCell + 1, kLastAddress);
}

CDmxAddr QControlPatch::inUniverse(int address) const
{
    // The universe is counted from 0 here but from 1 in the address.
    return {static_cast<quint16>(address), static_cast<quint8>(universe_ + 1)};
}

CORVFixture* QControlPatch::fixtureAt(const QPoint& point) const
{
    const CORVShow* show = theApp()->currentShow();
    return show ? show->GetFixtureByAddress(inUniverse(addressAt(point))) : nullptr;
}

bool QControlPatch::event(QEvent* event)
{
    if (event->type() != QEvent::ToolTip) return QWidget::event(event);

    const auto* help = static_cast<QHelpEvent*>(event);
    if (const CORVFixture* fixture = fixtureAt(help->pos())) {
        QToolTip::showText(help->globalPos(), plainToolTip(fixture->GetToolTip()), this);
    } else {
        QToolTip::hideText();
        // Leaves the tooltip to the parent widget, although the event counts as handled.
        event->ignore();
    }
    return true;
}

void QControlPatch::changeEvent(QEvent* event)
{
    // An empty picture makes the next paintEvent() build the grid and the tiles anew.
    if (event->type() == QEvent::StyleChange) background_ = QPixmap();
    QWidget::changeEvent(event);
}

void QControlPatch::buildBackground()
{
    tiles_ = QORVStyle::picture(QStringLiteral(":/Resources/fixtureBack.png"), devicePixelRatioF());
    selectedTiles_ = QORVStyle::picture(QStringLiteral(":/Resources/fixtureBackSelected.png"), devicePixelRatioF());
    background_ = emptyPicture(*this);
    QPainter painter(&background_);
    // A painter on a pixmap doesn't take over the widget's font by itself.
    painter.setFont(font());
    paintStyledBackground(painter, *this);

    QColor color = palette().color(QPalette::WindowText);
    painter.setPen(color);
    for (int address = 1; address <= kLastAddress; ++address)
        painter.drawText(cellOf(address), Qt::AlignCenter, QString::number(address));

    // Only now, after the numbers have been drawn in the full colour, so that just the lines are
    // faint.
    color.setAlpha(50);
    painter.setPen(color);
    // An outline reaches one pixel beyond the width and height of its rectangle.
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
    for (int column = 1; column < kColumns; ++column)
        painter.drawLine(column * kCell, 0, column * kCell, height());
    for (int row = 1; row < kRows; ++row)
        painter.drawLine(0, row * kCell, width(), row * kCell);
}

void QControlPatch::paintEvent(QPaintEvent*)
{
    // Has to come before the fixtures are drawn, because it also loads their tiles.
    if (background_.isNull()) buildBackground();
    QPainter painter(this);
    painter.drawPixmap(0, 0, background_);
    // Free places are drawn below the fixtures, collisions above them.
    if (!preview_.collides) drawPreview(painter);
    drawFixtures(painter);
    if (preview_.collides) drawPreview(painter);
}

void QControlPatch::drawPreview(QPainter& painter) const
{
    for (int address : preview_.addresses)
        painter.fillRect(cellOf(address), preview_.collides ? kTaken : kFree);
}

void QControlPatch::drawFixtures(QPainter& painter) const
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    for (const CORVFixture* fixture : show->GetFixtures()) {
        if (!isIn(universe_, *fixture)) continue;
        // The cast only serves the lookup in a list of non-const pointers; the fixture isn't
        // changed.
        const bool selected = selection_.contains(const_cast<CORVFixture*>(fixture));
        if (selected && moving_) continue;
        const int first = firstIn(universe_, *fixture);
        drawChannels(painter, *fixture, first, selected ? selectedTiles_ : tiles_, selected);
        drawNames(painter, *fixture, first, selected);
    }
}

void QControlPatch::mousePressEvent(QMouseEvent* event)
{
    // A second button changes nothing about a drag.
    if (!theApp()->currentShow() || event->buttons() != event->button()) return;
    // Point and universe stay fixed for the whole gesture. updateMovePreview() measures every move
    // from them.
    pressPoint_ = event->pos();
    pressUniverse_ = universe_;
    CORVFixture* fixture = fixtureAt(pressPoint_);
    rubberBand_->setGeometry({pressPoint_, QSize()});
    // Whether the band is visible tells mouseReleaseEvent() later which kind of gesture is ending.
    rubberBand_->setVisible(!fixture);
    if (fixture) {
        select(fixture, event->modifiers() & Qt::ControlModifier);
    } else {
        selection_.clear();
        emit selectionChanged(nullptr);
    }
    update();
}

void QControlPatch::select(CORVFixture* fixture, bool add)
{
    // What is selected moves together, so it must lie in one universe, the one in sight.
    selection_ = selectedFixtures();

    // A fixture that is already selected leaves the selection alone, with or without Ctrl.
    // Otherwise a press on one of several would drop the others before they could be dragged
    // together.
    if (!selection_.contains(fixture)) {
        if (!add) selection_.clear();
        selection_.append(fixture);
    }
    std::sort(selection_.begin(), selection_.end(), [](const CORVFixture* left, const CORVFixture* right) {
        return left->GetAddress() < right->GetAddress();
    });
    // After the sorting this is the fixture with the highest address, not necessarily the one
    // clicked.
    emit selectionChanged(selection_.last());
}

void QControlPatch::mouseMoveEvent(QMouseEvent* event)
{
    // The press has either emptied the selection or put a fixture into it, so this tells a rubber
    // band from a move.
    if (selection_.isEmpty())
        rubberBand_->setGeometry(QRect(pressPoint_, event->pos()).normalized());
    else if ((event->pos() - pressPoint_).manhattanLength() >= QApplication::startDragDistance())
        dragSelection();
}

void QControlPatch::mouseReleaseEvent(QMouseEvent* event)
{
    // Another button is still down; the gesture ends with the last one.
    if (event->buttons()) return;
    if (rubberBand_->isVisible()) {
        rubberBand_->hide();
        selectInRubberBand();
    }
    // Also asks for the repaint that shows what the rubber band has selected.
    showPreview({});
}

void QControlPatch::selectInRubberBand()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    const QRect band = rubberBand_->geometry();
    for (CORVFixture* fixture : show->GetFixtures()) {
        if (!isIn(universe_, *fixture)) continue;
        const int first = firstIn(universe_, *fixture);
        // One channel whose centre lies in the band is enough. The loop stops there, so that a
        // fixture is added only once.
        for (int address = qMax(first, 1); address < first + fixture->GetNbChannel(); ++address) {
            if (!band.contains(cellOf(address).center())) continue;
            selection_.append(fixture);
            break;
        }
    }
    // The press has already reported the empty selection, so a band that caught nothing stays
    // silent.
    if (!selection_.isEmpty()) emit selectionChanged(selection_.last());
}

void QControlPatch::dragSelection()
{
    auto* drag = new QDrag(this);
    drag->setMimeData(dragData());
    // Set before exec(), which returns only when the drag is over; until then the fixtures are
    // hidden at their old place.
    moving_ = true;
    {
        // The lights go on while the user drags.
        const QORVTimerUnlocker unlocker;
        drag->exec(Qt::MoveAction);
    }
    // Brings the fixtures back also when the drag was cancelled or ended elsewhere.
    moving_ = false;
    update();
}

void QControlPatch::dragEnterEvent(QDragEnterEvent* event)
{
    event->setAccepted(isSelection(event->mimeData()) || QControlFixtureList::draggedFixture(event->mimeData()));
}

void QControlPatch::dragMoveEvent(QDragMoveEvent* event)
{
    event->setDropAction(Qt::MoveAction);
    if (isSelection(event->mimeData())) {
        updateMovePreview(addressAt(event->pos()));
        // Accepted on a collision too; dropMovedFixtures() is what refuses it.
        event->accept();
        return;
    }
    const CZFLFixture* libraryFixture = QControlFixtureList::draggedFixture(event->mimeData());
    const std::optional<int> place = libraryFixture ? placeFor(*libraryFixture, event->pos()) : std::nullopt;
    Preview preview;
    // A place exists only together with a library fixture, so testing it first also guards the
    // pointer.
    for (int channel = 0; place && channel < libraryFixture->GetNbChannel(); ++channel)
        preview.addresses.append(*place + channel);
    showPreview(preview);
    event->setAccepted(place.has_value());
}

void QControlPatch::dragLeaveEvent(QDragLeaveEvent* event)
{
    showPreview({});
    event->accept();
}

void QControlPatch::dropEvent(QDropEvent* event)
{
    event->setDropAction(Qt::MoveAction);
    event->accept();
    if (isSelection(event->mimeData())) {
        dropMovedFixtures();
    } else if (CZFLFixture* libraryFixture = QControlFixtureList::draggedFixture(event->mimeData())) {
        showPreview({});
        // Asked again for the point of the drop, so nothing depends on the preview that was just
        // cleared.
        if (const std::optional<int> place = placeFor(*libraryFixture, event->pos()))
            emit fixtureAdded(libraryFixture, inUniverse(*place));
    }
}

std::optional<int> QControlPatch::placeFor(const CZFLFixture& libraryFixture, const QPoint& point) const
{
    const CORVShow* show = theApp()->currentShow();
    const int channels = libraryFixture.GetNbChannel();
    // Near the end the fixture is pushed back until it fits: 16 channels dropped at 505 start at
    // 513 - 16 = 497. More than 512 channels give a value below 1, which is refused next.
    const int first = qMin(addressAt(point), kLastAddress + 1 - channels);
    if (!show || first < 1 || !show->IsAddressFree(inUniverse(first), channels)) return {};
    return first;
}

void QControlPatch::updateMovePreview(int address)
{
    const CORVShow* show = theApp()->currentShow();
    if (!show || selection_.isEmpty()) return;

    // As far as the mouse has moved, but no fixture leaves the universe.
    int lowest = kLastAddress;
    int highest = 1;
    for (const CORVFixture* fixture : qAsConst(selection_)) {
        // Counted in the universe of the press, since the fixtures keep their old addresses until
        // the drop.
        const int first = firstIn(pressUniverse_, *fixture);
        lowest = qMin(lowest, first);
        highest = qMax(highest, first + fixture->GetNbChannel() - 1);
    }
    // One offset for all keeps their distances. A selection on 10 to 25 that is pulled back by 15
    // moves only by 1 - 10 = -9 and lands on 1 to 16.
    moveOffset_ = qBound(1 - lowest, address - addressAt(pressPoint_), kLastAddress - highest);

    Preview preview;
    for (const CORVFixture* fixture : qAsConst(selection_)) {
        for (int channel = 0; channel < fixture->GetNbChannel(); ++channel) {
            const int target = firstIn(pressUniverse_, *fixture) + moveOffset_ + channel;
            // Fixtures may take the places that the selection leaves.
            CORVFixture* there = show->GetFixtureByAddress(inUniverse(target));
            if (there && !selection_.contains(there)) preview.collides = true;
            preview.addresses.append(target);
        }
    }
    showPreview(preview);
}

void QControlPatch::dropMovedFixtures()
{
    // Read before showPreview() resets it.
    const bool collides = preview_.collides;
    moving_ = false;
    showPreview({});
    // The same address in another universe is still a move.
    const bool isInPlace = moveOffset_ == 0 && universe_ == pressUniverse_;
    if (collides || isInPlace || selection_.isEmpty()) return;
    // push() carries out the command at once and takes ownership of it. The universe step is cut
    // to 8 bits: from universe 2 to 0 it is passed as 254.
    theApp()->undoStack()->push(
        new ChangeFixtureAddressCommand(selection_, moveOffset_, static_cast<uchar>(universe_ - pressUniverse_)));
}

void QControlPatch::showPreview(const Preview& preview)
{
    // An empty preview clears the cells and the collision mark together.
    preview_ = preview;
    update();
}
