#pragma once

#include <cstdint>
#include <ios>
#include <string>
#include <vector>

// Small helpers for 8-bit text: formatting, numbers, bytes as text.

// As printf and sscanf.
std::string formatString(const char* format, ...) __attribute__((format(printf, 1, 2)));
int scanString(const std::string& text, const char* format, ...) __attribute__((format(scanf, 2, 3)));

using StreamManipulator = std::ios_base& (*)(std::ios_base&);

// Decimal digits, no padding.
void numberToString(uint32_t number, std::string& out);
void numberToString(uint64_t number, std::string& out);
// Written after the manipulator: with std::hex, 255 becomes "ff".
void numberToText(uint32_t number, std::string& out, StreamManipulator manipulator);
void numberToText(uint16_t number, std::string& out, StreamManipulator manipulator);
void VAK_formatNumber(int number, std::string& out, StreamManipulator manipulator);
// Reads the number, or the first word, at the start of the text; leading blanks are skipped, the rest is ignored.
bool stringToNumber(const std::string& text, uint32_t& out, StreamManipulator manipulator);
bool stringToWord(const std::string& text, std::string& out, StreamManipulator manipulator);

// Two lower-case digits a byte.
std::string bytesToHex(const uint8_t* bytes, size_t count);

std::string base64Encode(const uint8_t* bytes, size_t count);
// Decodes up to the first character that is not of the alphabet.
std::vector<uint8_t> base64Decode(const std::string& text);
bool isBase64Char(uint8_t character);
