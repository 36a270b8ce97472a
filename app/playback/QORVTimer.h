// The playback clock: a thread of its own that runs one tick every 40 ms, with the playback mutex held. It starts
// ticking when it is made; after its end no tick runs. Owned by main().
#pragma once

#include <QThread>

#include <chrono>
#include <condition_variable>
#include <functional>
#include <mutex>

class QORVTimer
{
public:
    using Clock = std::chrono::steady_clock;

    explicit QORVTimer(std::function<void()> tick);
    ~QORVTimer();
    QORVTimer(const QORVTimer&) = delete;
    QORVTimer& operator=(const QORVTimer&) = delete;

    // Gives the calling thread the priority of the playback.
    static void raisePriority();
    // When the next tick is due after one that was due and done at these moments.
    static Clock::time_point nextTick(Clock::time_point due, Clock::time_point done);

private:
    class MainThread : public QThread
    {
    public:
        explicit MainThread(QORVTimer& clock) : clock_(clock) {}

    private:
        void run() override;
        QORVTimer& clock_;
    };

    void processTask();
    // Waits until the moment; true as soon as the clock is to end.
    bool isStoppedBefore(Clock::time_point moment);

    std::function<void()> tick_;
    std::mutex stopMutex_;
    std::condition_variable stopped_;
    bool stop_ = false;
    MainThread thread_;
};
