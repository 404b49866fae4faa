#pragma once

#include "engine/draw/GpuSlot.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Version.h"

#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <cstdint>
#include <vector>

namespace engine {

// Flat coloured and textured triangles, as interface, lines and overlays are made of them.
struct PaintVertex {
    glm::vec2 Position;
    glm::vec2 Texture; // from 0, 0 at the top left of the picture to 1, 1
    Pixel Colour{255, 255, 255, 255};
    Pixel Second{255, 255, 255, 255}; // used by Paint::TwoColours
};

enum class Paint : uint8_t {
    Picture, // texture times colour
    Glyph, // the texture's alpha is coverage, the colour fills it
    TwoColours, // the texture's red mixes from Colour to Second, its green darkens
    Grey, // the picture without its colours
    Glow, // the picture added to what is behind it
};

// A run of triangles that share everything but their vertices.
struct PaintBatch {
    Ref<engine::Texture> Texture; // empty: plain colour
    Paint How = Paint::Picture;
    uint32_t First = 0, Count = 0; // indices
    glm::vec4 Clip{-1e9f, -1e9f, 1e9f,
        1e9f}; // left, bottom, right, top in the list's own units; nothing outside is drawn
    float Alpha = 1;
};

struct PaintList {
    std::vector<PaintVertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<PaintBatch> Batches;
    uint64_t Version = NewVersion();
    mutable GpuSlot Card;

    void Clear()
    {
        Vertices.clear();
        Indices.clear();
        Batches.clear();
        Changed();
    }
    // Call it after each change: only then is the list drawn anew.
    void Changed() { Version = NewVersion(); }
};

// Something that is painted by the cameras which see its layer: canvases, lines, overlays. It is asked once a
// frame and camera, after layout; lower orders first, all of them after the solid world.
class Painted {
public:
    virtual ~Painted() = default;
    virtual const PaintList& Paint() = 0;
    virtual glm::mat4 PaintToWorld() const = 0;
    virtual int PaintOrder() const = 0;
    virtual const std::string& PaintLayer() const = 0;
    virtual bool IsPainted() const = 0; // active and visible
};

// Registered while it lives. The renderer walks All(); without a renderer nobody does.
class PaintedEntry {
public:
    explicit PaintedEntry(Painted& painted);
    ~PaintedEntry();
    PaintedEntry(const PaintedEntry&) = delete;
    PaintedEntry& operator=(const PaintedEntry&) = delete;

    static const std::vector<Painted*>& All();

private:
    Painted& _painted;
};

}
