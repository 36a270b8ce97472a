// Base of every edit of the show that can be undone. The views make a command and push it onto the application's undo
// stack, which runs its redo at once. GUI thread only.
//
// A command works on the show that is current when it is made. It names objects of that show, and holds those that it
// takes out or puts in: they live for as long as it can bring them back. The undo stack is cleared before the show
// goes.
#pragma once

#include <QString>
#include <QUndoCommand>
#include <QtConcurrentRun>

#include <memory>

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

    // Hold the playback mutex for the whole change. The refresh comes when the caller holds it no more, either.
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

    // For what a destructor would free: thousands of steps take long, and the lights would wait, since commands mostly
    // die with the playback mutex held.
    template <class Objects>
    static void freeInBackground(Objects& objects)
    {
        const auto leaving = std::make_shared<Objects>(std::move(objects));
        QtConcurrent::run([leaving] { *leaving = Objects(); });
    }

private:
    void run(const char* holder, void (ShowCommand::*change)());

    CORVShow& show_;
    Holders holders_;
    Refresh refresh_;
};
