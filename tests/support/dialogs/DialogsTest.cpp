/*
 * Checks the message boxes of Dialogs from the inside while they are open. Each test first hands
 * over what is expected, through expectDialog or expectMessage, and only then makes the call that
 * opens the box; the handlers given here end by closing it with accept or reject. The last test
 * instead looks at which window is active after the boxes have gone, with activateWindow() on the
 * main window playing the window manager.
 */
#include "support/dialogs/Dialogs.h"

#include "tests/support/dialogs/DialogUser.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QProxyStyle>
#include <QPushButton>
#include <QTest>

namespace {

struct DialogsTest : testing::Test, protected DialogUser
{
};

TEST_F(DialogsTest, AMessageShowsAllItsLines)
{
    const QString longLine("The quick brown fox jumps over the lazy dog, and again, until the line is broken. ");
    // The texts differ in how they fill the label: explicit line breaks, lines that must be
    // wrapped, both together, and 13 * 19 = 247 characters without a space to break at.
    for (const QString& text : {QString("One"), QString("1\n2\n3"), QString("1\n2\n3\n4\n5\n6"), longLine.repeated(5),
                                "1\n" + longLine.repeated(5) + "\n3", QString("LongFileName_").repeated(19)}) {
        expectDialog<QMessageBox>([](QMessageBox& box) {
            const auto* label = box.findChild<QLabel*>("qt_msgbox_label");
            // The height of a wrapped label depends on its width, so the need is asked for the
            // width it really got; sizeHint() serves only a label that doesn't wrap.
            EXPECT_GE(label->height(),
                      label->hasHeightForWidth() ? label->heightForWidth(label->width()) : label->sizeHint().height());
            EXPECT_GE(label->width(), label->minimumSizeHint().width());
            box.accept();
        });
        Dialogs::information(nullptr, "Title", text);
    }
}

class KdeStyle : public QProxyStyle
{
public:
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* returnData) const override
    {
        return hint == SH_DialogButtonLayout ? QDialogButtonBox::KdeLayout
                                             : QProxyStyle::styleHint(hint, option, widget, returnData);
    }
};

// KDE sets the style anew when its theme changes.
TEST_F(DialogsTest, EnterMeansTheSameWithAnotherStyle)
{
    expectDialog<QMessageBox>([](QMessageBox& box) {
        EXPECT_TRUE(QTest::qWaitForWindowActive(&box));
        // The second round replaces a KdeStyle by another one, so the default button must also
        // survive a change that leaves the button layout the same.
        for (int change = 0; change < 2; ++change) {
            QApplication::setStyle(new KdeStyle);
            // Lets the events that the new style has posted run before the focus is compared.
            QTest::qWait(0);
            EXPECT_EQ(box.focusWidget(), box.button(QMessageBox::Save)) << change;
        }
        box.reject();
    });
    Dialogs::question(nullptr, "Title", "Save?", QMessageBox::Save | QMessageBox::No | QMessageBox::Cancel,
                      QMessageBox::Save);
}

TEST_F(DialogsTest, AToolWindowHasTheKeyboardAgainAfterwards)
{
    QWidget mainWindow;
    mainWindow.show();
    QDialog toolWindow(&mainWindow, Qt::Tool);
    toolWindow.show();
    QDialog otherWindow(&mainWindow);

    const auto ask = [&] {
        expectMessage(QMessageBox::Ok);
        Dialogs::information(&mainWindow, "Title", "Saved");
    };
    const auto isActive = [](const QWidget* window) {
        // Activation comes from the window system with a delay, so it is polled; false means that
        // the time ran out.
        return QTest::qWaitFor([=] { return QApplication::activeWindow() == window; });
    };
    const auto decide = [&] { mainWindow.activateWindow(); }; // as a window manager does
    struct Case
    {
        const char* name;
        std::function<void()> happen;
        QWidget* after;
    };
    const Case cases[] = {
        {"a dialog", [&] { ask(), decide(); }, &toolWindow},
        {"a slow window manager", [&] { ask(), QTest::qWait(250), decide(); }, &toolWindow},
        {"two dialogs", [&] { ask(), decide(), ask(), decide(); }, &toolWindow},
        {"a new window", [&] { ask(), otherWindow.show(), otherWindow.activateWindow(); }, &otherWindow},
    };
    for (const auto& [name, happen, after] : cases) {
        // Each case starts from an active tool window, else it would inherit the window that the
        // case before left active.
        toolWindow.activateWindow();
        ASSERT_TRUE(isActive(&toolWindow)) << name;
        happen();
        // Gives late activations time to happen; an immediate check could pass on a state that
        // doesn't last.
        QTest::qWait(400);
        EXPECT_TRUE(isActive(after)) << name;
    }
}

} // namespace
