#include "geometry/LineSegment2D.h"

#include "geometry/CgMath.h"

#include <cmath>

namespace geometry {

void LineSegment2D::SetCenter(Vector2D value)
{
    const Vector2D shift = value - Center();
    Start = Start + shift;
    End = End + shift;
}

LineSegment2D LineSegment2D::Translated(float x, float y) const
{
    return {Start + Vector2D{x, y}, End + Vector2D{x, y}};
}

Side LineSegment2D::GetSide(Vector2D pt) const { return Side(CgMath::Sign(StartToEnd().Cross(pt - Start))); }

bool LineSegment2D::IsIntersecting(const LineSegment2D& other) const
{
    const auto separates = [](const LineSegment2D& line, const LineSegment2D& ends) {
        return static_cast<int>(line.GetSide(ends.Start)) * static_cast<int>(line.GetSide(ends.End)) == -1;
    };
    return separates(*this, other) && separates(other, *this);
}

bool LineSegment2D::IsParallel(const LineSegment2D& other, float tolerance) const
{
    return std::abs(StartToEnd().Cross(other.StartToEnd())) <= tolerance;
}

float LineSegment2D::GetIntersectionRatio(const LineSegment2D& other) const
{
    return GetIntersectionRatio(other.Start, other.StartToEnd());
}

float LineSegment2D::GetIntersectionRatio(Vector2D start, Vector2D dir) const
{
    return dir.Cross(Start - start) / StartToEnd().Cross(dir);
}

Relation LineSegment2D::GetRelation(const LineSegment2D& other, float tolerance) const
{
    const float here = GetIntersectionRatio(other);
    const float there = other.GetIntersectionRatio(*this);
    const auto within = [](float ratio) { return 0 <= ratio && ratio <= 1; };
    const auto inside = [&](float ratio) { return tolerance < ratio && ratio < 1 + tolerance; };
    int flags = 0;
    if (std::abs(here) < tolerance && within(there))
        flags |= static_cast<int>(Relation::StartConnects);
    if (std::abs(here - 1) < tolerance && within(there))
        flags |= static_cast<int>(Relation::EndConnects);
    if (std::abs(there) < tolerance && within(here))
        flags |= static_cast<int>(Relation::OtherStartConnects);
    if (std::abs(there - 1) < tolerance && within(here))
        flags |= static_cast<int>(Relation::OtherEndConnects);
    if (inside(here) && inside(there))
        flags |= static_cast<int>(Relation::Intersection);
    return Relation(flags);
}

float LineSegment2D::GetSnapRatio(Vector2D v) const
{
    return (v - Start).Dot(StartToEnd()) / LengthSquared();
}

Vector2D LineSegment2D::Snapped(Vector2D v) const { return Sample(CgMath::Saturate(GetSnapRatio(v))); }

float LineSegment2D::Distance(const LineSegment2D& other) const
{
    if (IsIntersecting(other))
        return 0;
    if (StartToEnd().Cross(other.StartToEnd()) == 0)
        return Direction().Cross(Start - other.Start);
    return std::sqrt(DistanceSquared(other));
}

float LineSegment2D::DistanceSquared(const LineSegment2D& other) const
{
    if (StartToEnd().Cross(other.StartToEnd()) == 0) {
        const float offset = Direction().Cross(Start - other.Start);
        return offset * offset;
    }
    const Vector2D here = Sample(CgMath::Saturate(GetIntersectionRatio(other)));
    const Vector2D there = other.Sample(CgMath::Saturate(other.GetIntersectionRatio(*this)));
    return CgMath::Min(other.DistanceSquared(here), DistanceSquared(there));
}

std::string LineSegment2D::ToString() const { return "(" + Start.ToString() + "->" + End.ToString() + ")"; }

}
