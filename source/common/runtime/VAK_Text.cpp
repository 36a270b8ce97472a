/*
 * Turns numbers, bytes and printf-style arguments into narrow text and back. The functions that
 * take a manipulator share the two stream templates, so the same std::hex or std::dec picks the
 * base for writing and for reading. Base64 goes through OpenSSL's block functions, which work on
 * whole groups, so the decoder cuts and fills up its input before the call and shortens the result
 * after it.
 */
#include "runtime/VAK_Text.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <openssl/evp.h>
#include <sstream>

namespace {

constexpr char kBase64Alphabet[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

template <class Number>
void write(Number number, std::string& out, StreamManipulator manipulator)
{
    std::ostringstream stream;
    stream << manipulator << number;
    out = stream.str();
}

template <class Value>
bool read(const std::string& text, Value& out, StreamManipulator manipulator)
{
    std::istringstream stream(text);
    stream >> manipulator >> out;
    // Tests for failure and not for the end of the text, since a number that reaches the last
    // character also sets the end flag.
    return !stream.fail();
}

} // namespace

std::string formatString(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    // The measuring pass uses up its argument list, so the writing pass needs a copy taken before
    // it.
    va_list again;
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, arguments);
    va_end(arguments);
    // A format error gives a negative length and so the empty text.
    std::string text(length < 0 ? 0 : length, '\0');
    if (!text.empty()) std::vsnprintf(text.data(), text.size() + 1, format, again);
    va_end(again);
    return text;
}

int scanString(const std::string& text, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const int fields = std::vsscanf(text.c_str(), format, arguments);
    va_end(arguments);
    return fields;
}

void numberToString(uint32_t number, std::string& out)
{
    out = std::to_string(number);
}

void numberToString(uint64_t number, std::string& out)
{
    out = std::to_string(number);
}

void numberToText(uint32_t number, std::string& out, StreamManipulator manipulator)
{
    write(number, out, manipulator);
}

void numberToText(uint16_t number, std::string& out, StreamManipulator manipulator)
{
    write(number, out, manipulator);
}

void VAK_formatNumber(int number, std::string& out, StreamManipulator manipulator)
{
    write(number, out, manipulator);
}

bool stringToNumber(const std::string& text, uint32_t& out, StreamManipulator manipulator)
{
    return read(text, out, manipulator);
}

bool stringToWord(const std::string& text, std::string& out, StreamManipulator manipulator)
{
    return read(text, out, manipulator);
}

std::string bytesToHex(const uint8_t* bytes, size_t count)
{
    std::string text;
    text.reserve(count * 2);
    for (size_t i = 0; i < count; ++i) {
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

std::string base64Encode(const uint8_t* bytes, size_t count)
{
    // Four characters for each started group of three, and one more for the zero that OpenSSL
    // appends: 4 bytes need 8 + 1.
    std::vector<uint8_t> text((count + 2) / 3 * 4 + 1);
    const int length = EVP_EncodeBlock(text.data(), bytes, static_cast<int>(count));
    return {text.begin(), text.begin() + length};
}

std::vector<uint8_t> base64Decode(const std::string& text)
{
    // OpenSSL takes only whole groups of four valid characters.
    std::vector<uint8_t> groups(text.begin(), std::find_if_not(text.begin(), text.end(), isBase64Char));
    // A character carries six bits, so 6 characters give 4 whole bytes; a single one gives none.
    const size_t count = groups.size() * 3 / 4;
    if (count == 0) return {};
    // 'A' stands for six zero bits. 6 characters are filled up to 8, decode to 6 bytes and are cut
    // back to the 4 counted above.
    groups.resize((groups.size() + 3) / 4 * 4, 'A');
    std::vector<uint8_t> bytes(groups.size() / 4 * 3);
    EVP_DecodeBlock(bytes.data(), groups.data(), static_cast<int>(groups.size()));
    bytes.resize(count);
    return bytes;
}

bool isBase64Char(uint8_t character)
{
    // strchr also finds the terminating zero of the alphabet, so a zero byte has to be ruled out
    // first.
    return character && std::strchr(kBase64Alphabet, character);
}
