/*
 * Carries out the library operations as forms POSTed to one script on the server. These requests
 * go through post, which checks the texts and the address first and reports failures through fail.
 * Files are sent in steps: read them from disk, settle their names, ask about copies that the
 * server already has, then send. Receiving works by address: a reply of the server names a file,
 * which fetch then gets with a plain GET.
 */
#include "editor/server/LibraryServer.h"

#include "editor/formats/LibraryFile.h"
#include "editor/formats/TextLibraryFile.h"
#include "editor/model/CLibZFL.h"
#include "editor/server/Archive.h"
#include "editor/server/ServerProtocol.h"
#include "editor/server/ServerUser.h"
#include "editor/support/ApplicationFolder.h"
#include "editor/support/WholeFile.h"
#include "support/AnsiText.h"

#include <QDir>

namespace zephora {
namespace {

constexpr char kScript[] = "/ZFL_Lib/ZFL_Lib_Process.php";
constexpr char kError[] = "Error";
constexpr char kWarning[] = "Warning";
constexpr char kFileName[] = "File name";
constexpr char kLogin[] = "Admin Log In";
constexpr qint64 kSmallestWithProgress = 10000;
constexpr qint64 kBytesPerStep = 2000;

bool isHttp(const QUrl& url)
{
    return (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty();
}

} // namespace

QString libraryFolder()
{
    return applicationFolder() + "/Zephora";
}

// Both formats share the folder and the complete base name: "a/x.y.zfl" gives "a/x.y.zfl2". A path
// that already ends in zfl2, in whatever case, is kept as it is.
LibraryFiles LibraryFiles::of(const QString& path, int modeCount)
{
    const QFileInfo file(path);
    const QString base = file.path() + '/' + file.completeBaseName();
    const bool isZfl2 = file.suffix().toLower() == "zfl2";
    return {isZfl2 ? path : base + ".zfl2", modeFileNames(base + ".zfl", modeCount)};
}

// The result is always false, so that a caller can report and return in one expression.
bool LibraryServer::fail(const QString& caption, const QString& text)
{
    user_.endWaiting();
    user_.showMessage(caption, text);
    return false;
}

bool LibraryServer::canSend(const Form& form)
{
    const QStringList& unfit = form.unfitTexts();
    return unfit.isEmpty() ||
           fail(kError,
                "The library server knows only the letters of Western Europe.\nPlease change: " + unfit.join(", "));
}

std::optional<QByteArray> LibraryServer::post(const Form& form, HttpExchange::Patience patience)
{
    if (!canSend(form)) return {};
    QUrl url = QUrl(address_).adjusted(QUrl::RemoveUserInfo | QUrl::RemoveQuery | QUrl::RemoveFragment);
    if (!isHttp(url)) {
        fail(kError, "No library server is set. Its address goes into _Zephor.ini, as SERVER=https://...");
        return {};
    }
    url.setPath(kScript);
    const HttpExchange::Reply reply = http_.post(url, form.bytes(), patience);
    if (reply.ok) return reply.bytes;
    fail(kError, reply.errorText);
    return {};
}

// --- Logging in ---

bool LibraryServer::serverLogin(const QString& login, const QString& password, int& id)
{
    const auto reply = post(Form("LOGIN").text("LOGIN", "Login", login).text("PASSWORD", "Password", password));
    if (!reply) return false;
    const QString text = replyText(*reply);
    // A refused login is answered with "0". Otherwise the first field is the id and the second
    // must begin with our protocol version. The id is set only when all checks pass.
    if (text == "0") return fail(kLogin, "Error, Invalid Login or password.");
    const QStringList fields = ReplyFields(text).fields;
    if (fields.size() < 2) return fail(kLogin, "Error During login");
    if (!fields[1].startsWith(kServerProtocolVersion))
        return fail("Version Check", "Error during the Version Checking, your version need to be uploaded.");
    id = leadingInteger(fields[0]);
    return true;
}

bool LibraryServer::serverFetchMailData(ServerMailData& data, int id)
{
    const auto reply = post(Form("EMAILDATA").number("ID", id));
    // After a failed request an empty text is parsed, so data doesn't keep the values of an
    // earlier call.
    data = ServerMailData::fromReply(replyText(reply.value_or(QByteArray())));
    return reply.has_value();
}

// --- Sending ---

LibraryServer::Upload LibraryServer::serverFileNames(const LibraryFiles& files)
{
    // There must be at least one zfl path for last(). All modes go to the server as one file,
    // named after the last one.
    return {{serverFileName(files.zfl.last(), libraryFolder()), {}}, {serverFileName(files.zfl2, libraryFolder()), {}}};
}

// The reply holds three fields for each file, the zfl first: whether a copy exists, its date and
// its address. The copies are changed only on success.
bool LibraryServer::serverCheckFiles(int id, const Upload& upload, ServerCopies& copies)
{
    Form form("SEND1");
    form.number("ID", id)
        .text("FILE_NAME1", kFileName, upload.zfl.name)
        .text("FILE_NAME2", kFileName, upload.zfl2.name);
    const auto reply = post(form);
    if (!reply) return false;
    constexpr int kFieldsOfCopy = 3;
    const ReplyFields parsed(replyText(*reply));
    if (parsed.fields.size() < 2 * kFieldsOfCopy && !parsed.rest.isEmpty()) return false;
    const auto copyAt = [&parsed](int first) {
        return ServerCopy{leadingInteger(parsed.fields.value(first)) != 0,
                          parsed.fields.value(first + 1, ServerCopy().date), parsed.fields.value(first + 2)};
    };
    copies = {copyAt(0), copyAt(kFieldsOfCopy)};
    return true;
}

bool LibraryServer::serverQueryFileState(int id, const LibraryFiles& files, ServerCopies& copies)
{
    const Upload names = serverFileNames(files);
    // These defaults are the answer when no request is made: no copies, and no message from
    // canSend.
    copies = {};
    // Under a name that the server can't take it has no copy.
    return !toAnsi(names.zfl2.name) || serverCheckFiles(id, names, copies);
}

std::optional<LibraryServer::Upload> LibraryServer::prepareUploadData(const LibraryFiles& files)
{
    Upload upload = serverFileNames(files);
    const auto library = readFileContent(files.zfl2);
    if (!library) {
        fail(kError, "Cannot find zfl2 file");
        return {};
    }
    upload.zfl2.data = *library;
    for (const QString& path : files.zfl) {
        auto lines = readFileContent(path);
        if (!lines) {
            fail(kError, "Cannot find zfl file");
            return {};
        }
        // With several modes a marker precedes each: the files "a\r\nb" and "c" become marker,
        // "a\nb\n", marker, "c\n". The added line end keeps a marker off the last line of the mode
        // before.
        if (files.zfl.size() > 1) upload.zfl.data += "<MODE>";
        upload.zfl.data += lines->replace("\r\n", "\n");
        if (!lines->isEmpty() && !lines->endsWith('\n')) upload.zfl.data += '\n';
    }
    return upload;
}

// Settles under which names the files go onto the server, and which of them may.
bool LibraryServer::decideWrites(int id, Upload& upload)
{
    // The renaming must come before serverCheckFiles, so that the question below is about the copy
    // that would really be replaced.
    if (upload.zfl.name.contains("_Generic") || upload.zfl2.name.contains("_Generic")) {
        user_.showMessage(kWarning,
                          "Uploading in _Generic folder is forbidden.\nYour file will be uploaded in _varied folder.");
        for (UploadFile* file : {&upload.zfl, &upload.zfl2})
            file->name.replace("_Generic", "_varied");
    }
    ServerCopies copies;
    if (!serverCheckFiles(id, upload, copies)) return false;
    // The user is asked only about copies that exist. After two refusals the result is still true,
    // with both write flags false: serverUpload then stops, while serverSendMail goes on.
    for (const auto& [file, copy] : {std::pair(&upload.zfl, &copies.zfl), std::pair(&upload.zfl2, &copies.zfl2)})
        file->write =
            !copy->exists ||
            user_.askYesNo(kWarning,
                           QString("%1 already exists (%2)\nDo you want to rewrite it?").arg(file->name, copy->date));
    return true;
}

// The bytes go along even when write is false. An e-mail without a server copy relies on that: it
// skips decideWrites, and both flags keep their default.
void LibraryServer::addFiles(Form& form, const Upload& upload)
{
    form.text("FILE_NAME1", kFileName, upload.zfl.name)
        .data("DATA1", upload.zfl.data)
        .number("WRITE1", upload.zfl.write);
    form.text("FILE_NAME2", kFileName, upload.zfl2.name)
        .data("DATA2", upload.zfl2.data)
        .number("WRITE2", upload.zfl2.write);
}

bool LibraryServer::serverUpload(const LibraryFiles& files, int id, bool certified)
{
    auto upload = prepareUploadData(files);
    if (!upload || !decideWrites(id, *upload) || !(upload->zfl.write || upload->zfl2.write)) return false;
    Form form("SEND2");
    addFiles(form.number("ID", id), *upload);
    const auto reply = post(form.number("CERTIFIED", certified));
    return reply && leadingInteger(firstLine(*reply)) != 0;
}

bool LibraryServer::serverSendMail(const Mail& mail, const LibraryFiles& files, int id, bool serverCopy, bool certified)
{
    auto upload = prepareUploadData(files);
    if (!upload) return false;
    Form form("EMAIL");
    form.number("ID", id).text("FROM", "From", mail.sender).text("TO", "To", mail.recipient);
    form.text("CC", "CCI", mail.copyRecipient).text("OBJECT", "Subject", mail.subject).text("TEXT", "Text", mail.body);
    // The texts are checked here, although post does so again, so that nobody is asked about
    // replacing files for an e-mail that can't be sent.
    if (!canSend(form) || (serverCopy && !decideWrites(id, *upload))) return false;
    addFiles(form, *upload);
    form.number("TYPE", mail.fileType).number("CUST_REQUEST", mail.requestId);
    const auto reply = post(form.number("SERVER", serverCopy).number("CERTIFIED", certified));
    return reply && firstLine(*reply) != "error";
}

// --- Receiving ---

bool LibraryServer::serverSearch(QStringList& certified, QStringList& others, const QString& text)
{
    const auto reply = post(Form("SEARCH").text("LIB_NAME", "Key words", text).number("TYPE", Mail::Zfl2));
    if (!reply) return false;
    const QStringList fields = ReplyFields(replyText(*reply)).fields;
    // Fields come in pairs, an address and its mark; a last one without a partner is ignored.
    // Results are added to what the lists already hold.
    for (int i = 0; i + 1 < fields.size(); i += 2)
        (fields[i + 1] == "C" ? certified : others) += fields[i];
    return true;
}

std::optional<QByteArray> LibraryServer::fetch(const QString& url, const QString& fileName)
{
    constexpr int kOk = 200;
    if (!isHttp(QUrl(url))) return {};
    // A file of 1000000 bytes counts to 500 steps. Below 10000 bytes, or with an unknown total of
    // -1, no progress is shown.
    const HttpExchange::Reply reply = http_.get(QUrl(url), [&](qint64 received, qint64 total) {
        if (total >= kSmallestWithProgress)
            user_.showProgress(QString("Downloading '%1'...").arg(fileName), int(received / kBytesPerStep),
                               saturatedInteger(total / kBytesPerStep));
    });
    user_.endWaiting();
    // A status of 0 means that no reply came and goes on to the error text; another one, such as
    // 404, returns nothing without a message.
    if (reply.status != kOk && reply.status != 0) return {};
    if (reply.ok) return reply.bytes;
    fail(kError, reply.errorText);
    return {};
}

bool LibraryServer::serverDownload(const QString& url, const QString& path)
{
    const QFileInfo file(path);
    const auto content = fetch(url, file.fileName());
    CLibZFL library;
    // The order protects the existing file: the bytes must parse as a library before the file is
    // replaced. The parsed library itself is thrown away.
    return content && readZfl2(library, *content) && QDir().mkpath(file.path()) && replaceFileContent(path, *content);
}

bool LibraryServer::serverSynchronize(const QString& folder)
{
    user_.showWaiting("Creating 'Synchro.zip'...");
    const auto reply = post(Form("SYNCHRO").number("TYPE", Mail::Zfl2), HttpExchange::Patience::Minutes);
    user_.endWaiting();
    const auto archive = reply ? fetch(firstLine(*reply), "Synchro.zip") : std::nullopt;
    if (!archive) return false;

    // The folder must exist by now, as extractArchive makes its temporary folder inside it.
    QDir().mkpath(folder);
    const QString error = extractArchive(*archive, folder, [this] { user_.showWaiting("Unzip 'Synchro.zip'..."); });
    user_.endWaiting();
    return error.isEmpty() || fail(kError, error);
}

} // namespace zephora
