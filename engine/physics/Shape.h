#pragma once

#include "engine/physics/FixedVector.h"

#include <optional>

namespace engine {

enum class ShapeKind : uint8_t {
    None,
    Circle,
    Box,
};

// What a body covers of the pitch, around its position.
struct Shape {
    ShapeKind Kind = ShapeKind::None;
    FixedVector2 HalfSize; // a circle has its radius in both

    static constexpr Shape Circle(Fixed radius) { return {ShapeKind::Circle, {radius, radius}}; }
    static constexpr Shape Box(Fixed width, Fixed height)
    {
        return {ShapeKind::Box, {width / 2, height / 2}};
    }
};

struct PlacedShape {
    Shape Outline;
    FixedVector2 Position;
    FixedRotation Rotation;
};

// How deep one shape lies in another. The normal points from the first to the second.
struct Overlap {
    Fixed Depth;
    FixedVector2 Normal;
};

// The half size of the upright rectangle around the shape.
FixedVector2 Extent(const PlacedShape& shape);

bool Contains(const PlacedShape& shape, FixedVector2 point);

// Nothing when the two only touch.
std::optional<Overlap> FindOverlap(const PlacedShape& a, const PlacedShape& b);

// Returns whether FindOverlap would find one, without working out how deep it is.
bool Overlaps(const PlacedShape& a, const PlacedShape& b);

// How far a ray of the given unit direction gets before it enters the shape, grown by `margin`. A shape that
// holds the start is not hit: whoever stands inside can leave.
std::optional<Fixed> CastRay(
    const PlacedShape& shape, FixedVector2 from, FixedVector2 direction, Fixed length, Fixed margin = 0);

}
