/*
 * Works out how circles and turned boxes overlap, where a ray enters them, how far they extend and
 * whether they hold a point, all in fixed-point numbers. The public functions choose a helper by
 * the kinds of shape and keep no state. Questions between a box and a circle or ray are turned
 * into the frame of the box, where its sides are level, and normals are turned back afterwards.
 * Two boxes are compared along the directions of their sides instead.
 */
#include "engine/physics/Shape.h"

namespace engine {
namespace {

// No part of the limit may be negative, since std::clamp needs its bounds in order.
FixedVector2 Clamped(FixedVector2 point, FixedVector2 limit)
{
    return {std::clamp(point.X, -limit.X, limit.X), std::clamp(point.Y, -limit.Y, limit.Y)};
}

std::optional<Overlap> BetweenCircles(FixedVector2 apart, Fixed reach)
{
    // Equality counts as merely touching. Squares are compared first, so the root is taken only
    // for a real overlap.
    if (ExactSquare(apart) >= ExactSquare(reach))
        return {};
    const Fixed distance = Length(apart);
    // Two centres in one place give no direction, so up is chosen instead of dividing by zero.
    return Overlap{reach - distance, distance == 0 ? FixedVector2{0, 1} : apart / distance};
}

// The normal points from the box to the circle.
std::optional<Overlap> BetweenBoxAndCircle(const PlacedShape& box, const PlacedShape& circle)
{
    const FixedVector2 half = box.Outline.HalfSize;
    const Fixed radius = circle.Outline.HalfSize.X;
    const FixedVector2 center = box.Rotation.ToLocal(circle.Position - box.Position);
    const FixedVector2 nearest = Clamped(center, half);
    std::optional<Overlap> overlap;
    // With the centre outside, the nearest point of the box acts as a circle of radius 0.
    if (nearest != center) {
        overlap = BetweenCircles(center - nearest, radius);
    } else {
        // With the centre inside, the way out leads through the closest side. For half sizes 4 and
        // 2, a centre at (3, 0) and radius 1, the side is 1 away and the end 2, so the depth is 1
        // + 1 = 2 along X.
        const Fixed toSide = half.X - Abs(center.X), toEnd = half.Y - Abs(center.Y);
        if (toSide < toEnd)
            overlap = {toSide + radius, {center.X < 0 ? -1 : 1, 0}};
        else
            overlap = {toEnd + radius, {0, center.Y < 0 ? -1 : 1}};
    }
    if (overlap)
        overlap->Normal = box.Rotation.ToWorld(overlap->Normal);
    return overlap;
}

// How far a box reaches to either side along a unit vector.
Fixed Reach(const PlacedShape& box, FixedVector2 axis)
{
    // Each half side adds its share along the axis; the absolute values pick the farthest corner.
    return Abs(Dot(box.Rotation.Right(), axis)) * box.Outline.HalfSize.X
        + Abs(Dot(box.Rotation.Forward(), axis)) * box.Outline.HalfSize.Y;
}

// Two boxes are apart when the direction of one of their sides separates them.
std::optional<Overlap> BetweenBoxes(const PlacedShape& a, const PlacedShape& b)
{
    const FixedVector2 apart = b.Position - a.Position;
    std::optional<Overlap> least;
    for (const FixedVector2 axis :
        {a.Rotation.Right(), a.Rotation.Forward(), b.Rotation.Right(), b.Rotation.Forward()}) {
        const Fixed distance = Dot(apart, axis);
        const Fixed depth = Reach(a, axis) + Reach(b, axis) - Abs(distance);
        if (depth <= 0)
            return {};
        // The least depth is the shortest way apart. Two level boxes with half sizes of 1 and
        // centres (1.5, 0.5) apart overlap by 0.5 along X and 1.5 along Y, so X wins. The sign is
        // set so that the normal points from a to b.
        if (!least || depth < least->Depth)
            least = {depth, distance < 0 ? -axis : axis};
    }
    return least;
}

// The centre is given relative to the start of the ray, and the direction has to be of length 1.
std::optional<Fixed> CastRayAtCircle(FixedVector2 center, FixedVector2 direction, Fixed length, Fixed radius)
{
    const Fixed aside = Cross(direction, center);
    if (Abs(aside) >= radius)
        return {};
    // The root of a difference of raw squares is a raw value again, hence FromRaw. With radius 5
    // and the centre 3 aside, half the chord is 4; a centre 10 along the ray is then entered at 6.
    const auto halfChord = static_cast<int64_t>(SquareRoot(ExactSquare(radius) - ExactSquare(aside)));
    const Fixed distance = Dot(direction, center) - Fixed::FromRaw(halfChord);
    // A negative distance means that the ray starts inside the circle or beyond it.
    if (distance < 0 || distance > length)
        return {};
    return distance;
}

std::optional<Fixed> CastRayAtBox(
    FixedVector2 half, FixedVector2 from, FixedVector2 direction, Fixed length, Fixed margin)
{
    // Enter is the last side crossed on the way in, leave the first on the way out. Leave starts
    // at the length, so a box beyond the end of the ray fails the same test as one that is missed.
    // Enter stays negative when the start lies inside.
    Fixed enter = -1, leave = length;
    for (const auto axis : {&FixedVector2::X, &FixedVector2::Y}) {
        const Fixed side = half.*axis + margin, start = from.*axis, speed = direction.*axis;
        // A ray along these sides never crosses them, so it either runs between them or misses;
        // this also avoids dividing by zero.
        if (speed == 0) {
            if (Abs(start) >= side)
                return {};
            continue;
        }
        const Fixed near = speed > 0 ? -side : side;
        enter = std::max(enter, (near - start) / speed);
        leave = std::min(leave, (-near - start) / speed);
    }
    if (enter < 0 || enter > leave)
        return {};
    // The margin is round at the corners.
    const FixedVector2 hit = from + direction * enter;
    const FixedVector2 corner = Clamped(hit, half);
    // A hit beyond both half sizes lies in the square corner of the grown box, where only the
    // circle around the real corner counts.
    if (margin > 0 && hit.X != corner.X && hit.Y != corner.Y)
        return CastRayAtCircle(corner - from, direction, length, margin);
    return enter;
}

}

FixedVector2 Extent(const PlacedShape& shape)
{
    if (shape.Outline.Kind != ShapeKind::Box)
        return shape.Outline.HalfSize;
    // A box with half sizes 2 and 1 turned by 90 degrees has sine 1 and cosine 0, which gives (1,
    // 2).
    const Fixed sine = Abs(shape.Rotation.Sin), cosine = Abs(shape.Rotation.Cos);
    const FixedVector2 half = shape.Outline.HalfSize;
    return {cosine * half.X + sine * half.Y, sine * half.X + cosine * half.Y};
}

bool Contains(const PlacedShape& shape, FixedVector2 point)
{
    const FixedVector2 half = shape.Outline.HalfSize;
    switch (shape.Outline.Kind) {
    case ShapeKind::None:
        break;
    case ShapeKind::Circle:
        // The border belongs to the shape here, unlike in FindOverlap.
        return ExactSquare(point - shape.Position) <= ExactSquare(half.X);
    case ShapeKind::Box: {
        const FixedVector2 local = shape.Rotation.ToLocal(point - shape.Position);
        return Abs(local.X) <= half.X && Abs(local.Y) <= half.Y;
    }
    }
    return false;
}

std::optional<Overlap> FindOverlap(const PlacedShape& a, const PlacedShape& b)
{
    const bool roundA = a.Outline.Kind == ShapeKind::Circle, roundB = b.Outline.Kind == ShapeKind::Circle;
    if (roundA && roundB)
        return BetweenCircles(b.Position - a.Position, a.Outline.HalfSize.X + b.Outline.HalfSize.X);
    if (roundB)
        return BetweenBoxAndCircle(a, b);
    if (!roundA)
        return BetweenBoxes(a, b);
    // The helper wants the box first, so its normal points from b to a and has to be reversed.
    std::optional<Overlap> overlap = BetweenBoxAndCircle(b, a);
    if (overlap)
        overlap->Normal = -overlap->Normal;
    return overlap;
}

bool Overlaps(const PlacedShape& a, const PlacedShape& b)
{
    // Two circles need no root; for the other kinds the full search is used.
    if (a.Outline.Kind == ShapeKind::Circle && b.Outline.Kind == ShapeKind::Circle)
        return ExactSquare(b.Position - a.Position)
            < ExactSquare(a.Outline.HalfSize.X + b.Outline.HalfSize.X);
    return FindOverlap(a, b).has_value();
}

std::optional<Fixed> CastRay(
    const PlacedShape& shape, FixedVector2 from, FixedVector2 direction, Fixed length, Fixed margin)
{
    const FixedVector2 toShape = shape.Position - from;
    switch (shape.Outline.Kind) {
    case ShapeKind::None:
        break;
    case ShapeKind::Circle:
        return CastRayAtCircle(toShape, direction, length, shape.Outline.HalfSize.X + margin);
    case ShapeKind::Box:
        // Turning the ray into the frame of the box keeps lengths, so the distance found there
        // holds in the world too.
        return CastRayAtBox(shape.Outline.HalfSize, shape.Rotation.ToLocal(-toShape),
            shape.Rotation.ToLocal(direction), length, margin);
    }
    return {};
}

}
