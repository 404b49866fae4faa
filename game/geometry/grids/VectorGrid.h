#pragma once

#include "geometry/grids/Grid.h"

namespace geometry {

// A field of vectors, such as a flow, that can be read between the centres of its cells. Where a vector has
// no direction, giving it another length leaves it zero.
class VectorGrid final : public Grid<Vector2D> {
public:
    using Grid::Grid;

    Vector2D SampleBlerp(Vector2D point) const;
    float SampleLength(Vector2D point) const; // Blends the lengths, which do not cancel each other.
    Vector2D SampleNormalized(Vector2D point) const { return SampleBlerp(point).SafeNormalized(); }
    Vector2D SampleSmooth(Vector2D point) const; // Returns the blended direction with the blended length.

    // These map the lengths from edge0 to edge1 onto 0 to 1: the first of Sample, the second of SampleSmooth.
    // A length that equals both edges becomes 1.
    Vector2D SampleLinStepped(Vector2D point, float edge0, float edge1) const;
    Vector2D SampleSmoothStepped(Vector2D point, float edge0, float edge1) const;

private:
    static Vector2D Blended(const Probe& probe);
    static float BlendedLength(const Probe& probe);
};

}
