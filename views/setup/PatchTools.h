// The tools of the patch grid, in its tool bar and its context menu: copy, paste, duplicate, rename, delete and the
// fixtures' colours. They work on the grid's selection. Owned by the Setup view; GUI thread.
#pragma once

#include <QList>
#include <QObject>

#include <array>
#include <memory>
#include <vector>

class CORVFixture;
class QAction;
class QActionGroup;
class QControlPatch;
class QPoint;
class QSpinBox;
class QToolBar;

class PatchTools : public QObject
{
    Q_OBJECT

public:
    // Adds the tools to the tool bar. `number` holds the index number of the next fixture.
    PatchTools(QControlPatch& grid, QSpinBox& number, QToolBar& toolBar, QWidget* view);

    // Enables the tools that fit the selection.
    void followSelection();
    // Another universe is shown. What could be pasted can still be.
    void followUniverse();
    void disable();
    void releaseShow() { clipboard_.clear(); }

signals:
    // After an edit that is no undo command.
    void edited();

private:
    enum Tool { Copy, Paste, Duplicate, Rename, Delete, ToolCount };

    void OnMenuToolsPatch(QAction* action);
    void OnMenuColors(QAction* action);
    void ShowControlPatchMenu(const QPoint& point);
    void pasteFixtures();
    void duplicateFixture();
    void renameFixtures();

    QWidget* view_;
    QControlPatch& grid_;
    QSpinBox& number_;
    std::array<QAction*, ToolCount> tools_{};
    QActionGroup* colors_;

    std::vector<std::shared_ptr<CORVFixture>> clipboard_;
    // Where Paste begins to look for free channels: the address of the last context menu.
    int pasteAddress_ = 1;
};
