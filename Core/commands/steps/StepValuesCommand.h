// Base of the two commands that give steps new levels. Changes that follow each other on the same steps become one, so
// that one undo takes back a whole fader movement. The undo stack lets commands merge that have the same id, so each of
// the two has its own.
#pragma once

#include "Core/commands/ShowCommand.h"
#include "Core/patch/CDmxAddr.h"
#include "Core/patch/CFixtureDmxList.h"

#include <QList>

#include <map>
#include <vector>

class CORVStep;

class StepValuesCommand : public ShowCommand
{
public:
    // Of free channels, the same in all steps.
    using FreeLevels = std::map<CDmxAddr, uchar>;

    ~StepValuesCommand() override { freeInBackground(values_); }
    // False if the steps have all the new levels already.
    bool changesSteps() const { return changesSteps_; }
    bool mergeWith(const QUndoCommand* other) override;

protected:
    // One list of values a step, in the same order. Fixtures that a list doesn't name keep their values in the step.
    StepValuesCommand(const Holders& holders, const QString& text, const QList<CORVStep*>& steps,
                      const QList<CFixtureDmxList>& values, const FreeLevels& freeLevels, QUndoCommand* parent);

private:
    void apply() override { exchange(); }
    void revert() override { exchange(); }
    // The steps get what the command holds, and the command what the steps had: doing it again takes it back.
    void exchange();

    QList<CORVStep*> steps_;
    CFixtureDmxList::Places fixtures_;
    // Each has one element a step.
    std::vector<CFixtureDmxList::Values> values_;
    std::map<CDmxAddr, std::vector<uchar>> freeLevels_;
    bool changesSteps_ = false;
};
