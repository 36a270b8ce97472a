// A duration of the show: fade and wait times, scene times. It is counted in playback ticks of 40 ms. What is edited
// never exceeds 65535 of them (0:43:41.400); sums may. A plain value that keeps two forms side by side: the clock (the
// QTime base) to show, edit and compare, and the total in milliseconds to calculate with.
#pragma once

#include <QMetaType>
#include <QString>
#include <QTime>

class ORVTime : public QTime
{
public:
    static constexpr int kTickMSecs = 40;
    static constexpr int kMaxTicks = 65535;

    ORVTime();
    explicit ORVTime(int ticks);
    explicit ORVTime(const QTime& clock);
    ORVTime(int minutes, int seconds, int milliseconds);

    // Takes the minutes, seconds and milliseconds that a time edit shows, up to the longest duration.
    void setTime(const QTime& clock);
    void clear();

    int toMSecs() const { return total_; }
    int toTicks() const { return total_ / kTickMSecs; }
    // The part of it that can be played.
    ORVTime wholeTicks() const { return ORVTime(toTicks()); }
    static constexpr int tickMSecs() { return kTickMSecs; }

    // This duration plus the amount, kept between 0 and the longest duration.
    ORVTime addMSecs(int milliseconds) const;
    ORVTime addSecs(int seconds) const;
    ORVTime addTicks(int ticks) const;

    // How often the other duration fits into this one; 0 for an empty one.
    int operator/(const ORVTime& other) const;
    ORVTime& operator%=(const ORVTime& other);

    // "01m05s40" with hundredths of a second, "1h01m05s40" from one hour on.
    QString toString() const;
    // The same text: a duration has one way to be written, whatever format a caller of QTime::toString passes.
    QString toString(const QString& format) const;
    // Minutes, seconds and milliseconds: "01m05s400".
    QString toShortString() const;

private:
    int total_ = 0;
};

Q_DECLARE_METATYPE(ORVTime)
