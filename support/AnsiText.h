// The text of library files: single bytes in Windows-1252, and numbers that never depend on the locale.
#pragma once

#include <QByteArray>
#include <QString>

#include <optional>

// The five bytes that the code page leaves undefined stand for the characters of the same number.
QString fromAnsi(const QByteArray& bytes);
// The same for a text that was read as Latin-1.
void correctLatin1(QString& text);
// Nothing if the code page lacks a character of the text: no letter is replaced without a word. The caller refuses the
// text, and names it to the user.
std::optional<QByteArray> toAnsi(const QString& text);

// The decimal number at the start of a text, after blanks and a sign; 0 if there is none. Held within the range of int.
int leadingInteger(const char* text);
int leadingInteger(const QString& text);
int saturatedInteger(qint64 value);
// The same number, of which the low 32 bits count: colours are written with and without a sign.
int leadingBits(const char* text);
