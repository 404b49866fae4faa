/*
 * Reads a field of vectors between the cell centres. One probe feeds two blends, of the vectors
 * and of their lengths, and the sampling methods combine these or reshape the length through
 * Stepped.
 */
#include "geometry/grids/VectorGrid.h"

#include "geometry/CgMath.h"

namespace geometry {
namespace {

template <class Value>
Value Bilinear(Value topLeft, Value topRight, Value bottomLeft, Value bottomRight, float u, float v)
{
    // The four weights add up to 1: for u 0.25 and v 0.5 they are 0.375, 0.125, 0.375 and 0.125.
    return (1 - u) * (1 - v) * topLeft + u * (1 - v) * topRight + (1 - u) * v * bottomLeft
        + u * v * bottomRight;
}

float Stepped(float length, float edge0, float edge1)
{
    return length == edge1 ? 1 : CgMath::Linstep(edge0, edge1, length);
}

}

Vector2D VectorGrid::Blended(const Probe& probe)
{
    return Bilinear(probe.TopLeft, probe.TopRight, probe.BottomLeft, probe.BottomRight, probe.U, probe.V);
}

float VectorGrid::BlendedLength(const Probe& probe)
{
    return Bilinear(probe.TopLeft.Length(), probe.TopRight.Length(), probe.BottomLeft.Length(),
        probe.BottomRight.Length(), probe.U, probe.V);
}

Vector2D VectorGrid::SampleBlerp(Vector2D point) const { return Blended(SampleProbe(point)); }

float VectorGrid::SampleLength(Vector2D point) const { return BlendedLength(SampleProbe(point)); }

Vector2D VectorGrid::SampleSmooth(Vector2D point) const
{
    const Probe probe = SampleProbe(point);
    // Vectors that differ in direction shorten when blended: halfway between (1, 0) and (0, 1)
    // lies a vector of length 0.71, which gets the length 1 back here.
    return Blended(probe).Sized(BlendedLength(probe));
}

Vector2D VectorGrid::SampleLinStepped(Vector2D point, float edge0, float edge1) const
{
    const Vector2D nearest = Sample(point);
    return nearest.Sized(Stepped(nearest.Length(), edge0, edge1));
}

Vector2D VectorGrid::SampleSmoothStepped(Vector2D point, float edge0, float edge1) const
{
    const Probe probe = SampleProbe(point);
    return Blended(probe).Sized(Stepped(BlendedLength(probe), edge0, edge1));
}

}
