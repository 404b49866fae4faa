#pragma once

#include "engine/draw/Texture.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <unordered_map>

namespace engine {

// Glyphs and the simple shapes of the interface, drawn once and kept side by side in one texture whose alpha
// says how much of a pixel is covered: most of a screen is then one batch.
class CoverageAtlas {
public:
    struct Place {
        int X = 0, Y = 0, Width = 0, Height = 0; // pixels
        int Left = 0, Top = 0; // of a glyph, as in GlyphPicture
    };

    static CoverageAtlas& Get();

    Place Glyph(FaceId face, uint32_t index, float pixels, float x); // x: where it will stand, in pixels
    // Round pictures to be stretched from their middle: a disc, or a ring with a width. A soft one fades out
    // over so many pixels, half of them within the radius.
    Place Disc(int radius, int ring = 0, int soft = 0);
    Place Full(); // covered all over

    const Ref<engine::Texture>& Texture() const { return _texture; }
    glm::vec2 At(float x, float y) const { return glm::vec2(x, y) * _scale; } // pixels as texture coordinates

    // Grows when the texture was full and began anew: all that was drawn with it must be drawn again.
    uint32_t Generation() const { return _generation; }

private:
    CoverageAtlas();
    Place* Room(int width, int height, uint64_t key);
    void Begin(int height);

    Ref<engine::Texture> _texture;
    glm::vec2 _scale{1};
    uint32_t _generation = 0;
    int _x = 0, _y = 0, _rowHeight = 0;
    std::unordered_map<uint64_t, Place> _places;
};

}
