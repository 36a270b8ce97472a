#include "editor/server/ServerProtocol.h"

#include "support/AnsiText.h"

#include <QDir>

namespace zephora {
namespace {

const QString kSeparator = QStringLiteral("<DTC>");

constexpr std::pair<char, const char*> kDataTags[] = {{'&', "<AND>"}, {'+', "<PLUS>"}, {'%', "<PCT>"},
                                                      {'"', "<DBQ>"}, {'\'', "<SPQ>"}, {'\\', "<ATS>"}};

// The part of a path below the last folder of that name; empty if there is none.
QString below(const QString& path, const QString& folder)
{
    const QString whole = '/' + path;
    const QString marker = '/' + folder + '/';
    const int found = whole.lastIndexOf(marker);
    return found < 0 ? QString() : whole.mid(found + marker.size());
}

} // namespace

Form& Form::add(const char* key, const QByteArray& value)
{
    bytes_.append('&').append(key).append('=').append(value);
    return *this;
}

Form& Form::text(const char* key, const char* label, const QString& value)
{
    const std::optional<QByteArray> bytes = toAnsi(value);
    if (!bytes && !unfitTexts_.contains(label)) unfitTexts_ += label;
    return add(key, bytes.value_or(QByteArray()).toPercentEncoding());
}

Form& Form::data(const char* key, QByteArray content)
{
    for (const auto& [character, tag] : kDataTags)
        content.replace(character, tag);
    return add(key, content);
}

QString replyText(const QByteArray& reply)
{
    return fromAnsi(reply).remove("\r\n").remove('\n');
}

QString firstLine(const QByteArray& reply)
{
    return fromAnsi(reply).replace("\r\n", "\n").section('\n', 0, 0);
}

ReplyFields::ReplyFields(const QString& text)
    : fields(text.mid(kSeparator.size()).split(kSeparator)), rest(fields.takeLast())
{
}

QStringList listItems(const QString& field)
{
    return field.isEmpty() ? QStringList() : field.split('|');
}

QString serverFileName(const QString& path, const QString& libraryFolder)
{
    // The program's own folder may be called "Zephora" too.
    const QString folder = libraryFolder + '/';
    QString name = path.startsWith(folder) ? path.mid(folder.size()) : below(path, "Zephora");
    return name.isEmpty() ? QFileInfo(path).fileName() : name.replace('/', '\\');
}

QString nameInAddress(const QString& url)
{
    const QString name = below(url, "ZFL2");
    return name.isEmpty() ? url.section('/', -1) : name;
}

} // namespace zephora
