#pragma once

#include "StandAlone/show/VAK_ByteArray.h"
#include "runtime/VAK_Object.h"

#include <memory>

// A rule by which an interface with a clock starts a scene. Owned by that scene. There are six kinds: at one time or
// repeatedly within a window, each every day, on one date or between two dates.
//
// A time is minutes since midnight, or 720 plus an offset when one of the two sun bits is set. A date is month * 100 +
// day; month 0 is every month, and the days 32 to 38 are Sunday to Saturday. A record is a type byte, the dates, the
// times and the scene number, always with the high byte first.
class VAK_TimeTrigger : public VAK_Object
{
public:
    // How many bytes of a record hold the scene number.
    enum SceneNumberMode : int { NoSceneNumber = 0, OneByteSceneNumber = 1, TwoByteSceneNumber = 2 };
    static constexpr std::uint16_t kSunrise = 0x0800;
    static constexpr std::uint16_t kSunset = 0x1000;

    // Reads the record at the position and moves it on; null when there is none that can be read.
    static std::unique_ptr<VAK_TimeTrigger> createFromByteArray(const VAK_ByteArray& bytes, std::size_t& position,
                                                                int mode);

    std::uint32_t sceneIndex() const { return scene; }
    void setSceneIndex(std::uint32_t index) { scene = index; }

    // 0 for an unknown mode.
    std::size_t byteSize(int mode) const;
    // VAK_OutOfBounds when the scene number doesn't fit the mode.
    bool exportToByteArray(VAK_ByteArray& bytes, int mode) const;
    bool loadFromByteArray(const VAK_ByteArray& bytes, std::size_t& position, int mode);
    // In English, for logs.
    virtual std::string toString() const = 0;

protected:
    // The high half of the type byte.
    enum class DateRule : std::uint8_t { EveryDay = 0x40, OneDate = 0x20, BetweenDates = 0x10 };

    VAK_TimeTrigger(std::string className, DateRule dateRule, bool repeated);

    std::uint16_t dates[2] = {};
    std::uint16_t times[3] = {}; // the time; or start, end and period

private:
    std::size_t dateCount() const;
    std::size_t timeCount() const { return repeated ? 3 : 1; }
    bool isOwnType(std::uint8_t type) const;

    DateRule dateRule;
    bool repeated;
    std::uint32_t scene = 0;
};

class VAK_TtEveryDaySpecificHour : public VAK_TimeTrigger
{
public:
    explicit VAK_TtEveryDaySpecificHour(std::uint16_t time = 0);
    VAK_TtEveryDaySpecificHour(int hours, int minutes) : VAK_TtEveryDaySpecificHour(hours * 60 + minutes) {}

    std::uint16_t time() const { return times[0]; }
    void setTime(std::uint16_t time) { times[0] = time; }
    void setTime(int hours, int minutes) { setTime(hours * 60 + minutes); }
    std::string toString() const override;

protected:
    VAK_TtEveryDaySpecificHour(std::string className, DateRule dateRule);
};

class VAK_TtSpecificDaySpecificHour : public VAK_TtEveryDaySpecificHour
{
public:
    explicit VAK_TtSpecificDaySpecificHour(std::uint16_t date = 0, std::uint16_t time = 0);
    VAK_TtSpecificDaySpecificHour(int day, int month, int hours, int minutes);

    std::uint16_t date() const { return dates[0]; }
    void setDate(std::uint16_t date) { dates[0] = date; }
    std::string toString() const override;
};

class VAK_TtBetween2DaySpecificHour : public VAK_TtEveryDaySpecificHour
{
public:
    VAK_TtBetween2DaySpecificHour();

    std::uint16_t date1() const { return dates[0]; }
    void setDate1(std::uint16_t date) { dates[0] = date; }
    std::uint16_t date2() const { return dates[1]; }
    void setDate2(std::uint16_t date) { dates[1] = date; }
    std::string toString() const override;
};

class VAK_TtEveryDayBetween2hourRepeatedly : public VAK_TimeTrigger
{
public:
    VAK_TtEveryDayBetween2hourRepeatedly();

    std::uint16_t startTime() const { return times[0]; }
    void setStartTime(std::uint16_t time) { times[0] = time; }
    // Plain minutes: a window that crosses midnight ends at 1440 plus its time of day.
    std::uint16_t endTime() const { return times[1]; }
    void setEndTime(std::uint16_t time) { times[1] = time; }
    std::uint16_t period() const { return times[2]; }
    void setPeriod(std::uint16_t minutes) { times[2] = minutes; }
    std::string toString() const override;

protected:
    VAK_TtEveryDayBetween2hourRepeatedly(std::string className, DateRule dateRule);
    std::string windowText() const;
};

class VAK_TtSpecificDayBetween2hourRepeatedly : public VAK_TtEveryDayBetween2hourRepeatedly
{
public:
    VAK_TtSpecificDayBetween2hourRepeatedly();

    std::uint16_t date() const { return dates[0]; }
    void setDate(std::uint16_t date) { dates[0] = date; }
    std::string toString() const override;
};

class VAK_TtBetween2dayBetween2hourRepeatedly : public VAK_TtEveryDayBetween2hourRepeatedly
{
public:
    VAK_TtBetween2dayBetween2hourRepeatedly();

    std::uint16_t date1() const { return dates[0]; }
    void setDate1(std::uint16_t date) { dates[0] = date; }
    std::uint16_t date2() const { return dates[1]; }
    void setDate2(std::uint16_t date) { dates[1] = date; }
    std::string toString() const override;
};
