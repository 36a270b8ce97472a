#pragma once

#include "StandAlone/show/VAK_TimeTrigger.h"
#include "runtime/VAK_WString.h"

#include <iosfwd>

class VAK_Show;

// A scene of a stand-alone show, computed or sampled: how the interface starts it and what follows it, and its levels
// at any moment. Owned by its show, and used by one thread at a time as the show is.
class VAK_Scene : public VAK_Object
{
public:
    ~VAK_Scene() override;

    const VAK_Show& show() const { return owner; }
    unsigned channelCount() const;

    // How often the scene plays; 0 for ever.
    virtual std::uint8_t loopCount() const { return loops; }
    void setLoopCount(std::uint8_t count) { loops = count; }
    // The scene that follows the loops; 0 for none.
    virtual std::uint16_t nextScene() const { return next; }
    void setNextScene(std::uint16_t number) { next = number; }
    // Bits 0 and 1 of the scene's parameter byte.
    virtual bool flag0() const { return option0; }
    void setFlag0(bool value) { option0 = value; }
    virtual bool flag1() const { return option1; }
    void setFlag1(bool value) { option1 = value; }
    // The input port that starts the scene; 0 for none.
    virtual std::uint8_t port() const { return startPort; }
    void setPort(std::uint8_t port) { startPort = port; }
    virtual VAK_WString name() const { return sceneName; }
    void setName(const VAK_WString& name) { sceneName = name; }
    // The scene's picture, a BMP file; null for none.
    virtual std::istream* userData() const { return picture.get(); }
    void setUserData(std::unique_ptr<std::istream> data);

    // Null triggers are ignored; a trigger that leaves the list goes back to the caller.
    virtual std::size_t timeTriggerCount() const { return timeTriggers.size(); }
    virtual VAK_TimeTrigger* timeTrigger(std::size_t index) const { return timeTriggers[index].get(); }
    void addTimeTrigger(std::unique_ptr<VAK_TimeTrigger> trigger);
    std::unique_ptr<VAK_TimeTrigger> setTimeTrigger(std::size_t index, std::unique_ptr<VAK_TimeTrigger> trigger);
    std::unique_ptr<VAK_TimeTrigger> removeTimeTrigger(std::size_t index);

    // Deletes the content; name, port and chaining stay.
    virtual void clear();

    virtual bool hasSteps() const = 0;
    virtual std::size_t byteSize() const = 0;
    // Of one pass, in milliseconds.
    virtual std::uint64_t duration() const = 0;
    // Levels at a time since the scene started. A subclass overrides one of the two at least. The buffer has room for
    // channelCount levels, and that number is returned.
    virtual std::uint8_t getValueAt(unsigned channel, std::uint64_t milliseconds) const;
    virtual unsigned getValuesAt(std::uint8_t* levels, std::uint64_t milliseconds) const;

protected:
    VAK_Scene(std::string className, const VAK_Show& show);

private:
    const VAK_Show& owner;
    std::uint8_t loops = 0;
    std::uint16_t next = 0;
    bool option0 = false;
    bool option1 = false;
    std::uint8_t startPort = 0;
    VAK_WString sceneName;
    std::unique_ptr<std::istream> picture;
    std::vector<std::unique_ptr<VAK_TimeTrigger>> timeTriggers;
};
