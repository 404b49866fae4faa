#pragma once

#include "engine/base/Ref.h"

#include <glm/vec2.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

// An opened font file, known by its number for the whole run.
using FaceId = uint16_t;

// A glyph in the units of a font of size 1.
struct ShapedGlyph {
    FaceId Face = 0;
    uint32_t Index = 0; // within the face
    uint32_t Character = 0; // the first one it stands for
    float Advance = 0;
    glm::vec2 Offset{0};
};

// A typeface by the name under which the system knows it, with a style if it has one: "Inter:semibold".
// Characters that it lacks come from other fonts of the system, those made for the current language first.
class Font {
public:
    static Ref<Font> Load(const std::string& name);
    static bool Exists(const std::string& name);
    // "ja", "pt-br": the language that the texts are in.
    static void SetLanguage(const std::string& code);

    // Return the room above and below the baseline at size 1, divided so that capitals are centred.
    float Above() const { return _above; }
    float Below() const { return _below; }

    // Adds the glyphs of a piece of text, which is shaped as a whole. Characters count from `first`.
    void Shape(std::u32string_view piece, uint32_t first, std::vector<ShapedGlyph>& glyphs);

private:
    struct PieceHash {
        using is_transparent = void;
        size_t operator()(std::u32string_view text) const { return std::hash<std::u32string_view>()(text); }
    };

    void ShapeRun(FaceId face, std::u32string_view piece, size_t first, size_t count,
        std::vector<ShapedGlyph>& glyphs) const;
    FaceId FaceFor(char32_t character);

    std::string _name;
    FaceId _face = 0;
    float _above = 1, _below = 0.2f;
    uint32_t _language = 0; // the turn of SetLanguage that the kept things belong to
    std::vector<std::pair<std::string, int>> _others; // files that can help out, best first
    bool _othersKnown = false;
    std::unordered_map<char32_t, FaceId> _helpers;
    std::unordered_map<std::u32string, std::vector<ShapedGlyph>, PieceHash, std::equal_to<>> _pieces;
};

// A glyph's picture: how much of each pixel it covers.
struct GlyphPicture {
    int Width = 0, Height = 0;
    int Left = 0, Top = 0; // of its upper left pixel, from the origin on the baseline; up is positive
    std::vector<uint8_t> Coverage;
};
// `shift` moves it to the right by a part of a pixel.
GlyphPicture DrawGlyph(FaceId face, uint32_t index, float pixels, float shift);

}
