#pragma once

#include "runtime/VAK_Listener.h"
#include "runtime/threads/VAK_ReadWriteLock.h"

#include <cstdint>
#include <ostream>
#include <string>
#include <vector>

// Root of the hardware library's classes, mostly as a virtual base. An object knows its class name, owns child objects,
// writes the library's log lines, and tells process-wide listeners when it is destroyed.
class VAK_Object
{
public:
    // Hears of every object that is destroyed, on the thread that destroys it. What made the object is gone by then:
    // the pointer only tells which one it was.
    class DetoyedObjectListener : public VAK_Listener
    {
    public:
        virtual ~DetoyedObjectListener() = default;
        virtual void onObjectDestroyed(VAK_Object* object) = 0;
    };

    // The most derived class passes its own name.
    explicit VAK_Object(std::string className);
    // Copies take the name and the log switches; children stay with the object that owns them.
    VAK_Object(const VAK_Object& other);
    VAK_Object& operator=(const VAK_Object& other);
    virtual ~VAK_Object();

    virtual std::string getClassName() const;

    // The object owns its children and deletes them in order with itself.
    void addChild(VAK_Object* child);
    // Deletes the child; nothing when it is not one.
    void deleteChild(VAK_Object* child);
    // Gives the child back to the caller.
    void removeChild(VAK_Object* child);
    void deleteAllChildren();

    // The code and text of the calling thread's last failure. Read them before the next call of the library.
    static int32_t getLastError();
    static std::string getLastErrorText();

    // Log lines, discarded until the host program sets a stream. Message texts begin with "[Class::operation]".
    void logError(const std::string& message) const;
    void logWarning(const std::string& message) const;
    void logInfo(const std::string& message) const;

    // What an object logs; by default only errors.
    void setLogSwitches(bool errors, bool warnings, bool infos);

    // The process-wide stream of a level while the object's switch for it is on, else one that discards everything.
    std::ostream& errorStream() const;
    std::ostream& warningStream() const;
    std::ostream& infoStream() const;

    // The streams stay the caller's and must outlive their use; null discards. Set them before threads start.
    static void setErrorStream(std::ostream* stream);
    static void setWarningStream(std::ostream* stream);
    static void setInfoStream(std::ostream* stream);

    // The time since the process started, as "[hh:mm:ss:mmm]".
    static std::string getTimeStamp();
    static std::string getTimeStamp(uint64_t milliseconds);

    static void addDestroyedObjectListener(DetoyedObjectListener* listener);
    static void removeDestroyedObjectListener(DetoyedObjectListener* listener);

private:
    bool errorSwitch = true;
    bool warningSwitch = false;
    bool infoSwitch = false;
    std::string className;
    VAK_ReadWriteLock childrenLock;
    std::vector<VAK_Object*> children;
};

// The error stream for static functions, which have no object.
std::ostream& errorLog();
