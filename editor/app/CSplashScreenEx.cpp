/*
 * Picks a picture and the place for the date on construction, and sizes the window to that
 * picture. The timeout, a click and a key all end in hideSplash.
 */
#include "editor/app/CSplashScreenEx.h"

#include "editor/controls/basic/Fonts.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/Pictures.h"
#include "support/CLivery.h"

#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QPainter>
#include <QScreen>
#include <QThread>
#include <QWindow>

namespace zephora {
namespace {

constexpr int kDisplayTime = 2000;   // milliseconds
constexpr int kLongestMapping = 200; // how long the window system may take to show the window
constexpr int kDateHeight = 15;      // 10 points
constexpr QRect kOemDateRect = rectFromEdges(10, 225, 110, 255);
constexpr QRect kOwnDateRect = rectFromEdges(40, 230, 140, 260);

} // namespace

CSplashScreenEx::CSplashScreenEx(const CLivery& oem, QWidget* parent)
    : QWidget(parent, (parent ? Qt::Popup : Qt::SplashScreen) | Qt::FramelessWindowHint | Qt::WindowStaysOnTopHint),
      bitmap_(oem.GetBitmapSplash()), dateRect_(kOemDateRect)
{
    // The date's place goes with the picture, so a fallback to the editor's own has to change
    // both.
    if (bitmap_.isNull()) {
        bitmap_ = editorPicture("app/splash");
        dateRect_ = kOwnDateRect;
    }
    setFixedSize(logicalSize(bitmap_));
    connect(&timer_, &QTimer::timeout, this, &CSplashScreenEx::hideSplash);
}

void CSplashScreenEx::showSplash()
{
    move(QGuiApplication::primaryScreen()->availableGeometry().center() - rect().center());
    show();
    // A second call while the picture shows starts the two seconds anew.
    timer_.start(kDisplayTime);
}

void CSplashScreenEx::showSplashAtOnce()
{
    showSplash();
    const QDeadlineTimer deadline(kLongestMapping);
    // A window isn't painted before it is exposed, so window events are let in until then, or for
    // 200 ms at most. User input and sockets stay queued, so no click can close the splash here.
    while (!windowHandle()->isExposed() && !deadline.hasExpired()) {
        QThread::msleep(1);
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers);
    }
    repaint();
}

void CSplashScreenEx::hideSplash()
{
    // The timer repeats, and would go on firing if it weren't stopped.
    timer_.stop();
    hide();
}

void CSplashScreenEx::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.drawPixmap(0, 0, bitmap_);
    // Sets the About box off from the view, which has the same colours.
    drawFrame(painter, rect(), Qt::white);
    painter.setFont(cellFont(kDateHeight, QFont::Bold));
    // __DATE__ pads a day below ten with a second space, which simplified removes.
    drawTextLine(painter, dateRect_, QStringLiteral(__DATE__).simplified(), Qt::white, Qt::AlignLeft | Qt::AlignTop);
}

} // namespace zephora
