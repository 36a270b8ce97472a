// Plays the frames of a picture strip on a black ground.
#pragma once

#include <QBasicTimer>
#include <QPixmap>
#include <QWidget>

namespace zephora {

class CKorAnimate : public QWidget
{
    Q_OBJECT

public:
    static constexpr int kFrameCount = 16;
    static constexpr QSize kFrameSize{48, 48};

    explicit CKorAnimate(QWidget* parent = nullptr) : QWidget(parent) {}

    // Takes a strip with its frames side by side. Nothing is shown until a frame is chosen; a running timer goes on.
    // Returns false if the strip doesn't hold that many frames.
    bool load(const QPixmap& strip, int frameCount = kFrameCount, const QSize& frameSize = kFrameSize);
    // The index is held within the strip.
    void setFrame(int index);
    // Shows the next frame every `period` milliseconds; 0 stops on frame 0.
    void play(int period);
    void showNextFrame();

    // -1 for none.
    int shownFrame() const { return shownFrame_; }
    bool isPlaying() const { return timer_.isActive(); }

    QSize sizeHint() const override { return frameSize_; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

private:
    QPixmap strip_;
    int frameCount_ = kFrameCount;
    QSize frameSize_ = kFrameSize;
    int nextFrame_ = 0;
    int shownFrame_ = -1;
    QBasicTimer timer_;
};

} // namespace zephora
