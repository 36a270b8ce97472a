// A button that takes a colour from the screen: one press arms it, and the next one, anywhere, picks.
#pragma once

#include "editor/controls/basic/DrawnControl.h"

namespace zephora {

class Eyedropper : public DrawnControl
{
    Q_OBJECT

public:
    explicit Eyedropper(QWidget* parent = nullptr);
    ~Eyedropper() override;

    void disarm() { releaseCapture(); }

    bool acceptsRightButton = false;

signals:
    void armed(Qt::MouseButton button);
    void picked(const QColor& color);

protected:
    void paintLive(QPainter& painter) override;
    void hideEvent(QHideEvent* event) override;
    void onMousePress(const MouseInput& mouse) override;
    void onDoubleClick(const MouseInput&) override {} // would pick the colour of this button
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseLeave() override;
    void onCaptureLost() override;

private:
    bool hot_ = false;
};

} // namespace zephora
