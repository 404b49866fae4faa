#pragma once

#include "geometry/grids/Grid.h"

namespace geometry {

// A field of numbers, such as heights, that can be read between the centres of its cells.
class ScalarGrid final : public Grid<float> {
public:
    enum class SamplingMethod { Direct, Lerp, SmartLerp }; // SmartLerp has the threshold 1.

    using Grid::Grid;
    using Grid::Sample;

    float Sample(Vector2D pt, SamplingMethod mode) const;
    float SampleLerp(Vector2D point) const;
    // Blends as SampleLerp does, but keeps steps sharp. Where neighbours differ by more than the spacing it
    // leans towards the nearer one, and from the threshold on it takes that one alone.
    float SampleSmart(Vector2D point, float threshold) const;
};

}
