#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Enum.h"
#include "engine/draw/Texture.h"
#include "engine/text/Font.h"

#include <glm/vec2.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

NAMED_ENUM(Align, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)

// Late: only when it does not fit on one line even at its smallest size, as on buttons.
NAMED_ENUM(Wrapping, Never, Late, Always)

// 0 at the left or bottom, 0.5 in the middle, 1 at the right or top.
glm::vec2 PartOf(Align align);

// Other people's words inside a text with markup: shown as they are.
std::string WithoutMarkup(std::string_view foreign);

struct TextLook {
    Ref<engine::Font> Font;
    float Size = 22; // of a line, in canvas units
    float SmallestSize = 16; // it shrinks to this before it is cut
    engine::Align Align = engine::Align::Left;
    Wrapping Wraps = Wrapping::Always;
    bool Cuts = true; // ends with "…" where there is no room; else it runs over the edge
    bool HasMarkup = true; // <color=#FFC93C>, <color=green>, </color>, <sprite name="currency_default">

    bool operator==(const TextLook&) const = default;
};

// A text broken into lines within a box. Points count from the box's lower left corner.
class TextBlock {
public:
    struct Glyph {
        ShapedGlyph Shape; // for a font of size 1
        glm::vec2 Origin{0}; // on the baseline
        int Colour = -1; // of Colours; -1: the label's own
        int Sprite = -1; // of Sprites, in place of a glyph
    };
    struct Line {
        uint32_t First = 0, Count = 0; // characters
        float Left = 0, Width = 0, Baseline = 0;
    };

    void Set(std::string_view text, const TextLook& look);

    // The room it would like: on as few lines as its line breaks allow, or in a column so wide.
    float WantedWidth() const;
    float WantedHeight(float width);
    void Arrange(const glm::vec2& box);

    const std::u32string& Characters() const { return _characters; } // without markup
    const std::vector<Glyph>& Glyphs() const { return _glyphs; }
    const std::vector<Line>& Lines() const { return _lines; }
    const std::vector<Colour>& Colours() const { return _colours; }
    const std::vector<Ref<Sprite>>& Sprites() const { return _sprites; }
    float Size() const { return _size; } // after shrinking
    float LineHeight() const { return _size * (_look.Font->Above() + _look.Font->Below()); }

    // For editing: the left end of a character, or the end of the text, and the gap that is nearest to a
    // point.
    glm::vec2 PlaceOf(uint32_t character) const;
    uint32_t CharacterAt(const glm::vec2& point) const;

private:
    // What stays together when lines are broken.
    struct Piece {
        uint32_t First = 0, Count = 0; // glyphs
        uint32_t Character = 0, Characters = 0;
        float Width = 0; // at size 1
        enum { Word, Blank, NewLine } Is = Word;
    };
    enum class Broken { Never, Between, Within }; // what breaking into lines had to do

    void ReadMarkup(std::string_view text);
    bool ReadTag(std::string_view tag);
    void ShapePieces();
    Broken BreakLines(float size, float width, bool wraps);
    float FitSize(const glm::vec2& box);
    bool Fits(float size, const glm::vec2& box, bool wraps);
    void CutLines(const glm::vec2& box);
    void Place(const glm::vec2& box);

    TextLook _look;
    std::u32string _characters;
    std::vector<int> _colourOf, _spriteOf; // by character; empty when all are plain
    std::vector<int> _openColours;
    std::vector<Colour> _colours;
    std::vector<Ref<Sprite>> _sprites;

    std::vector<ShapedGlyph> _shaped;
    std::vector<Piece> _pieces;

    struct Run {
        uint32_t First = 0, Count = 0; // glyphs of _shaped
        uint32_t Character = 0, Characters = 0;
        float Width = 0; // at size 1, without blanks at the end
        bool Cut = false;
    };
    std::vector<Run> _runs;

    float _size = 0;
    std::vector<Glyph> _glyphs;
    std::vector<Line> _lines;
};

}
