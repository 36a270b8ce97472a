/*
 * Runs the whole application object inside the test process, from its command line to the settings
 * it writes at the end. Tests prepare files in a private home, call start, and then look at the
 * main frame, the active document and the files left behind. Where another program takes part, as
 * a second editor process or as a mailbox for the peer, the test waits in the event loop, because
 * the editor under test answers from that same loop.
 */
#include "editor/app/CMainFrame.h"
#include "editor/app/CZephoraApp.h"
#include "editor/app/desktop/CommandLine.h"
#include "editor/app/documents/CMultiDocManager.h"
#include "editor/support/Words.h"
#include "tests/editor/PrivateHome.h"
#include "tests/support/dialogs/DialogUser.h"

#include <QProcess>
#include <QTest>

namespace zephora {
namespace {

constexpr int kPatience = 60000; // milliseconds

class ApplicationTest : public testing::Test
{
protected:
    // The language belongs to the process, not to the editor, so a test that changes it would
    // carry it into the next one.
    ~ApplicationTest() override { setCurrentLanguage(0); }

    static QString shipped(const QString& name)
    {
        return QCoreApplication::applicationDirPath() + "/Zephora/Generic/" + name + ".zfl2";
    }
    bool start(const QStringList& arguments = {}) { return editor.InitInstance(CommandLine::parse(arguments)); }
    QString activeTitle() { return editor.context().activeDocument()->title(); }

    // Declared before the editor, so that it is there when the editor is built and outlives it.
    PrivateHome home;
    CZephoraApp editor;
};

TEST(CommandLine, OnlyAnArgumentOfItsOwnSetsTheLanguage)
{
    // Numbers up to 19 are taken; 20 and malformed values give 0. An argument that merely contains
    // the text sets no language at all.
    const std::pair<const char*, std::optional<int>> cases[] = {
        {"-lang=12", 12}, {"-lang=19", 19}, {"-lang=20", 0}, {"-lang=1x", 0}, {"-lang", 0}, {"/my-lang=3/a.zfl2", {}}};
    for (const auto& [argument, language] : cases)
        EXPECT_EQ(CommandLine::parse({argument}).language, language) << argument;
}

TEST_F(ApplicationTest, StartsWithItsSettingsAndWritesThemAtTheEnd)
{
    home.write("_Zephor.ini", "LANGUAGE=FRENCH\nZFLFORMAT=ZFL2\n");
    home.write("_global.ini", "[General]\noem=klt");
    ASSERT_TRUE(start({"-lang=3"}));
    EXPECT_EQ(activeTitle(), "Untitled");
    EXPECT_EQ(editor.oem().GetStringCodeOem(), "KLT");
    EXPECT_TRUE(QDir(home.path("crashes/Zephora")).exists());
    EXPECT_TRUE(home.read("applications/Zephora.Document.desktop").contains("test_editor\" %f"));
    editor.ExitInstance();
    // The -lang=3 of this start wins over the FRENCH in the file and is what gets written back.
    EXPECT_EQ(home.read("_Zephor.ini"), "LANGUAGE=GERMAN\r\nZFLFORMAT=ZFL2\r\n");

    EXPECT_FALSE(CZephoraApp().InitInstance(CommandLine::parse({"-unregister"})));
    EXPECT_TRUE(home.list("mime/packages").isEmpty());
}

TEST_F(ApplicationTest, ASecondStartHandsItsFileToTheFirst)
{
    // What an editor that crashed has left.
    home.write(CZephoraApp::kInstanceId);
    ASSERT_TRUE(start({shipped("Scanner")}));
    EXPECT_EQ(activeTitle(), "Scanner.zfl2");

    // A path of 311 characters with an umlaut, given relative to the second process's folder: it
    // must arrive whole and absolute.
    const QString name = QString(200, 'x') + '/' + QString(100, 'y') + "/Gr\u00fcn.zfl2";
    home.write(name, *readFileContent(shipped("Dimmer")));
    editor.mainFrame()->showMinimized();
    QProcess second;
    second.setWorkingDirectory(home.path());
    second.start(QCoreApplication::applicationDirPath() + "/ZephoraEditor", {name});
    EXPECT_TRUE(QTest::qWaitFor([&] { return editor.mainFrame()->documents().count() == 2; }, kPatience));
    EXPECT_EQ(editor.context().activeDocument()->pathName(), home.path(name));
    EXPECT_FALSE(editor.mainFrame()->isMinimized());
    // waitForFinished returns false for a process that has already ended, hence the check of its
    // state first.
    EXPECT_TRUE(second.state() == QProcess::NotRunning || second.waitForFinished(kPatience));
}

TEST_F(ApplicationTest, ABadFileOnTheCommandLineLeavesTheEditorEmpty)
{
    DialogUser user;
    user.expectMessage(QMessageBox::Ok);
    EXPECT_TRUE(start({home.write("empty.zfl2")}));
    EXPECT_EQ(editor.mainFrame()->documents().count(), 0);
}

TEST_F(ApplicationTest, TalksToThePeerProgram)
{
    QByteArrayList heard;
    Mailbox peer;
    Mailbox stranger;
    ASSERT_TRUE(peer.open("my ZephZFL2") && stranger.open("ZephZFL2 Microsoft"));
    QObject::connect(&peer, &Mailbox::received, [&](const QByteArray& message) { heard += message; });
    // Waits for a message and takes the oldest, so calls must follow the order of sending.
    const auto hears = [&](const char* message) {
        return QTest::qWaitFor([&] { return !heard.isEmpty(); }, kPatience) && heard.takeFirst() == message;
    };

    ASSERT_TRUE(start());
    EXPECT_TRUE(hears("1428 Zephora.messages 0\n"));

    // The first path doesn't exist; the editor is expected to open the other.
    home.write("libpath", "PATH=/nowhere.zfl2\nPATH=" + shipped("Laser").toUtf8());
    Mailbox::post(PeerLink::kEditorMailbox, "1427 0 0\n");
    EXPECT_TRUE(hears("1429 0 0\n"));
    EXPECT_EQ(activeTitle(), "Laser.zfl2");

    emit editor.context().checkOptionChanged(4, true);
    EXPECT_TRUE(hears("1431 4 1\n"));

    // The peer now listens under another name, so the greeting can arrive only if the editor takes
    // the new name from the message.
    ASSERT_TRUE(peer.open("other"));
    Mailbox::post(PeerLink::kEditorMailbox, "1426 other 0\n");
    EXPECT_TRUE(hears("1428 Zephora.messages 0\n"));
    editor.ExitInstance();
    EXPECT_TRUE(hears("1425 0 0\n"));
}

} // namespace
} // namespace zephora
