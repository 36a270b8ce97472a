/*
 * Holds a set of values for each step and swaps it with the step's own, so that one function
 * serves both undo and redo. The constructor gives each fixture named for some step a place, reads
 * the steps' present values at these places and lays the new ones over them. A later command on
 * the same steps is merged by taking over the fixtures and free channels that this one lacks.
 */
#include "Core/commands/steps/StepValuesCommand.h"

#include "Core/patch/CORVFixture.h"
#include "Core/show/CORVStep.h"

#include <utility>

StepValuesCommand::StepValuesCommand(const Holders& holders, const QString& text, const QList<CORVStep*>& steps,
                                     const QList<CFixtureDmxList>& values, const FreeLevels& freeLevels,
                                     QUndoCommand* parent)
    : ShowCommand(holders, Refresh::Nothing, text, parent), steps_(steps)
{
    // Places are given for all steps together before any values are read, since each step's values
    // have one entry for each place.
    for (const CFixtureDmxList& ofStep : values)
        for (const CFixtureDmx& each : ofStep)
            if (!fixtures_.contains(each.GetFixture())) fixtures_.insert(each.GetFixture(), fixtures_.size());
    for (int i = 0; i < steps.size(); ++i) {
        // Starts with the step's own values, so a fixture that isn't named for this step is
        // exchanged for what it has already.
        values_.push_back(steps.at(i)->GetFixtureDmx().ValuesOf(fixtures_));
        for (const CFixtureDmx& each : values.at(i)) {
            std::optional<CFixtureDmx>& value = values_.back()[static_cast<size_t>(fixtures_.value(each.GetFixture()))];
            // Compared before the next line overwrites the old value; where the step has none,
            // dark levels stand in for it.
            changesSteps_ |= !each.HasSameValues(value.value_or(each.GetFixture()->GetDarkDmx()));
            value = each;
        }
    }
    for (const auto& [address, level] : freeLevels) {
        // One level a step, because after the first exchange each element holds what its own step
        // had.
        freeLevels_[address].assign(static_cast<size_t>(steps.size()), level);
        for (const CORVStep* step : steps)
            changesSteps_ |= step->GetLevels().GetValue(address) != level;
    }
}

void StepValuesCommand::exchange()
{
    for (size_t i = 0; i < values_.size(); ++i) {
        CORVStep& step = *steps_.at(static_cast<int>(i));
        step.GetFixtureDmx().Exchange(fixtures_, values_[i]);
        for (auto& [address, levels] : freeLevels_) {
            const uchar before = step.GetLevels().GetValue(address);
            // The step gets the held level and its old one stays here: 0 in the step and 200 held
            // become 200 and 0.
            step.GetLevels().SetValue(address, std::exchange(levels[i], before));
        }
    }
}

// Both have been applied, and hold what was there before. Where both changed something, this one has the older.
bool StepValuesCommand::mergeWith(const QUndoCommand* command)
{
    // The same id is the same class.
    const auto& other = *static_cast<const StepValuesCommand*>(command);
    // The order must match too, as values belong to steps by index.
    if (other.steps_ != steps_) return false;
    // Turns the map around into a list by place, so that each fixture's values can be found by the
    // same index.
    std::vector<const CORVFixture*> theirs(static_cast<size_t>(other.fixtures_.size()));
    for (auto fixture = other.fixtures_.begin(); fixture != other.fixtures_.end(); ++fixture)
        theirs[static_cast<size_t>(*fixture)] = fixture.key();
    for (size_t place = 0; place < theirs.size(); ++place) {
        // Here the older values stay: for a fader going from 10 to 50 to 90, this command holds 10
        // and the other 50, and undo must lead to 10.
        if (fixtures_.contains(theirs[place])) continue;
        // The new place is the next index, so each step's values must grow by exactly one entry
        // below.
        fixtures_.insert(theirs[place], fixtures_.size());
        for (size_t i = 0; i < values_.size(); ++i)
            values_[i].push_back(other.values_[i][place]);
    }
    // Inserting leaves addresses that are already there as they are, so the older levels win here
    // as well.
    freeLevels_.insert(other.freeLevels_.begin(), other.freeLevels_.end());
    return true;
}
