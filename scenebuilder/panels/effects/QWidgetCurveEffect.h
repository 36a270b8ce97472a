// The panel of a curve effect, with its curve and the lists of the beams and the channels that play it.
#pragma once

#include "scenebuilder/panels/effects/QWidgetEffect.h"

class QControlCheckableComboBox;
class QControlCurve;

class QWidgetCurveEffect : public QWidgetEffect
{
    Q_OBJECT

public:
    explicit QWidgetCurveEffect(QWidget* parent = nullptr);

    QList<const CZFLChannel*> checkedChannels() const;
    void fixturesChanged() override;

private:
    QControlCheckableComboBox* addList(const char* label);
    void fillFixtureList();
    void fillChannelList();
    void OnFixtureCheckChanged();
    void OnChannelCheckChanged();
    void playOnCheckedChannels();
    void effectChanged() override;
    void updateFixtureBeams() override;

    QControlCurve* curve_;
    QControlCheckableComboBox* beamList_;
    QControlCheckableComboBox* channelList_;
    // What the rows of the lists stand for.
    QList<CORVFixtureBeam*> beams_;
    QList<const CZFLChannel*> channels_;
    // The checked ones, and those that have left the list with their fixtures.
    QList<const CZFLChannel*> chosenChannels_;
};
