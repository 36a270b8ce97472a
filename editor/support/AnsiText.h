// The text of library files: single bytes in Windows-1252, and numbers that never depend on the locale.
#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

namespace zephora {

// The five bytes that the code page leaves undefined stand for the characters of the same number.
QString fromAnsi(const QByteArray& bytes);
// Nothing if the code page lacks a character of the text: no letter is replaced without a word. The caller refuses the
// text, and names it to the user.
std::optional<QByteArray> toAnsi(const QString& text);

// The decimal number at the start of a text, after blanks and a sign; 0 if there is none. Held within the range of int.
int leadingInteger(const char* text);
int leadingInteger(const QString& text);
int saturatedInteger(qint64 value);

} // namespace zephora
