#pragma once

#include "runtime/VAK_Object.h"

#include <string>

// A text that reaches a user or a device: one code point a character. At the edges it becomes 8-bit text: ISO 8859-1
// for device memories, UTF-8 where a format asks for it.
class VAK_WString : public VAK_Object, public std::wstring
{
public:
    enum CodePage : unsigned { Latin1 = 28591, Utf8 = 65001 };

    VAK_WString();
    // A null pointer gives the empty text.
    explicit VAK_WString(const VAK_WString* text);
    VAK_WString(const std::wstring& text);
    VAK_WString(const wchar_t* text);
    // From UTF-16.
    VAK_WString(const std::u16string& text);
    // Each byte becomes the character of the same value.
    VAK_WString(const std::string& bytes);
    VAK_WString(const char* bytes) : VAK_WString(std::string(bytes)) {}

    using std::wstring::assign;
    VAK_WString& assign(const std::string& bytes);

    // One byte a character, "?" for characters above 255.
    std::string toStdString() const;
    std::string toLatin1() const;
    std::string toUtf8() const;
    std::u16string toUtf16() const;
    // False with the error recorded when the code page is not one of CodePage.
    bool toMultiByte(unsigned codePage, std::string& out) const;

    bool fromMultiByte(unsigned codePage, const std::string& bytes);
    void fromLatin1(const std::string& bytes);

    // As wprintf: %ls is wide text, %s narrow. Empty when an argument cannot be written.
    static VAK_WString format(const wchar_t* format, ...);
};
