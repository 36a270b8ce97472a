/*
 * Makes a tool button clickable by a key, a MIDI message or the remote-control app. The
 * constructor loads the three commands from the settings and listens if one is set; a right click
 * opens the menu that learns or clears them. An arriving message is either stored by learn, which
 * writes it to the settings, or compared with the three commands and turned into a click.
 */
#include "widgets/remote/QRemoteTButton.h"

#include "app/QORVGlobalIni.h"
#include "support/dialogs/Dialogs.h"

#include <QActionGroup>
#include <QMenu>
#include <QMouseEvent>

namespace {

// These endings are part of the names in the settings file; with another ending, commands saved
// before would not be found.
constexpr char kKeyboard[] = "_keyboard";
constexpr char kMidi[] = "_midi";
constexpr char kRemote[] = "_tapdK";

} // namespace

QRemoteTButton::QRemoteTButton(const QIcon& icon, const QString& text, const QString& id, QWidget* parent)
    : QToolButton(parent), QRemoteItem(this), id_(id)
{
    setIcon(icon);
    setText(text);
    setToolButtonStyle(Qt::ToolButtonIconOnly);

    const QORVGlobalIni settings;
    keyboard_.setKeyboard(settings.value(settingsKey(kKeyboard)).toString(), 0);
    // Keys are saved as unsigned numbers and cast back, so a negative one survives: -1 is written
    // as 4294967295 and read as -1 again.
    midi_.setMidi(int(settings.value(settingsKey(kMidi)).toUInt()));
    remote_.setRemoteKey(int(settings.value(settingsKey(kRemote)).toUInt()));
    if (!keyboard_.isNull() || !midi_.isNull() || !remote_.isNull()) connectRemoteMessages();
}

void QRemoteTButton::mousePressEvent(QMouseEvent* event)
{
    if (event->button() == Qt::RightButton) {
        updateActionGroup(keyboard_, midi_, remote_);
        // Every right click passes here. Without the unique connection the second menu would run
        // its entry twice.
        connect(actionGroup(), &QActionGroup::triggered, this, &QRemoteTButton::OnMenuRemote, Qt::UniqueConnection);
        QMenu menu;
        menu.addActions(actionGroup()->actions());
        Dialogs::exec(menu, *this, event->globalPos());
    }
    QToolButton::mousePressEvent(event);
}

void QRemoteTButton::OnMenuRemote(QAction* action)
{
    // The position in the group is the MenuEntry value.
    const int choice = actionGroup()->actions().indexOf(action);
    switch (choice) {
    case LearnKeyboard:
    case LearnMidi:
    case LearnRemote:
        startLearning({sourceOf(choice)});
        break;
    case ClearKeyboard:
        forget(keyboard_, kKeyboard);
        break;
    case ClearMidi:
        forget(midi_, kMidi);
        break;
    case ClearRemote:
        forget(remote_, kRemote);
        break;
    }
}

void QRemoteTButton::OnMessageReceived(CControlMessage message)
{
    if (isLearning(message)) {
        // Stopping comes first, as it may cut the connection that learn then makes again. An empty
        // message ends the step and leaves the old command as it was.
        stopLearning();
        if (!message.isNull()) learn(message);
        return;
    }
    // The app also reports a button's release; only the press clicks.
    if (isCommand(keyboard_, message) || (isCommand(midi_, message) && message.isPress()) ||
        (isCommand(remote_, message) && message.getEvent() == CControlMessage::Down))
        click();
}

void QRemoteTButton::OnCancelLearningMessage()
{
    stopLearning();
}

void QRemoteTButton::learn(const CControlMessage& message)
{
    // Replaces only the command of the message's own source; the other two stay.
    const auto store = [&](CControlMessage& command, const char* suffix, const QVariant& value) {
        command.set(message);
        emit OnRecordedMessage(command);
        QORVGlobalIni().setValue(settingsKey(suffix), value);
    };
    switch (message.getSource()) {
    case CControlMessage::Keyboard:
        store(keyboard_, kKeyboard, message.keyText());
        break;
    case CControlMessage::Midi:
        store(midi_, kMidi, uint(message.getKey()));
        break;
    case CControlMessage::Remote:
        store(remote_, kRemote, uint(message.getKey()));
        break;
    }
    // stopLearning has disconnected a button that had no command before.
    connectRemoteMessages();
}

void QRemoteTButton::forget(CControlMessage& command, const char* suffix)
{
    // isCommand matches nothing against an empty command, so the button stops obeying it at once.
    command.clear();
    QORVGlobalIni().remove(settingsKey(suffix));
}

QString QRemoteTButton::settingsKey(const char* suffix) const
{
    // The id "play" and the keyboard ending give "ShortCut/play_keyboard". Two buttons with the
    // same id would share their saved commands.
    return "ShortCut/" + id_ + suffix;
}
