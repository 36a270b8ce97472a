// Widens the screen for as long as it exists.
#pragma once

#include <QCoreApplication>
#include <QGuiApplication>
#include <QScreen>

// Qt's interface for window systems. Its header is private.
class QWindowSystemInterface
{
public:
    static void handleScreenGeometryChange(QScreen* screen, const QRect& geometry, const QRect& availableGeometry);
};

class ProjectorPluggedIn
{
public:
    ProjectorPluggedIn() { setScreen(alone.united(alone.translated(alone.width(), 0))); }
    ~ProjectorPluggedIn() { setScreen(alone); }

private:
    void setScreen(const QRect& area)
    {
        QWindowSystemInterface::handleScreenGeometryChange(screen, area, area);
        QCoreApplication::processEvents();
    }

    QScreen* const screen = QGuiApplication::primaryScreen();
    const QRect alone = screen->geometry();
};
