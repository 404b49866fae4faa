#include "engine/canvas/Painter.h"

#include <array>
#include <cmath>
#include <numbers>

namespace engine {

void Painter::Ready(const Brush& brush, uint32_t indices)
{
    const uint32_t first = static_cast<uint32_t>(_list.Indices.size());
    if (_list.Batches.empty() || _list.Batches.back().How != brush.How
        || !(_list.Batches.back().Texture == brush.Texture))
        _list.Batches.push_back({brush.Texture, brush.How, first, 0});
    _list.Batches.back().Count += indices;
}

void Painter::Quad(const Brush& brush, Box box, Box texture)
{
    const Box seen = box.Within(_limit);
    if (seen.IsEmpty())
        return;
    if (!(seen == box)) {
        const glm::vec2 a = (seen.Corner() - box.Corner()) / box.Size();
        const glm::vec2 b = (glm::vec2(seen.Right, seen.Top) - box.Corner()) / box.Size();
        texture = {texture.Left + a.x * texture.Width(), texture.Bottom + a.y * texture.Height(),
            texture.Left + b.x * texture.Width(), texture.Bottom + b.y * texture.Height()};
        box = seen;
    }
    Ready(brush, 6);
    const uint32_t first = static_cast<uint32_t>(_list.Vertices.size());
    const Pixel colour = brush.Colour, second = brush.Second;
    const std::array<PaintVertex, 4> corners{{
        {{box.Left, box.Bottom}, {texture.Left, texture.Bottom}, colour, second},
        {{box.Right, box.Bottom}, {texture.Right, texture.Bottom}, colour, second},
        {{box.Right, box.Top}, {texture.Right, texture.Top}, colour, second},
        {{box.Left, box.Top}, {texture.Left, texture.Top}, colour, second},
    }};
    _list.Vertices.insert(_list.Vertices.end(), corners.begin(), corners.end());
    const std::array<uint32_t, 6> indices{first, first + 1, first + 2, first, first + 2, first + 3};
    _list.Indices.insert(_list.Indices.end(), indices.begin(), indices.end());
}

void Painter::Slices(
    const Brush& brush, const Box& box, const Box& pixels, const Edges& borders, float scale, bool isHollow)
{
    const glm::vec2 texel = {1.0f / static_cast<float>(brush.Texture->Width()),
        1.0f / static_cast<float>(brush.Texture->Height())};
    // Borders shrink together when the box is smaller than both.
    const float across = std::min(1.0f, box.Width() / std::max(borders.Sum().x * scale, 1e-6f));
    const float along = std::min(1.0f, box.Height() / std::max(borders.Sum().y * scale, 1e-6f));
    const std::array x{box.Left, box.Left + borders.Left * scale * across,
        box.Right - borders.Right * scale * across, box.Right};
    const std::array y{box.Bottom, box.Bottom + borders.Bottom * scale * along,
        box.Top - borders.Top * scale * along, box.Top};
    const std::array u{pixels.Left, pixels.Left + borders.Left, pixels.Right - borders.Right, pixels.Right};
    const std::array v{pixels.Bottom, pixels.Bottom - borders.Bottom, pixels.Top + borders.Top, pixels.Top};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            if (isHollow && row == 1 && column == 1)
                continue;
            Box part{u[column] * texel.x, v[row] * texel.y, u[column + 1] * texel.x, v[row + 1] * texel.y};
            // What is one pixel wide is read in its middle: no neighbour shines in.
            if (u[column + 1] - u[column] <= 1)
                part.Left = part.Right = (u[column] + u[column + 1]) / 2 * texel.x;
            if (v[row] - v[row + 1] <= 1)
                part.Bottom = part.Top = (v[row] + v[row + 1]) / 2 * texel.y;
            Quad(brush, {x[column], y[row], x[column + 1], y[row + 1]}, part);
        }
    }
}

void Painter::Fill(const Box& box, const Colour& colour)
{
    CoverageAtlas& atlas = CoverageAtlas::Get();
    const CoverageAtlas::Place place = atlas.Full();
    const glm::vec2 middle = atlas.At(static_cast<float>(place.X) + 1.5f, static_cast<float>(place.Y) + 1.5f);
    Quad({atlas.Texture(), Paint::Glyph, ToPixel(colour)}, box, {middle.x, middle.y, middle.x, middle.y});
}

void Painter::Rounded(const Box& box, float radius, const Colour& colour, float line)
{
    radius = std::min({radius, box.Width() / 2, box.Height() / 2});
    const int pixels = static_cast<int>(std::lround(radius * _pixels));
    if (pixels < 1 && line <= 0) {
        Fill(box, colour);
        return;
    }
    CoverageAtlas& atlas = CoverageAtlas::Get();
    const int ring = line > 0 ? std::max(1, static_cast<int>(std::lround(line * _pixels))) : 0;
    const CoverageAtlas::Place place = atlas.Disc(std::max(pixels, ring), ring);
    const float border = static_cast<float>(place.Width / 2);
    const float left = static_cast<float>(place.X), top = static_cast<float>(place.Y);
    const float side = static_cast<float>(place.Width);
    Slices({atlas.Texture(), Paint::Glyph, ToPixel(colour)}, box, {left, top + side, left + side, top},
        {border, border, border, border}, 1 / _pixels, ring > 0);
}

void Painter::Shadow(const Box& box, float radius, float soft, const Colour& colour)
{
    CoverageAtlas& atlas = CoverageAtlas::Get();
    radius = std::max(std::min({radius, box.Width() / 2, box.Height() / 2}), soft / 2);
    const int pixels = static_cast<int>(std::lround(radius * _pixels));
    const CoverageAtlas::Place place = atlas.Disc(pixels, 0, static_cast<int>(std::lround(soft * _pixels)));
    const float border = static_cast<float>(place.Width / 2);
    const float left = static_cast<float>(place.X), top = static_cast<float>(place.Y);
    const float side = static_cast<float>(place.Width);
    Slices({atlas.Texture(), Paint::Glyph, ToPixel(colour)}, box.Grown(soft / 2),
        {left, top + side, left + side, top}, {border, border, border, border}, 1 / _pixels, false);
}

void Painter::Picture(
    const Sprite& sprite, const Box& box, const Colour& colour, Paint how, const Colour& second)
{
    const float left = static_cast<float>(sprite.X), top = static_cast<float>(sprite.Y);
    const Box pixels{
        left, top + static_cast<float>(sprite.Height), left + static_cast<float>(sprite.Width), top};
    const Brush brush{sprite.Texture, how, ToPixel(colour), ToPixel(second)};
    if (sprite.Left || sprite.Top || sprite.Right || sprite.Bottom) {
        Slices(brush, box, pixels,
            {static_cast<float>(sprite.Left), static_cast<float>(sprite.Top),
                static_cast<float>(sprite.Right), static_cast<float>(sprite.Bottom)},
            sprite.Scale, false);
        return;
    }
    const float width = static_cast<float>(sprite.Texture->Width());
    const float height = static_cast<float>(sprite.Texture->Height());
    Quad(
        brush, box, {pixels.Left / width, pixels.Bottom / height, pixels.Right / width, pixels.Top / height});
}

void Painter::Clock(
    const Sprite* sprite, const Box& box, float part, const Colour& colour, Paint how, const Colour& second)
{
    if (part <= 0 || box.IsEmpty())
        return;
    Ref<engine::Texture> texture;
    Box pixels;
    if (sprite) {
        texture = sprite->Texture;
        const float left = static_cast<float>(sprite->X), top = static_cast<float>(sprite->Y);
        pixels = {
            left, top + static_cast<float>(sprite->Height), left + static_cast<float>(sprite->Width), top};
    } else {
        const int radius = static_cast<int>(std::lround(std::min(box.Width(), box.Height()) * _pixels / 2));
        const CoverageAtlas::Place place = CoverageAtlas::Get().Disc(std::max(radius, 1));
        texture = CoverageAtlas::Get().Texture();
        const float left = static_cast<float>(place.X), top = static_cast<float>(place.Y);
        pixels = {left, top + static_cast<float>(place.Height), left + static_cast<float>(place.Width), top};
        how = Paint::Glyph;
    }
    const Brush brush{texture, how, ToPixel(colour), ToPixel(second)};
    const glm::vec2 textureSize(texture->Width(), texture->Height());
    const uint32_t first = static_cast<uint32_t>(_list.Vertices.size());
    const auto add = [&](const glm::vec2& at) { // from -1 to 1
        const glm::vec2 t = at * 0.5f + 0.5f;
        _list.Vertices.push_back({box.Corner() + t * box.Size(),
            glm::vec2(pixels.Left + t.x * pixels.Width(), pixels.Bottom + t.y * pixels.Height())
                / textureSize,
            brush.Colour, brush.Second});
    };
    const auto edge = [](float turn) {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const glm::vec2 ray{std::sin(angle), std::cos(angle)};
        return ray / std::max(std::abs(ray.x), std::abs(ray.y));
    };
    add({0, 0});
    add({0, 1});
    uint32_t points = 1;
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f}) {
        if (corner < part) {
            add(edge(corner));
            ++points;
        }
    }
    add(edge(std::min(part, 1.0f)));
    Ready(brush, points * 3);
    for (uint32_t i = 1; i <= points; ++i)
        _list.Indices.insert(_list.Indices.end(), {first, first + i, first + i + 1});
}

void Painter::Text(const TextBlock& text, const glm::vec2& corner, const Colour& colour, size_t characters)
{
    const float unit = 1 / _pixels;
    const float pixels = text.Size() * _pixels;
    const Pixel plain = ToPixel(colour);
    for (const TextBlock::Glyph& glyph : text.Glyphs()) {
        if (glyph.Shape.Character >= characters)
            continue;
        const glm::vec2 origin = corner + glyph.Origin;
        if (glyph.Sprite >= 0) {
            const float side = glyph.Shape.Advance * text.Size();
            const Ref<Sprite>& sprite = text.Sprites()[glyph.Sprite];
            const float height =
                side * static_cast<float>(sprite->Height) / static_cast<float>(sprite->Width);
            const float bottom = origin.y + text.Size() * 0.36f - height / 2; // in the middle of capitals
            Picture(*sprite, Box::At({origin.x, bottom}, {side, height}), {1, 1, 1, colour.A});
            continue;
        }
        const float x = origin.x * _pixels, y = std::round(origin.y * _pixels);
        CoverageAtlas& atlas = CoverageAtlas::Get();
        const CoverageAtlas::Place place = atlas.Glyph(glyph.Shape.Face, glyph.Shape.Index, pixels, x);
        if (!place.Width)
            continue;
        const float left = (std::floor(x) + static_cast<float>(place.Left)) * unit;
        const float top = (y + static_cast<float>(place.Top)) * unit;
        const float width = static_cast<float>(place.Width), height = static_cast<float>(place.Height);
        const glm::vec2 a = atlas.At(static_cast<float>(place.X), static_cast<float>(place.Y));
        const glm::vec2 b =
            atlas.At(static_cast<float>(place.X) + width, static_cast<float>(place.Y) + height);
        Pixel tint = plain;
        if (glyph.Colour >= 0) {
            tint = ToPixel(text.Colours()[glyph.Colour]);
            tint.A = static_cast<uint8_t>(tint.A * plain.A / 255);
        }
        Quad({atlas.Texture(), Paint::Glyph, tint}, {left, top - height * unit, left + width * unit, top},
            {a.x, b.y, b.x, a.y});
    }
}

}
