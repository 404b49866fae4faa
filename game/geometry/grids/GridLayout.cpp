/*
 * Turns points and rectangles into cells, cell indices and ranges of cells. The constructor widens
 * the region to whole cells, checks its size and works out the limits for blending; the other
 * methods only read these. A point becomes a cell by scaling and cutting off, and is clamped where
 * the cell must exist. Rectangles go through CellsCovering, which may give an empty range, and
 * AtLeastOneCellCovering stretches that to one cell for the callers that need it.
 */
#include "geometry/grids/GridLayout.h"

#include "engine/base/Text.h"
#include "geometry/CgMath.h"

#include <numbers>

namespace geometry {
namespace {

constexpr double kMostCells = 1 << 26;
constexpr float kInnerMargin = 0.01f;

Point2D Truncated(Vector2D v) { return {engine::ToInt32(v.X), engine::ToInt32(v.Y)}; }

Point2D Clamped(Point2D cell, Point2D least, Point2D most)
{
    return {std::clamp(cell.X, least.X, most.X), std::clamp(cell.Y, least.Y, most.Y)};
}

}

GridLayout::GridLayout(const Rectangle2D& region, float spacing)
    : _spacing(spacing)
    , _toGrid(1 / spacing)
    , _region(region)
{
    if (!(spacing > 0 && region.Width > 0 && region.Height > 0))
        throw engine::ArgumentError("a grid needs a region and a spacing that are not empty");
    _region.ExpandToGrid(spacing);
    _innerRegion = _region.Expanded(-kInnerMargin);

    // A region or spacing that is infinite or NaN makes these so too, and is refused below.
    const double columns = std::round(_region.Width / spacing), rows = std::round(_region.Height / spacing);
    // The product is taken in doubles, where it cannot overflow as ints would, and the limit keeps
    // CellCount within an int. NaN fails every comparison, so the negated test refuses it.
    if (!(columns >= 1 && rows >= 1 && columns * rows <= kMostCells))
        throw engine::ArgumentError("a grid needs finite numbers that give it from 1 to 2^26 cells");
    _stride = static_cast<int>(columns);
    _rows = static_cast<int>(rows);
    _probedColumns = ProbeLimitsFor(_stride);
    _probedRows = ProbeLimitsFor(_rows);
}

GridLayout::ProbeLimits GridLayout::ProbeLimitsFor(int count) const
{
    // A float cannot hold every count, and must not be rounded up to a cell that is not there.
    auto last = static_cast<float>(count - 1);
    // With 16777220 cells, 16777219 becomes 16777220 as a float, and the next smaller float is
    // 16777218.
    if (static_cast<int>(last) >= count)
        last = CgMath::NextSmaller(last);
    const float margin = std::min(kInnerMargin / _spacing, last);
    // The margin is at most the last cell, so the bounds of the clamp are in order. With 10 cells
    // and the spacing 1 the limits are 0.01 and 9; with one cell both are 0.
    return {margin, std::clamp(static_cast<float>(count) - margin, margin, last)};
}

float GridLayout::CellRadius() const { return static_cast<float>(_spacing * std::numbers::sqrt2 / 2); }

Vector2D GridLayout::NeighbourCellCenter(Vector2D pt) const
{
    const Vector2D centre = CellCenter(pt);
    const Vector2D lean = (pt - centre).DominantAxis();
    return lean.IsAlmostZero() ? centre : centre + lean.Normalized() * _spacing;
}

Point2D GridLayout::CellOf(Vector2D point) const { return Truncated((point - _region.TopLeft()) * _toGrid); }

Point2D GridLayout::CellOfClamped(Vector2D point) const
{
    return Clamped(CellOf(point), {}, AllCells().Last);
}

int GridLayout::CellIndexClamped(Vector2D point) const
{
    const Point2D cell = CellOfClamped(point);
    return cell.X + _stride * cell.Y;
}

int GridLayout::CellIndex(Vector2D point) const
{
    // Those two edges give a column or row one past the last, which the clamp would pull back into
    // the grid.
    if (!_region.Contains(point) || point.X == _region.Right() || point.Y == _region.Bottom())
        throw engine::OutOfRange("the point " + point.ToString() + " lies in no cell of the grid");
    return CellIndexClamped(point);
}

// An edge that lies between two cells does not reach the one beyond it, so a line there covers none.
CellRange GridLayout::CellsCovering(const Rectangle2D& rect) const
{
    if (!_region.Overlaps(rect))
        return {};
    const Point2D count{_stride, _rows};
    const Vector2D corner = _region.Snapped(rect.BottomRight());
    // This end is one past the last cell. With the spacing 1 and the region at 0, a span from 1.5
    // to 3 gives columns 1 and 2, while a line at 2 gives first 2 and last 1, which is empty.
    const Point2D end = Clamped(Truncated(CgMath::Ceil((corner - _region.TopLeft()) * _toGrid)), {}, count);
    return {Clamped(CellOf(rect.TopLeft()), {}, count), {end.X - 1, end.Y - 1}};
}

CellRange GridLayout::AtLeastOneCellCovering(const Rectangle2D& rect) const
{
    const Point2D first = CellOfClamped(rect.TopLeft());
    // An empty range ends before its first cell, so its last is raised to the first.
    return {first, Clamped(CellsCovering(rect).Last, first, AllCells().Last)};
}

CellRange GridLayout::CellsMeeting(const Rectangle2D& rect) const
{
    return _region.Overlaps(rect) ? AtLeastOneCellCovering(rect) : CellRange();
}

CellRegion GridLayout::RegionIndicesClamped(const Rectangle2D& rect) const
{
    const auto [first, last] = AtLeastOneCellCovering(_region.Overlaps(rect) ? rect : Rectangle2D::Zero);
    return {first.X + _stride * first.Y, last.X - first.X, last.Y - first.Y};
}

}
