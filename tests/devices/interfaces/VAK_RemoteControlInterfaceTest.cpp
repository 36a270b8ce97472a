#include "devices/interfaces/VAK_RemoteControlInterface.h"

#include <memory>

#include <gtest/gtest.h>

namespace {

class Keypad : public VAK_RemoteControlInterface
{
public:
    std::vector<std::string> getVariableNames() const override { return {"SceneNumber"}; }
    std::vector<std::string> getKeyNames() const override { return {"Next"}; }
    std::set<int> getKeyEvents(const std::string&) const override { return {1}; }
    bool sendEvent(const std::string&, std::uint8_t, int) override { return isActive(); }
    bool readFile(const std::string&, std::vector<std::uint8_t>&) override { return isActive(); }
    bool sendCommand(int, int, int, int, int) override { return isActive(); }
    using VAK_RemoteControlInterface::notifyIntValue;
};

struct Log : VAK_RemoteControlInterface::StateListener
{
    void textValueChanged(const std::string& name, const std::string& text) override { heard += name + text + " "; }
    void intValueChanged(const std::string& name, int value) override { heard += name + std::to_string(value) + " "; }
    void stopped(int errorCode) override { heard += "stopped" + std::to_string(errorCode) + " "; }
    std::string heard;
};

} // namespace

TEST(RemoteControl, ListenersHearOfEachEndOnce)
{
    Log log;
    auto keypad = std::make_unique<Keypad>();
    keypad->addStateListener(&log);
    keypad->stop(0);
    EXPECT_EQ(log.heard, "") << "it was not active";
    ASSERT_TRUE(keypad->start());
    keypad->notifyIntValue("SceneNumber", 4);
    keypad->stop(6);
    keypad->stop(0);
    ASSERT_TRUE(keypad->start());
    keypad.reset();
    EXPECT_EQ(log.heard, "SceneNumber4 stopped6 stopped0 ");
}
