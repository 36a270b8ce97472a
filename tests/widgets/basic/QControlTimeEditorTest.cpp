/*
 * Tests an editor for times through the keyboard, the mouse, its six step buttons and its context
 * menu. The fixture opens it inside a list widget with the whole text marked, so typed keys
 * replace the time. Entries become a time on Return, on a step button or when the editor is
 * hidden. What cannot be read as a time leaves the old one in place, and results are kept within
 * the limits given to the constructor.
 */
#include "widgets/basic/QControlTimeEditor.h"

#include <QAbstractButton>
#include <QClipboard>
#include <QContextMenuEvent>
#include <QMenu>
#include <QSignalSpy>
#include <QTest>
#include <gtest/gtest.h>

namespace {

class QControlTimeEditorTest : public testing::Test
{
protected:
    QControlTimeEditorTest() : editor(&list, ORVTime(0), ORVTime(ORVTime::kMaxTicks))
    {
        list.setFocusPolicy(Qt::StrongFocus);
        list.show();
        list.activateWindow();
        text = editor.findChild<QControlTimeEditorText*>();
        editor.setFocusAndSelectAll();
    }

    // The buttons come in pairs of up and down: 0 and 1 for minutes, 2 and 3 for seconds, 4 and 5
    // for single ticks of 40 ms.
    QAbstractButton* button(int id) { return editor.findChildren<QAbstractButton*>().at(id); }

    QWidget list;
    QControlTimeEditor editor;
    QLineEdit* text;
};

TEST_F(QControlTimeEditorTest, ReadsTheShortForms)
{
    // A number without a unit is seconds, and digits after the point are a decimal fraction: "5.4"
    // is 40 hundredths, "5.04" only 4. 2700 seconds would be 45 minutes and are cut to the upper
    // limit, 43m41s40. Seconds of 60 after a minute are refused, whereas 75 alone becomes
    // 01m15s00.
    const struct
    {
        const char* typed;
        const char* shown;
    } cases[] = {
        {"75", "01m15s00"},     {"2700", "43m41s40"},  {"3700", "43m41s40"},   {"9999", "43m41s40"},
        {"5.4", "00m05s40"},    {"5.04", "00m05s04"},  {"5s40", "00m05s40"},   {"1.1", "00m01s10"},
        {"2m30s5", "02m30s50"}, {"1:5:4", "01m50s40"}, {"1:05:4", "01m05s40"}, {"01m05s40", "01m05s40"},
        {"2m30", "02m30s00"},   {"30s", "00m30s00"},   {"5,4", "00m05s40"},    {"2m", "02m00s00"},
        {".5", "00m00s50"},     {"1.5s", "00m01s50"},  {"2 s", "00m02s00"},    {"1 m 30 s", "01m30s00"},
        {"1:60:0", "00m07s00"}, {"1 30", "00m07s00"},  {"1  30", "00m07s00"},  {":30", "00m07s00"},
        {"75.5", "01m15s50"},   {"5.", "00m05s00"},    {".", "00m07s00"},      {"s", "00m07s00"},
        {"abc", "00m07s00"},    {"", "00m07s00"},
    };
    for (const auto& c : cases) {
        // No valid entry in the table means seven seconds, so 00m07s00 in a result shows that the
        // entry was refused.
        editor.setTime(QTime(0, 0, 7));
        text->selectAll();
        QTest::keyClick(text, Qt::Key_Delete);
        QTest::keyClicks(text, c.typed);
        QTest::keyClick(text, Qt::Key_Return);
        EXPECT_EQ(text->text(), c.shown) << c.typed;
    }
}

TEST_F(QControlTimeEditorTest, ConfirmsAnEntryOnce)
{
    QSignalSpy validated(&editor, &QControlTimeEditor::validate);
    QTest::keyClicks(text, "75");
    QTest::keyClick(text, Qt::Key_Return);
    EXPECT_EQ(validated.count(), 1);
    // The entry was confirmed by Return, so hiding must not confirm it again. Further down, 80 is
    // typed without Return and hiding is what confirms it.
    editor.hide();
    EXPECT_EQ(validated.count(), 1);

    editor.show();
    editor.setFocusAndSelectAll();
    QTest::keyClicks(text, "80");
    editor.hide();
    EXPECT_EQ(validated.count(), 2);
    EXPECT_EQ(editor.time(), QTime(0, 1, 20));
}

TEST_F(QControlTimeEditorTest, StepsWithinItsLimits)
{
    // Steps stop at the limits instead of wrapping: five seconds less a minute is 0. Seconds
    // borrow from minutes, so 01m00s less one second is 00m59s.
    const struct
    {
        int button;
        QTime from;
        QTime to;
    } cases[] = {
        {0, QTime(0, 0, 5), QTime(0, 1, 5)},
        {1, QTime(0, 0, 5), QTime(0, 0)},
        {2, QTime(0, 43, 41, 400), QTime(0, 43, 41, 400)},
        {3, QTime(0, 1, 0), QTime(0, 0, 59)},
        {4, QTime(0, 0, 1), QTime(0, 0, 1, 40)},
        {5, QTime(0, 0), QTime(0, 0)},
    };
    for (const auto& c : cases) {
        editor.setTime(c.from);
        QSignalSpy changed(&editor, &QControlTimeEditor::timeChanged);
        QTest::mouseClick(button(c.button), Qt::LeftButton);
        EXPECT_EQ(editor.time(), c.to) << c.button;
        // The signal comes even where the limit keeps the time as it was, as with buttons 2 and 5.
        EXPECT_EQ(changed.count(), 1) << c.button;
    }
}

TEST_F(QControlTimeEditorTest, StepsFromWhatIsTyped)
{
    QTest::keyClicks(text, "75");
    // The typed 75 is not confirmed yet. The step has to read it first and gives 76 seconds, and
    // the focus stays in the text for further typing.
    QTest::mouseClick(button(2), Qt::LeftButton);
    EXPECT_EQ(editor.time(), QTime(0, 1, 16));
    EXPECT_EQ(list.focusWidget(), text);
}

TEST_F(QControlTimeEditorTest, TheFirstClickMarksTheTimeAndTheNextOneSetsTheCursor)
{
    ASSERT_TRUE(QTest::qWaitForWindowActive(&list));
    editor.setTime(QTime(0, 0, 5));
    list.setFocus();
    QTest::mouseClick(text, Qt::LeftButton);
    EXPECT_EQ(text->selectedText(), "00m05s00");
    QTest::mouseClick(text, Qt::LeftButton);
    EXPECT_EQ(text->selectedText(), "");
    list.setFocus();
    // After Return the next click marks the whole time again, so the digit replaces it in both
    // rounds.
    for (const int seconds : {8, 9}) {
        QTest::mouseClick(text, Qt::LeftButton);
        QTest::keyClicks(text, QString::number(seconds));
        QTest::keyClick(text, Qt::Key_Return);
        EXPECT_EQ(editor.time(), QTime(0, 0, seconds));
    }
    QTest::keyClicks(text, "1:3");
    QTest::mouseClick(text, Qt::LeftButton);
    EXPECT_EQ(text->selectedText(), "") << "what is being typed is corrected";
}

// The time is 7 seconds before typing, so the entry "7" shows that typing a time counts even if it
// changes nothing. An empty or unreadable text does not count, and Return does not alter the
// answer.
TEST_F(QControlTimeEditorTest, OnlyATimeCountsAsAnEntry)
{
    const struct
    {
        const char* typed;
        bool isEntry;
    } cases[] = {{"", false}, {"00m03s800", false}, {"7", true}, {"8", true}};
    for (const auto& each : cases) {
        // Each case gets its own editor, so an entry from the case before cannot count.
        QControlTimeEditor fresh(&list, ORVTime(0), ORVTime(ORVTime::kMaxTicks));
        fresh.setTime(QTime(0, 0, 7));
        auto* field = fresh.findChild<QLineEdit*>();
        field->selectAll();
        QTest::keyClicks(field, each.typed);
        EXPECT_EQ(fresh.wasEdited(), each.isEntry) << each.typed;
        QTest::keyClick(field, Qt::Key_Return);
        EXPECT_EQ(fresh.wasEdited(), each.isEntry) << each.typed;
    }
}

TEST_F(QControlTimeEditorTest, ItsMenuPastesInPlaceOfWhatIsMarked)
{
    ASSERT_TRUE(QTest::qWaitForWindowActive(&list));
    editor.setTime(QTime(0, 1, 5));
    // Marks the "05" of "01m05s00", so pasting 12 gives "01m12s00".
    text->setSelection(3, 2);
    QGuiApplication::clipboard()->setText("12");
    QContextMenuEvent event(QContextMenuEvent::Mouse, text->rect().center(), text->mapToGlobal(text->rect().center()));
    QApplication::sendEvent(text, &event);
    auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    // Compares only the beginning, because the text of a menu entry may go on with its shortcut.
    for (QAction* action : menu->actions())
        if (action->text().startsWith("&Paste")) action->trigger();
    menu->close();
    QTest::keyClick(text, Qt::Key_Return);
    EXPECT_EQ(editor.time(), QTime(0, 1, 12));
}

TEST_F(QControlTimeEditorTest, GoesWhileItHasTheFocus)
{
    ASSERT_TRUE(QTest::qWaitForWindowActive(&list));
    auto* other = new QControlTimeEditor(&list, ORVTime(0), ORVTime(ORVTime::kMaxTicks));
    other->show();
    other->setFocusAndSelectAll();
    ASSERT_TRUE(other->hasFocus());
    // Deleting a widget that has the focus makes Qt move the focus away during destruction. There
    // is nothing to compare afterwards; the test passes if the editor gets through that.
    delete other;
}

} // namespace
