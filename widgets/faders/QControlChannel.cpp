#include "widgets/faders/QControlChannel.h"

#include "Core/library/CZFLChannel.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/UserOptions.h"
#include "support/dialogs/Dialogs.h"
#include "support/style/QORVStyle.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/pickers/QControlColorWheel.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/pickers/QControlPresets.h"

#include <QActionGroup>
#include <QIntValidator>
#include <QLineEdit>
#include <QMenu>
#include <QMouseEvent>
#include <QPainter>
#include <QShortcut>

#include <climits>

namespace {

// Milliseconds.
constexpr int kSettleTime = 200;
constexpr int kEditorGraceTime = 500;
constexpr int kEditorCheckTime = 200;

// Clicks this near to an end of the groove move the level by one.
constexpr int kFineStepZone = 5;

bool isLiveTab()
{
    return theApp()->getCurrentTab() == LiveTab;
}

} // namespace

QControlChannel::QControlChannel(QWidget* parent) : QWidget(parent), QRemoteItem(this)
{
    setMinimumWidth(kWidth);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    setCursor(Qt::PointingHandCursor);
    setFocusPolicy(Qt::ClickFocus);
    setMouseTracking(true);
    setAttribute(Qt::WA_OpaquePaintEvent);
    settleTimer_.setSingleShot(true);
    settleTimer_.setInterval(kSettleTime);
    connect(&settleTimer_, &QTimer::timeout, this, &QControlChannel::OnValueChanged);
}

// --- The channel ---

void QControlChannel::setChannel(CPatchChannel* channel)
{
    closeEditor();
    stopLearning();
    finishChange();
    selected_ = false;

    bound_ = FaderBinding(channel);
    if (channel &&
        !(channel->remoteShortcut.isNull() && channel->midiShortcut.isNull() && channel->keyShortcut.isNull()))
        connectRemoteMessages();
    else
        disconnectRemoteMessages();

    FaderFace::Labels labels;
    if (channel) labels.address = channel->address.GetAddress();
    if (bound_.libraryChannel) labels.channel = bound_.libraryChannel->GetName();
    if (fixture()) {
        labels.fixture = fixture()->GetName();
        labels.fixtureColor = QORVStyle::getPaletteColor(fixture()->GetColor());
    }
    face_.setLabels(labels);
    setToolTip(fixture() ? plainToolTip(QStringLiteral("%0\n%1").arg(labels.fixture, labels.channel)) : QString());
    // The picture belongs to this level, and changes with the next other one.
    if (fixture()) level_ = fixture()->GetDmxValue(channel->address);
    showSwatch(bound_.currentSwatch());
    updateRows(rect());
}

int QControlChannel::mergeMode() const
{
    return channel() ? channel()->outMode : CPatchChannel::NoOutMode;
}

bool QControlChannel::isBlocked() const
{
    const CORVShow* show = theApp()->currentShow();
    return mergeMode() == CPatchChannel::NoOutMode && show && show->IsPlaying();
}

// --- What is shown ---

// Runs for every visible fader in every frame.
void QControlChannel::setValue(uchar level)
{
    const bool isNewLevel = level != level_;
    if (isNewLevel) updateRows(FaderFace::kValueBox);
    if (isNewLevel && face_.handleRect(level) != face_.handleRect(level_)) updateRows(face_.handleStrip(level_, level));
    level_ = level;

    // The merge mode is also changed by menus and keys.
    if (face_.isLaidOutForLive() && shownMode_ != mergeMode()) {
        shownMode_ = mergeMode();
        updateRows(rect());
    }
    if (!isNewLevel && !bound_.swatchFollowsOtherChannels()) return;
    if (const FaderBinding::Swatch swatch = bound_.currentSwatch(); swatch != swatch_) showSwatch(swatch);
}

void QControlChannel::showSwatch(const FaderBinding::Swatch& swatch)
{
    swatch_ = swatch;
    swatchIcon_ = swatch.preset ? QPixmap::fromImage(swatch.preset->GetIcoImage()) : QPixmap();
    updateRows(FaderFace::kSwatch);
}

void QControlChannel::setFocusMark(bool on)
{
    selected_ = on;
    updateRows(face_.groove().adjusted(-1, -1, 2, 2));
}

void QControlChannel::resizeEvent(QResizeEvent*)
{
    face_.layOut(isLiveTab());
}

void QControlChannel::changeEvent(QEvent* event)
{
    face_.invalidate();
    updateRows(rect());
    QWidget::changeEvent(event);
}

void QControlChannel::leavePaintingToParent()
{
    isPaintedByParent_ = true;
    setAttribute(Qt::WA_OpaquePaintEvent, false);
    setUpdatesEnabled(false);
}

// The widget that the fader is painted on.
QWidget* QControlChannel::canvas()
{
    return isPaintedByParent_ ? parentWidget() : this;
}

// Over the whole pitch, so that the rows of neighbours join into one rectangle.
void QControlChannel::updateRows(const QRect& part)
{
    canvas()->update(isPaintedByParent_ ? x() : 0, part.top(), kPitch, part.height());
}

void QControlChannel::paintEvent(QPaintEvent* event)
{
    QPainter painter(this);
    paintFace(painter, {}, event->rect());
}

void QControlChannel::paintFace(QPainter& painter, const QPoint& origin, const QRect& area)
{
    if (face_.isLaidOutForLive() != isLiveTab()) face_.layOut(isLiveTab());
    face_.paint(painter, origin, area, {level_, mergeMode(), selected_, swatch_.color, swatchIcon_}, colors_);
}

// --- What the user does ---

void QControlChannel::requestValue(int level)
{
    if (!channel()) return;
    emit valueChanging(fixture(), channel()->address.GetAddress(), uchar(level));
}

void QControlChannel::changeValue(int level)
{
    wantedLevel_ = level;
    requestValue(level);
    settleTimer_.start();
}

void QControlChannel::finishChange()
{
    // A picker tells of its end itself. Its window has to wait for the window system.
    if (picker_) {
        picker_->endGesture();
        QORVTimerLocker::afterwards(picker_, [picker = picker_.data()] { picker->close(); });
    }
    if (editor_ && editor_->hasAcceptableInput()) onTextChanged();
    if (!settleTimer_.isActive() && !dragging_) return;
    dragging_ = false;
    OnValueChanged();
}

void QControlChannel::endDrag()
{
    if (dragging_) finishChange();
}

void QControlChannel::OnValueChanged()
{
    settleTimer_.stop();
    emit valueChanged(nullptr);
}

void QControlChannel::mousePressEvent(QMouseEvent* event)
{
    // A second button changes nothing about a drag.
    if (dragging_ && event->buttons() != event->button()) return;
    if (event->button() == Qt::RightButton) {
        event->ignore();
        return;
    }
    if (face_.modeButton().contains(event->pos())) {
        if (channel() && nextMergeMode() != mergeMode()) emit mergeModeChanging(channel(), nextMergeMode());
        updateRows(rect());
        return;
    }
    if (!channel() || isBlocked()) {
        event->ignore();
        return;
    }
    if (FaderFace::kNameArea.contains(event->pos()) && fixture() && !openPicker(event->globalPos())) return;

    setFocusMark(true);
    if (event->button() == Qt::LeftButton && face_.trackZone().contains(event->pos())) {
        const QRect handle = face_.handleRect(level_);
        dragging_ = handle.contains(event->pos());
        grooveAtPress_ = face_.groove();
        // With Ctrl or Shift a press only selects; what is selected then follows the mouse.
        const bool isSelecting = event->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
        if (dragging_)
            handleDrag_.begin(QPointF(0, event->y()), QPointF(0, handle.top() + handle.height() / 2));
        else if (!isSelecting)
            stepTowards(event->pos());
    }
    emit focusChanged(this, false);
}

void QControlChannel::mouseMoveEvent(QMouseEvent* event)
{
    // The pad that a fixture's key opens took the release.
    if (!event->buttons()) endDrag();
    if (!dragging_ || !selected_ || isBlocked()) return;
    if (const auto handle = handleDrag_.move(QPointF(0, event->y()))) dragTo(handle->y());
}

void QControlChannel::dragTo(double y)
{
    const double level = 255 + (grooveAtPress_.top() - y) * 255 / grooveAtPress_.height();
    const int wanted = int(qBound(0.0, level, 255.0));
    requestValue(wanted);

    // The app's element moves along.
    if (!channel()->remoteShortcut.isNull()) {
        channel()->remoteShortcut.value = wanted;
        theApp()->sendRemoteValue(channel()->remoteShortcut);
    }
}

void QControlChannel::stepTowards(const QPoint& point)
{
    const QRect handle = face_.handleRect(level_);
    int step = 0;
    if (point.y() < face_.groove().top() + kFineStepZone)
        step = 1;
    else if (point.y() > face_.groove().bottom() - kFineStepZone)
        step = -1;
    else if (point.y() < handle.top())
        step = 10;
    else if (point.y() > handle.bottom())
        step = -10;
    if (step == 0) return;

    const QORVTimerLocker locker("QControlChannel::stepTowards ");
    const int wanted = qBound(0, level_ + step, 255);
    requestValue(wanted);
    // After the show has the level, since the show determines the matching preset.
    setValue(uchar(wanted));
}

void QControlChannel::mouseReleaseEvent(QMouseEvent* event)
{
    if (dragging_ && event->button() != Qt::LeftButton) return;
    dragging_ = false;
    OnValueChanged();
}

void QControlChannel::wheelEvent(QWheelEvent* event)
{
    // An unmarked fader leaves the wheel to the view, which scrolls; so does every fader when it is turned sideways.
    if (!selected_ || isBlocked() || event->angleDelta().y() == 0) {
        event->ignore();
        return;
    }
    constexpr double kUnitsPerLevel = 20;
    // Steps that follow quickly add up, though the shown level lags behind.
    const double from = settleTimer_.isActive() ? wantedLevel_ : level_;
    const double wanted = qBound(0.0, from + event->angleDelta().y() / kUnitsPerLevel, 255.0);
    changeValue(int(wanted));
    wantedLevel_ = wanted;
    event->accept();
}

// Whatever else is clicked next, the change belongs to the faders and steps that are selected now.
void QControlChannel::leaveEvent(QEvent*)
{
    if (settleTimer_.isActive()) OnValueChanged();
}

int QControlChannel::nextMergeMode() const
{
    const UserOptions& options = UserOptions::current();
    const int afterLtp = options.HTP ? CPatchChannel::AtLeastLevel : CPatchChannel::NoOutMode;
    switch (mergeMode()) {
    case CPatchChannel::NoOutMode:
        return options.LTP ? CPatchChannel::FixedLevel : afterLtp;
    case CPatchChannel::FixedLevel:
        return afterLtp;
    case CPatchChannel::AtLeastLevel:
        return CPatchChannel::NoOutMode;
    default:
        return mergeMode();
    }
}

// --- Pickers ---

// Only what reads the levels holds the mutex. To open a window takes a while, and the window system's answer.
QControlPopup* QControlChannel::makePicker()
{
    const QORVTimerLocker locker("QControlChannel::makePicker ");
    return bound_.makePicker(this);
}

bool QControlChannel::openPicker(const QPoint& globalPosition)
{
    if (bound_.hasTooFewPresets()) return false;
    QControlPopup* picker = makePicker();
    if (!picker) return true;
    if (const auto* presets = qobject_cast<QControlPresets*>(picker))
        connect(presets, &QControlPresets::presetChanged, this, &QControlChannel::OnMenuPreset);
    if (const auto* wheel = qobject_cast<QControlColorWheel*>(picker))
        connect(wheel, &QControlColorWheel::colorChanging, this, &QControlChannel::OnColorChanging);
    if (const auto* pad = qobject_cast<QControlPanTilt*>(picker))
        connect(pad, &QControlPanTilt::positionChanging, this, &QControlChannel::OnPanTiltChanging);
    connect(picker, &QControlPopup::closed, this, &QControlChannel::OnToolsClosed);
    picker_ = picker;
    picker->popup(globalPosition, true);
    return true;
}

void QControlChannel::OnMenuPreset(CZFLChannel*, CZFLPreset* pPreset, const RangeValue&)
{
    if (pPreset && channel()) emit presetChanging(this, pPreset);
}

void QControlChannel::OnColorChanging(const RangeColor& color, ColorPart part)
{
    for (CORVFixtureBeam* beam : qAsConst(bound_.beams))
        emit colorChanging(beam, color.end, part);
}

void QControlChannel::OnPanTiltChanging(const RangePoint& pos, PositionPart part)
{
    for (CORVFixtureBeam* beam : qAsConst(bound_.beams))
        emit panTiltChanging(beam, pos.end, part);
}

void QControlChannel::OnToolsClosed()
{
    OnValueChanged();
}

// --- Typed values ---

void QControlChannel::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (FaderFace::kValueBox.contains(event->pos()) && event->button() == Qt::LeftButton)
        openEditor();
    else
        mousePressEvent(event);
}

void QControlChannel::openEditor()
{
    if (editor_ || !channel() || isBlocked()) return;
    editor_ = new QLineEdit(canvas());
    editor_->setObjectName(QStringLiteral("faderEditor"));
    editor_->setGeometry(FaderFace::kValueBox.adjusted(1, 1, 0, 0).translated(mapTo(canvas(), QPoint())));
    editor_->setFrame(false);
    editor_->setAlignment(Qt::AlignCenter);
    // A number that is too large becomes the highest level.
    editor_->setValidator(new QIntValidator(0, INT_MAX, editor_));
    connect(editor_, &QLineEdit::editingFinished, this, &QControlChannel::onTextChanged);
    connect(new QShortcut(Qt::Key_Escape, editor_), &QShortcut::activated, this, &QControlChannel::closeEditor);
    // Tab would lead to the list of scenes, where an arrow key chooses another one.
    for (const char* keys : {"Tab", "Shift+Tab"})
        connect(new QShortcut(QKeySequence(keys), editor_), &QShortcut::activated, this, [this] { setFocus(); });
    editor_->show();
    editor_->setFocus();
    QTimer::singleShot(kEditorGraceTime, this, &QControlChannel::checkLineEditFocus);
}

// An editor that was left without a whole value in it finishes nothing: it just goes.
void QControlChannel::checkLineEditFocus()
{
    if (!editor_) return;
    if (editor_->hasFocus())
        QTimer::singleShot(kEditorCheckTime, this, &QControlChannel::checkLineEditFocus);
    else
        closeEditor();
}

void QControlChannel::onTextChanged()
{
    const bool inPercent = UserOptions::current().DisplayDmxMode == UserOptions::Percent;
    const int number = qMin(editor_->validator()->locale().toInt(editor_->text()), inPercent ? 100 : 255);
    closeEditor();
    requestValue(inPercent ? number * 255 / 100 : number);
    // At once: the click that ended the editing may be about to select another fader or step.
    OnValueChanged();
}

void QControlChannel::closeEditor()
{
    if (!editor_) return;
    // Hiding takes the focus, which would finish the editing a second time.
    editor_->disconnect(this);
    // Otherwise Qt looks for another widget, whose keys would do something else.
    if (editor_->window()->focusWidget() == editor_) setFocus();
    editor_->hide();
    editor_->deleteLater();
    editor_ = nullptr;
}

// --- Learned commands ---

void QControlChannel::contextMenuEvent(QContextMenuEvent* event)
{
    // A menu would take the release of a drag, and the fader would follow the mouse without a button.
    if (!channel() || dragging_) return;
    updateActionGroup(channel()->keyShortcut, channel()->midiShortcut, channel()->remoteShortcut);
    connect(actionGroup(), &QActionGroup::triggered, this, &QControlChannel::OnMenuRemote, Qt::UniqueConnection);
    QMenu menu;
    menu.addActions(actionGroup()->actions());
    Dialogs::exec(menu, *this, event->globalPos());
}

void QControlChannel::OnMenuRemote(QAction* action)
{
    if (!channel()) return;
    const int choice = actionGroup()->actions().indexOf(action);
    if (choice != ClearKeyboard && choice != ClearMidi && choice != ClearRemote)
        return startLearning({sourceOf(choice)});
    const QORVTimerLocker locker("QControlChannel::OnMenuRemote ");
    if (choice == ClearKeyboard) channel()->keyShortcut.clear();
    if (choice == ClearMidi) channel()->midiShortcut.clear();
    if (choice == ClearRemote) channel()->remoteShortcut.clear();
    markShowModified();
}

bool QControlChannel::isCommandOf(const CPatchChannel& channel, const CControlMessage& message)
{
    // The press of a key is no movement yet, and may be meant for a scene.
    return isCommand(channel.remoteShortcut, message) || isCommand(channel.midiShortcut, message) ||
           (isCommand(channel.keyShortcut, message) && message.getValue() != 0);
}

void QControlChannel::OnMessageReceived(CControlMessage msg)
{
    const QORVTimerLocker locker("QControlChannel::OnMessageReceived ");
    if (isLearning(msg)) {
        stopLearning();
        if (msg.isNull() || !channel()) return;
        if (msg.getSource() == CControlMessage::Keyboard) channel()->keyShortcut.set(msg);
        if (msg.getSource() == CControlMessage::Midi) channel()->midiShortcut.set(msg);
        if (msg.getSource() == CControlMessage::Remote) channel()->remoteShortcut.set(msg);
        markShowModified();
        connectRemoteMessages();
        return;
    }
    if (!channel() || isBlocked() || !isCommandOf(*channel(), msg)) return;

    emit focusChanged(this, true);
    // A held key passes on how far the mouse moved down.
    const bool isRelative = msg.getSource() == CControlMessage::Keyboard;
    const int wanted = isRelative ? qBound(0, level_ - msg.getValue(), 255) : msg.getValue();
    changeValue(wanted);
    setValue(uchar(wanted));
}

void QControlChannel::OnCancelLearningMessage()
{
    stopLearning();
}
