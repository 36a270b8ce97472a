#pragma once

#include <mutex>

// A lock that the thread holding it may take again; it unlocks as many times as it locked.
// Buses, devices and shared lists are their own VAK_Mutex.
class VAK_Mutex
{
public:
    VAK_Mutex() = default;
    virtual ~VAK_Mutex() = default;
    VAK_Mutex(const VAK_Mutex&) = delete;
    VAK_Mutex& operator=(const VAK_Mutex&) = delete;

    void lock() { mutex.lock(); }
    void unlock() { mutex.unlock(); }
    // True when the lock was free or is already held by the calling thread.
    bool tryLock() { return mutex.try_lock(); }

private:
    std::recursive_mutex mutex;
};

// Holds a mutex for a scope; a null pointer holds nothing. It also unlocks when the thread is killed.
class VAK_MutexLocker
{
public:
    explicit VAK_MutexLocker(VAK_Mutex* mutex) : mutex(mutex)
    {
        if (mutex) mutex->lock();
    }
    explicit VAK_MutexLocker(VAK_Mutex& mutex) : VAK_MutexLocker(&mutex) {}
    ~VAK_MutexLocker()
    {
        if (mutex) mutex->unlock();
    }
    VAK_MutexLocker(const VAK_MutexLocker&) = delete;
    VAK_MutexLocker& operator=(const VAK_MutexLocker&) = delete;

private:
    VAK_Mutex* mutex;
};
