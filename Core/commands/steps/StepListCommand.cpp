/*
 * Exchanges two sets of steps in a scene. Derived constructors fill removed_ and inserted_ with
 * steps and their positions; apply takes the first out and puts the second in, and revert does the
 * reverse.
 */
#include "Core/commands/steps/StepListCommand.h"

#include "Core/show/CORVScene.h"

#include <algorithm>

StepListCommand::StepListCommand(const Holders& holders, const QString& text, CORVScene* scene, QUndoCommand* parent)
    : ShowCommand(holders, Refresh::View, text, parent), scene_(scene)
{
}

void StepListCommand::setRemoved(const QList<CORVStep*>& steps)
{
    // Walks the scene and not the given list, so that positions ascend; steps that aren't in the
    // scene are skipped.
    for (int position = 0; position < scene_->GetNumberofStep(); ++position)
        if (CORVStep* step = scene_->GetStep(position); steps.contains(step))
            removed_.append({position, step->shared_from_this()});
}

void StepListCommand::setInserted(CORVStepList steps, int position)
{
    // Needs setRemoved to have run: with 5 steps, 2 of them removed, the end is 3.
    if (position < 0) position = scene_->GetNumberofStep() - removed_.size();
    for (std::shared_ptr<CORVStep>& step : steps) {
        step->SetScene(nullptr);
        inserted_.append({position++, std::move(step)});
    }
}

void StepListCommand::apply()
{
    replace(removed_, inserted_);
}

void StepListCommand::revert()
{
    replace(inserted_, removed_);
}

void StepListCommand::replace(const QVector<Place>& leaving, const QVector<Place>& coming)
{
    // Leaving steps go first, as the new positions don't count them. Ascending order then puts
    // each at its final index: steps removed from 1 and 3 return to 1, then to 3.
    for (const Place& place : leaving)
        scene_->DeleteStep(place.step.get());
    for (const Place& place : coming)
        scene_->InsertStep(place.step.get(), place.position);
}
