#include "widgets/faders/QControlChannel.h"

#include "Core/library/CZFLChannel.h"
#include "Core/library/CZFLFixture.h"
#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/UserOptions.h"
#include "support/dialogs/Dialogs.h"
#include "support/style/QORVStyle.h"
#include "widgets/basic/PlainToolTip.h"
#include "widgets/basic/WidgetPainting.h"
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

namespace {

// Milliseconds.
constexpr int kSettleTime = 200;
constexpr int kEditorGraceTime = 500;
constexpr int kEditorCheckTime = 200;

constexpr int kPickerSize = 100;

constexpr QRect kNumberBox(2, 2, 27, 16);
constexpr QRect kValueBox(2, 20, 27, 16);
constexpr QRect kNameArea(2, 40, 27, 54);
constexpr int kModeButtonAboveBottom = 26;
constexpr int kTrackTop = 100;
constexpr int kTrackOverhang = 5; // below the track's end
constexpr int kGrooveTop = 115;
constexpr int kGrooveLeft = 14;
constexpr int kGrooveWidth = 4;
constexpr QSize kHandleSize(22, 30);
constexpr int kHandleLeft = 5;
// What the groove leaves free above and below it. A fader that is lower shows its boxes and no track.
constexpr int kAroundGroove = 135;
// Clicks this near to an end of the groove move the level by one.
constexpr int kFineStepZone = 5;
constexpr int kScaleMarks = 18;
constexpr int kNameFontSize = 9;

const QColor kBoxOutline(81, 81, 81);
const QColor kText(147, 147, 147);
const QColor kScaleColor(100, 100, 100);
const QColor kMark(0, 155, 196);
const QColor kLtp(248, 181, 0, 200);
const QColor kHtp(197, 217, 39, 200);

QLinearGradient acrossShape(const QColor& left, const QColor& right)
{
    QLinearGradient gradient(0, 0, 1, 0);
    gradient.setCoordinateMode(QGradient::ObjectBoundingMode);
    gradient.setColorAt(0, left);
    gradient.setColorAt(1, right);
    return gradient;
}

// Made once and shared by all faders.
const QBrush& boxBrush()
{
    static const QBrush brush(acrossShape({40, 40, 40}, {25, 25, 25}));
    return brush;
}

const QBrush& grooveBrush(bool marked)
{
    static const QBrush plain(acrossShape({56, 55, 56}, {17, 17, 17}));
    static const QBrush lit(acrossShape({0, 155, 196, 200}, {17, 17, 17}));
    return marked ? lit : plain;
}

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

    channel_ = channel;
    bindFixture();
    if (channel_ &&
        !(channel_->remoteShortcut.isNull() && channel_->midiShortcut.isNull() && channel_->keyShortcut.isNull()))
        connectRemoteMessages();
    else
        disconnectRemoteMessages();

    setToolTip(fixture_ ? plainToolTip(QStringLiteral("%0\n%1").arg(fixtureName_, channelName_)) : QString());
    background_ = QPixmap();
    update();
}

void QControlChannel::bindFixture()
{
    fixture_ = channel_ ? channel_->owner : nullptr;
    libraryChannel_ = fixture_ ? fixture_->GetZFLChannel(channel_->address) : nullptr;
    fixtureName_ = fixture_ ? fixture_->GetName() : QString();
    channelName_ = libraryChannel_ ? libraryChannel_->GetName() : QString();

    beams_.clear();
    linkedChannels_.clear();
    if (libraryChannel_) {
        for (CORVFixtureBeam* beam : fixture_->GetBeams())
            if (beam->IsUsingChannel(libraryChannel_)) beams_.append(beam);
        linkChannels();
    }
    swatch_ = {};
    swatchIcon_ = QPixmap();
    setValue(level_);
}

void QControlChannel::linkChannels()
{
    if (libraryChannel_->IsColorMixing()) {
        for (const CORVFixtureBeam* beam : qAsConst(beams_)) {
            const CZFLBeam::ColorChannels& colors = beam->GetColorChannels();
            // Also the white one, which a chosen colour sets as well.
            for (CZFLChannel* color : colors)
                linkWithPair(color);
            linkedChannels_.removeOne(libraryChannel_);
        }
    } else if (libraryChannel_->IsPanTilt()) {
        for (const CORVFixtureBeam* beam : qAsConst(beams_)) {
            linkWithPair(beam->GetPanTiltChannels().pan);
            linkWithPair(beam->GetPanTiltChannels().tilt);
            linkedChannels_.removeOne(libraryChannel_);
        }
    } else if (libraryChannel_->HasTwoLists() && libraryChannel_->GetTwoListPartner()) {
        linkedChannels_.append(libraryChannel_->GetTwoListPartner());
    }
    if (libraryChannel_->Is16BitPart() && libraryChannel_->GetPairChannel())
        linkedChannels_.append(libraryChannel_->GetPairChannel());
}

void QControlChannel::linkWithPair(CZFLChannel* channel)
{
    if (!channel) return;
    linkedChannels_.append(channel);
    if (channel->Is16BitPart() && channel->GetPairChannel()) linkedChannels_.append(channel->GetPairChannel());
}

int QControlChannel::mergeMode() const
{
    return channel_ ? channel_->outMode : CPatchChannel::NoOutMode;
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
    QRegion changed;
    if (level != level_) changed = QRegion(kValueBox) | handleRect(level_) | handleRect(level);

    // Out modes end elsewhere too.
    if (laidOutForLive_ && shownMode_ != mergeMode()) {
        shownMode_ = mergeMode();
        changed |= QRegion(modeButton_) | kValueBox;
    }

    // A colour follows the beam's other channels as well, and a two-list channel's preset its selector.
    const bool swatchCanChange =
        libraryChannel_ && (level != level_ || libraryChannel_->IsColorMixing() || libraryChannel_->HasTwoLists());
    level_ = level;
    if (swatchCanChange || (libraryChannel_ && !swatch_.known)) {
        const Swatch swatch = currentSwatch();
        if (swatch != swatch_) {
            swatch_ = swatch;
            swatchIcon_ = swatch.preset ? QPixmap::fromImage(swatch.preset->GetIcoImage()) : QPixmap();
            changed |= swatchRect();
        }
    }
    if (!changed.isEmpty()) update(changed);
}

QControlChannel::Swatch QControlChannel::currentSwatch() const
{
    Swatch swatch;
    swatch.known = true;
    const CZFLPreset* preset =
        libraryChannel_->IsPresetChannel() ? fixture_->GetCurrentPreset(channel_->address) : nullptr;
    if (preset && preset->type == CZFLPreset::Color)
        swatch.color = preset->color;
    else if (preset)
        swatch.preset = preset;
    else if (libraryChannel_->IsColorMixing() && !beams_.isEmpty())
        swatch.color = beams_.first()->GetColor();
    return swatch;
}

void QControlChannel::setFocusMark(bool on)
{
    selected_ = on;
    update(groove_.adjusted(-1, -1, 2, 2));
}

void QControlChannel::layOut()
{
    laidOutForLive_ = isLiveTab();
    const int buttonTop = height() - kModeButtonAboveBottom;
    const bool hasButton = laidOutForLive_ && buttonTop > kNameArea.bottom();
    modeButton_ = hasButton ? QRect(QPoint(kValueBox.left(), buttonTop), kValueBox.size())
                            : QRect(kValueBox.left(), height(), kValueBox.width(), 0);
    const bool hasTrack = modeButton_.top() > kAroundGroove;
    trackZone_ = QRect(0, kTrackTop, kWidth, hasTrack ? modeButton_.top() + kTrackOverhang - kTrackTop : 0);
    groove_ = QRect(kGrooveLeft, kGrooveTop, kGrooveWidth, hasTrack ? modeButton_.top() - kAroundGroove : 0);
    background_ = QPixmap();
}

QRect QControlChannel::handleRect(int level) const
{
    const int top = groove_.top() - groove_.height() * (level - 255) / 255 - kHandleSize.height() / 2;
    return {QPoint(kHandleLeft, top), kHandleSize};
}

QRect QControlChannel::swatchRect() const
{
    const int half = kNameArea.height() / 2;
    return {kNameArea.left() + 1, kNameArea.top() + half, kNameArea.width() - 1, half};
}

void QControlChannel::resizeEvent(QResizeEvent*)
{
    layOut();
}

void QControlChannel::changeEvent(QEvent* event)
{
    background_ = QPixmap();
    QWidget::changeEvent(event);
}

// --- What the user does ---

void QControlChannel::requestValue(int level)
{
    if (!channel_) return;
    emit valueChanging(fixture_, channel_->address.GetAddress(), uchar(level));
}

void QControlChannel::changeValue(int level)
{
    wantedLevel_ = level;
    requestValue(level);
    settleTimer_.start();
}

void QControlChannel::finishChange()
{
    // A picker tells of its end itself.
    if (picker_) picker_->close();
    if (editor_ && editor_->hasAcceptableInput()) onTextChanged();
    if (!settleTimer_.isActive() && !dragging_) return;
    dragging_ = false;
    OnValueChanged();
}

void QControlChannel::OnValueChanged()
{
    settleTimer_.stop();
    emit valueChanged(nullptr);
}

void QControlChannel::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::RightButton) {
        event->ignore();
        return;
    }
    if (modeButton_.contains(event->pos())) {
        cycleMergeMode();
        return;
    }
    if (!channel_ || isBlocked()) {
        event->ignore();
        return;
    }
    if (kNameArea.contains(event->pos()) && fixture_ && !openPicker(event->globalPos())) return;

    setFocusMark(true);
    if (event->button() == Qt::LeftButton && trackZone_.contains(event->pos())) {
        dragging_ = handleRect(level_).contains(event->pos());
        // With Ctrl or Shift a press only selects; what is selected then follows the mouse.
        const bool isSelecting = event->modifiers() & (Qt::ControlModifier | Qt::ShiftModifier);
        if (dragging_ && !isSelecting) dragTo(event->y());
        if (!dragging_ && !isSelecting) stepTowards(event->pos());
    }
    emit focusChanged(this, false);
}

void QControlChannel::mouseMoveEvent(QMouseEvent* event)
{
    if (dragging_ && selected_ && !isBlocked()) dragTo(event->y());
}

void QControlChannel::dragTo(int y)
{
    const float level = 255 + float((groove_.top() - y) * 255) / groove_.height();
    const int wanted = int(qBound(0.0f, level, 255.0f));
    requestValue(wanted);

    // The app's element moves along.
    if (!channel_->remoteShortcut.isNull()) {
        channel_->remoteShortcut.value = wanted;
        theApp()->sendRemoteValue(channel_->remoteShortcut);
    }
}

void QControlChannel::stepTowards(const QPoint& point)
{
    const QRect handle = handleRect(level_);
    int step = 0;
    if (point.y() < groove_.top() + kFineStepZone)
        step = 1;
    else if (point.y() > groove_.bottom() - kFineStepZone)
        step = -1;
    else if (point.y() < handle.top())
        step = 10;
    else if (point.y() > handle.bottom())
        step = -10;
    if (step == 0) return;

    const int wanted = qBound(0, level_ + step, 255);
    requestValue(wanted);
    // After the show has it, which knows the preset that goes with it.
    setValue(uchar(wanted));
}

void QControlChannel::mouseReleaseEvent(QMouseEvent*)
{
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
    // Steps that follow quickly add up, though the shown level hasn't caught up yet.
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

void QControlChannel::cycleMergeMode()
{
    CORVShow* show = theApp()->currentShow();
    if (!show || !channel_) return;
    const UserOptions& options = UserOptions::current();
    int next = channel_->outMode;
    switch (next) {
    case CPatchChannel::NoOutMode:
        next = options.LTP ? CPatchChannel::FixedLevel : options.HTP ? CPatchChannel::AtLeastLevel : next;
        break;
    case CPatchChannel::FixedLevel:
        next = options.HTP ? CPatchChannel::AtLeastLevel : CPatchChannel::NoOutMode;
        break;
    case CPatchChannel::AtLeastLevel:
        next = CPatchChannel::NoOutMode;
        break;
    }
    if (next == channel_->outMode) return;

    const QORVTimerLocker locker("QControlChannel::cycleMergeMode ");
    channel_->outMode = next;
    if (next == CPatchChannel::NoOutMode)
        show->RemoveOutModeChannel(channel_);
    else
        show->AddOutModeChannel(channel_);
    update();
}

// --- Pickers ---

bool QControlChannel::openPicker(const QPoint& globalPosition)
{
    const QORVTimerLocker locker("QControlChannel::openPicker ");
    const CZFLFixture* library = fixture_->GetZFLFixture();
    QControlPopup* picker = nullptr;
    if (libraryChannel_->IsPresetChannel()) {
        if (libraryChannel_->GetNbPreset() < 2) return false;
        picker = makePresetPicker();
    } else if (beams_.isEmpty()) {
        return true;
    } else if (libraryChannel_->IsColorMixing() && library->BeamHasColor(0)) {
        picker = makeColorPicker();
    } else if (libraryChannel_->IsPanTilt() && library->BeamHasPanTilt(0)) {
        picker = makePanTiltPicker();
    }
    if (picker) {
        picker_ = picker;
        connect(picker, &QControlPopup::closed, this, &QControlChannel::OnToolsClosed);
        picker->popup(globalPosition, true);
    }
    return true;
}

QControlPopup* QControlChannel::makePresetPicker()
{
    auto* presets = new QControlPresets(this, libraryChannel_, kPickerSize);
    for (int i = 0; i < libraryChannel_->GetNbPreset(); ++i)
        presets->addPreset(libraryChannel_->GetPreset(i), 0);
    presets->selectPreset(fixture_->GetCurrentPreset(channel_->address), fixture_->GetDmxValue(channel_->address));
    connect(presets, &QControlPresets::presetChanged, this, &QControlChannel::OnMenuPreset);
    return presets;
}

QControlPopup* QControlChannel::makeColorPicker()
{
    auto* wheel = new QControlColorWheel(this, kPickerSize);
    wheel->setColor(beams_.first()->GetColor());
    connect(wheel, &QControlColorWheel::colorChanging, this, &QControlChannel::OnColorChanging);
    return wheel;
}

QControlPopup* QControlChannel::makePanTiltPicker()
{
    const CZFLFixture* library = fixture_->GetZFLFixture();
    const bool isHead = library->GetType() == CZFLFixture::Head;
    auto* pad = new QControlPanTilt(this, kPickerSize, isHead);
    if (isHead) pad->setPanRange(library->GetProperties().panAmplitude);
    const CORVFixtureBeam* beam = beams_.first();
    pad->setPositions({beam->GetPan(), beam->GetTilt()}, {-1, -1});
    connect(pad, &QControlPanTilt::positionChanging, this, &QControlChannel::OnPanTiltChanging);
    return pad;
}

void QControlChannel::OnMenuPreset(CZFLChannel*, CZFLPreset* pPreset, const RangeValue&)
{
    if (pPreset) requestValue(pPreset->dmxDefault);
}

void QControlChannel::OnColorChanging(const RangeColor& color, uchar)
{
    for (CORVFixtureBeam* beam : qAsConst(beams_))
        emit colorChanging(beam, color.end);
}

void QControlChannel::OnPanTiltChanging(const RangePoint& pos, uchar)
{
    for (CORVFixtureBeam* beam : qAsConst(beams_))
        emit panTiltChanging(beam, pos.end);
}

void QControlChannel::OnToolsClosed()
{
    OnValueChanged();
}

// --- Typed values ---

void QControlChannel::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (kValueBox.contains(event->pos()) && event->button() == Qt::LeftButton)
        openEditor();
    else
        mousePressEvent(event);
}

void QControlChannel::openEditor()
{
    if (editor_ || !channel_ || isBlocked()) return;
    const bool inPercent = UserOptions::current().DisplayDmxMode == UserOptions::Percent;
    editor_ = new QLineEdit(this);
    editor_->setGeometry(kValueBox.adjusted(1, 1, 0, 0));
    editor_->setFrame(false);
    editor_->setAlignment(Qt::AlignCenter);
    editor_->setValidator(new QIntValidator(0, inPercent ? 100 : 255, editor_));
    connect(editor_, &QLineEdit::editingFinished, this, &QControlChannel::onTextChanged);
    connect(new QShortcut(Qt::Key_Escape, editor_), &QShortcut::activated, this, &QControlChannel::closeEditor);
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
    const int number = editor_->text().toInt() & 0xFF;
    closeEditor();
    requestValue(UserOptions::current().DisplayDmxMode == UserOptions::Percent ? number * 255 / 100 : number);
    // At once: the click that ended the editing may be about to select another fader or step.
    OnValueChanged();
}

void QControlChannel::closeEditor()
{
    if (!editor_) return;
    // Hiding takes the focus, which would finish the editing a second time.
    editor_->disconnect(this);
    editor_->hide();
    editor_->deleteLater();
    editor_ = nullptr;
}

// --- Learned commands ---

void QControlChannel::contextMenuEvent(QContextMenuEvent* event)
{
    if (!channel_) return;
    updateActionGroup(channel_->keyShortcut, channel_->midiShortcut, channel_->remoteShortcut);
    connect(actionGroup(), &QActionGroup::triggered, this, &QControlChannel::OnMenuRemote, Qt::UniqueConnection);
    QMenu menu;
    menu.addActions(actionGroup()->actions());
    Dialogs::exec(menu, event->globalPos());
}

void QControlChannel::OnMenuRemote(QAction* action)
{
    if (!channel_) return;
    const QORVTimerLocker locker("QControlChannel::OnMenuRemote ");
    switch (actionGroup()->actions().indexOf(action)) {
    case ClearKeyboard:
        channel_->keyShortcut.clear();
        break;
    case ClearMidi:
        channel_->midiShortcut.clear();
        break;
    case ClearRemote:
        channel_->remoteShortcut.clear();
        break;
    default:
        startLearning();
        return;
    }
    markShowModified();
}

void QControlChannel::OnMessageReceived(CControlMessage msg)
{
    if (isLearning()) {
        stopLearning();
        if (msg.isNull() || !channel_) return;
        const QORVTimerLocker locker("QControlChannel::OnMessageReceived ");
        if (msg.getSource() == CControlMessage::Keyboard) channel_->keyShortcut.set(msg);
        if (msg.getSource() == CControlMessage::Midi) channel_->midiShortcut.set(msg);
        if (msg.getSource() == CControlMessage::Remote) channel_->remoteShortcut.set(msg);
        markShowModified();
        connectRemoteMessages();
        return;
    }
    if (!channel_ || isBlocked()) return;
    if (!isCommand(channel_->remoteShortcut, msg) && !isCommand(channel_->midiShortcut, msg) &&
        !isCommand(channel_->keyShortcut, msg))
        return;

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

// --- Painting ---

QString QControlChannel::levelText() const
{
    switch (UserOptions::current().DisplayDmxMode) {
    case UserOptions::Percent:
        return QString::number(qRound(level_ * 100 / 255.0));
    case UserOptions::DmxValue:
        return QString::number(level_);
    default:
        return {};
    }
}

void QControlChannel::paintEvent(QPaintEvent* event)
{
    if (laidOutForLive_ != isLiveTab()) layOut();
    if (background_.isNull()) drawBackground();

    QPainter painter(this);
    painter.setRenderHint(QPainter::TextAntialiasing, false);
    painter.drawPixmap(0, 0, background_);

    const QRegion& region = event->region();
    painter.setPen(kText);
    if (laidOutForLive_) paintMergeMode(painter, region);
    if (region.intersects(kValueBox)) painter.drawText(kValueBox, Qt::AlignCenter, levelText());

    if (fixture_ && region.intersects(swatchRect())) {
        painter.fillRect(swatchRect(), swatch_.color);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        if (!swatchIcon_.isNull()) painter.drawPixmap(swatchRect(), swatchIcon_);
    }
    if (trackZone_.isEmpty()) return;
    if (selected_) {
        painter.setPen(kMark);
        painter.setBrush(grooveBrush(true));
        painter.drawRoundedRect(groove_, 2, 2);
    }
    painter.drawPixmap(handleRect(level_), handle_);
}

void QControlChannel::paintMergeMode(QPainter& painter, const QRegion& region)
{
    struct Look
    {
        const char* picture;
        QColor box;
    };
    static const Look kLooks[] = {{":/Resources/LTPButtonOff.png", Qt::transparent},
                                  {":/Resources/LTPButtonOn.png", kLtp},
                                  {":/Resources/HTPButtonOn.png", kHtp}};
    const int mode = mergeMode();
    const Look& look = kLooks[mode == CPatchChannel::FixedLevel || mode == CPatchChannel::AtLeastLevel ? mode : 0];
    if (region.intersects(modeButton_))
        painter.drawPixmap(modeButton_, QORVStyle::picture(look.picture, devicePixelRatioF()));
    if (&look == kLooks) return;
    painter.fillRect(kValueBox.adjusted(1, 1, 0, 0), look.box);
    painter.setPen(Qt::white);
}

// Everything that neither the level nor the mark changes.
void QControlChannel::drawBackground()
{
    background_ = emptyPicture(*this);
    handle_ = QORVStyle::picture(QStringLiteral(":/Resources/handle.png"), devicePixelRatioF());
    QPainter painter(&background_);
    painter.setRenderHint(QPainter::TextAntialiasing, false);
    paintStyledBackground(painter, *this);
    paintFrame(painter);
    paintBoxes(painter);
    if (!trackZone_.isEmpty()) paintTrack(painter);
}

// In the fixture's colour.
void QControlChannel::paintFrame(QPainter& painter) const
{
    QColor color = kMark;
    if (fixture_) {
        color = QORVStyle::getPaletteColor(fixture_->GetColor());
        QColor tint = color.lighter(50);
        tint.setAlpha(40);
        painter.fillRect(rect(), tint);
    }
    painter.setPen(QPen(color, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, 0, kWidth, 0);
    painter.setPen(QPen(color, 5, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.drawLine(0, height() - 4, kWidth, height() - 4);
}

void QControlChannel::paintBoxes(QPainter& painter) const
{
    if (channel_) {
        painter.setPen(palette().color(QPalette::WindowText));
        painter.drawText(kNumberBox, Qt::AlignCenter, QString::number(channel_->address.GetAddress()));
    }
    painter.setPen(kBoxOutline);
    painter.setBrush(boxBrush());
    painter.drawRect(kValueBox);
    painter.drawRect(kNameArea);

    painter.setPen(kText);
    QFont small = painter.font();
    small.setPixelSize(kNameFontSize);
    painter.setFont(small);
    const QFontMetrics metrics(painter.font());
    const QRect lines = kNameArea.adjusted(1, 0, 0, 0);
    const auto drawName = [&](const QString& name, int top) {
        const QRect line(lines.left(), top, lines.width(), kNameArea.height() / 4);
        painter.drawText(line, Qt::AlignLeft | Qt::AlignVCenter,
                         metrics.elidedText(name, Qt::ElideRight, line.width()));
    };
    drawName(fixtureName_, lines.top());
    drawName(channelName_, lines.top() + kNameArea.height() / 4);
}

void QControlChannel::paintTrack(QPainter& painter) const
{
    painter.setPen(kScaleColor);
    for (int i = 1; i <= kScaleMarks; ++i) {
        const int y = groove_.top() + int(i * groove_.height() / (kScaleMarks + 1.0)) + 2;
        painter.drawLine(groove_.left() - 3, y, groove_.right() + 3, y);
    }
    painter.setBrush(grooveBrush(false));
    painter.drawRoundedRect(groove_, 2, 2);
}
