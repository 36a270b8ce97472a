#include "Core/show/CTimeTrigger.h"

#include <QByteArray>
#include <gtest/gtest.h>

namespace {

QByteArray bytesOf(const CTimeTrigger& trigger)
{
    uchar bytes[CTimeTrigger::kMaxBytes];
    const int length = trigger.ToBytes(bytes);
    return QByteArray(reinterpret_cast<char*>(bytes), length).toHex();
}

TEST(CTimeTrigger, HasATextAndAByteForm)
{
    const struct
    {
        const char* text;
        const char* bytes;
    } cases[] = {{"4,1,0,0,720,1439,10,0,0,0", "4102d0059f000a"},
                 {"4,2,0,0,1110,1439,10,0,0,0", "420456"},
                 {"4,4,0,0,690,1439,10,0,0,1", "4412b2"},
                 {"2,4,201,0,795,1439,10,0,0,0", "2400c90b1b"},
                 {"1,1,501,930,1320,120,30,0,0,0", "1101f503a2052806"
                                                   "18001e"}};
    for (const auto& [text, bytes] : cases) {
        const CTimeTrigger trigger{QString(text)};
        EXPECT_EQ(trigger.ToString(), text);
        EXPECT_EQ(bytesOf(trigger), bytes);
        const QByteArray record = QByteArray::fromHex(bytes);
        const CTimeTrigger readBack(reinterpret_cast<const uchar*>(record.constData()));
        EXPECT_EQ(bytesOf(readBack), bytes);
        EXPECT_EQ(readBack.GetSun(), trigger.GetSun());
    }
    EXPECT_EQ(CTimeTrigger().ToString(), cases[0].text);
}

TEST(CTimeTrigger, ShowsASlotOverMidnightAsTimesOfDay)
{
    CTimeTrigger trigger;
    trigger.SetTime1(22, 0);
    trigger.SetTime2(2, 0);
    uchar bytes[CTimeTrigger::kMaxBytes];
    trigger.ToBytes(bytes);

    const auto [hours, minutes] = CTimeTrigger(bytes).GetTime2();
    EXPECT_EQ(hours, 2);
    EXPECT_EQ(minutes, 0);
}

TEST(CTimeTrigger, CutsTimesToADay)
{
    CTimeTrigger trigger;
    trigger.SetTime1(25, 75);
    EXPECT_EQ(trigger.GetTime1().hours, 23);
    EXPECT_EQ(trigger.GetTime1().minutes, 59);
    trigger.SetTime1(-3, -1);
    EXPECT_EQ(trigger.GetTime1().hours, 0);
}

TEST(CTimeTrigger, ReadsShortAndBrokenTexts)
{
    EXPECT_EQ(CTimeTrigger(QString("2,4,0,0,600")).ToString(), "2,4,0,0,600,600,600,600,600,600");
    EXPECT_EQ(CTimeTrigger(QString("2,x,201,0,600,0,0,0,0,0")).ToString(), "2,0,201,0,600,0,0,0,0,0");
}

} // namespace
