/*
 * Tests a combo box whose items carry check marks, and the helper that keeps marks consistent in a
 * model. The combo box tests click in the open list or change the model, then read the summary
 * text: "None", the names of the checked items, or "All". The helper tests work on models without
 * a widget and follow marks from children up to parents and the header, and back down.
 */
#include "widgets/basic/QControlCheckableComboBox.h"

#include <QAbstractItemView>
#include <QSignalSpy>
#include <QStandardItemModel>
#include <QTest>
#include <gtest/gtest.h>

namespace {

class QControlCheckableComboBoxTest : public testing::Test
{
protected:
    QControlCheckableComboBoxTest()
    {
        box.addItems({"A", "B", "C"});
        box.show();
    }

    // The list must be open, since the click goes to the place where the view shows the row.
    void click(int row)
    {
        const QRect item = box.view()->visualRect(box.model()->index(row, 0));
        QTest::mouseClick(box.view()->viewport(), Qt::LeftButton, {}, item.center());
    }

    QControlCheckableComboBox box;
};

TEST_F(QControlCheckableComboBoxTest, ClicksToggleItemsAndLeaveTheListOpen)
{
    EXPECT_EQ(box.summary(), "None");
    box.showPopup();
    click(1);
    EXPECT_EQ(box.summary(), "B");
    click(2);
    EXPECT_EQ(box.summary(), "B, C");
    click(0);
    EXPECT_EQ(box.summary(), "All");
    click(0);
    EXPECT_EQ(box.summary(), "B, C");
    EXPECT_TRUE(box.view()->isVisible());

    // The release of the click that opened the list.
    QTest::mouseRelease(box.view()->viewport(), Qt::LeftButton, {}, box.view()->viewport()->rect().center());
    EXPECT_EQ(box.summary(), "B, C");
}

TEST_F(QControlCheckableComboBoxTest, FollowsTheModel)
{
    QSignalSpy changed(&box, &QControlCheckableComboBox::checkedIndexesChanged);
    box.setItemCheckState(1, Qt::Checked);
    box.setItemCheckState(2, Qt::Checked);
    EXPECT_EQ(changed.count(), 2);
    // The marks must move with their items: after B is removed, C is row 1, and with the separator
    // in front it is row 2. Rows 1 and 3 are then A and D.
    box.removeItem(1);
    EXPECT_EQ(box.summary(), "C");
    box.addItem("D");
    box.insertSeparator(0);
    EXPECT_EQ(box.summary(), "C");
    box.setItemCheckState(1, Qt::Checked);
    box.setItemCheckState(3, Qt::Checked);
    // The separator has no mark and must not count, or "All" could not be reached.
    EXPECT_EQ(box.summary(), "All");
    box.clear();
    EXPECT_EQ(box.summary(), "None");
    EXPECT_TRUE(box.checkedIndexes().isEmpty());
    box.grab();
}

TEST_F(QControlCheckableComboBoxTest, TakesOverMarksOfAModel)
{
    QStandardItemModel model;
    for (const char* name : {"X", "Y"})
        model.appendRow(new QStandardItem(name));
    model.item(1)->setCheckState(Qt::Checked);
    box.setCheckableModel(&model);
    EXPECT_EQ(box.summary(), "Y");
    // The local model is destroyed before the box, which belongs to the fixture, so the box is
    // given a model that it owns itself.
    box.setCheckableModel(new QStandardItemModel(&box));
}

// Parents sum up their children, and hand their own mark down as far as they may.
TEST(QControlCheckableModelHelperTest, KeepsTreesConsistent)
{
    QStandardItemModel model;
    auto* parent = new QStandardItem("parent");
    auto* first = new QStandardItem("first");
    auto* second = new QStandardItem("second");
    auto* leaf = new QStandardItem("leaf");
    second->appendRow(leaf);
    parent->appendRows({first, second});
    model.appendRow(parent);

    QControlCheckableModelHelper helper(Qt::Horizontal);
    // The items are created without being made checkable, so the helper has to treat them as such.
    helper.setForceCheckability(true);
    helper.setModel(&model);

    helper.setCheckState(first->index(), Qt::Checked);
    EXPECT_EQ(parent->checkState(), Qt::PartiallyChecked);
    EXPECT_EQ(helper.headerCheckState(0), Qt::PartiallyChecked);
    // `leaf` is the only child of `second`, so its mark completes `second`, then `parent`, then
    // the header.
    helper.setCheckState(leaf->index(), Qt::Checked);
    EXPECT_EQ(second->checkState(), Qt::Checked);
    EXPECT_EQ(parent->checkState(), Qt::Checked);
    EXPECT_EQ(helper.headerCheckState(0), Qt::Checked);
    helper.toggleHeaderCheckState(0);
    EXPECT_EQ(leaf->checkState(), Qt::Unchecked);

    // With depth 1 the mark of `parent` reaches its children but not `leaf`, one level further
    // down, which keeps its old state.
    helper.setPropagateDepth(1);
    helper.toggleCheckState(parent->index());
    EXPECT_EQ(second->checkState(), Qt::Checked);
    EXPECT_EQ(leaf->checkState(), Qt::Unchecked);
}

TEST(QControlCheckableModelHelperTest, SumsUpWhatIsAddedToAnEmptyModel)
{
    QStandardItemModel model;
    QControlCheckableModelHelper helper(Qt::Horizontal);
    helper.setForceCheckability(true);
    // The model is set while it is still empty, so the helper has to take in rows that arrive
    // later. One of two checked rows gives a partial header.
    helper.setModel(&model);
    for (const char* name : {"first", "second"})
        model.appendRow(new QStandardItem(name));
    helper.setCheckState(model.index(1, 0), Qt::Checked);
    EXPECT_EQ(helper.headerCheckState(0), Qt::PartiallyChecked);
}

} // namespace
