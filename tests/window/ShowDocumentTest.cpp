/*
 * Drives saving, opening and closing of shows in the real main window and checks the outcome in
 * the file on disk, the modified mark, the undo stack and the current show. Google Test builds a
 * fresh fixture for each test, so a test body starts with a newly opened window. Answers to
 * dialogs are queued first and used up in that order, because the action that opens a dialog
 * returns only after the dialog has closed. Where no answer is queued, the test also claims that
 * nothing is asked. Two guards, FullDisk and FailingDrive, make writing fail for the length of a
 * scope.
 */
#include "Core/commands/scenes/AddSceneCommand.h"
#include "Core/file/ShowFile.h"
#include "Core/show/CORVShow.h"
#include "app/MainWindowInterface.h"
#include "app/ShowEdit.h"
#include "support/TerminationSignals.h"
#include "tests/support/FailingDrive.h"
#include "tests/window/WindowTest.h"

#include <QProgressDialog>
#include <QPushButton>
#include <QUndoStack>

#include <csignal>
#include <sys/resource.h>

namespace {

class ShowDocumentTest : public WindowTest
{
protected:
    ShowDocumentTest() { openWindow(); }

    ShowDocument& document() { return *window->document(); }
    static int sceneCount() { return theApp()->currentShow()->GetNumberofScene(); }
    // The push runs the command at once, so the scene is in the show when this returns, and the
    // stack owns the command from then on.
    static void addScene() { theApp()->undoStack()->push(new AddSceneCommand(std::make_unique<CORVScene>(), -1)); }
    void saveAs(const QString& name)
    {
        expectFileDialog(path(name));
        EXPECT_TRUE(document().saveAs());
    }
    // Reads the raw bytes past ShowFile, so that comparisons see what is on the disk. A file that
    // can't be opened gives an empty array.
    static QByteArray contentOf(const QString& path)
    {
        QFile file(path);
        file.open(QIODevice::ReadOnly);
        return file.readAll();
    }
};

// No file of this process can grow while it lives: a full disk.
class FullDisk
{
public:
    FullDisk()
    {
        // By default this signal ends the process. Ignored, it lets the write return an error that
        // the code under test can report.
        std::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &before_);
        // Only the soft limit drops to zero. The hard one stays, since a process without
        // privileges couldn't raise it again in the destructor.
        const rlimit none{0, before_.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { ::setrlimit(RLIMIT_FSIZE, &before_); }

private:
    rlimit before_{};
};

TEST_F(ShowDocumentTest, SavesAndOpens)
{
    EXPECT_FALSE(window->isWindowModified());
    addScene();
    EXPECT_TRUE(window->isWindowModified());
    saveAs("first.kwm");
    EXPECT_FALSE(window->isWindowModified());
    EXPECT_TRUE(window->windowTitle().startsWith("first.kwm[*] - "));

    window->newFile();
    EXPECT_EQ(sceneCount(), 1);
    document().openRecent(path("first.kwm"));
    EXPECT_EQ(sceneCount(), 2);
    // Loading must leave nothing to undo, or an undo would apply a command of the previous show to
    // this one.
    EXPECT_EQ(theApp()->undoStack()->count(), 0);
}

// A MIDI device, say, goes on setting levels, which has no undo command in Live.
TEST_F(ShowDocumentTest, WhatChangesDuringSavingIsStillToBeSaved)
{
    saveAs("show.kwm");
    // The first change goes through the undo stack, the second only sets the mark, so a save that
    // compared undo positions alone would miss the second.
    for (const auto change : {&ShowDocumentTest::addScene, &markShowModified}) {
        addScene();
        // Taken before the late change. In the first round the show has 1 + 1 = 2 scenes here, the
        // timer makes it 3 while saving, and the file must still hold 2.
        const int saved = sceneCount();
        // A timer of zero fires as soon as events are processed, which here happens inside save().
        // The change thus falls between taking the content and finishing the file.
        QTimer::singleShot(0, change);
        EXPECT_TRUE(document().save());
        EXPECT_TRUE(window->isWindowModified());
        EXPECT_EQ(ShowFile::read(path("show.kwm")).show->GetNumberofScene(), saved);
        EXPECT_TRUE(document().save());
        EXPECT_FALSE(window->isWindowModified());
    }
}

TEST_F(ShowDocumentTest, AFullDiskLosesNothing)
{
    saveAs("show.kwm");
    const QByteArray old = contentOf(path("show.kwm"));
    addScene();
    expectMessage(QMessageBox::Ok);
    {
        // The block ends the limit right after the save, because it holds for all files of the
        // process.
        const FullDisk full;
        EXPECT_FALSE(document().save());
    }
    EXPECT_EQ(lastMessage, "Save File error");
    EXPECT_EQ(contentOf(path("show.kwm")), old);
    EXPECT_TRUE(window->isWindowModified());
}

// Whatever is there afterwards, nobody else has put it there.
TEST_F(ShowDocumentTest, ADriveThatFailsLateIsNoOtherProgram)
{
    const QString file = path("show.kwm");
    saveAs("show.kwm");
    for (const bool comesBackWithOld : {false, true}) {
        const QByteArray old = contentOf(file);
        addScene();
        expectMessage(QMessageBox::Ok);
        {
            const FailingDrive drive;
            EXPECT_FALSE(document().save());
        }
        EXPECT_EQ(lastMessage, "Save File error");
        EXPECT_TRUE(window->isWindowModified());
        // The failed save has altered the file, unlike on a full disk. That is what could be
        // mistaken for the work of another program.
        EXPECT_NE(contentOf(file), old);
        // The second round puts the old bytes back, as if the drive had recovered them. In both
        // rounds the next save must succeed without a question, and none is queued.
        if (comesBackWithOld) ShowFile::write(file, old);
        EXPECT_TRUE(document().save());
    }
}

TEST_F(ShowDocumentTest, AsksBeforeItReplacesWhatAnotherProgramHasSaved)
{
    const QString file = path("show.kwm");
    saveAs("show.kwm");
    const QByteArray own = contentOf(file);
    document().openRecent(file);
    // Opening a file and saving it again is no foreign change, so nothing may be asked.
    EXPECT_TRUE(document().save());

    addScene();
    saveAs("other.kwm");
    const QByteArray foreign = contentOf(path("other.kwm"));
    document().openRecent(file);
    // No comes first and must leave the foreign bytes alone. Yes then writes the open show, whose
    // bytes equal those saved at the start.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        ASSERT_TRUE(ShowFile::write(file, foreign));
        expectMessage(answer);
        EXPECT_EQ(document().save(), answer == QMessageBox::Yes);
        EXPECT_EQ(lastMessage, "show.kwm has changed on the disk.\nDo you want to replace it?");
        EXPECT_EQ(contentOf(file), answer == QMessageBox::Yes ? own : foreign);
    }
    // Having replaced the file, the document knows it as its own again and doesn't repeat the
    // question.
    EXPECT_TRUE(document().save());
}

TEST_F(ShowDocumentTest, ClosingStaysWhenSavingIsCancelled)
{
    addScene();
    expectDialog<QMessageBox>([](QMessageBox& box) {
        // Otherwise the style of the desktop decides what Enter does.
        EXPECT_EQ(box.standardButton(box.defaultButton()), QMessageBox::Save);
        box.button(QMessageBox::Save)->click();
    });
    // The show has no file yet, so Save leads to a file dialog. The empty name cancels it, and
    // that must stop the closing too.
    expectFileDialog({});
    EXPECT_FALSE(window->close());
    EXPECT_TRUE(window->isVisible());
    EXPECT_TRUE(window->isWindowModified());
}

// In Live, Ctrl is held for other reasons, and Enter is near.
TEST_F(ShowDocumentTest, APlayingShowEndsOnlyOnRequest)
{
    saveAs("show.kwm");
    window->findChild<QTabWidget*>()->setCurrentIndex(LiveTab);
    const CORVShow* show = theApp()->currentShow();
    // Presses Enter instead of choosing a button, so the default button decides, and it must be
    // the one that keeps the show.
    const auto pressEnter = [this](QMessageBox& box) {
        lastMessage = box.text();
        QTest::keyClick(&box, Qt::Key_Return);
    };
    const std::function<void()> waysToEnd[] = {[&] { window->newFile(); }, [&] { document().open(); },
                                               [&] { document().openRecent(path("show.kwm")); },
                                               [&] { window->close(); }};
    for (const auto& end : waysToEnd) {
        for (const bool isModified : {false, true}) {
            window->setModified(isModified);
            expectDialog<QMessageBox>(pressEnter);
            end();
            // A modified show gets a different question from an unmodified one, but Enter has to
            // be harmless in both.
            EXPECT_EQ(lastMessage.startsWith("The scene that is playing"), !isModified);
            EXPECT_EQ(theApp()->currentShow(), show);
            EXPECT_TRUE(window->isVisible());
        }
    }

    window->setModified(false);
    expectMessage(QMessageBox::Yes);
    window->newFile();
    EXPECT_NE(theApp()->currentShow(), show);
    window->newFile(); // an empty show asks nothing

    saveAs("other.kwm");
    const TerminationSignals termination(false);
    std::raise(SIGTERM);
    // The signal only takes effect once events are processed. No answer is queued, so the window
    // has to close without asking.
    QCoreApplication::processEvents();
    std::signal(SIGTERM, SIG_DFL);
    EXPECT_FALSE(window->isVisible());
}

TEST_F(ShowDocumentTest, AFileThatCantBeReadLeavesTheShow)
{
    saveAs("good.kwm");
    addScene();
    QFile rubbish(path("rubbish.kwm"));
    rubbish.open(QIODevice::WriteOnly);
    rubbish.write(QByteArray(5000, 'x'));
    rubbish.close();
    for (const char* name : {"missing.kwm", "rubbish.kwm"}) {
        SCOPED_TRACE(name);
        // The show is modified, so the question about saving comes before the error about the
        // file, and the answers are queued in that order.
        expectMessage(QMessageBox::No); // "Do you wish to save changes ?"
        expectMessage(QMessageBox::Ok);
        document().openRecent(path(name));
        EXPECT_TRUE(lastMessage.contains(name));
        EXPECT_EQ(sceneCount(), 2);
        EXPECT_EQ(document().currentFile(), path("good.kwm"));
        EXPECT_TRUE(window->isWindowModified());
        EXPECT_TRUE(theApp()->undoStack()->canUndo());
    }
}

TEST_F(ShowDocumentTest, WhatIsLeftOfADamagedFileDoesNotReplaceIt)
{
    addScene();
    saveAs("cut.kwm");
    QFile file(path("cut.kwm"));
    // Cutting the last 20 bytes leaves a beginning that can still be read, unlike the rubbish
    // above.
    ASSERT_TRUE(file.resize(file.size() - 20));
    expectMessage(QMessageBox::Ok);
    document().openRecent(path("cut.kwm"));
    EXPECT_TRUE(lastMessage.contains("damaged"));
    // Without a current file the next save asks for a name, so the remains can't silently
    // overwrite the damaged original.
    EXPECT_EQ(document().currentFile(), "");
    EXPECT_TRUE(window->isWindowModified());
}

// A learned command, say, is in no undo command: undoing an edit after it doesn't bring back what is on the disk.
TEST_F(ShowDocumentTest, StaysModifiedAfterAChangeWithoutUndo)
{
    window->setModified(true);
    addScene();
    // The stack is back where it began, which alone would count as unmodified. The mark set before
    // must outlive that.
    theApp()->undoStack()->undo();
    EXPECT_TRUE(window->isWindowModified());
    saveAs("show.kwm");
    EXPECT_FALSE(window->isWindowModified());
    addScene();
    // After a save the same steps do lead back to what is on the disk, so the mark goes.
    theApp()->undoStack()->undo();
    EXPECT_FALSE(window->isWindowModified());
}

// The reader asks through the window's thread, which has to be free for the answer whatever the user does.
TEST_F(ShowDocumentTest, AsksForMissingLibrariesWhileLoading)
{
    const QByteArray text = R"(<KWMFILE><PATCH><FIXTURES><LIBRARY NAME="Gone.zfl"/><LIBRARY NAME="Lost.zfl"/></FIXTURES>
                            </PATCH></KWMFILE>)";
    ASSERT_TRUE(ShowFile::write(path("old.kwm"), ShowFile::scramble(text)));

    QTimer impatient;
    // Presses Escape on every progress dialog about once a millisecond, to show that an impatient
    // user can neither abort the loading nor block the questions.
    QObject::connect(&impatient, &QTimer::timeout, [] {
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (qobject_cast<QProgressDialog*>(widget)) QTest::keyClick(widget, Qt::Key_Escape);
    });
    impatient.start(1);
    // Two libraries are missing, and for each there is a message and then a file dialog, which is
    // cancelled. Loading goes on without them.
    for (int i = 0; i < 2; ++i) {
        expectMessage(QMessageBox::Ok);
        expectFileDialog({});
    }
    document().openRecent(path("old.kwm"));
    EXPECT_EQ(lastMessage, "Unable to find the Lost.zfl2 library");
    EXPECT_EQ(document().currentFile(), path("old.kwm"));
}

// A file without the suffix would never be listed again.
TEST_F(ShowDocumentTest, CompletesNamesWithADot)
{
    saveAs("Gala 2.0");
    EXPECT_EQ(document().currentFile(), path("Gala 2.0.kwm"));
    // The name is completed before the check for an existing file, so the plain name already meets
    // the file saved above. No leads back to the file dialog, which the empty name then cancels.
    expectFileDialog(path("Gala 2.0"));
    expectMessage(QMessageBox::No);
    expectFileDialog({});
    EXPECT_FALSE(document().saveAs());
    EXPECT_TRUE(lastMessage.startsWith("Gala 2.0.kwm already exists."));
}

TEST_F(ShowDocumentTest, RemembersFiveFilesNewestFirst)
{
    for (const char* name : {"1.kwm", "2.kwm", "3.kwm", "4.kwm", "5.kwm", "6.kwm"})
        saveAs(name);
    document().openRecent(path("3.kwm"));
    QStringList names;
    for (const QString& file : ShowDocument::recentFiles())
        names.append(QFileInfo(file).baseName());
    // After six saves the list is 6, 5, 4, 3, 2, as 1 has dropped out. Opening 3 moves it to the
    // front instead of listing it twice.
    EXPECT_EQ(names, (QStringList{"3", "6", "5", "4", "2"}));
}

} // namespace
