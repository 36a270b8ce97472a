// When a scene starts by itself: a time of day and the days it applies to. A plain value owned by a scene. The text
// form is used in show files, the byte form in the memory of stand-alone interfaces.
#pragma once

#include <QString>
#include <QtGlobal>

class CTimeTrigger
{
public:
    enum TimeKind { RepeatedSlot = 1, AppointedTime = 2, SunEvent = 4 };
    enum DateKind { Period = 1, OneDay = 2, EveryDay = 4 };
    enum Sun { Sunrise = 0, Sunset = 1 };

    struct TimeOfDay
    {
        int hours;
        int minutes;
    };
    // As the lists of the trigger dialog count: month 0 is every month; day 0 every day, 1 to 31 a day of the month,
    // 32 to 38 Sunday to Saturday.
    struct Date
    {
        int month;
        int day;
    };

    static constexpr int kMaxBytes = 11;

    // Every day from 12:00 to 23:59, every ten minutes.
    CTimeTrigger() = default;
    explicit CTimeTrigger(const QString& text);
    // Reads as many bytes as the kinds in the first one ask for, at most kMaxBytes.
    explicit CTimeTrigger(const uchar* bytes);

    int GetTimeKind() const { return timeKind_; }
    int GetDateKind() const { return dateKind_; }
    void SetKinds(int timeKind, int dateKind);

    // Time 1 is the appointed time, the start of a slot, or 12:00 plus the distance to the sun event; time 2 is the end
    // of the slot, time 3 its period. Values beyond a day's are cut to 23 hours and 59 minutes.
    TimeOfDay GetTime1() const { return toTimeOfDay(time1_); }
    TimeOfDay GetTime2() const { return toTimeOfDay(time2_); }
    TimeOfDay GetTime3() const { return toTimeOfDay(time3_); }
    void SetTime1(int hours, int minutes);
    void SetTime2(int hours, int minutes);
    void SetTime3(int hours, int minutes);

    // Date 1 is the day or the first day of a period, date 2 its last.
    Date GetDate1() const { return toDate(date1_); }
    Date GetDate2() const { return toDate(date2_); }
    void SetDate1(int month, int day);
    void SetDate2(int month, int day);

    // Sunrise or Sunset; a stored text may hold other numbers, which no list offers.
    int GetSun() const { return sun_; }
    void SetSun(int sun) { sun_ = sun; }

    bool operator==(const CTimeTrigger& other) const { return ToString() == other.ToString(); }
    bool operator!=(const CTimeTrigger& other) const { return !(*this == other); }

    QString ToString() const;
    void FromString(const QString& text);

    // Writes the byte form into a buffer of at least kMaxBytes; the number of bytes written.
    int ToBytes(uchar* bytes) const;

private:
    static TimeOfDay toTimeOfDay(int minutesOfDay);
    static Date toDate(int monthAndDay);

    int timeKind_ = RepeatedSlot;
    int dateKind_ = EveryDay;
    // Minutes.
    qint16 time1_ = 12 * 60;
    qint16 time2_ = 23 * 60 + 59;
    qint16 time3_ = 10;
    // A month and a day in one number.
    qint16 date1_ = 0;
    qint16 date2_ = 0;
    // Carried through the text form; nothing reads them.
    qint16 spare1_ = 0;
    qint16 spare2_ = 0;
    int sun_ = Sunrise;
};
