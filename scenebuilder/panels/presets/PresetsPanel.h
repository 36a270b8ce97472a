// The "Presets" page: pickers for all fixtures and for each type. With the select tool they work on the selected beams;
// with the pen or the paint bucket they fill one of two slots, which those tools apply. GUI thread.
#pragma once

#include "Core/commands/steps/LevelGesture.h"
#include "Core/patch/DmxLevels.h"
#include "scenebuilder/panels/presets/PresetSlot.h"

#include <QWidget>

#include <array>
#include <functional>

class BeamEditor;
class BuilderToolBar;
class CORVFixture;
class CORVStep;
class EffectStack;
class PresetsPage;
class QActionGroup;
class QGraphicsItem;
class QGraphicsOpacityEffect;
class QTabWidget;
class QToolBar;
class QViewScene2D;

class PresetsPanel : public QWidget
{
    Q_OBJECT

public:
    // The effects pause while a picker is being dragged.
    PresetsPanel(QViewScene2D* plan, EffectStack& effects);

    // One page for each type among the fixtures.
    void addPages(const QList<CORVFixture*>& fixtures);
    // Lets go of all types.
    void removePages();
    void showAllFixtures();
    // The plan, the fan and the pickers follow the current page.
    void OnTabChanged();

    // After a change of the selection or of the tool.
    void selectionChanged();
    // Shows the values of the last selected beam; once the user lets go, if a picker is in hand.
    void updatePresetsPanel();
    bool isInHand() const;
    // While the fan is on, the pickers take ranges.
    void setFan(bool on);
    // After each tick, with the playback mutex held: the pickers follow the selected step, and while a scene plays,
    // what would do nothing is disabled.
    void updateView();

private:
    QToolBar* createToolBar();
    void addFanButton(BuilderToolBar* bar);
    void addPage(CZFLFixture* type, const QString& title);
    PresetsPage* page() const;
    void updatePresetIcons();
    void updateClearedPage();
    // Those of the fixture that the pickers show. The step is only compared.
    struct StepValues
    {
        const CORVStep* step = nullptr;
        CFixtureDmx values;

        bool operator!=(const StepValues& other) const
        {
            return step != other.step || !values.HasSameValues(other.values);
        }
    };
    StepValues selectedValues() const;

    BeamEditor editor();
    // What a picker's two reports do. A finished change is recorded, or goes into the checked slot.
    void changing(const std::function<void(const BeamEditor&)>& set);
    void changed(const std::function<void(PresetSlot&)>& fill);
    void beginTrial(QObject* dialog);
    void dropColors();
    void beamOn();
    void reset();
    void itemDrawedWithPen(QGraphicsItem* item, uchar type);
    void itemDrawedWithPaint(QGraphicsItem* item, uchar type);

    QViewScene2D* plan_;
    EffectStack& effects_;
    QTabWidget* categories_;
    QGraphicsOpacityEffect* pale_;
    QActionGroup* slotActions_;
    QAction* fan_;
    QAction* beamOn_;
    RampShape fanShape_ = RampShape::Rising;
    StepValues shown_;
    bool isOutdated_ = false;
    // For the left and the right mouse button.
    std::array<PresetSlot, 2> slots_;
    LevelGesture& gesture_ = LevelGesture::current();
};
