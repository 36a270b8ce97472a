#pragma once

#include "runtime/VAK_Object.h"
#include "runtime/threads/VAK_WaitCondition.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

// The operating system's id of the calling thread.
uint32_t callingThreadID();

// A thread of the hardware library: a derived class gives the body. The body polls isStopRequested, sleeps with
// sleepInterruptible, and lets pass what it does not know how to catch, since a kill unwinds the thread like an
// exception. A derived class calls stop in its own destructor: when the base's runs, the members that the body uses are
// gone. No thread destroys its own object.
class VAK_Thread : public virtual VAK_Object
{
public:
    explicit VAK_Thread(std::string name = {});
    ~VAK_Thread() override;
    VAK_Thread(const VAK_Thread&) = delete;
    VAK_Thread& operator=(const VAK_Thread&) = delete;

    // Joins an earlier run, then starts the body anew.
    bool start();
    // Joins: true when the thread has ended or never started, false with VAK_TimeOut when the time ran out and
    // VAK_InternalError on the thread itself. -1 waits without limit.
    bool wait(int milliseconds = -1);
    bool wait(bool) = delete;
    // Asks the thread to end, joins it, and kills it when it has not ended in time. On the thread itself it only asks.
    void stop(int milliseconds = StopTime);
    // Asks the thread to end, and ends its sleepInterruptible.
    void requestStop();
    // Ends the thread at its next wait, without runFinished, and returns when it has ended; its lockers unlock. A last
    // resort.
    bool kill();

    bool isStopRequested() const { return stopRequested; }
    // True while run is at work.
    bool isRunning() const { return running; }
    // True once start was called.
    bool isLaunched() const { return launched; }
    bool isCurrentThread() const;
    // The system's id of the thread last started, 0 before.
    uint32_t getID() const { return id; }
    const std::string& getName() const { return name; }

    // Ends the thread's sleepInterruptible; when it does not sleep, nothing is remembered.
    bool wakeUp();

    static bool sleep(int milliseconds);
    static unsigned getProcessorCount();

protected:
    virtual intptr_t run() { return 0; }
    // Called on the thread with run's result.
    virtual void runFinished(intptr_t) {}

    // For the body: true when the time ran out, false when woken or asked to stop.
    bool sleepInterruptible(int milliseconds);

private:
    static constexpr int StopTime = 120000;
    struct Handle;

    static void* staticStart(void* thread);
    bool join(int milliseconds);

    const std::string name;
    std::atomic<bool> stopRequested{false};
    std::atomic<bool> running{false};
    std::atomic<bool> launched{false};
    std::atomic<uint32_t> id{0};
    std::unique_ptr<Handle> handle;

    VAK_Mutex wakeUpMutex;
    bool woken = false;
    VAK_WaitCondition wakeUpCondition;
};
