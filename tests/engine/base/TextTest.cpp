/*
 * Pins down the edge cases of the text helpers: conversion between UTF-8 and code points,
 * splitting and replacing, and turning doubles into integers. Broken input is replaced or limited
 * to the range instead of failing, so the tables list each input beside the exact result expected.
 */
#include "engine/base/Text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace engine {

TEST(Text, CodePointsThereAndBack)
{
    // The last column is the text after both conversions. It differs from the first where bytes
    // were broken: a byte that belongs to no whole character becomes one U+FFFD, so the two bytes
    // left of a euro sign give two. Strings with a zero byte need their length, as a literal would
    // end there.
    const struct {
        const char* name;
        std::string utf8;
        std::u32string codePoints;
        std::string back;
    } cases[] = {
        {"every length", "a\u00e9\u20ac\U0001F3C6", U"a\u00e9\u20ac\U0001F3C6", "a\u00e9\u20ac\U0001F3C6"},
        {"a zero byte is a code point", std::string("a\0b", 3), std::u32string(U"a\0b", 3),
            std::string("a\0b", 3)},
        {"cut short at the end", "a\xE2\x82", U"a\uFFFD\uFFFD", "a\uFFFD\uFFFD"},
        {"the next character survives a broken one", "\xE2\x41", U"\uFFFDA", "\uFFFDA"},
        {"continuation alone", "\x80z", U"\uFFFDz", "\uFFFDz"},
        {"longer than needed", "\xC0\xAF", U"\uFFFD\uFFFD", "\uFFFD\uFFFD"},
        {"half of a surrogate pair", "\xED\xA0\x80", U"\uFFFD\uFFFD\uFFFD", "\uFFFD\uFFFD\uFFFD"},
        {"beyond the last", "\xF4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD", "\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(ToCodePoints(c.utf8), c.codePoints);
        EXPECT_EQ(CountCodePoints(c.utf8), c.codePoints.size());
        EXPECT_EQ(ToUtf8(c.codePoints), c.back);
    }
    EXPECT_EQ(ToUtf8(std::u32string{0xD800, 0x110000}), "\uFFFD\uFFFD");
}

TEST(Text, SplitsTrimsAndReplaces)
{
    EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string_view>{"a", "", "b", ""}));
    EXPECT_EQ(Split("", ','), std::vector<std::string_view>{""});
    EXPECT_EQ(Trim(" \t a b\r\n"), "a b");
    EXPECT_EQ(Trim(" \n "), "");
    EXPECT_EQ(Join({"", "b", ""}, ", "), ", b, ");
    // What has been put in is not searched again, otherwise this would not end.
    EXPECT_EQ(ReplaceAll("aaa", "a", "aa"), "aaaaaa");
    EXPECT_EQ(ReplaceAll("abc", "", "x"), "abc");
    // Case changes for ASCII letters alone; the others keep their bytes.
    EXPECT_EQ(ToUpper("stra\u00dfe \u00e9z"), "STRA\u00dfE \u00e9Z");
    EXPECT_EQ(ToLower("\u00c9AZ[@"), "\u00c9az[@");
    EXPECT_TRUE(EqualsIgnoringCase("GoalKeeper", "goalkeepeR"));
    EXPECT_FALSE(EqualsIgnoringCase("goal", "goals"));
    EXPECT_FALSE(EqualsIgnoringCase("@[", "`{")); // 32 apart, but no letters
}

TEST(Text, NumbersSaturate)
{
    // Fractions are cut towards zero, so -1.9 gives -1. The literal 9223372036854775807.0 is
    // rounded to 2^63 as a double, one more than int64_t can hold, and must stop at INT64_MAX. NaN
    // gives 0.
    constexpr double kInfinity = std::numeric_limits<double>::infinity();
    const struct {
        double value;
        int32_t narrow;
        int64_t wide;
    } cases[] = {
        {-1.9, -1, -1},
        {2147483647.5, INT32_MAX, 2147483647},
        {2147483648.0, INT32_MAX, 2147483648},
        {-2147483648.9, INT32_MIN, -2147483648},
        {9223372036854775807.0, INT32_MAX, INT64_MAX},
        {-9223372036854775808.0, INT32_MIN, INT64_MIN},
        {kInfinity, INT32_MAX, INT64_MAX},
        {-kInfinity, INT32_MIN, INT64_MIN},
        {std::nan(""), 0, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.value);
        EXPECT_EQ(ToInt32(c.value), c.narrow);
        EXPECT_EQ(ToInt64(c.value), c.wide);
    }
}

TEST(Text, HalvesRoundToTheEvenNeighbour)
{
    // 0.49999999999999994 is the last double below one half: adding 0.5 and rounding down would
    // give 1, since the sum itself rounds up to 1.
    const struct {
        double value, rounded;
    } cases[] = {{0.5, 0}, {1.5, 2}, {2.5, 2}, {-0.5, 0}, {-1.5, -2}, {0.49999999999999994, 0}, {2.51, 3}};
    for (const auto& c : cases)
        EXPECT_EQ(RoundHalfToEven(c.value), c.rounded) << c.value;
}

}
