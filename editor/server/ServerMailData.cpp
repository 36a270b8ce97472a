/*
 * Takes apart the text in which the server packs its e-mail proposals. Eight fields hold lists,
 * some of them parallel by index; groups of four fields follow, one for each text. Company and
 * language names become indexes into their lists, and these pairs are the keys of the texts.
 */
#include "editor/server/ServerMailData.h"

#include "editor/server/ServerProtocol.h"
#include "support/AnsiText.h"

namespace zephora {
namespace {

constexpr int kMostCompanies = 10;
constexpr int kMostLanguages = 20;
enum Field { Ids, Titles, RequestCompanies, Recipients, RequestLanguages, Companies, Senders, Languages, FirstText };
enum TextField { Company, Language, Subject, Body, TextFieldCount };

// An empty name ends the list.
QStringList names(const QStringList& items, int most)
{
    // Without an empty name indexOf gives -1, and mid then keeps all; with one at index 3, three
    // names remain.
    return items.mid(0, most).mid(0, items.indexOf(QString()));
}

} // namespace

ServerMailData ServerMailData::fromReply(const QString& reply)
{
    const QStringList fields = ReplyFields(reply).fields;
    QStringList lists[FirstText];
    for (int i = 0; i < FirstText; ++i)
        lists[i] = listItems(fields.value(i));

    ServerMailData data;
    data.companies = names(lists[Companies], kMostCompanies);
    data.senders = lists[Senders].mid(0, kMostCompanies);
    data.languages = names(lists[Languages], kMostLanguages);
    for (int i = 0; i < lists[Titles].size(); ++i)
        data.requests.append({lists[Titles][i], leadingInteger(lists[Ids].value(i)),
                              leadingInteger(lists[RequestCompanies].value(i, "-1")), lists[Recipients].value(i),
                              lists[RequestLanguages].value(i)});
    // With 14 fields one text is read, from 8 to 11; the incomplete rest is left.
    for (int i = FirstText; i + TextFieldCount <= fields.size(); i += TextFieldCount) {
        const int company = data.companies.indexOf(fields[i + Company]);
        // An unknown language counts as the first one; a text of an unknown company is dropped.
        const int language = qMax(0, data.languages.indexOf(fields[i + Language]));
        if (company >= 0)
            data.texts[{company, language}] = {fields[i + Subject], QString(fields[i + Body]).replace("<LF>", "\n")};
    }
    return data;
}

} // namespace zephora
