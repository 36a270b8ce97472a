/*
 * Drives the main frame the way a user would, by triggering commands, sending events and closing
 * the window, then reads the outcome from files, documents and widgets. Dialogs that wait for an
 * answer are served from expectations queued on `user`, so a test registers them before the action
 * and in the order in which the dialogs come up. Opening through a drop or a signal finishes later
 * in the event loop, which is why those tests wait with a limit of 30 seconds.
 */
#include "editor/app/CSplashScreenEx.h"
#include "editor/app/ViewLayout.h"
#include "editor/app/conversion/ChoiceDialogs.h"
#include "editor/app/conversion/FolderConversion.h"
#include "editor/dialogs/preset/CPresetDlg.h"
#include "editor/goboeditor/CKORGoboEditorDlg.h"
#include "editor/goboeditor/CKORImageEditorPicture.h"
#include "editor/model/CPreset.h"
#include "tests/editor/app/FrameTest.h"

#include <QLineEdit>
#include <QMimeData>
#include <QPointer>
#include <QPrinter>
#include <QRadioButton>
#include <QTest>

namespace zephora {
namespace {

class MainFrameTest : public FrameTest
{
protected:
    void expectFolder(const QString& name)
    {
        // The path is captured by value because the answer runs after this method has returned,
        // when the dialog finally opens.
        user.expectDialog<QFileDialog>([path = home.path(name)](QFileDialog& dialog) {
            dialog.findChild<QLineEdit*>("fileNameEdit")->setText(path);
            // accept() is protected in QFileDialog but public and virtual in QDialog, so the cast
            // makes the call legal and still reaches the override.
            static_cast<QDialog&>(dialog).accept();
        });
    }
};

TEST(ViewLayout, GrowsWithTheWindowFromItsSmallestSize)
{
    const ViewLayout large = ViewLayout::forSize({1280, 900});
    EXPECT_EQ(large.fixtureSummary, QRect(17, 18, 1253, 108));
    EXPECT_EQ(large.presetPalette, QRect(17, 320, 356, 562));
    EXPECT_EQ(large.channelStrip, QRect(386, 138, 886, 762));
    // At 1280 by 900 the strip is 394 narrower and 138 lower than the window. With the same
    // margins, 406 by 362 belongs to a window of 800 by 500, so a smaller one no longer shrinks
    // the layout.
    EXPECT_EQ(ViewLayout::forSize({640, 400}).channelStrip.size(), QSize(406, 362));
}

TEST_F(MainFrameTest, ConvertsAFolderTreeBothWays)
{
    // Two modes make this file lose something on the way to .zfl, so it is reported as partly
    // converted. Reading it back below yields one mode with 2 channels, hence the first one is
    // kept.
    writeLibrary("in/x.zfl2", {2, 5});
    writeLibrary("in/sub/y.ZFL2");
    home.write("in/sub/broken.zfl2", "broken");
    QDir().mkpath(home.path("in/empty"));
    // A link back to its own parent folder: following it would descend without end.
    QFile::link(home.path("in"), home.path("in/loop"));

    user.expectDialog<CConvertDlg>([](CConvertDlg& dialog) {
        dialog.findChildren<QRadioButton*>().last()->click();
        dialog.accept();
    });
    expectFolder("in");
    // The destination lies inside the source and is refused with a message, after which the folder
    // is asked for again.
    expectFolder("in/sub");
    user.expectMessage(QMessageBox::Ok);
    expectFolder("out");
    user.expectDialog<CSaveAsModeDlg>([](CSaveAsModeDlg& dialog) { dialog.accept(); });
    user.expectMessage(QMessageBox::Ok);
    frame.onAbout(Qt::ControlModifier);
    EXPECT_EQ(user.lastMessage, "Conversion terminated\n\nFiles that could not be converted: 1\n" +
                                    home.path("in/sub/broken.zfl2") +
                                    "\n\nFiles of which only a part was converted: 1\n" + home.path("in/x.zfl2"));
    EXPECT_EQ(home.list("out/sub"), QStringList{"y.zfl"});
    EXPECT_TRUE(QDir(home.path("out/empty")).exists());

    // "outer" begins with the letters of "out" without lying inside it, so comparing bare path
    // prefixes would wrongly reject it.
    QDir().mkpath(home.path("outer"));
    EXPECT_TRUE(isUsableDestination(home.path("out"), home.path("outer")));
    EXPECT_TRUE(convertTreeToZfl2(home.path("out"), home.path("outer")).skipped.isEmpty());
    CLibZFL library;
    ASSERT_TRUE(loadZfl2File(library, home.path("outer/x.zfl2")));
    EXPECT_EQ(library.modeCount(), 1);
    EXPECT_EQ(library.modeAt(0)->channelCount(), 2);
}

TEST_F(MainFrameTest, TheCaptionsFollowTheLanguage)
{
    // Searches by the text shown at the moment, so the language names themselves have to stay
    // untranslated.
    const auto itemNamed = [this](const QString& text) -> QAction* {
        for (QAction* action : frame.findChildren<QAction*>())
            if (action->text() == text) return action;
        return nullptr;
    };
    ASSERT_TRUE(itemNamed("English")->isChecked());
    itemNamed("Deutsch")->trigger();
    EXPECT_EQ(frame.action(Command::Save)->text(), "Speichern");
    EXPECT_FALSE(itemNamed("English")->isChecked());
}

TEST_F(MainFrameTest, TheSmallEditionHasItsOwnSplashAndNoOnlineHelp)
{
    const CLivery small = edition("KLT");
    const Ribbon ribbon(small, documents.recentFiles(), nullptr);
    EXPECT_TRUE(ribbon.action(Command::OnlineHelp)->associatedWidgets().isEmpty());
    EXPECT_FALSE(frame.action(Command::OnlineHelp)->associatedWidgets().isEmpty());
    EXPECT_EQ(CSplashScreenEx(small).dateRect().topLeft(), QPoint(10, 225));

    frame.onAbout(Qt::NoModifier);
    auto* about = frame.findChild<CSplashScreenEx*>();
    EXPECT_TRUE(about->isVisible());
    QTest::mousePress(about, Qt::LeftButton);
    EXPECT_FALSE(about->isVisible());
}

TEST_F(MainFrameTest, DroppedFilesOpenWhateverTheFormatSetting)
{
    context.settings.zflFormat = LibraryFormat::Zfl;
    QMimeData files;
    // The second address is not a local file, so a single document is expected.
    files.setUrls({QUrl::fromLocalFile(writeLibrary("a.zfl2")), QUrl("https://example.org/b.zfl2")});
    QDragEnterEvent enter({}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QDropEvent drop({}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
    QApplication::sendEvent(&frame, &enter);
    QApplication::sendEvent(&frame, &drop);
    EXPECT_TRUE(QTest::qWaitFor([&] { return documents.count() == 1; }, 30000));

    documents.recentFiles().add("/b.ZFL");
    // A newly made RecentFiles sees the result, so the shortened list must have been stored. The
    // upper-case suffix still counts as Zfl.
    documents.recentFiles().keepOffered(context.settings);
    EXPECT_EQ(RecentFiles().paths(), QStringList{"/b.ZFL"});
}

TEST_F(MainFrameTest, AControlCanHaveItsDocumentReopened)
{
    documents.OpenDocumentFile(writeLibrary("a.zfl2"));
    emit context.fileReplaced(writeLibrary("a.zfl2", {1, 1}));
    EXPECT_TRUE(QTest::qWaitFor([&] { return context.activeDocument()->library.modeCount() == 2; }, 30000));
    EXPECT_EQ(documents.count(), 1);
}

TEST_F(MainFrameTest, TheGoboEditorOpensOverThePresetSelection)
{
    const CPreset preset;
    // In the second round the editor is already open as an ordinary window and must still come up
    // modal above the selection.
    for (const bool wasOpen : {false, true}) {
        if (wasOpen) frame.action(Command::GoboEditor)->trigger();
        CPresetDlg selection(context, preset, &frame);
        selection.open();
        emit context.goboEditorRequested();
        auto* editor = qobject_cast<CKORGoboEditorDlg*>(QApplication::activeModalWidget());
        ASSERT_TRUE(editor) << wasOpen;
        editor->reject();
        EXPECT_EQ(QApplication::activeModalWidget(), &selection);
    }
}

TEST_F(MainFrameTest, AGoboIsDroppedOnlyWhenTheProgramReallyCloses)
{
    change(*documents.OpenDocumentFile(writeLibrary("a.zfl2")));
    frame.action(Command::GoboEditor)->trigger();
    // QPointer turns null if closing deletes the editor, which keeps the visibility test below
    // valid in either case.
    const QPointer<CKORGoboEditorDlg> editor = frame.findChild<CKORGoboEditorDlg*>();
    QImage picture(10, 10, QImage::Format_ARGB32);
    picture.fill(Qt::red);
    editor->findChild<CKORImageEditorPicture*>()->replacePicture(CAlphaBitmap::composePicture(picture, {}, false));
    // Declining to keep the gobo must not discard it yet: Cancel at the library question stops the
    // closing, and the editor has to be there still. The second round answers No to both and
    // closes.
    for (const auto answer : {QMessageBox::Cancel, QMessageBox::No}) {
        user.expectMessage(QMessageBox::No); // about the gobo
        user.expectMessage(answer);          // about the library
        EXPECT_EQ(frame.close(), answer == QMessageBox::No);
        EXPECT_EQ(editor && editor->isVisible(), answer == QMessageBox::Cancel);
    }
}

TEST_F(MainFrameTest, PrintingRendersTheView)
{
    documents.OnFileNew();
    QPrinter printer;
    printer.setOutputFileName(home.path("page.pdf"));
    ViewPrinter::render(documents.activeWindow()->view(), printer);
    EXPECT_TRUE(home.read("page.pdf").contains("/Image"));
}

} // namespace
} // namespace zephora
