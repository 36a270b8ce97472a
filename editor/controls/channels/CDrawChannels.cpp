/*
 * Shows the channels of the current mode as a scrolling strip of tiles, and lets them be renamed,
 * dragged, deleted and opened in the preset editor. Tiles in their normal state are cached;
 * paintLive draws the hot and pressed ones over them. Pointer events pass through trackPointer,
 * which keeps hotChannel_, leftHalf_ and overFreeArea_ for the handlers. Before the mode is
 * switched, releaseChannels lets go of the channels; afterwards refreshLibrary renews what is
 * derived from the mode. Edits end in finishEdit, which marks the document only if the content
 * differs.
 */
#include "editor/controls/channels/CDrawChannels.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/CEditName.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/MouseRouter.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/channels/ChannelCommands.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/channels/ChannelTile.h"
#include "editor/controls/presets/CChannelPresets.h"
#include "editor/dialogs/checker/CheckLibDlg.h"
#include "editor/formats/ModeContent.h"
#include "editor/model/ChannelBeams.h"
#include "editor/model/ChannelLinks.h"
#include "editor/model/CopiedObjects.h"
#include "editor/support/Words.h"
#include "support/HeldKeyFilter.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>

#include <utility>

namespace zephora {
namespace {

constexpr int kLineStep = 100;
// Pixels for each tick of the timer: 20 every 40 ms make about 500 a second.
constexpr int kAutoScrollStep = 20;
constexpr int kAutoScrollPeriod = 40;
constexpr BarColors kAreaColors = {{210, 210, 210}, {240, 240, 240}};
constexpr BarColors kInsertMarkerColors = {{255, 226, 137}, {255, 255, 220}};

} // namespace

CDrawChannels::CDrawChannels(EditorContext& context, DocumentBase& document, QWidget* parent)
    : DrawnControl(parent), context_(context), document_(document), modeBar_(*this),
      scrollBar_(new QScrollBar(Qt::Horizontal, this)), nameEdit_(new CEditName(this)),
      presetEditor_(new CChannelPresets(context, *this))
{
    setFocusPolicy(Qt::StrongFocus);
    nameEdit_->useFont(sharedFont(kChannelNameFont));
    nameEdit_->hide();
    connect(nameEdit_, &CEditName::enterPressed, this, &CDrawChannels::endRename);

    scrollBar_->setSingleStep(kLineStep);
    // The name field and the preset editor are placed at a tile, so they close when the tiles move
    // away beneath them.
    connect(scrollBar_, &QScrollBar::valueChanged, this, [this] {
        endRename();
        presetEditor_->setChannel(nullptr);
        dropCachedPicture();
    });
    connect(&context, &EditorContext::gobosReloaded, this, &CDrawChannels::refreshLibrary);
    autoScrollTimer_.setInterval(kAutoScrollPeriod);
    // A pointer held still at the edge sends no moves, so the timer does the scrolling and then
    // looks up which tile has arrived under the pointer.
    connect(&autoScrollTimer_, &QTimer::timeout, this, [this] {
        scrollTo(scrollBar_->value() + kAutoScrollStep * stripLayout().autoScrollDirection(pointer_));
        trackPointer(pointer_);
    });
    // Has to follow the creation of the children, as findChildren returns only those that exist by
    // now.
    for (QWidget* child : findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly))
        child->installEventFilter(this);
    updateScrollBar();
    modeBar_.refresh(false);
}

// The editor refers to a channel, and the modes are destroyed before the children.
CDrawChannels::~CDrawChannels()
{
    delete presetEditor_;
}

// Modes

void CDrawChannels::loadFixture()
{
    // Open input is discarded, not committed: it belongs to the modes that are about to be
    // replaced. It has to go before releaseChannels, which would commit it.
    hideNameEdit();
    presetEditor_->cancelPendingEdits();
    releaseChannels();
    modes_.loadFixture(document_.library);
    showCurrentMode();
}

void CDrawChannels::exportModes()
{
    modes_.exportModes(document_.library);
}

void CDrawChannels::clampZoomPresets()
{
    modes_.clampZoomPresets(document_.library.beamOpening);
    refreshLibrary();
}

void CDrawChannels::selectMode(int index)
{
    // Goes first, since a pending rename is written to the channel at renameIndex_ of the mode
    // that is current at that moment.
    releaseChannels();
    modes_.selectMode(index);
    showCurrentMode();
}

void CDrawChannels::addMode()
{
    releaseChannels();
    modes_.addMode();
    document_.SetModifiedFlag();
    showCurrentMode();
}

void CDrawChannels::deleteMode()
{
    releaseChannels();
    // The last mode stays, because currentMode() is used throughout and needs one. Pending edits
    // have been committed even then.
    if (modes_.modeCount() == 1) return;
    deleteFromMode(currentMode(), [&] { modes_.deleteMode(); });
    modes_.withdrawBeams(document_.library);
    document_.SetModifiedFlag();
    showCurrentMode();
}

void CDrawChannels::copyMode()
{
    // Keeps a pointer, not a copy, so a paste takes the mode with the changes made to it since.
    copiedObjects().copiedMode = &currentMode();
    refreshLibrary();
}

void CDrawChannels::pasteMode()
{
    CMode* const copied = copiedObjects().copiedMode;
    if (!copied) return;
    releaseChannels();
    // A mode of another fixture brings its beams.
    if (!modes_.holds(*copied)) provideBeams(document_.library, namedBeamCount(*copied));
    modes_.duplicateMode(*copied);
    document_.SetModifiedFlag();
    showCurrentMode();
}

void CDrawChannels::showCurrentMode()
{
    scrollTo(0);
    refreshLibrary();
}

// Editing and checking

void CDrawChannels::releaseChannels()
{
    // Commits while the index and the preset group still refer to channels of the current mode.
    // After this function no edit, drag or hot tile refers to a channel.
    commitPendingEdits();
    presetEditor_->setChannel(nullptr);
    stopTileDrag();
    hotChannel_ = -1;
}

void CDrawChannels::finishEdit()
{
    // shownContent_ dates from the last refresh, so an edit must not call refreshLibrary itself
    // before it comes here, or the change would go unnoticed. An edit that restores the same
    // content doesn't mark the document.
    const QByteArray before = shownContent_;
    refreshLibrary();
    if (shownContent_ != before) document_.SetModifiedFlag();
}

void CDrawChannels::refreshLibrary()
{
    storeLinks(currentMode());
    shownContent_ = modeContent(currentMode());
    CheckLibDlg* const checker = context_.libraryChecker;
    // Without a checker the mode bar is told that the check didn't pass.
    const bool passed = checker && checker->runCheck(document_, currentMode(), modes_.currentModeIndex());
    modeBar_.refresh(passed);
    // If a lower limit moves the scroll value, the handler of valueChanged closes the preset
    // editor. Otherwise the next call moves it to the place its channel has now.
    updateScrollBar();
    placePresetEditor();
    dropCachedPicture();
    emit modeChanged(currentMode().channelCount());
}

bool CDrawChannels::checkAllModes()
{
    // No checker counts as a failure, and the loop ends at the first mode that fails.
    bool passed = hasChecker();
    for (int i = 0; passed && i < modes_.modeCount(); ++i)
        passed = context_.libraryChecker->runCheck(document_, modes_.mode(i), i);
    return passed;
}

bool CDrawChannels::hasChecker() const
{
    return context_.libraryChecker != nullptr;
}

void CDrawChannels::toggleChecker()
{
    if (!hasChecker()) return;
    // Runs the check again, so that the dialog opens with results for the mode as it is now.
    refreshLibrary();
    context_.libraryChecker->setVisible(!context_.libraryChecker->isVisible());
}

void CDrawChannels::appendFromTemplate()
{
    ChannelCommands(*this).insertTemplate(context_.drag.currentChannelTypeRow, currentMode().channelCount());
    scrollTo(scrollBar_->maximum());
}

bool CDrawChannels::dropChannelType(const QPoint& point)
{
    const StripLayout layout = stripLayout();
    if (!layout.area().contains(point)) return false;
    const int tile = layout.tileAt(point);
    // The new channel goes behind the tile it is dropped on, or to the end if dropped on free
    // ground: on tile 2 it gets index 3.
    ChannelCommands(*this).insertTemplate(context_.drag.currentChannelTypeRow,
                                          tile < 0 ? layout.channelCount : tile + 1);
    // The layout was taken before the insertion, so the difference is the number of channels
    // added; if nothing was inserted, the strip stays where it is.
    scrollTo(scrollBar_->value() + (currentMode().channelCount() - layout.channelCount) * kChannelTileWidth);
    return true;
}

void CDrawChannels::deleteDraggedChannel()
{
    if (dragging_) ChannelCommands(*this).deleteChannel(pressedChannel_);
}

void CDrawChannels::beginRename(int index)
{
    // An earlier rename has to end before renameIndex_ is overwritten, or its text would go to the
    // wrong channel.
    commitPendingEdits();
    renameIndex_ = index;
    const StripLayout layout = stripLayout();
    // Cut to the visible area, so that the field of a half-scrolled tile doesn't stick out of the
    // strip.
    nameEdit_->open(ChannelZones(layout.tile(index)).name & layout.area(), currentMode().channel(index).name);
    dropCachedPicture();
}

bool CDrawChannels::endRename()
{
    if (renameIndex_ < 0) return false;
    CChannel& channel = currentMode().channel(renameIndex_);
    // Resets renameIndex_ before finishEdit, whose refresh can move the scroll bar and so call
    // endRename again; that call then returns at once. An empty or unchanged text leaves the old
    // name.
    hideNameEdit();
    if (nameEdit_->isChanged() && !nameEdit_->text().isEmpty()) {
        channel.name = nameEdit_->text();
        makeNameUnique(currentMode(), channel);
    }
    finishEdit();
    return true;
}

void CDrawChannels::hideNameEdit()
{
    renameIndex_ = -1;
    // Takes the focus back before hiding the field, as Qt would otherwise pass it on to the next
    // widget in the focus chain.
    if (nameEdit_->hasFocus()) setFocus();
    nameEdit_->hide();
}

bool CDrawChannels::isTyping() const
{
    return renameIndex_ >= 0 || presetEditor_->isTyping();
}

bool CDrawChannels::commitPendingEdits()
{
    // True if a rename was open, even one that changed nothing; the preset editor is asked only if
    // none was. Callers take true to mean that the click or key has been used up.
    return endRename() || presetEditor_->commitPendingEdits();
}

// The preset editor

CChannel* CDrawChannels::presetGroup(int index, bool secondGroup) const
{
    CChannel& channel = currentMode().channel(index);
    if (!channel.takesPresets()) return nullptr;
    // Asking for the second group of a channel that has only one gives the channel itself, so both
    // halves of its tile lead to the same presets.
    return secondGroup && channel.twoPresets ? channel.secondGroup() : &channel;
}

void CDrawChannels::openPresetEditor(int index, bool secondGroup)
{
    CChannel* const group = presetGroup(index, secondGroup);
    // The group already shown is left alone, since a drag over its tile asks for it on every move.
    if (!group || group == presetEditor_->channel()) return;
    presetEditor_->setChannel(group);
    placePresetEditor();
}

void CDrawChannels::placePresetEditor()
{
    // The holder of a second group has the index of its channel.
    if (const CChannel* const shown = presetEditor_->channel())
        presetEditor_->placeUnderChannel(stripLayout().tile(shown->index));
}

PresetSite CDrawChannels::presetSite(CChannel& channel)
{
    return {context_, document_, currentMode(), channel, this};
}

// Layout and painting

StripLayout CDrawChannels::stripLayout() const
{
    // A snapshot: a layout taken before scrolling or inserting keeps the old offset and count, so
    // take a new one afterwards.
    return {width(), currentMode().channelCount(), scrollBar_->value()};
}

void CDrawChannels::scrollTo(int position)
{
    scrollBar_->setValue(position);
}

void CDrawChannels::updateScrollBar()
{
    const StripLayout layout = stripLayout();
    scrollBar_->setGeometry(layout.scrollBar());
    scrollBar_->setPageStep(layout.visibleWidth());
    scrollBar_->setMaximum(layout.scrollLimit());
    scrollBar_->setVisible(layout.scrolls());
}

void CDrawChannels::resizeEvent(QResizeEvent*)
{
    releaseChannels();
    modeBar_.place(stripLayout());
    updateScrollBar();
}

void CDrawChannels::drawTile(QPainter& painter, int index, IconState state) const
{
    const StripLayout layout = stripLayout();
    // Tiles scrolled out completely are skipped; the clip keeps partly visible ones from painting
    // over the plate around them.
    if (!layout.tile(index).intersects(layout.area())) return;
    painter.setClipRect(layout.area());
    drawChannelTile(painter, ChannelZones(layout.tile(index)), currentMode().channel(index), index + 1,
                    {state, leftHalf_, index != renameIndex_});
}

void CDrawChannels::paintCached(QPainter& painter)
{
    const StripLayout layout = stripLayout();
    drawPanel(painter, rectFromEdges(8, 0, width() - 2, kStripBandHeight));
    drawPanelTitle(painter, rectFromEdges(0, 5, width(), 25), getWordText(Word::Channels), Qt::AlignHCenter);
    if (layout.scrolls()) {
        const QRect scrollFrame = layout.scrollBar().adjusted(-2, -1, 2, 1);
        painter.fillRect(scrollFrame, kAreaColors.edge);
        drawFrame(painter, scrollFrame, kNeutralFrame);
    }
    drawGradientBar(painter, layout.area(), kAreaColors);
    for (int i = 0; i < layout.channelCount; ++i)
        drawTile(painter, i, IconState::Normal);
}

void CDrawChannels::paintLive(QPainter& painter)
{
    if (hotChannel_ >= 0) drawTile(painter, hotChannel_, IconState::Hot);
    // Drawn after the hot tile, so a tile that is both looks pressed.
    if (pressedChannel_ >= 0) drawTile(painter, pressedChannel_, IconState::Pressed);
    const StripLayout layout = stripLayout();
    if (overFreeArea_ && context_.drag.dragChannelType)
        drawGradientBar(painter, layout.freeArea(), kInsertMarkerColors);
    // Comes last, because the tiles and the marker would cover it.
    drawFrame(painter, layout.area(), kNeutralFrame);
}

QString CDrawChannels::toolTipAt(const QPoint& point) const
{
    const StripLayout layout = stripLayout();
    const int index = layout.tileAt(point);
    return index < 0 ? QString()
                     : channelToolTip(ChannelZones(layout.tile(index)), currentMode().channel(index), point);
}

// Mouse and keyboard

void CDrawChannels::trackPointer(const QPoint& point)
{
    const StripLayout layout = stripLayout();
    const auto before = std::tuple(hotChannel_, leftHalf_, overFreeArea_);
    pointer_ = point;
    hotChannel_ = layout.tileAt(point);
    // True when no tile is hit, so that moves across free ground change none of the three values
    // and cause no repaint.
    leftHalf_ = hotChannel_ < 0 || point.x() < layout.tile(hotChannel_).left() + kChannelTileWidth / 2;
    overFreeArea_ = hotChannel_ < 0 && layout.area().contains(point);
    if (before != std::tuple(hotChannel_, leftHalf_, overFreeArea_)) update(layout.area());
}

void CDrawChannels::onMouseMove(const MouseInput& mouse)
{
    trackPointer(mouse.point);
    // A press becomes a drag only after the pointer has gone some way, so a slightly shaky click
    // stays a click.
    if (pressedChannel_ >= 0 && !dragging_ && isDragDistance(pressPoint_, mouse.point)) {
        dragging_ = true;
        presetEditor_->setChannel(nullptr);
        const QPixmap icon = channelIcon(listPositionOf(currentMode().channel(pressedChannel_).type));
        context_.drag.cursors.setDragIconCursor(icon, {kChannelIconSize, kChannelIconSize});
        // The release has to come here, wherever it happens.
        captureMouse();
    }
    followDrag(mouse.point);
    updateAutoScroll(mouse.point);
}

void CDrawChannels::followDrag(const QPoint& point)
{
    DragState& drag = context_.drag;
    if (dragging_) {
        followTileDrag(point);
    } else if (drag.dragChannelType) {
        drag.cursors.show(stripLayout().area().contains(point) ? CursorKind::Allowed : CursorKind::Forbidden);
    } else if (drag.dragPendingPresets) {
        // Hovering over a tile opens its presets, the right half those of the second group if
        // there is one. The strip itself shows that it takes no presets.
        if (hotChannel_ >= 0) openPresetEditor(hotChannel_, !leftHalf_);
        drag.cursors.show(CursorKind::Forbidden);
    }
}

void CDrawChannels::followTileDrag(const QPoint& point)
{
    DragState& drag = context_.drag;
    drag.dragTileOut = isDraggedOut(stripLayout().area(), point);
    if (drag.dragTileOut)
        drag.cursors.show(CursorKind::Remove);
    else
        drag.cursors.show(hotChannel_ >= 0 && hotChannel_ != pressedChannel_ ? CursorKind::Allowed
                                                                             : CursorKind::Forbidden);
}

void CDrawChannels::updateAutoScroll(const QPoint& point)
{
    const StripLayout layout = stripLayout();
    const bool isDragging = dragging_ || context_.drag.dragChannelType;
    if (!isDragging || !layout.scrolls() || layout.autoScrollDirection(point) == 0)
        autoScrollTimer_.stop();
    else if (!autoScrollTimer_.isActive())
        autoScrollTimer_.start();
}

void CDrawChannels::stopTileDrag()
{
    autoScrollTimer_.stop();
    // Both members are cleared before the capture is released, so a call that comes back here
    // finds nothing to do. The shared drag state is touched only if this control was dragging a
    // tile.
    if (std::exchange(pressedChannel_, -1) >= 0) update(stripLayout().area());
    if (!std::exchange(dragging_, false)) return;
    context_.drag.dragTileOut = false;
    context_.drag.cursors.releaseDragCursors();
    releaseCapture();
}

void CDrawChannels::onMousePress(const MouseInput& mouse)
{
    // A press that ends an open edit does nothing else, and other buttons are ignored while the
    // left one is held.
    if (commitPendingEdits() || (!mouse.isLeft() && mouse.leftHeld())) return;
    trackPointer(mouse.point);
    if (mouse.isLeft()) {
        pressedChannel_ = hotChannel_;
        pressPoint_ = mouse.point;
        update(stripLayout().area());
    } else if (mouse.isRight() && hotChannel_ >= 0) {
        ChannelCommands(*this).showChannelMenu(mouse.globalPoint, hotChannel_);
    } else if (mouse.isRight()) {
        ChannelCommands(*this).showAreaMenu(mouse.globalPoint);
    }
    // The pointer may have moved while a menu was open, so its position is looked up afresh.
    if (mouse.isRight()) trackPointer(MouseRouter::instance().findPointer(*this));
}

void CDrawChannels::onMouseRelease(const MouseInput& mouse)
{
    if (!mouse.isLeft()) return;
    trackPointer(mouse.point);
    // Brings dragTileOut up to date for the place of the release before endDrag is called.
    if (dragging_) followTileDrag(mouse.point);
    // Dragging tile 2 onto tile 5 moves it; pressing on 2 and releasing on 5 without a drag does
    // nothing. A click needs both on the same tile and no drag that endDrag has taken care of.
    const bool onOtherTile = hotChannel_ >= 0 && hotChannel_ != pressedChannel_;
    if (dragging_ && onOtherTile)
        ChannelCommands(*this).moveChannel(pressedChannel_, hotChannel_);
    else if (!context_.endDrag(DragSource::ChannelStrip, mouse.point) && !dragging_ && hotChannel_ >= 0 && !onOtherTile)
        clickTile(hotChannel_);
    // Only now, since the branches above still need pressedChannel_ and dragging_.
    stopTileDrag(); // another button may still be held
    trackPointer(mouse.point);
    update(stripLayout().area());
}

void CDrawChannels::clickTile(int index)
{
    const CChannel* const group = presetGroup(index, !leftHalf_);
    if (!group) return;
    // A click on the group that is shown closes it; a click on the other half of a tile with two
    // groups switches over. The family is requested in either case.
    if (group == presetEditor_->channel())
        presetEditor_->setChannel(nullptr);
    else
        openPresetEditor(index, !leftHalf_);
    if (const auto family = presetFamilyOf(currentMode().channel(index).type)) emit presetFamilyRequested(*family);
}

void CDrawChannels::onDoubleClick(const MouseInput& mouse)
{
    trackPointer(mouse.point);
    // Qt reports the second of two quick presses as a double click, so it has to be handled as a
    // press where it has no meaning of its own; otherwise fast clicking would lose every other
    // click.
    if (!mouse.isLeft() || hotChannel_ < 0) return onMousePress(mouse);
    CChannel& channel = currentMode().channel(hotChannel_);
    if (ChannelZones(stripLayout().tile(hotChannel_)).name.contains(mouse.point))
        beginRename(hotChannel_);
    else if (channel.twoPresets)
        ChannelCommands(*this).editTwoPresets(channel);
    else
        onMousePress(mouse);
}

void CDrawChannels::onMouseLeave()
{
    stopTileDrag();
    // A point outside the strip stands for no pointer, which clears the hot tile.
    trackPointer({-1, -1});
}

void CDrawChannels::onGestureEnd()
{
    stopTileDrag();
    update(); // the place for what was dragged
}

// Qt reports no leave when the pointer moves on to a child, such as the scroll bar.
bool CDrawChannels::eventFilter(QObject*, QEvent* event)
{
    // While a tile is pressed the state is kept, as a drag may cross a child. Returning false lets
    // the child still handle its events.
    if (event->type() == QEvent::Enter && pressedChannel_ < 0) trackPointer({-1, -1});
    return false;
}

bool CDrawChannels::onWheel(int notches)
{
    // The wheel is swallowed during typing, since scrolling would close the field. Otherwise a
    // positive notch scrolls 100 pixels to the left.
    if (isTyping()) return true;
    scrollTo(scrollBar_->value() - notches * kLineStep);
    trackPointer(pointer_);
    return true;
}

// A Delete that commits an open edit removes no channel, just as a press does nothing more in that
// case. Other keys are ignored, so that Qt offers them to the parent.
void CDrawChannels::keyPressEvent(QKeyEvent* event)
{
    // A held key deletes once.
    if (event->key() != Qt::Key_Delete || HeldKeyFilter::isRepeat(*event)) return event->ignore();
    // The key goes to the tile under the pointer, whichever of the two controls was clicked last.
    if (presetEditor_->hoverIndex() >= 0)
        QCoreApplication::sendEvent(presetEditor_, event);
    else if (hotChannel_ >= 0 && !commitPendingEdits())
        ChannelCommands(*this).deleteChannel(hotChannel_);
}

} // namespace zephora
