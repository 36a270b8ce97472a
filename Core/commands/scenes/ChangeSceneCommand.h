// Changes what the user edits of a scene. A new name that another scene has gets a number; scenes that hand over to
// this one follow the name.
#pragma once

#include "Core/commands/ShowCommand.h"
#include "Core/show/CORVScene.h"

#include <QList>

class ChangeSceneCommand : public ShowCommand
{
public:
    ChangeSceneCommand(int sceneIndex, const CORVSceneParam& parameters, QUndoCommand* parent = nullptr);

private:
    void apply() override;
    void revert() override;
    // Leaves the key and MIDI triggers alone unless this command changes them.
    void setParameters(CORVSceneParam parameters);

    CORVScene* scene_;
    CORVSceneParam newParameters_;
    CORVSceneParam oldParameters_;
    // Those that hand over to this one.
    QList<CORVScene*> previousScenes_;
};
