// The character substitution under which each line of a text library is stored. Control characters are left alone, so
// the lines survive.
#pragma once

#include <QByteArray>
#include <QString>
#include <QVector>

namespace zephora {

// Both work in place and return a checksum of the plain text. A key from 0 to 8 selects one substitution for the whole
// line; a negative key changes it from character to character.
int scrambleLine(qint64 key, QByteArray& text);
int unscrambleLine(qint64 key, QByteArray& text);
// Only the characters from `start` up to `end`. Throws std::invalid_argument if those lie outside the text.
int scrambleLine(qint64 key, QByteArray& text, int start, int end);

// The repeated sum of the decimal digits; a minus sign counts as -3.
int digitalRoot(qint64 number);

// The lines of a text, each with its line feed if it has one. A carriage return before a line feed is dropped.
QVector<QByteArray> splitLines(const QByteArray& text);
// 0 if the file can't be read.
int countFileLines(const QString& path);

} // namespace zephora
