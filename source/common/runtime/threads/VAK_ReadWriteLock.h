#pragma once

#include "runtime/threads/VAK_Mutex.h"

// Guards lists that are read much and changed little. Readers exclude each other as writers do, and the holding thread
// may take the lock again in either way: callers rely on changing a list while they walk it.
class VAK_ReadWriteLock
{
public:
    void lockForRead() { mutex.lock(); }
    void lockForWrite() { mutex.lock(); }
    bool tryLockForRead() { return mutex.tryLock(); }
    bool tryLockForWrite() { return mutex.tryLock(); }
    void unlock() { mutex.unlock(); }

private:
    VAK_Mutex mutex;
};

// Holds a read-write lock for a scope; a null pointer holds nothing.
class VAK_RWLLocker
{
public:
    enum Mode { Read, Write };

    VAK_RWLLocker(VAK_ReadWriteLock* lock, Mode mode) : lock(lock)
    {
        if (!lock) return;
        mode == Write ? lock->lockForWrite() : lock->lockForRead();
    }
    VAK_RWLLocker(VAK_ReadWriteLock& lock, Mode mode) : VAK_RWLLocker(&lock, mode) {}
    ~VAK_RWLLocker()
    {
        if (lock) lock->unlock();
    }
    VAK_RWLLocker(const VAK_RWLLocker&) = delete;
    VAK_RWLLocker& operator=(const VAK_RWLLocker&) = delete;

private:
    VAK_ReadWriteLock* lock;
};
