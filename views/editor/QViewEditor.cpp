/*
 * Runs the Editor: it fills the scene and step lists from the current show and turns what the user
 * does into undo commands. The chosen scene row decides which steps are listed, and the selected
 * step rows are passed on to the show. An edited cell arrives as itemChanged, is merged into a
 * copy of the parameters and is applied by a queued call, which pushes a command if something
 * differs. Tools first finish open editors and run those queued calls, so they act on the newest
 * state. Before the show is replaced, releaseShow has to drop whatever points into it.
 */
#include "views/editor/QViewEditor.h"

#include "Core/commands/scenes/AddSceneCommand.h"
#include "Core/commands/scenes/ChangePositionSceneCommand.h"
#include "Core/commands/scenes/ChangeSceneCommand.h"
#include "Core/commands/scenes/DeleteSceneCommand.h"
#include "Core/commands/steps/AddStepCommand.h"
#include "Core/commands/steps/ChangeStepCommand.h"
#include "Core/commands/steps/DeleteStepCommand.h"
#include "Core/commands/steps/PasteStepCommand.h"
#include "Core/show/CORVShow.h"
#include "Core/show/QORVTimerLocker.h"
#include "app/MainWindowInterface.h"
#include "app/ORV.h"
#include "support/ClickFilter.h"
#include "support/QtTralex.h"
#include "support/dialogs/Dialogs.h"
#include "views/Margins.h"
#include "views/editor/QDialogStepSettings.h"
#include "views/editor/QDialogTriggerSettings.h"
#include "views/editor/QSceneItemModel.h"
#include "views/editor/QStepItemModel.h"
#include "views/editor/QViewEditorList.h"
#include "widgets/basic/QControlStatusText.h"

#include <QGridLayout>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QScopedValueRollback>
#include <QToolBar>
#include <QUndoStack>

#include <algorithm>

namespace {

constexpr int kNarrowColumn = 30;
constexpr int kTimeColumn = 150;
constexpr int kNameColumn = 200;
constexpr int kNextColumn = 140;

// Null while there is no show. The tool handlers can do without a check because updateActions
// disables their actions then.
CORVShow* currentShow()
{
    return theApp()->currentShow();
}

// The undo stack takes ownership and runs redo() at once, so the change has been made when this
// returns.
void push(QUndoCommand* command)
{
    theApp()->undoStack()->push(command);
}

// The name without the prefix that an earlier copying gave it: "Copy of " or "Copy (2) of ".
QString originalName(const QString& name)
{
    // The translated text is cut at its %1, here into "Copy (" and ") of ", so the number may
    // stand elsewhere in another language. "Copy (2) of Intro" gives "Intro". One prefix is
    // removed: "Copy of Copy of Intro" gives "Copy of Intro".
    const QString numbered = QtTralex::tr("Copy (%1) of") + ' ';
    const QString numberEnd = numbered.section("%1", 1);
    if (name.startsWith(numbered.section("%1", 0, 0)) && name.contains(numberEnd))
        return name.mid(name.indexOf(numberEnd) + numberEnd.size());
    const QString prefix = QtTralex::tr("Copy of") + ' ';
    return name.startsWith(prefix) ? name.mid(prefix.size()) : name;
}

QString nameOfCopy(const QString& name)
{
    // Starting from the original name keeps prefixes from piling up when a copy is copied. If the
    // show has "Intro" and "Copy of Intro", a copy of either becomes "Copy (2) of Intro"; while a
    // name is taken, the number goes up.
    const QString original = originalName(name);
    QString copy = QtTralex::tr("Copy of") + ' ' + original;
    for (int number = 2; currentShow()->GetSceneIndex(copy) >= 0; ++number)
        copy = QtTralex::tr("Copy (%1) of").arg(number) + ' ' + original;
    return copy;
}

// What the user has entered in a cell.
void takeEntry(const QStandardItem& cell, CORVSceneParam& parameters)
{
    // The parameters come in with the scene's present values. The field of the edited column is
    // replaced, and a column without a case, such as Trigger, changes nothing.
    const CORVShow& show = *currentShow();
    const bool isChecked = cell.checkState() == Qt::Checked;
    const int number = cell.data(QSceneItemModel::NumberRole).toInt();
    switch (cell.column()) {
    // Unticking the last enabled scene leaves enabled true. changeScene then finds no difference
    // and fills the list anew, which brings the tick back.
    case QSceneItemModel::Enabled:
        // One scene at least can be played.
        parameters.enabled = isChecked || show.GetNumberofScene(true) < 2;
        break;
    // Trimming serves the test alone: a name with spaces around it is stored as typed, while one
    // of nothing but spaces leaves the old name.
    case QSceneItemModel::Name:
        // Without a name it could follow no other scene.
        if (!cell.text().trimmed().isEmpty()) parameters.name = cell.text();
        break;
    case QSceneItemModel::Loops:
        parameters.nbLoop = number;
        break;
    // The number counts from 1, so 3 stands for GetScene(2). The next scene is kept by its name,
    // and an empty name means none.
    case QSceneItemModel::Next:
        parameters.nextScene = number == 0 ? QString() : show.GetScene(number - 1)->GetName();
        break;
    case QSceneItemModel::FirstFade:
        parameters.firstFade = isChecked;
        break;
    }
}

// Called once for each step to be changed, with that step's own parameters, so that the fields of
// the other columns keep their different values.
void takeEntry(const QStandardItem& cell, CORVStepParam& parameters)
{
    const QVariant value = cell.data(Qt::EditRole);
    switch (cell.column()) {
    case QStepItemModel::FadeTime:
        parameters.fadeTime = ORVTime(value.toTime()).wholeTicks();
        break;
    case QStepItemModel::HoldTime:
        parameters.waitTime = ORVTime(value.toTime()).wholeTicks();
        break;
    case QStepItemModel::Dimmer:
        parameters.dimmer = value.toInt();
        break;
    }
}

} // namespace

// --- Construction ---

QViewEditor::QViewEditor(QWidget* parent)
    : QFrame(parent), sceneModel_(new QSceneItemModel(this)), stepModel_(new QStepItemModel(this)),
      sceneList_(new QViewEditorList(sceneModel_, QTreeView::SingleSelection)),
      stepList_(new QViewEditorList(stepModel_, QTreeView::ExtendedSelection)),
      status_(new QControlStatusText("00:00:000"))
{
    setObjectName("mainView");
    setMinimumHeight(10);
    setUpColumns();
    createLayout();

    connect(sceneList_->selectionModel(), &QItemSelectionModel::currentRowChanged, this,
            &QViewEditor::OnCurrentSceneChanged);
    connect(sceneModel_, &QStandardItemModel::itemChanged, this, &QViewEditor::OnSceneItemChanged);
    connect(stepList_->selectionModel(), &QItemSelectionModel::selectionChanged, this,
            &QViewEditor::OnCurrentStepChanged);
    connect(stepModel_, &QStandardItemModel::itemChanged, this, &QViewEditor::OnStepItemChanged);
    // This must reach the view while the old show still exists, since the lists, the queued edits
    // and the clipboard depend on it.
    connect(theApp(), &ORV::showAboutToChange, this, &QViewEditor::releaseShow);
    // Sets the tools right for the state at the start, before a first update comes.
    updateActions();
}

QViewEditor::~QViewEditor() = default;

void QViewEditor::setUpColumns()
{
    const auto setNarrow = [](const QViewEditorList* list, int column) {
        list->header()->setSectionResizeMode(column, QHeaderView::Fixed);
        list->header()->resizeSection(column, kNarrowColumn);
    };
    setNarrow(sceneList_, QSceneItemModel::Enabled);
    sceneList_->setColumnWidth(QSceneItemModel::Name, kNameColumn);
    sceneList_->setColumnWidth(QSceneItemModel::Next, kNextColumn);
    setNarrow(sceneList_, QSceneItemModel::FirstFade);
    // A view doesn't take ownership of its delegates. They are deleted with this widget, their
    // parent.
    sceneList_->setItemDelegateForColumn(QSceneItemModel::Name, new LineEditDelegate(this));
    sceneList_->setItemDelegateForColumn(QSceneItemModel::Loops, new ComboLoopsDelegate(this));
    sceneList_->setItemDelegateForColumn(QSceneItemModel::Next, new ComboNextSceneDelegate(this));

    setNarrow(stepList_, QStepItemModel::Number);
    stepList_->setColumnWidth(QStepItemModel::FadeTime, kTimeColumn);
    stepList_->setColumnWidth(QStepItemModel::HoldTime, kTimeColumn);
    // Both time columns can share the delegate because they are in one view and it finds the
    // editor in question through sender().
    auto* timeDelegate = new QORVTimeDelegate(this);
    stepList_->setItemDelegateForColumn(QStepItemModel::FadeTime, timeDelegate);
    stepList_->setItemDelegateForColumn(QStepItemModel::HoldTime, timeDelegate);
    stepList_->setItemDelegateForColumn(QStepItemModel::Dimmer, new ProgressDelegate(this));
}

void QViewEditor::createLayout()
{
    auto* title = new QLabel(QtTralex::tr("Create your scenes..."));
    title->setObjectName("labelTitle");
    auto* groups = new QHBoxLayout;
    groups->setSpacing(kViewMargins.left());
    // Returns the row that holds the tool bar, so that the caller can fill the space beside it.
    // The stretch values of 3 and 2 divide the width: of 1000 pixels the scenes get about 600 and
    // the steps about 400.
    const auto addGroup = [groups](const char* name, int stretch, QToolBar* bar, QViewEditorList* list) {
        auto* group = new QGroupBox(QtTralex::tr(name));
        auto* layout = new QVBoxLayout(group);
        layout->setContentsMargins(kBoxMargins);
        layout->setSpacing(0);
        auto* tools = new QHBoxLayout;
        tools->addWidget(bar);
        layout->addLayout(tools);
        layout->addWidget(list);
        groups->addWidget(group, stretch);
        return tools;
    };
    addGroup("Scenes", 3, createSceneTools(), sceneList_)->addStretch();
    // Beside the tool bar, which would hide the text where it gets narrow.
    addGroup("Steps", 2, createStepTools(), stepList_)->addWidget(status_, 1);
    auto* layout = new QGridLayout(this);
    layout->setContentsMargins(kViewMargins);
    layout->setVerticalSpacing(0);
    layout->addWidget(title, 0, 0);
    layout->addLayout(groups, 1, 0);
    // Additional height goes to the lists, while the title keeps its own.
    layout->setRowStretch(1, 1);
}

QToolBar* QViewEditor::createSceneTools()
{
    // An entry's place in the table is its index in sceneActions_. The order must match the
    // constants used there, such as AddScene, DeleteScene and PlayScene.
    static const Tool kTools[] = {{"Add scene", ":/add.png", &QViewEditor::OnSceneAdd},
                                  {"Delete current scene", ":/delete.png", &QViewEditor::OnSceneDelete},
                                  {"Duplicate current scene", ":/copy.png", &QViewEditor::OnSceneCopy},
                                  {"Set Trigger", ":/settings.png", &QViewEditor::OnSceneSetTrigger},
                                  {"Move up", ":/up.png", &QViewEditor::OnSceneMoveUp},
                                  {"Move down", ":/down.png", &QViewEditor::OnSceneMoveDown},
                                  {"Play current scene", ":/play.png", &QViewEditor::OnScenePlay}};
    auto* bar = new QToolBar;
    sceneActions_ = addTools(bar, kTools);
    // The bar has a button for the action only after addTools has put it there.
    ClickFilter::countOnce(bar->widgetForAction(sceneActions_[DeleteScene]));
    return bar;
}

QToolBar* QViewEditor::createStepTools()
{
    // Record has no function and is always disabled.
    static const Tool kTools[] = {{"Add", ":/addStep.png", &QViewEditor::OnStepAdd},
                                  {"Delete", ":/delete.png", &QViewEditor::OnStepDelete},
                                  {"Copy", ":/copyStep.png", &QViewEditor::OnStepCopy},
                                  {"Paste", ":/pasteStep.png", &QViewEditor::OnStepPaste},
                                  {"Settings", ":/settings.png", &QViewEditor::OnStepSettings},
                                  {"Record", "://Resources/Icon/record.png", nullptr}};
    auto* bar = new QToolBar;
    stepActions_ = addTools(bar, kTools);
    ClickFilter::countOnce(bar->widgetForAction(stepActions_[DeleteStep]));
    bar->addSeparator();
    return bar;
}

template <size_t N>
QList<QAction*> QViewEditor::addTools(QToolBar* bar, const Tool (&tools)[N])
{
    QList<QAction*> actions;
    for (const Tool& tool : tools) {
        QAction* action = bar->addAction(QIcon(tool.icon), QtTralex::tr(tool.text));
        actions.append(action);
        // The action is in the list already, so a tool without a handler doesn't shift the indexes
        // of the others.
        if (!tool.handler) continue;
        connect(action, &QAction::triggered, this, [this, handler = tool.handler] {
            // The tool bar takes clicks until the tab has slid away, and in Live the playback changes the selection.
            if (theApp()->getCurrentTab() != EditorTab) return;
            // A tool bar doesn't take the focus from an open editor.
            finishEditing();
            // Announced after finishEditing, whose queued edits make their own announcement, and
            // before the handler changes the selection or the steps.
            emit stepsAboutToChange();
            (this->*handler)();
        });
    }
    return actions;
}

// --- Refreshing ---

void QViewEditor::updateSceneList()
{
    const QORVTimerLocker locker("QViewEditor::updateSceneList ");
    sceneList_->clearRows();
    if (const CORVShow* show = currentShow()) {
        const QList<CORVScene*> scenes = show->GetScenes();
        for (int i = 0; i < scenes.size(); ++i)
            sceneModel_->addSceneRow(*scenes[i], i);
        // Selecting the row leads to OnCurrentSceneChanged, which fills the step list, so this one
        // call refreshes both lists.
        if (show->GetCurrentScene()) sceneList_->selectRow(scenes.indexOf(show->GetCurrentScene()));
    }
    updateActions();
}

void QViewEditor::selectStepRows()
{
    const CORVScene* scene = currentShow()->GetCurrentScene();
    // The rows are collected once, so that finding a selected step is a lookup and not another
    // walk through the scene. With steps A, B and C, a selection of B and C gives rows 1 and 2.
    // The show must have a current scene here.
    QHash<const CORVStep*, int> rowOf;
    for (int row = 0; row < scene->GetNumberofStep(); ++row)
        rowOf.insert(scene->GetStep(row), row);
    QList<int> rows;
    for (const CORVStep* step : currentShow()->GetSelectedSteps())
        rows.append(rowOf.value(step));
    if (!rows.isEmpty()) stepList_->selectRows(rows);
}

void QViewEditor::OnUpdate()
{
    // A hidden view skips the filling, so its lists can be out of date until an update reaches it
    // while visible.
    if (isVisible()) updateSceneList();
}

void QViewEditor::updateView()
{
    const CORVShow* show = currentShow();
    // During playback the label shows the state of the scene. At rest it belongs to showTotals,
    // which this mustn't overwrite.
    if (show && show->IsPlaying() && isVisible() && show->GetCurrentScene())
        status_->setText(show->GetCurrentScene()->GetStatusText());
}

void QViewEditor::updateActions()
{
    const CORVShow* show = currentShow();
    // Null also without a show, so a test of the scene covers both cases below.
    const CORVScene* scene = show ? show->GetCurrentScene() : nullptr;
    const bool isPlaying = show && show->IsPlaying();
    sceneList_->setEnabled(!isPlaying);
    stepList_->setEnabled(!isPlaying);

    // A common rule comes first and the exceptions after it, so the order of these lines matters.
    for (QAction* action : qAsConst(sceneActions_))
        action->setEnabled(scene && !isPlaying);
    sceneActions_[AddScene]->setEnabled(show && !isPlaying);
    sceneActions_[DeleteScene]->setEnabled(scene && !isPlaying && show->GetNumberofScene() > 1);
    // Stays enabled during playback, because the same button then stops the scene.
    sceneActions_[PlayScene]->setEnabled(scene);
    sceneActions_[PlayScene]->setIcon(QIcon(isPlaying ? ":/stop.png" : ":/play.png"));
    sceneActions_[PlayScene]->setText(isPlaying ? "Stop scene" : "Play scene");

    // Of 4 steps, 3 selected ones may be deleted, but with all 4 selected the exception below
    // turns Delete off.
    for (QAction* action : qAsConst(stepActions_))
        action->setEnabled(scene && !isPlaying);
    // A scene keeps at least one step.
    if (scene && show->GetSelectedSteps().size() >= scene->GetNumberofStep())
        stepActions_[DeleteStep]->setEnabled(false);
    // OnStepPaste relies on this, as it uses the clipboard without asking whether there is one.
    if (!clipboard_) stepActions_[PasteStep]->setEnabled(false);
    stepActions_[RecordStep]->setEnabled(false);
}

void QViewEditor::showTotals()
{
    const CORVScene* scene = currentShow()->GetCurrentScene();
    // The four texts are put in by one call to arg, so a % sign in one of them isn't taken for a
    // place to fill.
    status_->setText(QString("%1: %2 - %3: %4")
                         .arg(QtTralex::tr("Number of steps"), QString::number(scene->GetNumberofStep()),
                              QtTralex::tr("Total time"), scene->GetTotalTime().toString()));
    status_->setToolTip(status_->text()); // a narrow window cuts the text off
}

void QViewEditor::releaseShow()
{
    // Edits queued by applyLater hold pointers to scenes and steps of the old show and mustn't run
    // once it is gone. This drops the other queued calls to this view as well.
    QCoreApplication::removePostedEvents(this, QEvent::MetaCall);
    const QORVTimerLocker locker("QViewEditor::releaseShow ");
    // While the flag is set, the selection changes caused by emptying the step list aren't passed
    // on to the show.
    const QScopedValueRollback filling(fillingSteps_, true);
    sceneList_->clearRows();
    stepList_->clearRows();
    // Must come before updateActions, which then disables Paste.
    clipboard_.reset();
    updateActions();
}

void QViewEditor::finishEditing()
{
    sceneList_->finishEditing();
    stepList_->finishEditing();
    // A committed cell has only queued its change, and this runs it now. So if a name is typed and
    // Duplicate clicked at once, the rename is pushed first and the copy is made from the new
    // name.
    QCoreApplication::sendPostedEvents(this, QEvent::MetaCall);
}

void QViewEditor::applyLater(const std::function<void()>& edit)
{
    // A command fills the lists anew, which would delete the item while its itemChanged is still
    // being handled. The call therefore waits for the event loop. It holds a copy of the edit,
    // because the caller's function object is gone by then.
    const auto run = [this, edit] {
        const QORVTimerLocker locker("QViewEditor::applyLater ");
        emit stepsAboutToChange();
        edit();
    };
    QMetaObject::invokeMethod(this, run, Qt::QueuedConnection);
}

// --- Scenes ---

CORVScene* QViewEditor::selectedScene() const
{
    const CORVShow* show = currentShow();
    return show ? show->GetScene(sceneList_->currentRow()) : nullptr;
}

void QViewEditor::OnCurrentSceneChanged()
{
    CORVScene* scene = selectedScene();
    // The current row changes also when the list is emptied, and then there is no scene to show.
    if (!scene) return;
    const QORVTimerLocker locker("QViewEditor::OnCurrentSceneChanged ");
    emit stepsAboutToChange();
    // When the lists are only filled anew, the scene goes on playing, and its steps stay selected.
    if (scene != currentShow()->GetCurrentScene()) currentShow()->SetCurrentScene(scene);
    {
        // Emptying and filling the list changes its selection, which would overwrite the show's
        // selected steps before selectStepRows has read them. The flag falls back at the end of
        // the block, so the selection made after it is handled normally.
        const QScopedValueRollback filling(fillingSteps_, true);
        stepList_->clearRows();
        for (int i = 0; i < scene->GetNumberofStep(); ++i)
            stepModel_->addStepRow(*scene->GetStep(i), i);
    }
    selectStepRows();
    showTotals();
}

void QViewEditor::OnSceneAdd()
{
    auto scene = std::make_unique<CORVScene>();
    // Gives the new scene its first step, as a scene must have at least one.
    scene->InsertStep(false);
    // The new scene goes below the current one: with row 2 current it gets place 3.
    push(new AddSceneCommand(std::move(scene), sceneList_->currentRow() + 1));
}

void QViewEditor::OnSceneDelete()
{
    CORVScene* scene = selectedScene();
    if (scene) push(new DeleteSceneCommand(scene, sceneList_->currentRow()));
}

void QViewEditor::OnSceneCopy()
{
    const CORVScene* scene = selectedScene();
    if (!scene) return;
    auto copy = std::make_unique<CORVScene>();
    copy->Copy(*scene);
    // A scene names its successor, so a copy under the same name would leave it open which of the
    // two is meant.
    copy->SetName(nameOfCopy(scene->GetName()));
    // What starts a scene stays with the original.
    copy->SetKeyShortcut({});
    copy->SetPort(0);
    copy->SetTimeTriggerOn(false);
    // The copy goes to the end: in a show of 5 scenes, counted from 0, it gets place 5.
    push(new AddSceneCommand(std::move(copy), currentShow()->GetNumberofScene()));
}

void QViewEditor::OnSceneSetTrigger()
{
    const CORVScene* scene = selectedScene();
    if (!scene) return;
    QDialogTriggerSettings dialog(*scene, this);
    if (Dialogs::exec(dialog) == QDialog::Accepted) changeScene(scene, dialog.parameters());
}

// The scene may have another place by now, or none: a learned command works also while a dialog is open.
void QViewEditor::changeScene(const CORVScene* scene, const CORVSceneParam& parameters)
{
    // The search compares addresses and doesn't look into the scene, so it works also for one that
    // has been removed. The cast is there for the type of the list; nothing is changed through it.
    const int position = currentShow()->GetScenes().indexOf(const_cast<CORVScene*>(scene));
    if (position < 0) return;
    // The comparison is with the values of this moment, not with those from the time of the edit,
    // so an entry that changes nothing leaves no empty step in the undo history.
    CORVSceneParam present;
    scene->GetParameters(present);
    if (parameters != present)
        push(new ChangeSceneCommand(position, parameters));
    else
        updateSceneList(); // a cell may show an entry that was refused
}

void QViewEditor::moveScene(int distance)
{
    const int from = sceneList_->currentRow();
    const int to = from + distance;
    // GetScene gives null for a place outside the show. Moving row 0 up asks for place -1, and
    // moving the last row down for one past the end, and neither pushes a command.
    if (selectedScene() && currentShow()->GetScene(to)) push(new ChangePositionSceneCommand(from, to));
}

void QViewEditor::OnSceneMoveUp()
{
    moveScene(-1);
}

void QViewEditor::OnSceneMoveDown()
{
    moveScene(1);
}

void QViewEditor::OnScenePlay()
{
    CORVShow* show = currentShow();
    const QORVTimerLocker locker("QViewEditor::OnScenePlay ");
    if (show->IsPlaying()) {
        // Stopping comes first because OnCurrentStepChanged ignores selections during playback.
        // After it, the row selected below reaches the show, and the list is at the step where the
        // scene has stopped.
        show->Stop();
        showTotals();
        stepList_->selectRow(currentStep());
    } else {
        show->Play();
    }
    updateActions();
    // The state is asked for again, so listeners hear what the show really does after the call.
    emit playingChanged(show->IsPlaying());
}

void QViewEditor::OnSceneItemChanged(QStandardItem* item)
{
    CORVScene* scene = currentShow()->GetScene(item->row());
    // Ticking a box doesn't choose its row by itself. Where a cell has an editor, opening it did so already.
    if (item->data(Qt::CheckStateRole).isValid()) sceneList_->selectRow(item->row());
    // The new values are worked out now, while the item exists. The queued call gets them as a
    // copy, along with the scene's address, which changeScene looks up again.
    CORVSceneParam parameters;
    scene->GetParameters(parameters);
    takeEntry(*item, parameters);
    applyLater([this, scene, parameters] { changeScene(scene, parameters); });
}

// --- Steps ---

QList<CORVStep*> QViewEditor::selectedSteps() const
{
    const CORVScene* scene = currentShow()->GetCurrentScene();
    QList<CORVStep*> steps;
    // Rows stand in the order of the scene's steps, so a row number is also the step's index.
    for (const QModelIndex& row : stepList_->selectedRows())
        steps.append(scene->GetStep(row.row()));
    return steps;
}

int QViewEditor::currentStep() const
{
    const CORVScene* scene = currentShow()->GetCurrentScene();
    return scene->GetStepIndex(scene->GetCurrentStep());
}

void QViewEditor::OnCurrentStepChanged()
{
    CORVShow* show = currentShow();
    // Nothing is passed on while the list is being filled, without a show, during playback, or
    // when there is no row that could be selected instead.
    if (fillingSteps_ || !show || show->IsPlaying() || stepModel_->rowCount() == 0) return;
    const QList<CORVStep*> steps = selectedSteps();
    // Selecting row 0 brings another call of this method, now with one step, and that call does
    // the work.
    if (steps.isEmpty()) {
        // What the faders change always goes into some step.
        stepList_->selectRow(0);
        return;
    }
    const QORVTimerLocker locker("QViewEditor::OnCurrentStepChanged ");
    emit stepsAboutToChange();
    show->SelectSteps(steps);
    updateActions();
}

void QViewEditor::OnStepAdd()
{
    // Read before the push, since the command may change which step is current. With the current
    // step in row 2, the new one is placed in row 3 and selected there.
    const int row = currentStep();
    push(new AddStepCommand(currentShow()->GetCurrentScene(), row + 1, 1));
    stepList_->selectRow(row + 1);
}

void QViewEditor::OnStepDelete()
{
    push(new DeleteStepCommand(currentShow()->GetCurrentScene(), selectedSteps()));
}

void QViewEditor::OnStepCopy()
{
    CORVStepList copies;
    // The clipboard gets copies, so later edits or the deletion of the originals don't affect what
    // is pasted.
    for (const CORVStep* step : selectedSteps())
        copies.push_back(std::make_unique<CORVStep>(*step));
    const QORVTimerLocker locker("QViewEditor::OnStepCopy ");
    clipboard_ = currentShow()->Follow(std::make_shared<CORVScene>());
    clipboard_->AppendSteps(std::move(copies));
    updateActions();
}

void QViewEditor::OnStepPaste()
{
    const int row = currentStep();
    // The command gets the current row itself, not the one after it as in OnStepAdd; the row
    // selected next is the one below. The clipboard keeps its steps and can be pasted again.
    push(new PasteStepCommand(currentShow()->GetCurrentScene(), clipboard_->GetSteps(), row));
    stepList_->selectRow(row + 1);
}

void QViewEditor::OnStepSettings()
{
    const QList<CORVStep*> steps = currentShow()->GetSelectedSteps();
    if (steps.isEmpty()) return;
    // The dialog starts from the last of the selected steps. Its entries are then written into the
    // parameters of each selected step in turn.
    QDialogStepSettings dialog(*steps.last(), this);
    if (Dialogs::exec(dialog) != QDialog::Accepted) return;
    QList<CORVStepParam> parameters;
    for (const CORVStep* step : steps) {
        parameters.append(CORVStepParam());
        step->GetParameters(parameters.last());
        dialog.takeEntries(parameters.last());
    }
    changeSteps(steps, parameters);
}

void QViewEditor::changeSteps(const QList<CORVStep*>& steps, const QList<CORVStepParam>& parameters)
{
    // Both lists run in parallel, so parameters[i] belongs to steps[i] and the lengths must be
    // equal. If three steps should get a dimmer of 50 and all have it, nothing is pushed; if one
    // differs, a single command covers the three, and one undo takes it back.
    const auto hasAlready = [](const CORVStep* step, const CORVStepParam& wanted) {
        CORVStepParam present;
        step->GetParameters(present);
        return present == wanted;
    };
    if (!std::equal(steps.begin(), steps.end(), parameters.begin(), hasAlready))
        push(new ChangeStepCommand(steps, parameters));
}

void QViewEditor::OnStepItemChanged(QStandardItem* item)
{
    const CORVScene* scene = currentShow()->GetCurrentScene();
    CORVStep* edited = scene->GetStep(item->row());
    QList<CORVStep*> steps = selectedSteps();
    // The user may have selected others already when an editor that was left open gives its entry.
    if (!steps.contains(edited)) steps = {edited};

    // If three steps are selected and the dimmer of one is set to 70, the three get 70 but keep
    // their own times.
    QList<CORVStepParam> parameters;
    for (const CORVStep* step : qAsConst(steps)) {
        CORVStepParam changed;
        step->GetParameters(changed);
        takeEntry(*item, changed);
        parameters.append(changed);
    }
    // The steps are fixed at this point, so a selection made before the queued call runs doesn't
    // redirect the entry.
    applyLater([this, steps, parameters] { changeSteps(steps, parameters); });
}
