// The playback clock: a thread of its own that runs one tick every 40 ms, with the playback mutex held. It starts
// ticking when it is made; after its end no tick runs.
#pragma once

#include <QThread>

#include <condition_variable>
#include <functional>
#include <mutex>

class QORVTimer
{
public:
    static constexpr int kTickMilliseconds = 40;

    explicit QORVTimer(std::function<void()> tick);
    ~QORVTimer();
    QORVTimer(const QORVTimer&) = delete;
    QORVTimer& operator=(const QORVTimer&) = delete;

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

    std::function<void()> tick_;
    std::mutex stopMutex_;
    std::condition_variable stopped_;
    bool stop_ = false;
    MainThread thread_;
};
