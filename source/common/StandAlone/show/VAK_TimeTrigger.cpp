/*
 * Converts the clock rules of a show to and from their byte records, and to text for logs. The
 * date rule and the repeated flag, fixed at construction, decide how many dates and times a
 * trigger has, and the shared code derives size, type byte and field order from them. Reading
 * picks the class by the type byte and then lets the new object load itself. The subclasses only
 * name the fields and word the text.
 */
#include "StandAlone/show/VAK_TimeTrigger.h"

#include "runtime/VAK_Error.h"
#include "runtime/VAK_Tables.h"

#include <cstdlib>

using VAK_Tables::dayMonthText;

namespace {

// The low half of the type byte.
constexpr std::uint8_t kRepeatedly = 0x01;
// The two single-time values share their classes: the sun bits in the time itself tell them apart.
constexpr std::uint8_t kAtTimeOfDay = 0x02;
constexpr std::uint8_t kAtSunTime = 0x04;

constexpr std::uint16_t kSunBits = VAK_TimeTrigger::kSunrise | VAK_TimeTrigger::kSunset;
// Stands for no offset, so that an offset before the sun event can be stored without a sign.
constexpr int kNoSunOffset = 720;

bool isMode(int mode)
{
    return mode >= VAK_TimeTrigger::NoSceneNumber && mode <= VAK_TimeTrigger::TwoByteSceneNumber;
}

// The trigger comes back without content; loadFromByteArray must fill it.
std::unique_ptr<VAK_TimeTrigger> triggerOfType(std::uint8_t type)
{
    switch (type) {
    case 0x11:
        return std::make_unique<VAK_TtBetween2dayBetween2hourRepeatedly>();
    case 0x12:
    case 0x14:
        return std::make_unique<VAK_TtBetween2DaySpecificHour>();
    case 0x21:
        return std::make_unique<VAK_TtSpecificDayBetween2hourRepeatedly>();
    case 0x22:
    case 0x24:
        return std::make_unique<VAK_TtSpecificDaySpecificHour>();
    case 0x41:
        return std::make_unique<VAK_TtEveryDayBetween2hourRepeatedly>();
    case 0x42:
    case 0x44:
        return std::make_unique<VAK_TtEveryDaySpecificHour>();
    default:
        return nullptr;
    }
}

// Minutes get no leading zero: 485 gives "8:5".
std::string minutesText(int minutes)
{
    return std::to_string(minutes / 60) + ":" + std::to_string(minutes % 60);
}

std::string timeText(std::uint16_t time)
{
    if (!(time & kSunBits)) return minutesText(time);
    // kSunrise | 690 gives 690 - 720 = -30, shown as "Sunrise - 0:30". The sign is written apart,
    // so minutesText gets the absolute value.
    const int offset = (time & ~kSunBits) - kNoSunOffset;
    return std::string(time & VAK_TimeTrigger::kSunrise ? "Sunrise" : "Sunset") + (offset < 0 ? " - " : " + ") +
           minutesText(std::abs(offset));
}

std::string sceneText(const VAK_TimeTrigger& trigger)
{
    return "Scene " + std::to_string(trigger.sceneIndex());
}

} // namespace

VAK_TimeTrigger::VAK_TimeTrigger(std::string className, DateRule dateRule, bool repeated)
    : VAK_Object(std::move(className)), dateRule(dateRule), repeated(repeated)
{
}

std::unique_ptr<VAK_TimeTrigger> VAK_TimeTrigger::createFromByteArray(const VAK_ByteArray& bytes, std::size_t& position,
                                                                      int mode)
{
    if (!hasBytes(bytes, position, 1)) return nullptr;
    // The type byte is only looked at here. The position stays on it, because loadFromByteArray
    // checks it again and steps over it.
    std::unique_ptr<VAK_TimeTrigger> trigger = triggerOfType(bytes[position]);
    return trigger && trigger->loadFromByteArray(bytes, position, mode) ? std::move(trigger) : nullptr;
}

std::size_t VAK_TimeTrigger::dateCount() const
{
    return dateRule == DateRule::EveryDay ? 0 : dateRule == DateRule::OneDate ? 1 : 2;
}

bool VAK_TimeTrigger::isOwnType(std::uint8_t type) const
{
    // The exclusive or removes the trigger's own date half. For OneDate, 0x22 leaves 0x02, which
    // fits; 0x42 leaves 0x62, which fits no time rule.
    const int timeRule = type ^ std::uint8_t(dateRule);
    return repeated ? timeRule == kRepeatedly : timeRule == kAtTimeOfDay || timeRule == kAtSunTime;
}

std::size_t VAK_TimeTrigger::byteSize(int mode) const
{
    // The mode's value is itself the number of scene bytes. A window between two dates with a
    // two-byte number takes 1 + 2 * (2 + 3) + 2 = 13.
    return isMode(mode) ? 1 + 2 * (dateCount() + timeCount()) + mode : 0;
}

bool VAK_TimeTrigger::exportToByteArray(VAK_ByteArray& bytes, int mode) const
{
    // The type follows from the present time, not from the byte once read: a record of type 0x44
    // whose time has no sun bit is written as 0x42. For a window, sun bits in the start don't show
    // in the type.
    bytes.push_back(std::uint8_t(dateRule) | (repeated              ? kRepeatedly
                                              : times[0] & kSunBits ? kAtSunTime
                                                                    : kAtTimeOfDay));
    for (std::size_t i = 0; i < dateCount(); ++i)
        appendWord(bytes, dates[i], HighByteFirst);
    for (std::size_t i = 0; i < timeCount(); ++i)
        appendWord(bytes, times[i], HighByteFirst);

    // The type, dates and times are already appended when the mode or scene number is refused, so
    // after false the caller has a partial record at the end of the bytes.
    if (!isMode(mode)) return false;
    // Any bits left above the mode's bytes mean the number doesn't fit: 300 >> 8 is 1, so one byte
    // is refused, while 300 >> 16 is 0 and two bytes will do.
    if (mode != NoSceneNumber && scene >> 8 * mode != 0) {
        createError(VAK_OutOfBounds);
        return false;
    }
    // Scene 300 in two bytes is written as 0x01, 0x2C.
    for (int byte = mode - 1; byte >= 0; --byte)
        bytes.push_back(static_cast<std::uint8_t>(scene >> 8 * byte));
    return true;
}

bool VAK_TimeTrigger::loadFromByteArray(const VAK_ByteArray& bytes, std::size_t& position, int mode)
{
    // One check covers the type, dates and times, so the loops below read without another. It must
    // come before the look at the type byte. A refusal here leaves the position and the trigger
    // untouched.
    if (!hasBytes(bytes, position, byteSize(NoSceneNumber)) || !isOwnType(bytes[position])) return false;
    ++position;
    for (std::size_t i = 0; i < dateCount(); ++i, position += 2)
        dates[i] = wordAt(bytes, position, HighByteFirst);
    for (std::size_t i = 0; i < timeCount(); ++i, position += 2)
        times[i] = wordAt(bytes, position, HighByteFirst);

    // From here on a failure leaves the position after the times, with the dates and times already
    // replaced.
    if (!isMode(mode)) return false;
    if (!hasBytes(bytes, position, mode)) {
        createError(VAK_OutOfBounds);
        return false;
    }
    // Each round shifts the earlier bytes up, so the old number must be cleared first. Without
    // scene bytes the result is 0.
    scene = 0;
    for (int byte = 0; byte < mode; ++byte)
        scene = scene << 8 | bytes[position++];
    return true;
}

VAK_TtEveryDaySpecificHour::VAK_TtEveryDaySpecificHour(std::uint16_t time)
    : VAK_TtEveryDaySpecificHour("VAK_TtEveryDaySpecificHour", DateRule::EveryDay)
{
    setTime(time);
}

// For subclasses that add dates to the single time; the rule given here sets how many dates a
// record holds.
VAK_TtEveryDaySpecificHour::VAK_TtEveryDaySpecificHour(std::string className, DateRule dateRule)
    : VAK_TimeTrigger(std::move(className), dateRule, false)
{
}

std::string VAK_TtEveryDaySpecificHour::toString() const
{
    return sceneText(*this) + " EveryDay at " + timeText(time());
}

VAK_TtSpecificDaySpecificHour::VAK_TtSpecificDaySpecificHour(std::uint16_t date, std::uint16_t time)
    : VAK_TtEveryDaySpecificHour("VAK_TtSpecificDaySpecificHour", DateRule::OneDate)
{
    setDate(date);
    setTime(time);
}

// Day 24, month 12 at 18:30 becomes date 1224 and time 1110. Day 32 with month 0 gives 32, every
// Sunday.
VAK_TtSpecificDaySpecificHour::VAK_TtSpecificDaySpecificHour(int day, int month, int hours, int minutes)
    : VAK_TtSpecificDaySpecificHour(month * 100 + day, hours * 60 + minutes)
{
}

std::string VAK_TtSpecificDaySpecificHour::toString() const
{
    return sceneText(*this) + " Every " + dayMonthText(date()) + " at " + timeText(time());
}

// Both dates start as 0 and must be set by the caller or by loading.
VAK_TtBetween2DaySpecificHour::VAK_TtBetween2DaySpecificHour()
    : VAK_TtEveryDaySpecificHour("VAK_TtBetween2DaySpecificHour", DateRule::BetweenDates)
{
}

std::string VAK_TtBetween2DaySpecificHour::toString() const
{
    return sceneText(*this) + " From " + dayMonthText(date1()) + " To " + dayMonthText(date2()) + " at " +
           timeText(time());
}

VAK_TtEveryDayBetween2hourRepeatedly::VAK_TtEveryDayBetween2hourRepeatedly()
    : VAK_TtEveryDayBetween2hourRepeatedly("VAK_TtEveryDayBetween2hourRepeatedly", DateRule::EveryDay)
{
}

// Passing true makes the record hold start, end and period, and makes isOwnType accept only the
// repeating time rule.
VAK_TtEveryDayBetween2hourRepeatedly::VAK_TtEveryDayBetween2hourRepeatedly(std::string className, DateRule dateRule)
    : VAK_TimeTrigger(std::move(className), dateRule, true)
{
}

// Start 1320, end 1500 and period 15 give "22:0 And 25:0 every 0:15": an end on the next day shows
// as more than 24 hours.
std::string VAK_TtEveryDayBetween2hourRepeatedly::windowText() const
{
    // An end after 10:07 of the next day reaches the sunrise bit, and is a plain time all the same.
    return timeText(startTime()) + " And " + minutesText(endTime()) + " every " + timeText(period());
}

std::string VAK_TtEveryDayBetween2hourRepeatedly::toString() const
{
    return sceneText(*this) + "Every day Between " + windowText();
}

// One date and three times: 9 bytes before the scene number, under type 0x21.
VAK_TtSpecificDayBetween2hourRepeatedly::VAK_TtSpecificDayBetween2hourRepeatedly()
    : VAK_TtEveryDayBetween2hourRepeatedly("VAK_TtSpecificDayBetween2hourRepeatedly", DateRule::OneDate)
{
}

std::string VAK_TtSpecificDayBetween2hourRepeatedly::toString() const
{
    return sceneText(*this) + "Each" + dayMonthText(date()) + "Between " + windowText();
}

// The longest record: 11 bytes before the scene number, under type 0x11.
VAK_TtBetween2dayBetween2hourRepeatedly::VAK_TtBetween2dayBetween2hourRepeatedly()
    : VAK_TtEveryDayBetween2hourRepeatedly("VAK_TtBetween2dayBetween2hourRepeatedly", DateRule::BetweenDates)
{
}

std::string VAK_TtBetween2dayBetween2hourRepeatedly::toString() const
{
    return sceneText(*this) + "From" + dayMonthText(date1()) + "To" + dayMonthText(date2()) + "Betwwen " + windowText();
}
