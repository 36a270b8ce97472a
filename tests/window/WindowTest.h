// A main window as the program makes it, without an interface, with a settings folder of its own, and somebody who
// answers its dialogs.
#pragma once

#include "Core/CORVShow.h"
#include "app/ORV.h"
#include "app/QORVGlobalIni.h"
#include "devices/VAK_VakLibrary.h"
#include "window/QORVMainWindow.h"
#include "window/ShowDocument.h"

#include <QAbstractButton>
#include <QDialog>
#include <QFileDialog>
#include <QMessageBox>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

#include <deque>
#include <functional>
#include <gtest/gtest.h>
#include <memory>

class WindowTest : public testing::Test
{
protected:
    WindowTest()
    {
        QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
        QORVGlobalIni::setFolder(folder.path());
        // Dialogs are answered from outside, as by a user.
        QObject::connect(&user, &QTimer::timeout, [this] { answerDialog(); });
        user.start(5);
    }
    ~WindowTest() override
    {
        EXPECT_TRUE(answers.empty()) << "a dialog that was expected did not come";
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

    void expectMessage(QMessageBox::StandardButton button)
    {
        answers.push_back([this, button](QWidget* dialog) {
            auto* box = qobject_cast<QMessageBox*>(dialog);
            if (!box) return false;
            lastMessage = box->text();
            box->button(button)->click();
            return true;
        });
    }
    // An empty name cancels the dialog.
    void expectFileDialog(const QString& fileName)
    {
        answers.push_back([fileName](QWidget* dialog) {
            auto* chooser = qobject_cast<QFileDialog*>(dialog);
            if (!chooser) return false;
            if (fileName.isEmpty()) {
                chooser->reject();
                return true;
            }
            chooser->selectFile(fileName);
            static_cast<QDialog*>(chooser)->accept();
            return true;
        });
    }
    QString path(const QString& name) const { return folder.filePath(name); }

    QTemporaryDir folder;
    std::unique_ptr<QORVMainWindow> window;
    QString lastMessage;

private:
    void answerDialog()
    {
        QWidget* dialog = QApplication::activeModalWidget();
        if (!dialog || answers.empty()) return;
        const auto answer = answers.front();
        answers.pop_front();
        if (!answer(dialog)) answers.push_front(answer);
    }

    QTimer user;
    std::deque<std::function<bool(QWidget*)>> answers;
};
