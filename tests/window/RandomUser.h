// Somebody who clicks, drags and types at random, learns commands and cancels every dialog. Meanwhile others use a MIDI
// device and the remote-control app, and the tick runs in a thread of its own. A deadlock shows as a test that doesn't
// end; a missing lock shows under the thread sanitizer, and mostly as a failed assertion before that.
//
// Each user prints a seed. CORVANE_SEED in the environment brings the same user back, and CORVANE_ROUNDS lets him work
// for longer.
#pragma once

#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "tests/Core/ShowRules.h"
#include "tests/main/PrivateNetwork.h"
#include "tests/widgets/MouseHelp.h"
#include "window/ShowDocument.h"

#include <QAction>
#include <QContextMenuEvent>
#include <QMenu>
#include <QMenuBar>
#include <QPointer>
#include <QProgressDialog>
#include <QSet>
#include <QTest>
#include <QTimer>
#include <QUdpSocket>
#include <QUndoStack>

#include <atomic>
#include <iostream>
#include <random>
#include <thread>
#include <utility>

class RandomUser
{
public:
    RandomUser()
    {
        std::cout << "CORVANE_SEED=" << seed_ << std::endl;
        QORVTimerLocker::setNeeded(true);
        QObject::connect(&closer_, &QTimer::timeout, [this] { answer(); });
        closer_.start(10);
        QObject::connect(theApp(), &ORV::showAboutToChange, &closer_, [this] { seen_ = {}; });
        // A file that was opened or saved.
        const auto* document = theApp()->mainWindow()->asWidget()->findChild<ShowDocument*>();
        QObject::connect(document, &ShowDocument::titleChanged, &closer_, [this] { seen_.unmodifiedFile.clear(); });
        app_.bind(QHostAddress::LocalHost);
    }
    ~RandomUser()
    {
        done_ = true;
        playback_.join();
        QORVTimerLocker::setNeeded(false);
    }

    static int rounds(int usual)
    {
        const int wanted = qEnvironmentVariableIntValue("CORVANE_ROUNDS");
        return wanted > 0 ? wanted : usual;
    }
    int below(int limit) { return int(random_() % qMax(limit, 1)); }
    QPoint pointIn(const QWidget& widget) { return {below(widget.width()), below(widget.height())}; }

    // Does something between two ticks. The sanitizer sees no order in this waiting, so whatever the step touches
    // without the playback mutex races with one of the two.
    void act(const std::function<void()>& step)
    {
        awaitTick();
        mayBeAsBefore_ = mayBeAsBefore_ || theApp()->isLearning();
        step();
        awaitTick();
    }

    void triggerOneOf(const QList<QAction*>& actions)
    {
        QAction* chosen = actions.at(below(actions.size()));
        if (chosen->isEnabled()) act([chosen] { chosen->trigger(); });
    }

    void typeOneOf(QWidget& widget, const QList<Qt::Key>& keys)
    {
        act([&] { QTest::keyClick(&widget, keys.at(below(keys.size()))); });
    }

    // Holds a key of the show and moves the mouse: a lamp's key opens a pad, a channel's key turns the mouse into a
    // fader.
    void playKey(const QWidget& window, const QList<Qt::Key>& keys)
    {
        const Qt::Key key = keys.at(below(keys.size()));
        act([&] { QTest::keyPress(window.windowHandle(), key); });
        for (int i = 0; i < 3; ++i) {
            const QPointer<QWidget> mouseGrabber = QWidget::mouseGrabber();
            const QPointer<QWidget> popup = QApplication::activePopupWidget();
            if (QWidget* moved = mouseGrabber ? mouseGrabber : popup)
                act([&] { sendMouse(*moved, i == 0 ? QEvent::MouseButtonPress : QEvent::MouseMove, pointIn(*moved)); });
        }
        act([&] { QTest::keyRelease(window.windowHandle(), key); });
        mayBeAsBefore_ = true;
    }

    void clickOrDrag(const QPointer<QWidget>& widget, QPoint point)
    {
        for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseMove, QEvent::MouseButtonRelease}) {
            if (widget) act([&] { sendMouse(*widget, type, point); });
            if (below(2)) point += QPoint(below(120) - 60, below(120) - 60);
        }
    }

    // Chooses any entry of the menu that opens there, if one does. Most of them are commands to learn.
    void useMenu(const QPointer<QWidget>& widget, const QPoint& point)
    {
        act([&] { sendMouse(*widget, QEvent::MouseButtonPress, point, Qt::RightButton); });
        if (!widget) return;
        QContextMenuEvent menu(QContextMenuEvent::Mouse, point, widget->mapToGlobal(point));
        act([&] { QApplication::sendEvent(widget, &menu); });
        if (widget) act([&] { sendMouse(*widget, QEvent::MouseButtonRelease, point, Qt::RightButton); });
    }

    // Works a picker or list that has popped up, or closes it. False if there is none.
    bool usePopup()
    {
        const QPointer<QWidget> popup = QApplication::activePopupWidget();
        if (!popup) return false;
        const QPoint at = pointIn(*popup);
        QWidget* child = popup->childAt(at);
        if (below(4) == 0)
            act([&] { popup->close(); });
        else
            clickOrDrag(child ? child : popup.data(), child ? child->mapFrom(popup, at) : at);
        return true;
    }

    // One of few controls, so that the learned ones are among them.
    void moveMidiControl()
    {
        CControlMessage message;
        message.setMidiBytes(below(3) ? 0xB0 : 0x90, below(4), below(128));
        std::thread([&message] { theApp()->eRemoteMsgReceived(message); }).join();
        act([] { QCoreApplication::processEvents(); });
    }
    void touchApp()
    {
        // It would reach another test, or the user's own program.
        if (!hasPrivateNetwork()) return;
        const auto number = [this](int limit) { return QByteArray::number(below(limit)); };
        const std::pair<const char*, QByteArray> elements[] = {{"sld", number(256)},
                                                               {"btn", number(2)},
                                                               {"cw", number(360) + ',' + number(256) + ",255"},
                                                               {"pt", number(256) + ',' + number(256)}};
        const auto& [type, value] = elements[below(4)];
        const char* event = QList{"down", "move", "up"}.at(below(3));
        send("action=update_element&id=" + number(2) + "&value=" + value + "&type=" + type + "&event=" + event);
        // The server takes one after the other.
        send("action=discover");
        while (!receive().startsWith("action=alive")) {
        }
        act([] { QCoreApplication::processEvents(); });
    }

    // What holds after every action, once it is recorded. If the action was on a fader, no other level has changed.
    void checkRules(const QSet<int>* touchedChannels = nullptr)
    {
        const QORVTimerLocker locker("RandomUser::checkRules ");
        const CORVShow& show = *theApp()->currentShow();
        ShowRules::expectAll(show);

        std::map<const CORVStep*, CDmxUniverses> steps;
        for (const CORVScene* scene : show.GetScenes())
            for (const CORVStep* step : scene->GetSteps())
                steps.emplace(step, step->GetDmxData());
        for (const auto& [step, levels] : seen_.steps)
            for (int i = 1; touchedChannels && steps.count(step) && i <= CDmxAddr::kChannelsPerUniverse; ++i)
                EXPECT_TRUE(touchedChannels->contains(i) ||
                            levels.GetValue(CDmxAddr(i)) == steps.at(step).GetValue(CDmxAddr(i)))
                    << "channel " << i;
        seen_.steps = std::move(steps);

        QByteArray file;
        show.SaveFile(file);
        const bool isModified = theApp()->mainWindow()->asWidget()->isWindowModified();
        if (!isModified && seen_.unmodifiedFile.isEmpty()) seen_.unmodifiedFile = file;
        if (!isModified) {
            EXPECT_EQ(file.toStdString(), seen_.unmodifiedFile.toStdString()) << "a change was missed";
        }
        if (file == seen_.file) {
            // Whoever learns the command that he has counts as changed, and a level that was moved there and back.
            EXPECT_LE(isModified, seen_.isModified || mayBeAsBefore_) << "nothing has changed";
        } else {
            ShowRules::expectSameAfterOpening(show, file);
        }
        seen_.file = file;
        seen_.isModified = isModified;
        mayBeAsBefore_ = false;
    }

    // In place of the check, where the rules don't hold for a while: the next one compares with nothing.
    void skipRules() { seen_.file.clear(); }

    // Undo to the start and redo to the end give the same show.
    void goBackAndForth()
    {
        const auto file = [] {
            const QORVTimerLocker locker("RandomUser::goBackAndForth ");
            QByteArray file;
            theApp()->currentShow()->SaveFile(file);
            return file.toStdString();
        };
        QUndoStack& stack = *theApp()->undoStack();
        const int index = stack.index();
        const std::string before = file();
        act([&] { stack.setIndex(0); });
        act([&] { stack.setIndex(index); });
        EXPECT_EQ(file(), before);
    }

private:
    // Of the present show, after the last action.
    struct Seen
    {
        QByteArray file;
        QByteArray unmodifiedFile;
        bool isModified = false;
        std::map<const CORVStep*, CDmxUniverses> steps;
    };

    // Menus and dialogs wait for an answer in event loops of their own.
    void answer()
    {
        if (auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget())) return choose(*menu);
        QWidget* dialog = QApplication::activeModalWidget();
        // "Waiting command" lets the user go on, also with something else.
        const bool isWaiting = theApp()->isLearning() && qobject_cast<QProgressDialog*>(dialog);
        // A test that expects the dialog answers it first.
        const bool isNew = std::exchange(dialog_, dialog) != dialog;
        if (dialog && !isWaiting && !isNew) QTest::keyClick(dialog, Qt::Key_Escape);
    }
    void choose(QMenu& menu)
    {
        QAction* chosen = menu.actions().value(below(menu.actions().size()));
        const bool isOfWindow = qobject_cast<QMenuBar*>(menu.parentWidget()); // has its turn in triggerOneOf
        if (!chosen || !chosen->isEnabled() || chosen->isSeparator() || isOfWindow) return void(menu.close());
        menu.setActiveAction(chosen);
        // What it does may ask something, and a timer doesn't run twice at once.
        if (!chosen->menu()) QTimer::singleShot(0, &menu, [&menu] { QTest::keyClick(&menu, Qt::Key_Return); });
    }

    void send(const QByteArray& text) { app_.writeDatagram(text, QHostAddress::LocalHost, kRemotePort); }
    QByteArray receive()
    {
        if (!app_.hasPendingDatagrams()) app_.waitForReadyRead();
        QByteArray text(1000, 0);
        text.truncate(int(app_.readDatagram(text.data(), text.size())));
        return text;
    }

    static void pause() { std::this_thread::sleep_for(std::chrono::microseconds(300)); }

    void play()
    {
        for (; !done_; pause()) {
            const QORVTimerLocker locker("RandomUser::play ");
            theApp()->processTask();
            ticks_.fetch_add(1, std::memory_order_relaxed);
        }
    }

    void awaitTick() const
    {
        const int before = ticks_.load(std::memory_order_relaxed);
        while (ticks_.load(std::memory_order_relaxed) == before)
            pause();
    }

    static constexpr quint16 kRemotePort = 4003;

    Seen seen_;
    bool mayBeAsBefore_ = false; // what was changed since the last check
    const unsigned seed_ = unsigned(qEnvironmentVariableIntValue("CORVANE_SEED"));
    std::mt19937 random_{seed_};
    QTimer closer_;
    QPointer<QWidget> dialog_; // that was open when closer_ looked last
    QUdpSocket app_;
    std::atomic<bool> done_{false};
    std::atomic<int> ticks_{0};
    std::thread playback_{&RandomUser::play, this};
};
