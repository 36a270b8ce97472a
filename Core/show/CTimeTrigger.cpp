#include "Core/show/CTimeTrigger.h"

#include <QStringList>
#include <QtEndian>

#include <algorithm>

namespace {

constexpr int kMinutesPerDay = 24 * 60;
// A date is stored as one number, 1231 for the last day of the year.
constexpr int kMonth = 100;

// The byte form tells sunset from sunrise by one bit above the minutes of the day.
constexpr quint16 kSunsetBit = 0x1000;
constexpr quint16 kSunriseBit = 0x0800;

qint16 minutesOfDay(int hours, int minutes)
{
    return static_cast<qint16>(std::clamp(hours, 0, 23) * 60 + std::clamp(minutes, 0, 59));
}

qint16 takeNumber(const uchar*& bytes)
{
    const auto number = qFromBigEndian<qint16>(bytes);
    bytes += sizeof number;
    return number;
}

void putNumber(uchar*& bytes, int number)
{
    qToBigEndian(static_cast<qint16>(number), bytes);
    bytes += sizeof(qint16);
}

} // namespace

CTimeTrigger::CTimeTrigger(const QString& text)
{
    FromString(text);
}

CTimeTrigger::CTimeTrigger(const uchar* bytes)
{
    dateKind_ = *bytes >> 4;
    timeKind_ = *bytes & 0x0F;
    ++bytes;
    if (dateKind_ == Period || dateKind_ == OneDay) date1_ = takeNumber(bytes);
    if (dateKind_ == Period) date2_ = takeNumber(bytes);

    switch (timeKind_) {
    case RepeatedSlot:
        time1_ = takeNumber(bytes);
        time2_ = takeNumber(bytes);
        time3_ = takeNumber(bytes);
        break;
    case AppointedTime:
        time1_ = takeNumber(bytes);
        break;
    case SunEvent: {
        const qint16 number = takeNumber(bytes);
        sun_ = number & kSunsetBit ? Sunset : Sunrise;
        time1_ = static_cast<qint16>(number & ~(sun_ == Sunset ? kSunsetBit : kSunriseBit));
        break;
    }
    default:
        break;
    }
}

void CTimeTrigger::SetKinds(int timeKind, int dateKind)
{
    timeKind_ = timeKind;
    dateKind_ = dateKind;
}

// A slot over midnight comes back from an interface with an end on the next day, such as 26:00, which is 02:00.
CTimeTrigger::TimeOfDay CTimeTrigger::toTimeOfDay(int minutesOfDay)
{
    return {minutesOfDay / 60 % 24, minutesOfDay % 60};
}

CTimeTrigger::Date CTimeTrigger::toDate(int monthAndDay)
{
    return {monthAndDay / kMonth, monthAndDay % kMonth};
}

void CTimeTrigger::SetTime1(int hours, int minutes)
{
    time1_ = minutesOfDay(hours, minutes);
}

void CTimeTrigger::SetTime2(int hours, int minutes)
{
    time2_ = minutesOfDay(hours, minutes);
}

void CTimeTrigger::SetTime3(int hours, int minutes)
{
    time3_ = minutesOfDay(hours, minutes);
}

void CTimeTrigger::SetDate1(int month, int day)
{
    date1_ = static_cast<qint16>(month * kMonth + day);
}

void CTimeTrigger::SetDate2(int month, int day)
{
    date2_ = static_cast<qint16>(month * kMonth + day);
}

QString CTimeTrigger::ToString() const
{
    QStringList fields;
    for (int field : {dateKind_, timeKind_, int(date1_), int(date2_), int(time1_), int(time2_), int(time3_),
                      int(spare1_), int(spare2_), sun_})
        fields += QString::number(field);
    return fields.join(QLatin1Char(','));
}

void CTimeTrigger::FromString(const QString& text)
{
    // Texts with too few fields exist: the last one there then fills all that follow.
    QString rest = text;
    const auto next = [&rest] {
        const int comma = rest.indexOf(QLatin1Char(','));
        const int number = rest.leftRef(comma).toInt();
        if (comma >= 0) rest.remove(0, comma + 1);
        return number;
    };
    const auto nextShort = [&next] { return static_cast<qint16>(next()); };
    dateKind_ = next();
    timeKind_ = next();
    date1_ = nextShort();
    date2_ = nextShort();
    time1_ = nextShort();
    time2_ = nextShort();
    time3_ = nextShort();
    spare1_ = nextShort();
    spare2_ = nextShort();
    sun_ = rest.toInt();
}

int CTimeTrigger::ToBytes(uchar* bytes) const
{
    uchar* end = bytes;
    // A damaged text may have any number.
    *end++ = static_cast<uchar>((dateKind_ & 0x0F) << 4 | (timeKind_ & 0x0F));
    if (dateKind_ == Period || dateKind_ == OneDay) putNumber(end, date1_);
    if (dateKind_ == Period) putNumber(end, date2_);

    switch (timeKind_) {
    case RepeatedSlot:
        putNumber(end, time1_);
        // A slot that ends before it starts ends on the next day.
        putNumber(end, time2_ < time1_ ? time2_ + kMinutesPerDay : time2_);
        putNumber(end, time3_);
        break;
    case AppointedTime:
        putNumber(end, time1_);
        break;
    case SunEvent:
        putNumber(end, time1_ | (sun_ == Sunset ? kSunsetBit : kSunriseBit));
        break;
    default:
        break;
    }
    return static_cast<int>(end - bytes);
}
