// The effect palette: the channel types as three rows of icons. An icon is dragged onto the channel strip, or
// double-clicked to append its channels. The palette only sets the context's current channel type; the strip inserts.
#pragma once

#include "editor/controls/basic/DrawnControl.h"

namespace zephora {

class EditorContext;
enum class IconState;

class CDrawEffects : public DrawnControl
{
    Q_OBJECT

public:
    explicit CDrawEffects(EditorContext& context, QWidget* parent = nullptr);

    // The cell of a row of the channel type table, in a palette of the given size.
    static QRect cell(int entry, const QSize& size);
    // -1 for none.
    int entryAt(const QPoint& point) const;

    // After a change of language.
    void updateTexts() { dropCachedPicture(); }

    QSize sizeHint() const override { return {356, 168}; }
    QString toolTipAt(const QPoint& point) const override;

protected:
    void paintCached(QPainter& painter) override;
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onGestureEnd() override;

    void drawIcon(QPainter& painter, int entry, IconState state) const;
    // Between the cells, the entry that was hot last stays so.
    void trackPointer(const QPoint& point);
    int hotEntry() const { return hotEntry_; }

private:
    void beginDrag();

    EditorContext& context_;
    int hotEntry_ = -1;
    int pressedEntry_ = -1; // until the button is released or a drag begins
};

} // namespace zephora
