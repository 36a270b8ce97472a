/*
 * Shows the colour filters of one manufacturer at a time and remembers a single choice across the
 * tabs. A change of tab refills the grid through showManufacturer. A choice in the grid is kept as
 * a pair of indices, tab and colour, which chosenFilter looks up in the catalogue and
 * showManufacturer uses to mark the cell again when its tab returns.
 */
#include "editor/controls/palette/CColorManufacturer.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/PanelTabBar.h"

#include <QPainter>

namespace zephora {
namespace {

CCurPreset presetOf(const CColorParam& filter)
{
    CCurPreset entry;
    entry.kind = PresetFunction::Color;
    entry.name = filter.name;
    entry.color = filter.color;
    entry.position = filter.number;
    return entry;
}

} // namespace

CColorManufacturer::CColorManufacturer(EditorContext& context, PaletteMode mode, QWidget* parent)
    : DrawnControl(parent), context_(context), tabs_(new PanelTabBar(this)), grid_(new CellGrid(context, mode, this))
{
    // Tabs are added in catalogue order, so a tab's index is also its manufacturer's. Qt reads a
    // single "&" in a title as a shortcut mark, hence the doubling.
    for (const CColorMan& manufacturer : qAsConst(context.catalogues.colorManufacturers))
        tabs_->addTab(QString(manufacturer.name).replace('&', "&&"));
    if (tabs_->count() == 0) tabs_->addTab("No Color");
    connect(tabs_, &QTabBar::currentChanged, this, &CColorManufacturer::showManufacturer);
    connect(grid_, &CellGrid::chosen, this, [this](int index) {
        selectedManufacturer_ = tabs_->currentIndex();
        selectedColor_ = index;
    });
    // The first tab became current before the signal was connected, so its page is filled by hand.
    showManufacturer(0);
}

std::optional<CCurPreset> CColorManufacturer::chosenFilter() const
{
    if (selectedColor_ < 0) return {};
    return presetOf(context_.catalogues.colorManufacturers.at(selectedManufacturer_).colors.at(selectedColor_));
}

void CColorManufacturer::clearSelection()
{
    selectedManufacturer_ = selectedColor_ = -1;
    grid_->clearSelection();
}

void CColorManufacturer::showManufacturer(int manufacturer)
{
    // value() gives an empty manufacturer for an index out of range, so the "No Color" tab shows
    // an empty grid.
    const CColorMan shown = context_.catalogues.colorManufacturers.value(manufacturer);
    QVector<CCurPreset> entries;
    QStringList numbers;
    for (const CColorParam& filter : shown.colors) {
        entries += presetOf(filter);
        numbers += QString::number(filter.index);
    }
    grid_->setEntries(entries, numbers);
    if (manufacturer == selectedManufacturer_) grid_->selectOnly(selectedColor_);
}

void CColorManufacturer::paintLive(QPainter& painter)
{
    painter.fillRect(rect(), Qt::white);
    drawFrame(painter, rect(), kNeutralFrame);
}

void CColorManufacturer::resizeEvent(QResizeEvent*)
{
    tabs_->setGeometry(1, 1, width() - 2, 26);
    grid_->setGeometry(rectFromEdges(1, 30, width() - 1, height() - 2));
}

} // namespace zephora
