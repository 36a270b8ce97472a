// Takes a scene out of the show, and its name out of those that hand over to it. The last one stays, and one at least
// is enabled.
#pragma once

#include "Core/commands/ShowCommand.h"

#include <QList>

#include <memory>

class CORVScene;

class DeleteSceneCommand : public ShowCommand
{
public:
    DeleteSceneCommand(CORVScene* scene, int position, QUndoCommand* parent = nullptr);
    ~DeleteSceneCommand() override { freeInBackground(scene_); }

private:
    void apply() override;
    void revert() override;

    std::shared_ptr<CORVScene> scene_;
    int position_;
    // Those that handed over to it. They follow no scene until it returns.
    QList<CORVScene*> previousScenes_;
    // The neighbour that was enabled because no other scene was.
    CORVScene* enabledScene_ = nullptr;
};
