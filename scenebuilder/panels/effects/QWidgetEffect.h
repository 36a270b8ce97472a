// The panel of one effect: a button for each generator of its family, and a slider for each parameter of the chosen
// one. It owns the effect and knows the beams that play it. GUI thread.
#pragma once

#include "Core/patch/CORVFixtureGroup.h"
#include "scenebuilder/generate/EffectLayer.h"

#include <QWidget>

class QButtonGroup;
class QControlSliderParameter;
class QGroupBox;
class QVBoxLayout;

class QWidgetEffect : public QWidget
{
    Q_OBJECT

public:
    QEffect* effect() const { return layer_.effect.get(); }
    EffectLayer* layer() { return &layer_; }

    const QList<CORVFixtureBeam*>& fixtureBeams() const { return layer_.beams; }
    void setFixtureBeams(const QList<CORVFixtureBeam*>& beams);
    // Lets go of the beams that are no longer in the show, until undo brings them back.
    virtual void fixturesChanged();

signals:
    // The user has chosen other beams in the panel itself.
    void ListOfFixtureChanged(QWidgetEffect* panel);

protected:
    // A derived constructor adds its widgets and then chooses the first generator.
    QWidgetEffect(const EffectRegistry& registry, QWidget* parent);
    // Between the buttons and the parameters.
    void addSetting(QWidget* widget);
    // Above the sliders.
    void setView(QWidget* view, Qt::Alignment alignment = {});
    // The new effect takes over the period of the old one, which stays if the new one gets no file.
    void OnButtonGroupEffectsClicked(int id);

    // Called while the old effect still exists.
    virtual void effectChanged() = 0;
    virtual void updateFixtureBeams() {}
    void playOn(const QList<CORVFixtureBeam*>& beams);

private:
    QWidget* createButtons();
    void showParameters();
    void OnSliderEffectChanged(int number);

    const EffectRegistry& registry_;
    QButtonGroup* generators_;
    int generator_ = 0; // the chosen one
    EffectLayer layer_;
    CORVFixtureGroup chosen_; // the layer's beams, and those that were deleted since
    QVBoxLayout* layout_;
    QGroupBox* parameters_;
    QVBoxLayout* parametersLayout_;
    QWidget* view_ = nullptr;
    QList<QControlSliderParameter*> sliders_;
};
