/*
 * Checks that the DMX output dialog follows a show that changes under it: its tabs the number of
 * universes, its painted levels the selected tab. Levels are read from one pixel of a grabbed
 * image, and the waits run the event loop in which the dialog refreshes.
 */
#include "window/QDialogDmxOut.h"

#include "Core/show/CORVShow.h"
#include "app/ORV.h"
#include "runtime/VAK_DmxSecurisedBuffer.h"
#include "widgets/faders/QControlDmxOut.h"

#include <QTabBar>
#include <QTest>
#include <gtest/gtest.h>

namespace {

TEST(QDialogDmxOutTest, FollowsTheSelectedUniverse)
{
    theApp()->replaceShow(std::make_unique<CORVShow>());
    CORVShow* show = theApp()->currentShow();
    show->SetNbUnivers(2);

    QDialogDmxOut dialog;
    dialog.show();
    auto* tabs = dialog.findChild<QTabBar*>();
    ASSERT_EQ(tabs->count(), 2);
    EXPECT_EQ(tabs->tabText(0), "Universe 1");

    // Channel 33 is the first one of the second row.
    auto* levels = dialog.findChild<QControlDmxOut*>();
    // Sixteen rows share the height: 480 gives y = 32, just inside the second row.
    const QPoint top(2, levels->height() / 16 + 2);
    const QColor empty = levels->grab().toImage().pixelColor(top);
    const auto isFull = [&] { return levels->grab().toImage().pixelColor(top) != empty; };
    // Both indices count from 0, so this is channel 33 of the second universe.
    show->GetOutputBuffer(1)->setValue(32, 255);
    QTest::qWait(100);
    EXPECT_FALSE(isFull());
    tabs->setCurrentIndex(1);
    EXPECT_TRUE(QTest::qWaitFor(isFull, 30000));

    show->SetNbUnivers(3);
    EXPECT_TRUE(QTest::qWaitFor([&] { return tabs->count() == 3; }, 30000));
    EXPECT_EQ(tabs->currentIndex(), 1);

    theApp()->replaceShow(nullptr);
    // The dialog is still open and has to get through this time without a show.
    QTest::qWait(50);
}

// It can become smaller again after it was made larger.
TEST(QDialogDmxOutTest, KeepsItsMinimumSize)
{
    QDialogDmxOut dialog;
    dialog.show();
    dialog.resize(1200, 900);
    EXPECT_TRUE(QTest::qWaitFor([&] { return dialog.findChild<QControlDmxOut*>()->width() > 1100; }, 30000));
    dialog.resize(1, 1);
    EXPECT_LT(dialog.width(), 700);
}

} // namespace
