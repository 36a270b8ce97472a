#include "editor/server/HttpExchange.h"

#include <QEventLoop>
#include <QNetworkReply>

#include <memory>

namespace zephora {
namespace {

// A reply is held in memory.
constexpr qint64 kLargestReply = 1 << 30;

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

HttpExchange::Reply HttpExchange::post(const QUrl& url, const QByteArray& form)
{
    QNetworkRequest request = makeRequest(url);
    request.setRawHeader("Content-Type", "application/x-www-form-urlencoded;");
    return finish(network_.post(request, form), {});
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
    QObject::connect(reply, &QNetworkReply::downloadProgress, &loop, [&](qint64 received, qint64 total) {
        if (received > kLargestReply)
            reply->abort();
        else if (progress)
            progress(received, total);
    });
    if (!reply->isFinished()) loop.exec(QEventLoop::ExcludeUserInputEvents);

    Reply result;
    result.status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (reply->isOpen()) result.bytes = reply->readAll();
    const QVariant length = reply->header(QNetworkRequest::ContentLengthHeader);
    if (reply->error() == QNetworkReply::OperationCanceledError)
        result.errorText = QStringLiteral("The server does not answer.");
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
