/*
 * Binds a row of faders to one universe of the show and turns what the user does with them into
 * changes of the show. Signals of the faders lead to slots that write through gesture_, and
 * record() closes the gesture when the change is finished. Commands for universes out of sight
 * take a path of their own, ended by a timer. Before faders are bound anew or released,
 * finishChange() and then clearSelection() must run, because pending changes belong to the
 * channels bound until then.
 */
#include "views/channels/QViewChannel.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/ShowEdit.h"
#include "support/QtTralex.h"
#include "views/Margins.h"
#include "widgets/basic/HandleDrag.h"
#include "widgets/faders/FaderBank.h"
#include "widgets/faders/QControlChannel.h"

#include <QGroupBox>
#include <QHBoxLayout>
#include <QScrollBar>
#include <QSignalBlocker>
#include <QTabBar>
#include <QUndoStack>
#include <QWheelEvent>

#include <algorithm>

namespace {

constexpr int kFaders = CDmxAddr::kChannelsPerUniverse;
constexpr int kPitch = QControlChannel::kPitch;
// Before Qt paints a widget it looks at all its children, so the row is divided into banks.
constexpr int kFadersPerBank = 16;
// A learned command has ended when no other comes for so long.
constexpr int kSettleTime = 200; // milliseconds

// The fader must be bound. The address counts from 1 within the universe, so its fader is
// faders_[address - 1].
int addressOf(const QControlChannel* fader)
{
    return fader->channel()->address.GetAddress();
}

// With Ctrl or Shift the selection grows, and a change goes to all of it.
bool isCtrlHeld()
{
    return theApp()->heldModifiers() & Qt::ControlModifier;
}

bool isShiftHeld()
{
    return theApp()->heldModifiers() & Qt::ShiftModifier;
}

} // namespace

// --- The scrolling row ---

QScrollAreaChannel::QScrollAreaChannel(QWidget* row)
{
    setWidgetResizable(true);
    setWidget(row);
    horizontalScrollBar()->setSingleStep(kPitch);
}

void QScrollAreaChannel::resizeEvent(QResizeEvent* event)
{
    QScrollArea::resizeEvent(event);
    // After the base class, which sets the range of the scroll bar that alignRow() reads.
    alignRow();
}

void QScrollAreaChannel::scrollContentsBy(int, int)
{
    // The base class would move the row by single pixels. The distances are not needed, as the
    // place follows from the scroll bar.
    alignRow();
}

void QScrollAreaChannel::wheelEvent(QWheelEvent* event)
{
    // Turns the wheel into sideways scrolling, also where the mouse is over the row.
    QApplication::sendEvent(horizontalScrollBar(), event);
}

void QScrollAreaChannel::alignRow()
{
    // The division rounds down, so a fader always begins at the left edge: scrolled by 2.5
    // pitches, the row stands at -2 pitches.
    widget()->move(-(horizontalScrollBar()->value() / kPitch) * kPitch, 0);
}

// --- Construction ---

QViewChannel::QViewChannel(QWidget* parent) : QWidget(parent), universes_(new QTabBar)
{
    auto* row = new QWidget;
    auto* rowLayout = new QHBoxLayout(row);
    rowLayout->setContentsMargins(0, 0, 0, 0);
    rowLayout->setSpacing(0);
    // Ends because addFader() lets faders_ grow by one bank each time round. The 512 channels of a
    // DMX universe make 32 banks.
    while (faders_.size() < kFaders) {
        auto* bank = new FaderBank(kFadersPerBank);
        for (QControlChannel* fader : bank->faders())
            addFader(fader);
        rowLayout->addWidget(bank);
    }
    // Scrolled to the end, the row may stand up to one fader too far to the right.
    rowLayout->addSpacing(QControlChannel::kWidth);
    rowLayout->addStretch();
    scrollArea_ = new QScrollAreaChannel(row);

    auto* group = new QGroupBox(QtTralex::tr("Channels"));
    auto* groupLayout = new QVBoxLayout(group);
    groupLayout->setContentsMargins(kBoxMargins);
    groupLayout->setSpacing(0);
    groupLayout->addWidget(universes_);
    groupLayout->addWidget(scrollArea_);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(kViewMargins.left(), 0, kViewMargins.right(), kViewMargins.top());
    layout->addWidget(group);
    setMinimumHeight(10);

    universes_->setObjectName("tabSlider");
    universes_->setExpanding(false);
    universes_->setFocusPolicy(Qt::ClickFocus); // never because another widget goes
    universes_->setDrawBase(true);
    universes_->addTab(QtTralex::tr("Universe 1"));
    connect(universes_, &QTabBar::currentChanged, this, &QViewChannel::OnTabChanged);
    connect(theApp(), &ORV::showAboutToChange, this, &QViewChannel::releaseFaders);
    connect(theApp(), &ORV::changesAboutToEnd, this, &QViewChannel::finishChange);
    connect(theApp(), &ORV::remoteMsgReceived, this, &QViewChannel::obeyElsewhere);
    elsewhereTimer_.setSingleShot(true);
    elsewhereTimer_.setInterval(kSettleTime);
    connect(&elsewhereTimer_, &QTimer::timeout, this, &QViewChannel::finishElsewhere);
}

void QViewChannel::addFader(QControlChannel* fader)
{
    // The order of the calls matters: the index in faders_ is the address less one.
    faders_.append(fader);
    connect(fader, &QControlChannel::focusChanged, this, &QViewChannel::OnFocusChanged);
    connect(fader, &QControlChannel::valueChanging, this, &QViewChannel::OnValueChanging);
    connect(fader, &QControlChannel::presetChanging, this, &QViewChannel::OnPresetChanging);
    connect(fader, &QControlChannel::colorChanging, this, &QViewChannel::OnColorChanging);
    connect(fader, &QControlChannel::panTiltChanging, this, &QViewChannel::OnPanTiltChanging);
    connect(fader, &QControlChannel::valueChanged, this, &QViewChannel::OnValueChanged);
    connect(fader, &QControlChannel::mergeModeChanging, this, &QViewChannel::OnMergeModeChanging);
}

// --- Universes ---

void QViewChannel::OnUpdate()
{
    const CORVShow* show = theApp()->currentShow();
    if (!show) return;
    {
        // Rebuilding the tabs would otherwise report each passing index and bind the faders to it.
        // They are bound once below, even if the index is the same as before.
        const QSignalBlocker blocker(universes_);
        const int shown = universes_->currentIndex();
        while (universes_->count() > 0)
            universes_->removeTab(universes_->count() - 1);
        for (int i = 1; i <= show->GetNbUnivers(); ++i)
            universes_->addTab(QtTralex::tr("Universe") + QString(" %1").arg(i));
        // Keeps the shown universe if it still exists: index 3 becomes 1 when two universes are
        // left. The show has to have at least one.
        universes_->setCurrentIndex(std::clamp(shown, 0, universes_->count() - 1));
    }
    bindFaders(universes_->currentIndex());
}

void QViewChannel::OnTabChanged(int universe)
{
    // The index is -1 when the bar has no tabs.
    if (universe >= 0 && theApp()->currentShow()) bindFaders(universe);
}

void QViewChannel::releaseFaders()
{
    const QORVTimerLocker locker("QViewChannel::releaseFaders ");
    // While every selected fader is still bound to its channel.
    finishChange();
    clearSelection();
    // Nothing here may point to channels of a show that is about to go. OnUpdate() binds the
    // faders again.
    for (QControlChannel* fader : qAsConst(faders_))
        fader->setChannel(nullptr);
    // Another show begins with its first universe.
    const QSignalBlocker blocker(universes_);
    universes_->setCurrentIndex(0);
}

void QViewChannel::bindFaders(int universe)
{
    // Needs a show, which callers check. The lockers nest, since finishChange() makes another one,
    // as it does when called from releaseFaders().
    const QORVTimerLocker locker("QViewChannel::bindFaders ");
    finishChange();
    clearSelection();
    const CORVShow& show = *theApp()->currentShow();
    // For the second universe, fader 4 gets patch channel kFaders + 4.
    for (int i = 0; i < kFaders; ++i)
        faders_[i]->setChannel(show.GetPatchChannel(universe * kFaders + i));
    // Shows the levels of the new channels at once instead of after the next tick.
    updateView();
}

void QViewChannel::updateView()
{
    const CORVShow* show = theApp()->currentShow();
    const int universe = universes_->currentIndex();
    if (!show || universe < 0) return;
    // A drag whose release never arrived would go on for ever, so it is ended here, at the next
    // tick.
    if (HandleDrag::isReleaseLost())
        for (QControlChannel* fader : qAsConst(selection_))
            fader->endDrag();
    const int first = scrollArea_->horizontalScrollBar()->value() / kPitch;
    // One more for a fader cut off at the right edge, but never past the last one.
    const int end = std::min(first + scrollArea_->viewport()->width() / kPitch + 1, kFaders);
    for (int i = first; i < end; ++i)
        faders_[i]->setValue(show->GetOutputValue(CDmxAddr(universe * kFaders + i + 1)));
}

void QViewChannel::scrollToAddress(const CDmxAddr& address)
{
    if (address.GetUniverse() == universes_->currentIndex() + 1)
        scrollArea_->horizontalScrollBar()->setValue((address.GetAddress() - 1) * kPitch);
}

// --- The selection ---

void QViewChannel::OnFocusChanged(QControlChannel* fader, bool add)
{
    // A fader without a channel has no address and stays out of the selection.
    if (!fader->channel()) return;
    const QORVTimerLocker locker("QViewChannel::OnFocusChanged ");
    // What a MIDI fader has changed a moment ago is recorded for the faders that are still selected.
    for (QControlChannel* other : qAsConst(selection_))
        if (!add && other != fader) other->finishChange();

    // A learned command starts from the output level, even if the fader has been out of sight.
    if (add && !selection_.contains(fader))
        fader->setValue(theApp()->currentShow()->GetOutputValue(fader->channel()->address));

    // Without Shift, a press replaces the selection, and Ctrl or a learned command adds to it.
    // With Shift, a selected fader of a fixture brings in its like, and another press fills the
    // range from the fader selected last. After 5, Shift on 9 selects 5 to 9, and Shift on 12 then
    // adds 10 to 12.
    if (!isShiftHeld()) {
        if (!isCtrlHeld() && !add) clearSelection();
        select(fader);
    } else if (selection_.contains(fader) && fader->fixture()) {
        selectAlike(fader);
    } else if (!selection_.isEmpty()) {
        selectRange(fader, selection_.last());
    } else {
        // There is nothing to select from here to; the fader has marked itself when it was pressed.
        fader->setFocusMark(false);
    }
}

void QViewChannel::clearSelection()
{
    for (QControlChannel* fader : qAsConst(selection_))
        fader->setFocusMark(false);
    selection_.clear();
}

void QViewChannel::select(QControlChannel* fader)
{
    // A fader selected again moves to the end, so none is listed twice and last() is the newest,
    // from which a range starts.
    selection_.removeOne(fader);
    selection_.append(fader);
    fader->setFocusMark(true);
}

// The same channel of every fixture of the type in this universe. In another mode or version of the type, something
// else may stand in its place.
void QViewChannel::selectAlike(const QControlChannel* fader)
{
    const CORVFixture* fixture = fader->fixture();
    // The place of the channel within its fixture, from 0. If the fixture begins at address 10 and
    // the fader is at 12, it is 2, and a like fixture at 20 gets its fader 22 selected.
    const int channel = fixture->GetChannelAt(fader->channel()->address);
    const int universe = fader->channel()->address.GetUniverse();
    const QString type = fixture->GetZFLFixture()->GetName();
    const int function = fixture->GetZFLChannel(channel)->GetType();
    clearSelection();
    for (const CORVFixture* other : theApp()->currentShow()->GetFixtures()) {
        // The length is checked first, because the next line asks for the channel at this place.
        if (other->GetZFLFixture()->GetName() != type || channel >= other->GetNbChannel()) continue;
        if (other->GetZFLChannel(channel)->GetType() != function) continue;
        const CDmxAddr address = other->GetAddress() + channel;
        // A like fixture may stand in another universe, which has no faders now.
        if (address.GetUniverse() == universe) select(faders_[address.GetAddress() - 1]);
    }
}

void QViewChannel::selectRange(const QControlChannel* from, const QControlChannel* to)
{
    // The braces make std::minmax return copies. With two plain arguments it would return
    // references to values that are gone after this line. The order lets a range be drawn in both
    // directions.
    const auto [first, last] = std::minmax({addressOf(from), addressOf(to)});
    for (int address = first; address <= last; ++address)
        select(faders_[address - 1]);
}

// --- Changing ---

void QViewChannel::OnValueChanging(CORVFixture*, int address, uchar level)
{
    // Every changed fader gets the same level, not the same difference.
    changeFaders(faders_[address - 1],
                 [this, level](const QControlChannel& fader) { gesture_.setFader(fader.channel()->address, level); });
}

void QViewChannel::OnPresetChanging(QControlChannel* fader, const CZFLPreset* preset)
{
    const CZFLChannel* chosen = fader->libraryChannel();
    changeFaders(fader, [&](const QControlChannel& each) {
        // The preset belongs to one channel of the library. Selected faders of other channels only
        // take its default level: with a default of 128 they are simply set to 128.
        if (each.libraryChannel() == chosen)
            gesture_.setPreset(*each.fixture(), *chosen, *preset, preset->dmxDefault);
        else
            gesture_.setFader(each.channel()->address, preset->dmxDefault);
    });
}

void QViewChannel::changeFaders(QControlChannel* fader, const std::function<void(const QControlChannel&)>& change)
{
    const QORVTimerLocker locker("QViewChannel::changeFaders ");
    emit channelsChanged(true);
    // Lives to the end of the method and so spans all changes made below.
    const OutModeEdit edit;
    // Without a modifier only the moved fader changes, even if more are selected.
    const bool changesAll = isCtrlHeld() || isShiftHeld();
    const QList<QControlChannel*> changed = changesAll ? selection_ : QList{fader};
    QList<CORVFixture*> fixtures;
    for (const QControlChannel* each : changed) {
        // A blocked fader is passed over, and it does not get its fixture reported either.
        if (each->isBlocked()) continue;
        change(*each);
        // Each fixture is reported once, however many of its channels change. Channels without a
        // fixture add nothing, so the list may be empty.
        if (each->fixture() && !fixtures.contains(each->fixture())) fixtures.append(each->fixture());
    }
    emit fixtureDataChanged(fixtures);
}

void QViewChannel::obeyElsewhere(const CControlMessage& message)
{
    const CORVShow* show = theApp()->currentShow();
    // While a command from this source is being learned, the message must not move anything.
    if (!show || theApp()->isLearning(message.getSource())) return;
    const int shown = universes_->currentIndex();
    for (int i = 0; i < show->GetNbPatchChannel(); ++i) {
        const CPatchChannel& channel = *show->GetPatchChannel(i);
        const bool isBlocked = channel.outMode == CPatchChannel::NoOutMode && show->IsPlaying();
        // The division gives the universe: with 512 faders, channel 600 is in universe 1, the
        // second tab. Channels of the shown universe are left out here.
        if (i / kFaders != shown && !isBlocked && QControlChannel::isCommandOf(channel, message))
            moveElsewhere(channel, message);
    }
}

void QViewChannel::moveElsewhere(const CPatchChannel& channel, const CControlMessage& message)
{
    const QORVTimerLocker locker("QViewChannel::moveElsewhere ");
    emit channelsChanged(true);
    const OutModeEdit edit;
    const CORVShow& show = *theApp()->currentShow();
    // The first command starts from the output level. Later ones find the level kept here and
    // count on from it, so steps that follow each other quickly add up even if the output has not
    // caught up.
    int& level = elsewhere_.try_emplace(channel.address, show.GetOutputValue(channel.address)).first->second;
    // A held key passes on how far the mouse moved down.
    const bool isRelative = message.getSource() == CControlMessage::Keyboard;
    // Limited before the cast to uchar, which would wrap round. A key value of 3 takes 100 to 97,
    // and one of -10 takes 250 to 255 instead of 260.
    level = qBound(0, isRelative ? level - message.getValue() : message.getValue(), 255);
    gesture_.setFader(channel.address, static_cast<uchar>(level));
    if (channel.owner) emit fixtureDataChanged({channel.owner});
    // Starts the time anew with each command, so a steady movement is recorded as one change.
    elsewhereTimer_.start();
}

void QViewChannel::finishElsewhere()
{
    // finishChange() calls this each time, so nothing may be reported or recorded when no command
    // is pending.
    if (elsewhere_.empty()) return;
    elsewhereTimer_.stop();
    // The next command starts from the output level again.
    elsewhere_.clear();
    OnValueChanged();
}

// Changes this one beam, whatever is selected and whichever modifiers are held, unlike
// changeFaders().
void QViewChannel::OnColorChanging(CORVFixtureBeam* beam, const QColor& color, ColorPart part)
{
    const QORVTimerLocker locker("QViewChannel::OnColorChanging ");
    emit channelsChanged(true);
    const OutModeEdit edit;
    gesture_.setFaderColor(*beam, color, part);
}

// Like a colour, a position goes to the one beam and not to the selection.
void QViewChannel::OnPanTiltChanging(CORVFixtureBeam* beam, const QPoint& position, PositionPart part)
{
    const QORVTimerLocker locker("QViewChannel::OnPanTiltChanging ");
    emit channelsChanged(true);
    const OutModeEdit edit;
    gesture_.setPanTilt(*beam, position, part);
}

void QViewChannel::OnMergeModeChanging(CPatchChannel* channel, int mergeMode)
{
    const QORVTimerLocker locker("QViewChannel::OnMergeModeChanging ");
    const OutModeEdit edit;
    // Goes to the show directly and not through gesture_, so there is nothing to record
    // afterwards.
    theApp()->currentShow()->SetOutMode(channel, mergeMode);
}

// --- Recording ---

void QViewChannel::finishChange()
{
    const QORVTimerLocker locker("QViewChannel::finishChange ");
    // First the commands for other universes, then the faders, which must still be bound. The
    // record() at the end takes in what is left, and it may run with nothing new, since every
    // change of tab comes through here.
    finishElsewhere();
    for (QControlChannel* fader : qAsConst(selection_))
        fader->finishChange();
    gesture_.record();
}

void QViewChannel::OnValueChanged()
{
    const QORVTimerLocker locker("QViewChannel::OnValueChanged ");
    // Ends what the slots above announced with true when they began to change levels.
    emit channelsChanged(false);
    gesture_.record();
}
