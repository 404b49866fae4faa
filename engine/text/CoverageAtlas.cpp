/*
 * Packs pictures of glyphs and round shapes into one texture and draws a picture only when its key
 * is not known yet. Glyph, Disc and Full work alike: they look up a key and, on a miss, take room
 * and write alpha into it. When the texture is full, all places are forgotten and an empty one is
 * begun, so a place holds only as long as Generation stays the same.
 */
#include "engine/text/CoverageAtlas.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr int kWidth = 1024;
constexpr int kMostHeight = 4096;
constexpr int kGap = 1;

}

CoverageAtlas& CoverageAtlas::Get()
{
    static CoverageAtlas atlas;
    return atlas;
}

CoverageAtlas::CoverageAtlas() { Begin(512); }

void CoverageAtlas::Begin(int height)
{
    // White with no coverage: drawing a picture changes only the alpha.
    _texture = MakeRef<engine::Texture>(kWidth, height, Pixel{255, 255, 255, 0});
    _scale = {1.0f / kWidth, 1.0f / static_cast<float>(height)};
    _places.clear();
    _x = _y = _rowHeight = 0;
    ++_generation;
}

// Shelves from top to bottom, each as high as its highest picture.
CoverageAtlas::Place* CoverageAtlas::Room(int width, int height, uint64_t key)
{
    if (_x + width + kGap > kWidth) {
        _x = 0;
        _y += _rowHeight + kGap;
        _rowHeight = 0;
    }
    if (_y + height + kGap > _texture->Height()) {
        // The height doubles from 512 up to 4096. From then on a full texture is replaced by an
        // empty one of the same height. Old pictures are not copied but drawn again when next
        // asked for.
        Begin(std::min(_texture->Height() * 2, kMostHeight));
        if (width + kGap > kWidth || height + kGap > _texture->Height())
            return nullptr;
    }
    Place& place = _places[key] = {_x, _y, width, height};
    _x += width + kGap;
    _rowHeight = std::max(_rowHeight, height);
    // Points into the map, so it holds only until the next Begin. Callers hand out copies.
    return &place;
}

CoverageAtlas::Place CoverageAtlas::Glyph(FaceId face, uint32_t index, float pixels, float x)
{
    // Small ones are drawn at quarters of a pixel, so that the gaps between letters stay even.
    const int quarter = pixels < 40 ? static_cast<int>((x - std::floor(x)) * 4) : 0;
    // Sizes are told apart by sixteenths of a pixel: 12.5 becomes 200.
    const uint64_t size = static_cast<uint64_t>(std::lround(pixels * 16));
    // From the lowest bit: 2 bits for the quarter, 24 for the size, 20 for the glyph from bit 28,
    // and the face from bit 48. Bits 62 and 63 mark Full and Disc, so face numbers must stay below
    // 16384 to keep the keys apart.
    const uint64_t key =
        uint64_t{face} << 48 | uint64_t{index & 0xFFFFF} << 28 | (size & 0xFFFFFF) << 2 | quarter;
    const auto known = _places.find(key);
    if (known != _places.end())
        return known->second;
    const GlyphPicture picture = DrawGlyph(face, index, pixels, static_cast<float>(quarter) / 4);
    Place* const place = Room(picture.Width, picture.Height, key);
    if (!place)
        return {};
    // Written through the pointer, so that the kept place has them too when the glyph is next
    // asked for.
    place->Left = picture.Left;
    place->Top = picture.Top;
    // A glyph without ink, such as a space, still keeps its place and is not drawn again.
    if (picture.Coverage.empty())
        return *place;
    const std::span<Pixel> pixelsOfAll = _texture->Edit();
    for (int row = 0; row < picture.Height; ++row) {
        for (int column = 0; column < picture.Width; ++column) {
            pixelsOfAll[static_cast<size_t>(place->Y + row) * kWidth + place->X + column].A =
                picture.Coverage[static_cast<size_t>(row) * picture.Width + column];
        }
    }
    return *place;
}

CoverageAtlas::Place CoverageAtlas::Disc(int radius, int ring, int soft)
{
    const uint64_t key = uint64_t{1} << 63 | static_cast<uint64_t>(radius) << 40
        | static_cast<uint64_t>(ring) << 20 | static_cast<uint64_t>(soft);
    const auto known = _places.find(key);
    if (known != _places.end())
        return known->second;
    // One pixel more in the middle: the part that is stretched.
    const int reach = radius + soft / 2;
    // A radius of 8 with a softness of 4 reaches 10 pixels from the middle, which makes a side of
    // 21.
    const int side = 2 * reach + 1;
    Place* const place = Room(side, side, key);
    if (!place)
        return {};
    const std::span<Pixel> pixels = _texture->Edit();
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            // How far the pixel's middle lies outside the edge, as on the corner of a stretched shape.
            const float dx = std::max(std::abs(static_cast<float>(column - reach)) - 0.5f, 0.0f);
            const float dy = std::max(std::abs(static_cast<float>(row - reach)) - 0.5f, 0.0f);
            // Negative inside. On the middle row with radius 8, the pixel 8 from the middle gives
            // 7.5 - 8 = -0.5 and is fully covered, the next gives 0.5 and is empty.
            const float outside = std::sqrt(dx * dx + dy * dy) - static_cast<float>(radius);
            float covered = std::clamp(0.5f - outside, 0.0f, 1.0f);
            // A ring is the disc less a smaller one whose radius is shorter by `ring`.
            if (ring)
                covered -= std::clamp(0.5f - outside - static_cast<float>(ring), 0.0f, 1.0f);
            if (soft) {
                // Replaces the sharp edge: 1 at half the softness within the radius, 0.5 on it, 0
                // at half the softness outside, with a smooth curve between.
                const float t = std::clamp(0.5f - outside / static_cast<float>(soft), 0.0f, 1.0f);
                covered = t * t * (3 - 2 * t);
            }
            pixels[static_cast<size_t>(place->Y + row) * kWidth + place->X + column].A =
                static_cast<uint8_t>(std::lround(covered * 255));
        }
    }
    return *place;
}

CoverageAtlas::Place CoverageAtlas::Full()
{
    constexpr uint64_t kKey = uint64_t{1} << 62;
    const auto known = _places.find(kKey);
    if (known != _places.end())
        return known->second;
    // Nine pixels fit even into a texture just begun, so there is always room.
    Place* const place = Room(3, 3, kKey);
    const std::span<Pixel> pixels = _texture->Edit();
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column)
            pixels[static_cast<size_t>(place->Y + row) * kWidth + place->X + column].A = 255;
    }
    return *place;
}

}
