// What only a real pointer and keyboard show of the dialogs of both programs.
#include "support/dialogs/Dialogs.h"
#include "support/HeldKeyFilter.h"
#include "tests/hand/Hand.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QDir>
#include <QFileDialog>
#include <QPushButton>
#include <QSettings>
#include <QTemporaryDir>
#include <QTimer>

#include <gtest/gtest.h>

namespace {

TEST(DialogsUnderHand, NoFileIsMovedInAFileDialog)
{
    const QTemporaryDir settings; // where the dialog notes how it was seen last
    // This has to come before the first dialog, as it affects only QSettings objects that are made
    // later.
    QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, settings.path());
    const QTemporaryDir folder;
    const QDir shows(folder.path());
    ASSERT_TRUE(shows.mkpath("Archive"));
    ASSERT_TRUE(QFile(shows.filePath("gala.kwm")).open(QIODevice::WriteOnly));
    for (const auto mode : {QFileDialog::Detail, QFileDialog::List}) {
        QFileDialog dialog(nullptr, "Open", folder.path());
        // The script looks for the views among the dialog's child widgets, and a native dialog has
        // none.
        dialog.setOption(QFileDialog::DontUseNativeDialog);
        dialog.setViewMode(mode);
        QTimer::singleShot(0, [&] { Dialogs::chooseFile(dialog); });
        Hand::run([&](Hand& hand) {
            auto& files = *dialog.findChild<QAbstractItemView*>(mode == QFileDialog::Detail ? "treeView" : "listView");
            const auto row = [&](int number) {
                return files.visualRect(files.model()->index(number, 0, files.rootIndex()));
            };
            // The file model fills itself in the background, so the rectangle of the second row
            // stays empty until both entries are there.
            ASSERT_TRUE(hand.waitUntil([&] { return files.isVisible() && !row(1).isEmpty(); }));
            const auto nameIn = [&](int number) {
                return hand.see([&] { return row(number).topLeft(); }) + QPoint(40, 8);
            };
            // Row 0 is the folder Archive and row 1 is the file, so this drops the file on the
            // folder. If the drop counted, the file would no longer be found in its old place.
            hand.drag(hand.at(*files.viewport(), nameIn(1)), hand.at(*files.viewport(), nameIn(0)));
        });
        EXPECT_TRUE(shows.exists("gala.kwm"));
    }
}

// The first hold presses OK, and its repeats arrive while the question is open, where they would
// answer it. The second hold answers the question, and its repeats would press OK again and ask
// anew. So `answers` is 0 and then 1 for Return, 1 and then 2 for space.
TEST(DialogsUnderHand, AHeldKeyDoesNothingBeyondTheWindowInWhichItWasPressed)
{
    HeldKeyFilter filter;
    qApp->installEventFilter(&filter);
    QDialog editor;
    QPushButton done("OK", &editor);
    int answers = 0;
    QObject::connect(&done, &QPushButton::clicked, [&] {
        Dialogs::question(&editor, "Editor", "Save changes?", QMessageBox::Yes | QMessageBox::No, QMessageBox::Yes);
        ++answers;
        editor.activateWindow(); // as a window manager does
    });
    editor.show();
    editor.activateWindow();
    Hand::run([&](Hand& hand) {
        const auto isAsked = [&] {
            return hand.see([] { return qobject_cast<QMessageBox*>(QApplication::activeModalWidget()) != nullptr; });
        };
        int expected = 0;
        for (const char* key : {"Return", "space"}) {
            hand.holdKey(key);
            EXPECT_TRUE(isAsked());
            EXPECT_EQ(answers, expected);
            hand.holdKey(key);
            EXPECT_FALSE(isAsked());
            EXPECT_EQ(answers, ++expected);
        }
    });
}

TEST(DialogsUnderHand, AHeldKeyThatClosesAListLeavesTheDialogOpen)
{
    HeldKeyFilter filter;
    qApp->installEventFilter(&filter);
    QDialog settings;
    QComboBox kinds(&settings);
    kinds.addItems({"Scanner", "Moving head"});
    settings.show();
    settings.activateWindow();
    const auto isListOpen = [] { return QApplication::activePopupWidget() != nullptr; };
    Hand::run([&](Hand& hand) {
        // Return takes the entry that Down has reached, and Escape closes the list without a
        // choice, so the index stays 1. Further repeats of Escape would reach the dialog and
        // reject it.
        for (const char* key : {"Return", "Escape"}) {
            hand.click(hand.at(kinds));
            ASSERT_TRUE(hand.waitUntil(isListOpen));
            hand.key("Down");
            hand.holdKey(key);
            EXPECT_FALSE(hand.see(isListOpen)) << key;
            EXPECT_TRUE(hand.see([&] { return settings.isVisible(); })) << key;
        }
        EXPECT_EQ(hand.see([&] { return kinds.currentIndex(); }), 1);
        // A key that is pressed anew in the dialog still has to close it.
        hand.key("Escape");
        EXPECT_FALSE(hand.see([&] { return settings.isVisible(); }));
    });
}

} // namespace
