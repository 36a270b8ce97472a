// The Editor tab: the scenes of the show beside the steps of the current scene. Every edit is an undo command, and
// every command makes the view fill both lists anew. Built by the main window before any show exists; GUI thread.
#pragma once

#include <QFrame>
#include <QList>

#include <functional>
#include <memory>

class CORVScene;
class CORVStep;
class QAction;
class QControlStatusText;
class QSceneItemModel;
class QStandardItem;
class QStepItemModel;
class QToolBar;
class QViewEditorList;
struct CORVSceneParam;
struct CORVStepParam;

class QViewEditor : public QFrame
{
    Q_OBJECT

public:
    explicit QViewEditor(QWidget* parent = nullptr);
    ~QViewEditor() override;

    // Fills both lists from the show. What was selected stays selected.
    void updateSceneList();
    // Takes the entry of a cell that is still being edited.
    void finishEditing();

public slots:
    // The show has changed.
    void OnUpdate();
    // After each tick, with the playback mutex held: shows what the playing scene does.
    void updateView();

signals:
    // Other steps are about to be selected or edited: what was changed on the faders still belongs to the present ones.
    void stepsAboutToChange();
    // The user has started or stopped the current scene.
    void playingChanged(bool playing);

private slots:
    void OnSceneAdd();
    void OnSceneDelete();
    void OnSceneCopy();
    void OnSceneSetTrigger();
    void OnSceneMoveUp();
    void OnSceneMoveDown();
    void OnScenePlay();

    void OnStepAdd();
    void OnStepDelete();
    void OnStepCopy();
    void OnStepPaste();
    void OnStepSettings();

    void OnCurrentSceneChanged();
    void OnSceneItemChanged(QStandardItem* item);
    void OnCurrentStepChanged();
    void OnStepItemChanged(QStandardItem* item);

private:
    // The places in the tool bars.
    enum SceneAction { AddScene, DeleteScene, CopyScene, SetTrigger, MoveUp, MoveDown, PlayScene };
    enum StepAction { AddStep, DeleteStep, CopyStep, PasteStep, StepSettings, RecordStep };
    struct Tool
    {
        const char* text;
        const char* icon;
        void (QViewEditor::*handler)();
    };

    void setUpColumns();
    void createLayout();
    QToolBar* createSceneTools();
    QToolBar* createStepTools();
    template <size_t N>
    QList<QAction*> addTools(QToolBar* bar, const Tool (&tools)[N]);
    void updateActions();
    void showTotals();
    void releaseShow();

    void moveScene(int distance);
    // One command each, or none where everything is so already.
    void changeScene(const CORVScene* scene, const CORVSceneParam& parameters);
    void changeSteps(const QList<CORVStep*>& steps, const QList<CORVStepParam>& parameters);
    CORVScene* selectedScene() const;
    // The steps of the current scene whose rows are selected.
    QList<CORVStep*> selectedSteps() const;
    // The place of the one that was selected last. The list's own current row may be one that was just let go.
    int currentStep() const;
    // The other way round: selects the rows of the steps that are selected in the show.
    void selectStepRows();
    // Runs an edit once the list that reports it has closed its editor, which the edit's refill would take away.
    void applyLater(const std::function<void()>& edit);

    QSceneItemModel* sceneModel_;
    QStepItemModel* stepModel_;
    QViewEditorList* sceneList_;
    QViewEditorList* stepList_;
    QList<QAction*> sceneActions_;
    QList<QAction*> stepActions_;
    QControlStatusText* status_;
    // A scene outside the show's list that holds the copied steps: the show keeps it in step with its universes. Null
    // until something is copied.
    std::shared_ptr<CORVScene> clipboard_;
    // The step list is being filled: what it reports is no choice of the user's.
    bool fillingSteps_ = false;
};
