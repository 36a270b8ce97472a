// Base of every edit of the show that can be undone. The views make a command and push it onto the application's undo
// stack, which runs its redo at once. GUI thread only.
//
// A command works on the show that is current when it is made. It names objects of that show and owns none of them: the
// show keeps whatever was ever part of it. The undo stack is cleared before the show goes.
#pragma once

#include <QString>
#include <QUndoCommand>

class CORVShow;

class ShowCommand : public QUndoCommand
{
public:
    // String literals that name the holder of the playback mutex, for debugging a hang.
    struct Holders
    {
        const char* redo;
        const char* undo;
    };

    // Hold the playback mutex for the whole change and the refresh after it.
    void redo() final;
    void undo() final;

protected:
    // The undo stack merges successive commands that return the same id.
    enum MergeId { DmxLevelChange = 1234, DimmerChange = 5678 };
    enum class Refresh { Nothing, View, All };
    ShowCommand(const Holders& holders, Refresh refresh, const QString& text, QUndoCommand* parent);

    // Do the change and take it back.
    virtual void apply() = 0;
    virtual void revert() = 0;

    CORVShow& show() const { return show_; }

private:
    void run(const char* holder, void (ShowCommand::*change)());

    CORVShow& show_;
    Holders holders_;
    Refresh refresh_;
};
