/*
 * Turns Qt's asynchronous network requests into calls that return a finished Reply. Both post and
 * get build the request with makeRequest and hand the running QNetworkReply to finish, which owns
 * it, runs a local event loop until it ends and sorts the outcome into one error text. The body of
 * a POST can live on the stack because finish deletes the reply before post returns.
 */
#include "editor/server/HttpExchange.h"

#include <QEventLoop>
#include <QNetworkReply>

#include <algorithm>
#include <memory>

namespace zephora {
namespace {

// A reply is held in memory.
constexpr qint64 kLargestReply = 1 << 30;

// A request's body that can't be rewound. Qt repeats a request whose connection closes without a reply, if it can read
// the body again; the server would then send an e-mail twice.
class OneTimeBody : public QIODevice
{
public:
    explicit OneTimeBody(const QByteArray& bytes) : bytes_(bytes) { open(ReadOnly); }

    qint64 size() const override { return bytes_.size(); }
    // The refusal makes Qt end with ContentReSendError instead of sending again; finish has a text
    // for it.
    bool reset() override { return false; }

protected:
    qint64 readData(char* data, qint64 most) override
    {
        const qint64 count = qMin(most, bytes_.size() - read_);
        std::copy_n(bytes_.constData() + read_, count, data);
        read_ += count;
        return count;
    }
    qint64 writeData(const char*, qint64) override { return -1; }

private:
    const QByteArray bytes_;
    qint64 read_ = 0;
};

} // namespace

QNetworkRequest HttpExchange::makeRequest(const QUrl& url) const
{
    QNetworkRequest request(url);
    request.setHeader(QNetworkRequest::UserAgentHeader, "ServerZFL");
    // The announced length is then that of the bytes that we get.
    request.setRawHeader("Accept-Encoding", "identity");
    request.setTransferTimeout(timeout_);
    return request;
}

HttpExchange::Reply HttpExchange::post(const QUrl& url, const QByteArray& form, Patience patience)
{
    QNetworkRequest request = makeRequest(url);
    // With the default of 30000 ms this is 600000 ms, ten minutes without data.
    if (patience == Patience::Minutes) request.setTransferTimeout(20 * timeout_);
    request.setRawHeader("Content-Type", "application/x-www-form-urlencoded;");
    OneTimeBody body(form);
    return finish(network_.post(request, &body), {});
}

HttpExchange::Reply HttpExchange::get(const QUrl& url, const Progress& progress)
{
    return finish(network_.get(makeRequest(url)), progress);
}

HttpExchange::Reply HttpExchange::finish(QNetworkReply* reply, const Progress& progress)
{
    const std::unique_ptr<QNetworkReply> owner(reply);
    QEventLoop loop;
    QObject::connect(reply, &QNetworkReply::finished, &loop, &QEventLoop::quit);
    bool isTooLarge = false;
    QObject::connect(reply, &QNetworkReply::downloadProgress, &loop, [&](qint64 received, qint64 total) {
        // The announced total counts too, so a huge reply is stopped at its start. An unknown
        // total of -1 loses against received.
        isTooLarge = isTooLarge || qMax(received, total) > kLargestReply;
        if (isTooLarge)
            reply->abort();
        else if (progress)
            progress(received, total);
    });
    // A reply that has already finished emits no further signal, and the loop would never end.
    if (!reply->isFinished()) loop.exec(QEventLoop::ExcludeUserInputEvents);

    Reply result;
    result.status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (reply->isOpen()) result.bytes = reply->readAll();
    // Invalid if the server sent no length; the comparison at the end is then skipped.
    const QVariant length = reply->header(QNetworkRequest::ContentLengthHeader);
    // The order matters: abort yields OperationCanceledError just as the transfer timeout does, so
    // the size comes first. The status comes before Qt's own error, and 302 / 100 is 3, so a
    // redirect fails there too.
    if (isTooLarge)
        result.errorText = QStringLiteral("The server's answer is too large.");
    else if (reply->error() == QNetworkReply::OperationCanceledError)
        result.errorText = QStringLiteral("The server does not answer.");
    else if (reply->error() == QNetworkReply::ContentReSendError)
        result.errorText = QStringLiteral("The server closed the connection without a reply.");
    else if (result.status != 0 && result.status / 100 != 2)
        result.errorText = QStringLiteral("The server answered with status %1.").arg(result.status);
    else if (reply->error() != QNetworkReply::NoError)
        result.errorText = reply->errorString();
    else if (length.isValid() && length.toLongLong() != result.bytes.size())
        result.errorText = QStringLiteral("The server's answer is incomplete.");
    result.ok = result.errorText.isEmpty();
    return result;
}

} // namespace zephora
