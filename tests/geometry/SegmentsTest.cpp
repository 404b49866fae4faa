/*
 * Pins the conventions of vectors, angles, ramps, segments and rectangles where more than one
 * answer would be plausible. Y grows downwards throughout, which decides what counts as right, top
 * and bottom. Void values carry NaN through calculations, so they are tested with IsVoid() or
 * isnan(), not by equality. The tables for segments and rectangles put several questions to the
 * same pair of shapes, since touching shapes are answered differently from one method to the next.
 */
#include "geometry/Angle.h"
#include "geometry/CgMath.h"
#include "geometry/Rectangle2D.h"

#include <gtest/gtest.h>

#include <cmath>

namespace geometry {

TEST(Vector2D, KeepsLengthAndAngleApart)
{
    Vector2D v{0, 3};
    v.SetPolarAngleRadian(0);
    EXPECT_EQ(v, (Vector2D{3, 0}));
    EXPECT_FLOAT_EQ(v.PolarAngleRadian(), Angle::PI); // the getter is half a turn ahead
    v.SetLengthSquared(16);
    EXPECT_EQ(v, (Vector2D{4, 0}));
    // Halves go to the even neighbour, so 2.5 becomes 2 and -3.5 becomes -4.
    EXPECT_EQ((Vector2D{2.5f, -3.5f}.Rounded()), (Vector2D{2, -4}));
    EXPECT_EQ((Vector2D{3, 4}.Clamped(2.5f)), (Vector2D{1.5f, 2}));
    // A vector without length has no direction, so Normalized() gives a void one, but Sized()
    // gives zero back.
    EXPECT_TRUE(Vector2D::Zero.Normalized().IsVoid());
    EXPECT_EQ(Vector2D::Zero.Sized(5), Vector2D::Zero);
    EXPECT_EQ((Vector2D{3, -4}.Reflected({0, 1})), (Vector2D{3, 4}));
    // The second argument scales the part along the normal that is thrown back, and 0 leaves the
    // pure slide.
    EXPECT_EQ((Vector2D{3, -4}.Reflected({0, 1}, 0)), (Vector2D{3, 0}));
    // The comparison holds both ways for unequal vectors, so it must not be used to tell them
    // apart.
    EXPECT_TRUE(Vector2D::Right <= Vector2D::Up && Vector2D::Up <= Vector2D::Right);
    EXPECT_EQ((Vector2D{1, 2.5f}.ToString()), "(1 2.5)");
}

TEST(Angle, WrapsAroundTheTurn)
{
    EXPECT_NEAR(Angle::NormalizeRad(3 * Angle::PI), -Angle::PI, 1e-5);
    // The half turn comes out negative, so the range is -180 up to but without 180.
    // NormalizeDeg2() counts from 0 instead.
    EXPECT_EQ(Angle::NormalizeDeg(540), -180);
    EXPECT_EQ(Angle::NormalizeDeg2(-90), 270);
    EXPECT_FALSE(Angle::IsEnclosedRad(0.5f, 0.5f, 1));
    EXPECT_EQ(Angle::ConeAngleRadian(Vector2D::Zero, Vector2D::Down), 0);
    EXPECT_FLOAT_EQ(Angle::ConeAngleDegree(Vector2D::Zero, Vector2D::Down), -90);
}

TEST(CgMath, RampsClampAndLetNaNThrough)
{
    EXPECT_EQ(CgMath::Clamp(5, 3, 1.0f), 3);
    // Equal edges divide 0 by 0 on the edge itself, which is NaN and passes through the clamp.
    // Just above the edge, the infinite quotient clamps to 1.
    EXPECT_TRUE(std::isnan(CgMath::Linstep(2, 2, 2.0f)));
    EXPECT_EQ(CgMath::Linstep(2, 2, 2.5f), 1);
    EXPECT_TRUE(std::isnan(CgMath::Saturate(Vector2D::Void.X)));
    EXPECT_EQ(CgMath::Normalize(-10.0f, 0, 360), 350);
    // The smooth curve is not clamped: 3 * 4 - 2 * 8 = -4 at 2.0, times 10.
    EXPECT_EQ(CgMath::Smerp(0, 10, 2.0), -40);
    EXPECT_EQ(CgMath::Towards(0, -2, 5.0f), -2);
    EXPECT_EQ(CgMath::Towards(Vector2D::Zero, {6, 8}, 5), (Vector2D{3, 4}));
    // The speed rises from 0 to 1, holds until 3 and falls until 4, and the result is the share of
    // the area covered. The whole is 0.5 + 2 + 0.5 = 3, so at 1 it is 0.5 / 3 and at 2 it is 1.5 /
    // 3.
    EXPECT_FLOAT_EQ(CgMath::LinstepInOut(0, 1, 3, 4, 1.0f), 1 / 6.0f);
    EXPECT_FLOAT_EQ(CgMath::LinstepInOut(0, 1, 3, 4, 2.0f), 0.5f);
    EXPECT_FLOAT_EQ(CgMath::LinstepInOut(0, 1, 3, 4, 4.0f), 1);
    EXPECT_EQ(CgMath::NextSmaller(-1), std::nextafter(-1.0f, -2.0f));
    // Elements of different sign have no common one, which gives 0.
    EXPECT_EQ(CgMath::Sign(std::vector{2, -5}), 0);
    const Vector2D turned = CgMath::LerpDirection({2, 0}, {0, 5}, 0.5f);
    // The direction turns halfway to 45 degrees while the length stays that of the first vector,
    // 2.
    EXPECT_NEAR(turned.Distance(Vector2D{1, 1} * std::sqrt(2.0f)), 0, 1e-6);
    EXPECT_THROW(CgMath::Sign(Vector2D::Void), engine::ArgumentError);
}

TEST(LineSegment2D, TellsHowItMeetsAnother)
{
    const LineSegment2D line(0, 0, 10, 0);
    const struct {
        const char* name;
        LineSegment2D other;
        bool crosses;
        int relation;
        float distance, distanceSquared;
    } cases[] = {
        {"across", {5, -5, 5, 5}, true, 15, 0, 0},
        {"from the end", {10, 0, 10, 5}, false, 2 | 4, 0, 0},
        {"over the end", {13, -4, 13, 4}, false, 0, 3, 9},
        {"parallel, far along", {20, 3, 30, 3}, false, 0, -3, 9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(line.IsIntersecting(c.other), c.crosses);
        EXPECT_EQ(static_cast<int>(line.GetRelation(c.other, 0.001f)), c.relation);
        EXPECT_FLOAT_EQ(line.Distance(c.other), c.distance);
        EXPECT_FLOAT_EQ(line.DistanceSquared(c.other), c.distanceSquared);
    }
    EXPECT_EQ(line.GetSide({5, 1}), Side::Right);
    // The side refers to the endless line, so a point beyond the end is still colinear.
    // SnapDelta() respects the ends and leads to (10, 0).
    EXPECT_EQ(line.GetSide({20, 0}), Side::Colinear);
    EXPECT_EQ(line.SnapDelta({15, 4}), (Vector2D{-5, -4}));
}

TEST(Rectangle2D, DescribesWhatLiesAround)
{
    const Rectangle2D box(0, 0, 10, 10);
    const struct {
        Rectangle2D other;
        RectRelation relation;
        bool overlaps;
    } rects[] = {
        {{10, 10, 5, 5}, RectRelation::RECT_OUTSIDE_BOTTOM_RIGHT, true},
        {{2, 2, 3, 3}, RectRelation::RECT_INSIDE, true},
        {{0, 2, 3, 3}, RectRelation::RECT_INTERSECTS, true},
        {{-1, -1, 12, 12}, RectRelation::RECT_AROUND, true},
        {{12, -8, 2, 2}, RectRelation::RECT_OUTSIDE_TOP_RIGHT, false},
    };
    for (const auto& c : rects) {
        SCOPED_TRACE(c.other.ToString());
        EXPECT_EQ(box.DescribeRelation(c.other), c.relation);
        EXPECT_EQ(box.Overlaps(c.other), c.overlaps);
    }

    const struct {
        LineSegment2D line;
        LineRelation relation;
        LineSegment2D clipped;
    } lines[] = {
        {{2, 2, 8, 8}, LineRelation::LINE_INSIDE, {2, 2, 8, 8}},
        {{-5, 5, 15, 5}, LineRelation::LINE_INTERSECTS, {0, 5, 10, 5}},
        {{-5, 20, 15, 20}, LineRelation::LINE_OUTSIDE, LineSegment2D::Void},
    };
    for (const auto& c : lines) {
        SCOPED_TRACE(c.line.ToString());
        EXPECT_EQ(box.DescribeRelation(c.line), c.relation);
        // Comparing text also works for NaN coordinates, which do not equal even themselves.
        EXPECT_EQ(box.Clip(c.line).ToString(), c.clipped.ToString());
    }
}

TEST(Rectangle2D, GrowsShrinksAndCuts)
{
    Rectangle2D box(1, 1, 2, 2);
    box.ExpandToGrid(4);
    EXPECT_EQ(box, Rectangle2D(0, 0, 4, 4));
    box = Rectangle2D(1, 1, 10, 10);
    // The edges 1 and 11 move inwards to the multiples 4 and 8, whereas expanding moves them
    // outwards.
    box.ShrinkToGrid(4);
    EXPECT_EQ(box, Rectangle2D(4, 4, 4, 4));
    // The right edge stays at 8, so the width grows from 4 to 6.
    box.SetLeft(2);
    EXPECT_EQ(box, Rectangle2D(2, 4, 6, 4));
    EXPECT_EQ(Rectangle2D(0, 0, 10, 10).Intersection({5, 5, 10, 10}), Rectangle2D(5, 5, 5, 5));
    EXPECT_EQ(Rectangle2D(0, 0, 10, 10).Intersection({20, 20, 1, 1}), Rectangle2D::Zero);
    EXPECT_TRUE((Rectangle2D::Zero + Rectangle2D::Void).TopLeft().IsVoid());
    // The nearest corner is (10, 10), which leaves 3 * 3 + 4 * 4.
    EXPECT_EQ(Rectangle2D(0, 0, 10, 10).DistanceSquared({13, 14}), 25);
    // All corners lie straight to the left: the quick test cannot tell them apart from the line.
    EXPECT_TRUE(Rectangle2D(0, 0, 1, 1).Overlaps(LineSegment2D(10, -100, 10, 100)));
    // The corners have x + y of at most 2 and the line has 10, so all of them lie on one side of
    // it.
    EXPECT_FALSE(Rectangle2D(0, 0, 1, 1).Overlaps(LineSegment2D(0, 10, 10, 0)));
}

}
