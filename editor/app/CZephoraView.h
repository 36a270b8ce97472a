// The view of one open library. It holds the fixture summary, the two palettes and the channel strip, lays them out,
// and carries out what involves more than one of them: drops, the wheel, a change of language.
#pragma once

#include "editor/context/ActiveView.h"
#include "editor/controls/basic/DrawnControl.h"

namespace zephora {

class CLibZFL;
class CZFLMode;
class EditorContext;

enum class WheelTarget { ChannelStrip, PresetPalette, PresetEditor };

class CZephoraView : public DrawnControl, public ActiveView
{
    Q_OBJECT

public:
    // The document has to outlive the view, which shows it from the first reloadDocument on.
    CZephoraView(EditorContext& context, DocumentBase& document, QWidget* parent = nullptr);
    ~CZephoraView() override;

    DocumentBase& document() const override { return document_; }
    CLibParams* fixtureSummary() const override { return fixtureSummary_; }
    CDrawEffects* effectPalette() const override { return effectPalette_; }
    CDrawPresets* presetPalette() const override { return presetPalette_; }
    CDrawChannels* channelStrip() const override { return channelStrip_; }
    bool commitPendingEdits() override;
    void finishDrag(DragKind kind, DragSource source, const QPoint& point) override;

    // Every control reads its texts again and repaints.
    void refreshAll();
    // Hands the document's fixture type to the controls.
    void reloadDocument();
    // Opens the dialog of the fixture's properties.
    void openParameters();

    // The modes as they are being edited, which the document asks for when it saves.
    QVector<const CZFLMode*> editedModes() const;
    int beamsNeeded() const;
    bool checkAllModes();
    // Replaces the modes of the document's fixture type by the edited ones.
    void exportModes();

    // Which control got the last turn of the wheel.
    WheelTarget wheelTarget() const { return wheelTarget_; }

protected:
    void paintLive(QPainter& painter) override;
    void resizeEvent(QResizeEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    DrawnControl* wheelReceiver(const QPoint& point, DrawnControl* underPointer) override;

private:
    void layoutControls();
    void updateDragCursor();

    EditorContext& context_;
    DocumentBase& document_;
    CLibParams* fixtureSummary_ = nullptr;
    CDrawEffects* effectPalette_ = nullptr;
    CDrawPresets* presetPalette_ = nullptr;
    CDrawChannels* channelStrip_ = nullptr;
    WheelTarget wheelTarget_ = WheelTarget::ChannelStrip;
};

} // namespace zephora
