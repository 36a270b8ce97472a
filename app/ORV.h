// The application object: owns what lives as long as the program (undo stack, branding, the opened interfaces, MIDI
// inputs, the remote-control server, the current show) and is the hub through which every control message passes.
// Lives on main's stack. GUI thread, except where a function says otherwise.
#pragma once

#include "Core/show/CControlMessage.h"
#include "Core/show/ShowHost.h"
#include "app/input/ControlInbox.h"
#include "support/CLivery.h"

#include <QApplication>
#include <QVector>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class CORVShow;
class DmxInterface;
class MainWindowInterface;
class MidiInput;
class QTapdeckServer;
class QUndoStack;

class ORV : public QApplication, public ShowHost
{
    Q_OBJECT

public:
    ORV(int& argc, char** argv);
    ~ORV() override;

    // --- Start-up, in this order ---
    // Starts the hardware library and lists the interfaces.
    bool initDmxInterface();
    void setMainWindow(MainWindowInterface* window) { mainWindow_ = window; }
    // Opens the first show and starts everything that controls the program; needs the main window.
    void init();

    // --- What everybody asks for ---
    MainWindowInterface* mainWindow() const { return mainWindow_; }
    // The window's tab, which is the show's mode; Setup before there is a window.
    int getCurrentTab() const;
    QUndoStack* undoStack() const override { return undoStack_; }
    CLivery& livery() { return livery_; }
    DmxInterface* getDmxInterface() const { return dmxInterface_.get(); }
    // The fixture library: "Zephora" in the current folder when there is one, else beside the program.
    static QString getLibraryFolder();
    QString buildId() const;
    QString windowTitleText() const { return windowTitleText_; }
    void setWindowTitleText(const QString& text) { windowTitleText_ = text; }

    // --- The current show ---
    CORVShow* currentShow() const override { return show_.get(); }
    // The one place where the show changes: announces it, so that everybody lets go of the old one, clears the undo
    // stack and puts the new show in its place, with the playback mutex held. It is in the mode of the tab at once and
    // goes on from the frame that the old one sent last.
    void replaceShow(std::unique_ptr<CORVShow> show);

    void finishChanges() override;
    void refreshAll() override;
    void refreshView() override;
    // Waits for the user's answer when a worker reads the show.
    QString askForMissingLibrary(const QString& libraryName) override;
    // Opens the box as soon as the caller is done, and after those before it.
    void warn(const QString& title, const QString& text) override;
    // Opens the box at once; at the start of the program only when the show plays. The light comes first.
    void tell(const std::function<void()>& box);
    QString libraryFolder() const override { return getLibraryFolder(); }
    bool allowsLtp() const override;
    QString versionText() const override { return buildId(); }
    // There is no debug-information dialog.
    bool wantsDebugLines() const override { return false; }
    void setDebugLine(int, const QString&, double) override {}

    // --- Learning commands ---
    // The next message of these sources only teaches the control that waits for it. Those of others play on.
    void setLearning(const QVector<int>& sources) { learnedSources_ = sources; }
    bool isLearning() const { return !learnedSources_.isEmpty() || teaching_; }
    // Also until everybody has got the message that was learned: it plays nothing.
    bool isLearning(int source) const { return learnedSources_.contains(source) || teaching_; }
    // The modifier keys that are held for what is handled now, an event of the mouse or a learned command.
    Qt::KeyboardModifiers heldModifiers() const { return commandModifiers_.value_or(keyboardModifiers()); }
    bool isMidiLearnAvailable() const;
    bool isRemoteLearnAvailable() const;
    // Tells the remote-control app the new value of one of its elements.
    void sendRemoteValue(const CControlMessage& message);

    // --- Playback thread, with the playback mutex held ---
    // One tick: computes the frame and hands it to the interface.
    void processTask();

    bool notify(QObject* receiver, QEvent* event) override;

public slots:
    // A message from any thread. Those of other threads wait for the GUI thread; see ControlInbox.
    void eRemoteMsgReceived(CControlMessage message);

signals:
    // Every control message, whatever its source. Receivers take the playback mutex where they reach the show: a
    // message may also open a picker.
    void remoteMsgReceived(CControlMessage message);
    // The current show is about to be destroyed: drop every pointer into it.
    void showAboutToChange();
    // Record what is being changed by hand.
    void changesAboutToEnd();
    // From the worker that reads a show; blocks until the user has chosen a file or given up.
    void zflMissingQuestion(const QString& libraryName);

private:
    void onZflMissingQuestion(const QString& libraryName);
    void openLater(const std::function<void()>& box);
    void openBoxes();
    void startMidiInputs();
    // In the MIDI library's thread.
    void MidiInProc(const std::vector<unsigned char>& bytes);
    void startRemoteServer();
    void deliverMessages();
    // Whether the message only tells that what was just learned is let go.
    bool isLeftover(const CControlMessage& message);
    // In the interface's thread, for each reading of its input ports.
    void onInputPorts(int input);

    MainWindowInterface* mainWindow_ = nullptr;
    QUndoStack* undoStack_;
    CLivery livery_;
    QString windowTitleText_;
    QVector<int> learnedSources_;
    bool teaching_ = false;  // the message that is being delivered is learned
    CControlMessage taught_; // until the control sends again
    std::optional<Qt::KeyboardModifiers> commandModifiers_;
    std::unique_ptr<CORVShow> show_;
    std::unique_ptr<DmxInterface> dmxInterface_;
    std::vector<std::unique_ptr<MidiInput>> midiInputs_;
    std::unique_ptr<QTapdeckServer> remoteServer_;
    ControlInbox inbox_;
    QString missingLibraryAnswer_;
    // The one on the screen, and those that follow it.
    QList<std::function<void()>> boxes_;
    bool starting_ = false;
    // What the interface's input ports gave last; the interface's thread only.
    int lastInput_ = 0;
};

// The application object; null in a process that runs with a plain QApplication or none.
ORV* theApp();
