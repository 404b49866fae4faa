#include "engine/text/TextBlock.h"

#include "engine/base/Text.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace engine {
namespace {

// The lines as they read, with what was cut.
std::string LinesOf(const TextBlock& block)
{
    std::string lines;
    for (const TextBlock::Line& line : block.Lines()) {
        std::u32string text = block.Characters().substr(line.First, line.Count);
        while (!text.empty() && (text.back() == ' ' || text.back() == '\n'))
            text.pop_back();
        lines += (lines.empty() ? "" : "|") + ToUtf8(text);
    }
    return lines;
}

}

TEST(TextBlock, BreaksShrinksAndCuts)
{
    const struct {
        const char* name;
        const char* text;
        glm::vec2 box;
        Wrapping wraps;
        const char* lines;
        float size;
    } cases[] = {
        {"has room", "one two", {200, 30}, Wrapping::Always, "one two", 20},
        {"wraps at blanks", "one two three", {80, 100}, Wrapping::Always, "one two|three", 20},
        {"keeps line breaks", "one\n\ntwo", {200, 100}, Wrapping::Never, "one||two", 20},
        {"breaks behind hyphens", "goal-keeper", {80, 100}, Wrapping::Always, "goal-|keeper", 20},
        {"scripts without blanks break anywhere", "足球俱乐部", {22, 150}, Wrapping::Always, "足|球|俱|乐|部",
            20},
        {"shrinks a long word", "Stammspieler", {120, 30}, Wrapping::Always, "Stammspieler", 18},
        {"shrinks rather than wraps", "one two three", {118, 60}, Wrapping::Late, "one two three", 17},
        {"wraps when shrinking is not enough", "one two three", {80, 60}, Wrapping::Late, "one two|three",
            20},
        {"ends at a single line", "", {80, 60}, Wrapping::Always, "", 20},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TextBlock block;
        block.Set(
            c.text, {.Font = Font::Load("Inter:medium"), .Size = 20, .SmallestSize = 16, .Wraps = c.wraps});
        block.Arrange(c.box);
        EXPECT_EQ(LinesOf(block), c.lines);
        EXPECT_EQ(block.Size(), c.size);
    }
}

TEST(TextBlock, CutsWithAMarkThatStaysInside)
{
    for (const Wrapping wraps : {Wrapping::Never, Wrapping::Always}) {
        TextBlock block;
        block.Set("Donaudampfschifffahrtsgesellschaft wins again and again",
            {.Font = Font::Load("Inter:medium"), .Wraps = wraps});
        block.Arrange({100, 25});
        ASSERT_EQ(block.Lines().size(), 1u);
        EXPECT_LE(block.Lines()[0].Width, 100.5f);
        EXPECT_GT(block.Lines()[0].Width, 70);
    }
}

TEST(TextBlock, MarkupColoursAndForeignTextIsLiteral)
{
    const struct {
        const char* name;
        std::string text;
        const char* characters;
        int coloured;
    } cases[] = {
        {"colour", "a <color=green>b <color=#FF0000>c</color></color> d", "a b c d", 3},
        {"not closed", "<color=\"yellow\">ab", "ab", 2},
        {"no tag of ours", "1 < 2 <b> <color=nonsense>", "1 < 2 <b> <color=nonsense>", 0},
        {"unfinished", "<color=green", "<color=green", 0},
        {"other people's words", "Hi " + WithoutMarkup("<color=red>x</color>") + "!",
            "Hi <color=red>x</color>!", 0},
        {"even inside a tag of ours", "<color=red>" + WithoutMarkup("</color>x") + "</color>y", "</color>xy",
            9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        TextBlock block;
        block.Set(c.text, {.Font = Font::Load("Inter:medium")});
        block.Arrange({1000, 100});
        EXPECT_EQ(ToUtf8(block.Characters()), c.characters);
        EXPECT_EQ(std::ranges::count_if(block.Glyphs(), [](const auto& glyph) { return glyph.Colour >= 0; }),
            c.coloured);
    }
}

TEST(TextBlock, PlacesAndCharactersAgree)
{
    TextBlock block;
    block.Set("two lines\nof text", {.Font = Font::Load("Inter:medium")});
    block.Arrange({300, 100});
    for (uint32_t i = 0; i <= block.Characters().size(); ++i) {
        EXPECT_EQ(block.CharacterAt(block.PlaceOf(i) + glm::vec2(0.1f, 3)), i);
    }
}

}
