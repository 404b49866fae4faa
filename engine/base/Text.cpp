/*
 * Text is handled byte by byte, with case folding limited to ASCII letters, while both decoding
 * loops rest on TakeCodePoint, which shortens the view by at least one byte per call and so lets
 * them end. Trim and Split return views into their argument, which must outlive the results.
 */
#include "engine/base/Text.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {
namespace {

constexpr char32_t kUnknown = 0xFFFD;

char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }

char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

bool IsCodePoint(char32_t c) { return c <= 0x10FFFF && (c < 0xD800 || c > 0xDFFF); }

// Takes the first code point off a text that is not empty.
char32_t TakeCodePoint(std::string_view& text)
{
    const auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(0);
    // The first byte gives the length, and the mask below keeps its payload bits. E2 82 AC has
    // length 3 and decodes to U+20AC. `valid` also guards the loop against reading past a
    // truncated text.
    const size_t length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : 2;
    char32_t c = length == 1 ? first : first & (0x7F >> length);
    bool valid = first < 0x80 || (first >= 0xC0 && first < 0xF8 && length <= text.size());
    for (size_t i = 1; valid && i < length; ++i) {
        valid = (byte(i) & 0xC0) == 0x80;
        c = c << 6 | (byte(i) & 0x3F);
    }
    constexpr char32_t kLeast[] = {0, 0, 0x80, 0x800, 0x10000}; // anything less has a shorter form
    valid = valid && c >= kLeast[length] && IsCodePoint(c);
    // A bad sequence costs only its first byte, so decoding resumes right after it: E2 82 followed
    // by "A" gives U+FFFD twice and then "A".
    text.remove_prefix(valid ? length : 1);
    return valid ? c : kUnknown;
}

template <class T>
T Saturated(double value)
{
    // The greatest int64_t has no exact double, but 2^63 does, so the test is made against that.
    // Converting a double outside the range would be undefined.
    constexpr double kEnd = -static_cast<double>(std::numeric_limits<T>::min()); // one past the greatest
    if (std::isnan(value))
        return 0;
    if (value >= kEnd)
        return std::numeric_limits<T>::max();
    return value <= -kEnd ? std::numeric_limits<T>::min() : static_cast<T>(value);
}

}

std::string_view Trim(std::string_view text)
{
    constexpr std::string_view kBlank = " \t\r\n\v\f";
    const size_t first = text.find_first_not_of(kBlank);
    return first == std::string_view::npos ? std::string_view()
                                           : text.substr(first, text.find_last_not_of(kBlank) - first + 1);
}

// There is one part more than there are separators: "a||b" gives "a", "" and "b", and an empty
// text gives one empty part.
std::vector<std::string_view> Split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    size_t end;
    while ((end = text.find(separator)) != std::string_view::npos) {
        parts.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    parts.push_back(text);
    return parts;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator)
{
    std::string text;
    for (const std::string& part : parts) {
        // Addresses are compared because a later part may have the same text as the first.
        if (&part != &parts.front())
            text += separator;
        text += part;
    }
    return text;
}

std::string ReplaceAll(std::string text, std::string_view from, std::string_view to)
{
    if (from.empty())
        return text;
    // The search resumes behind the inserted text, so replacing "a" by "aa" ends. An empty `from`
    // would match everywhere and never end.
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b)
{
    return std::ranges::equal(a, b, {}, Lower, Lower);
}

std::string ToLower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), Lower);
    return lower;
}

std::string ToUpper(std::string_view text)
{
    std::string upper(text);
    std::ranges::transform(upper, upper.begin(), Upper);
    return upper;
}

std::u32string ToCodePoints(std::string_view utf8)
{
    std::u32string codePoints;
    codePoints.reserve(utf8.size());
    while (!utf8.empty())
        codePoints += TakeCodePoint(utf8);
    return codePoints;
}

std::string ToUtf8(std::u32string_view codePoints)
{
    std::string utf8;
    for (char32_t c : codePoints) {
        if (!IsCodePoint(c))
            c = kUnknown;
        if (c < 0x80) {
            utf8 += static_cast<char>(c);
            continue;
        }
        const int following = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
        // The shift leaves the length marker in the low byte. U+20AC has two following bytes: E0 |
        // 2 gives E2, then 82 and AC follow.
        utf8 += static_cast<char>((0xFF00 >> (following + 1)) | (c >> (6 * following)));
        for (int i = following - 1; i >= 0; --i)
            utf8 += static_cast<char>(0x80 | ((c >> (6 * i)) & 0x3F));
    }
    return utf8;
}

size_t CountCodePoints(std::string_view utf8)
{
    size_t count = 0;
    for (; !utf8.empty(); ++count)
        TakeCodePoint(utf8);
    return count;
}

int32_t ToInt32(double value) { return Saturated<int32_t>(value); }

int64_t ToInt64(double value) { return Saturated<int64_t>(value); }

// nearbyint obeys the current rounding mode, so halves go to even only while the default mode is
// set.
double RoundHalfToEven(double value) { return std::nearbyint(value); }

}
