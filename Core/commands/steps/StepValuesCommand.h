// Base of the two commands that give steps new fixture values. Changes that follow each other on the same steps become
// one, so that one undo takes back a whole fader movement. The last of the steps is loaded afterwards, so that its
// levels are put out. The undo stack lets commands merge that have the same id, so each of the two has its own.
#pragma once

#include "Core/commands/ShowCommand.h"
#include "Core/patch/CFixtureDmxList.h"

#include <QList>

class CORVStep;

class StepValuesCommand : public ShowCommand
{
public:
    bool mergeWith(const QUndoCommand* other) override;

protected:
    // One list of values a step, in the same order. Fixtures that a list doesn't name keep their values in the step.
    StepValuesCommand(const Holders& holders, const QString& text, const QList<CORVStep*>& steps,
                      const QList<CFixtureDmxList>& values, QUndoCommand* parent);

private:
    void apply() override;
    void revert() override;
    void loadLastStep();

    QList<CORVStep*> steps_;
    QList<CFixtureDmxList> newValues_;
    QList<CFixtureDmxList> oldValues_;
};
