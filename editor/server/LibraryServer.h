// The client of the library server. Every operation waits for its result, tells the user what went wrong and returns
// whether it succeeded. Made for one action; GUI thread only.
#pragma once

#include "editor/server/HttpExchange.h"
#include "editor/server/ServerMailData.h"

#include <optional>

namespace zephora {

class Form;
class ServerUser;

// The files of one library on this machine.
struct LibraryFiles
{
    // Of a library that is open under that path, in either format.
    static LibraryFiles of(const QString& path, int modeCount);

    QString zfl2;
    QStringList zfl; // one for each mode
};

// The server's copy of a file.
struct ServerCopy
{
    bool exists = false;
    QString date = QStringLiteral("NULL");
    QString url;
};

struct ServerCopies
{
    ServerCopy zfl;
    ServerCopy zfl2;
};

struct Mail
{
    enum FileType { Zfl = 1, Zfl2 = 2, Both = 3 };

    QString sender;
    QString recipient;
    QString copyRecipient;
    QString subject;
    QString body;
    int fileType = Zfl2;
    int requestId = 0;
};

class LibraryServer
{
public:
    // Of the address only the scheme, the host and the port count. Without one nothing is sent anywhere.
    LibraryServer(const QString& address, ServerUser& user, HttpExchange& http)
        : address_(address), user_(user), http_(http)
    {
    }

    bool serverLogin(const QString& login, const QString& password, int& id);
    bool serverFetchMailData(ServerMailData& data, int id);
    bool serverQueryFileState(int id, const LibraryFiles& files, ServerCopies& copies);
    // These two ask before they replace a copy on the server.
    bool serverUpload(const LibraryFiles& files, int id, bool certified);
    bool serverSendMail(const Mail& mail, const LibraryFiles& files, int id, bool serverCopy, bool certified);
    // Finds the addresses of library files.
    bool serverSearch(QStringList& certified, QStringList& others, const QString& text);
    // Replaces the file only by a complete library.
    bool serverDownload(const QString& url, const QString& path);
    // Unpacks the server's whole library into the folder.
    bool serverSynchronize(const QString& folder);

private:
    struct UploadFile
    {
        QString name;
        QByteArray data;
        bool write = false;
    };
    struct Upload
    {
        UploadFile zfl;
        UploadFile zfl2;
    };

    // False, after a message, if the server lacks letters of a text.
    bool canSend(const Form& form);
    // Sends nothing in that case.
    std::optional<QByteArray> post(const Form& form, HttpExchange::Patience patience = HttpExchange::Patience::Seconds);
    std::optional<QByteArray> fetch(const QString& url, const QString& fileName);
    static Upload serverFileNames(const LibraryFiles& files);
    std::optional<Upload> prepareUploadData(const LibraryFiles& files);
    bool serverCheckFiles(int id, const Upload& upload, ServerCopies& copies);
    bool decideWrites(int id, Upload& upload);
    static void addFiles(Form& form, const Upload& upload);
    bool fail(const QString& caption, const QString& text);

    const QString address_;
    ServerUser& user_;
    HttpExchange& http_;
};

// "Zephora" in the application folder.
QString libraryFolder();

} // namespace zephora
