// The pickers for one type of fixture, or those that work on all fixtures. GUI thread.
#pragma once

#include "widgets/pickers/PickerRanges.h"

#include <QScrollArea>

class CORVFixtureBeam;
class CZFLChannel;
class CZFLFixture;
class CZFLPreset;
class QControlPopup;

class PresetsPage : public QScrollArea
{
    Q_OBJECT

public:
    // Null for all fixtures. The type outlives the page.
    explicit PresetsPage(CZFLFixture* type);

    const CZFLFixture* type() const { return type_; }
    void setRangeMode(bool on);
    // Whether the user works with one of the pickers.
    bool isInHand() const;
    void endGesture();
    // Shows a beam's live values, or none. With the playback mutex held.
    void showValues(const CORVFixtureBeam* beam);

signals:
    // Before a press reaches a picker that shows no values.
    void touched();
    // What the pickers report.
    void colorChanging(const RangeColor& color, ColorPart part);
    void colorChanged(const RangeColor& color);
    void colorsTried(QObject* dialog);
    void colorsDropped();
    void dimmerChanging(CZFLPreset* preset, const RangeValue& value);
    void dimmerChanged(CZFLPreset* preset, const RangeValue& value);
    void panTiltChanging(const RangePoint& position, PositionPart part);
    void panTiltChanged(const RangePoint& position);
    void presetChanging(CZFLChannel* channel, CZFLPreset* preset, const RangeValue& value);
    void presetChanged(CZFLChannel* channel, CZFLPreset* preset, const RangeValue& value);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void fillPresetsPage();
    void addDimmer();
    void addPanTilt();
    void addColorWheel();
    void addPresets(CZFLChannel* channel);

    CZFLFixture* type_;
    QList<QControlPopup*> controls_;
    bool isCleared_ = true;
};
