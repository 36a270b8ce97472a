/*
 * Shows the presets of one family at a time: a row of badges serves as tabs above a sheet shared
 * by the icon grid, the colour picker and the colour filters. selectFamily leads to showFamily,
 * which refills the grid, lays out the pages, makes the right one visible and emits familyShown.
 * buttonAt gives a tab the number of its family, and the Gobo editor button a number apart, which
 * presses, tooltips and highlights work with. A right click in the grid opens the Gobo preview,
 * and the next press on the palette hides it.
 */
#include "editor/controls/palette/CDrawPresets.h"

#include "editor/context/EditorContext.h"
#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Panels.h"
#include "editor/controls/palette/CColorManufacturer.h"
#include "editor/controls/palette/CColorPicker.h"
#include "editor/controls/palette/CGoboPreviewWnd.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/IconFiles.h"
#include "editor/support/InstalledFiles.h"
#include "editor/support/Words.h"

#include <QPainter>

#include <utility>

namespace zephora {
namespace {

// In the order of PresetFamily, since toolTipAt uses a tab's number as the index.
constexpr Word::Id kFamilyWords[kPresetFamilyCount] = {Word::Color,    Word::ManufacturersColors,
                                                       Word::Dimmer,   Word::Gobo,
                                                       Word::Iris,     Word::Zoom,
                                                       Word::Shutter,  Word::Focus,
                                                       Word::Frost,    Word::Prism,
                                                       Word::Rotation, Word::Speed,
                                                       Word::Lamp,     Word::Filter,
                                                       Word::Roller,   Word::SmokeFog,
                                                       Word::Free};

// Around the white sheet on which the pages lie.
constexpr QMargins kSheetMargins(10, 32, 10, 10);

} // namespace

CDrawPresets::CDrawPresets(EditorContext& context, QWidget* parent, PaletteMode mode)
    : DrawnControl(parent), context_(context), icons_(new CellGrid(context, mode, this)),
      colorPicker_(new CColorPicker(context, mode, true, this)),
      colorFilters_(new CColorManufacturer(context, mode, this)), goboPreview_(new CGoboPreviewWnd(this))
{
    connect(icons_, &CellGrid::rightClicked, this, &CDrawPresets::previewGobo);
    connect(icons_, &CellGrid::touched, goboPreview_, &QWidget::hide);
    connect(&context, &EditorContext::gobosReloaded, this, [this] {
        // The other families need no refill, because showFamily reads the catalogue again whenever
        // Gobo is selected.
        if (family_ == PresetFamily::Gobo) showFamily();
    });
    showFamily();
}

void CDrawPresets::selectFamily(PresetFamily family)
{
    // A press on the tab that is already shown leaves its page as it is.
    if (std::exchange(family_, family) != family) showFamily();
}

void CDrawPresets::showFamily()
{
    QVector<CCurPreset> entries;
    for (const CPresetParam& entry : context_.catalogues.presets(family_))
        entries += CCurPreset(entry, family_);
    relayout();
    icons_->setEntries(entries);
    // Relies on the order of PresetFamily: the two colour families, which have pages of their own,
    // come first, and those behind them share the grid.
    icons_->setVisible(family_ > PresetFamily::ColorFilters);
    colorPicker_->setVisible(family_ == PresetFamily::Color);
    colorFilters_->setVisible(family_ == PresetFamily::ColorFilters);
    // A preview left open would belong to the previous contents of the grid.
    goboPreview_->hide();
    update();
    emit familyShown();
}

void CDrawPresets::clearSelection()
{
    icons_->clearSelection();
    colorFilters_->clearSelection();
    // The picker has no selection to clear, but its swatch shows whether a drag is pending and
    // needs a repaint.
    colorPicker_->update();
}

void CDrawPresets::updateTexts()
{
    colorPicker_->updateTexts();
    update();
}

void CDrawPresets::resizeEvent(QResizeEvent*)
{
    relayout();
}

void CDrawPresets::relayout()
{
    const int bottom = height() - 14;
    // The picker gets at most the 330 pixels of its size hint. With less room it shows its own
    // scroll bar.
    colorPicker_->setGeometry(
        rectFromEdges(22, 38, width() - 14, qMin(bottom, 38 + colorPicker_->sizeHint().height())));
    colorFilters_->setGeometry(rectFromEdges(19, 41, width() - 19, height() - 19));
    // For Gobo the grid starts 30 pixels lower, which leaves room for the editor button above it.
    icons_->setGeometry(rectFromEdges(13, family_ == PresetFamily::Gobo ? 70 : 40, width() - 13, bottom));
}

void CDrawPresets::previewGobo(int index, const QPoint& point)
{
    if (family_ != PresetFamily::Gobo) return;
    // An icon named 12 leads to the file G12.evg in the icon folder.
    const QString file = QString(R"(%1\G%2.evg)").arg(kIconFolder, icons_->entries().at(index).name);
    goboPreview_->loadGoboFile(findInstalled(applicationFolder(), file));
    const QPoint corner = icons_->mapToParent(point);
    // The preview stands above the clicked point, starting at its x. Near the right or upper edge
    // it is pushed back onto the sheet and may then cover the point.
    goboPreview_->move(qMin(corner.x(), width() - goboPreview_->width() - kSheetMargins.right()),
                       qMax(corner.y() - goboPreview_->height(), kSheetMargins.top()));
    goboPreview_->show();
}

int CDrawPresets::buttonAt(const QPoint& point) const
{
    // The button exists for the Gobo family only, so elsewhere its place must not react.
    if (family_ == PresetFamily::Gobo && kGoboButton.contains(point)) return kGoboEditorButton;
    for (int tab = 0; tab < kPresetFamilyCount; ++tab)
        if (tabRect(PresetFamily(tab)).contains(point)) return tab;
    return kNoButton;
}

QString CDrawPresets::toolTipAt(const QPoint& point) const
{
    const int button = buttonAt(point);
    return button == kNoButton || button == kGoboEditorButton ? QString() : getWordText(kFamilyWords[button]);
}

// The visible page gets the wheel wherever the mouse is, even over the tabs.
DrawnControl* CDrawPresets::wheelReceiver(const QPoint&, DrawnControl*)
{
    if (family_ == PresetFamily::Color) return colorPicker_;
    return family_ == PresetFamily::ColorFilters ? &colorFilters_->grid() : icons_;
}

void CDrawPresets::paintCached(QPainter& painter)
{
    drawPanel(painter, rect());
    drawPanel(painter, rect() - kSheetMargins, {Qt::white, Qt::white});
}

void CDrawPresets::paintLive(QPainter& painter)
{
    for (int tab = 0; tab < kPresetFamilyCount; ++tab) {
        const auto family = PresetFamily(tab);
        const QRect place = tabRect(family);
        // The badges fill their tabs, so a highlight shows above and below them.
        if (family == family_ || tab == hotButton_)
            drawHighlight(painter, place.adjusted(0, -3, 0, family == family_ ? 6 : 3), family == family_);
        // Drawn after the highlight, which would otherwise cover the badge.
        painter.drawPixmap(place.topLeft(), Catalogues::familyBadge(family));
    }
    if (family_ != PresetFamily::Gobo) return;

    if (hotButton_ == kGoboEditorButton)
        drawHighlight(painter, kGoboButton, pressed_);
    else
        drawNeutralButton(painter, kGoboButton);
    // One badge at each end of the button, in the 24 pixels that the text leaves free on both
    // sides.
    for (const int left : {kGoboButton.left() + 2, rightEdge(kGoboButton) - 22})
        painter.drawPixmap(left, kGoboButton.top() + 2, Catalogues::familyBadge(family_));
    painter.setFont(cellFont(14));
    drawTextLine(painter, kGoboButton.adjusted(24, 0, -24, 0), getWordText(Word::GoboEditor), Qt::black);
}

void CDrawPresets::setHotButton(int button)
{
    if (std::exchange(hotButton_, button) != button) update();
}

void CDrawPresets::onMousePress(const MouseInput& mouse)
{
    // A true result of commitPendingEdits drops the press, so the family does not change.
    if (!mouse.isLeft() || context_.commitPendingEdits()) return;
    goboPreview_->hide();
    hotButton_ = buttonAt(mouse.point);
    pressed_ = true;
    update();
    if (hotButton_ == kGoboEditorButton)
        emit context_.goboEditorRequested();
    else if (hotButton_ != kNoButton)
        selectFamily(PresetFamily(hotButton_));
}

void CDrawPresets::onMouseMove(const MouseInput& mouse)
{
    // With the left button held since a press elsewhere, as in a drag, no tab lights up under the
    // mouse.
    setHotButton(mouse.leftHeld() && !pressed_ ? kNoButton : buttonAt(mouse.point));
}

void CDrawPresets::onMouseRelease(const MouseInput& mouse)
{
    if (mouse.isLeft()) context_.endDrag(DragSource::PresetPalette, mouse.point);
}

void CDrawPresets::onGestureEnd()
{
    pressed_ = false;
    update();
}

void CDrawPresets::onMouseLeave()
{
    // Needs no repaint of its own: pressed_ shows only on a hot Gobo editor button, and
    // setHotButton repaints when that cools.
    pressed_ = false;
    setHotButton(kNoButton);
}

} // namespace zephora
