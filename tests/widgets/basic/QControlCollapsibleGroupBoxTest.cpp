/*
 * Tests a group box that folds up to its title and unfolds to its contents. The fixture puts the
 * box in a shown window with three labels, two of them hidden by their owner, and the tests fold,
 * unfold and change labels in between. Folding must not disturb which labels their owner wants
 * visible. The last two tests deal with selection: which presses and focus changes select the box,
 * and that it is reported once.
 */
#include "widgets/basic/QControlCollapsibleGroupBox.h"

#include <QLabel>
#include <QSignalSpy>
#include <QSlider>
#include <QTest>
#include <QVBoxLayout>
#include <gtest/gtest.h>

namespace {

class QControlCollapsibleGroupBoxTest : public testing::Test
{
protected:
    QControlCollapsibleGroupBoxTest() : box(new QControlCollapsibleGroupBox("Effect"))
    {
        (new QVBoxLayout(&window))->addWidget(box);
        // The stretch takes up the spare room, so the box has the height of its contents and not
        // that of the window.
        static_cast<QVBoxLayout*>(window.layout())->addStretch();
        auto* content = new QVBoxLayout(box);
        for (QLabel** label : {&shown, &hidden, &late})
            content->addWidget(*label = new QLabel("text"));
        hidden->hide();
        late->hide();
        window.resize(300, 400);
        window.show();
        QCoreApplication::processEvents();
    }

    // Polls for the visible label, as the change need not be complete when the call returns, and
    // only then compares heights. A test must store the unfolded height in `height` first, because
    // it starts at 0.
    void setCollapsed(bool collapsed)
    {
        box->setCollapsed(collapsed);
        EXPECT_TRUE(QTest::qWaitFor([&] { return shown->isVisible() == !collapsed; }, 30000));
        EXPECT_EQ(box->height(), collapsed ? 30 : height);
    }

    QWidget window;
    QControlCollapsibleGroupBox* box;
    QLabel* shown;
    QLabel* hidden;
    QLabel* late;
    int height = 0;
};

TEST_F(QControlCollapsibleGroupBoxTest, FoldsUpAndGetsItsHeightBack)
{
    height = box->height();
    for (int i = 0; i < 2; ++i) {
        setCollapsed(true);
        setCollapsed(false);
    }
    EXPECT_EQ(box->height(), height);
    // Unfolding must not simply show all children: this label was hidden by its owner before the
    // box was folded.
    EXPECT_FALSE(hidden->isVisible());
}

// Another effect has more or fewer parameters.
TEST_F(QControlCollapsibleGroupBoxTest, FollowsItsContentsAgainOnceUnfolded)
{
    height = box->height();
    setCollapsed(true);
    setCollapsed(false);
    // 600 is more than the whole window, so a box still held at its earlier height could not pass.
    shown->setMinimumHeight(600);
    EXPECT_TRUE(QTest::qWaitFor([&] { return box->height() > 600; }, 30000));
}

TEST_F(QControlCollapsibleGroupBoxTest, ChildrenFollowTheirOwner)
{
    late->show();
    QCoreApplication::processEvents();
    // Measured again because `late` now takes up room. Later `hidden` replaces `late`; both hold
    // the same text, so the height after unfolding is still the same.
    height = box->height();
    setCollapsed(true);
    EXPECT_FALSE(late->isVisible());
    // Asked for while the box is folded up: seen when it unfolds.
    hidden->show();
    late->hide();
    EXPECT_FALSE(hidden->isVisible());
    setCollapsed(false);
    EXPECT_TRUE(hidden->isVisible());
    EXPECT_FALSE(late->isVisible());
}

TEST_F(QControlCollapsibleGroupBoxTest, UnfoldsToItsContentsWhenItWasNeverShown)
{
    QControlCollapsibleGroupBox fresh;
    // Folded before it has any contents or was shown, so there is no earlier height to return to
    // and the box has to work it out from the label.
    fresh.setCollapsed(true);
    (new QVBoxLayout(&fresh))->addWidget(new QLabel("one\ntwo\nthree\nfour\nfive"));
    fresh.show();
    EXPECT_EQ(fresh.height(), 30);
    fresh.setCollapsed(false);
    EXPECT_TRUE(QTest::qWaitFor([&] { return fresh.height() > 80; }, 30000));
    EXPECT_TRUE(fresh.findChild<QLabel*>()->isVisible());
}

TEST_F(QControlCollapsibleGroupBoxTest, TheFocusSelects)
{
    box->clearFocus();
    box->setSelected(false);
    QSignalSpy selected(box, &QControlCollapsibleGroupBox::selectChanged);
    box->setFocus(Qt::TabFocusReason);
    EXPECT_TRUE(box->isSelected());
    // Losing the focus leaves the box selected and sends no second signal.
    box->clearFocus();
    EXPECT_TRUE(box->isSelected());
    EXPECT_EQ(selected.count(), 1);
}

// The focus comes back from a menu, a page or another window as well.
TEST_F(QControlCollapsibleGroupBoxTest, APressOrTabSelectsAndTheReturningFocusDoesNot)
{
    // The slider sits in a plain widget inside the box, so the box has to notice presses and focus
    // changes of a grandchild too. The widget needs its own `show`, since a child added to a
    // visible parent stays hidden.
    auto* slider = new QSlider(Qt::Horizontal, new QWidget(box));
    slider->parentWidget()->show();
    // Focus events arrive only in the active window.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    QSignalSpy selected(box, &QControlCollapsibleGroupBox::selectChanged);
    const struct
    {
        const char* name;
        std::function<void()> act;
        bool selects;
    } cases[] = {{"a press on the title",
                  [&] {
                      QTest::mouseClick(box, Qt::LeftButton, {}, {100, 8});
                  },
                  true},
                 {"the Tab key on a slider", [&] { slider->setFocus(Qt::BacktabFocusReason); }, true},
                 {"a press on a slider", [&] { QTest::mouseClick(slider, Qt::LeftButton); }, true},
                 {"a menu", [&] { box->setFocus(Qt::PopupFocusReason); }, false},
                 {"a window", [&] { box->setFocus(Qt::ActiveWindowFocusReason); }, false},
                 {"a page", [&] { box->setFocus(); }, false}};
    for (const auto& each : cases) {
        box->clearFocus();
        box->setSelected(false);
        // Cleared after the deselection, so that the count covers only what the case itself does.
        // A press may also bring the focus, yet must be reported once.
        selected.clear();
        each.act();
        EXPECT_EQ(box->isSelected(), each.selects) << each.name;
        EXPECT_EQ(selected.count(), each.selects ? 1 : 0) << each.name;
    }
}

} // namespace
