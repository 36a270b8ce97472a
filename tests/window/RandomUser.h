// Somebody who clicks, drags and types at random and cancels every dialog, while a thread of its own runs the tick. A
// deadlock shows as a test that doesn't end; a missing lock shows under the thread sanitizer. CORVANE_SEED in the
// environment gives another user.
#pragma once

#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "tests/Core/ShowRules.h"
#include "tests/widgets/MouseHelp.h"

#include <QAction>
#include <QPointer>
#include <QSet>
#include <QTest>
#include <QTimer>
#include <QUndoStack>

#include <atomic>
#include <random>
#include <thread>

class RandomUser
{
public:
    RandomUser()
    {
        QObject::connect(&closer_, &QTimer::timeout, [] {
            if (QWidget* open = QApplication::activePopupWidget()) open->close();
            if (QWidget* open = QApplication::activeModalWidget()) QTest::keyClick(open, Qt::Key_Escape);
        });
        closer_.start(10);
        QObject::connect(theApp(), &ORV::showAboutToChange, &closer_, [this] { seen_ = {}; });
    }
    ~RandomUser()
    {
        done_ = true;
        playback_.join();
    }

    int below(int limit) { return int(random_() % qMax(limit, 1)); }
    QPoint pointIn(const QWidget& widget) { return {below(widget.width()), below(widget.height())}; }

    // Does something between two ticks. The sanitizer sees no order in this waiting, so whatever the step touches
    // without the playback mutex races with one of the two.
    void act(const std::function<void()>& step)
    {
        awaitTick();
        step();
        awaitTick();
    }

    void triggerOneOf(const QList<QAction*>& actions)
    {
        QAction* chosen = actions.at(below(actions.size()));
        if (chosen->isEnabled() && !chosen->text().startsWith("Learn")) act([chosen] { chosen->trigger(); });
    }

    void typeOneOf(QWidget& widget, const QList<Qt::Key>& keys)
    {
        act([&] { QTest::keyClick(&widget, keys.at(below(keys.size()))); });
    }

    void clickOrDrag(const QPointer<QWidget>& widget, QPoint point)
    {
        for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseMove, QEvent::MouseButtonRelease}) {
            if (widget) act([&] { sendMouse(*widget, type, point); });
            if (below(2)) point += QPoint(below(120) - 60, below(120) - 60);
        }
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
            EXPECT_LE(isModified, seen_.isModified) << "nothing has changed";
        } else {
            ShowRules::expectSameAfterOpening(show, file);
        }
        seen_.file = file;
        seen_.isModified = isModified;
    }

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

    Seen seen_;
    std::mt19937 random_{unsigned(qEnvironmentVariableIntValue("CORVANE_SEED"))};
    QTimer closer_;
    std::atomic<bool> done_{false};
    std::atomic<int> ticks_{0};
    std::thread playback_{&RandomUser::play, this};
};
