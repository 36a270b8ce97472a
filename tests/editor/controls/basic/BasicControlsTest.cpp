/*
 * Tests the small controls from which the editor's panels are built, and the painting helpers
 * behind them. In most slider tests a value box and a slider are linked: what is typed goes
 * through the box to the slider, and two signal spies record what the slider reports. Setting a
 * position from code reports nothing, so the spies hold only what the simulated user did. Where a
 * message box is expected, the expectation must be set before the input that opens it. The picture
 * tests work on tiny images whose pixels can be worked out by hand.
 */
#include "editor/controls/basic/CBitmapSliderZeph.h"
#include "editor/controls/basic/CDIB.h"
#include "editor/controls/basic/CEditName.h"
#include "editor/controls/basic/CEditValue.h"
#include "editor/controls/basic/CKorAnimate.h"
#include "editor/controls/basic/CKorButton.h"
#include "editor/controls/basic/Painting.h"
#include "editor/controls/basic/PanelTabBar.h"
#include "editor/controls/basic/Pictures.h"
#include "tests/editor/EditorTest.h"
#include "tests/editor/PopupUser.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QClipboard>
#include <QPainter>
#include <QSignalSpy>
#include <QTest>

namespace zephora {
namespace {

class SliderTest : public testing::Test
{
protected:
    SliderTest()
    {
        // The slider counts from 1 and the box from 0, so the value 50 stands for position 51, and
        // the box's largest value of 100 for 101.
        slider.setRange(1, 101);
        slider.setPos(1);
        slider.show();
        box.slider = &slider;
        box.maxValue = 100;
    }

    void type(const QString& text)
    {
        // The selection makes the typed text replace the old one instead of being added to it.
        box.selectAll();
        QTest::keyClicks(&box, text);
    }

    CBitmapSliderZeph slider;
    CEditValue box;
    // The spies connect to the slider when they are constructed, so they have to be declared after
    // it.
    QSignalSpy moving{&slider, &CBitmapSliderZeph::moving};
    QSignalSpy moved{&slider, &CBitmapSliderZeph::moved};
    TestMouse mouse;
};

TEST_F(SliderTest, TheThumbJumpsToAClickAndKeepsItsGrip)
{
    // The point lies in the middle of the track, and 51 is the middle of 1 to 101. One click
    // reports one moving and one final position.
    mouse.click(slider, {69, 10});
    EXPECT_EQ(slider.getPos(), 51);
    EXPECT_EQ(moving.size(), 1);
    EXPECT_EQ(moved.size(), 1);

    slider.setRange(1, 721);
    slider.setPos(361);
    // The press is 5 pixels beside the centre but still on the thumb. The thumb must not jump to
    // the pointer, or 361 would change by the press alone.
    mouse.moveTo(slider, {slider.thumbCentre() - 5, 10});
    mouse.press();
    EXPECT_EQ(slider.getPos(), 361);
    // Far beyond the end and below the slider, the drag goes on and the position stops at the
    // largest.
    mouse.moveTo(slider, {900, 300});
    mouse.release();
    EXPECT_EQ(slider.getPos(), 721);
    EXPECT_EQ(moved.last().first(), 721);
}

TEST_F(SliderTest, APressThatTremblesLeavesTheThumb)
{
    slider.setPos(51);
    const QPoint thumb(slider.thumbCentre(), 10);
    mouse.drag(slider, thumb, slider, thumb + QPoint(2, 1));
    EXPECT_EQ(slider.getPos(), 51);
    EXPECT_TRUE(moved.isEmpty());
}

TEST_F(SliderTest, ADoubleClickSelectsTheNumber)
{
    for (const char* text : {"22 %", "4.90 Hz", "12 k (x1K)"}) {
        box.setText(text);
        // Behind the text, on its unit.
        mouse.doubleClick(box, {box.width() - 5, box.height() / 2});
        EXPECT_EQ(box.selectedText(), QString(text).section(' ', 0, 0));
    }
}

TEST_F(SliderTest, WhatIsNoNumberIsRefusedWithAMessage)
{
    DialogUser user;
    for (const char* text : {"22 30", "abc5"}) {
        user.expectMessage(QMessageBox::Ok);
        // The text is refused and the slider stays, but commit still has to return, and the event
        // loop gets its turn before the message is read.
        type(text);
        EXPECT_FALSE(box.commit());
        QCoreApplication::processEvents();
        EXPECT_EQ(user.lastMessage, "Only numbers from 0 to 100 are possible here.");
    }
    EXPECT_TRUE(moved.isEmpty());
}

TEST_F(SliderTest, EscapeTakesBackWhatIsTyped)
{
    box.setText("7 %");
    QTest::keyClicks(&box, "99");
    QTest::keyClick(&box, Qt::Key_Escape);
    EXPECT_EQ(box.text(), "7 %");
    box.commit();
    EXPECT_TRUE(moved.isEmpty());
}

TEST_F(SliderTest, EveryKeyReportsThePosition)
{
    // Each step starts from the position of the one before: Home 1, a page of 20 down to 21, Up
    // back to 20. Right at the end changes nothing but is reported all the same.
    const std::pair<Qt::Key, int> steps[] = {{Qt::Key_Home, 1},  {Qt::Key_PageDown, 21}, {Qt::Key_Up, 20},
                                             {Qt::Key_End, 101}, {Qt::Key_Right, 101},   {Qt::Key_PageUp, 81}};
    for (const auto& [key, position] : steps) {
        QTest::keyClick(&slider, key);
        ASSERT_EQ(moved.size(), 1);
        // Taking the report out empties the spy, so the next key is again expected to leave
        // exactly one.
        EXPECT_EQ(moved.takeFirst().first(), position);
    }
}

TEST_F(SliderTest, ATypedValueMovesTheSlider)
{
    // The position is the value times the step plus the offset, held within the range: "4.90 Hz"
    // gives 4.9 * 10 + 1 = 50 and "2,5" gives 26, with a comma as good as a point. "none" leaves
    // the 8 of the row before. A number too large for an int ends at 101 and does not wrap around.
    const struct
    {
        const char* text;
        int step;
        int offset;
        int position;
    } cases[] = {{"50", 1, 1, 51},  {"250", 1, 1, 101},     {"7 %", 1, 1, 8},
                 {"none", 1, 1, 8}, {"4.90 Hz", 10, 1, 50}, {"2,5", 10, 1, 26},
                 {"-3", 1, 1, 1},   {"6", 1, 0, 6},         {"99999999999999", 1, 1, 101}};
    for (const auto& row : cases) {
        box.step = row.step;
        box.offset = row.offset;
        type(row.text);
        QTest::keyClick(&box, Qt::Key_Return);
        EXPECT_EQ(slider.getPos(), row.position) << row.text;
    }
}

TEST_F(SliderTest, LeavingTheBoxTakesOnlyWhatWasTyped)
{
    QFocusEvent leave(QEvent::FocusOut);
    box.setText("40 %");
    // The click brings the user into the box, but nothing is typed, so leaving it must not move
    // the slider.
    QTest::mouseClick(&box, Qt::LeftButton);
    QApplication::sendEvent(&box, &leave);
    EXPECT_TRUE(moved.isEmpty());
    type("30");
    // With this reason the focus goes to another window, not to another control. The typed text
    // stays pending until the box itself is left.
    QFocusEvent lookElsewhere(QEvent::FocusOut, Qt::ActiveWindowFocusReason);
    QApplication::sendEvent(&box, &lookElsewhere);
    EXPECT_EQ(box.text(), "30") << "the user may come back to it from another window";
    EXPECT_TRUE(moved.isEmpty());
    QApplication::sendEvent(&box, &leave);
    EXPECT_EQ(slider.getPos(), 31);
}

TEST(CEditName, WarnsOfARefusedCharacterOnly)
{
    DialogUser user;
    CEditName box;
    QSignalSpy entered(&box, &CEditName::enterPressed);
    QApplication::clipboard()->setText("x");
    QTest::keyClicks(&box, "Gobo 1.a_-");
    // Backspace takes away the hyphen and Ctrl+V adds the x. Neither may count as a refused
    // character, since no message is expected before the accented letter.
    QTest::keyClick(&box, Qt::Key_Backspace);
    QTest::keyClick(&box, Qt::Key_V, Qt::ControlModifier);
    QTest::keyClick(&box, Qt::Key_Return);
    EXPECT_EQ(entered.size(), 1);

    user.expectMessage(QMessageBox::Ok);
    QTest::sendKeyEvent(QTest::Click, &box, Qt::Key_Eacute, QString(QChar(0xE9)), Qt::NoModifier);
    EXPECT_EQ(box.text(), "Gobo 1.a_x");
}

// With ibus, a warning that opens during the event would come again and again.
TEST(CEditName, WarnsOfAComposedLetterAfterItsEvent)
{
    PopupUser user;
    QWidget strip;
    CEditName box(&strip);
    strip.show();
    strip.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&strip));
    for (const bool isLeft : {false, true}) {
        user.messages.clear();
        box.open({0, 0, 100, 20}, {});
        // The first letter is accepted, the other two are refused. Both refusals together give one
        // message, not two.
        for (const char* letter : {"e", "\u00E9", "\u00B4"}) {
            QInputMethodEvent composed;
            composed.setCommitString(letter);
            QApplication::sendEvent(&box, &composed);
        }
        EXPECT_TRUE(user.messages.isEmpty());
        // A box that is hidden before the pending warning opens must drop it.
        if (isLeft) box.hide();
        QTest::qWait(10);
        EXPECT_EQ(user.messages.size(), isLeft ? 0 : 1);
        EXPECT_EQ(box.text(), "e");
    }
}

// The tab becomes a space, and the line end is cut off.
TEST(CEditName, KeepsAPastedNameOnOneLine)
{
    CEditName box;
    QApplication::clipboard()->setText("Deep\tred\r\n");
    QTest::keyClick(&box, Qt::Key_V, Qt::ControlModifier);
    EXPECT_EQ(box.text(), "Deep red");
}

TEST(CKorAnimate, RunsThroughItsFramesAndStopsOnTheFirst)
{
    CKorAnimate animation;
    QImage strip(3 * 48, 48, QImage::Format_RGB32);
    strip.fill(Qt::blue);
    // Only the last of the three frames is red, so the colour tells which frame is drawn.
    QPainter(&strip).fillRect(2 * 48, 0, 48, 48, Qt::red);
    ASSERT_TRUE(animation.load(QPixmap::fromImage(strip), 3));
    animation.resize(60, 60);
    EXPECT_EQ(animation.grab().toImage().pixelColor(30, 30), Qt::black);

    // A number past the end shows the last frame. Counting round would give 7 % 3 = 1, which is
    // blue. In a control of 60 pixels the frame of 48 starts at (60 - 48) / 2 = 6, so the point is
    // its first pixel.
    animation.setFrame(7);
    EXPECT_EQ(animation.grab().toImage().pixelColor(6, 6), Qt::red);
    animation.play(1);
    // The 30 seconds are only an upper limit for a slow machine; the wait ends as soon as frame 1
    // is seen.
    EXPECT_TRUE(QTest::qWaitFor([&] { return animation.shownFrame() == 1; }, 30000));
    animation.play(0);
    EXPECT_EQ(animation.shownFrame(), 0);
    EXPECT_FALSE(animation.isPlaying());
}

// The states are added one after the other without being taken back, so this also checks their
// rank: the pointer above wins over the pressed state, and disabled wins over both.
TEST(CKorButton, ShowsThePictureOfItsState)
{
    CKorButton button("Invert");
    QTest::mouseClick(&button, Qt::LeftButton);
    EXPECT_EQ(button.frameOffset(), 13);
    button.setAttribute(Qt::WA_UnderMouse);
    EXPECT_EQ(button.frameOffset(), 39);
    button.setEnabled(false);
    EXPECT_EQ(button.frameOffset(), 52);
}

TEST(CDIB, RowsArePaddedAndDrawnThroughThePalette)
{
    CDIB picture;
    // 17 pixels of 4 bits are 68 bits or 8.5 bytes, so 9 bytes, padded to 12. Dropping the half
    // byte would give 8. Below, 21 pixels of one byte are padded to 24.
    ASSERT_TRUE(picture.initFromHeader({17, 2, 4}));
    EXPECT_EQ(picture.stride(), 12) << "half a byte counts";
    ASSERT_TRUE(picture.create(21, 10));
    EXPECT_EQ(picture.stride(), 24);

    quint8 triples[3 * 256] = {};
    // Entry 200 starts at byte 600, and its first byte is red.
    triples[3 * 200] = 255;
    picture.setPalette(triples);
    picture.row(0)[20] = 200;
    EXPECT_EQ(picture.toImage().pixelColor(20, 0), Qt::red);
    // 2^30 times 2^30 bytes cannot be had, and the product does not fit into 32 bits. The size has
    // to be refused, not wrapped to a small one.
    EXPECT_FALSE(picture.create(1 << 30, 1 << 30));
}

TEST(Painting, GradientsStartAndEndOnTheirColours)
{
    QImage image(40, 40, QImage::Format_RGB32);
    QPainter painter(&image);
    // The lower edge of 12 is not painted, so the rows are 3 to 11, and the two ends of the
    // gradient lie exactly on these.
    fillVerticalGradient(painter, rectFromEdges(0, 3, 40, 12), kHotGradient);
    EXPECT_EQ(image.pixelColor(5, 3), kHotGradient.from);
    EXPECT_EQ(image.pixelColor(5, 11), kHotGradient.to);

    PanelTabBar::paintControl(painter, {0, 0, 40, 26});
    EXPECT_EQ(image.pixelColor(5, 0), QColor(253, 253, 253));
    EXPECT_EQ(image.pixelColor(5, 22), kNeutralFrame);
    EXPECT_EQ(image.pixelColor(39, 24), kNeutralFrame);
}

TEST(Pictures, ColorizeBurnsTheColourIn)
{
    QImage icon(2, 1, QImage::Format_ARGB32);
    icon.setPixel(0, 0, qRgb(255, 200, 10));
    icon.setPixel(1, 0, qRgba(255, 255, 255, 0));
    const QImage tinted = colorizeIcon(QPixmap::fromImage(icon), QColor(100, 100, 100)).toImage();
    // Each part is the sum of icon and colour less 255, but at least 0: 255 + 100 - 255 = 100, 200
    // + 100 - 255 = 45, and 10 + 100 - 255 is below 0. The transparent pixel comes out as opaque
    // black.
    EXPECT_EQ(tinted.pixelColor(0, 0), QColor(100, 45, 0));
    EXPECT_EQ(tinted.pixelColor(1, 0), Qt::black);
    EXPECT_TRUE(colorizeIcon({}, Qt::red).isNull());
}

} // namespace
} // namespace zephora
