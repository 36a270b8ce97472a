// The texts that are exchanged with the library server: forms, replies and file names. Nothing here knows a socket.
#pragma once

#include <QStringList>

namespace zephora {

constexpr char kServerProtocolVersion[] = "1.306";

// The body of a request.
class Form
{
public:
    explicit Form(const char* mode) : bytes_(QByteArray("MODE=") + mode) {}

    // The label names the text to the user if it can't be sent.
    Form& text(const char* key, const char* label, const QString& value);
    Form& number(const char* key, int value) { return add(key, QByteArray::number(value)); }
    // The content of a file, with tags such as "<AND>" for the characters that a form can't hold.
    Form& data(const char* key, QByteArray content);

    const QByteArray& bytes() const { return bytes_; }
    // The labels of the texts with letters that the server can't take. With any of them the form must not be sent.
    const QStringList& unfitTexts() const { return unfitTexts_; }

private:
    Form& add(const char* key, const QByteArray& value);

    QByteArray bytes_;
    QStringList unfitTexts_;
};

// The lines of a reply without their line ends, all of them or the first.
QString replyText(const QByteArray& reply);
QString firstLine(const QByteArray& reply);

// A reply is "<DTC>" and then its fields, each closed by another "<DTC>".
struct ReplyFields
{
    explicit ReplyFields(const QString& text);

    QStringList fields;
    QString rest; // behind the last field
};

// The items of a field, which are separated by "|".
QStringList listItems(const QString& field);

// "Maker\Spot.zfl2" for a file of the library folder.
QString serverFileName(const QString& path, const QString& libraryFolder);
// "Maker/Spot.zfl2" for an address that the search has returned.
QString nameInAddress(const QString& url);

} // namespace zephora
