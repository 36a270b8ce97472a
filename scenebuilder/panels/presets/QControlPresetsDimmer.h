// The presets ring as a dimmer for every type of fixture: one preset of its own, and no channel. GUI thread.
#pragma once

#include "widgets/pickers/QControlPresets.h"

#include <memory>

class QControlPresetsDimmer : public QControlPresets
{
    Q_OBJECT

public:
    QControlPresetsDimmer(QWidget* parent, int radius);
    ~QControlPresetsDimmer() override;

    // Shows a level; emits nothing.
    void setDimmerValue(int level) { selectPreset(dimmer_.get(), level); }

signals:
    // In the place of the ring's own signals.
    void dimmerChanging(CZFLPreset* pPreset, const RangeValue& value);
    void dimmerChanged(CZFLPreset* pPreset, const RangeValue& value);

private:
    void emitChanging(CZFLPreset* preset, const RangeValue& value) override { emit dimmerChanging(preset, value); }
    void emitChanged(CZFLPreset* preset, const RangeValue& value) override { emit dimmerChanged(preset, value); }

    std::unique_ptr<CZFLPreset> dimmer_;
};
