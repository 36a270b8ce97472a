// Change the screen for as long as they exist: to any area, or to one that is twice as wide.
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

class ChangedScreen
{
public:
    explicit ChangedScreen(const QRect& area) { setArea(area); }
    ~ChangedScreen() { setArea(former); }

private:
    void setArea(const QRect& area)
    {
        QWindowSystemInterface::handleScreenGeometryChange(screen, area, area);
        QCoreApplication::processEvents();
    }

    QScreen* const screen = QGuiApplication::primaryScreen();
    const QRect former = screen->geometry();
};

class ProjectorPluggedIn : ChangedScreen
{
public:
    ProjectorPluggedIn() : ProjectorPluggedIn(QGuiApplication::primaryScreen()->geometry()) {}

private:
    explicit ProjectorPluggedIn(const QRect& alone) : ChangedScreen(alone.united(alone.translated(alone.width(), 0))) {}
};
