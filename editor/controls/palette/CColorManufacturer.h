// The catalogue of colour filters: a tab for each manufacturer above a grid of its colours.
#pragma once

#include "editor/controls/palette/CellGrid.h"

#include <optional>

namespace zephora {

class PanelTabBar;

class CColorManufacturer : public DrawnControl
{
    Q_OBJECT

public:
    CColorManufacturer(EditorContext& context, PaletteMode mode, QWidget* parent);

    CellGrid& grid() const { return *grid_; }
    // The single choice, which survives a change of tabs.
    std::optional<CCurPreset> chosenFilter() const;
    void clearSelection();

protected:
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;

private:
    void showManufacturer(int manufacturer);

    EditorContext& context_;
    PanelTabBar* const tabs_;
    CellGrid* const grid_;
    int selectedManufacturer_ = -1;
    int selectedColor_ = -1;
};

} // namespace zephora
