#pragma once

#include "runtime/VAK_Listener.h"
#include "runtime/threads/VAK_Mutex.h"

#include <functional>
#include <list>
#include <type_traits>

// The listeners of one kind of event, called in order of registration on the thread on which the event happens, with
// the manager's mutex held. From inside its call a listener may add and remove listeners, itself included, and may
// cause further notifications of the same manager. The manager lives in the object that announces the event.
template <class T>
class VAK_ListenerManager
{
public:
    VAK_ListenerManager() = default;
    VAK_ListenerManager(const VAK_ListenerManager&) = delete;
    VAK_ListenerManager& operator=(const VAK_ListenerManager&) = delete;

    // A listener added twice is called twice.
    void addListener(T* listener)
    {
        VAK_MutexLocker locker(mutex);
        entries.push_back({listener});
        listener->attached();
    }

    // Removes every entry of the listener; from inside its own call only the entry being called. Once this returns on
    // another thread than the notifying one, the listener is not called any more.
    void removeListener(T* listener)
    {
        VAK_MutexLocker locker(mutex);
        if (running && running->entry->listener == listener) {
            running->entry->removed = true;
            return;
        }
        for (Entry& entry : entries)
            if (entry.listener == listener) entry.removed = true;
        unlinkRemoved();
    }

    bool hasListener(const T* listener)
    {
        VAK_MutexLocker locker(mutex);
        for (const Entry& entry : entries)
            if (entry.listener == listener && !entry.removed) return true;
        return false;
    }

    // Calls a member function of T on every listener. For callbacks that return bool: true when at least one did.
    template <class Callback, class... Arguments>
    auto notify(Callback callback, const Arguments&... arguments)
    {
        constexpr bool returnsBool = std::is_same_v<std::invoke_result_t<Callback, T&, const Arguments&...>, bool>;
        bool result = false;
        VAK_MutexLocker locker(mutex);
        for (Walk walk(*this); walk.entry != entries.end(); ++walk.entry) {
            if (walk.entry->removed) continue;
            if constexpr (returnsBool)
                result |= std::invoke(callback, *walk.entry->listener, arguments...);
            else
                std::invoke(callback, *walk.entry->listener, arguments...);
        }
        if constexpr (returnsBool) return result;
    }

    // For a thread that must not wait for a listener: false while another thread notifies. Unlock after true.
    bool tryLock() { return mutex.tryLock(); }
    void unlock() { mutex.unlock(); }

private:
    struct Entry
    {
        T* listener;
        bool removed = false;
    };

    // One notification in progress. Nested ones form a chain; entries stay linked until the outermost has ended, so
    // that no iteration refers to a removed entry.
    struct Walk
    {
        explicit Walk(VAK_ListenerManager& manager)
            : manager(manager), outer(manager.running), entry(manager.entries.begin())
        {
            manager.running = this;
        }
        ~Walk()
        {
            manager.running = outer;
            manager.unlinkRemoved();
        }
        VAK_ListenerManager& manager;
        Walk* outer;
        typename std::list<Entry>::iterator entry;
    };

    void unlinkRemoved()
    {
        if (!running) entries.remove_if([](const Entry& entry) { return entry.removed; });
    }

    VAK_Mutex mutex;
    std::list<Entry> entries;
    Walk* running = nullptr;
};
