#pragma once

#include "geometry/Rectangle2D.h"
#include "geometry/Sequence.h"
#include "geometry/grids/GridWalks.h"

#include <algorithm>

namespace geometry {

// A rectangle of cells: the index of its top left one, and how many columns and rows follow that.
struct CellRegion {
    int Start = 0, Right = 0, Down = 0;

    bool operator==(const CellRegion&) const = default;
};

// Where the square cells of a Grid lie. Their edges are multiples of the spacing, and never change.
class GridLayout {
    // Returns the centres column by column.
    auto CentersOf(const CellRange& cells) const
    {
        return Sequence([this, cells, next = cells.First]() mutable -> std::optional<Vector2D> {
            if (!cells.Contains(next.X, next.Y))
                return {};
            const Vector2D centre = _region.TopLeft() + (Vector2D(next) + Vector2D::Half) * _spacing;
            next = next.Y < cells.Last.Y ? Point2D{next.X, next.Y + 1} : Point2D{next.X + 1, cells.First.Y};
            return centre;
        });
    }

public:
    // The region is widened to whole cells. It throws when the spacing is not positive, the region is empty,
    // a number is not finite, or there would be more than 2^26 cells.
    GridLayout(const Rectangle2D& region, float spacing);

    const Rectangle2D& Region() const { return _region; }
    float Spacing() const { return _spacing; }
    float CellRadius() const; // Returns half of a cell's diagonal.
    int Stride() const { return _stride; } // Returns the number of columns.
    int CellCount() const { return _stride * _rows; }

    // Returns the nearest point that lies at least 0.01 inside the region.
    Vector2D Constrain(Vector2D point) const { return _innerRegion.Snapped(point); }
    // These three also answer for points outside the region. The neighbour is the cell on the side to which
    // the point leans, and for a cell's centre that cell itself.
    Vector2D CellTopLeft(Vector2D point) const { return (point * _toGrid).Floored() * _spacing; }
    Vector2D CellCenter(Vector2D point) const
    {
        return ((point * _toGrid).Floored() + Vector2D::Half) * _spacing;
    }
    Vector2D NeighbourCellCenter(Vector2D pt) const;

    // Returns at least one cell. For a rectangle outside the region it is the one nearest to the origin.
    CellRegion RegionIndicesClamped(const Rectangle2D& rect) const;

    // These go column by column, whereas the indices of cells go row by row. The grid must outlive them.
    auto CellsCenters() const { return CentersOf(AllCells()); }
    auto CellsCentersInRegion(const Rectangle2D& rect) const { return CentersOf(CellsCovering(rect)); }

protected:
    // Where a coordinate lies between the centres of two columns or two rows. The last one comes twice.
    struct Blend {
        int Before, After;
        float Weight;
    };

    CellRange AllCells() const { return {{0, 0}, {_stride - 1, _rows - 1}}; }
    CellRange CellsMeeting(
        const Rectangle2D& rect) const; // A rectangle that only touches the region meets some.
    bool IsInInnerRegion(Vector2D point) const { return _innerRegion.Contains(point); }

    Point2D CellOf(Vector2D point) const; // It is cut off towards zero, and may lie outside the grid.
    Point2D CellOfClamped(Vector2D point) const;
    int CellIndex(Vector2D point) const; // Throws outside the region, and on its right and bottom edges.
    int CellIndexClamped(Vector2D point) const;

    Blend BlendColumns(float x) const { return BlendOf(x - _region.X, _probedColumns, _stride); }
    Blend BlendRows(float y) const { return BlendOf(y - _region.Y, _probedRows, _rows); }

private:
    // How many cells beyond the first centre a probe may lie. It stays in the inner region and in the grid.
    struct ProbeLimits {
        float Least = 0, Most = 0;
    };

    ProbeLimits ProbeLimitsFor(int count) const;
    CellRange CellsCovering(const Rectangle2D& rect) const;
    CellRange AtLeastOneCellCovering(const Rectangle2D& rect) const;

    // Cell and weight come from one quotient, so that they agree. NaN counts as the least distance.
    Blend BlendOf(float fromEdge, const ProbeLimits& limits, int count) const
    {
        const float cells = std::max(limits.Least, std::min(fromEdge / _spacing - 0.5f, limits.Most));
        const int before = static_cast<int>(cells);
        return {before, std::min(before + 1, count - 1), cells - static_cast<float>(before)};
    }

    float _spacing, _toGrid;
    Rectangle2D _region, _innerRegion;
    int _stride = 0, _rows = 0;
    ProbeLimits _probedColumns, _probedRows;
};

}
