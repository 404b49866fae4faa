/*
 * Turns a text, with or without markup, into glyphs placed in a box. Set reads the markup into
 * characters with a colour and a sprite index for each, then shapes them once at size 1 into
 * pieces, the units of line breaking. Arrange multiplies those measures by trial sizes, gathers
 * the pieces into runs, cuts what has no room and places the rest, so a new size needs no new
 * shaping. WantedHeight tries sizes in the same way and overwrites _runs, but leaves placed glyphs
 * and lines alone. PlaceOf and CharacterAt read what the last Arrange placed, so Set and Arrange
 * come first.
 */
#include "engine/text/TextBlock.h"

#include "engine/base/Text.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace engine {
namespace {

constexpr char32_t kJoiner = 0x2060; // behind a "<" that opens no tag
constexpr char32_t kSprite = 0xFFFC;
constexpr char32_t kEllipsis = 0x2026;
// Slack in canvas units, so that a line as wide as its box but for rounding still fits.
constexpr float kTolerance = 0.1f;

// The no-break space 0xA0 is not among these, so it stays inside its word and no line breaks
// there.
bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || (c >= 0x2000 && c <= 0x200B); }

// Scripts that are written without blanks may break between any two signs.
bool StandsAlone(char32_t c)
{
    return c == kSprite || (c >= 0x2E80 && c <= 0xD7FF) || (c >= 0xF900 && c <= 0xFAFF)
        || (c >= 0xFF00 && c <= 0xFFEF);
}

// Signs that never begin a line.
bool Closes(char32_t c)
{
    return std::u32string_view(U"、。，．）」』】！？：；ー").find(c) != std::u32string_view::npos;
}

// Tries the names first, in any case, then a value behind "#". With anything else ReadTag refuses
// the tag, which then shows as plain text.
std::optional<Colour> ColourNamed(std::string_view name)
{
    static const struct {
        const char* name;
        Colour colour;
    } kNamed[] = {{"green", {0.24f, 0.75f, 0.42f}}, {"red", {0.94f, 0.32f, 0.31f}},
        {"yellow", {1, 0.79f, 0.24f}}, {"black", {0, 0, 0}}, {"white", {1, 1, 1}},
        {"blue", {0.18f, 0.49f, 0.88f}}, {"grey", {0.66f, 0.72f, 0.83f}}, {"orange", {1, 0.6f, 0.2f}},
        {"purple", {0.69f, 0.42f, 0.96f}}};
    for (const auto& known : kNamed) {
        if (EqualsIgnoringCase(name, known.name))
            return known.colour;
    }
    Colour colour;
    return name.starts_with('#') && Form<Colour>::Read(name, colour) ? std::optional(colour) : std::nullopt;
}

std::string_view Unquoted(std::string_view text)
{
    text = Trim(text);
    // The length check keeps a single quote sign from counting as both ends.
    return text.size() >= 2 && text.front() == '"' && text.back() == '"' ? text.substr(1, text.size() - 2)
                                                                         : text;
}

}

glm::vec2 PartOf(Align align)
{
    // Relies on the order of Align, three columns in each of three rows from the top: Bottom is 7,
    // so column 1 gives 0.5 and row 2 gives 1 - 2 / 2 = 0.
    const int number = static_cast<int>(align);
    return {static_cast<float>(number % 3) / 2, 1 - static_cast<float>(number / 3) / 2};
}

std::string WithoutMarkup(std::string_view foreign)
{
    // With the joiner behind it a "<" matches no tag in ReadTag, and ReadMarkup drops the joiner
    // again when it adds the sign.
    return ReplaceAll(std::string(foreign), "<", "<" + ToUtf8(std::u32string(1, kJoiner)));
}

void TextBlock::Set(std::string_view text, const TextLook& look)
{
    _look = look;
    _characters.clear();
    _colourOf.clear();
    _spriteOf.clear();
    _openColours.clear();
    _colours.clear();
    _sprites.clear();
    // Without a "<" the two lists by character stay empty, which ShapePieces and Place take as all
    // plain.
    if (look.HasMarkup && text.find('<') != std::string_view::npos)
        ReadMarkup(text);
    else
        _characters = ToCodePoints(text);
    ShapePieces();
}

void TextBlock::ReadMarkup(std::string_view text)
{
    const auto add = [this](std::u32string_view characters) {
        _characters += characters;
        // Only the new characters get the open colour; resize leaves earlier entries as they are.
        // Both lists must stay as long as _characters, since they share its indices.
        _colourOf.resize(_characters.size(), _openColours.empty() ? -1 : _openColours.back());
        _spriteOf.resize(_characters.size(), -1);
    };
    while (!text.empty()) {
        const size_t start = text.find('<');
        add(ToCodePoints(text.substr(0, start)));
        if (start == std::string_view::npos)
            break;
        text.remove_prefix(start);
        const size_t end = text.find('>');
        if (end != std::string_view::npos && ReadTag(text.substr(1, end - 1))) {
            text.remove_prefix(end + 1);
            continue;
        }
        // Only the "<" itself becomes text and reading goes on right behind it. So in "a <b
        // <color=red>c" the first try fails on "b <color=red", but the colour tag is still found
        // on the next round.
        add(U"<");
        text.remove_prefix(1);
        static const std::string joiner = ToUtf8(std::u32string(1, kJoiner));
        if (text.starts_with(joiner))
            text.remove_prefix(joiner.size());
    }
}

bool TextBlock::ReadTag(std::string_view tag)
{
    if (tag == "/color") {
        // A closing tag without an open colour is dropped without effect.
        if (!_openColours.empty())
            _openColours.pop_back();
        return true;
    }
    if (tag.starts_with("color=")) {
        const std::optional<Colour> colour = ColourNamed(Unquoted(tag.substr(6)));
        if (!colour)
            return false;
        // The open colours form a stack of indices into _colours, so a closing tag brings back the
        // colour around it.
        _openColours.push_back(static_cast<int>(_colours.size()));
        _colours.push_back(*colour);
        return true;
    }
    if (tag.starts_with("sprite name=")) {
        const Ref<Sprite> sprite = Sprite::Load(std::string(Unquoted(tag.substr(12))));
        if (!sprite)
            return false;
        // A sprite takes up one character, so that it can be counted, broken and found like any
        // other. It bypasses `add`, hence the entries in both lists here.
        _characters += kSprite;
        _colourOf.push_back(-1);
        _spriteOf.push_back(static_cast<int>(_sprites.size()));
        _sprites.push_back(sprite);
        return true;
    }
    return false;
}

void TextBlock::ShapePieces()
{
    _shaped.clear();
    _pieces.clear();
    const std::u32string_view all = _characters;
    for (uint32_t start = 0; start < all.size();) {
        Piece piece;
        piece.First = static_cast<uint32_t>(_shaped.size());
        piece.Character = start;
        uint32_t end = start + 1;
        if (all[start] == '\n') {
            piece.Is = Piece::NewLine;
        } else if (IsBlank(all[start])) {
            piece.Is = Piece::Blank;
            while (end < all.size() && IsBlank(all[end]))
                ++end;
        } else {
            // A word ends behind a "-", so "well-known" may break after the hyphen. Next to a sign
            // that stands alone it ends too, unless a closing sign follows: "日本。" gives "日" and
            // "本。".
            while (end < all.size() && all[end] != '\n' && !IsBlank(all[end]) && all[end - 1] != '-'
                && (Closes(all[end]) || !(StandsAlone(all[end - 1]) || StandsAlone(all[end]))))
                ++end;
        }
        piece.Characters = end - start;
        if (!_spriteOf.empty() && _spriteOf[start] >= 0) {
            const Sprite& sprite = *_sprites[_spriteOf[start]];
            const float width =
                static_cast<float>(sprite.Width) / static_cast<float>(std::max(sprite.Height, 1));
            // The sprite is 0.9 of a line high and keeps its proportions. With 1 above and 0.2
            // below, a picture of 64 by 32 advances by 2 * 1.2 * 0.9 = 2.16. Face and index are
            // only fillers, as Place sets the sprite's number on the glyph.
            _shaped.push_back({0, 0, start, width * (_look.Font->Above() + _look.Font->Below()) * 0.9f});
            end = start + 1; // a closing sign behind it is a piece of its own
            piece.Characters = 1;
        } else if (piece.Is != Piece::NewLine) {
            _look.Font->Shape(all.substr(start, piece.Characters), start, _shaped);
        }
        piece.Count = static_cast<uint32_t>(_shaped.size()) - piece.First;
        for (uint32_t i = 0; i < piece.Count; ++i)
            piece.Width += _shaped[piece.First + i].Advance;
        _pieces.push_back(piece);
        start = end;
    }
}

// Fills _runs. Words that are longer than a whole line stay whole to be cut, or are broken when nothing is.
TextBlock::Broken TextBlock::BreakLines(float size, float width, bool wraps)
{
    // Widths of pieces are for size 1, so the box is divided by the size instead of scaling each
    // piece.
    const float room = wraps ? (width + kTolerance) / size : std::numeric_limits<float>::infinity();
    Broken broken = Broken::Never;
    _runs.clear();
    Run run;
    float end = 0; // with blanks
    const auto next = [&](uint32_t glyph, uint32_t character) {
        _runs.push_back(run);
        run = {glyph, 0, character, 0, 0, false};
        end = 0;
    };
    for (const Piece& piece : _pieces) {
        if (piece.Is == Piece::NewLine) {
            // The line break counts as a character of the line that it ends, though it has no
            // glyph.
            run.Characters += 1;
            next(piece.First, piece.Character + 1);
            continue;
        }
        // Only words move to a new line; blanks may hang over the edge. With room for 10, a word
        // of 6, a blank of 1 and a word of 5 make 12, so the second word moves and the first run
        // keeps a Width of 6.
        if (piece.Is == Piece::Word && end + piece.Width > room) {
            if (run.Count > 0) {
                next(piece.First, piece.Character);
                // The maximum relies on the order of Broken, from mildest to worst.
                broken = std::max(broken, Broken::Between);
            }
            if (piece.Width > room)
                broken = Broken::Within;
            if (piece.Width > room && !_look.Cuts) {
                for (uint32_t i = piece.First; i < piece.First + piece.Count; ++i) {
                    // Each line takes at least one glyph, however narrow the box, so the loop
                    // can't make empty lines.
                    if (run.Count > 0 && end + _shaped[i].Advance > room)
                        next(i, _shaped[i].Character);
                    run.Count += 1;
                    end += _shaped[i].Advance;
                    run.Width = end;
                }
                run.Characters = piece.Character + piece.Characters - run.Character;
                continue;
            }
        }
        run.Count += piece.Count;
        run.Characters += piece.Characters;
        end += piece.Width;
        if (piece.Is == Piece::Word)
            run.Width = end;
    }
    // The last run is added even when it is empty, so an empty text has one line and a text that
    // ends in a line break has an empty line behind it.
    _runs.push_back(run);
    // Runs closed in the middle of a word have no count yet, so the counts follow from where the
    // next run starts. The last run has no successor and keeps its own.
    for (size_t i = 0; i + 1 < _runs.size(); ++i)
        _runs[i].Characters = _runs[i + 1].Character - _runs[i].Character;
    return broken;
}

bool TextBlock::Fits(float size, const glm::vec2& box, bool wraps)
{
    const Broken broken = BreakLines(size, box.x, wraps);
    const float line = _look.Font->Above() + _look.Font->Below();
    // A word broken inside counts as no fit, so a smaller size is tried before words are split or
    // cut. The height has a slack of one unit.
    if (broken == Broken::Within || static_cast<float>(_runs.size()) * line * size > box.y + 1)
        return false;
    // When wrapping, BreakLines has already held the lines to the width; otherwise each one is
    // measured here.
    return wraps
        || std::ranges::all_of(_runs, [&](const Run& run) { return run.Width * size <= box.x + kTolerance; });
}

// The largest size at which all has room, and the lines of that size.
float TextBlock::FitSize(const glm::vec2& box)
{
    // Late runs through all sizes on unbroken lines first, then starts again at full size with
    // wrapping. Never and Always each skip one of the two rounds.
    for (const bool wraps : {false, true}) {
        if (_look.Wraps == (wraps ? Wrapping::Never : Wrapping::Always))
            continue;
        // Steps down over whole sizes: 22 gives floor(21.5) = 21, and 22.4 also gives 21.
        for (float size = _look.Size;; size = std::max(std::floor(size - 0.5f), _look.SmallestSize)) {
            if (Fits(size, box, wraps))
                return size;
            if (size <= _look.SmallestSize)
                break;
        }
    }
    // Nothing fitted, so _runs holds the lines of the last try, which CutLines may shorten.
    return _look.SmallestSize;
}

float TextBlock::WantedWidth() const
{
    float widest = 0, end = 0;
    for (const Piece& piece : _pieces) {
        // Blanks add to `end` but only a word raises `widest`, so blanks at the end of a line ask
        // for no room.
        end = piece.Is == Piece::NewLine ? 0 : end + piece.Width;
        if (piece.Is == Piece::Word)
            widest = std::max(widest, end);
    }
    return std::ceil(widest * _look.Size);
}

float TextBlock::WantedHeight(float width)
{
    // With endless height only the width can make the text shrink.
    const float size = FitSize({width, std::numeric_limits<float>::infinity()});
    return std::ceil(static_cast<float>(_runs.size()) * (_look.Font->Above() + _look.Font->Below()) * size);
}

void TextBlock::Arrange(const glm::vec2& box)
{
    // The size must be set before the other steps, which measure with it.
    _size = FitSize(box);
    if (_look.Cuts)
        CutLines(box);
    Place(box);
}

// Leaves out what has no room, and marks the line where that is.
void TextBlock::CutLines(const glm::vec2& box)
{
    // Counts whole lines but keeps at least one, however low the box. At size 20 with 1.2 per
    // line, a box 75 high gives floor(76 / 24) = 3.
    const size_t most = static_cast<size_t>(std::max(1.0f, std::floor((box.y + 1) / LineHeight())));
    if (_runs.size() > most) {
        _runs.resize(most);
        // The last line kept gets the mark even if it is narrow enough, because text is missing
        // behind it.
        _runs.back().Cut = true;
    }
    std::vector<ShapedGlyph> mark;
    for (Run& run : _runs) {
        if (!run.Cut && run.Width * _size <= box.x + kTolerance)
            continue;
        if (mark.empty())
            _look.Font->Shape(std::u32string_view(&kEllipsis, 1), 0, mark);
        run.Cut = true;
        // Summed anew because Width leaves out the blanks at the end, while the loop below takes
        // glyphs off one by one, blanks included.
        float end = 0;
        for (uint32_t i = 0; i < run.Count; ++i)
            end += _shaped[run.First + i].Advance;
        const float room = (box.x + kTolerance) / _size - mark.front().Advance;
        // Blanks go even when there is room, so the mark stands right behind a word. If no glyph
        // is left, the mark stands alone. The run's character count stays, so the line still
        // covers what was cut.
        while (run.Count > 0
            && (end > room || IsBlank(_characters[_shaped[run.First + run.Count - 1].Character])))
            end -= _shaped[run.First + --run.Count].Advance;
        run.Width = end + mark.front().Advance;
    }
}

void TextBlock::Place(const glm::vec2& box)
{
    const glm::vec2 part = PartOf(_look.Align);
    const float line = LineHeight();
    const float height = line * static_cast<float>(_runs.size());
    // Heights grow upwards, so this is the first baseline and later ones are lower. With a box of
    // 100, two lines of 24, size 20 and 1 above, the top gives 52 + 48 - 20 = 80 and the bottom
    // 28.
    float baseline = (box.y - height) * part.y + height - _size * _look.Font->Above();
    _glyphs.clear();
    _lines.clear();
    for (const Run& run : _runs) {
        float x = (box.x - run.Width * _size) * part.x;
        _lines.push_back({run.Character, run.Characters, x, run.Width * _size, baseline});
        for (uint32_t i = run.First; i < run.First + run.Count; ++i) {
            const ShapedGlyph& shape = _shaped[i];
            // The offset shifts only the picture; `x` goes on by the advance alone.
            Glyph& glyph = _glyphs.emplace_back(Glyph{shape, glm::vec2(x, baseline) + shape.Offset * _size});
            if (!_colourOf.empty()) {
                glyph.Colour = _colourOf[shape.Character];
                glyph.Sprite = _spriteOf[shape.Character];
            }
            x += shape.Advance * _size;
        }
        if (run.Cut) {
            std::vector<ShapedGlyph> mark;
            // The mark takes the number of the last character shown, so PlaceOf puts the
            // characters cut behind it at its right end. It keeps the label's own colour.
            const uint32_t last = run.Count ? _shaped[run.First + run.Count - 1].Character : run.Character;
            _look.Font->Shape(std::u32string_view(&kEllipsis, 1), last, mark);
            _glyphs.push_back({mark.front(), {x, baseline}});
        }
        baseline -= line;
    }
}

glm::vec2 TextBlock::PlaceOf(uint32_t character) const
{
    // Searching from the end finds the last line that starts at or before the character; the end
    // of the text thus falls on the last line.
    const auto line = std::find_if(
        _lines.rbegin(), _lines.rend(), [&](const Line& candidate) { return candidate.First <= character; });
    if (line == _lines.rend())
        return {0, 0};
    float x = line->Left;
    for (const Glyph& glyph : _glyphs) {
        // Taking the offset off again gives the right end of the last glyph before the character.
        // A character inside a joined glyph is therefore placed behind the whole glyph.
        if (glyph.Shape.Character >= line->First && glyph.Shape.Character < character)
            x = glyph.Origin.x - glyph.Shape.Offset.x * _size + glyph.Shape.Advance * _size;
    }
    return {x, line->Baseline};
}

uint32_t TextBlock::CharacterAt(const glm::vec2& point) const
{
    // Needs an earlier Arrange, which places at least one line. Lines run downwards, so the last
    // one whose top is above the point wins; points above or below the text get the first or last
    // line.
    const Line* nearest = &_lines.front();
    for (const Line& line : _lines) {
        if (point.y < line.Baseline + _size * _look.Font->Above())
            nearest = &line;
    }
    const uint32_t end = nearest->First + nearest->Count;
    for (const Glyph& glyph : _glyphs) {
        // The middle of a glyph decides: left of it the gap before is nearer.
        if (glyph.Shape.Character >= nearest->First && glyph.Shape.Character < end
            && point.x < glyph.Origin.x + glyph.Shape.Advance * _size / 2)
            return glyph.Shape.Character;
    }
    // Behind a line break the next line begins, so the gap before it is returned. In "ab\ncd" a
    // point to the right of "b" gives 2, not 3.
    return end > nearest->First && _characters[end - 1] == '\n' ? end - 1 : end;
}

}
