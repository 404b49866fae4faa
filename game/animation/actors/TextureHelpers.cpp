/*
 * Lays one texture over another and makes scaled copies of textures. Combine changes the
 * background in place, while both scalers leave their source alone and return a new texture. The
 * scalers share Scaled, which walks the target's pixels and asks a sampling function for the
 * colour at the matching place in the source. At and Mix do the reading and blending of single
 * pixels.
 */
#include "animation/actors/TextureHelpers.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <algorithm>
#include <cmath>

namespace animation {
namespace {

using engine::Pixel;
using engine::Texture;

// The error text in Scaled spells this limit out and has to change with it.
constexpr int kLargest = 8192;

// A share of 0 gives the first pixel and 1 the second. Results are rounded, not cut off: a quarter
// of the way from 10 to 20 is 12.5, which becomes 13.
Pixel Mix(Pixel from, Pixel to, float share)
{
    const auto mix = [share](float a, float b) {
        return static_cast<uint8_t>(std::lround(std::lerp(a, b, share)));
    };
    return {mix(from.R, to.R), mix(from.G, to.G), mix(from.B, to.B), mix(from.A, to.A)};
}

// A place beyond the right or the lower edge reads that edge.
Pixel At(const Texture& texture, int x, int y)
{
    // Only the far edges are clamped, so callers must not ask for a negative place.
    return texture
        .Pixels()[std::min(y, texture.Height() - 1) * texture.Width() + std::min(x, texture.Width() - 1)];
}

// The sample is asked for places in the source's pixels.
template <class Sample>
engine::Ref<Texture> Scaled(const Texture& source, int width, int height, Sample sample)
{
    if (std::min(width, height) < 1 || std::max(width, height) > kLargest)
        throw engine::ArgumentError("a texture is from 1 to 8192 pixels wide and high");
    const auto scaled = engine::MakeRef<Texture>(width, height);
    const std::span<Pixel> pixels = scaled->Edit();
    for (int y = 0; y < height; ++y) {
        // The division is done in double to keep the fraction that blending needs. From 2 pixels
        // to 4, the columns ask for 0, 0.5, 1 and 1.5.
        for (int x = 0; x < width; ++x)
            pixels[y * width + x] = sample(static_cast<double>(x * source.Width()) / width,
                static_cast<double>(y * source.Height()) / height);
    }
    return scaled;
}

}

Texture& TextureCombine::Combine(
    Texture& background, const Texture& overlay, glm::vec2 overlayOffset, Alpha alpha)
{
    // The clamp keeps the sums below small even for a huge offset. At either limit the overlay
    // lies just outside the background, and the loops do nothing.
    const int left = std::clamp(engine::ToInt32(overlayOffset.x), -overlay.Width(), background.Width());
    const int top = std::clamp(engine::ToInt32(overlayOffset.y), -overlay.Height(), background.Height());
    const std::span<Pixel> pixels = background.Edit();
    // The loops cover only the overlap. With a background 10 wide and an overlay 4 wide at 8, x
    // runs over 8 and 9 and reads the overlay's columns 0 and 1.
    for (int y = std::max(top, 0); y < std::min(top + overlay.Height(), background.Height()); ++y) {
        for (int x = std::max(left, 0); x < std::min(left + overlay.Width(), background.Width()); ++x) {
            const Pixel above = At(overlay, x - left, y - top);
            Pixel& below = pixels[y * background.Width() + x];
            // The share belongs to the background: an overlay alpha of 51 gives 0.8, so red 200
            // over red 100 becomes 120. The alpha channel is mixed in the same way.
            below = alpha == Alpha::Merge ? Mix(above, below, 1 - above.A / 255.f) : above;
        }
    }
    return background;
}

engine::Ref<Texture> TextureScale::ScaleBilinear(const Texture& source, int targetWidth, int targetHeight)
{
    // Blends two neighbours in the row, does the same one row down, and then blends both results
    // by the fraction of the height. At the right and lower edges the neighbour is the edge pixel
    // itself.
    return Scaled(source, targetWidth, targetHeight, [&](double across, double down) {
        const int x = static_cast<int>(across), y = static_cast<int>(down);
        const auto row = [&](int at) {
            return Mix(At(source, x, at), At(source, x + 1, at), static_cast<float>(across - x));
        };
        return Mix(row(y), row(y + 1), static_cast<float>(down - y));
    });
}

engine::Ref<Texture> TextureScale::ScalePoint(const Texture& source, int targetWidth, int targetHeight)
{
    // Cutting off the fraction repeats or skips whole pixels without blending: from 2 columns to
    // 4, the source columns read are 0, 0, 1 and 1.
    return Scaled(source, targetWidth, targetHeight, [&](double across, double down) {
        return At(source, static_cast<int>(across), static_cast<int>(down));
    });
}

}
