// An editor view with the checker window, and the gestures with which a user works on its channel strip.
#pragma once

#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/channels/CDrawEffects.h"
#include "editor/controls/channels/ChannelTypeTable.h"
#include "editor/controls/palette/CColorManufacturer.h"
#include "editor/controls/palette/CDrawPresets.h"
#include "editor/controls/presets/CChannelPresets.h"
#include "editor/dialogs/checker/CheckLibDlg.h"
#include "tests/editor/ChannelTexts.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PopupUser.h"

#include <QLineEdit>

namespace zephora {

class StripTest : public EditorTest
{
protected:
    static constexpr int kPanTiltRow = 1;
    static constexpr int kRgbRow = 24;
    // A point of the view's ground, beside every control.
    static constexpr QPoint kOutside{5, 5};

    CMode& mode() const { return strip.currentMode(); }
    QPoint cell(int row) const { return CDrawEffects::cell(row, effects.size()).center(); }
    ChannelZones tile(int index) const { return ChannelZones(strip.stripLayout().tile(index)); }
    QPoint tilePoint(int index) const { return tile(index).icon.center(); }
    QPoint presetPoint(int index) const { return editor.zones(index).icon.center(); }

    void appendRow(int row) { mouse.doubleClick(effects, cell(row)); }
    void append(std::initializer_list<ChannelType> types)
    {
        for (const ChannelType type : types)
            appendRow(listPositionOf(type));
        strip.scrollTo(0);
    }

    void chooseOnChannel(int index, const QString& entry)
    {
        strip.scrollTo(index * kChannelTileWidth);
        choose(strip, tilePoint(index), entry);
    }
    void choose(QWidget& control, const QPoint& point, const QString& entry)
    {
        user.choices = QStringList{entry};
        mouse.click(control, point, Qt::RightButton);
    }

    // Replaces the text of the open box and presses the key.
    void type(const QString& text, Qt::Key key = Qt::Key_Return)
    {
        for (QLineEdit* box : strip.findChildren<QLineEdit*>()) {
            if (!box->isVisible()) continue;
            box->setText(text);
            return pressKey(*box, key);
        }
        ADD_FAILURE() << "no box is open";
    }

    static CCurPreset color(const QString& name, ColorRef value = kWhite)
    {
        CCurPreset entry;
        entry.kind = PresetFunction::Color;
        entry.name = name;
        entry.color = value;
        return entry;
    }
    CCurPreset fromCatalogue(PresetFamily family, int index) const
    {
        return {context.catalogues.presets(family).at(index), family};
    }

    // Holds the button on presets, as a palette does.
    void pickUp(const QVector<CCurPreset>& presets)
    {
        mouse.moveTo(view, kOutside);
        mouse.press();
        context.drag.curPresets = presets;
        context.drag.dragPendingPresets = true;
    }
    // Carries what is held over a channel's tile, which opens its editor, and drops it on the first preset.
    void dropOn(int channel)
    {
        strip.scrollTo(channel * kChannelTileWidth);
        mouse.moveTo(strip, tilePoint(channel));
        mouse.moveTo(editor, {20, 60});
        mouse.release();
    }
    void dropPresets(int channel, const QVector<CCurPreset>& presets)
    {
        pickUp(presets);
        dropOn(channel);
    }
    // The same with cells that are selected in the palette.
    void dragFromPalette(int channel, PresetFamily family, const QVector<int>& cells)
    {
        CDrawPresets& palette = *view.presetPalette();
        mouse.click(palette, CDrawPresets::tabRect(family).center());
        CellGrid& grid = family == PresetFamily::ColorFilters ? palette.colorFilters().grid() : palette.icons();
        mouse.modifiers = Qt::ControlModifier;
        for (const int cell : cells)
            mouse.click(grid, grid.cellRect(cell).center());
        mouse.press();
        mouse.modifiers = Qt::NoModifier;
        dropOn(channel);
    }

    CheckLibDlg checker{context};
    PopupUser user;
    CDrawChannels& strip = *view.channelStrip();
    CDrawEffects& effects = *view.effectPalette();
    CChannelPresets& editor = strip.presetEditor();
};

} // namespace zephora
