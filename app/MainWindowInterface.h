// What the application object, the controls and the views know of the main window. The window implements it; everybody
// reaches it through ORV::mainWindow(), which is null before the window is up and in tests without one.
#pragma once

#include <QByteArray>
#include <QString>

class QKeyEvent;
class QWidget;

// The tabs of the main window; their numbers are the show's processing modes as well.
enum ViewTab { SetupTab = 0, EditorTab = 1, LiveTab = 2, StandAloneTab = 3 };

class MainWindowInterface
{
public:
    virtual ~MainWindowInterface() = default;

    // The parent of dialogs.
    virtual QWidget* asWidget() = 0;
    virtual int currentTab() const = 0;

    // Applies the current tab as the show's mode and refreshes every view and the faders.
    virtual void refreshAll() = 0;
    // Refreshes the views when the Editor or the Live tab is shown.
    virtual void refreshView() = 0;
    // Refreshes the faders.
    virtual void refreshChannels() = 0;

    virtual void setModified(bool modified) = 0;
    virtual void newFile() = 0;
    virtual void openLastShow() = 0;
    // Offers to save a modified show; false when the user wants to stay with it.
    virtual bool maybeSave() = 0;
    virtual void setCurrentFile(const QString& fileName) = 0;
    virtual bool loadShowData(const QByteArray& data) = 0;

    // From the application's key filter.
    virtual void onKeyPressed(QKeyEvent* event) = 0;
    virtual void onKeyReleased(QKeyEvent* event) = 0;

    // The window's share of a tick, in the playback thread with the playback mutex held. It may touch no widget: it
    // leaves what it has to say behind and posts one refresh to the GUI thread.
    virtual void processTask() = 0;
};
