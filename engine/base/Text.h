#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Text is UTF-8; letter case is that of ASCII; no locale is ever asked.
namespace engine {

std::string_view Trim(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
std::string ReplaceAll(std::string text, std::string_view from, std::string_view to);

bool EqualsIgnoringCase(std::string_view a, std::string_view b);
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

// These convert between UTF-8 and code points. A byte that belongs to no code point counts as U+FFFD.
std::u32string ToCodePoints(std::string_view utf8);
std::string ToUtf8(std::u32string_view codePoints);
size_t CountCodePoints(std::string_view utf8);

// These conversions give the same result on every machine: they saturate, and NaN becomes 0.
int32_t ToInt32(double value);
int64_t ToInt64(double value);
// Rounds halves to the even neighbour: 0.5 becomes 0, and 2.5 becomes 2.
double RoundHalfToEven(double value);

}
