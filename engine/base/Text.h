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

// By code points; a byte that belongs to none counts as U+FFFD.
std::u32string ToCodePoints(std::string_view utf8);
std::string ToUtf8(std::u32string_view codePoints);
size_t CountCodePoints(std::string_view utf8);

// Conversions that mean the same on every machine: too large or too small saturates, not a number is 0.
int32_t ToInt32(double value);
int64_t ToInt64(double value);
// 0.5 and 2.5 go to the even neighbour.
double RoundHalfToEven(double value);

}
