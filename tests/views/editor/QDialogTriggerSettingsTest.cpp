/*
 * Fills in the trigger dialog of a scene through its widgets, found by their object names, presses
 * OK and compares the resulting parameters. Most tests set the scene up before they make the
 * dialog. Triggers are compared in their text form, where times are minutes of the day, such as
 * 435 for 07:15, and dates are month * 100 + day, such as 301 for March 1. The fixture owns
 * neither show nor scene: both go when the application's show is replaced.
 */
#include "views/editor/QDialogTriggerSettings.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"

#include <QAbstractButton>
#include <QComboBox>
#include <QGroupBox>
#include <QLineEdit>
#include <QTest>
#include <QTimeEdit>
#include <gtest/gtest.h>

namespace {

class QDialogTriggerSettingsTest : public testing::Test
{
protected:
    QDialogTriggerSettingsTest()
    {
        theApp()->replaceShow(std::make_unique<CORVShow>());
        scene = theApp()->currentShow()->InsertScene();
    }
    ~QDialogTriggerSettingsTest() override { theApp()->replaceShow(nullptr); }

    static void pressOk(QDialogTriggerSettings& dialog)
    {
        // Clicks the real button, so the parameters are read after everything that OK sets off.
        dialog.findChild<QAbstractButton*>("okButton")->click();
        EXPECT_EQ(dialog.result(), QDialog::Accepted);
    }

    CORVScene* scene;
};

TEST_F(QDialogTriggerSettingsTest, StoresWhatIsChosen)
{
    QDialogTriggerSettings dialog(*scene);
    // Must come first: an unchecked group box disables its children, and click() does nothing on a
    // disabled button.
    dialog.findChild<QGroupBox*>("groupBox_Time")->setChecked(true);
    dialog.findChild<QAbstractButton*>("radioButton_4")->click();
    EXPECT_FALSE(dialog.findChild<QTimeEdit*>("timeEdit")->isEnabled());
    dialog.findChild<QComboBox*>("comboBox_SS")->setCurrentText("minus");
    dialog.findChild<QTimeEdit*>("timeEdit_5")->setTime(QTime(1, 30));
    dialog.findChild<QLineEdit*>("lineEditKEy")->setText("a");
    dialog.findChild<QAbstractButton*>("checkBox_Jump")->click();
    dialog.findChild<QComboBox*>("comboBox_Port")->setCurrentIndex(5);
    pressOk(dialog);

    // A time relative to the sun is counted from 720: 1 h 30 min before it gives 720 - 90 = 630.
    // The last number is 1 for sunset and 0 for sunrise.
    EXPECT_EQ(dialog.parameters().timeTrigger.ToString(), "4,4,0,0,630,1439,10,0,0,1");
    EXPECT_EQ(dialog.parameters().keyShortcut.keyText(), "a");
    EXPECT_TRUE(dialog.parameters().jump);
    // Entry 5 stands for port 5, and a port is stored as a single bit: 1 << 4 = 16.
    EXPECT_EQ(dialog.parameters().port.getKey(), 16);
}

TEST_F(QDialogTriggerSettingsTest, ATimeIsTypedWhereItIsClicked)
{
    QDialogTriggerSettings dialog(*scene);
    dialog.findChild<QGroupBox*>("groupBox_Time")->setChecked(true);
    dialog.show();
    auto* time = dialog.findChild<QTimeEdit*>("timeEdit");
    auto* text = time->findChild<QLineEdit*>();
    // Six pixels from the left edge lie in the hours. After two digits the typing has to go on in
    // the minutes, so "2015" becomes 20:15.
    QTest::mouseClick(text, Qt::LeftButton, {}, {6, text->height() / 2});
    QCoreApplication::processEvents();
    QTest::keyClicks(time, "2015");
    EXPECT_EQ(time->time(), QTime(20, 15));
}

TEST_F(QDialogTriggerSettingsTest, ATimeCanBeTypedOverTheWholeField)
{
    QDialogTriggerSettings dialog(*scene);
    dialog.findChild<QGroupBox*>("groupBox_Time")->setChecked(true);
    dialog.show();
    auto* time = dialog.findChild<QTimeEdit*>("timeEdit");
    auto* text = time->findChild<QLineEdit*>();
    for (const char* typed : {"11:02", "1102"}) {
        // Set anew in each round, otherwise the second would start at 11:02 and pass without any
        // typing.
        time->setTime(QTime(20, 30));
        QTest::mouseDClick(text, Qt::LeftButton, {}, {30, text->height() / 2});
        QTest::mouseRelease(text, Qt::LeftButton, {}, {30, text->height() / 2});
        QCoreApplication::processEvents();
        QTest::keyClicks(time, typed);
        EXPECT_EQ(time->time(), QTime(11, 2)) << typed;
    }
}

TEST_F(QDialogTriggerSettingsTest, TakesTheKeyThatWasPressedLast)
{
    CORVSceneParam parameters;
    // The parameters are read, changed and written back as a whole, so the scene starts with a key
    // that the typing has to replace.
    scene->GetParameters(parameters);
    parameters.keyShortcut.setKeyboard("d", 0);
    scene->SetParameters(parameters);
    QDialogTriggerSettings dialog(*scene);
    // Each key replaces the one before it: "d" gives way to "x", and that to "y".
    QTest::keyClicks(dialog.findChild<QLineEdit*>("lineEditKEy"), "xy");
    pressOk(dialog);
    EXPECT_EQ(dialog.parameters().keyShortcut.keyText(), "y");
}

// What a dialog shows and OK writes back unchanged.
TEST_F(QDialogTriggerSettingsTest, OkKeepsWhatItFinds)
{
    const char* triggers[] = {
        "4,4,0,0,720,1439,10,0,0,0",     // sunrise itself
        "4,4,0,0,1380,1439,10,0,0,1",    // eleven hours after sunset
        "2,2,33,0,435,1439,10,0,0,0",    // 07:15 on every Monday
        "1,1,301,1031,600,660,15,0,0,0", // from March, 1 to October, 31
    };
    for (const char* text : triggers) {
        scene->SetTimeTrigger(CTimeTrigger(text));
        // Whether the trigger is on is kept apart from its settings, so it has to be set as well.
        scene->SetTimeTriggerOn(true);
        QDialogTriggerSettings dialog(*scene);
        pressOk(dialog);
        EXPECT_EQ(dialog.parameters().timeTrigger.ToString(), text);
    }
}

TEST_F(QDialogTriggerSettingsTest, OkDropsWhatOtherChoicesHaveLeft)
{
    scene->SetTimeTrigger(CTimeTrigger("1,1,301,1031,435,660,15,7,8,1"));
    scene->SetTimeTriggerOn(true);
    QDialogTriggerSettings dialog(*scene);
    // The two choices need neither dates nor an end. So 301 and 1031 become 0, the end goes from
    // 660 to 1439, 15 goes back to 10, and the 7, 8 and 1 at the end become 0.
    dialog.findChild<QAbstractButton*>("radioButton")->click();
    dialog.findChild<QAbstractButton*>("radioButton_5")->click();
    dialog.findChild<QTimeEdit*>("timeEdit")->setTime(QTime(7, 15));
    pressOk(dialog);
    EXPECT_EQ(dialog.parameters().timeTrigger.ToString(), "4,2,0,0,435,1439,10,0,0,0");
}

TEST_F(QDialogTriggerSettingsTest, ASlotOverMidnightEndsInTheMorning)
{
    const uchar bytes[CTimeTrigger::kMaxBytes] = {0x41, 0x05, 0x28, 0x06, 0x18, 0x00, 0x1E};
    scene->SetTimeTrigger(CTimeTrigger(bytes));
    scene->SetTimeTriggerOn(true);
    QDialogTriggerSettings dialog(*scene);
    // An end earlier than the start is no error here: the slot runs from 22:00 to 02:00 on the
    // next day, and OK must write the same bytes again.
    EXPECT_EQ(dialog.findChild<QTimeEdit*>("timeEdit_2")->time(), QTime(22, 0));
    EXPECT_EQ(dialog.findChild<QTimeEdit*>("timeEdit_3")->time(), QTime(2, 0));
    pressOk(dialog);
    uchar written[CTimeTrigger::kMaxBytes] = {};
    // ToBytes() returns how many bytes it has written, and only these 7 are compared, not the
    // whole buffer.
    EXPECT_EQ(dialog.parameters().timeTrigger.ToBytes(written), 7);
    EXPECT_TRUE(std::equal(written, written + 7, bytes));
}

TEST_F(QDialogTriggerSettingsTest, MarksThePortsInUse)
{
    // The key 4 can be read in two ways, as the bit of port 3 (1 << 2) and as address 4, so both
    // entries get the star, while the port is the one selected.
    scene->SetPort(4);
    const QDialogTriggerSettings dialog(*scene);
    const auto* port = dialog.findChild<QComboBox*>("comboBox_Port");
    // Address 4 is at index 12, so an address stands 8 places after its number, and the last
    // index, 263, is address 255.
    EXPECT_EQ(port->count(), 264);
    EXPECT_EQ(port->currentIndex(), 3);
    EXPECT_EQ(port->currentText(), "* Port : 3");
    EXPECT_EQ(port->itemText(12), "* Address : 4");
    EXPECT_EQ(port->itemText(13), "Address : 5");
}

TEST_F(QDialogTriggerSettingsTest, ATriggerThatIsOffKeepsItsSettings)
{
    const CTimeTrigger trigger("4,2,0,0,435,1439,10,0,0,0"); // 07:15 every day
    scene->SetTimeTrigger(trigger);
    QDialogTriggerSettings dialog(*scene);
    // The group is unchecked, since the trigger was never switched on. OK must still return the
    // settings, so that they are there when it is switched on later.
    pressOk(dialog);
    EXPECT_FALSE(dialog.parameters().timeTriggerOn);
    EXPECT_EQ(dialog.parameters().timeTrigger.ToString(), trigger.ToString());
    EXPECT_FALSE(dialog.findChild<QTimeEdit*>("timeEdit")->isEnabled());

    dialog.findChild<QGroupBox*>("groupBox_Time")->setChecked(true);
    EXPECT_TRUE(dialog.findChild<QTimeEdit*>("timeEdit")->isEnabled());
    // The same dialog is accepted a second time; only the on state may differ from the first
    // result.
    pressOk(dialog);
    EXPECT_TRUE(dialog.parameters().timeTriggerOn);
    EXPECT_EQ(dialog.parameters().timeTrigger.ToString(), trigger.ToString());
}

} // namespace
