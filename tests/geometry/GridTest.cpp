/*
 * Checks the grids of geometry against cell lists worked out by plain integer arithmetic. Shape
 * describes a grid in whole lattice cells and turns cell numbers into points, so a test can name
 * the expected cell and ask the grid about a point inside it. Numbered() fills a grid with its own
 * indices, which makes a sampled value tell the cell it came from. The reference orders come from
 * RingsByNestedLoops() and SortedAsASpiral(), while the later tests pin small cases by hand:
 * edges, wild coordinates, and the blending of scalar and vector grids.
 */
#include "core/Collections.h"
#include "geometry/RandomGenerator.h"
#include "geometry/grids/ScalarGrid.h"
#include "geometry/grids/VectorGrid.h"

#include <gtest/gtest.h>

#include <cmath>

namespace geometry {
namespace {

using Indices = std::vector<int>;

// Runs through a walk once and keeps what it yields, so that whole sequences can be compared. The
// values are those the grid holds at the moment of this call.
template <class Range>
auto List(const Range& range)
{
    std::vector<std::ranges::range_value_t<Range>> list;
    std::ranges::copy(range, std::back_inserter(list));
    return list;
}

// Where a grid is meant to lie, in whole cells of the lattice.
struct Shape {
    float Spacing;
    int Left, Top, Columns, Rows;

    // Returns the point that lies so many cells from the grid's corner.
    Vector2D At(double x, double y) const
    {
        // The product is formed in double and rounded to float once, which keeps the points of
        // distant grids within their cells.
        return {static_cast<float>((Left + x) * Spacing), static_cast<float>((Top + y) * Spacing)};
    }
    // Returns a rectangle that reaches a little into the first and into the last cell.
    Rectangle2D Over(int left, int top, int right, int bottom) const
    {
        // The uneven 0.4 and 0.7 also keep the centre off the cell edges. For cells 0 to 1 it lies
        // at (0.4 + 1.7) / 2 = 1.05, so in cell 1, and for cells 0 to 2 at 1.55, again in cell 1.
        return Rectangle2D::FromPoints(At(left + 0.4, top + 0.4), At(right + 0.7, bottom + 0.7));
    }
    // Starts and ends inside the outermost cells, so a grid built from it must widen its region to
    // the lattice to get all its columns and rows.
    Rectangle2D Region() const { return Over(0, 0, Columns - 1, Rows - 1); }
    bool Has(int x, int y) const { return x >= 0 && x < Columns && y >= 0 && y < Rows; }

    // Returns a grid whose cells hold their own indices.
    Grid<int> Numbered() const
    {
        Grid<int> grid(Region(), Spacing);
        // The generator counts up once per cell, row by row, so cell (x, y) holds x + Columns * y.
        // In a grid of 5 columns, cell (2, 1) holds 7.
        grid.Clear([next = 0]() mutable { return next++; });
        return grid;
    }

    // Adds the index of the cell, if there is one.
    void Note(Indices& indices, int x, int y) const
    {
        // Dropping cells beyond the grid lets callers walk past its edges. Without the check, x =
        // Columns would pass for the first cell of the next row.
        if (Has(x, y))
            indices.push_back(x + Columns * y);
    }
};

// 0.1, 0.3 and 0.7 have no exact float, some corners are negative or far from the origin, and the
// last two grids are a single column and a single row.
const Shape kShapes[] = {{1, 0, 0, 5, 5}, {0.1f, 0, 0, 10, 7}, {0.3f, -17, -4, 4, 9},
    {0.7f, 1000, -2000, 6, 3}, {2.5f, -3, 8, 1, 6}, {16, -1, -1, 7, 1}};

// Lists the centre, then for growing i the cells whose steps along x and y add up to i. Each j
// gives four cells, which are quarter turns of one another. This order is the reference for
// SampleOutward(), so the four Note() calls must not be swapped.
Indices RingsByNestedLoops(const Shape& shape, int x, int y, float range)
{
    Indices indices;
    shape.Note(indices, x, y);
    // For range 1 this runs to i = 2: first the four direct neighbours, then the four diagonal
    // ones with j = 1. A range of 0 or less leaves the centre alone.
    for (int i = 1; i <= std::ceil(range * std::sqrt(2.0)); ++i) {
        // The cast drops the fraction, so the longer step i - j may pass the range by less than 1.
        // With range 1.5 and i = 2, j starts at int(0.5) = 0 and the cell two steps away still
        // counts.
        for (int j = std::max(0, static_cast<int>(static_cast<float>(i) - range));
             j < i && static_cast<float>(j) <= range; ++j) {
            shape.Note(indices, x + j - i, y - j);
            shape.Note(indices, x + i - j, y + j);
            shape.Note(indices, x + j, y + j - i);
            shape.Note(indices, x - j, y + i - j);
        }
    }
    return indices;
}

// Sorts the cells by their square rings around the centre, and in each clockwise up to its top right corner.
Indices SortedAsASpiral(Indices indices, int columns, int centre)
{
    // Sorts by a pair: the ring is the larger of the two distances, and the angle breaks ties
    // within it. The centre is a cell index too, and it comes first as the sole cell of ring 0.
    std::ranges::sort(indices, {}, [&](int index) {
        const int dx = index % columns - centre % columns, dy = index / columns - centre / columns;
        // Y grows downwards, so a growing angle turns clockwise. The shift by an eighth of a turn
        // puts the top right corner at 0, and the tiny subtraction pushes it just below, where it
        // wraps to a full turn and comes last.
        const double angle = std::atan2(dy, dx) + M_PI / 4 - 1e-6;
        return std::pair(std::max(std::abs(dx), std::abs(dy)), angle < 0 ? angle + 2 * M_PI : angle);
    });
    return indices;
}

}

TEST(Grid, EachPointFindsItsCellAtAwkwardSpacings)
{
    for (const Shape& shape : kShapes) {
        SCOPED_TRACE(shape.Spacing);
        Grid<int> grid = shape.Numbered();
        ASSERT_EQ(grid.Stride(), shape.Columns);
        ASSERT_EQ(grid.CellCount(), shape.Columns * shape.Rows);
        const auto expectAt = [&](Vector2D point, double x, double y) {
            // The tolerance scales with the spacing, since floats near 1400, as in the fourth
            // shape, are themselves about 0.0001 apart.
            EXPECT_LT(point.Distance(shape.At(x, y)), shape.Spacing / 500) << x << " " << y;
        };
        const std::vector<Vector2D> centres = List(grid.CellsCenters());
        // Stops the test on a different count, because the iterator below is advanced without a
        // check for the end.
        ASSERT_EQ(std::ssize(centres), grid.CellCount());
        auto centre = centres.begin();
        // Columns form the outer loop because CellsCenters() goes column by column, although the
        // values are numbered by rows. The two extra cells on either side lie outside the grid.
        for (int x = -2; x < shape.Columns + 2; ++x) {
            for (int y = -2; y < shape.Rows + 2; ++y) {
                const Vector2D point = shape.At(x + 0.8, y + 0.3);
                const int index =
                    std::clamp(x, 0, shape.Columns - 1) + shape.Columns * std::clamp(y, 0, shape.Rows - 1);
                // Sample() pulls an outside point to the nearest cell, whereas SampleOrDefault()
                // answers 0 there. CellCenter() and CellTopLeft() do not clamp and continue the
                // lattice beyond the grid.
                EXPECT_EQ(grid.Sample(point), index);
                EXPECT_EQ(grid.SampleOrDefault(point), shape.Has(x, y) ? index : 0);
                expectAt(grid.CellCenter(point), x + 0.5, y + 0.5);
                expectAt(grid.CellTopLeft(point), x, y);
                // At 0.8 across and 0.3 down, the right edge is 0.2 away and the top edge 0.3, so
                // the nearest neighbour is the one to the right.
                expectAt(grid.NeighbourCellCenter(point), x + 1.5, y + 0.5);
                if (shape.Has(x, y))
                    expectAt(*centre++, x + 0.5, y + 0.5);

                // Later rounds still expect plain indices in the grid, so the -1 goes into a copy.
                Grid<int> written = grid;
                if (shape.Has(x, y)) {
                    written.ChartRaw(point, -1);
                } else {
                    // ChartRaw() refuses an outside point and must leave the values as they were,
                    // whereas Chart() writes to the nearest cell.
                    EXPECT_THROW(written.ChartRaw(point, -1), engine::OutOfRange);
                    EXPECT_TRUE(std::ranges::equal(written.RawData(), grid.RawData()));
                    written.Chart(point, -1);
                }
                EXPECT_EQ(written.RawData()[index], -1);
            }
        }
    }
}

TEST(Grid, RectanglesYieldTheirCellsInEachOrder)
{
    // The fixed seed brings the same rectangles in each run, so a failure can be repeated.
    RandomGenerator random(3);
    for (const Shape& shape : kShapes) {
        const Grid<int> grid = shape.Numbered();
        for (int round = 0; round < 150; ++round) {
            const int left = random.Next(-3, shape.Columns + 1), top = random.Next(-3, shape.Rows + 1);
            const int right = left + random.Next(8), bottom = top + random.Next(8);
            const Rectangle2D rect = shape.Over(left, top, right, bottom);
            SCOPED_TRACE(rect.ToString());
            Indices byRows, byColumns, centres;
            // Next(8) adds at most 7, so an 8 x 8 scan covers the rectangle. Swapping % and /
            // turns the scan by rows into one by columns, and Note() cuts both off at the grid.
            for (int i = 0; i < 64; ++i) {
                if (left + i % 8 <= right && top + i / 8 <= bottom)
                    shape.Note(byRows, left + i % 8, top + i / 8);
                if (left + i / 8 <= right && top + i % 8 <= bottom)
                    shape.Note(byColumns, left + i / 8, top + i % 8);
            }
            EXPECT_EQ(grid.SampleRegion(rect), byRows);
            for (const Vector2D centre : grid.CellsCentersInRegion(rect))
                centres.push_back(grid.Sample(centre));
            EXPECT_EQ(centres, byColumns);
            // The centre of the uncut rectangle may lie outside the grid. Sample() then names the
            // nearest cell, and the spiral is expected to turn around that one.
            EXPECT_EQ(List(grid.SampleRegionOutward(rect)),
                SortedAsASpiral(byRows, shape.Columns, grid.Sample(rect.Center())));

            // A cell is on the perimeter unless all four of its neighbours are in the rectangle too.
            const auto isInner = [&](int index) {
                // The first and last entries of byRows are the top left and bottom right cells of
                // the cut rectangle. They are read only while an element of byRows is tested, so
                // an empty list is harmless.
                const int x = index % shape.Columns;
                return x > byRows.front() % shape.Columns && x < byRows.back() % shape.Columns
                    && index - shape.Columns > byRows.front() && index + shape.Columns < byRows.back();
            };
            Indices perimeter = List(grid.SamplePerimeter(rect)), expected;
            std::ranges::remove_copy_if(byRows, std::back_inserter(expected), isInner);
            // A perimeter one cell wide passes its middle cells twice, so duplicates go before the
            // comparison. The order of the walk is pinned in WalksKeepTheirOrders.
            std::ranges::sort(perimeter);
            perimeter.erase(std::unique(perimeter.begin(), perimeter.end()), perimeter.end());
            EXPECT_EQ(perimeter, expected);
        }
    }
}

TEST(Grid, RingsAreThoseOfNestedLoops)
{
    for (const Shape& shape : kShapes) {
        const Grid<int> grid = shape.Numbered();
        // A negative range still yields the centre cell, and 20 reaches past the edges of these
        // grids.
        for (const float range : {-1.0f, 0.0f, 0.5f, 1.0f, 1.5f, 2.0f, 3.0f, 4.7f, 20.0f}) {
            for (int x = -3; x < shape.Columns + 3; x += 2) {
                for (int y = -4; y < shape.Rows + 3; y += 2) {
                    // Cells are cut off towards zero.
                    const Vector2D point = shape.At(x + (x < 0 ? -0.5 : 0.5), y + (y < 0 ? -0.5 : 0.5));
                    ASSERT_EQ(List(grid.SampleOutward(point, range)), RingsByNestedLoops(shape, x, y, range))
                        << shape.Spacing << " " << range << " " << x << " " << y;
                }
            }
        }
    }
}

TEST(Grid, WalksKeepTheirOrders)
{
    const Grid<int> grid = kShapes[0].Numbered(); // 5 x 5, with 12 in the middle
    // A rectangle is x, y, width, height. Its right edge at 4 belongs to cell 3, so the walk goes
    // clockwise round columns and rows 1 to 3.
    EXPECT_EQ(List(grid.SamplePerimeter({1, 1, 3, 3})), (Indices{6, 7, 8, 13, 18, 17, 16, 11}));
    // In a single row the walk turns back at the end and does not repeat its first cell.
    EXPECT_EQ(List(grid.SamplePerimeter({1, 1, 3, 1})), (Indices{6, 7, 8, 7}));
    EXPECT_EQ(List(grid.SamplePerimeter({1, 1, 1, 3})), (Indices{6, 11, 16, 11}));
    EXPECT_EQ(List(grid.SampleRegionOutward({1, 1, 3, 3})), (Indices{12, 13, 18, 17, 16, 11, 6, 7, 8}));
    EXPECT_EQ(List(grid.SampleOutward({2.5f, 2.5f}, 1)), (Indices{12, 11, 13, 7, 17, 6, 18, 8, 16}));
    // One centre, 4 cells for i = 1, 8 for i = 2 and 4 for i = 3 make 17.
    EXPECT_EQ(std::ranges::distance(grid.SampleOutward({2.5f, 2.5f}, 1.5f)), 17);
    // Right, down, left and up come first, then the diagonals from the top right, clockwise. The
    // points below lie outside and start from the nearest cells, 0 and 14, whose missing
    // neighbours are left out.
    EXPECT_EQ(List(grid.Sample8Connected({2.5f, 2.5f})), (Indices{13, 17, 11, 7, 8, 18, 16, 6}));
    EXPECT_EQ(List(grid.Sample8Connected({-9, -9})), (Indices{1, 5, 6}));
    EXPECT_EQ(List(grid.Sample4Connected({99, 2})), (Indices{19, 13, 9}));
}

TEST(Grid, EdgesBelongToTheCellBeforeThem)
{
    const Grid<int> grid = Shape{1, 0, 0, 4, 3}.Numbered();
    // A CellRegion holds the first index and the steps to the last column and row, not counts: 0.5
    // to 2.5 touches three columns and gives 2.
    EXPECT_EQ(grid.RegionIndicesClamped({0.5f, 0.5f, 2, 1}), (CellRegion{0, 2, 1}));
    EXPECT_EQ(grid.RegionIndicesClamped({1, 1, 2, 1}), (CellRegion{5, 1, 0}));
    // A rectangle wholly outside gives the same answer as one within cell 0, so the result alone
    // cannot tell them apart.
    EXPECT_EQ(grid.RegionIndicesClamped({50, 50, 1, 1}), (CellRegion{0, 0, 0}));
    // The left edge lies on the right border of the grid, x = 4, and still samples column 3, yet
    // the walk over centres finds nothing there.
    EXPECT_EQ(grid.SampleRegion({4, 1, 2, 2}), (Indices{7, 11}));
    EXPECT_TRUE(List(grid.CellsCentersInRegion({4, 1, 2, 2})).empty());
    EXPECT_EQ(grid.Sample({4, 3}), 11);
    EXPECT_EQ(grid.SampleOrDefault({4, 2.5f}), 0);
    EXPECT_EQ(grid.NeighbourCellCenter({1.5f, 1.5f}), (Vector2D{1.5f, 1.5f}));
    EXPECT_EQ(grid.NeighbourCellCenter({1.25f, 1.25f}), (Vector2D{1.5f, 0.5f}));

    Grid<bool> small({0.3f, 0.3f, 1, 1}, 0.5f);
    // The region widens to whole cells, 0.3 to 0 and 1.3 to 1.5. The radius is half a cell's
    // diagonal.
    EXPECT_EQ(small.Region(), (Rectangle2D{0, 0, 1.5f, 1.5f}));
    EXPECT_EQ(small.CellRadius(), 0.35355338f);
    EXPECT_THROW(small.ChartRaw({1.5f, 0}, true), engine::OutOfRange);
}

TEST(Grid, WalksAreLazyAndIndependent)
{
    Grid<int> grid = kShapes[0].Numbered();
    const auto around = grid.Sample4Connected({2, 2});
    Indices seen;
    for (const int value : around) {
        seen.push_back(value);
        // Best() takes the lowest score, here the largest value. It walks the same range inside
        // the loop and must not disturb it. The writes are 17 + 1, 18 + 1 and 19 + 1, so the
        // fourth read finds 20 where 7 had been.
        grid.Chart({2, 1}, core::Best(around, [](int other) { return -other; }) + 1);
    }
    EXPECT_EQ(seen, (Indices{13, 17, 11, 20}));
}

TEST(Grid, RefusesImpossibleShapesAndSurvivesWildPoints)
{
    // Spacing must be positive and finite, width and height positive, and the cells limited in
    // number and in distance from the origin.
    const std::pair<Rectangle2D, float> impossible[] = {{{0, 0, 1, 1}, 0}, {{0, 0, 1, 1}, -1},
        {{0, 0, 1, 1}, NAN}, {{0, 0, 1, 1}, INFINITY}, {{0.5f, 0, 0, 1}, 1}, {{0, 0, 1, -1}, 1},
        {{NAN, 0, 1, 1}, 1}, {{0, 0, INFINITY, 1}, 1}, {{0, 0, 8193, 8192}, 1}, {{1e30f, 0, 1, 1}, 1}};
    for (const auto& [region, spacing] : impossible)
        EXPECT_THROW(GridLayout(region, spacing), engine::ArgumentError) << region.ToString() << spacing;
    // Floats near 1e8 are 8 apart, so a width of 16 is still exact.
    EXPECT_EQ(GridLayout({1e8f, 0, 16, 2}, 1).CellCount(), 32);

    // With the tiny spacing, 3e38 divided by it overflows a float, so clamping has to cope with
    // infinite cell numbers as well.
    for (const float spacing : {1.0f, 1e-12f}) {
        ScalarGrid grid({0, 0, 4 * spacing, 3 * spacing}, spacing);
        grid.Clear(7);
        for (const float wild : {NAN, INFINITY, -INFINITY, 3e38f, -3e9f}) {
            const Vector2D point{wild, -wild};
            EXPECT_EQ(grid.Sample(point), 7);
            EXPECT_EQ(grid.SampleOrDefault(point), 0);
            EXPECT_EQ(grid.SampleLerp(point), 7);
            EXPECT_THROW(grid.ChartRaw(point, 1), engine::OutOfRange);
            EXPECT_TRUE(List(grid.SampleRegionOutward({point, Vector2D::One})).empty());
            // An infinite range must end after visiting the cells of the grid, even from a centre
            // far outside.
            EXPECT_EQ(std::ranges::distance(grid.SampleOutward(point, INFINITY)), grid.CellCount());
            EXPECT_LE(std::ranges::distance(grid.SampleOutward({}, wild)), grid.CellCount());
        }
    }
}

TEST(ScalarGrid, BlendingGivesAPlaneBack)
{
    for (const Shape& shape : {kShapes[0], Shape{0.1f, 0, 0, 60, 9}, Shape{0.3f, -17, -40, 12, 60}}) {
        ScalarGrid heights(shape.Region(), shape.Spacing);
        VectorGrid flow(shape.Region(), shape.Spacing);
        // Blending between four centres reproduces a plane up to rounding, so the formula itself
        // gives the expected values.
        const auto plane = [](Vector2D point) { return 0.5f * point.X - 0.25f * point.Y + 3; };
        for (const Vector2D centre : heights.CellsCenters()) {
            heights.Chart(centre, plane(centre));
            flow.Chart(centre, {plane(centre), centre.X});
        }
        // A probe keeps 0.01 away from the first centres, so these begin at the second.
        for (double x = 1.5; x <= shape.Columns - 0.5; x += 0.25) {
            for (double y = 1.5; y <= shape.Rows - 0.5; y += 0.25) {
                const Vector2D point = shape.At(x, y);
                ASSERT_NEAR(heights.SampleLerp(point), plane(point), 1e-4)
                    << shape.Spacing << " " << x << " " << y;
                ASSERT_EQ(heights.SampleSmart(point, 50), heights.SampleLerp(point));
                ASSERT_LT(flow.SampleBlerp(point).Distance({plane(point), point.X}), 1e-4);
            }
        }
        EXPECT_FLOAT_EQ(heights.SampleLerp(shape.At(99, 99)), heights.RawData().back());
        // The probe is held 0.01 inside the first centre on both axes, and 0.5 * 0.01 - 0.25 *
        // 0.01 = 0.0025. That 0.01 is a distance rather than a share of a cell, so it holds for
        // all three spacings.
        EXPECT_NEAR(heights.SampleLerp(shape.At(-9, -9)), heights.RawData().front() + 0.0025, 1e-4);
    }
}

TEST(ScalarGrid, SmartSamplingKeepsAStepSharp)
{
    const struct {
        float step, threshold, weight, expected;
    } cases[] = {{10, 5, 0.7f, 10}, {10, 5, 0.3f, 0}, {10, 5, 0.5f, 0}, {-10, 1, 0.7f, -10},
        {3, 5, 0.75f, 3 * 0.875f}, {0.5f, 5, 0.75f, 0.375f}, {1, 1, 0.75f, 0.75f}, {1.5f, 0, 0.75f, 1.5f}};
    for (const auto& c : cases) {
        for (const Vector2D way : {Vector2D::Right, Vector2D::Down}) {
            ScalarGrid grid({0, 0, 4, 4}, 1);
            for (const Vector2D centre : grid.CellsCenters())
                grid.Chart(centre, centre.Dot(way) > 2 ? c.step : 0);
            // The step lies between the centres at 1.5 and 2.5, so the weight is the share of the
            // way across.
            const Vector2D point = Vector2D{1.5f, 1.5f} + way * c.weight;
            EXPECT_FLOAT_EQ(grid.SampleSmart(point, c.threshold), c.expected) << c.step << " " << c.weight;

            using enum ScalarGrid::SamplingMethod;
            EXPECT_EQ(grid.Sample(point, SmartLerp), grid.SampleSmart(point, 1));
            EXPECT_NEAR(grid.Sample(point, Lerp), c.step * c.weight, 1e-5);
            // At weight 0.5 the point is on the edge at 2, which belongs to the second cell,
            // unlike in SampleSmart().
            EXPECT_EQ(grid.Sample(point, Direct), c.weight < 0.5f ? 0 : c.step);
        }
    }
}

TEST(VectorGrid, LengthsSurviveOpposedDirections)
{
    VectorGrid grid({0, 0, 2, 1}, 1);
    grid.Chart({0, 0}, {4, 0});
    grid.Chart({1, 0}, {-4, 0});
    const Vector2D middle{1, 0.5f}, left{0.75f, 0.5f};
    // A quarter of the way across gives 4 * 0.75 - 4 * 0.25 = 2. SampleSmooth() keeps that
    // direction but takes the blended length, which is 4.
    EXPECT_LT(grid.SampleBlerp(left).Distance({2, 0}), 1e-5);
    EXPECT_FLOAT_EQ(grid.SampleLength(middle), 4);
    EXPECT_FLOAT_EQ(grid.SampleSmooth(left).X, 4);
    EXPECT_FLOAT_EQ(grid.SampleNormalized(left).X, 1);
    // Length 4 is a quarter of the way from 3 to 7, and the ramp is straight. In the middle the
    // vectors cancel out, so there is no direction and the result is zero.
    EXPECT_FLOAT_EQ(grid.SampleSmoothStepped(left, 3, 7).X, 0.25f);
    for (const Vector2D none :
        {grid.SampleSmooth(middle), grid.SampleNormalized(middle), grid.SampleSmoothStepped(middle, 0, 1)})
        EXPECT_EQ(none, Vector2D::Zero);

    // The middle belongs to the right cell, whose own vector counts here without blending. Its
    // length 4 on the ramp from 2 to 6 gives 0.5 along -x, and equal edges make a hard step that
    // includes the edge.
    const std::array<float, 3> cases[] = {{1, 3, -1}, {2, 6, -0.5f}, {5, 9, 0}, {4, 4, -1}, {5, 5, 0}};
    for (const auto& [edge0, edge1, x] : cases)
        EXPECT_EQ(grid.SampleLinStepped(middle, edge0, edge1), (Vector2D{x, 0})) << edge0 << " " << edge1;
}

}
