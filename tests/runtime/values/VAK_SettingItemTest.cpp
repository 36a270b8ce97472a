/*
 * Drives one setting item between a device that stores values by id and a listener that expects
 * exact calls. A set value goes to the device and is announced to the listener, and the flag of
 * setValue decides whether an unchanged value is passed over. Changes of range, state and choices
 * are announced without a write being checked.
 */
#include "runtime/values/VAK_SettingItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>

namespace {

using testing::_;

class Device : public VAK_SettingItemChanger
{
public:
    void readItemValue(int id, VAK_Variant* value) override
    {
        // An unknown id leaves the value untouched, which is how an item without a stored value
        // stays invalid.
        if (values.count(id) != 0) *value = values[id];
    }
    void writeItemValue(int id, const VAK_Variant& value) override
    {
        values[id] = value;
        ++writes;
    }

    std::map<int, VAK_Variant> values;
    int writes = 0;
};

class Listener : public VAK_SettingItem::Listener
{
public:
    MOCK_METHOD(void, valueChanged, (VAK_SettingItem*, const VAK_Variant&), (override));
    MOCK_METHOD(void, rangeChanged, (VAK_SettingItem*, const VAK_Variant&, const VAK_Variant&), (override));
    MOCK_METHOD(void, enabledChanged, (VAK_SettingItem*, bool), (override));
    MOCK_METHOD(void, choicesChanged, (VAK_SettingItem*, const std::vector<VAK_Variant>&), (override));
    MOCK_METHOD(void, itemRemoved, (VAK_SettingItem*), (override));
};

class VAK_SettingItemTest : public testing::Test
{
protected:
    void SetUp() override { item.addListener(&listener); }

    Device device;
    // Strict, so a call that no test has announced is a failure; this is what proves that repeated
    // settings stay silent.
    testing::StrictMock<Listener> listener;
    // Declared last, so it is destroyed before the device and the listener it points to.
    VAK_SettingItem item{2, &device, "RTC", "Time Zone", "min", VAK_VariantType::Int, -720, 720};
};

TEST_F(VAK_SettingItemTest, AnnouncesAndWritesOnlyWhatIsNewWhenAsked)
{
    EXPECT_FALSE(item.getValue().isValid());
    EXPECT_CALL(listener, valueChanged(&item, VAK_Variant(60))).Times(2);
    // With true, only a new value counts: the first call announces and writes, the second does
    // neither. The third passes false and does both again, which makes two announcements and two
    // writes.
    item.setValue(60, true);
    item.setValue(60, true);
    EXPECT_EQ(device.writes, 1);
    item.setValue(60, false);
    EXPECT_EQ(device.writes, 2);
    EXPECT_EQ(item.getValue(), VAK_Variant(60));
}

TEST_F(VAK_SettingItemTest, HandsValuesOutsideItsRangeToTheDevice)
{
    EXPECT_CALL(listener, valueChanged);
    // 9999 lies above the maximum of 720 and is neither cut to it nor refused.
    item.setValue(9999, true);
    EXPECT_EQ(device.values[2], VAK_Variant(9999));
}

TEST_F(VAK_SettingItemTest, AnnouncesItsDescriptionOnceForEachChange)
{
    const std::vector<VAK_Variant> choices{"Scene 1", "Scene 2"};
    EXPECT_CALL(listener, rangeChanged(&item, VAK_Variant(-60), VAK_Variant(720)));
    EXPECT_CALL(listener, enabledChanged(&item, false));
    EXPECT_CALL(listener, choicesChanged(&item, choices));
    // The second round repeats every value and must announce nothing. The maximum is 720 from the
    // start, so even in the first round the range changes just once, by its minimum.
    for (int time = 0; time < 2; ++time) {
        item.setMinimum(-60);
        item.setMaximum(720);
        item.setEnabled(false);
        item.setChoices(choices);
    }
    EXPECT_TRUE(item.hasRange());
    EXPECT_FALSE(item.hasChoices());
}

} // namespace
