// The patch of one universe as a list, the other face of the grid QControlPatch: here the user sets shortcuts and
// flags. The list only tells what was edited (its model's dataChanged); the Setup view applies it. GUI thread.
#pragma once

#include "widgets/basic/CellList.h"

class QFixtureTreeModel;

class QControlPatchList : public CellList
{
    Q_OBJECT

public:
    explicit QControlPatchList(QWidget* parent = nullptr);

    // Shows a universe, counted from 0, as it is now. Nothing is current or unfolded then.
    void setUniverse(int index);
    QFixtureTreeModel* fixtures() const { return fixtures_; }
    // Takes the entry of a cell that is still being edited.
    void finishEditing();

private:
    QFixtureTreeModel* fixtures_;
};
