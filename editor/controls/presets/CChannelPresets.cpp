/*
 * Shows the presets of one channel as tiles under the channel's own tile and lets the mouse
 * resize, swap, mark and edit them. The presets are changed in the CChannel itself; tiles_ keeps
 * their places without the scrolling, relayout() rebuilds it, and zones() turns it into widget
 * coordinates. trackPointer() finds what is under the pointer, a press begins a Gesture, moves
 * drive it, and the release or onGestureEnd() finishes it. Finished changes are passed to the
 * strip by finishEdit(). channel_ is null while no channel is open.
 */
#include "editor/controls/presets/CChannelPresets.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/MouseRouter.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/presets/PendingPresets.h"
#include "editor/controls/presets/PresetCommands.h"
#include "editor/controls/presets/PresetTile.h"
#include "editor/support/Words.h"
#include "support/HeldKeyFilter.h"
#include "support/Pointer.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>

#include <utility>

namespace zephora {
namespace {

constexpr int kLineStep = 35;
constexpr QMargins kNameMargins(0, 4, 0, 4);
constexpr Gradient kFrame = {{112, 122, 130}, {70, 79, 86}};
constexpr Gradient kAlertFrame = {{214, 64, 58}, {158, 34, 34}};

} // namespace

CChannelPresets::CChannelPresets(EditorContext& context, CDrawChannels& strip)
    : DrawnControl(&strip), context_(context), strip_(strip), scrollBar_(new QScrollBar(Qt::Vertical, this)),
      fields_(*this)
{
    hide();
    setFocusPolicy(Qt::StrongFocus);
    scrollBar_->setSingleStep(kLineStep);
    scrollBar_->setCursor(Qt::ArrowCursor);
    // An open field lies over its tile, so it is committed before the tiles shift under it.
    connect(scrollBar_, &QScrollBar::valueChanged, this, [this] {
        fields_.commit();
        dropCachedPicture();
    });
    connect(&fields_, &PresetFieldEditor::committed, this, &CChannelPresets::finishEdit);
    // Any widget can have the keyboard while the mouse drags something.
    qApp->installEventFilter(this);
}

// The gesture, the open field and the marks all concern the old channel, so they are finished
// before channel_ changes. A new channel isn't shown yet; that takes placeUnderChannel().
void CChannelPresets::setChannel(CChannel* channel)
{
    commitPendingEdits();
    fields_.commit(); // also a box with a value that was refused just now
    if (channel_) clearSelection(*channel_);
    channel_ = channel;
    forgetPointer();
    relayout();
    scrollBar_->setValue(0);
    if (!channel_) hide();
}

void CChannelPresets::placeUnderChannel(const QRect& tile)
{
    // Needs a channel. The geometry comes first, because updateScroll() works with the height that
    // was really given.
    setGeometry(presetEditorRect(tile, strip_.rect(), presetStripHeight(*channel_)));
    updateScroll();
    show();
}

void CChannelPresets::updateScroll()
{
    const int hidden = presetStripHeight(*channel_) - pageHeight(height());
    // Stored before relayout(), which lays the tiles out from this channel, so that a layout that
    // heeds the flag sees its new value.
    channel_->stripScrolled = hidden > 0;
    relayout();
    scrollBar_->setGeometry(width() - 24, kPresetFrameHeight + 1, 16, pageHeight(height()));
    scrollBar_->setPageStep(pageHeight(height()));
    scrollBar_->setMaximum(hidden > 0 ? hidden + 1 : 0);
    scrollBar_->setVisible(hidden > 0);
}

void CChannelPresets::relayout()
{
    // Without a channel the list is empty, so that loops over the tiles never reach the null
    // channel.
    tiles_ = channel_ ? layoutPresets(*channel_) : QVector<QRect>();
    dropCachedPicture();
}

// The index must be valid and a channel open. The result holds only until the next scrolling or
// relayout.
PresetZones CChannelPresets::zones(int index) const
{
    return {tiles_[index].translated(0, -scrollBar_->value()), channel_->preset(index)};
}

PresetSite CChannelPresets::site()
{
    return strip_.presetSite(*channel_);
}

void CChannelPresets::finishEdit()
{
    strip_.finishEdit();
}

void CChannelPresets::finishInsertion(int index)
{
    // The indices were found before the insertion and may now mean other presets.
    forgetPointer();
    finishEdit();
    // A change of size closes the editor, also while the user is asked about a preset.
    if (channel_) scrollIntoView((zones(index).name | zones(index).badge) + kNameMargins);
}

bool CChannelPresets::commitPendingEdits()
{
    // A moved boundary or default value is finished before the field. The result tells only about
    // the field.
    onGestureEnd();
    return fields_.commit(true);
}

void CChannelPresets::forgetPointer()
{
    hoverIndex_ = boundaryIndex_ = dragIndex_ = -1;
    belowLast_ = false;
    gesture_ = Gesture::None;
}

// An index of -1 means the end of the list. Only below the last tile does that go with equal
// shares; appendPendingPresets() gets a plain append by forgetting the pointer first.
void CChannelPresets::insertPendingPresets()
{
    if (!channel_) return;
    // On a boundary no tile is hovered, but the place is plain.
    const int after = belowLast_ ? -1 : qMax(hoverIndex_, boundaryIndex_);
    // Over tile 2 and on the boundary under it the entries go after index 2, since the larger of
    // the two indices counts.
    const bool shareEqually = belowLast_;
    const QVector<CCurPreset> entries = context_.drag.curPresets;
    fields_.commit();
    const PresetSite target = site();
    // The last inserted preset is scrolled into view: three entries after index 2 end at index 5.
    if (zephora::insertPendingPresets(target, entries, after, shareEqually))
        finishInsertion(after < 0 ? target.channel.presetCount() - 1 : after + entries.size());
}

void CChannelPresets::appendPendingPresets()
{
    forgetPointer();
    insertPendingPresets();
}

// dragIndex_ still names the preset during endDrag(); onMouseRelease() resets it only afterwards.
void CChannelPresets::deleteDraggedPreset()
{
    if (dragIndex_ >= 0) PresetCommands(*this).deletePreset(dragIndex_);
}

void CChannelPresets::openField(int index, PresetField field)
{
    // A change of size closes the editor, also while its menu is open.
    if (!channel_) return;
    if (field == PresetField::Name) scrollIntoView(zones(index).name + kNameMargins);
    // The zones are taken after the scrolling, which moves them.
    fields_.open(*channel_, index, field, zones(index));
}

void CChannelPresets::scrollIntoView(const QRect& zone)
{
    // Zero if the zone is already inside. A zone that ends at 320 in a page that ends at 300
    // scrolls by 20; one that starts at 10 under a page top of 30 scrolls by -20.
    const int distance = qBound(zone.bottom() - page().bottom(), 0, zone.top() - page().top());
    scrollBar_->setValue(scrollBar_->value() + distance);
}

// Painting

QRect CChannelPresets::page() const
{
    return rect().adjusted(0, kPresetFrameHeight, 0, -kPresetFrameHeight);
}

void CChannelPresets::drawTile(QPainter& painter, int index, PresetTileState state) const
{
    const PresetZones tileZones = zones(index);
    if (!tileZones.tile.intersects(page())) return;
    // The clip stays set after the tile, so the frame and the title have to be painted before any
    // tile.
    painter.setClipRect(page());
    drawPresetTile(painter, tileZones, channel_->preset(index), context_.catalogues, state);
}

void CChannelPresets::paintCached(QPainter& painter)
{
    // The upper corners are square, so that the editor hangs from its channel's tile.
    drawPanel(painter, rect().adjusted(0, -10, 0, 0), channel_ && channel_->hasErrors() ? kAlertFrame : kFrame);
    drawPanelTitle(painter, rectFromEdges(10, 5, width(), 25), getWordText(Word::Presets));
    painter.fillRect(page().adjusted(8, 0, -8, 0), QColor(240, 240, 240));
    for (int i = 0; i < tiles_.size(); ++i)
        drawTile(painter, i, PresetTileState::Plain);
}

void CChannelPresets::paintLive(QPainter& painter)
{
    if (hoverIndex_ >= 0) drawTile(painter, hoverIndex_, PresetTileState::Hovered);
    // Drawn after the hovered tile, so that the pressed look wins if both are the same one.
    if (gesture_ == Gesture::Pressed || gesture_ == Gesture::Tile)
        drawTile(painter, dragIndex_, PresetTileState::Pressed);
}

QString CChannelPresets::toolTipAt(const QPoint& point) const
{
    if (!page().contains(point)) return {};
    for (int i = 0; i < tiles_.size(); ++i)
        if (zones(i).tile.contains(point)) return presetToolTip(zones(i), channel_->preset(i), point);
    return {};
}

// Mouse and keyboard

void CChannelPresets::trackPointer(const QPoint& point)
{
    const int hovered = hoverIndex_;
    const QPoint content = point + QPoint(0, scrollBar_->value());
    pointer_ = point;
    boundaryIndex_ = -1;
    for (int i = 0; i < tiles_.size() && rect().contains(point); ++i) {
        // Tested before the tile, so that the boundary wins near its lower edge. Where a band
        // reaches into the next tile it wins too, as that tile's turn comes later.
        if (boundaryBand(tiles_[i]).contains(content)) {
            boundaryIndex_ = i;
            hoverIndex_ = -1;
            break;
        }
        if (tiles_[i].contains(content)) {
            hoverIndex_ = i;
            break;
        }
    }
    belowLast_ = !tiles_.isEmpty() && bandBelow(tiles_.last()).contains(content);
    if (hoverIndex_ != hovered) update();
}

void CChannelPresets::followPointer(const QPoint& point)
{
    pointer_ = point;
    // These two return before trackPointer(), so the indices stay as they were at the press, and
    // with them the split cursor of a boundary.
    if (gesture_ == Gesture::Boundary) return dragBoundary(point.y());
    if (gesture_ == Gesture::Slider) return dragDefault(point.y());
    trackPointer(point);
    if (gesture_ != Gesture::Tile) return;
    context_.drag.dragPresetOut = isDraggedOut(rect(), point);
    // The capture taken in onMouseLeave() is needed only outside.
    if (rect().contains(point)) releaseCapture();
}

void CChannelPresets::onMouseMove(const MouseInput& mouse)
{
    // A press with Ctrl is meant to mark the preset, so it doesn't turn into a drag.
    if (gesture_ == Gesture::Pressed && mouse.leftHeld() && !mouse.ctrlHeld() &&
        isDragDistance(pressPoint_, mouse.point))
        beginPresetDrag();
    followPointer(mouse.point);
    updateCursor();
}

void CChannelPresets::updateCursor()
{
    // Removal comes first, since outside the editor there is no tile to drop on. The preset's own
    // tile is forbidden, as a drop there changes nothing.
    DragState& drag = context_.drag;
    if (drag.dragPresetOut)
        drag.cursors.show(CursorKind::Remove);
    else if (gesture_ == Gesture::Tile)
        drag.cursors.show(hoverIndex_ < 0 || dragIndex_ == hoverIndex_ ? CursorKind::Forbidden : CursorKind::Allowed);
    else if (drag.dragPendingPresets)
        drag.cursors.show(CursorKind::Allowed);
    else if (drag.dragChannelType)
        drag.cursors.show(CursorKind::Forbidden);
    setCursor(boundaryIndex_ >= 0 ? Qt::SplitVCursor : Qt::ArrowCursor);
}

// hoverIndex_ must name a tile; both callers check that first.
std::optional<PresetFlag> CChannelPresets::flagAt(const QPoint& point) const
{
    for (const PresetFlag flag : kPresetFlags)
        if (offersFlag(channel_->preset(hoverIndex_), flag) && zones(hoverIndex_).flagBox(flag).contains(point))
            return flag;
    return {};
}

void CChannelPresets::onMousePress(const MouseInput& mouse)
{
    // Another button must not disturb a gesture that the left one is still holding.
    if (!mouse.isLeft() && mouse.leftHeld()) return;
    // The channel is checked after the commit, which may have closed the editor.
    if (strip_.commitPendingEdits() || !channel_) return;
    trackPointer(mouse.point);
    if (mouse.isRight()) return showMenu(mouse.globalPoint);
    // Tiles that are scrolled under the header or the footer take no clicks.
    if (!mouse.isLeft() || !page().contains(mouse.point)) return;

    pressPoint_ = mouse.point;
    if (boundaryIndex_ >= 0) {
        // The hand rarely meets the line itself.
        gripOffset_ = bottomEdge(zones(boundaryIndex_).tile) - mouse.point.y();
        beginGesture(Gesture::Boundary, boundaryIndex_);
    }
    if (boundaryIndex_ < 0 && hoverIndex_ >= 0) pressTile(mouse);
}

void CChannelPresets::pressTile(const MouseInput& mouse)
{
    const PresetZones hovered = zones(hoverIndex_);
    // Flags come first: they switch at the press and begin no gesture.
    if (const auto flag = flagAt(mouse.point))
        return PresetCommands(*this).toggleFlag(hoverIndex_, *flag, mouse.modifiers);
    if (!hovered.track.contains(mouse.point)) return beginGesture(Gesture::Pressed, hoverIndex_);
    beginGesture(Gesture::Slider, hoverIndex_);
    gripOffset_ = 0;
    // Beside the thumb, the value jumps to the pointer at once, with no offset.
    if (!hovered.thumb.contains(mouse.point)) return dragDefault(mouse.point.y());
    const CPreset& preset = channel_->preset(hoverIndex_);
    int centre = hovered.thumb.center().y();
    // The thumb's place is rounded down, and the value at that place once more.
    if (defaultValueAt(preset, hovered.track, centre) < preset.dmxDefault) ++centre;
    // A press on the thumb itself must not change the value. With the centre at 60 and the press
    // at 57 the offset is 3, so the pointer counts as 60 until it moves.
    gripOffset_ = centre - mouse.point.y();
}

void CChannelPresets::beginGesture(Gesture gesture, int index)
{
    gesture_ = gesture;
    dragIndex_ = index;
    // Kept so that Escape can put the ranges back.
    formerRanges_ = SavedRanges(*channel_);
    // A mere press isn't captured, as leaving the editor cancels it. The other gestures must go on
    // outside.
    if (gesture != Gesture::Pressed) captureMouse();
    update();
}

void CChannelPresets::beginPresetDrag()
{
    gesture_ = Gesture::Tile;
    const CPreset& preset = channel_->preset(dragIndex_);
    const QSize size = zones(dragIndex_).icon.size();
    DragCursors& cursors = context_.drag.cursors;
    if (preset.function == PresetFunction::Color)
        cursors.setDragColorCursor(toQColor(preset.color), size);
    else if (preset.function == PresetFunction::HalfColor)
        cursors.setDragTwoColorCursor(toQColor(preset.color2), toQColor(preset.color), size);
    else
        cursors.setDragIconCursor(presetIcon(preset, context_.catalogues), size);
}

void CChannelPresets::dragBoundary(int y)
{
    // Below the last preset there is no neighbour to share the range with, so its edge can be
    // gripped but doesn't move.
    if (dragIndex_ + 1 >= channel_->presetCount()) return;
    // The offset leads from the pointer to the line, and the scroll value on to the unscrolled
    // place: a pointer at 110 with offset 2 and scrolled by 70 asks for the value at 182.
    moveBoundary(*channel_, dragIndex_, boundaryValueAt(*channel_, dragIndex_, y + gripOffset_ + scrollBar_->value()));
    relayout();
}

void CChannelPresets::dragDefault(int y)
{
    CPreset& preset = channel_->preset(dragIndex_);
    preset.dmxDefault = defaultValueAt(preset, zones(dragIndex_).track, y + gripOffset_);
    dropCachedPicture();
}

void CChannelPresets::onMouseRelease(const MouseInput& mouse)
{
    if (!mouse.isLeft()) return;
    // Cleared before anything else, so that an onGestureEnd() during the calls below would find
    // nothing to finish a second time.
    const Gesture gesture = std::exchange(gesture_, Gesture::None);
    if (channel_ && !mouse.ctrlHeld()) clearSelection(*channel_);
    trackPointer(mouse.point);

    // Marks only if the button is released over the tile where it was pressed. Without Ctrl, all
    // marks have just been cleared.
    if (gesture == Gesture::Pressed && mouse.ctrlHeld() && hoverIndex_ == dragIndex_)
        channel_->preset(hoverIndex_).marked ^= true;
    else if (gesture == Gesture::Boundary || gesture == Gesture::Slider)
        finishEdit();
    else if (gesture == Gesture::Tile && !context_.drag.dragPresetOut)
        finishPresetDrag();
    context_.endDrag(DragSource::PresetEditor, mouse.point);

    dragIndex_ = -1;
    releaseCapture();
    updateCursor();
    dropCachedPicture();
}

void CChannelPresets::finishPresetDrag()
{
    if (hoverIndex_ < 0 || hoverIndex_ == dragIndex_) return;
    swapPresetSlots(*channel_, dragIndex_, hoverIndex_);
    finishEdit();
}

void CChannelPresets::onMouseLeave()
{
    hoverIndex_ = boundaryIndex_ = -1;
    belowLast_ = false;
    // The press left before it had become a drag, so its release will do nothing to the preset.
    if (gesture_ == Gesture::Pressed) gesture_ = Gesture::None;
    // To learn where the preset is dropped.
    if (gesture_ == Gesture::Tile) captureMouse();
    update();
}

// A gesture is left only if its release went elsewhere: what was moved stays, and a preset that is outside isn't
// deleted.
void CChannelPresets::onGestureEnd()
{
    if (gesture_ == Gesture::None) return;
    // Read before forgetPointer() clears the gesture. finishEdit() comes last, as it may close the
    // editor.
    const bool hasMoved = gesture_ == Gesture::Boundary || gesture_ == Gesture::Slider;
    forgetPointer();
    update();
    if (hasMoved) finishEdit();
}

// Escape takes the move back. The router, which hears of the key afterwards, ends the gesture.
bool CChannelPresets::eventFilter(QObject*, QEvent* event)
{
    const bool isMoving = gesture_ == Gesture::Boundary || gesture_ == Gesture::Slider;
    if (isMoving && event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape) {
        formerRanges_.restore(*channel_);
        relayout();
    }
    return false;
}

void CChannelPresets::onDoubleClick(const MouseInput& mouse)
{
    trackPointer(mouse.point);
    const bool onTile = hoverIndex_ >= 0 && page().contains(mouse.point);
    // These count as a plain second press, so two quick clicks on a flag switch it twice.
    if (!mouse.isLeft() || mouse.ctrlHeld() || !onTile || flagAt(mouse.point)) return onMousePress(mouse);

    const int index = hoverIndex_;
    const PresetField field =
        PresetFieldEditor::fieldAt(zones(index), mouse.point, index == 0, index == tiles_.size() - 1);
    if (field != PresetField::None)
        openField(index, field);
    else
        PresetCommands(*this).editProperties(channel_->preset(index));
}

void CChannelPresets::showMenu(const QPoint& globalPoint)
{
    PresetCommands commands(*this);
    if (hoverIndex_ >= 0)
        commands.showPresetMenu(globalPoint, hoverIndex_);
    else
        commands.showEmptyAreaMenu(globalPoint);
    // The menu may have deleted or moved the preset, and the pointer may have gone elsewhere, so
    // the tile is looked up anew.
    hoverIndex_ = -1;
    trackPointer(MouseRouter::instance().findPointer(*this));
}

bool CChannelPresets::onWheel(int notches)
{
    // Scrolling would commit the field in which the user is typing.
    if (strip_.isTyping()) return true;
    if (gesture_ == Gesture::Boundary) {
        // One pixel for each notch: finer than a hand can drag.
        pointer_.ry() -= notches;
        Pointer::moveTo(mapToGlobal(pointer_));
    } else {
        scrollBar_->setValue(scrollBar_->value() - notches * kLineStep);
    }
    // The tiles have moved under a resting pointer, so the hover or the gesture is worked out
    // again at the last known place.
    if (gesture_ != Gesture::None || hoverIndex_ >= 0 || boundaryIndex_ >= 0) followPointer(pointer_);
    return true;
}

void CChannelPresets::keyPressEvent(QKeyEvent* event)
{
    // Repeats are left out, or a held key would delete one preset after another.
    if (event->key() != Qt::Key_Delete || hoverIndex_ < 0 || HeldKeyFilter::isRepeat(*event)) return event->ignore();
    // If the open field's commit returns true, nothing is deleted.
    if (fields_.commit()) return;
    PresetCommands(*this).deletePreset(hoverIndex_);
}

} // namespace zephora
