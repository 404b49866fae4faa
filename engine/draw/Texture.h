#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Colour.h"
#include "engine/draw/GpuSlot.h"
#include "engine/draw/Version.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct Pixel {
    uint8_t R = 0, G = 0, B = 0, A = 0;
    bool operator==(const Pixel&) const = default;
};
Pixel ToPixel(const Colour& colour);

// A picture that can be drawn: its pixels are kept here, top row first, and reach the graphics card when
// drawn after a change. Works without a window.
class Texture {
public:
    Texture(int width, int height, Pixel fill = {});
    ~Texture();

    // Loads content/NAME.png. The texture is kept as long as anybody holds it.
    static Ref<Texture> Load(const std::string& name);
    static bool Exists(const std::string& name);
    static Ref<Texture> FromPng(
        std::string_view png); // or JPEG; empty when it is neither or over 8192 wide or high
    std::string ToPng() const;

    int Width() const { return _width; }
    int Height() const { return _height; }
    std::span<const Pixel> Pixels() const;
    // Returns the pixels for changing. The whole texture is then sent to the graphics card again.
    std::span<Pixel> Edit();
    // Copies a region, clipped to both.
    void Paste(const Texture& from, int fromX, int fromY, int width, int height, int x, int y);

    uint64_t Version() const { return _version; } // another one after each change

private:
    friend class TextureCard;

    int _width, _height;
    mutable std::vector<Pixel> _pixels;
    uint64_t _version = NewVersion();
    mutable GpuSlot _card;
    mutable std::function<void(std::span<Pixel>)> _fetch; // set when a camera has drawn into it
};

// A part of a texture with the borders that keep their size when it is stretched.
class Sprite {
public:
    Ref<engine::Texture> Texture;
    int X = 0, Y = 0, Width = 0, Height = 0; // pixels within the texture
    int Left = 0, Top = 0, Right = 0, Bottom = 0; // borders, in pixels
    float Scale = 1; // canvas units a pixel

    // Returns the icon of this name, or else content/NAME.png. Each has a texture of its own.
    static Ref<Sprite> Load(const std::string& name);
    static bool Exists(const std::string& name); // It decodes nothing.
};

}
