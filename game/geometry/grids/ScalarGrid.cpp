/*
 * Reads a field of numbers between the cell centres, from the four values and two weights of one
 * probe. Values are blended across first and then down; SampleSmart changes the weights
 * beforehand.
 */
#include "geometry/grids/ScalarGrid.h"

#include "geometry/CgMath.h"

namespace geometry {

using CgMath::Lerp;

float ScalarGrid::Sample(Vector2D pt, SamplingMethod mode) const
{
    if (mode == SamplingMethod::SmartLerp)
        return SampleSmart(pt, 1);
    return mode == SamplingMethod::Lerp ? SampleLerp(pt) : Sample(pt);
}

float ScalarGrid::SampleLerp(Vector2D point) const
{
    const Probe probe = SampleProbe(point);
    return Lerp(Lerp(probe.TopLeft, probe.TopRight, probe.U),
        Lerp(probe.BottomLeft, probe.BottomRight, probe.U), probe.V);
}

float ScalarGrid::SampleSmart(Vector2D point, float threshold) const
{
    const auto sharpened = [&](float weight, float difference) {
        if (std::abs(difference) <= Spacing())
            return weight;
        // With the spacing 0.5 and the threshold 1, a difference of 0.75 gives a pull of 0.5, so
        // the weight 0.2 moves halfway to 0 and becomes 0.1.
        const float pull = CgMath::Linstep(Spacing(), std::max(Spacing(), threshold), std::abs(difference));
        return Lerp(weight, std::nearbyint(weight), pull);
    };
    const Probe probe = SampleProbe(point);
    const float u = sharpened(probe.U,
        (probe.TopRight - probe.TopLeft) * (1 - probe.V) + (probe.BottomRight - probe.BottomLeft) * probe.V);
    const float top = Lerp(probe.TopLeft, probe.TopRight, u);
    const float bottom = Lerp(probe.BottomLeft, probe.BottomRight, u);
    // The weight down depends on the step between the two blended rows, so the weight across must
    // be settled first.
    return Lerp(top, bottom, sharpened(probe.V, bottom - top));
}

}
