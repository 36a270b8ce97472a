/*
 * Converts between UTF-16 text and single Windows-1252 bytes, and reads decimal numbers from the
 * start of a text. Decoding looks a character up by its place in one table and encoding searches
 * the same table, so an encoded text decodes to itself.
 */
#include "support/AnsiText.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <limits>

namespace {

// Windows-1252 differs from Latin-1 only in the 32 bytes from here on.
constexpr char16_t kFirstSpecial = 0x80;
constexpr std::array<char16_t, 32> kSpecials = {
    0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178,
};

bool isSpecial(char16_t code)
{
    return code >= kFirstSpecial && code < kFirstSpecial + kSpecials.size();
}

std::optional<char> ansiByte(char16_t code)
{
    // 0x80 to 0x9F must go through the search: 0x81 is found at place 1 and stays 0x81, but 0x80
    // is nowhere in the table and gives nothing.
    if (code <= 0xFF && !isSpecial(code)) return char(code);
    const auto special = std::find(kSpecials.begin(), kSpecials.end(), code);
    if (special == kSpecials.end()) return {};
    return char(kFirstSpecial + (special - kSpecials.begin()));
}

} // namespace

QString fromAnsi(const QByteArray& bytes)
{
    QString text = QString::fromLatin1(bytes.constData(), bytes.size());
    correctLatin1(text);
    return text;
}

void correctLatin1(QString& text)
{
    // A second pass changes nothing, as each replacement lies outside the range or stands for
    // itself.
    for (QChar& c : text)
        if (isSpecial(c.unicode())) c = kSpecials[c.unicode() - kFirstSpecial];
}

std::optional<QByteArray> toAnsi(const QString& text)
{
    QByteArray bytes;
    bytes.reserve(text.size());
    for (const QChar c : text) {
        const std::optional<char> byte = ansiByte(c.unicode());
        if (!byte) return {};
        bytes += *byte;
    }
    return bytes;
}

int leadingInteger(const char* text)
{
    // strtoll stops at its own limits, so even longer numbers arrive here with the right sign.
    return saturatedInteger(std::strtoll(text, nullptr, 10));
}

int leadingInteger(const QString& text)
{
    return leadingInteger(text.toLatin1().constData());
}

int saturatedInteger(qint64 value)
{
    return int(std::clamp<qint64>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

int leadingBits(const char* text)
{
    // "4294967295" and "-1" both give -1.
    return static_cast<int>(std::strtoll(text, nullptr, 10));
}
