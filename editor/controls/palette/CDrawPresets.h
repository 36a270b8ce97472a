// The palette from which presets are put into channels: a tab for each family, above the colour picker, the colour
// filters or the family's icons. It never changes the fixture type itself; it only fills the pending presets.
#pragma once

#include "editor/controls/palette/CellGrid.h"

namespace zephora {

class CColorManufacturer;
class CColorPicker;
class CGoboPreviewWnd;

class CDrawPresets : public DrawnControl
{
    Q_OBJECT

public:
    static constexpr QRect kGoboButton{32, 40, 292, 24};

    CDrawPresets(EditorContext& context, QWidget* parent, PaletteMode mode = PaletteMode::DragSource);

    PresetFamily family() const { return family_; }
    void selectFamily(PresetFamily family);
    // At the end of a drag.
    void clearSelection();
    void updateTexts();

    static QRect tabRect(PresetFamily family) { return {8 + 20 * int(family), 6, 20, 20}; }
    CellGrid& icons() const { return *icons_; }
    CColorPicker& colorPicker() const { return *colorPicker_; }
    CColorManufacturer& colorFilters() const { return *colorFilters_; }
    QString toolTipAt(const QPoint& point) const override;
    // The page that is shown, wherever on the palette the pointer is.
    DrawnControl* wheelReceiver(const QPoint& point, DrawnControl* underPointer) override;

signals:
    void familyShown();

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override;

private:
    // The tabs by their family's number, and the gobo button.
    static constexpr int kNoButton = -1;
    static constexpr int kGoboEditorButton = kPresetFamilyCount;

    int buttonAt(const QPoint& point) const;
    void setHotButton(int button);
    void showFamily();
    void relayout();
    void previewGobo(int index, const QPoint& point);

    EditorContext& context_;
    CellGrid* const icons_;
    CColorPicker* const colorPicker_;
    CColorManufacturer* const colorFilters_;
    CGoboPreviewWnd* const goboPreview_;
    PresetFamily family_ = PresetFamily::Color;
    int hotButton_ = kNoButton;
    bool pressed_ = false;
};

} // namespace zephora
