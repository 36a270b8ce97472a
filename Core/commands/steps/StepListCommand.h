// Base of the commands that change which steps a scene has: some steps leave, others take a place in the list. The
// command holds both kinds, so that they live for as long as it can bring them back.
#pragma once

#include "Core/commands/ShowCommand.h"
#include "Core/show/CORVStep.h"

#include <QList>
#include <QVector>

class CORVScene;

class StepListCommand : public ShowCommand
{
protected:
    StepListCommand(const Holders& holders, const QString& text, CORVScene* scene, QUndoCommand* parent);
    ~StepListCommand() override
    {
        freeInBackground(removed_);
        freeInBackground(inserted_);
    }

    CORVScene* scene() const { return scene_; }
    // For the constructors. The steps to take out, in any order.
    void setRemoved(const QList<CORVStep*>& steps);
    // The steps to put in, one behind the other, at a position counted without the removed ones; a negative one is the
    // end.
    void setInserted(CORVStepList steps, int position);

private:
    struct Place
    {
        int position;
        std::shared_ptr<CORVStep> step;
    };

    void apply() override;
    void revert() override;
    void replace(const QVector<Place>& leaving, const QVector<Place>& coming);

    CORVScene* scene_;
    // Both by ascending position.
    QVector<Place> removed_;
    QVector<Place> inserted_;
};
