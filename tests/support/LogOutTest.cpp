/*
 * Checks when a session may end: windows may hold unsaved work, a dialog may be open, and another
 * program may be asking something as well. The tests queue the answers to their dialogs first and
 * then call isAllowed() or close a window, because the call doesn't return before its dialog is
 * gone. Meanwhile the timer of DialogUser gives the queued answers from within the dialog's own
 * event loop. An OpenQuestion that a test creates itself plays the part of the other program.
 */
#include "support/LogOut.h"

#include "support/dialogs/Dialogs.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QCloseEvent>
#include <QMouseEvent>
#include <QTemporaryDir>
#include <QTest>
#include <QWindow>

#include <gtest/gtest.h>

namespace {

// Asks about unsaved work when it is closed, as the windows of both programs do.
class Window : public QWidget
{
protected:
    void closeEvent(QCloseEvent* event) override
    {
        // No accepts the event and the window closes. Cancel ignores it, so close() leaves the
        // window visible.
        const auto answer =
            Dialogs::question(this, "", "Save?", QMessageBox::No | QMessageBox::Cancel, QMessageBox::Cancel);
        event->setAccepted(answer == QMessageBox::No);
    }
};

class LogOutTest : public testing::Test, protected DialogUser
{
protected:
    // Both members are constructed before this body runs, so the folder has its path by now.
    // Anything read from the variable while logOut is being constructed would still be the former
    // value.
    LogOutTest() { qputenv("XDG_RUNTIME_DIR", runtimeFolder.path().toUtf8()); } // tests run side by side

    // Agrees to the next question. If the program then waits, the other thing happens.
    void agreeAndThen(const std::function<void()>& happen)
    {
        // The delay starts after the click, so happen runs during isAllowed() only if that call is
        // still waiting 100 ms later. It is captured by value because it runs long after
        // agreeAndThen() has returned. With logOut as its context, the timer can't fire once the
        // fixture is gone.
        expectDialog<QMessageBox>([this, happen](QMessageBox& box) {
            box.button(QMessageBox::No)->click();
            QTimer::singleShot(100, &logOut, happen);
        });
    }

    QTemporaryDir runtimeFolder;
    LogOut logOut;
};

TEST_F(LogOutTest, TheUserDecidesAndTheWindowStaysUntilTheSessionEnds)
{
    Window window;
    window.show();
    // The window has to stay visible after No as well: the answer gives permission, but doesn't
    // close anything yet.
    for (const auto answer : {QMessageBox::Cancel, QMessageBox::No}) {
        expectMessage(answer);
        EXPECT_EQ(logOut.isAllowed(), answer == QMessageBox::No);
        EXPECT_TRUE(window.isVisible());
    }
}

TEST_F(LogOutTest, AnOpenDialogKeepsTheSession)
{
    QEventLoop program;
    // Runs once program.exec() has started. The message box then blocks in a loop of its own, in
    // which the queued answer calls isAllowed() while the box is still open. Accepting the box
    // lets this function go on to quit().
    QTimer::singleShot(0, [&] {
        Dialogs::information(nullptr, "", "Look at this");
        program.quit();
    });
    expectDialog<QMessageBox>([this](QMessageBox& box) {
        EXPECT_FALSE(logOut.isAllowed());
        box.accept();
    });
    program.exec();
}

TEST_F(LogOutTest, AQuestionThatNobodyAnswersKeepsTheSession)
{
    Window window;
    window.show();
    // No answer is queued here, so the limit of 50 ms has to end the wait. The question must be
    // gone afterwards, or it would remain as the active modal widget.
    EXPECT_FALSE(logOut.isAllowed(std::chrono::milliseconds(50)));
    EXPECT_TRUE(window.isVisible());
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
}

TEST_F(LogOutTest, AnAnswerWaitsForTheQuestionOfAnotherProgram)
{
    Window window;
    window.show();
    std::optional<OpenQuestion> ofAnotherProgram;
    const struct
    {
        const char* name;
        std::function<void()> happen;
        bool isAllowed;
    } cases[] = {{"it is answered", [&] { ofAnotherProgram.reset(); }, true},
                 {"the user goes on working", [&] { QTest::mousePress(&window, Qt::LeftButton); }, false}};
    for (const auto& [name, happen, isAllowed] : cases) {
        // The other question is opened before isAllowed() is called, so each case begins with an
        // older question that is still open. In the first case it goes away and the agreement
        // holds; in the second it stays, and the mouse press in the window takes the agreement
        // back.
        ofAnotherProgram.emplace();
        bool hasHappened = false;
        // The copy happen = happen is needed because a C++17 lambda can't capture a structured
        // binding directly.
        agreeAndThen([&, happen = happen] {
            hasHappened = true;
            happen();
        });
        EXPECT_EQ(logOut.isAllowed(), isAllowed) << name;
        // Without this check a call that returned at once with the right value would pass, though
        // it hadn't waited.
        EXPECT_TRUE(hasHappened) << name;
    }
}

TEST_F(LogOutTest, AProgramThatIsClosedWaitsForTheQuestionOfAnotherOne)
{
    Window window;
    window.show();
    std::optional<OpenQuestion> ofAnotherProgram(std::in_place);
    // The outer answer agrees to the question of isAllowed(). 100 ms later, while that call still
    // waits, the window is closed and asks for itself. The answer to this second question has to
    // be queued before close(), which blocks until it is given; the other program's question ends
    // 100 ms after that.
    agreeAndThen([&] {
        agreeAndThen([&] { ofAnotherProgram.reset(); });
        window.close();
    });
    QTimer::singleShot(0, &window, [&] {
        EXPECT_TRUE(logOut.isAllowed());
        EXPECT_FALSE(ofAnotherProgram);
    });
    QApplication::exec();
    EXPECT_FALSE(window.isVisible());
}

TEST_F(LogOutTest, TwoProgramsAskInDifferentPlaces)
{
    Window window;
    window.show();
    QRect places[2];
    std::optional<OpenQuestion> ofAnotherProgram;
    // The first round asks while no other question is open, the second while one is. Each round
    // records where its box was, and the two areas may not overlap.
    for (QRect& place : places) {
        expectDialog<QMessageBox>([&](QMessageBox& box) {
            place = box.windowHandle()->geometry(); // the box may not have heard of its move yet
            box.reject();
        });
        EXPECT_FALSE(logOut.isAllowed());
        ofAnotherProgram.emplace();
        window.move(window.pos() - QPoint(0, 2 * place.height())); // where that program's window is
    }
    EXPECT_FALSE(places[0].intersects(places[1]));
}

TEST_F(LogOutTest, AnAnsweredQuestionDoesNotHoldUpTheNextOne)
{
    OpenQuestion answered;
    EXPECT_TRUE(answered.isLast());
    // Creating it is all that matters: answered still exists, but is no longer the newest
    // question.
    const OpenQuestion next;
    EXPECT_FALSE(answered.isLast());
}

// The user may look at another workspace or program.
TEST_F(LogOutTest, EveryDialogOfTheQuestionOpensInSightAndNoOtherOne)
{
    Window window;
    window.show();
    // Looks at the native window rather than the widget, since that is what the window system goes
    // by.
    const auto isOnTop = [](const QWidget& dialog) {
        return dialog.windowHandle()->flags().testFlag(Qt::WindowStaysOnTopHint);
    };
    // Two ways to the same question: the direct call, and a Quit event sent to the application.
    // Both have to open a box that stays on top and belongs to no window.
    const std::function<void()> requests[] = {
        [this] { EXPECT_FALSE(logOut.isAllowed()); },
        [] {
            QEvent endOfSession(QEvent::Quit);
            QApplication::sendEvent(qApp, &endOfSession);
        },
    };
    for (const auto& request : requests) {
        expectDialog<QMessageBox>([&](QMessageBox& box) {
            EXPECT_TRUE(isOnTop(box));
            EXPECT_EQ(box.windowHandle()->transientParent(), nullptr);
            // A dialog of the question's own stays above it.
            QMessageBox next(&box);
            next.show();
            EXPECT_TRUE(isOnTop(next));
            EXPECT_EQ(next.windowHandle()->transientParent(), box.windowHandle());
            next.hide();
            box.reject();
        });
        request();
    }

    // An ordinary close is the contrast: its box belongs to the window that asks, and doesn't stay
    // on top.
    expectDialog<QMessageBox>([&](QMessageBox& box) {
        EXPECT_FALSE(isOnTop(box));
        EXPECT_EQ(box.windowHandle()->transientParent(), window.windowHandle());
        box.reject();
    });
    window.close();
}

// It may have appeared from behind the desktop's own dialog, by the first click of a double-click.
TEST_F(LogOutTest, APressInTheQuestionCountsWhereThePointerHasBeenMovedTo)
{
    Window window;
    window.show();
    const struct
    {
        QPoint way; // of the pointer since it came to the question
        Qt::MouseEventSource source;
        bool counts;
    } cases[] = {{{1, 2}, Qt::MouseEventNotSynthesized, false},
                 {{40, 0}, Qt::MouseEventNotSynthesized, true},
                 {{0, 0}, Qt::MouseEventSynthesizedByQt, true}}; // a touch
    for (const auto& [way, source, counts] : cases) {
        expectDialog<QMessageBox>([way = way, source = source, counts = counts](QMessageBox& box) {
            QWindow* question = box.windowHandle();
            const QAbstractButton* no = box.button(QMessageBox::No);
            const QPoint point = no->mapTo(&box, no->rect().center());
            // Sends press and release to the native window, where real mouse events arrive too.
            // The left button is held during the press and no longer at the release. A click that
            // counts hits No, which hides the box.
            const auto click = [&] {
                for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
                    const Qt::MouseButtons held = type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton;
                    QMouseEvent event(type, point, point, box.mapToGlobal(point), Qt::LeftButton, held, {}, source);
                    QApplication::sendEvent(question, &event);
                }
                return box.isHidden();
            };
            // Tells the question where the pointer came in. For a way of (40, 0) that is 40 pixels
            // left of the middle of No, where the press follows; for (1, 2) it is almost the same
            // spot.
            QEnterEvent entry(point - way, point - way, box.mapToGlobal(point - way));
            QApplication::sendEvent(question, &entry);
            EXPECT_EQ(click(), counts) << way.x();
            // If the first click counted, the box is closed and nothing more is sent. Otherwise
            // the click is repeated until the box hides, so every case ends with No and
            // isAllowed() returns true.
            EXPECT_TRUE(counts || QTest::qWaitFor(click)) << "a later press has to count";
        });
        EXPECT_TRUE(logOut.isAllowed());
    }
}

} // namespace
