#pragma once

#include <atomic>

// What was changed in a device's settings and isn't in force there yet. Edits add to it; a commit takes off what it has
// done, so that a commit that fails half-way leaves the rest to the next one.
struct PendingChanges
{
    std::atomic<bool> parameterBlock{false}; // the model's copy of it, with name and password, holds edits
    bool configurationFile = false;          // so does the copy of "Show1\conf.ini"
    bool editLost = false; // that file couldn't be read, so an edit of it was not kept: the next commit fails
    enum class InfraredFile { Unchanged, MakersOwn, AsItIs } infraredFile = InfraredFile::Unchanged;
    bool restart = false; // the device has been written to, and takes it up when it starts
};
