// The library server as the administrator uses it, through the real dialogs.
#include "editor/controls/fixture/CLibParams.h"
#include "editor/dialogs/server/CAdminDlg.h"
#include "editor/dialogs/server/CLogAdminDlg.h"
#include "editor/dialogs/server/CSearchZFLDlg.h"
#include "editor/dialogs/server/CSendLibDlg.h"
#include "editor/dialogs/server/CSynchroDlg.h"
#include "editor/dialogs/server/CWaitingDlg.h"
#include "editor/server/LibraryServer.h"
#include "editor/support/WholeFile.h"
#include "simulators/server/SimulatedLibraryServer.h"
#include "tests/editor/PopupUser.h"
#include "tests/editor/app/FrameTest.h"

#include <QComboBox>
#include <QLineEdit>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QPushButton>

namespace zephora {
namespace {

// The label must match exactly. FAIL ends just this helper, so after a wrong label the test goes
// on and shows its other failures as well.
void click(QWidget& dialog, const QString& text)
{
    for (QPushButton* button : dialog.findChildren<QPushButton*>())
        if (button->text() == text) return button->click();
    FAIL() << text.toStdString();
}

// Every test starts logged in to a simulated server, with one open library, Maker/Beam.zfl2, whose
// three modes have 1, 2 and 3 channels.
class AdministrationTest : public FrameTest
{
protected:
    AdministrationTest()
    {
        // An empty library folder, in place of the link to the one that ships.
        QFile::remove(home.path("Zephora"));
        // The link has to be gone before this: mkpath would follow it and create the folder among
        // the shipped libraries.
        QDir().mkpath(home.path("Zephora/Maker"));
        path = writeLibrary("Zephora/Maker/Beam.zfl2", {1, 2, 3});
        document = documents.OpenDocumentFile(path);
        // The login dialog below talks to this address, so it is set before the dialog opens.
        context.settings.serverAddress = server.address();
        // The answer is registered first, because onAbout with Shift opens the login dialog and
        // the handler must be waiting for it.
        user.expectDialog<CLogAdminDlg>([](CLogAdminDlg& dialog) {
            dialog.findChildren<QLineEdit*>()[0]->setText("a");
            // The ampersand separates the fields of a request body, so this password would be cut
            // in two if it were sent without escaping.
            dialog.findChildren<QLineEdit*>()[1]->setText("p&w");
            // Queued, so that the login runs from the event loop after this handler has returned,
            // and not inside it.
            QMetaObject::invokeMethod(&dialog, &QDialog::accept, Qt::QueuedConnection);
        });
        frame.onAbout(Qt::ShiftModifier);
    }

    // A dialog that is answered from the user's timer would stop that timer for the dialogs that it opens.
    void afterwards(const std::function<void()>& work) { QTimer::singleShot(0, &frame, work); }

    // Clicks a button of the summary in the active window, so a document window must be open. A
    // button without an area fails here, since a click at the centre of an empty rectangle would
    // prove nothing.
    void clickSummary(CLibParams::Item button)
    {
        CLibParams& summary = *documents.activeWindow()->view().fixtureSummary();
        summary.grab(); // painting places the buttons
        ASSERT_FALSE(summary.itemRect(button).isEmpty());
        mouse.click(summary, summary.itemRect(button).center());
    }

    SimulatedLibraryServer server;
    QString path;
    // Set once by the constructor. It stays with the first library when a test opens more, so
    // tests that reload a file ask for the active window instead.
    CZephoraDoc* document;
};

TEST_F(AdministrationTest, UploadsSearchesAndDownloads)
{
    ASSERT_TRUE(frame.action(Command::Admin)->isVisible());
    CAdminDlg admin(context, &frame);
    user.expectMessage(QMessageBox::Ok);
    click(admin, "Send to the server");
    EXPECT_EQ(user.lastMessage, "Send server successful !!");
    EXPECT_EQ(server.files["Maker/Beam_mode3.zfl"].count("<MODE>"), 3);
    // The upload also leaves its text files in the library folder. Equal counts of CR LF pairs and
    // of LF mean that no line ends in a bare LF.
    const QByteArray copy = *readFileContent(home.path("Zephora/Maker/Beam_mode3.zfl"));
    EXPECT_EQ(copy.count("\r\n"), copy.count('\n'));
    EXPECT_EQ(document->serverDateZfl2, "2030-1-2 3:4:5");
    EXPECT_FALSE(document->IsModified());

    // The bytes are remembered before the folder is deleted, so the comparison at the end can hold
    // only if the download has created folder and file anew.
    const auto uploaded = readFileContent(path);
    ASSERT_TRUE(QDir(home.path("Zephora/Maker")).removeRecursively());
    CSearchZFLDlg search(context, &admin);
    search.findChild<QLineEdit*>()->setText("Beam");
    click(search, "Search");
    QListWidget& certified = *search.findChild<QListWidget*>();
    ASSERT_EQ(certified.count(), 1);
    EXPECT_EQ(certified.item(0)->text(), "Maker/Beam.zfl2");
    // The handler takes a QDialog because accept is protected in QFileDialog but public in its
    // base. The proposed name is accepted as it stands, and as the file is gone the chooser has
    // nothing to ask about overwriting.
    user.expectDialog<QFileDialog>([](QDialog& chooser) { chooser.accept(); });
    user.expectMessage(QMessageBox::Ok);
    emit certified.itemDoubleClicked(certified.item(0));
    EXPECT_EQ(readFileContent(path), uploaded);
}

TEST_F(AdministrationTest, ADownloadOverAnOpenFileShowsInItsDocument)
{
    // The newer library has a single mode, so the mode count tells the versions apart: 3 is the
    // open one, 1 the download.
    const QByteArray newer = *readFileContent(writeLibrary("out/Newer.zfl2", {4}));
    server.files["Maker/Beam.zfl2"] = newer;
    // Asks for the active window at each call, so that no reference to a view is held across a
    // reload.
    const auto modeCount = [this] { return documents.activeWindow()->view().editedModes().size(); };

    // One download raises three dialogs in this order: the file chooser, the message that it is
    // done, and the question whether to save the changes of the open document.
    const auto download = [&](CSearchZFLDlg& search, QMessageBox::StandardButton saveChanges) {
        user.expectDialog<QFileDialog>([](QFileDialog& chooser) {
            // The target exists this time, and the chooser's own question about overwriting would
            // come as a dialog that no expectation covers.
            chooser.setOption(QFileDialog::DontConfirmOverwrite);
            static_cast<QDialog&>(chooser).accept();
        });
        user.expectMessage(QMessageBox::Ok);
        user.expectMessage(saveChanges);
        QListWidget& certified = *search.findChild<QListWidget*>();
        emit certified.itemDoubleClicked(certified.item(0));
    };
    const auto useSearch = [&](CSearchZFLDlg& search) {
        search.findChild<QLineEdit*>()->setText("Beam");
        click(search, "Search");
        // Cancel leaves the edited document as it was, with 3 modes and still modified, so the
        // same download can be repeated. No then drops the changes and shows the single mode of
        // the new file.
        download(search, QMessageBox::Cancel);
        EXPECT_EQ(modeCount(), 3);
        EXPECT_TRUE(document->IsModified());
        download(search, QMessageBox::No);
        EXPECT_EQ(modeCount(), 1);
        EXPECT_FALSE(document->IsModified());
        EXPECT_EQ(readFileContent(path), newer);
        search.reject();
    };
    // Runs while the panel is open. The search dialog is modal inside the click, so its work is
    // registered before the button is pressed, and rejecting the search lets the click return.
    const auto useAdmin = [&](CAdminDlg& admin) {
        user.expectDialog<CSearchZFLDlg>([&](CSearchZFLDlg& search) { afterwards([&] { useSearch(search); }); });
        click(admin, "Search ZFL");
        // The panel is still bound to the document.
        server.files.clear();
        // With no copy left on the server there is no question about replacing one, just the final
        // message. The file found at the end of the test must come from this second upload.
        user.expectMessage(QMessageBox::Ok);
        click(admin, "Send to the server");
        admin.reject();
    };
    change(*document);
    // Triggering the action blocks until the panel is rejected, so everything done in the panel is
    // handed over beforehand. It goes through afterwards because the panel opens further dialogs
    // that the user has to answer.
    user.expectDialog<CAdminDlg>([&](CAdminDlg& admin) { afterwards([&] { useAdmin(admin); }); });
    frame.action(Command::Admin)->trigger();
    EXPECT_EQ(documents.windows().size(), 1);
    EXPECT_TRUE(server.files.contains("Maker/Beam.zfl"));
}

TEST_F(AdministrationTest, ACancelledDialogSendsNothing)
{
    CAdminDlg admin(context, &frame);
    // The login and the opening of the panel come before this point; clearing the list leaves what
    // the two buttons send.
    server.requests.clear();
    for (const char* button : {"Send by email", "Synchro ZFL"}) {
        user.expectDialog<QDialog>([](QDialog& dialog) { dialog.reject(); });
        click(admin, button);
    }
    EXPECT_TRUE(server.requests.isEmpty());
    // Sending needs text files beside the library. None may be left, or even begun, when the
    // dialog is cancelled.
    EXPECT_EQ(QDir(home.path("Zephora/Maker")).entryList(QDir::Files), QStringList{"Beam.zfl2"});
}

TEST_F(AdministrationTest, TheSummaryCopiesToTheServerAndBack)
{
    user.expectMessage(QMessageBox::Ok);
    clickSummary(CLibParams::Item::ServerButton);
    // The summary sends the file as it is on the disk, so both copies have the same bytes. The
    // upload has also entered the login name as the creator.
    EXPECT_EQ(server.files["Maker/Beam.zfl2"], readFileContent(path));
    EXPECT_EQ(document->library.creator, "a");

    // Read after the upload, which may have rewritten the file. It is the state that a failed
    // download must leave alone.
    const auto mine = readFileContent(path);
    server.files["Maker/Beam.zfl2"] = *readFileContent(writeLibrary("out/Newer.zfl2", {4}));
    change(*document);
    // Declining the first question ends the matter: no further message is expected, and the fault
    // set next applies to the second attempt.
    user.expectMessage(QMessageBox::No);
    clickSummary(CLibParams::Item::DiskButton);

    server.fault = SimulatedLibraryServer::Fault::Status500;
    user.expectMessage(QMessageBox::Yes);
    user.expectMessage(QMessageBox::Ok);
    clickSummary(CLibParams::Item::DiskButton);
    EXPECT_EQ(user.lastMessage, "Cannot download this file");
    EXPECT_EQ(readFileContent(path), mine);
    EXPECT_TRUE(document->IsModified());

    server.fault = SimulatedLibraryServer::Fault::None;
    user.expectMessage(QMessageBox::Yes);
    user.expectMessage(QMessageBox::Ok);
    clickSummary(CLibParams::Item::DiskButton);
    // Registered after the click because the document is read again from the event loop. The
    // question appears during processEvents, not during the download.
    user.expectMessage(QMessageBox::No); // the changes aren't kept
    QCoreApplication::processEvents();
    // The reload takes the place of the open document and adds no second tab; its single mode
    // shows that the new content was read.
    ASSERT_EQ(documents.windows().size(), 1);
    EXPECT_EQ(documents.activeWindow()->document().pathName(), path);
    EXPECT_EQ(documents.activeWindow()->view().editedModes().size(), 1);
}

TEST_F(AdministrationTest, ACopyInTheOlderFormatLeavesTheOpenLibrary)
{
    server.files["Maker/Beam.zfl"] = *readFileContent(writeLibrary("out/Newer.zfl2", {4}));
    // Makes the document look as if its counterpart on the server were the text file: the stamp
    // equals the server's date, the path ends in .zfl, and there is no date for the newer format.
    // The disk button then offers Beam.zfl, as the box confirms.
    document->zflStamp = document->serverDateZfl = "2030-01-02 03:04:05";
    document->serverPathZfl = server.address() + "/ZFL2/Maker/Beam.zfl";
    document->serverDateZfl2 = kNoDate;
    change(*document);
    user.expectDialog<QMessageBox>([](QMessageBox& box) {
        EXPECT_TRUE(box.text().contains("'Beam.zfl ")) << qPrintable(box.text());
        box.button(QMessageBox::Yes)->click();
    });
    user.expectMessage(QMessageBox::Ok);
    clickSummary(CLibParams::Item::DiskButton);
    QCoreApplication::processEvents();
    // The text copy is another file, so it opens in a second tab. The edited library keeps its
    // changes and its 3 modes in the first.
    ASSERT_EQ(documents.windows().size(), 2);
    EXPECT_TRUE(document->IsModified());
    EXPECT_EQ(documents.windows()[0]->view().editedModes().size(), 3);
}

TEST_F(AdministrationTest, AServerThatFailsIsReportedOnceForAllDocuments)
{
    // Opened before the fault is set, so that the opening itself raises no message and two
    // documents depend on the server when it fails.
    documents.OpenDocumentFile(writeLibrary("Zephora/Maker/Wash.zfl2"));
    server.fault = SimulatedLibraryServer::Fault::Status500;
    server.requests.clear();
    user.expectMessage(QMessageBox::Ok);
    // A null document stands for all of them. The first failed request ends the round: one request
    // and one message for two documents.
    emit context.serverStateChanged(nullptr);
    EXPECT_EQ(server.requests.size(), 1);
}

TEST_F(AdministrationTest, ADocumentWhoseNameTheServerLacksAsksNothing)
{
    server.requests.clear();
    documents.OpenDocumentFile(writeLibrary("Zephora/Maker/Прожектор.zfl2"));
    EXPECT_TRUE(server.requests.isEmpty());
    documents.OpenDocumentFile(writeLibrary("Zephora/Maker/OLD.ZFL2"));
    // The request names both formats relative to the library folder, with the backslash written as
    // %5C. The text name gets a small .zfl, while the other keeps its capital ending as on the
    // disk.
    EXPECT_EQ(server.requests,
              QByteArrayList{"MODE=SEND1&ID=12&FILE_NAME1=Maker%5COLD.zfl&FILE_NAME2=Maker%5COLD.ZFL2"});
}

TEST_F(AdministrationTest, SynchronisesIntoTheLibraryFolder)
{
    // A zip archive with the file "Other/a.zfl2", which holds "new".
    server.archive = QByteArray::fromBase64(
        "UEsDBBQAAAAAAAAAIQBFRONrAwAAAAMAAAAMAAAAT3RoZXIvYS56ZmwybmV3UEsBAhQDFAAAAAAAAAAhAEVE42sD"
        "AAAAAwAAAAwAAAAAAAAAAAAAAIABAAAAAE90aGVyL2EuemZsMlBLBQYAAAAAAQABADoAAAAtAAAAAAA=");
    // The archive holds a file of this name, so the synchronisation replaces one that is open.
    documents.OpenDocumentFile(writeLibrary("Zephora/Other/a.zfl2"));
    CAdminDlg admin(context, &frame);
    user.expectDialog<CSynchroDlg>([](QDialog& dialog) { dialog.accept(); });
    user.expectMessage(QMessageBox::Ok);
    // The server takes its time over the archive; the waiting window stands meanwhile.
    server.fault = SimulatedLibraryServer::Fault::Late;
    QStringList waitedFor;
    QTimer watcher;
    // The click below does not return before the synchronisation ends, so this timer looks on from
    // inside. It acts only while the server holds a reply, notes the title of the waiting window,
    // and then releases the reply; without the release the click would go on waiting.
    watcher.callOnTimeout([&] {
        if (!server.holdsReply()) return;
        if (const auto* waiting = admin.findChild<CWaitingDlg*>()) waitedFor += waiting->windowTitle();
        server.sendLateReplies();
    });
    watcher.start(5);
    click(admin, "Synchro ZFL");
    // One title means that one reply was held while the window stood, and the window must be gone
    // afterwards.
    EXPECT_EQ(waitedFor, QStringList{"Creating 'Synchro.zip'..."});
    EXPECT_FALSE(admin.findChild<CWaitingDlg*>());
    EXPECT_EQ(user.lastMessage, "Synchro successful !!");
    EXPECT_EQ(readFileContent(home.path("Zephora/Other/a.zfl2")), QByteArray("new"));
    // The document of a replaced file is read again.
    user.expectMessage(QMessageBox::Ok);
    // The replaced file is read again only here, from the event loop. Its content, "new", is no
    // library, so the failure message proves that it was read.
    QCoreApplication::processEvents();
    EXPECT_EQ(user.lastMessage, "Cannot open library : bad ZFL format\na.zfl2");
}

TEST_F(AdministrationTest, OnlyThePressOnSendSendsALetter)
{
    CAdminDlg admin(context, &frame);
    server.requests.clear();
    const auto write = [this](CSendLibDlg& letter) {
        // Return in a line edit would press a default button, so this shows that no field of the
        // letter sends it.
        for (QLineEdit* field : letter.findChildren<QLineEdit*>())
            pressKey(*field, Qt::Key_Return);
        EXPECT_TRUE(letter.isVisible());
        // With text in the letter, closing it raises a question; the steps below depend on that.
        letter.findChild<QPlainTextEdit*>()->insertPlainText("Dear Ann,");
        // The letter stays when the question is closed or its default button pressed.
        user.expectDialog<QMessageBox>([](QMessageBox& box) { box.reject(); });
        pressKey(letter, Qt::Key_Escape);
        user.expectDialog<QMessageBox>([](QMessageBox& box) { pressKey(box, Qt::Key_Return); });
        pressKey(letter, Qt::Key_Escape);
        EXPECT_TRUE(letter.isVisible());
        user.expectMessage(QMessageBox::Yes);
        click(letter, "Cancel");
        EXPECT_FALSE(letter.isVisible());
    };
    user.expectDialog<CSendLibDlg>([&](CSendLibDlg& letter) { afterwards([&] { write(letter); }); });
    click(admin, "Send by email");
    EXPECT_TRUE(server.requests.isEmpty());
}

TEST_F(AdministrationTest, ALetterOpensAgainUntilItIsSent)
{
    // The panel keeps offering the letter until it is sent, so one click drives three rounds. All
    // answers are queued before it, in the order of the dialogs.
    CAdminDlg admin(context, &frame);
    document->library.weight = 7; // which the text format can't keep
    const auto expectLetter = [this](const QString& text, SimulatedLibraryServer::Fault fault) {
        // Text and fault are captured by value, as the handler runs long after this call has
        // returned. The fault is set just before Send and so applies to that attempt.
        user.expectDialog<CSendLibDlg>([=](CSendLibDlg& letter) {
            auto* body = letter.findChild<QPlainTextEdit*>();
            EXPECT_EQ(body->toPlainText(), text);
            // Text is typed in the first round alone; later rounds must show it again by
            // themselves.
            if (text.isEmpty()) body->insertPlainText("Dear Ann,");
            server.fault = fault;
            click(letter, "Send");
        });
    };
    expectLetter("", SimulatedLibraryServer::Fault::None);
    user.expectMessage(QMessageBox::Cancel); // the question about what is lost
    expectLetter("Dear Ann,", SimulatedLibraryServer::Fault::Status500);
    // No accepts the loss and sends. The last round expects no such question, because the answer
    // holds for the letter that opens again.
    user.expectMessage(QMessageBox::No);
    for (int i = 0; i < 2; ++i)
        user.expectMessage(QMessageBox::Ok); // why it failed, and that it failed
    expectLetter("Dear Ann,", SimulatedLibraryServer::Fault::None);
    user.expectMessage(QMessageBox::Ok);
    click(admin, "Send by email");
    EXPECT_EQ(user.lastMessage, "Send email successful !!");
}

TEST_F(AdministrationTest, AChoiceReplacesTypedTextOnlyAfterAQuestion)
{
    CSendLibDlg letter(context.login, "Beam.zfl2", &frame);
    const QList<QComboBox*> boxes = letter.findChildren<QComboBox*>();
    QComboBox* const request = boxes[0];
    // setCurrentIndex alone doesn't emit activated, which Qt reserves for a choice by the user, so
    // the signal is sent by hand.
    const auto choose = [](QComboBox* box) {
        box->setCurrentIndex(1);
        emit box->activated(1);
    };
    const auto expectTexts = [&](const char* recipient, const char* body) {
        EXPECT_EQ(letter.mail().recipient.toStdString(), recipient);
        EXPECT_EQ(letter.mail().body.toStdString(), body);
    };
    // The fields are still empty, so this choice fills them without a question.
    choose(request);
    expectTexts("ann@example.org", "Eins\nZwei");

    auto* recipient = letter.findChildren<QLineEdit*>()[1];
    recipient->selectAll();
    recipient->insert("eve@example.org");
    letter.findChild<QPlainTextEdit*>()->selectAll();
    letter.findChild<QPlainTextEdit*>()->insertPlainText("Dear Eve,");
    user.expectMessage(QMessageBox::No); // the recipient
    // The request fills both recipient and body and so asks twice; the next two boxes ask once
    // each. With the answer queued above that makes 2 + 1 + 1 = 4 refusals, and the typed text
    // survives them all.
    for (QComboBox* box : boxes.mid(0, 3)) {
        user.expectMessage(QMessageBox::No);
        choose(box);
        expectTexts("eve@example.org", "Dear Eve,");
    }
    for (int i = 0; i < 2; ++i)
        user.expectMessage(QMessageBox::Yes);
    choose(request);
    expectTexts("ann@example.org", "Eins\nZwei");
}

TEST_F(AdministrationTest, ReplacesTheServersCopyOnlyWhenToldTo)
{
    CAdminDlg admin(context, &frame);
    server.files["Maker/Beam.zfl2"] = "older";
    // Return presses the default button, which must be the one that keeps the server's copy.
    user.expectDialog<QMessageBox>([](QMessageBox& box) { pressKey(box, Qt::Key_Return); });
    user.expectMessage(QMessageBox::Ok);
    click(admin, "Send to the server");
    EXPECT_EQ(server.files["Maker/Beam.zfl2"], "older");
}

TEST_F(AdministrationTest, AnswersARequestByMail)
{
    CAdminDlg admin(context, &frame);
    user.expectDialog<CSendLibDlg>([](CSendLibDlg& dialog) {
        // The second request names a company that doesn't exist.
        QComboBox& requests = *dialog.findChild<QComboBox*>();
        // The failed choice comes first, so the letter must show the data of the request chosen
        // after it.
        for (const int index : {2, 1}) {
            requests.setCurrentIndex(index);
            emit requests.activated(index);
        }
        click(dialog, "Send");
    });
    user.expectMessage(QMessageBox::Ok);
    click(admin, "Send by email");
    // The mail is the last request but one, as another follows it. value gives an empty array if
    // there are too few, so the checks fail without a crash.
    const QByteArray mail = server.requests.value(server.requests.size() - 2);
    EXPECT_TRUE(mail.startsWith("MODE=EMAIL&ID=12&FROM=south%40example.org&TO=ann%40example.org&CC=&OBJECT=Betreff"
                                "&TEXT=Eins%0AZwei&FILE_NAME1=Maker%5CBeam_mode3.zfl&"));
    EXPECT_TRUE(mail.endsWith("&TYPE=3&CUST_REQUEST=7&SERVER=1&CERTIFIED=1"));
    // There were two requests to choose from; the answered one is taken off the list.
    EXPECT_EQ(context.login.serverMailData.requests.size(), 1);
}

} // namespace
} // namespace zephora
