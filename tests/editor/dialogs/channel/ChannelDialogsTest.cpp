/*
 * Tests the dialogs for two-preset ranges, channel types and beams, from the bare DmxSegments
 * model up to mouse and keyboard input. The dialogs mostly open through a channel's menu: a test
 * first sets user.onDialog, which operates the controls and returns true to confirm, then chooses
 * the entry and reads the model. The beam dialog is also built directly, without a channel.
 * Channel indexes count from 0, while the texts on screen count from 1.
 */
#include "editor/controls/channels/CDmxRange.h"
#include "editor/controls/channels/ChannelEditing.h"
#include "editor/controls/fixture/CBeamsCtrl.h"
#include "editor/dialogs/channel/CBeamsDlg.h"
#include "editor/dialogs/channel/CChanBeamsAssignDlg.h"
#include "tests/editor/StripTest.h"

#include <QCheckBox>
#include <QComboBox>
#include <QSlider>
#include <QTableView>
#include <QTest>

namespace zephora {
namespace {

using T = ChannelType;
using ChannelDialogs = StripTest;

// "0-9 10-50:R1"
std::string describe(const DmxSegments& segments)
{
    QStringList texts;
    for (int i = 0; i < segments.count(); ++i)
        texts += QString("%1-%2").arg(segments[i].start).arg(segments[i].end) +
                 (segments[i].isEmpty() ? QString() : QString(":R%1").arg(segments[i].rangeIndex + 1));
    return texts.join(' ').toStdString();
}

TEST(DmxSegments, GapsAreEmptySegmentsAndBothGroupsStayInUse)
{
    DmxSegments segments;
    EXPECT_EQ(describe(segments), "0-127:R1 128-255:R2");
    segments.setRanges({{0, 200, 0}});
    EXPECT_EQ(describe(segments), "0-200:R1 201-255");
    segments.setRanges({{10, 50, 0}, {100, 255, 0}});
    EXPECT_EQ(describe(segments), "0-9 10-50:R1 51-99 100-255:R2");
    // Segment 0 is a gap beside R1 and may still become R2, index 1. Segment 2 lies between R1 and
    // R2, so neither is left for it.
    EXPECT_EQ(segments.choicesFor(0), QVector<int>{1});
    EXPECT_EQ(segments.choicesFor(2), QVector<int>{});
    // The values of a removed segment go to the one behind it: 0-9 joins R1. The indexes then move
    // up, so the gap 51-99 is now segment 1 and joins R2.
    segments.removeSegment(0);
    segments.removeSegment(1);
    EXPECT_EQ(describe(segments), "0-50:R1 51-255:R2");
}

TEST(DmxSegments, EveryCountDividesTheValuesInOrderAndLeavesRoomForEachBox)
{
    DmxSegments segments;
    segments.setVisibleWidth(474);
    for (int count = 2; count <= 255; ++count) {
        segments.setSegmentCount(count);
        ASSERT_EQ(segments.ranges().size(), count);
        for (int i = 1; i < count; ++i) {
            ASSERT_EQ(segments[i].start, segments[i - 1].end + 1) << count;
            // Each box from the second on needs 26 pixels. 255 of them do not fit into the visible
            // 474, so the segments must be able to extend beyond that width.
            ASSERT_GE(segments[i].right - segments.left(i), 26) << count;
        }
    }
}

TEST_F(ChannelDialogs, TheTypeChangesOnlyByAChoice)
{
    appendRow(kPanTiltRow);
    const auto modify = [&](int row) {
        // The handler refers to row, which exists only during this call; chooseOnChannel has to
        // finish with the dialog before modify returns.
        user.onDialog = [&](QDialog& dialog) {
            if (row >= 0) TestMouse().click(*dialog.findChild<CDrawEffects*>(), cell(row));
            return true;
        };
        chooseOnChannel(0, "Modify the channel");
    };
    modify(-1);
    // The RGB row stands for three channels and cannot replace a single one: the names stay and
    // one message appears.
    modify(kRgbRow);
    EXPECT_EQ(names(mode()), "Pan Tilt");
    EXPECT_EQ(user.messages.size(), 1);
    modify(listPositionOf(T::Iris));
    EXPECT_EQ(names(mode()), "Iris Tilt");
    EXPECT_EQ(mode().channel(0).type, T::Iris);
}

TEST_F(ChannelDialogs, TwoPresetsModeNeedsItsDialogConfirmed)
{
    append({T::Dimmer, T::Gobo, T::GoboRot});
    // Adds the fine half as channel 1 and moves the others back, so the gobo is at index 2, shown
    // as Ch 3, and its rotation at index 3.
    chooseOnChannel(0, "Fine");
    const CChannel& channel = mode().channel(3);
    chooseOnChannel(3, "2-presets mode");
    EXPECT_FALSE(channel.twoPresets);

    user.onDialog = [](QDialog& dialog) {
        auto* masters = dialog.findChild<QComboBox*>();
        EXPECT_EQ(masters->count(), 3);
        masters->setCurrentText("Gobo (Ch 3)");
        CDmxRange& range = *dialog.findChild<CDmxRange*>();
        // Handle 2 is the right end of the second range. Two pixels must not count as a drag, or a
        // gap would appear as a third segment.
        const QPoint end = range.handleRect(2).center();
        TestMouse().drag(range, end, range, end - QPoint(2, 1));
        EXPECT_EQ(range.segments().count(), 2) << "a click that trembles";
        // Opens a gap before the first range. Gaps are not stored, so the channel still has two
        // ranges and the first one still ends at 127.
        TestMouse().drag(range, range.handleRect(0).center(), range, {100, 30});
        return true;
    };
    chooseOnChannel(3, "2-presets mode");
    EXPECT_EQ(channel.masterIndex, 2);
    ASSERT_EQ(channel.rangeCount(), 2);
    EXPECT_GT(channel.ranges[0].rangeMin, 20);
    EXPECT_EQ(channel.ranges[0].rangeMax, 127);

    mouse.click(strip, tile(3).bar.topRight() + QPoint(-10, 10));
    EXPECT_EQ(editor.channel(), channel.secondGroup());
}

// A file from elsewhere may have neither.
TEST_F(ChannelDialogs, AMasterThatIsChosenComesWithTheRangesThatAreShown)
{
    append({T::Gobo, T::Dimmer});
    // Switches the mode on without the dialog, so there is no master or range yet. Choosing the
    // master alone must also store the two ranges on display.
    setTwoPresets(mode().channel(0), true);
    user.onDialog = [](QDialog& dialog) {
        dialog.findChild<QComboBox*>()->setCurrentIndex(1);
        return true;
    };
    chooseOnChannel(0, "Properties");
    EXPECT_EQ(mode().channel(0).masterIndex, 1);
    EXPECT_EQ(mode().channel(0).rangeCount(), 2);
}

TEST_F(ChannelDialogs, AChannelAndItsFineHalfKeepAtLeastOneBeam)
{
    document.library.beamPositions.resize(260);
    append({T::Dimmer});
    chooseOnChannel(0, "Fine");
    user.onDialog = [](QDialog& dialog) {
        EXPECT_EQ(dialog.findChildren<QCheckBox*>().size(), 1 + 256);
        // The order of the texts matters, since the same box is clicked twice. Afterwards only
        // beam 256 is left, index 255, the highest that a quint8 can hold.
        for (const char* text : {"All", "Light beam 256", "Light beam 1", "Light beam 256"})
            for (QCheckBox* box : dialog.findChildren<QCheckBox*>())
                if (box->text() == text) box->click();
        return true;
    };
    chooseOnChannel(0, "Light beam");
    // The dialog was opened for channel 0; its fine half has to get the same beams.
    EXPECT_EQ(mode().channel(1).beams, QVector<quint8>{255});

    const CChanBeamsAssignDlg overview(260, mode());
    const QAbstractItemModel& table = *overview.findChild<QTableView*>()->model();
    EXPECT_FALSE(table.index(0, 2).data(Qt::DecorationRole).isValid());
    EXPECT_TRUE(table.index(0, 2 + 255).data(Qt::DecorationRole).isValid());
}

TEST_F(ChannelDialogs, BeamsAreCountedAndPlacedWithoutOverlap)
{
    CBeamsDlg dialog({});
    dialog.show();
    EXPECT_TRUE(dialog.layoutPositions().isEmpty());
    QLineEdit& count = *dialog.findChild<QLineEdit*>();
    for (const auto& [typed, shown] : {std::pair{"300", "256"}, {"0", "1"}, {"3", "3"}}) {
        count.selectAll();
        count.insert(typed);
        EXPECT_EQ(count.text(), shown);
    }
    // The field is empty for a moment while the number is typed again, and the count must come out
    // as 3.
    count.backspace();
    count.insert("3");
    EXPECT_EQ(dialog.beamCount(), 3);

    CBeamsCtrl& plan = *dialog.findChild<CBeamsCtrl*>();
    const auto dragBy = [&](int beam, const QPoint& distance) {
        // The centre is read anew for each drag, because the one before may have moved the beam.
        const QPoint from = plan.beams()[beam].center();
        mouse.drag(plan, from, plan, from + distance);
    };
    dragBy(2, {-43, -24});
    dialog.findChild<QCheckBox*>()->click();
    dragBy(1, {-10, 0});
    dragBy(1, {5, 0});
    dragBy(1, {1, 2});
    QStringList places;
    for (const zflBeamPos& position : dialog.layoutPositions())
        places += QString("%1,%2").arg(position.x).arg(position.y);
    // Places are counted from the leftmost and uppermost beam, so the smallest x and y are 0. Beam
    // 1 is dragged only after the check box was clicked and ends at 1.25, between whole steps.
    EXPECT_EQ(places.join(' ').toStdString(), "0,1 1.25,1 0,0");
}

TEST_F(ChannelDialogs, AnArrowKeyLeavesTheBeamsWhereTheyWerePut)
{
    CBeamsDlg dialog({{0, 0}, {3, 3}});
    dialog.show();
    dialog.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Left);
    EXPECT_EQ(dialog.beamCount(), 2);
    dialog.findChild<QSlider*>()->setFocus();
    CBeamsCtrl& plan = *dialog.findChild<CBeamsCtrl*>();
    // The click has to take the focus away from the slider. Otherwise the arrow key would reach
    // the slider and could lower the number of beams.
    QTest::mouseClick(&plan, Qt::LeftButton, {}, plan.beams()[1].center());
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Left);
    EXPECT_EQ(dialog.beamCount(), 2);
}

} // namespace
} // namespace zephora
