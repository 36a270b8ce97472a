#include "runtime/VAK_Object.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_ListenerManager.h"
#include "runtime/VAK_NullOStream.h"
#include "runtime/VAK_System.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <utility>

namespace {

std::atomic<std::ostream*> errorOutput{nullptr};
std::atomic<std::ostream*> warningOutput{nullptr};
std::atomic<std::ostream*> infoOutput{nullptr};

std::ostream& streamOf(const std::atomic<std::ostream*>& output, bool enabled)
{
    std::ostream* stream = enabled ? output.load() : nullptr;
    return stream ? *stream : VAK_NullOStream::instance();
}

using DestroyedObjectListeners = VAK_ListenerManager<VAK_Object::DetoyedObjectListener>;

DestroyedObjectListeners& destroyedObjectListeners()
{
    static auto* listeners = new DestroyedObjectListeners; // outlives every object
    return *listeners;
}

} // namespace

VAK_Object::VAK_Object(std::string className) : className(std::move(className)) {}

VAK_Object::VAK_Object(const VAK_Object& other)
    : errorSwitch(other.errorSwitch), warningSwitch(other.warningSwitch), infoSwitch(other.infoSwitch),
      className(other.className)
{
}

VAK_Object& VAK_Object::operator=(const VAK_Object& other)
{
    errorSwitch = other.errorSwitch;
    warningSwitch = other.warningSwitch;
    infoSwitch = other.infoSwitch;
    className = other.className;
    return *this;
}

VAK_Object::~VAK_Object()
{
    destroyedObjectListeners().notify(&DetoyedObjectListener::onObjectDestroyed, this);
    deleteAllChildren();
}

std::string VAK_Object::getClassName() const
{
    return className;
}

void VAK_Object::addChild(VAK_Object* child)
{
    VAK_RWLLocker locker(childrenLock, VAK_RWLLocker::Write);
    children.push_back(child);
}

void VAK_Object::deleteChild(VAK_Object* child)
{
    {
        VAK_RWLLocker locker(childrenLock, VAK_RWLLocker::Write);
        const auto found = std::find(children.begin(), children.end(), child);
        if (found == children.end()) return;
        children.erase(found);
    }
    delete child;
}

void VAK_Object::removeChild(VAK_Object* child)
{
    VAK_RWLLocker locker(childrenLock, VAK_RWLLocker::Write);
    children.erase(std::remove(children.begin(), children.end(), child), children.end());
}

void VAK_Object::deleteAllChildren()
{
    // One by one, each off the list first: a child's end may remove others.
    while (true) {
        VAK_Object* child = nullptr;
        {
            VAK_RWLLocker locker(childrenLock, VAK_RWLLocker::Write);
            if (children.empty()) return;
            child = children.front();
            children.erase(children.begin());
        }
        delete child;
    }
}

int32_t VAK_Object::getLastError()
{
    return lastError();
}

std::string VAK_Object::getLastErrorText()
{
    return VAK_Error::errorCodeText(lastError());
}

void VAK_Object::logError(const std::string& message) const
{
    if (errorSwitch && errorOutput.load()) errorStream() << getTimeStamp() + "[Erro]" + message << std::endl;
}

void VAK_Object::logWarning(const std::string& message) const
{
    if (warningSwitch && warningOutput.load()) warningStream() << message << std::endl;
}

void VAK_Object::logInfo(const std::string& message) const
{
    if (infoSwitch && infoOutput.load()) infoStream() << message << std::endl;
}

void VAK_Object::setLogSwitches(bool errors, bool warnings, bool infos)
{
    errorSwitch = errors;
    warningSwitch = warnings;
    infoSwitch = infos;
}

std::ostream& VAK_Object::errorStream() const
{
    return streamOf(errorOutput, errorSwitch);
}

std::ostream& VAK_Object::warningStream() const
{
    return streamOf(warningOutput, warningSwitch);
}

std::ostream& VAK_Object::infoStream() const
{
    return streamOf(infoOutput, infoSwitch);
}

void VAK_Object::setErrorStream(std::ostream* stream)
{
    errorOutput = stream;
}

void VAK_Object::setWarningStream(std::ostream* stream)
{
    warningOutput = stream;
}

void VAK_Object::setInfoStream(std::ostream* stream)
{
    infoOutput = stream;
}

std::string VAK_Object::getTimeStamp()
{
    return getTimeStamp(VAK_System::elapsedMilliseconds());
}

std::string VAK_Object::getTimeStamp(uint64_t milliseconds)
{
    const uint64_t seconds = milliseconds / 1000;
    char text[48];
    std::snprintf(text, sizeof text, "[%02llu:%02u:%02u:%03u]", static_cast<unsigned long long>(seconds / 3600),
                  unsigned(seconds / 60 % 60), unsigned(seconds % 60), unsigned(milliseconds % 1000));
    return text;
}

void VAK_Object::addDestroyedObjectListener(DetoyedObjectListener* listener)
{
    destroyedObjectListeners().addListener(listener);
}

void VAK_Object::removeDestroyedObjectListener(DetoyedObjectListener* listener)
{
    destroyedObjectListeners().removeListener(listener);
}

std::ostream& errorLog()
{
    return streamOf(errorOutput, true);
}
