// The channel strip: the modes of one document as tabs, and the channels of the current mode as a row of tiles, with
// the preset editor below. It owns the modes while they are edited. This class scrolls, paints and follows the mouse;
// ChannelCommands does the editing. It is a child of the document's view.
#pragma once

#include "editor/controls/basic/DrawnControl.h"
#include "editor/controls/channels/ModeBar.h"
#include "editor/controls/channels/ModeList.h"
#include "editor/controls/channels/StripLayout.h"
#include "editor/controls/presets/PresetSite.h"

#include <QTimer>

class QScrollBar;

namespace zephora {

class CChannelPresets;
class CEditName;
enum class IconState;
enum class PresetFamily;

class CDrawChannels : public DrawnControl
{
    Q_OBJECT

public:
    CDrawChannels(EditorContext& context, DocumentBase& document, QWidget* parent = nullptr);
    ~CDrawChannels() override;

    EditorContext& context() const { return context_; }
    DocumentBase& document() const { return document_; }
    const ModeList& modes() const { return modes_; }
    CMode& currentMode() const { return modes_.currentMode(); }

    // From the document's fixture type, and back into it.
    void loadFixture();
    void exportModes();
    // Limits the angles of all zoom presets to the fixture's beam opening.
    void clampZoomPresets();

    void selectMode(int index);
    void addMode();
    void deleteMode();
    void copyMode();
    void pasteMode();

    // Checks the current mode, reads all texts again and repaints.
    void refreshLibrary();
    // Returns whether every mode passes; the checker window keeps the findings of the first that doesn't.
    bool checkAllModes();
    bool hasChecker() const;
    // Shows or hides the checker window.
    void toggleChecker();

    // These insert the context's current channel type: at the end, or where it was dropped. A drop outside the tiles'
    // area inserts nothing and returns false.
    void appendFromTemplate();
    bool dropChannelType(const QPoint& point);
    // Ends the drag of a tile that was released outside.
    void deleteDraggedChannel();

    // Shows the first or second preset group of a channel, if it takes presets.
    void openPresetEditor(int index, bool secondGroup = false);
    CChannelPresets& presetEditor() const { return *presetEditor_; }
    PresetSite presetSite(CChannel& channel);

    void beginRename(int index);
    // Whether a name or a value is open, here or in the preset editor. Scrolling would end that, so the wheel does
    // nothing then.
    bool isTyping() const;
    // Ends a rename, here or in the preset editor, or the typing of a value. Returns whether there was one.
    bool commitPendingEdits();

    // Call this before channels are added, removed or moved: it ends open edits, closes the preset editor and drops
    // every index into the mode.
    void releaseChannels();
    // Call this after any edit of the current mode: it refreshes everything, and marks the document as modified if the
    // edit has changed anything.
    void finishEdit();

    StripLayout stripLayout() const;
    void scrollTo(int position);
    ModeBar& modeBar() { return modeBar_; }
    QString toolTipAt(const QPoint& point) const override;

signals:
    // Another mode is shown, or the current one has changed. The fixture's beams may have changed with it.
    void modeChanged(int channelCount);
    // A channel was clicked whose presets are on this page of the preset palette.
    void presetFamilyRequested(zephora::PresetFamily family);

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override;
    bool onWheel(int notches) override;
    void keyPressEvent(QKeyEvent* event) override;
    bool eventFilter(QObject* child, QEvent* event) override;

private:
    void showCurrentMode();
    void updateScrollBar();
    void placePresetEditor();
    bool endRename();
    void hideNameEdit();

    void drawTile(QPainter& painter, int index, IconState state) const;

    void trackPointer(const QPoint& point);
    void followDrag(const QPoint& point);
    void followTileDrag(const QPoint& point);
    void updateAutoScroll(const QPoint& point);
    void stopTileDrag();
    void clickTile(int index);
    CChannel* presetGroup(int index, bool secondGroup) const;

    EditorContext& context_;
    DocumentBase& document_;
    ModeList modes_;
    QByteArray shownContent_; // of the current mode when it was last refreshed
    ModeBar modeBar_;
    QScrollBar* const scrollBar_;
    CEditName* const nameEdit_;
    CChannelPresets* const presetEditor_;
    QTimer autoScrollTimer_;

    QPoint pointer_;
    QPoint pressPoint_;
    int hotChannel_ = -1;
    bool leftHalf_ = true;      // of the hot tile
    bool overFreeArea_ = false; // the pointer is behind the last tile
    int pressedChannel_ = -1;   // while the left button is held
    bool dragging_ = false;     // the pressed tile, within the area or outside
    int renameIndex_ = -1;
};

} // namespace zephora
