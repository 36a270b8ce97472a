// A main window as the program makes it, without an interface, with a settings folder of its own, and somebody who
// answers its dialogs.
#pragma once

#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "devices/VAK_VakLibrary.h"
#include "tests/support/dialogs/DialogUser.h"
#include "window/QORVMainWindow.h"
#include "window/ShowDocument.h"

#include <QTemporaryDir>
#include <QTest>

#include <gtest/gtest.h>
#include <memory>

class WindowTest : public testing::Test, protected DialogUser
{
protected:
    WindowTest() { QORVGlobalIni::setFolder(folder.path()); }
    ~WindowTest() override
    {
        window.reset();
        theApp()->setMainWindow(nullptr);
        theApp()->replaceShow(nullptr);
        // The next test may bring interfaces of its own.
        VAK_VakLibrary::deleteInstance();
        QORVGlobalIni::setFolder({});
    }

    void openWindow()
    {
        if (!theApp()->getDmxInterface()) theApp()->initDmxInterface();
        window = std::make_unique<QORVMainWindow>();
        window->createStatusBar();
        theApp()->setMainWindow(window.get());
        window->resize(1600, 950);
        window->show();
        window->newFile();
    }

    QString path(const QString& name) const { return folder.filePath(name); }

    QTemporaryDir folder;
    std::unique_ptr<QORVMainWindow> window;
};
