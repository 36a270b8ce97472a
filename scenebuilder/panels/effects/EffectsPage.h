// The "Effects" page: the list of the effects that the user is composing, each a panel in a box that folds up, and the
// tool bar that adds, deletes and generates them. The selected effect and the plan's selection follow each other. GUI
// thread.
#pragma once

#include <QWidget>

class EffectStack;
class QControlSliderParameter;
class QControlTimeEditor;
class QGraphicsView2D;
class QToolBar;
class QVBoxLayout;
class QViewItemBox;
class QViewScene2D;
class QWidgetEffect;

class EffectsPage : public QWidget
{
    Q_OBJECT

public:
    // The effects have to be cleared before the view's plan or the stack goes.
    EffectsPage(QGraphicsView2D* view, EffectStack& stack);

    void addColorEffect();
    void addCurveEffect();
    void addPositionEffect();
    // The fixtures return to the values of the last selected step.
    void clearEffects();
    void generateEffect();
    bool hasEffects() const { return !panels_.isEmpty(); }

    // While a scene plays, the effects wait: they play on no fixture, have no box on the plan, and keep their beams.
    void setWaiting(bool waiting);
    // Other fixtures are patched. Called when the plan shows them.
    void fixturesChanged();

    // The user has selected other beams on the plan: the selected effect takes them. Under another page they are meant
    // for something else; then no effect is selected any more.
    void takeSelection();
    // Selects the beams of the selected effect on the plan, if this page is shown and no scene plays.
    void showBeams();
    // After each tick.
    void updateView();

signals:
    // Fixtures stay where they are while colour effects are being composed.
    void moveLocked(bool locked);
    // The plan shows the beams of another effect as selected.
    void beamsShown();

private:
    QToolBar* createToolBar();
    void addEffect(QWidgetEffect* panel, const char* title);
    void deleteEffect();
    void deletePanel(QWidgetEffect* panel);
    void markSelected(QWidgetEffect* panel);
    void OnEffectSelectionChanged(QWidgetEffect* panel);
    void OnBoxPressed(QViewItemBox* box);
    void OnTimeEffectChanged(const QTime& time);
    void updateActions();
    void updateMoveLock();

    QGraphicsView2D* view_;
    QViewScene2D* plan_;
    EffectStack& stack_;
    // In the order in which they were added and are applied; the newest is shown on top.
    QList<QWidgetEffect*> panels_;
    QWidgetEffect* selected_ = nullptr;
    bool isWaiting_ = false;

    QVBoxLayout* list_;
    QControlTimeEditor* duration_;
    QControlSliderParameter* compression_;
    QAction* delete_;
    QAction* cancel_;
    QAction* generate_;
};
