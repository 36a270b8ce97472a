// What the library server proposes for an e-mail: senders and texts by company and language, and the customers'
// requests that wait for a fixture.
#pragma once

#include <QMap>
#include <QStringList>
#include <QVector>

namespace zephora {

struct ServerMailData
{
    struct Text
    {
        QString subject;
        QString body;
    };
    // The server may leave out what follows the title.
    struct Request
    {
        QString title;
        int id = 0;
        int company = -1;
        QString recipient;
        QString language;
    };

    static ServerMailData fromReply(const QString& reply);

    Text text(int company, int language) const { return texts.value({company, language}); }
    void removeMailRequest(int index) { requests.remove(index); }

    QStringList languages;
    QStringList companies;
    QStringList senders; // of the companies
    QMap<std::pair<int, int>, Text> texts;
    QVector<Request> requests;
};

} // namespace zephora
