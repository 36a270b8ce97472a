// The scene builder: a tool window with the plan of the show's fixtures, the tools that work on it, the presets panel
// and the effects. It ties these together and keeps them in step with the show. Made once by the main window, before
// any show exists; GUI thread, except processTask.
#pragma once

#include "scenebuilder/generate/EffectStack.h"

#include <QDialog>

class CORVFixture;
class EffectsPage;
class GroupBar;
class PlanToolBar;
class PresetsPanel;
class QGraphicsView2D;
class QTabWidget;
class QViewScene2D;

class QView2D : public QDialog
{
    Q_OBJECT

public:
    explicit QView2D(QWidget* parent = nullptr);
    ~QView2D() override;

    // Previews the effects on the live values while the window is shown. In the playback thread, with the playback
    // mutex held; touches no widget.
    void processTask();

    // While a scene plays the effects wait, and fixtures stay where they are unless the user asks.
    void setLiveMode(bool live);
    // Asks before effects that aren't generated are lost. False: the user keeps them.
    bool mayLoseEffects();
    void discardEffects();
    // The preview pauses while the user changes levels by hand.
    void setChannelsChanged(bool changing);

public slots:
    // The show has changed: builds the plan anew if its fixtures are others.
    void OnUpdate();
    // After each tick, with the playback mutex held: the plan follows the live values.
    void updateView();
    void OnFixtureDataChanged();

protected:
    void showEvent(QShowEvent* event) override;
    void hideEvent(QHideEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    bool event(QEvent* event) override;

private:
    QWidget* createPlan();
    QWidget* createTabs();
    void clearPlan();
    // Lets go of everything that belongs to the show.
    void leaveShow();
    void cancelGesture();
    void selectionChanged();
    void OnTabPresetsEffectsChanged();

    EffectStack effects_;
    QViewScene2D* plan_;
    QGraphicsView2D* view_;
    PlanToolBar* planBar_;
    GroupBar* groupBar_;
    QTabWidget* tabs_;
    PresetsPanel* presets_;
    EffectsPage* effectsPage_;

    // Those that the plan was built from.
    QList<CORVFixture*> fixtures_;
    bool liveMode_ = false;
    // The page that the tabs return to when the live mode changes.
    QWidget* otherPage_;
    // The fan was switched on by holding Ctrl.
    bool ctrlHeld_ = false;
};
