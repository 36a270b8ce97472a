// Edits of the show that no undo command does.
#pragma once

#include <QByteArray>

// Something that is saved with the show has changed.
void markShowModified();

// Stands around every change of out modes and of their levels, with the playback mutex held: marks the show as modified
// if the change made a difference.
class OutModeEdit
{
public:
    OutModeEdit();
    ~OutModeEdit();
    Q_DISABLE_COPY(OutModeEdit)

private:
    QByteArray before_;
};
