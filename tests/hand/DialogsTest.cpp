// What only a real pointer and keyboard show of the dialogs of both programs.
#include "support/dialogs/Dialogs.h"
#include "tests/hand/Hand.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QDir>
#include <QFileDialog>
#include <QTemporaryDir>
#include <QTimer>

#include <gtest/gtest.h>

namespace {

TEST(DialogsUnderHand, NoFileIsMovedInAFileDialog)
{
    const QTemporaryDir folder;
    const QDir shows(folder.path());
    ASSERT_TRUE(shows.mkpath("Archive"));
    ASSERT_TRUE(QFile(shows.filePath("gala.kwm")).open(QIODevice::WriteOnly));
    for (const auto mode : {QFileDialog::Detail, QFileDialog::List}) {
        QFileDialog dialog(nullptr, "Open", folder.path());
        dialog.setOption(QFileDialog::DontUseNativeDialog);
        dialog.setViewMode(mode);
        QTimer::singleShot(0, [&] { Dialogs::chooseFile(dialog); });
        Hand::run([&](Hand& hand) {
            auto& files = *dialog.findChild<QAbstractItemView*>(mode == QFileDialog::Detail ? "treeView" : "listView");
            const auto row = [&](int number) {
                return files.visualRect(files.model()->index(number, 0, files.rootIndex()));
            };
            ASSERT_TRUE(hand.waitUntil([&] { return files.isVisible() && !row(1).isEmpty(); }));
            const auto nameIn = [&](int number) {
                return hand.see([&] { return row(number).topLeft(); }) + QPoint(40, 8);
            };
            hand.drag(hand.at(*files.viewport(), nameIn(1)), hand.at(*files.viewport(), nameIn(0)));
        });
        EXPECT_TRUE(shows.exists("gala.kwm"));
    }
}

} // namespace
