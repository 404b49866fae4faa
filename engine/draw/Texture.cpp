#include "engine/draw/Texture.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/draw/AssetCache.h"
#include "engine/draw/Jpeg.h"
#include "engine/draw/TextureCensus.h"

#include <algorithm>
#include <cstring>
#include <utility>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb_image.h>
#include <stb_image_write.h>
#pragma GCC diagnostic pop

namespace engine {

Pixel ToPixel(const Colour& colour)
{
    const auto byte = [](float part) {
        return static_cast<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return {byte(colour.R), byte(colour.G), byte(colour.B), byte(colour.A)};
}
namespace {

constexpr int kLargest = 8192;

void Append(void* text, void* bytes, int size)
{
    static_cast<std::string*>(text)->append(static_cast<const char*>(bytes), static_cast<size_t>(size));
}

}

Texture::Texture(int width, int height, Pixel fill)
    : _width(width)
    , _height(height)
{
    if (width < 1 || height < 1 || width > kLargest || height > kLargest)
        throw ArgumentError("a texture is 1 to 8192 pixels wide and high");
    _pixels.assign(static_cast<size_t>(width) * static_cast<size_t>(height), fill);
    TextureCensus()[this] = {};
}

Texture::~Texture() { TextureCensus().erase(this); }

std::map<const Texture*, TextureNote>& TextureCensus()
{
    static auto& all = *new std::map<const Texture*, TextureNote>; // It must outlive the textures in statics.
    return all;
}

std::span<const Pixel> Texture::Pixels() const
{
    if (const auto fetch = std::exchange(_fetch, nullptr))
        fetch(_pixels);
    return _pixels;
}

std::span<Pixel> Texture::Edit()
{
    Pixels();
    _version = NewVersion();
    return _pixels;
}

void Texture::Paste(const Texture& from, int fromX, int fromY, int width, int height, int x, int y)
{
    const int skipX = std::max({0, -fromX, -x}), skipY = std::max({0, -fromY, -y});
    fromX += skipX, x += skipX, width -= skipX;
    fromY += skipY, y += skipY, height -= skipY;
    width = std::min({width, from._width - fromX, _width - x});
    height = std::min({height, from._height - fromY, _height - y});
    if (width <= 0 || height <= 0)
        return;
    const std::span<const Pixel> source = from.Pixels();
    const std::span<Pixel> target = Edit();
    for (int row = 0; row < height; ++row) {
        std::memmove(&target[static_cast<size_t>(y + row) * _width + x],
            &source[static_cast<size_t>(fromY + row) * from._width + fromX], width * sizeof(Pixel));
    }
}

Ref<Texture> Texture::FromPng(std::string_view png)
{
    const auto* bytes = reinterpret_cast<const stbi_uc*>(png.data());
    const int size = static_cast<int>(std::min<size_t>(png.size(), INT32_MAX));
    int width = 0, height = 0, channels = 0;
    if (!stbi_info_from_memory(bytes, size, &width, &height, &channels) || width > kLargest
        || height > kLargest)
        return {};
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
        stbi_load_from_memory(bytes, size, &width, &height, &channels, 4), &stbi_image_free);
    if (!pixels)
        return {};
    const Ref<Texture> texture = MakeRef<Texture>(width, height);
    std::memcpy(texture->_pixels.data(), pixels.get(), texture->_pixels.size() * sizeof(Pixel));
    return texture;
}

std::string Texture::ToPng() const
{
    std::string png;
    stbi_write_png_to_func(Append, &png, _width, _height, 4, Pixels().data(), _width * 4);
    return png;
}

std::string ToJpeg(const Texture& picture)
{
    constexpr int kQuality = 75;
    std::string jpeg;
    stbi_write_jpg_to_func(
        Append, &jpeg, picture.Width(), picture.Height(), 4, picture.Pixels().data(), kQuality);
    return jpeg;
}

bool Texture::Exists(const std::string& name) { return content::Exists(name + ".png"); }

Ref<Texture> Texture::Load(const std::string& name)
{
    static AssetCache<Texture> textures;
    return textures.Get(name, [&] {
        const std::optional<std::string> bytes = content::Read(name + ".png");
        const Ref<Texture> texture = bytes ? FromPng(*bytes) : Ref<Texture>();
        if (texture)
            TextureCensus()[texture.Get()].Name = name;
        return texture;
    });
}

}
