// Answers the program's dialogs from outside, as a user does: each as soon as it is open, in the expected order.
#pragma once

#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QMessageBox>
#include <QTimer>

#include <deque>
#include <functional>
#include <gtest/gtest.h>

class DialogUser
{
public:
    DialogUser()
    {
        // The desktop's own dialogs are out of reach.
        QApplication::setAttribute(Qt::AA_DontUseNativeDialogs);
        QObject::connect(&timer_, &QTimer::timeout, [this] { answerDialog(); });
        timer_.start(5);
    }
    ~DialogUser() { EXPECT_TRUE(answers_.empty()) << "a dialog that was expected did not come"; }

    // The answer has to close the dialog.
    template <typename Dialog>
    void expectDialog(const std::function<void(Dialog&)>& answer)
    {
        answers_.push_back([answer](QWidget* widget) {
            auto* dialog = qobject_cast<Dialog*>(widget);
            if (dialog) answer(*dialog);
            return dialog != nullptr;
        });
    }
    void expectMessage(QMessageBox::StandardButton button)
    {
        expectDialog<QMessageBox>([this, button](QMessageBox& box) {
            lastMessage = box.text();
            box.button(button)->click();
        });
    }
    // An empty name cancels the dialog.
    void expectFileDialog(const QString& fileName)
    {
        expectDialog<QFileDialog>([fileName](QFileDialog& chooser) {
            if (fileName.isEmpty()) {
                chooser.reject();
                return;
            }
            chooser.selectFile(fileName);
            static_cast<QDialog&>(chooser).accept();
        });
    }

    QString lastMessage;

private:
    void answerDialog()
    {
        QWidget* dialog = QApplication::activeModalWidget();
        if (!dialog || answers_.empty()) return;
        // Taken out first: the answer may lead to the next dialog.
        const auto answer = answers_.front();
        answers_.pop_front();
        if (!answer(dialog)) answers_.push_front(answer);
    }

    QTimer timer_;
    std::deque<std::function<bool(QWidget*)>> answers_;
};
