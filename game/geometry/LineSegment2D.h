#pragma once

#include "geometry/Vector2D.h"

namespace geometry {

// Where a point lies when one walks along a segment on the screen.
enum class Side { Left = -1, Colinear = 0, Right = 1 };

// How two segments touch; the values are flags.
enum class Relation {
    NoConnection = 0,
    StartConnects = 1,
    EndConnects = 2,
    OtherStartConnects = 4,
    OtherEndConnects = 8,
    Intersection = 15,
};

// A straight line between two points, such as a barricade that nobody may cross.
struct LineSegment2D {
    Vector2D Start;
    Vector2D End;

    static const LineSegment2D Zero, Void;

    constexpr LineSegment2D() = default;
    constexpr LineSegment2D(Vector2D startPoint, Vector2D endPoint)
        : Start(startPoint)
        , End(endPoint)
    {
    }
    constexpr LineSegment2D(float x, float y, float x2, float y2)
        : Start{x, y}
        , End{x2, y2}
    {
    }

    bool operator==(const LineSegment2D&) const = default;
    bool IsVoid() const { return Start.IsVoid() || End.IsVoid(); }

    Vector2D StartToEnd() const { return End - Start; }
    Vector2D EndToStart() const { return Start - End; }
    Vector2D Center() const { return (Start + End) * 0.5f; }
    Vector2D Direction() const { return StartToEnd().SafeNormalized(); }
    float Length() const { return StartToEnd().Length(); }
    float LengthSquared() const { return StartToEnd().LengthSquared(); }
    void SetStartToEnd(Vector2D value) { End = Start + value; }
    void SetEndToStart(Vector2D value) { Start = End - value; }
    void SetCenter(Vector2D value);

    LineSegment2D Translated(float x, float y) const;
    Vector2D Sample(float ratio) const { return Start + StartToEnd() * ratio; }

    Side GetSide(Vector2D pt) const;
    bool IsIntersecting(const LineSegment2D& other) const; // touching ends do not count
    // The tolerance grows with both lengths.
    bool IsParallel(const LineSegment2D& other, float tolerance) const;

    // Where the two lines cross, as a share of this segment; not finite for parallel lines.
    float GetIntersectionRatio(const LineSegment2D& other) const;
    float GetIntersectionRatio(Vector2D start, Vector2D dir) const;
    Vector2D Intersect(const LineSegment2D& other) const { return Sample(GetIntersectionRatio(other)); }
    Relation GetRelation(const LineSegment2D& other, float tolerance) const;

    float GetSnapRatio(Vector2D v) const;
    Vector2D Snapped(Vector2D v) const; // the nearest point of the segment
    Vector2D SnapDelta(Vector2D v) const { return Snapped(v) - v; }
    float Distance(Vector2D v) const { return SnapDelta(v).Length(); }
    float DistanceSquared(Vector2D v) const { return SnapDelta(v).LengthSquared(); }

    // Of parallel segments: the signed offset of the other's line, wherever the two lie on their lines.
    float Distance(const LineSegment2D& other) const;
    float DistanceSquared(const LineSegment2D& other) const;

    int GetHashCode() const { return Start.GetHashCode() ^ End.GetHashCode(); }
    std::string ToString() const;
};

inline constexpr LineSegment2D LineSegment2D::Zero{};
inline constexpr LineSegment2D LineSegment2D::Void{Vector2D::Void, Vector2D::Void};

}
