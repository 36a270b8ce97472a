// HTTP requests that return when they are done. Meanwhile windows are painted, but the user's input waits. Redirects
// are not followed, a POST is never repeated, and the certificate of an https address is checked. GUI thread only.
#pragma once

#include <QNetworkAccessManager>

#include <functional>

namespace zephora {

class HttpExchange
{
public:
    struct Reply
    {
        // The status is 2xx and the body is complete.
        bool ok = false;
        int status = 0; // 0 if no reply came
        QString errorText;
        QByteArray bytes;
    };
    // The total is -1 if the server doesn't give it.
    using Progress = std::function<void(qint64 received, qint64 total)>;

    // How long the server may work on a request before it replies.
    enum class Patience { Seconds, Minutes };

    // A request fails when no data has moved for that long; with patience, for twenty times as long.
    explicit HttpExchange(int timeoutMilliseconds = 30000) : timeout_(timeoutMilliseconds) {}

    Reply post(const QUrl& url, const QByteArray& form, Patience patience = Patience::Seconds);
    Reply get(const QUrl& url, const Progress& progress);

private:
    QNetworkRequest makeRequest(const QUrl& url) const;
    static Reply finish(QNetworkReply* reply, const Progress& progress);

    const int timeout_;
    QNetworkAccessManager network_;
};

} // namespace zephora
