/*
 * Carries out the rectangle's geometry on a stored top left corner and size; the right and bottom
 * edges are computed from these whenever they are read. Methods that move X or Y while an opposite
 * edge must hold therefore depend on the order of their assignments. Questions about a line take
 * one of two paths: the quick overlap test and the distance estimate work from the corner deltas,
 * while the relation and the clipped line both come from ClipRange.
 */
#include "geometry/Rectangle2D.h"

#include "geometry/CgMath.h"
#include "world/Rectangle2D.h"

#include <fmt/format.h>

#include <bit>
#include <cmath>

namespace geometry {

using CgMath::Max;
using CgMath::Min;

Rectangle2D::Rectangle2D(const world::Rectangle2D& cells)
    : Rectangle2D(static_cast<float>(cells.X), static_cast<float>(cells.Y), static_cast<float>(cells.Width),
        static_cast<float>(cells.Height))
{
}

Rectangle2D Rectangle2D::FromPoints(Vector2D p1, Vector2D p2) { return FromPoints(p1.X, p1.Y, p2.X, p2.Y); }

Rectangle2D Rectangle2D::FromPoints(float x1, float y1, float x2, float y2)
{
    // The points may be any two opposite corners, and the size never comes out negative: (5, 1)
    // and (2, 3) give x 2, y 1, width 3, height 2.
    return {Min(x1, x2), Min(y1, y2), std::abs(x1 - x2), std::abs(y1 - y2)};
}

Rectangle2D Rectangle2D::FromCenterRadius(Vector2D center, float radius)
{
    return {center.X - radius, center.Y - radius, radius + radius, radius + radius};
}

void Rectangle2D::SetLeft(float value)
{
    // The width must be worked out while X still holds the old edge. With X 2 and Width 5, a new
    // left of 4 gives 7 - 4 = 3, and the right edge stays at 7.
    Width = X + Width - value;
    X = value;
}

void Rectangle2D::SetTop(float value)
{
    Height = Y + Height - value;
    Y = value;
}

void Rectangle2D::SetTopLeft(Vector2D value)
{
    SetLeft(value.X);
    SetTop(value.Y);
}

void Rectangle2D::SetTopRight(Vector2D value)
{
    SetRight(value.X);
    SetTop(value.Y);
}

void Rectangle2D::SetBottomRight(Vector2D value)
{
    SetRight(value.X);
    SetBottom(value.Y);
}

void Rectangle2D::SetBottomLeft(Vector2D value)
{
    SetLeft(value.X);
    SetBottom(value.Y);
}

bool Rectangle2D::Contains(Vector2D v) const
{
    return X <= v.X && v.X <= Right() && Y <= v.Y && v.Y <= Bottom();
}

bool Rectangle2D::Contains(const Rectangle2D& rect) const
{
    return rect.X >= X && rect.Y >= Y && rect.Right() <= Right() && rect.Bottom() <= Bottom();
}

std::array<Vector2D, 4> Rectangle2D::CornerDeltas(const LineSegment2D& line) const
{
    return {line.SnapDelta(TopLeft()), line.SnapDelta(TopRight()), line.SnapDelta(BottomLeft()),
        line.SnapDelta(BottomRight())};
}

// Only corners that all lie diagonally to one side of the line keep the two apart.
bool Rectangle2D::Overlaps(const LineSegment2D& line) const
{
    const auto deltas = CornerDeltas(line);
    const int x = CgMath::Sign(deltas | std::views::transform(&Vector2D::X));
    const int y = CgMath::Sign(deltas | std::views::transform(&Vector2D::Y));
    return x == 0 || y == 0;
}

RectRelation Rectangle2D::DescribeRelation(const Rectangle2D& rect) const
{
    // Each side adds its own bit, so a rectangle above and to the left gives 1 + 2 = 3, which is
    // RECT_OUTSIDE_TOP_LEFT.
    const int outside = (rect.Right() <= X ? 1 : 0) + (rect.Bottom() <= Y ? 2 : 0)
        + (Right() <= rect.X ? 4 : 0) + (Bottom() <= rect.Y ? 8 : 0);
    if (outside != 0)
        return RectRelation(outside);
    // All four comparisons are strict: an inner rectangle that shares an edge with this one only
    // intersects it.
    if (rect.X > X && rect.Y > Y && rect.Right() < Right() && rect.Bottom() < Bottom())
        return RectRelation::RECT_INSIDE;
    // Equal rectangles end here as RECT_AROUND, since Contains accepts shared edges.
    return rect.Contains(*this) ? RectRelation::RECT_AROUND : RectRelation::RECT_INTERSECTS;
}

// The stretch of the line inside, as shares of its length; false when it stays outside.
bool Rectangle2D::ClipRange(const LineSegment2D& line, float& from, float& to) const
{
    const Vector2D d = line.StartToEnd();
    // For the left, right, top and bottom edge in turn, p tells how fast the line runs outward
    // across the edge and q how far inside it the line starts. For x from 0 to 10 and a level line
    // from x -5 to 15, p is -20 and 20, q is -5 and 15, and the shares become 0.25 and 0.75.
    const float p[] = {-d.X, d.X, -d.Y, d.Y};
    const float q[] = {line.Start.X - X, Right() - line.Start.X, line.Start.Y - Y, Bottom() - line.Start.Y};
    from = 0;
    to = 1;
    for (int i = 0; i < 4; ++i) {
        // A line parallel to an edge and beyond it can never come in. This test also decides for a
        // line of no length, whose p values are all zero.
        if (p[i] == 0 && q[i] < 0)
            return false;
        // A negative p means the line enters across this edge, so the latest entry counts; a
        // positive p means it leaves, and the earliest exit counts.
        if (p[i] < 0)
            from = Max(from, q[i] / p[i]);
        if (p[i] > 0)
            to = Min(to, q[i] / p[i]);
        // Equal shares pass, so a line that touches the rectangle in one point is not outside.
        if (from > to)
            return false;
    }
    return true;
}

LineRelation Rectangle2D::DescribeRelation(const LineSegment2D& line) const
{
    float from, to;
    if (!ClipRange(line, from, to))
        return LineRelation::LINE_OUTSIDE;
    return to < 1 || from > 0 ? LineRelation::LINE_INTERSECTS : LineRelation::LINE_INSIDE;
}

LineSegment2D Rectangle2D::Clip(const LineSegment2D& line) const
{
    float from, to;
    if (!ClipRange(line, from, to))
        return LineSegment2D::Void;
    // An end that was not cut is copied, not sampled, and so keeps its exact coordinates.
    return {from > 0 ? line.Sample(from) : line.Start, to < 1 ? line.Sample(to) : line.End};
}

Rectangle2D Rectangle2D::Union(const Rectangle2D& rect) const
{
    // A rectangle without size still counts as a place: a union with Zero stretches to the origin.
    return FromPoints(
        Min(X, rect.X), Min(Y, rect.Y), Max(Right(), rect.Right()), Max(Bottom(), rect.Bottom()));
}

Rectangle2D Rectangle2D::Intersection(const Rectangle2D& rect) const
{
    // Rectangles that merely touch overlap, so they give a strip or point of no width or height at
    // the shared edge instead of Zero.
    return Overlaps(rect) ? FromPoints(Snapped(rect.TopLeft()), Snapped(rect.BottomRight())) : Zero;
}

Vector2D Rectangle2D::Snapped(Vector2D v) const
{
    return {Max(X, Min(Right(), v.X)), Max(Y, Min(Bottom(), v.Y))};
}

Vector2D Rectangle2D::InRectSpace(Vector2D v) const
{
    // With X 10 and Width 20, a v.X of 15 gives 5, and one of 50 is held at 20.
    return {Max(0, Min(Width, v.X - X)), Max(0, Min(Height, v.Y - Y))};
}

void Rectangle2D::Constrain(float left, float top, float right, float bottom)
{
    // For x from 0 to 5 and bounds from 10 to 20, the left edge moves to 10 while the right stays
    // at 5, which leaves a width of -5.
    SetLeft(Max(left, X));
    SetTop(Max(top, Y));
    SetRight(Min(right, Right()));
    SetBottom(Min(bottom, Bottom()));
}

void Rectangle2D::Expand(float left, float top, float right, float bottom)
{
    X -= left;
    Y -= top;
    // X has already moved by left, so the width needs both margins for the right edge to move out
    // by its own.
    Width += left + right;
    Height += top + bottom;
}

Rectangle2D Rectangle2D::Expanded(float left, float top, float right, float bottom) const
{
    Rectangle2D grown = *this;
    grown.Expand(left, top, right, bottom);
    return grown;
}

void Rectangle2D::ExpandToGrid(float spacing)
{
    // The far edges are read before X and Y change, because Right and Bottom depend on them. With
    // spacing 8, x from 5 to 15 becomes 0 to 16.
    const float right = std::ceil(Right() / spacing) * spacing;
    const float bottom = std::ceil(Bottom() / spacing) * spacing;
    X = std::floor(X / spacing) * spacing;
    Y = std::floor(Y / spacing) * spacing;
    SetRight(right);
    SetBottom(bottom);
}

void Rectangle2D::ShrinkToGrid(float spacing)
{
    // A rectangle that spans no whole cell ends with a negative size: with spacing 8, x from 1 to
    // 7 gives a left of 8 and a right of 0.
    const float right = std::floor(Right() / spacing) * spacing;
    const float bottom = std::floor(Bottom() / spacing) * spacing;
    X = std::ceil(X / spacing) * spacing;
    Y = std::ceil(Y / spacing) * spacing;
    SetRight(right);
    SetBottom(bottom);
}

float Rectangle2D::Distance(Vector2D v) const { return std::sqrt(DistanceSquared(v)); }

float Rectangle2D::DistanceSquared(Vector2D v) const
{
    // At most one side is positive, and between the edges the result is 0. For x from 0 to 10, a
    // point at 13 gives 3.
    const float dx = Max(X - v.X, Max(v.X - X - Width, 0.0f));
    const float dy = Max(Y - v.Y, Max(v.Y - Y - Height, 0.0f));
    return dx * dx + dy * dy;
}

float Rectangle2D::Distance(const LineSegment2D& line) const { return std::sqrt(DistanceSquared(line)); }

float Rectangle2D::DistanceSquared(const LineSegment2D& line) const
{
    const auto gap = [](const auto& deltas) {
        const float min = Min(deltas);
        const float max = Max(deltas);
        // Opposite signs mean that corners lie on both sides of the line, so this axis adds
        // nothing; otherwise the nearest corner counts, as 2 does for deltas from 2 to 5.
        return min * max < 0 ? 0 : Min(std::abs(min), std::abs(max));
    };
    const auto deltas = CornerDeltas(line);
    const float dx = gap(deltas | std::views::transform(&Vector2D::X));
    const float dy = gap(deltas | std::views::transform(&Vector2D::Y));
    return dx * dx + dy * dy;
}

int Rectangle2D::GetHashCode() const
{
    unsigned hash = 17;
    // Taking the bits of each float keeps fractions in the hash, and unsigned arithmetic may wrap
    // without harm.
    for (const float field : {X, Y, Width, Height})
        hash = hash * 23 + std::bit_cast<unsigned>(field);
    return static_cast<int>(hash);
}

std::string Rectangle2D::ToString() const
{
    return fmt::format("(x={}, y={}, width={}, height={})", X, Y, Width, Height);
}

}
