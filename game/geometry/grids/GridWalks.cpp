/*
 * Hands out the cells of a grid one index per call, in four orders, and returns nothing once a
 * walk is used up. The perimeter and the spiral split their path into straight runs, each an
 * index, a step and a count, and take cells from the present run. The rings and the neighbours
 * work out coordinates around a centre instead, and pass over those that IndexIn finds outside the
 * grid. Each walk keeps its own place, so it can be gone through once.
 */
#include "geometry/grids/GridWalks.h"

#include "engine/base/Text.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace geometry {
namespace {

// The first four are also the legs of the spiral.
constexpr Point2D kNeighbours[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, -1}, {1, 1}, {-1, 1}, {-1, -1}};

// Returns the index of a cell of the grid, or nothing for one outside it.
std::optional<int> IndexIn(const CellRange& grid, int64_t x, int64_t y)
{
    // The width is taken as the last column plus one, so the range must begin at column 0. The
    // cast follows the test, when the coordinates are known to be small.
    return grid.Contains(x, y) ? std::optional(static_cast<int>(x + (grid.Last.X + 1) * y)) : std::nullopt;
}

}

int CellRun::Take()
{
    // The count is not tested here: callers take only from a run that has cells left.
    --Count;
    return std::exchange(Index, Index + Step);
}

PerimeterWalk::PerimeterWalk(const CellRange& cells, int stride)
{
    if (cells.IsEmpty())
        return;
    const int right = cells.Last.X - cells.First.X, down = cells.Last.Y - cells.First.Y;
    const int topLeft = cells.First.X + stride * cells.First.Y, bottomLeft = topLeft + stride * down;
    // Each edge leaves its final corner to the next one. A 3 by 3 grid gives 0, 1, then 2, 5, then
    // 8, 7, then 6, 3. A single cell would have four empty edges, hence the count of 1.
    _edges = {{{topLeft, 1, cells.First == cells.Last ? 1 : right}, {topLeft + right, stride, down},
        {bottomLeft + right, -1, right}, {bottomLeft, -stride, down}}};
}

std::optional<int> PerimeterWalk::operator()()
{
    for (CellRun& edge : _edges) {
        if (edge.Count > 0)
            return edge.Take();
    }
    return {};
}

SpiralWalk::SpiralWalk(const CellRange& cells, Point2D centre, int stride)
    : _cells(cells)
    , _stride(stride)
    , _remaining(
          cells.IsEmpty() ? 0 : (cells.Last.X - cells.First.X + 1) * (cells.Last.Y - cells.First.Y + 1))
    , _corner(centre)
{
}

// The legs have 1, 1, 2, 2, 3, 3 cells and so on.
void SpiralWalk::BeginLeg()
{
    const Point2D way = kNeighbours[_legs % 4], from = _corner;
    const int length = _legs++ / 2 + 1;
    _corner = {from.X + way.X * length, from.Y + way.Y * length};

    // The leg stops one cell short of the corner, which is the first cell of the next leg.
    const Point2D to{_corner.X - way.X, _corner.Y - way.Y};
    const CellRange leg{
        {std::max(std::min(from.X, to.X), _cells.First.X), std::max(std::min(from.Y, to.Y), _cells.First.Y)},
        {std::min(std::max(from.X, to.X), _cells.Last.X), std::min(std::max(from.Y, to.Y), _cells.Last.Y)}};
    // The run stays empty when the leg misses the cells, and the caller goes on to the next leg.
    if (leg.IsEmpty())
        return;
    // The clipped leg is ordered by coordinate, so a leg to the left or upwards starts at its last
    // cell.
    const Point2D start = way.X + way.Y > 0 ? leg.First : leg.Last;
    _run = {start.X + _stride * start.Y, way.X + _stride * way.Y,
        leg.Last.X - leg.First.X + leg.Last.Y - leg.First.Y + 1};
}

std::optional<int> SpiralWalk::operator()()
{
    if (_remaining == 0)
        return {};
    // The spiral itself has no end. This loop stops because some cell is still to be met, which
    // the test of the remaining count ensures.
    while (_run.Count == 0)
        BeginLeg();
    --_remaining;
    return _run.Take();
}

RingsWalk::RingsWalk(const CellRange& grid, Point2D centre, float range)
    : _grid(grid)
    , _centre(centre)
    , _range(range)
{
    // The least distance is 0 for a centre within the grid's span. With the centre at -3 and the
    // last cell at 9, the distances run from 3 to 12.
    const auto distances = [](int64_t from, int64_t last) {
        return Span{std::max({int64_t{0}, -from, from - last}), std::max(from, last - from)};
    };
    _columns = distances(centre.X, grid.Last.X);
    _rows = distances(centre.Y, grid.Last.Y);
    _ring = std::max(int64_t{1}, _columns.Least + _rows.Least);
    // A ring's number is the sum of its column and row distances, which within a disc is at most
    // the range times the root of 2. The range 5 gives 7.07, so ring 8 is the last.
    _lastRing = std::min(_columns.Most + _rows.Most, engine::ToInt64(std::ceil(range * std::numbers::sqrt2)));
}

// Goes on to the next offset within the range at which one of the four cells can lie in the grid.
bool RingsWalk::NextOffset()
{
    for (; _ring <= _lastRing; ++_ring, _offset = -1) {
        // These bounds keep both distances within the range. Ring 7 with the range 5 has the
        // offsets 2 to 5. An offset equal to the ring would repeat the next corner.
        const int64_t first = std::max(_offset + 1, engine::ToInt64(static_cast<double>(_ring) - _range));
        const int64_t last = std::min(_ring - 1, engine::ToInt64(_range));
        // Two of the cells lie as many rows away as the offset says, and the other two as many columns.
        const auto earliest = [&](const Span& along, const Span& across) {
            // This jumps straight to the first offset that is far enough along one axis and leaves
            // no more than the grid's reach on the other; last + 1 stands for none.
            const int64_t offset = std::max({first, along.Least, _ring - across.Most});
            return offset <= std::min(along.Most, _ring - across.Least) ? offset : last + 1;
        };
        _offset = std::min(earliest(_rows, _columns), earliest(_columns, _rows));
        if (_offset <= last)
            return true;
    }
    return false;
}

std::optional<int> RingsWalk::operator()()
{
    std::optional<int> index;
    if (!std::exchange(_hasBegun, true))
        index = IndexIn(_grid, _centre.X, _centre.Y);
    while (!index) {
        if (_side == 4) {
            if (!NextOffset())
                return {};
            _side = 0;
        }
        const int64_t rest = _ring - _offset;
        const int64_t dx[] = {-rest, rest, _offset, -_offset}, dy[] = {-_offset, _offset, -rest, rest};
        index = IndexIn(_grid, _centre.X + dx[_side], _centre.Y + dy[_side]);
        ++_side;
    }
    return index;
}

std::optional<int> NeighboursWalk::operator()()
{
    std::optional<int> index;
    // The step also runs after a hit, so the next call starts behind it. The count must not exceed
    // the 8 entries of the table.
    for (; !index && _next < _count; ++_next)
        index = IndexIn(_grid, _centre.X + kNeighbours[_next].X, _centre.Y + kNeighbours[_next].Y);
    return index;
}

}
