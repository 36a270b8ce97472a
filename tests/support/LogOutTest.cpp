#include "support/LogOut.h"

#include "support/dialogs/Dialogs.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QCloseEvent>

#include <gtest/gtest.h>

namespace {

// Asks about unsaved work when it is closed, as the windows of both programs do.
class Window : public QWidget
{
protected:
    void closeEvent(QCloseEvent* event) override
    {
        const auto answer =
            Dialogs::question(this, "", "Save?", QMessageBox::No | QMessageBox::Cancel, QMessageBox::Cancel);
        event->setAccepted(answer == QMessageBox::No);
    }
};

class LogOutTest : public testing::Test, protected DialogUser
{
};

TEST_F(LogOutTest, TheUserDecidesAndTheWindowStaysUntilTheSessionEnds)
{
    Window window;
    window.show();
    for (const auto answer : {QMessageBox::Cancel, QMessageBox::No}) {
        expectMessage(answer);
        EXPECT_EQ(LogOut::isAllowed(), answer == QMessageBox::No);
        EXPECT_TRUE(window.isVisible());
    }
}

TEST_F(LogOutTest, AnOpenDialogKeepsTheSession)
{
    QEventLoop program;
    QTimer::singleShot(0, [&] {
        Dialogs::information(nullptr, "", "Look at this");
        program.quit();
    });
    expectDialog<QMessageBox>([](QMessageBox& box) {
        EXPECT_FALSE(LogOut::isAllowed());
        box.accept();
    });
    program.exec();
}

TEST_F(LogOutTest, AQuestionThatNobodyAnswersKeepsTheSession)
{
    Window window;
    window.show();
    EXPECT_FALSE(LogOut::isAllowed(std::chrono::milliseconds(50)));
    EXPECT_TRUE(window.isVisible());
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
}

} // namespace
