/*
 * Describes a rectangle by its top left corner and size, and names the answers it gives about
 * other rectangles and lines. Edges, corners and centre are derived on each call, so writing X or
 * Y directly moves the whole rectangle, while the edge setters resize it. The short overloads
 * forward to those that take four edges or margins. Nothing stops a size from turning negative, so
 * callers that shrink or constrain must check the result.
 */
#pragma once

#include "geometry/LineSegment2D.h"

#include <array>

namespace world {
// A declaration is enough here, since the cell rectangle is only taken by reference.
struct Rectangle2D;
}

namespace geometry {

// Where a rectangle lies as seen from another; the outside values join the flags left 1, top 2, right 4,
// bottom 8.
enum class RectRelation {
    // The negative values are no flags. Rule them out before testing bits, because -1 has every
    // bit set.
    RECT_AROUND = -2,
    RECT_INSIDE = -1,
    RECT_INTERSECTS = 0,
    RECT_OUTSIDE_LEFT = 1,
    RECT_OUTSIDE_TOP = 2,
    // The sums 5 and 10 have no name: with positive sizes, a rectangle cannot lie both left and
    // right, or both above and below.
    RECT_OUTSIDE_TOP_LEFT = 3,
    RECT_OUTSIDE_RIGHT = 4,
    RECT_OUTSIDE_TOP_RIGHT = 6,
    RECT_OUTSIDE_BOTTOM = 8,
    RECT_OUTSIDE_BOTTOM_LEFT = 9,
    RECT_OUTSIDE_BOTTOM_RIGHT = 12,
};

// LINE_INTERSECTS means that at least one end is cut off, while a line ending exactly on an edge
// can still be inside.
enum class LineRelation { LINE_INSIDE = -1, LINE_INTERSECTS = 0, LINE_OUTSIDE = 1 };

// An upright rectangle of floats; y points down, so Top is the smaller edge. Boxes of cells are
// world::Rectangle2D.
struct Rectangle2D {
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    // Void consists of NaN, so == is false even between two Voids; TopLeft().IsVoid() recognises
    // it.
    static const Rectangle2D Zero, Void;

    constexpr Rectangle2D() = default;
    constexpr Rectangle2D(float x, float y, float w, float h)
        : X(x)
        , Y(y)
        , Width(w)
        , Height(h)
    {
    }
    constexpr Rectangle2D(Vector2D topLeft, Vector2D size)
        : Rectangle2D(topLeft.X, topLeft.Y, size.X, size.Y)
    {
    }
    explicit Rectangle2D(const world::Rectangle2D& cells);
    static Rectangle2D FromPoints(Vector2D p1, Vector2D p2);
    static Rectangle2D FromPoints(float x1, float y1, float x2, float y2);
    static Rectangle2D FromCenterRadius(Vector2D center, float radius);

    // Compares the four fields exactly, without a tolerance for rounding.
    bool operator==(const Rectangle2D&) const = default;

    float Left() const { return X; }
    float Top() const { return Y; }
    float Right() const { return X + Width; }
    float Bottom() const { return Y + Height; }
    Vector2D TopLeft() const { return {Left(), Top()}; }
    Vector2D TopRight() const { return {Right(), Top()}; }
    Vector2D BottomRight() const { return {Right(), Bottom()}; }
    Vector2D BottomLeft() const { return {Left(), Bottom()}; }
    Vector2D Size() const { return {Width, Height}; }
    Vector2D Center() const { return {X + Width * 0.5f, Y + Height * 0.5f}; }
    // Two negative sizes give a positive area, so its sign does not reveal an inverted rectangle.
    float Area() const { return Width * Height; }
    float Perimeter() const { return (Width + Height) * 2; }

    // The opposite edge stays where it is.
    void SetLeft(float value);
    void SetTop(float value);
    // Only the size changes. Right() adds X back, so rounding can make it differ slightly from the
    // value set.
    void SetRight(float value) { Width = value - X; }
    void SetBottom(float value) { Height = value - Y; }
    void SetTopLeft(Vector2D value);
    void SetTopRight(Vector2D value);
    void SetBottomRight(Vector2D value);
    void SetBottomLeft(Vector2D value);

    // All edges belong to the rectangle: what only touches it is inside or overlaps.
    bool Contains(Vector2D v) const;
    bool Contains(float x, float y) const { return Contains(Vector2D{x, y}); }
    bool Contains(const Rectangle2D& rect) const;
    bool Overlaps(const Rectangle2D& rect) const
    {
        // The ranges must meet on both axes. Comparisons with NaN are false, so Void overlaps
        // nothing.
        return X <= rect.Right() && Y <= rect.Bottom() && Right() >= rect.X && Bottom() >= rect.Y;
    }
    bool Overlaps(const LineSegment2D& line) const; // a quick test that can say yes too often
    RectRelation DescribeRelation(const Rectangle2D& rect) const; // here touching counts as outside
    LineRelation DescribeRelation(const LineSegment2D& line) const;

    Rectangle2D Union(const Rectangle2D& rect) const;
    // The point joins as a rectangle of no size, so the result grows just far enough to reach it.
    Rectangle2D Union(Vector2D v) const { return Union(Rectangle2D(v, Vector2D::Zero)); }
    Rectangle2D Union(float x, float y) const { return Union(Vector2D{x, y}); }
    Rectangle2D Intersection(const Rectangle2D& rect) const;
    LineSegment2D Clip(const LineSegment2D& line) const; // the part inside, or Void
    Vector2D Snapped(Vector2D v) const; // the nearest point of the rectangle
    Vector2D InRectSpace(Vector2D v) const;

    // What lies outside the bounds altogether ends with a negative size.
    void Constrain(float left, float top, float right, float bottom);
    // Constrain takes the positions of edges, whereas Expand takes margins, though both have the
    // same four floats.
    void Constrain(const Rectangle2D& rect) { Constrain(rect.X, rect.Y, rect.Right(), rect.Bottom()); }
    // Negative margins shrink, and nothing stops at zero: a margin of -3 turns a width of 4 into
    // -2.
    void Expand(float left, float top, float right, float bottom);
    void Expand(float marginX, float marginY) { Expand(marginX, marginY, marginX, marginY); }
    void Expand(float margin) { Expand(margin, margin); }
    Rectangle2D Expanded(float left, float top, float right, float bottom) const;
    Rectangle2D Expanded(float marginX, float marginY) const
    {
        return Expanded(marginX, marginY, marginX, marginY);
    }
    Rectangle2D Expanded(float margin) const { return Expanded(margin, margin); }
    // Grid lines are multiples of spacing counted from the origin, not from this rectangle. The
    // spacing must be positive.
    void ExpandToGrid(float spacing);
    void ShrinkToGrid(float spacing);

    float Distance(Vector2D v) const;
    // Leaves out the square root, which is enough for comparing distances.
    float DistanceSquared(Vector2D v) const;
    float Distance(const LineSegment2D& line) const; // an estimate from the corners
    float DistanceSquared(const LineSegment2D& line) const;

    int GetHashCode() const;
    std::string ToString() const;

private:
    // The order of the corners carries no meaning, as callers reduce all four to a sign or to
    // their extremes.
    std::array<Vector2D, 4> CornerDeltas(const LineSegment2D& line) const;
    // Use from and to only after a true result; on false they may be partly narrowed.
    bool ClipRange(const LineSegment2D& line, float& from, float& to) const;
};

// Defined after the struct, because a constexpr object needs a complete type.
inline constexpr Rectangle2D Rectangle2D::Zero{};
inline constexpr Rectangle2D Rectangle2D::Void{Vector2D::Void, Vector2D::Void};

// Scaling works from the origin, so the position changes too: (2, 3, 4, 5) times 2 is (4, 6, 8,
// 10).
inline Rectangle2D operator*(const Rectangle2D& r, Vector2D v) { return {r.TopLeft() * v, r.Size() * v}; }
inline Rectangle2D operator*(const Rectangle2D& r, float s) { return {r.TopLeft() * s, r.Size() * s}; }
inline Rectangle2D operator/(const Rectangle2D& r, Vector2D v) { return {r.TopLeft() / v, r.Size() / v}; }
inline Rectangle2D operator/(const Rectangle2D& r, float s) { return {r.TopLeft() / s, r.Size() / s}; }
// Plus joins and does not shift; to move a rectangle, change X and Y.
inline Rectangle2D operator+(const Rectangle2D& r, Vector2D v) { return r.Union(v); }
inline Rectangle2D operator+(const Rectangle2D& a, const Rectangle2D& b) { return a.Union(b); }

}
