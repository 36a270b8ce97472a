// The base of the effect generators: a function of the playback tick that repeats after a period and is shaped by a few
// integer parameters. Owned by whoever created it. While the preview may run, callers hold effectMutex.
#pragma once

#include "Core/show/ORVTime.h"

#include <QString>

#include <memory>
#include <vector>

struct EffectParameter
{
    const char* name;
    // The range that the panels offer; other values are stored all the same.
    int minimum;
    int maximum;
    double value;
};

class QEffect
{
public:
    enum Type { MatrixColor = 0, Position = 1, Curve = 2 };

    virtual ~QEffect() = default;
    QEffect(const QEffect&) = delete;
    QEffect& operator=(const QEffect&) = delete;

    virtual Type type() const = 0;
    // The English name that the user knows it by.
    virtual QString name() const { return {}; }

    ORVTime period() const { return period_; }
    int periodTicks() const { return period_.toTicks(); }
    // A period is at least one tick long.
    void setPeriod(const ORVTime& period);
    void setPeriod(int seconds);

    const std::vector<EffectParameter>& parameters() const { return parameters_; }
    const EffectParameter& parameter(int number) const { return parameters_.at(number); }
    virtual void setParameter(int number, int value);

protected:
    explicit QEffect(std::vector<EffectParameter> parameters) : parameters_(std::move(parameters)) {}

    // After every change of a parameter or of the period.
    virtual void parametersChanged() {}

    double real(int number) const { return parameters_[number].value; }
    int whole(int number) const { return static_cast<int>(real(number)); }
    // The next pseudo-random number, never negative.
    static int randomNumber();

private:
    std::vector<EffectParameter> parameters_;
    ORVTime period_{1};
};

// A generator that the user can pick.
struct EffectEntry
{
    const char* name;
    // Null if it needs a file and gets none.
    std::unique_ptr<QEffect> (*factory)();
    const char* icon;
};
using EffectRegistry = std::vector<EffectEntry>;

template <class Generator>
EffectEntry effectEntry(const char* icon)
{
    return {Generator::kName, []() -> std::unique_ptr<QEffect> { return std::make_unique<Generator>(); }, icon};
}
