/*
 * Runs LibraryServer against a simulated server that records requests, holds files in memory and
 * can be told to fail in a chosen way. The test fixture is also the user whom LibraryServer talks
 * to, so what a user would read ends up in a list that the tests compare. Tests set the simulated
 * state first, make one call, then check the result, the messages, the recorded requests and the
 * files on disk. Where waiting matters, a separate exchange with a short time-out takes the place
 * of the shared one.
 */
#include "editor/server/LibraryServer.h"

#include "editor/server/ServerProtocol.h"
#include "editor/server/ServerUser.h"
#include "editor/support/WholeFile.h"
#include "simulators/server/SimulatedLibraryServer.h"

#include <QCoreApplication>
#include <QTemporaryDir>
#include <QTimer>

#include <ctime>
#include <gtest/gtest.h>
#include <zip.h>

namespace zephora {
namespace {

using Fault = SimulatedLibraryServer::Fault;

// ServerUser is a base so that a test can pass *this wherever LibraryServer wants its user.
class LibraryServerTest : public testing::Test, protected ServerUser
{
protected:
    void showMessage(const QString&, const QString& text) override { messages += text; }
    bool askYesNo(const QString&, const QString& text) override
    {
        // The answer is no to every question, so an operation that asks before it overwrites has
        // to stop there.
        messages += text;
        return false;
    }
    void showProgress(const QString&, int, int) override {}
    void showWaiting(const QString&) override {}
    void endWaiting() override {}

    // Packs entries that hold the three bytes "new" and returns the archive's bytes. Names go in
    // as they are, so a test can ask for ones that point outside the target folder.
    QByteArray zipOf(const QByteArrayList& names)
    {
        const QString path = folder.filePath("made.zip");
        // The same path serves each call; ZIP_TRUNCATE drops the entries of the archive made
        // before.
        zip_t* zip = zip_open(QFile::encodeName(path), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
        for (const QByteArray& name : names)
            zip_file_add(zip, name, zip_source_buffer(zip, "new", 3, 0), 0);
        // libzip writes the file only on closing, so it can't be read earlier. The last argument
        // of zip_source_buffer is 0 because the literal must not be freed.
        zip_close(zip);
        return *readFileContent(path);
    }

    QTemporaryDir folder;
    QStringList messages;
    SimulatedLibraryServer simulated;
    HttpExchange http;
    // Needs the address of the simulated server and the exchange, so both must be declared above
    // it.
    LibraryServer server{simulated.address(), *this, http};
    // A real library file that must lie beside the test program, since the result is used without
    // a check.
    const QByteArray library =
        *readFileContent(QCoreApplication::applicationDirPath() + "/Zephora/Generic/Dimmer.zfl2");
};

TEST_F(LibraryServerTest, LogsIn)
{
    int id = 0;
    EXPECT_TRUE(server.serverLogin("a", "p&w", id));
    // The ampersand in the password travels as %26; a bare one would start a new field.
    EXPECT_EQ(simulated.requests, QByteArrayList{"MODE=LOGIN&LOGIN=a&PASSWORD=p%26w"});
    EXPECT_EQ(id, 12);
    EXPECT_FALSE(server.serverLogin("a", "wrong", id));
    // Comparing the whole list also shows that the login that worked said nothing.
    EXPECT_EQ(messages, QStringList{"Error, Invalid Login or password."});

    // An empty address is reported as a missing setting, not as a failed connection.
    EXPECT_FALSE(LibraryServer({}, *this, http).serverLogin("a", "p&w", id));
    EXPECT_TRUE(messages.last().startsWith("No library server is set"));
}

TEST_F(LibraryServerTest, SendsNoLettersThatTheServerLacks)
{
    int id = 0;
    QStringList certified, others;
    // Cyrillic and Polish letters stand in a password, a search text and a file name in turn. The
    // calls must fail before anything is sent, which the empty request list at the end proves.
    EXPECT_FALSE(server.serverLogin("a", "пароль", id));
    EXPECT_TRUE(messages.last().endsWith("Please change: Password"));
    EXPECT_FALSE(server.serverSearch(certified, others, "Łódź"));
    const LibraryFiles files = LibraryFiles::of(folder.filePath("Прожектор.zfl2"), 1);
    replaceFileContent(files.zfl2, library);
    replaceFileContent(files.zfl[0], "text");
    EXPECT_FALSE(server.serverUpload(files, 12, true));
    EXPECT_TRUE(messages.last().endsWith("Please change: File name"));
    EXPECT_TRUE(simulated.requests.isEmpty());
}

TEST_F(LibraryServerTest, UploadsNothingOverCopiesThatTheUserKeeps)
{
    // The second argument is the number of modes, with one text file for each.
    const LibraryFiles files = LibraryFiles::of(folder.filePath("a.zfl2"), 2);
    replaceFileContent(files.zfl2, "&+%\"'\\");
    replaceFileContent(files.zfl[0], "one\r\n");
    replaceFileContent(files.zfl[1], "two");
    ASSERT_TRUE(server.serverUpload(files, 12, true));
    // Both texts travel as one under the name of the second mode: "one\r\n" becomes "<MODE>one\n",
    // and "two" gains the line end it lacked. The six special characters of the library file
    // arrive as the tags <AND> to <ATS>, in the order in which they were written.
    EXPECT_EQ(simulated.requests.last(),
              "MODE=SEND2&ID=12&FILE_NAME1=a_mode2.zfl&DATA1=<MODE>one\n<MODE>two\n&WRITE1=1"
              "&FILE_NAME2=a.zfl2&DATA2=<AND><PLUS><PCT><DBQ><SPQ><ATS>&WRITE2=1&CERTIFIED=1");
    // The first upload left a.zfl2 on the server, so this one leads to the question, which the
    // fixture answers with no.
    EXPECT_FALSE(server.serverUpload(files, 12, true));
    EXPECT_EQ(messages.last(), "a.zfl2 already exists (2030-1-2 3:4:5)\nDo you want to rewrite it?");
    // SEND1 comes before SEND2, which carries the data. That it is still the last request shows
    // that nothing was sent after the refusal.
    EXPECT_TRUE(simulated.requests.last().startsWith("MODE=SEND1"));
}

TEST_F(LibraryServerTest, ALargeLibraryArrivesWhole)
{
    const LibraryFiles files = LibraryFiles::of(folder.filePath("a.zfl2"), 1);
    const QByteArray large = library.repeated(1000);
    replaceFileContent(files.zfl2, large);
    replaceFileContent(files.zfl[0], "text");
    EXPECT_TRUE(server.serverUpload(files, 12, true));
    // Compared inside EXPECT_TRUE, since EXPECT_EQ would print both large contents on a mismatch.
    EXPECT_TRUE(simulated.files["a.zfl2"] == large);
}

TEST_F(LibraryServerTest, AFailureIsToldAndLeavesTheOldFile)
{
    const QString path = folder.filePath("a.zfl2");
    const QString url = simulated.address() + "/ZFL2/a.zfl2";
    // The same two files are what the mail sends and what the download must leave alone.
    replaceFileContent(path, "old");
    replaceFileContent(folder.filePath("a.zfl"), "old");
    simulated.files["a.zfl2"] = library;
    HttpExchange impatient(200);
    for (const Fault fault : {Fault::Status500, Fault::CutInHalf, Fault::Silence, Fault::Huge}) {
        SCOPED_TRACE(int(fault));
        simulated.fault = fault;
        // Only silence needs the exchange of 200 ms. The other faults keep the usual time-out, so
        // a slow machine doesn't turn them into a different error.
        LibraryServer client(simulated.address(), *this, fault == Fault::Silence ? impatient : http);
        messages.clear();
        EXPECT_FALSE(client.serverSendMail({}, LibraryFiles::of(path, 1), 12, false, false));
        // One failure gives exactly one message; the list is cleared for each fault to make that
        // count.
        EXPECT_EQ(messages.size(), 1);
        EXPECT_FALSE(client.serverDownload(url, path));
    }
    // Huge is the last fault in the loop, so its message is the one that remains.
    EXPECT_EQ(messages.last(), "The server's answer is too large.");
    simulated.fault = Fault::None;
    // An answer that arrives whole but holds a web page must not replace a library either.
    simulated.files["page.zfl2"] = "<html>Not found</html>";
    EXPECT_FALSE(server.serverDownload(simulated.address() + "/ZFL2/page.zfl2", path));
    // The file named here is a valid library, so only the file scheme can be the reason for the
    // refusal.
    EXPECT_FALSE(server.serverDownload(
        "file://" + QCoreApplication::applicationDirPath() + "/Zephora/Generic/Dimmer.zfl2", path));
    EXPECT_EQ(readFileContent(path), QByteArray("old"));
    // The address that failed under each fault now works and replaces the old content.
    EXPECT_TRUE(server.serverDownload(url, path));
    EXPECT_EQ(readFileContent(path), library);
}

TEST_F(LibraryServerTest, AReplyAfterTheTimeOutChangesNothing)
{
    const QString path = folder.filePath("a.zfl2");
    simulated.files["a.zfl2"] = library;
    simulated.fault = Fault::Late;
    // The replies are held back, so both calls give up after 200 ms.
    HttpExchange impatient(200);
    LibraryServer client(simulated.address(), *this, impatient);
    int id = 0;
    EXPECT_FALSE(client.serverLogin("a", "p&w", id));
    EXPECT_FALSE(client.serverDownload(simulated.address() + "/ZFL2/a.zfl2", path));
    EXPECT_EQ(messages, (QStringList{"The server does not answer.", "The server does not answer."}));

    simulated.sendLateReplies();
    simulated.fault = Fault::None;
    // While this login waits for its own answer, the late replies have time to arrive. They must
    // neither set id to 12 nor create the file.
    EXPECT_FALSE(server.serverLogin("a", "wrong", id));
    EXPECT_EQ(id, 0);
    EXPECT_FALSE(QFile::exists(path));
}

TEST_F(LibraryServerTest, ADownloadMayTakeLongerThanTheTimeOutWhileDataKeepsComing)
{
    constexpr int kTimeOut = 3000;
    constexpr int kPieces = 40;
    simulated.files["a.zfl2"] = library;
    simulated.fault = Fault::Late;
    QTimer trickle;
    // Sends a fortieth of the file every 100 ms, about 4 seconds in all and longer than the
    // time-out of 3, though the gaps stay far below it. The timer fires only because the download
    // runs an event loop while it waits. The library must have at least 40 bytes, or a piece would
    // be empty.
    trickle.callOnTimeout([this] { simulated.sendLateReplies(library.size() / kPieces); });
    trickle.start(100);
    HttpExchange exchange(kTimeOut);
    EXPECT_TRUE(LibraryServer(simulated.address(), *this, exchange)
                    .serverDownload(simulated.address() + "/ZFL2/a.zfl2", folder.filePath("a.zfl2")));
}

TEST_F(LibraryServerTest, AMailIsNotSentAgainWhenTheServerHangsUp)
{
    const LibraryFiles files = LibraryFiles::of(folder.filePath("a.zfl2"), 1);
    replaceFileContent(files.zfl2, library);
    replaceFileContent(files.zfl[0], "text");
    simulated.fault = Fault::HangUp;
    EXPECT_FALSE(server.serverSendMail({}, files, 12, false, false));
    // A network layer may repeat a request whose connection closed without an answer. Here that
    // would send the mail twice, so a single request must be on record.
    EXPECT_EQ(simulated.requests.size(), 1);
    EXPECT_EQ(messages, QStringList{"The server closed the connection without a reply."});
}

TEST_F(LibraryServerTest, ALoginNeedsAnIdAndOurVersion)
{
    // The first reply is complete but has another version. The others are cut short: without the
    // closing <DTC> even a reply with an id and a version counts as a failed login.
    const std::pair<const char*, const char*> cases[] = {
        {"<DTC>12<DTC>1.307<DTC>", "Error during the Version Checking, your version need to be uploaded."},
        {"<DTC>12<DTC>1.306", "Error During login"},
        {"<DTC>12", "Error During login"},
        {"", "Error During login"},
    };
    for (const auto& [reply, message] : cases) {
        simulated.loginReply = reply;
        int id = 0;
        EXPECT_FALSE(server.serverLogin("a", "p&w", id)) << reply;
        EXPECT_EQ(messages.last(), message);
    }
}

TEST_F(LibraryServerTest, AnArchiveStaysInItsFolder)
{
    const QDir target(folder.filePath("library"));
    // All three names lead to x beside the library folder: one step up, two steps up after going
    // into "a" with backslashes, and an absolute path. The entry "good" comes first, yet it must
    // not remain either, so a bad name spoils the whole archive.
    for (const QByteArray& name :
         {QByteArray("../x"), QByteArray("a\\..\\..\\x"), QFile::encodeName(folder.filePath("x"))}) {
        simulated.archive = zipOf({"good", name});
        EXPECT_FALSE(server.serverSynchronize(target.path()));
        EXPECT_FALSE(QFile::exists(folder.filePath("x")));
        EXPECT_TRUE(target.isEmpty());
    }
    simulated.archive = "no archive";
    EXPECT_FALSE(server.serverSynchronize(target.path()));
    EXPECT_EQ(messages.last(), "Open zip failed");

    // The user's own _Tmp folder survives a synchronization, and entries that the archive has
    // under that name don't show up in it.
    target.mkpath("_Tmp");
    replaceFileContent(target.filePath("_Tmp/mine"), "mine");
    simulated.archive = zipOf({"Maker/a.zfl2", "_Tmp/scratch"});
    EXPECT_TRUE(server.serverSynchronize(target.path()));
    EXPECT_EQ(readFileContent(target.filePath("Maker/a.zfl2")), QByteArray("new"));
    EXPECT_EQ(QDir(target.filePath("_Tmp")).entryList(QDir::Files), QStringList{"mine"});
}

TEST_F(LibraryServerTest, UnpacksAWholeLibraryInSeconds)
{
    const QDir target(folder.filePath("library"));
    target.mkpath("Maker");
    // Differs only in case from an entry of the archive, which must overwrite this file and not
    // add a second one.
    replaceFileContent(target.filePath("Maker/FIXTURE 7.zfl2"), "old");
    QByteArrayList names;
    for (int i = 0; i < 6000; ++i)
        names += "Maker/Fixture " + QByteArray::number(i) + ".zfl2";
    // Meets "Maker/Fixture 8.zfl2" in the same archive; the two must end up as one file.
    names += "maker/fixture 8.zfl2";
    simulated.archive = zipOf(names);
    const std::clock_t before = std::clock(); // of the processor, which a busy machine doesn't slow down much
    EXPECT_TRUE(server.serverSynchronize(target.path()));
    // Reading the folder anew for each file would mean about 18 million name comparisons for 6000
    // files, so this bound catches work that grows with the square.
    EXPECT_LT((std::clock() - before) / CLOCKS_PER_SEC, 30);
    // The 2 are the entries "." and "..", which QDir counts as well.
    EXPECT_EQ(QDir(target.filePath("Maker")).count(), 6000 + 2);
    EXPECT_EQ(readFileContent(target.filePath("Maker/FIXTURE 7.zfl2")), QByteArray("new"));
}

TEST_F(LibraryServerTest, TheServerMayTakeMinutesToPackItsLibrary)
{
    simulated.archive = zipOf({"Maker/a.zfl2"});
    simulated.fault = Fault::Late;
    HttpExchange impatient(200);
    // The reply comes after a second, five times the time-out, and must still be accepted. The
    // fault is lifted first, so that a request that follows is answered at once.
    QTimer::singleShot(1000, [this] {
        simulated.fault = Fault::None;
        simulated.sendLateReplies();
    });
    EXPECT_TRUE(LibraryServer(simulated.address(), *this, impatient).serverSynchronize(folder.filePath("library")));
}

TEST(ServerProtocolTest, NamesAFileByItsPlaceInTheLibrary)
{
    const QString folder = "/opt/Zephora/Zephora";
    // What counts is a whole folder called Zephora, in this installation or elsewhere, and the
    // name starts below it. ZephoraNew and "My Zephora" don't match, so only the bare file name is
    // left there.
    EXPECT_EQ(serverFileName("/opt/Zephora/Zephora/Maker/a.zfl2", folder), "Maker\\a.zfl2");
    EXPECT_EQ(serverFileName("/home/Zephora/Maker/a.zfl2", folder), "Maker\\a.zfl2");
    EXPECT_EQ(serverFileName("/home/Maker/a.zfl2", folder), "a.zfl2");
    EXPECT_EQ(serverFileName("/home/ZephoraNew/Maker/a.zfl2", folder), "a.zfl2");
    EXPECT_EQ(serverFileName("/home/My Zephora/a.zfl2", folder), "a.zfl2");
}

} // namespace
} // namespace zephora
