// What the controls see of the main window, without a window.
#pragma once

#include "app/MainWindowInterface.h"
#include "app/ORV.h"

// Registers itself with the application for its own lifetime, so one object at a time should
// exist. Tests choose the current tab through `tab` and read from `modified` what was last
// reported; the other calls do nothing.
class StandInWindow : public MainWindowInterface
{
public:
    StandInWindow() { theApp()->setMainWindow(this); }
    ~StandInWindow() override { theApp()->setMainWindow(nullptr); }

    QWidget* asWidget() override { return nullptr; }
    int currentTab() const override { return tab; }
    void refreshAll() override {}
    void refreshView() override {}
    void refreshChannels() override {}
    void setModified(bool on) override { modified = on; }
    void newFile() override {}
    void openLastShow() override {}
    // Answers as if the user had agreed, so code that asks before it discards a show goes on
    // without a dialog.
    bool maybeSave() override { return true; }
    void setCurrentFile(const QString&) override {}
    bool loadShowData(const QByteArray&) override { return true; }
    void onKeyPressed(QKeyEvent*) override {}
    void onKeyReleased(QKeyEvent*) override {}
    void processTask() override {}

    int tab = SetupTab;
    bool modified = false;
};
