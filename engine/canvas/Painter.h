#pragma once

#include "engine/base/Colour.h"
#include "engine/canvas/Box.h"
#include "engine/draw/Paint.h"
#include "engine/text/CoverageAtlas.h"
#include "engine/text/TextBlock.h"

namespace engine {

NAMED_ENUM(FillFrom, Left, Right, Bottom, Top, Clock)

// Draws the looks of the interface as triangles.
class Painter {
public:
    // `pixels` on the screen for each unit, for which glyphs and corners are made.
    Painter(PaintList& list, float pixels)
        : _list(list)
        , _pixels(pixels)
    {
    }

    float Pixels() const { return _pixels; }
    // Only this part of what follows is drawn.
    void LimitTo(const Box& limit) { _limit = limit; }

    void Fill(const Box& box, const Colour& colour);
    // `line` above 0 draws only the edge, so wide.
    void Rounded(const Box& box, float radius, const Colour& colour, float line = 0);
    void Shadow(const Box& box, float radius, float soft, const Colour& colour);
    void Picture(const Sprite& sprite, const Box& box, const Colour& colour, Paint how = Paint::Picture,
        const Colour& second = {});
    // A part of a turn, clockwise from the top. Without a sprite it is a disc.
    void Clock(const Sprite* sprite, const Box& box, float part, const Colour& colour,
        Paint how = Paint::Picture, const Colour& second = {});
    void Text(const TextBlock& text, const glm::vec2& corner, const Colour& colour, size_t characters);

private:
    struct Brush {
        const Ref<engine::Texture>& Texture;
        Paint How;
        Pixel Colour, Second;
    };

    void Quad(const Brush& brush, Box box, Box texture);
    // Corners keep their size, edges and middle are stretched.
    void Slices(const Brush& brush, const Box& box, const Box& pixels, const Edges& borders, float scale,
        bool isHollow);
    void Ready(const Brush& brush, uint32_t indices);

    PaintList& _list;
    float _pixels;
    Box _limit{-1e9f, -1e9f, 1e9f, 1e9f};
};

}
