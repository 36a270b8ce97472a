#include "window/KeyboardControl.h"

#include "Core/library/CZFLFixture.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "app/ShowEdit.h"
#include "app/UserOptions.h"
#include "support/HeldKeyFilter.h"
#include "support/Pointer.h"
#include "widgets/pickers/QControlPanTilt.h"
#include "widgets/remote/QRemoteTButton.h"

#include <QCursor>
#include <QKeyEvent>
#include <QWindow>

#include <algorithm>

namespace {

constexpr int kPadHalfSize = 200;

bool anySceneHasKey(const CORVShow& show, const QString& keyText)
{
    const QList<CORVScene*> scenes = show.GetScenes(true);
    return std::any_of(scenes.begin(), scenes.end(),
                       [&](const CORVScene* scene) { return scene->GetKeyShortcutText() == keyText; });
}

template <class Fixtures>
CORVFixture* firstFixtureWithKey(const Fixtures& fixtures, const QString& keyText)
{
    const auto found = std::find_if(fixtures.begin(), fixtures.end(), [&](const CORVFixture* fixture) {
        return fixture->GetShortcut().contains(keyText);
    });
    return found == fixtures.end() ? nullptr : *found;
}

bool anyChannelHasKey(const CORVShow& show, const QString& keyText)
{
    for (int i = 0; i < show.GetNbPatchChannel(); ++i)
        if (show.GetPatchChannel(i)->keyShortcut.keyText().contains(keyText)) return true;
    return false;
}

bool anyButtonHasKey(const QWidget& window, const QString& keyText)
{
    const QList<QRemoteTButton*> buttons = window.findChildren<QRemoteTButton*>();
    return std::any_of(buttons.begin(), buttons.end(),
                       [&](const QRemoteTButton* button) { return button->learnedKey() == keyText; });
}

// A letter's case comes from Shift alone: Caps Lock is easily hit in the dark.
QString textOf(const QKeyEvent& event, const QWidget& window)
{
    QString text = event.modifiers() & Qt::ShiftModifier ? event.text().toUpper() : event.text().toLower();
    const CORVShow* show = theApp()->currentShow();
    if (text == event.text() || theApp()->isLearning(CControlMessage::Keyboard) || !show) return text;
    // Only what was learned with Caps Lock on, long ago, has such keys, and they go on working that way.
    const QORVTimerLocker locker("KeyboardControl::textOf ");
    const auto isKnown = [&](const QString& key) {
        return anySceneHasKey(*show, key) || firstFixtureWithKey(show->GetFixtures(), key) ||
               anyChannelHasKey(*show, key) || anyButtonHasKey(window, key);
    };
    return isKnown(event.text()) && !isKnown(text) ? event.text() : text;
}

// Whatever is learned for the key acts on it.
void sendKey(const QString& keyText, int value)
{
    CControlMessage message;
    message.setKeyboard(keyText, value);
    theApp()->eRemoteMsgReceived(message);
}

} // namespace

KeyboardControl::KeyboardControl(QWidget* window) : QObject(window), window_(window)
{
    connect(theApp(), &ORV::showAboutToChange, this, [this] {
        releaseAll();
        closePad();
    });
    // Another program gets the releases then.
    connect(theApp(), &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationInactive) releaseAll();
    });
}

void KeyboardControl::onKeyPressed(const QKeyEvent* event)
{
    const QString keyText = textOf(*event, *window_);
    if (event->isAutoRepeat() || keyText.isEmpty() || event->key() == Qt::Key_Backspace) return;
    if (event->modifiers() & (Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier)) return;
    if (theApp()->isLearning(CControlMessage::Keyboard) || !theApp()->currentShow()) {
        sendKey(keyText, 0);
        return;
    }

    pressedKeys_.insert(physicalKey(*event), keyText);
    CORVFixture* fixture = nullptr;
    const Target target = select(keyText, fixture);
    // Beside a dialog no pad can open, and the mouse can move no level.
    if (target != Target::Message && QApplication::activeModalWidget()) return release(physicalKey(*event));
    switch (target) {
    case Target::Message:
        sendKey(keyText, 0);
        break;
    case Target::Fixtures:
        openPad(*fixture);
        break;
    case Target::Channels:
        holdChannels(physicalKey(*event));
        break;
    }
}

KeyboardControl::Target KeyboardControl::select(const QString& keyText, CORVFixture*& fixture) const
{
    const QORVTimerLocker locker("KeyboardControl::select ");
    CORVShow& show = *theApp()->currentShow();
    const bool isLive = theApp()->getCurrentTab() == LiveTab;
    const bool scenesFirst = UserOptions::current().KeyboardPriority == UserOptions::ScenesFirst;
    if (isLive && scenesFirst && anySceneHasKey(show, keyText)) return Target::Message;

    if (CORVFixture* first = firstFixtureWithKey(show.GetFixtures(), keyText)) {
        CORVFixture* last = show.SelectFixturesByShortcut(keyText);
        fixture = isLive ? first : last;
        // In the Live tab a key works either fixtures or channels.
        if (!isLive) show.SelectChannelsByShortcut(keyText);
        return Target::Fixtures;
    }
    return show.SelectChannelsByShortcut(keyText) ? Target::Channels : Target::Message;
}

void KeyboardControl::openPad(const CORVFixture& fixture)
{
    if (pad_) return;
    // The release has to come here, whatever gets the focus. KDE activates the window that grabs the keyboard: if the
    // main window took it from the scene builder, Alt+F4 would end the program.
    QWidget* const active = QApplication::activeWindow();
    (active ? active : window_)->grabKeyboard();

    pad_ = new QControlPanTilt(window_, kPadHalfSize);
    const CZFLFixture& library = *fixture.GetZFLFixture();
    if (library.GetType() == CZFLFixture::Head) pad_->setPanRange(library.GetProperties().panAmplitude);
    connect(pad_, &QControlPanTilt::positionChanging, this, &KeyboardControl::OnPanTiltChanging);
    connect(pad_, &QControlPanTilt::positionChanged, this, &KeyboardControl::OnPanTiltChanged);
    // A click beside the pad closes it, too, and the release of the key may get lost with its window.
    connect(pad_, &QControlPanTilt::closed, this, [this, pad = pad_.data()] {
        if (pad == pad_) closePad();
    });
    {
        const QORVTimerLocker locker("KeyboardControl::openPad ");
        const CORVFixtureBeam* beam = fixture.GetFirstBeam();
        pad_->setPositions(beam->GetPanTilt(), QPoint(-1, -1));
    }
    const QPoint center = window_->mapToGlobal(window_->rect().center());
    pad_->popup(center, false);
    pad_->setMouseTracking(true);
    Pointer::moveTo(center);
}

void KeyboardControl::closePad()
{
    if (QWidget* const grabber = QWidget::keyboardGrabber()) grabber->releaseKeyboard();
    if (!pad_) return;
    pad_->endGesture();
    pad_->OnHide();
    // It shrinks and deletes itself; the next one may open meanwhile.
    pad_ = nullptr;
    // Until now the pointer was the pad's.
    drag_.begin(QCursor::pos());
}

void KeyboardControl::holdChannels(int key)
{
    if (heldKeys_.isEmpty()) {
        drag_.begin(QCursor::pos());
        QApplication::setOverrideCursor(Qt::BlankCursor);
        window_->grabMouse(Qt::BlankCursor);
        window_->setMouseTracking(true);
        window_->windowHandle()->installEventFilter(this);
    }
    if (!heldKeys_.contains(key)) heldKeys_.append(key);
}

bool KeyboardControl::eventFilter(QObject*, QEvent* event)
{
    // A finger comes down anywhere, and Qt moves the pointer there before it presses.
    if (event->type() == QEvent::TouchBegin)
        drag_.begin(static_cast<QTouchEvent*>(event)->touchPoints().first().screenPos().toPoint());
    return false;
}

void KeyboardControl::mouseMoved(const QPoint& globalPosition)
{
    // A pad that was closed by a click still shrinks.
    if (pad_) drag_.begin(globalPosition);
    const int change = drag_.move(globalPosition).y();
    if (change == 0 || overrideSelectedChannels(change)) return;
    for (const int key : qAsConst(heldKeys_))
        sendKey(pressedKeys_.value(key), change);
}

bool KeyboardControl::overrideSelectedChannels(int change) const
{
    const QORVTimerLocker locker("KeyboardControl::overrideSelectedChannels ");
    if (!LevelGesture::overridesScene()) return false;
    const OutModeEdit edit;
    CORVShow& show = *theApp()->currentShow();
    for (CPatchChannel* channel : show.GetSelectedChannels()) {
        // The output follows with the next tick only; a mouse moves more often.
        const bool isHeld = channel->outMode == CPatchChannel::FixedLevel;
        const int level = isHeld ? show.GetOutModeValue(channel->address) : show.GetOutputValue(channel->address);
        show.SetOutMode(channel, CPatchChannel::FixedLevel);
        show.SetOutModeValue(channel->address, qBound(0, level - change, 255));
    }
    return !show.GetSelectedChannels().isEmpty();
}

void KeyboardControl::onKeyReleased(const QKeyEvent* event)
{
    release(physicalKey(*event));
}

void KeyboardControl::release(int key)
{
    const QString keyText = pressedKeys_.take(key);
    if (keyText.isEmpty()) return;
    if (CORVShow* show = theApp()->currentShow()) {
        // The pad records its last movement for the fixtures that are still selected. The key's own may have been taken
        // out of the show meanwhile: then the last key closes it.
        if (pressedKeys_.isEmpty() || firstFixtureWithKey(show->GetSelectedFixtures(), keyText)) closePad();
        const QORVTimerLocker locker("KeyboardControl::release ");
        show->UnselectFixturesByShortcut(keyText);
        show->UnselectChannelsByShortcut(keyText);
    }
    if (heldKeys_.removeAll(key) > 0 && heldKeys_.isEmpty()) endDrag();
}

void KeyboardControl::endDrag()
{
    window_->setMouseTracking(false);
    window_->releaseMouse();
    drag_.end(QCursor::pos());
    QApplication::restoreOverrideCursor();
}

void KeyboardControl::releaseAll()
{
    for (const int key : pressedKeys_.keys())
        release(key);
}

void KeyboardControl::OnPanTiltChanging(const RangePoint& position, PositionPart part)
{
    const QORVTimerLocker locker("KeyboardControl::OnPanTiltChanging ");
    emit channelsChanged(true);
    const OutModeEdit edit;
    for (const CORVFixture* fixture : theApp()->currentShow()->GetSelectedFixtures())
        gesture_.setPanTilt(*fixture->GetFirstBeam(), position.end, part);
}

void KeyboardControl::OnPanTiltChanged(const RangePoint&)
{
    const QORVTimerLocker locker("KeyboardControl::OnPanTiltChanged ");
    emit channelsChanged(false);
    gesture_.record();
}
