// The picture with the build date that shows while the editor starts, during a folder conversion and as the About box.
// It hides itself after two seconds, or at a click or a key.
#pragma once

#include <QPixmap>
#include <QTimer>
#include <QWidget>

class CLivery;

namespace zephora {

class CSplashScreenEx : public QWidget
{
    Q_OBJECT

public:
    // Shows the edition's picture if it has one, otherwise the editor's own. Over a parent it is a pop-up, which
    // gets the keyboard and gives it back.
    explicit CSplashScreenEx(const CLivery& oem, QWidget* parent = nullptr);

    // In the middle of the primary screen.
    void showSplash();
    // The same for a caller that won't return to the event loop for a while.
    void showSplashAtOnce();
    void hideSplash();

    QRect dateRect() const { return dateRect_; }

protected:
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent*) override { hideSplash(); }
    void keyPressEvent(QKeyEvent*) override { hideSplash(); }

private:
    QPixmap bitmap_;
    QRect dateRect_;
    QTimer timer_;
};

} // namespace zephora
