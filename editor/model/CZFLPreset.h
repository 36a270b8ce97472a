// One preset: a range of DMX values of a channel and what the fixture does there. Owned by its channel.
#pragma once

#include "editor/model/PresetFunction.h"
#include "editor/support/ColorRef.h"

#include <QString>

namespace zephora {

class CZFLChannel;

class CZFLPreset
{
public:
    CZFLPreset() = default;
    // Copies the links as they are.
    CZFLPreset(const CZFLPreset&) = default;
    virtual ~CZFLPreset() = default;

    void reset() { *this = CZFLPreset(); }
    void copyValues(const CZFLPreset& source) { *this = source; }

    PresetFunction function = PresetFunction::Undefined;
    QString name;
    QString icon;     // without extension, relative to the application folder
    QString id;       // group label that alike presets share, such as "GRP0"
    int position = 0; // place in the channel's list when it was read; not saved

    quint8 dmxStart = 0;
    quint8 dmxEnd = 0;
    quint8 dmxDefault = 0; // sent when the preset is chosen
    bool isDefault = false;
    bool showDimmer = false; // the preset varies over its range and is shown with a level

    ColorRef color = kWhite;
    ColorRef color2 = kWhite; // of a half colour or a filter
    int target = -1;          // index of the channel that the preset acts on
    int paramMin = 0;         // the function's parameter at dmxStart
    int paramMax = 0;         // and at dmxEnd
    quint8 levelMin = 0;
    quint8 levelMax = 255;
    bool effect = false;
    bool random = false;
    bool priority = false;
    int prismType = 0;
    bool rotary = false;
    bool shake = false;
    bool selfRotary = false;
    bool indexed = false;

    // Links into the same mode, derived by resolveLinks.
    CZFLChannel* fineChannel = nullptr;
    CZFLChannel* targetChannel = nullptr;

protected:
    CZFLPreset& operator=(const CZFLPreset&) = default;
};

} // namespace zephora
