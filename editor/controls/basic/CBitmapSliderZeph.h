// A horizontal slider drawn from two pictures, the channel and the thumb. It is as large as its channel.
#pragma once

#include "editor/controls/basic/DrawnControl.h"

namespace zephora {

class CBitmapSliderZeph : public DrawnControl
{
    Q_OBJECT

public:
    enum class Look {
        Round,           // a groove with a round thumb
        ColorTemperature // the colours from 0 to 21,000 K with a narrow thumb
    };

    explicit CBitmapSliderZeph(QWidget* parent = nullptr, Look look = Look::Round);

    void setLook(Look look);
    // A null picture changes nothing.
    void setChannelBitmap(const QPixmap& channel);
    void setThumbBitmap(const QPixmap& thumb);

    void setRange(int minimum, int maximum);
    // Held within the range. Sends no signal.
    void setPos(int position);
    int getPos() const { return position_; }
    // The same as the end of a drag to that position.
    void moveTo(int position);

    int thumbCentre() const;

    int pageSize = 20;
    bool drawFocusRect = true; // only when the keyboard brought the focus

signals:
    // During a drag.
    void moving(int position);
    // After a drag, a key or a typed value.
    void moved(int position);

protected:
    void paintLive(QPainter& painter) override;
    void onMousePress(const MouseInput& mouse) override;
    void onMouseMove(const MouseInput& mouse) override;
    void onMouseRelease(const MouseInput& mouse) override;
    void onCaptureLost() override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    int thumbWidth() const;
    int positionAt(int centre) const;

    QPixmap channel_;
    QPixmap thumb_;
    int minimum_ = 0;
    int maximum_ = 100;
    int position_ = 0;
    int grabOffset_ = 0;    // from the thumb's centre to where it was grabbed
    bool hasMoved_ = false; // since it was grabbed
};

} // namespace zephora
