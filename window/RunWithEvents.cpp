#include "window/RunWithEvents.h"

#include <QThread>

#include <memory>

void runWithEvents(const std::function<void()>& work, QEventLoop::ProcessEventsFlags flags)
{
    QEventLoop loop;
    const std::unique_ptr<QThread> thread(QThread::create(work));
    QObject::connect(thread.get(), &QThread::finished, &loop, &QEventLoop::quit, Qt::QueuedConnection);
    thread->start();
    loop.exec(flags);
    thread->wait(); // the loop also ends when the program is told to quit
}
