/*
 * Converts wide text from and to Latin-1, UTF-8 and UTF-16, and formats it. Bytes enter through
 * assign, which widens them one by one, or through fromMultiByte, which can also decode UTF-8;
 * toMultiByte picks between the two 8-bit encoders in the same way. Characters that an 8-bit
 * encoding cannot express are replaced, not reported, while an unknown code page is recorded as an
 * error and leaves the text or the output as it was.
 */
#include "runtime/VAK_WString.h"

#include "runtime/VAK_Error.h"

#include <cerrno>
#include <cstdarg>
#include <cwchar>
#include <vector>

namespace {

constexpr char32_t kReplacement = 0xFFFD;

bool isHighSurrogate(char32_t character)
{
    return character >= 0xD800 && character < 0xDC00;
}

bool isLowSurrogate(char32_t character)
{
    return character >= 0xDC00 && character < 0xE000;
}

bool isCodePoint(char32_t character)
{
    return character <= 0x10FFFF && !isHighSurrogate(character) && !isLowSurrogate(character);
}

std::string encodeLatin1(const std::wstring& text)
{
    std::string bytes;
    bytes.reserve(text.size());
    // The cast to an unsigned type makes a negative wchar_t large, so that it becomes "?" as well.
    for (const wchar_t character : text)
        bytes += char32_t(character) < 256 ? char(character) : '?';
    return bytes;
}

void appendUtf8(std::string& bytes, char32_t character)
{
    // Surrogates and values above 0x10FFFF have no valid UTF-8 form.
    if (!isCodePoint(character)) character = kReplacement;
    if (character < 0x80) {
        bytes += char(character);
        return;
    }
    const int following = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr uint8_t kLead[] = {0, 0xC0, 0xE0, 0xF0};
    // The lead byte takes the bits that the following bytes, six each, leave over: U+20AC has two
    // following bytes and becomes E2 82 AC.
    bytes += char(kLead[following] | character >> 6 * following);
    for (int i = following - 1; i >= 0; --i)
        bytes += char(0x80 | (character >> 6 * i & 0x3F));
}

// Reads the character at `position` and moves on behind it; what is no UTF-8 becomes the replacement character.
char32_t nextUtf8(const std::string& bytes, size_t& position)
{
    // The position must lie inside the bytes. It moves by at least one on each call, which is what
    // ends the loop in fromMultiByte.
    const uint8_t lead = bytes[position++];
    if (lead < 0x80) return lead;
    // A lead from 0xF8 up ends as 2 here, so the next line has to reject it separately. A
    // continuation byte in the place of a lead gives 0.
    const int following = lead >= 0xF0 && lead < 0xF8 ? 3 : lead >= 0xE0 ? 2 : lead >= 0xC0 ? 1 : 0;
    if (!following || lead >= 0xF8) return kReplacement;
    // Keeps the payload of the lead: five bits with one following byte, four with two, three with
    // three.
    char32_t character = lead & (0x3F >> following);
    for (int i = 0; i < following; ++i) {
        // The byte that breaks the sequence is not consumed, so the next call reads it as a lead
        // of its own.
        if (position == bytes.size() || (bytes[position] & 0xC0) != 0x80) return kReplacement;
        character = character << 6 | (bytes[position++] & 0x3F);
    }
    constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
    // Rejects encodings longer than needed: C0 80 decodes to 0, which is below the 0x80 that two
    // bytes start from.
    return isCodePoint(character) && character >= kSmallest[following] ? character : kReplacement;
}

} // namespace

VAK_WString::VAK_WString() : VAK_Object("VAK_WString") {}

VAK_WString::VAK_WString(const VAK_WString* text) : VAK_WString()
{
    if (text) assign(*text);
}

VAK_WString::VAK_WString(const std::wstring& text) : VAK_Object("VAK_WString"), std::wstring(text) {}

VAK_WString::VAK_WString(const wchar_t* text) : VAK_Object("VAK_WString"), std::wstring(text) {}

VAK_WString::VAK_WString(const std::u16string& text) : VAK_WString()
{
    reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        char32_t character = text[i];
        // Joins a pair into one character: D83D DE00 gives 0x10000 + 0xF400 + 0x200 = 0x1F600. A
        // half without its partner is kept as it is.
        if (isHighSurrogate(character) && i + 1 < text.size() && isLowSurrogate(text[i + 1]))
            character = 0x10000 + ((character - 0xD800) << 10) + (text[++i] - 0xDC00);
        push_back(wchar_t(character));
    }
}

VAK_WString::VAK_WString(const std::string& bytes) : VAK_WString()
{
    assign(bytes);
}

VAK_WString& VAK_WString::assign(const std::string& bytes)
{
    clear();
    reserve(bytes.size());
    // Without the unsigned cast, bytes from 0x80 up could turn into negative characters.
    for (const char byte : bytes)
        push_back(uint8_t(byte));
    return *this;
}

std::string VAK_WString::toStdString() const
{
    return encodeLatin1(*this);
}

std::string VAK_WString::toLatin1() const
{
    return encodeLatin1(*this);
}

std::string VAK_WString::toUtf8() const
{
    std::string bytes;
    bytes.reserve(size());
    for (const wchar_t character : *this)
        appendUtf8(bytes, character);
    return bytes;
}

std::u16string VAK_WString::toUtf16() const
{
    std::u16string text;
    text.reserve(size());
    for (const wchar_t character : *this) {
        // Lone surrogates pass unchanged, so UTF-16 that came in with one goes out the same.
        const char32_t point = char32_t(character) <= 0x10FFFF ? char32_t(character) : kReplacement;
        if (point < 0x10000) {
            text += char16_t(point);
        } else {
            text += char16_t(0xD800 + ((point - 0x10000) >> 10));
            // 0x10000 has no bits among the lowest ten, so it need not be subtracted here: 0x1F600
            // gives D83D, then DE00.
            text += char16_t(0xDC00 + (point & 0x3FF));
        }
    }
    return text;
}

bool VAK_WString::toMultiByte(unsigned codePage, std::string& out) const
{
    if (codePage != Latin1 && codePage != Utf8) {
        createError(VAK_UnknownError);
        return false;
    }
    out = codePage == Latin1 ? toLatin1() : toUtf8();
    return true;
}

bool VAK_WString::fromMultiByte(unsigned codePage, const std::string& bytes)
{
    if (codePage == Latin1) {
        assign(bytes);
        return true;
    }
    if (codePage != Utf8) {
        createError(VAK_UnknownError);
        return false;
    }
    clear();
    reserve(bytes.size());
    for (size_t position = 0; position < bytes.size();)
        push_back(wchar_t(nextUtf8(bytes, position)));
    return true;
}

void VAK_WString::fromLatin1(const std::string& bytes)
{
    assign(bytes);
}

VAK_WString VAK_WString::format(const wchar_t* format, ...)
{
    constexpr size_t kLargest = 1 << 24; // a negative result also means arguments that can never be written
    // vswprintf does not tell how much room it lacks, so the buffer doubles from 100 characters
    // until the text fits or the limit is passed. Each round starts the argument list again,
    // because the call uses it up.
    for (std::vector<wchar_t> room(100); room.size() <= kLargest; room.resize(room.size() * 2)) {
        va_list arguments;
        va_start(arguments, format);
        errno = 0;
        const int length = std::vswprintf(room.data(), room.size(), format, arguments);
        // EILSEQ marks a character that cannot be converted; more room would not help, so the loop
        // ends at once.
        const bool impossible = length < 0 && errno == EILSEQ;
        va_end(arguments);
        if (impossible) break;
        if (length >= 0) return std::wstring(room.data(), length);
    }
    return {};
}
