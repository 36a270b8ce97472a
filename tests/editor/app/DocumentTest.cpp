/*
 * Drives documents through their whole life in the real frame: opening, saving in both formats,
 * saving under another name, and closing. A typical test writes a library into the private home,
 * opens and changes it, queues the user's answers in the order of the dialogs, and then compares
 * the files, the modified state and the last message. The number of channels serves as the mark
 * that tells one version of a file from another. Disk failures are simulated by objects that last
 * for one scope. Checks of the save dialog and of the fixture rules stand at the end.
 */
#include "editor/app/documents/CMyFileDialog.h"
#include "editor/app/documents/LibraryNames.h"
#include "editor/app/documents/SaveChecks.h"
#include "editor/controls/channels/CDrawChannels.h"
#include "editor/controls/presets/CChannelPresets.h"
#include "editor/formats/TextLibraryFile.h"
#include "tests/editor/app/FrameTest.h"
#include "tests/support/FailingDrive.h"

#include <QComboBox>
#include <QLineEdit>
#include <QListView>
#include <QTest>

#include <csignal>
#include <filesystem>
#include <sys/resource.h>

namespace zephora {
namespace {

class DocumentTest : public FrameTest
{
protected:
    CZephoraDoc& openModified(const QString& name, const QVector<int>& channelCounts = {1})
    {
        return change(*documents.OpenDocumentFile(writeLibrary(name, channelCounts)));
    }

    // Types the name, as selectFile leaves a box with the focus alone.
    void expectSaveDialog(const QString& name)
    {
        // The path is worked out now and captured by value, since the dialog opens after this
        // method has returned.
        user.expectDialog<QFileDialog>([path = home.path(name)](QFileDialog& dialog) {
            dialog.setOption(QFileDialog::DontConfirmOverwrite);
            // A selected entry of the list would take precedence over the typed name. The widgets
            // are found by the names that Qt's own dialog gives them.
            dialog.findChild<QListView*>("listView")->clearSelection();
            dialog.findChild<QLineEdit*>("fileNameEdit")->setText(path);
            static_cast<QDialog&>(dialog).accept();
        });
    }

    int channelsIn(const QString& name) const
    {
        // Counts the channels of the first mode. A file that can't be read gives -1, which no real
        // count equals.
        CLibZFL library;
        return loadZfl2File(library, home.path(name)) ? library.modeAt(0)->channelCount() : -1;
    }
};

// While it exists no file of this process grows beyond a few bytes.
class FullDisk
{
public:
    // A write beyond 16 bytes then fails with an error. The signal is ignored before the limit
    // drops, because by default it would end the process. The hard limit is kept, so that the
    // destructor may raise the soft one again.
    FullDisk()
    {
        getrlimit(RLIMIT_FSIZE, &previous_);
        const rlimit full = {16, previous_.rlim_max};
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &previous_); }

private:
    rlimit previous_;
};

TEST_F(DocumentTest, AFileThatHoldsNoLibraryLeavesNoTab)
{
    writeLibrary("whole.zfl2");
    const QByteArray whole = home.read("whole.zfl2");
    // An empty file, bytes that are no library, and a library cut in half must all end in the same
    // message and without a document.
    for (const QByteArray& content :
         {QByteArray(), QByteArray("\x93\x01 no=library \xff"), whole.left(whole.size() / 2)}) {
        user.expectMessage(QMessageBox::Ok);
        EXPECT_EQ(documents.OpenDocumentFile(home.write("bad.zfl2", content)), nullptr);
        EXPECT_EQ(user.lastMessage, "Cannot open library : bad ZFL format\nbad.zfl2");
    }
    user.expectFileDialog(home.path("bad.zfl2"));
    user.expectMessage(QMessageBox::Ok); // only one, also from the menu
    frame.action(Command::Open)->trigger();
    EXPECT_EQ(documents.count(), 0);
    EXPECT_TRUE(documents.recentFiles().paths().isEmpty());
    EXPECT_FALSE(frame.action(Command::Save)->isEnabled());
}

TEST_F(DocumentTest, TenDocumentsAreOpenAtMostAndEachOnlyOnce)
{
    for (int i = 0; i < 10; ++i)
        ASSERT_TRUE(documents.OpenDocumentFile(writeLibrary(QString("%1.zfl2").arg(i))));
    user.expectMessage(QMessageBox::Ok);
    EXPECT_EQ(documents.OnFileNew(), nullptr);
    EXPECT_EQ(user.lastMessage, "Nb profiles max = 10");
    user.expectMessage(QMessageBox::Ok);
    // Two files beyond the limit give one message: the list isn't pursued after the first refusal.
    documents.openFiles({writeLibrary("10.zfl2"), writeLibrary("11.zfl2")});

    // The same file by a roundabout path leads to the tab that is already open, at index 3.
    CZephoraDoc* third = documents.OpenDocumentFile(home.path("out") + "/../3.zfl2");
    EXPECT_EQ(documents.currentIndex(), 3);
    EXPECT_EQ(context.activeDocument(), third);
    EXPECT_EQ(frame.windowTitle(), "3.zfl2 - Corvane library editor");
    // The list holds four files, newest first. Returning to 3.zfl2 doesn't move it up, and the
    // refused files 10 and 11 aren't in it.
    EXPECT_EQ(RecentFiles().paths(),
              QStringList({home.path("9.zfl2"), home.path("8.zfl2"), home.path("7.zfl2"), home.path("6.zfl2")}));

    while (documents.count() > 0)
        documents.closeWindow(*documents.activeWindow());
    EXPECT_EQ(context.activeDocument(), nullptr);
    EXPECT_EQ(frame.windowTitle(), "Corvane library editor");
}

// Delete would otherwise take the preset instead of the number.
TEST_F(DocumentTest, ASaveLeavesAnImpossibleValueOpen)
{
    CLibZFL library;
    library.fixtureType = FixtureType::Laser;
    CZFLMode& mode = *library.modes.emplace_back(std::make_unique<CZFLMode>());
    CZFLChannel& channel = *mode.channels.emplace_back(std::make_unique<CZFLChannel>());
    channel.name = "Gobo";
    channel.type = ChannelType::Gobo;
    // The preset ends at 99, so the 100 typed below can't be its default value.
    channel.appendPreset().dmxEnd = 99;
    documents.OpenDocumentFile(home.write("gobo.zfl2", writeZfl2(library)));
    CDrawChannels& strip = *documents.activeWindow()->view().channelStrip();
    CChannelPresets& editor = strip.presetEditor();
    // The save under a new name comes first in each round, so that the plain save below runs once
    // for each format.
    for (const char* name : {"out/X.zfl2", "out/X.zfl"}) {
        expectSaveDialog(name);
        frame.action(Command::SaveAs)->trigger();
        strip.openPresetEditor(0);
        mouse.doubleClick(editor, editor.zones(0).defaultValue.center());
        editor.focusWidget()->setProperty("text", "100");
        user.expectMessage(QMessageBox::Ok);
        // The typed value isn't part of the library yet, so the document is changed separately to
        // give Save something to write.
        change(documents.activeWindow()->document());
        frame.action(Command::Save)->trigger();
        EXPECT_TRUE(strip.isTyping()) << name;
        // Ends the typing that the refused save left open, so the next format starts with a closed
        // field.
        strip.commitPendingEdits();
    }
}

TEST_F(DocumentTest, TheTextFormatGetsAFileForEachMode)
{
    CZephoraDoc& document = openModified("three.zfl2", {1, 2, 3});
    expectSaveDialog("out/X.zfl");
    frame.action(Command::SaveAs)->trigger();
    EXPECT_EQ(home.list("out"), QStringList({"X.zfl", "X_mode2.zfl", "X_mode3.zfl"}));
    EXPECT_EQ(channelsIn("out/X_mode3.zfl"), 3);
    EXPECT_EQ(document.pathName(), home.path("out/X.zfl"));
    EXPECT_FALSE(document.IsModified());
    // Just the format that was written has a stamp; the one for the other format is reset, as the
    // document no longer belongs to that file.
    EXPECT_NE(document.zflStamp, kNoDate);
    EXPECT_EQ(document.zfl2Stamp, kNoDate);

    // Only the ending of the file name is replaced: X_mode1 becomes X_mode3, while the folder
    // a_mode1 keeps its name.
    EXPECT_EQ(modeFileNames("/a_mode1/X_mode1.zfl", 3).last(), "/a_mode1/X_mode3.zfl");
}

TEST_F(DocumentTest, AModeReplacesAnotherFileOnlyAfterAQuestion)
{
    CZephoraDoc& document = openModified("two.zfl2", {1, 2});
    home.write("out/X_mode2.zfl", "other");
    expectSaveDialog("out/X.zfl");
    // X.zfl itself is free, but its second mode would need X_mode2.zfl, which exists. Declining
    // leads back to the dialog for another name.
    user.expectMessage(QMessageBox::No);
    expectSaveDialog("out/Y.zfl");
    EXPECT_TRUE(document.DoSave({}));
    EXPECT_EQ(home.list("out"), QStringList({"X_mode2.zfl", "Y.zfl", "Y_mode2.zfl"}));
    EXPECT_EQ(home.read("out/X_mode2.zfl"), "other");
    // Its own files are saved without one.
    EXPECT_TRUE(document.DoFileSave());

    // The second mode's file is now a document of its own, so saving the first would write beneath
    // an open tab and is refused.
    documents.OpenDocumentFile(home.path("out/Y_mode2.zfl"));
    user.expectMessage(QMessageBox::Ok);
    EXPECT_FALSE(document.DoFileSave());
    EXPECT_EQ(user.lastMessage, "Y_mode2.zfl is open in another tab.");
}

TEST_F(DocumentTest, WhatOthersHaveWrittenIsReplacedOnlyAfterAQuestion)
{
    CZephoraDoc& document = openModified("out/X.zfl2", {3});
    // Writes the file behind the document's back: 1 channel on the disk against 3 in the editor.
    writeLibrary("out/X.zfl2", {1});
    user.expectMessage(QMessageBox::No);
    EXPECT_FALSE(document.DoFileSave());
    EXPECT_EQ(user.lastMessage, "X.zfl2 has changed on the disk.\nDo you want to replace it?");
    EXPECT_EQ(channelsIn("out/X.zfl2"), 1);
    EXPECT_TRUE(document.IsModified());

    user.expectMessage(QMessageBox::Yes);
    EXPECT_TRUE(document.DoFileSave());
    EXPECT_EQ(channelsIn("out/X.zfl2"), 3);
    // The save above has renewed what the document knows of its file, so this one asks nothing.
    // Nor is there a question when the file is gone, since nothing could be lost.
    EXPECT_TRUE(document.DoFileSave());
    QFile::remove(home.path("out/X.zfl2"));
    EXPECT_TRUE(document.DoFileSave());
    EXPECT_EQ(channelsIn("out/X.zfl2"), 3);
}

TEST_F(DocumentTest, AFullDiskLeavesTheOlderFileAndTheChanges)
{
    CZephoraDoc& document = openModified("out/old.zfl2");
    const QByteArray older = home.read("out/old.zfl2");
    user.expectMessage(QMessageBox::Ok);
    {
        // The limit holds for this save alone; it is lifted before the files are read and
        // compared.
        const FullDisk full;
        frame.action(Command::Save)->trigger();
    }
    EXPECT_TRUE(user.lastMessage.startsWith("Cannot save library"));
    EXPECT_TRUE(document.IsModified());
    EXPECT_EQ(home.read("out/old.zfl2"), older);
    // A single entry shows that no partly written file stays beside the old one.
    EXPECT_EQ(home.list("out").size(), 1);
}

TEST_F(DocumentTest, ADriveThatFailsLateIsNobodyElse)
{
    CZephoraDoc& document = openModified("out/X.zfl2", {3});
    // After a failed save the file may be as the failure left it or hold its old content again. In
    // neither case may the next save take it for somebody else's work, so no question is expected.
    for (const bool comesBackWithOld : {false, true}) {
        // Read in each round, because the save at the end of the first one has rewritten the file.
        const QByteArray old = home.read("out/X.zfl2");
        change(document);
        user.expectMessage(QMessageBox::Ok);
        {
            const FailingDrive drive;
            EXPECT_FALSE(document.DoFileSave());
        }
        EXPECT_TRUE(user.lastMessage.startsWith("Cannot save library"));
        EXPECT_TRUE(document.IsModified());
        if (comesBackWithOld) home.write("out/X.zfl2", old);
        EXPECT_TRUE(document.DoFileSave());
    }
}

TEST_F(DocumentTest, AFailedSaveAsRemovesOnlyWhatItCreated)
{
    CZephoraDoc& document = openModified("three.zfl2", {1, 2, 3});
    home.write("out/X_mode2.zfl");
    // A folder stands where the third mode's file should go, so the save fails after it has begun.
    // X.zfl must then be removed again, while X_mode2.zfl was there before and stays.
    QDir().mkpath(home.path("out/X_mode3.zfl"));
    expectSaveDialog("out/X.zfl");
    user.expectMessage(QMessageBox::Yes);
    user.expectMessage(QMessageBox::Yes);
    user.expectMessage(QMessageBox::Ok);
    EXPECT_FALSE(document.DoSave({}));
    EXPECT_TRUE(user.lastMessage.startsWith("Error in multiple files"));
    EXPECT_EQ(home.list("out"), QStringList{"X_mode2.zfl"});
    EXPECT_TRUE(document.IsModified());
    EXPECT_EQ(document.title(), "three.zfl2");
}

TEST_F(DocumentTest, AModeTooLargeForTheTextFormatTouchesNoFile)
{
    CZephoraDoc& document = openModified("large.zfl2", {1, 300});
    user.expectMessage(QMessageBox::Ok);
    // The second mode has 300 channels where 299 are allowed. All modes are checked before the
    // first file is touched, so the older X.zfl survives although the first mode would fit.
    EXPECT_FALSE(document.OnSaveDocument(home.write("out/X.zfl", "older")));
    EXPECT_TRUE(user.lastMessage.endsWith("Number of channels: 300 > 299"));
    EXPECT_EQ(home.read("out/X.zfl"), "older");
    EXPECT_TRUE(document.IsModified());
}

TEST_F(DocumentTest, TheTextFormatLosesNothingWithoutAQuestion)
{
    CLibZFL library;
    loadZfl2File(library, writeLibrary("one.zfl2"));
    CZFLChannel& channel = *library.modeAt(0)->channels.front();
    // The comma in this channel name isn't reported below, whereas the one in the preset's name
    // is.
    channel.name = "Gobo, fixed";
    channel.appendPreset().name = "Stars, slow";
    library.weight = 4000;
    CZephoraDoc& document = *documents.OpenDocumentFile(home.write("one.zfl2", writeZfl2(library)));
    // The three answers mean: Cancel writes nothing, Yes saves in the newer format instead, and No
    // accepts the loss and writes the text file.
    const auto saveAsText = [&](QMessageBox::StandardButton answer) {
        expectSaveDialog("out/X.zfl");
        user.expectMessage(answer);
        return document.DoSave({});
    };
    EXPECT_FALSE(saveAsText(QMessageBox::Cancel));
    EXPECT_EQ(user.lastMessage, "In this format the library would lose:\n- Weight\n\n"
                                "This format replaces commas and square brackets in these names:\nStars, slow");
    EXPECT_TRUE(home.list("out").isEmpty());

    EXPECT_TRUE(saveAsText(QMessageBox::Yes));
    EXPECT_EQ(home.list("out"), QStringList{"X.zfl2"});
    EXPECT_EQ(document.title(), "X.zfl2");

    EXPECT_TRUE(saveAsText(QMessageBox::No));
    EXPECT_EQ(home.list("out"), QStringList({"X.zfl", "X.zfl2"}));
    EXPECT_TRUE(document.DoFileSave()); // asks no second time
    // The consent covered the losses known then. A lamp power is a new one, so the question
    // returns.
    document.library.lampPower = 250;
    user.expectMessage(QMessageBox::Cancel);
    EXPECT_FALSE(document.DoFileSave());
}

TEST_F(DocumentTest, ANameThatWasChangedIsAskedAboutAgain)
{
    CZephoraDoc& document = openModified("one.zfl2");
    home.write("out/A_and_B_pct_.zfl2", "older");
    // The name becomes A_and_B_pct_.zfl2: & turns into _and_, % into _pct_. The first message
    // reports this. As that file exists, a question about replacing it follows, and No opens the
    // dialog again.
    expectSaveDialog("out/A&B%");
    user.expectMessage(QMessageBox::Ok);
    user.expectMessage(QMessageBox::No);
    expectSaveDialog("out/C.ZFL2");
    EXPECT_TRUE(document.DoSave({}));
    EXPECT_EQ(home.read("out/A_and_B_pct_.zfl2"), "older");
    EXPECT_EQ(document.title(), "C.ZFL2");
}

TEST_F(DocumentTest, AFileKeepsItsNameAndHasOneDocument)
{
    // Names are adapted only when they are chosen; a file that already has such characters is
    // saved under its own name.
    EXPECT_TRUE(openModified("out/OLD & 1%.ZFL2", {2}).DoFileSave());
    EXPECT_EQ(home.list("out"), QStringList{"OLD & 1%.ZFL2"});

    const QByteArray other = home.read("out/OLD & 1%.ZFL2");
    home.write("out/other.zfl2", other);
    documents.OpenDocumentFile(home.path("out/other.zfl2"));
    CZephoraDoc& document = openModified("one.zfl2");
    expectSaveDialog("out/other.zfl2");
    user.expectMessage(QMessageBox::Ok);
    expectSaveDialog("out/third.zfl2");
    EXPECT_TRUE(document.DoSave({}));
    EXPECT_EQ(user.lastMessage, "other.zfl2 is open in another tab.");
    EXPECT_EQ(home.read("out/other.zfl2"), other);
    EXPECT_EQ(document.title(), "third.zfl2");

    const QString secondName = home.path("out/link.zfl2");
    // A hard link gives one file two unrelated paths, so comparing paths wouldn't find the open
    // document; the files themselves have to be compared.
    std::filesystem::create_hard_link(qPrintable(document.pathName()), qPrintable(secondName));
    EXPECT_EQ(documents.OpenDocumentFile(secondName), &document);
}

TEST_F(DocumentTest, ChangesToAReplacedFileAreSavedUnderAnotherName)
{
    CZephoraDoc& document = openModified("Spot.zfl2", {3});
    const QString path = writeLibrary("Spot.zfl2", {1});
    // Yes keeps the changes, but their old name now belongs to the new file, so a dialog asks for
    // another. Afterwards the document shows the replaced file with its 1 channel.
    user.expectMessage(QMessageBox::Yes);
    expectSaveDialog("out/Mine.zfl2");
    documents.openReplacedFile(path);
    EXPECT_EQ(channelsIn("Spot.zfl2"), 1);
    EXPECT_EQ(channelsIn("out/Mine.zfl2"), 3);
    EXPECT_EQ(document.pathName(), path);
    EXPECT_EQ(document.library.modeAt(0)->channelCount(), 1);
}

TEST_F(DocumentTest, TheNewFormatIsWrittenWhateverTheSetting)
{
    // The setting names the text format, yet an open .zfl2 is saved as what it is.
    context.settings.zflFormat = LibraryFormat::Zfl;
    EXPECT_TRUE(openModified("two.zfl2", {2}).DoFileSave());
    EXPECT_EQ(channelsIn("two.zfl2"), 2);
}

TEST_F(DocumentTest, AnAdministratorSavesBothFormats)
{
    CZephoraDoc& document = openModified("out/X.zfl2", {1, 2});
    context.login.adminId = 7;
    context.login.adminLogin = "Ada";
    // The check is run beforehand to learn whether the save will bring up its message; the
    // expectation is queued just in that case, as one left over or missing would upset the test.
    if (!documents.activeWindow()->view().checkAllModes()) user.expectMessage(QMessageBox::Ok);
    // No server is asked: that follows the signal.
    EXPECT_TRUE(document.OnSaveDocument(document.pathName()));
    EXPECT_EQ(home.list("out"), QStringList({"X.zfl", "X.zfl2", "X_mode2.zfl"}));
    EXPECT_EQ(document.library.creator, "Ada");
}

TEST_F(DocumentTest, ClosingAsksAboutChanges)
{
    openModified("one.zfl2");
    // Cancel at one document stops the closing of the whole frame.
    user.expectMessage(QMessageBox::Cancel);
    EXPECT_FALSE(frame.close());

    // A new document is a moving head without pan and tilt: the user withdraws at that question.
    change(*documents.OnFileNew());
    // Yes starts a save that can still be given up. The refusal at the last question reaches back
    // to closeWindow, so the tab stays and no file appears.
    user.expectMessage(QMessageBox::Yes);
    expectSaveDialog("out/new.zfl2");
    user.expectMessage(QMessageBox::No);
    EXPECT_FALSE(documents.closeWindow(*documents.activeWindow()));
    EXPECT_EQ(user.lastMessage, "Pan/Tilt channels are missing. Continue anyway?");
    EXPECT_TRUE(home.list("out").isEmpty());

    user.expectMessage(QMessageBox::No);
    EXPECT_TRUE(documents.closeWindow(*documents.activeWindow()));
    user.expectMessage(QMessageBox::Yes);
    EXPECT_TRUE(frame.close());
}

TEST_F(DocumentTest, WhatWasTakenBackNeedsNoQuestion)
{
    CZephoraDoc& document = openModified("one.zfl2");
    // Takes back the one step that openModified made. Adding and deleting a mode then sets the
    // modified flag though the content equals the file, and closing goes by the content.
    --document.library.sizeX;
    CDrawChannels& strip = *documents.activeWindow()->view().channelStrip();
    strip.addMode();
    strip.deleteMode();
    EXPECT_TRUE(document.IsModified());
    EXPECT_TRUE(documents.closeWindow(*documents.activeWindow()));
}

TEST_F(DocumentTest, TheSaveDialogKeepsNameAndTypeInStep)
{
    const struct
    {
        // The format setting decides how many types are offered, and the name gets an ending that
        // fits. The 5 in "X 1.5" is part of the name, and a folder that doesn't exist is dropped
        // from the proposal.
        LibraryFormat format;
        const char* name;
        int typeCount;
        const char* proposed;
    } cases[] = {{LibraryFormat::All, "Untitled", 2, "Untitled.zfl2"},
                 {LibraryFormat::Zfl, "X.zfl2", 1, "X.zfl"},
                 {LibraryFormat::Zfl2, "X 1.5.zfl", 1, "X 1.5.zfl2"},
                 {LibraryFormat::All, "X.zfl", 2, "X.zfl"},
                 {LibraryFormat::All, "/folder that is gone/X.zfl", 2, "X.zfl"}};
    for (const auto& row : cases) {
        context.settings.zflFormat = row.format;
        CMyFileDialog dialog(nullptr, context.settings, QFileDialog::AcceptSave, row.name);
        const auto* name = dialog.findChild<QLineEdit*>("fileNameEdit");
        auto* types = dialog.findChild<QComboBox*>("fileTypeCombo");
        EXPECT_EQ(name->text().toStdString(), row.proposed);
        ASSERT_EQ(types->count(), row.typeCount);
        // The rest needs a dialog that opened on the second type, as the rows with X.zfl and two
        // types do. One key up then moves to the first type, which must change both the name and
        // the remembered ending.
        if (types->currentIndex() == 0) continue;
        EXPECT_EQ(types->currentText(), "Library Files (*.zfl) (2000 to 2006 format)");
        QTest::keyClick(types, Qt::Key_Up);
        EXPECT_EQ(name->text(), "X.zfl2");
        EXPECT_EQ(context.settings.chosenSaveExtension, "zfl2");
    }
}

TEST_F(DocumentTest, AnotherTypeChangesOnlyTheEndingOfATypedName)
{
    // Only a known ending is exchanged, in whatever case it was typed. The .5 of a name and the
    // dot of a folder are no endings, and a name without one stays without, though the chosen type
    // is remembered in each case.
    const std::pair<const char*, const char*> cases[] = {{"Par.zfl2", "Par.zfl"},
                                                         {"Par 1.5", "Par 1.5"},
                                                         {"Par 1.5.ZFL2", "Par 1.5.zfl"},
                                                         {"Maker/Par.zfl2", "Maker/Par.zfl"},
                                                         {"/home/me.too/Par", "/home/me.too/Par"},
                                                         {"Par", "Par"}};
    for (const auto& [typed, shown] : cases) {
        CMyFileDialog dialog(nullptr, context.settings, QFileDialog::AcceptSave, "Untitled");
        auto* name = dialog.findChild<QLineEdit*>("fileNameEdit");
        name->setText(typed);
        QTest::keyClick(dialog.findChild<QComboBox*>("fileTypeCombo"), Qt::Key_Down);
        EXPECT_EQ(name->text().toStdString(), shown);
        EXPECT_EQ(context.settings.chosenSaveExtension, "zfl");
    }
}

TEST(SaveChecks, DependOnTheKindOfFixture)
{
    using Type = ChannelType;
    // Each row gives a fixture, the channels of its single mode, a number of beams, and the
    // numbers of the questions expected, in that order. An empty list means that the save asks
    // nothing.
    const struct
    {
        FixtureType fixture;
        QVector<Type> channels;
        int beams;
        QVector<int> words;
    } cases[] = {
        {FixtureType::Scan, {Type::Pan}, 1, {2937}},
        {FixtureType::Head, {Type::Pan, Type::Tilt, Type::Red}, 0, {}},
        {FixtureType::Roller, {Type::RollerX}, 1, {2939}},
        {FixtureType::ColoredObject, {Type::Red}, 0, {}},
        {FixtureType::Conventional, {Type::Red, Type::Red, Type::Green, Type::Blue}, 1, {2940}},
        {FixtureType(12), {Type::Cyan}, 0, {2941, 2897}},
    };
    for (const auto& row : cases) {
        CZFLMode mode;
        for (const Type type : row.channels)
            mode.channels.emplace_back(std::make_unique<CZFLChannel>())->type = type;
        const QVector<Word::Id> questions = findSaveObjections(row.fixture, {&mode}, row.beams).questions;
        EXPECT_EQ(QVector<int>(questions.begin(), questions.end()), row.words) << int(row.fixture);

        // Two presets on the first channel call for a master channel, which none of the rows has.
        // Moving fixtures are exempt.
        mode.channels.front()->twoPresets = true;
        // Relies on the order of the enumerators: the types up to Scan count as moving, and Roller
        // is named apart because it lies beyond them.
        const bool moves = row.fixture <= FixtureType::Scan || row.fixture == FixtureType::Roller;
        EXPECT_EQ(findSaveObjections(row.fixture, {&mode}, row.beams).masterMissing, !moves);
    }
}

} // namespace
} // namespace zephora
