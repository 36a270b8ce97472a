/*
 * Exercises the list of setting items that a KOR device builds on demand. Lookups run
 * onBuildSettings when no items exist, the IfBuilt variants do not, and removal empties the list
 * so that the next lookup builds again. Listeners on the items record each removal, including one
 * made while another thread is inside a notification.
 */
#include "simulators/WaitUntil.h"
#include "tests/devices/kor/SimulatedKorDevice.h"

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace {

// Notes which items were still there when the first one was announced as removed.
class RemovalListener : public VAK_SettingItem::Listener
{
public:
    void valueChanged(VAK_SettingItem*, const VAK_Variant&) override {}
    void rangeChanged(VAK_SettingItem*, const VAK_Variant&, const VAK_Variant&) override {}
    void enabledChanged(VAK_SettingItem*, bool) override {}
    void choicesChanged(VAK_SettingItem*, const std::vector<VAK_Variant>&) override {}
    // Reads the name from the item, so the item must still be alive when its removal is announced.
    void itemRemoved(VAK_SettingItem* item) override { removed.push_back(item->getName()); }

    std::vector<std::string> removed;
};

class VAK_KorSettingsInterfaceTest : public testing::Test
{
protected:
    void add(int id, const std::string& name)
    {
        device.addSettingItem(new VAK_SettingItem(id, &device, "Miscellaneous", name, "", VAK_VariantType::Text));
    }

    // Declared before device and therefore destroyed after it, so items that go with the device
    // can still reach their listener.
    RemovalListener listener;
    SimulatedKorDevice device;
};

TEST_F(VAK_KorSettingsInterfaceTest, BuildsOnFirstUseAndAgainAfterRemoval)
{
    int builds = 0;
    device.onBuildSettings = [&] {
        ++builds;
        add(7, "Name");
        // A lookup from within the builder sees the items added so far and does not start another
        // build; otherwise it would recurse.
        EXPECT_EQ(device.getSettingItemCount(), 1u);
        add(3, "Name");
    };
    EXPECT_EQ(device.getSettingItemCountIfBuilt(), 0u);
    EXPECT_EQ(device.getSettingItemIfBuilt(0), nullptr);
    EXPECT_EQ(device.getSettingItemCount(), 2u);
    EXPECT_EQ(device.getSettingItemCountIfBuilt(), 2u);
    EXPECT_EQ(device.getSettingItemById(8), nullptr);
    // Both items bear this name; the one found is the second added, with id 3.
    EXPECT_EQ(device.getSettingItemByName("Name")->getId(), 3);
    EXPECT_EQ(builds, 1);

    for (std::size_t index = 0; index < 2; ++index)
        device.getSettingItem(index)->addListener(&listener);
    device.removeAllSettingItems();
    EXPECT_EQ(listener.removed.size(), 2u);
    // The count finds the list empty and builds it anew, hence two builds in all.
    EXPECT_EQ(device.getSettingItemCount(), 2u);
    EXPECT_EQ(builds, 2);
}

TEST_F(VAK_KorSettingsInterfaceTest, KeepsBothItemsOfOneIdAndFindsTheLater)
{
    add(5, "First");
    add(5, "Second");
    EXPECT_EQ(device.getSettingItemCount(), 2u);
    EXPECT_EQ(device.getSettingItemById(5)->getName(), "Second");
}

// A settings window that stores each change at once, on a device that another thread reopens.
TEST_F(VAK_KorSettingsInterfaceTest, RemovalDoesNotWaitForAListenerThatWaitsForTheDevice)
{
    class Committer : public RemovalListener
    {
    public:
        explicit Committer(VAK_Device& device) : device(device) {}
        void valueChanged(VAK_SettingItem*, const VAK_Variant&) override
        {
            // Set before the lock is requested: the test's thread holds the device, so a flag set
            // afterwards would never be seen while it waits.
            called = true;
            VAK_MutexLocker locker(device);
        }
        VAK_Device& device;
        std::atomic<bool> called{false};
    } committer(device);
    add(0, "Name");
    VAK_SettingItem* item = device.getSettingItem(0);
    item->addListener(&committer);

    std::thread window;
    {
        // Taken before the thread starts, so that its listener is sure to block on the device. If
        // removal waited for the running notification, each thread would wait for the other for
        // ever.
        VAK_MutexLocker locker(device);
        window = std::thread([&] { item->notifyValueChanged("HALL"); });
        EXPECT_TRUE(waitUntil([&] { return committer.called.load(); }));
        device.removeAllSettingItems();
    }
    // Joined only after the locker's scope has ended, since the listener needs the device to
    // finish.
    window.join();
    EXPECT_EQ(committer.removed, std::vector<std::string>{"Name"});
}

TEST_F(VAK_KorSettingsInterfaceTest, DestroyedDeviceLosesItsItems)
{
    add(0, "Name");
    device.getSettingItem(0)->addListener(&listener);
    // The change of state alone removes the items and announces it.
    device.setState(VAK_Device::Destroyed);
    EXPECT_EQ(listener.removed, std::vector<std::string>{"Name"});
}

} // namespace
