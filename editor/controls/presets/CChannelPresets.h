// The preset editor: the panel below a channel's tile that shows its presets as a stack of tiles, one pixel for each
// DMX value. This class scrolls, paints and follows the mouse; PresetCommands and PresetFieldEditor do the editing.
// It is a child of the channel strip, which closes it before the channel that it shows is destroyed.
#pragma once

#include "editor/controls/basic/DrawnControl.h"
#include "editor/controls/presets/PresetFieldEditor.h"
#include "editor/controls/presets/PresetLayout.h"
#include "editor/controls/presets/PresetRanges.h"
#include "editor/controls/presets/PresetSite.h"

#include <optional>

class QScrollBar;

namespace zephora {

class CDrawChannels;
enum class PresetTileState;

class CChannelPresets : public DrawnControl
{
    Q_OBJECT

public:
    CChannelPresets(EditorContext& context, CDrawChannels& strip);

    // Null while the editor is closed.
    CChannel* channel() const { return channel_; }
    // Null closes the editor. An open box is committed and the selection cleared first.
    void setChannel(CChannel* channel);
    // Shows the editor below a tile of the strip, and lays its presets out.
    void placeUnderChannel(const QRect& tile);

    // Inserts the context's pending presets where the pointer is.
    void insertPendingPresets();
    // The same behind the last preset, for a double click in a palette. Does nothing while the editor is closed.
    void appendPendingPresets();
    // Ends the drag of a preset that was released outside.
    void deleteDraggedPreset();

    void beginRename(int index) { openField(index, PresetField::Name); }
    bool isTyping() const { return fields_.isOpen(); }
    // Ends an open box, and also a gesture that is still held. Returns whether there was a box. One with an impossible
    // value stays open the first time.
    bool commitPendingEdits();
    void cancelPendingEdits() { fields_.cancel(); }

    // The parts of a tile in the editor's coordinates, as scrolled.
    PresetZones zones(int index) const;
    QScrollBar& scrollBar() const { return *scrollBar_; }
    // -1 for none.
    int hoverIndex() const { return hoverIndex_; }
    QString toolTipAt(const QPoint& point) const override;

    // For PresetCommands; the editor must be open.
    PresetSite site();
    void finishEdit();
    // The last of the new presets is at `index`.
    void finishInsertion(int index);
    // Drops every index into the presets.
    void forgetPointer();

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override;
    bool onWheel(int notches) override;
    void keyPressEvent(QKeyEvent* event) override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    // What the held left button does. It concerns the preset at dragIndex_.
    enum class Gesture { None, Pressed, Boundary, Slider, Tile };

    void updateScroll();
    void scrollIntoView(const QRect& zone);
    void relayout();
    QRect page() const;
    void drawTile(QPainter& painter, int index, PresetTileState state) const;

    void trackPointer(const QPoint& point);
    void followPointer(const QPoint& point);
    std::optional<PresetFlag> flagAt(const QPoint& point) const;
    void pressTile(const MouseInput& mouse);
    void beginGesture(Gesture gesture, int index);
    void beginPresetDrag();
    void dragBoundary(int y);
    void dragDefault(int y);
    void finishPresetDrag();
    void updateCursor();
    void showMenu(const QPoint& globalPoint);
    void openField(int index, PresetField field);

    EditorContext& context_;
    CDrawChannels& strip_;
    QScrollBar* const scrollBar_;
    PresetFieldEditor fields_;
    CChannel* channel_ = nullptr;
    QVector<QRect> tiles_; // before scrolling

    QPoint pointer_;
    QPoint pressPoint_;
    int hoverIndex_ = -1;
    int boundaryIndex_ = -1; // the preset whose lower edge is under the pointer
    bool belowLast_ = false;
    int gripOffset_ = 0; // from the pointer down to the boundary or thumb that is dragged
    Gesture gesture_ = Gesture::None;
    int dragIndex_ = -1;
    SavedRanges formerRanges_; // before the gesture
};

} // namespace zephora
