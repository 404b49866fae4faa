#pragma once

#include "geometry/Vector2D.h"

#include <array>
#include <cstdint>
#include <optional>

// The orders in which a grid's cells are walked, each made for a Sequence. They return the indices of cells,
// which count row by row. "Above" is the row with the smaller number.
namespace geometry {

// The cells from a first column and row to a last one, both included.
struct CellRange {
    Point2D First{0, 0}, Last{-1, -1};

    bool IsEmpty() const { return Last.X < First.X || Last.Y < First.Y; }
    bool Contains(int64_t x, int64_t y) const
    {
        return First.X <= x && x <= Last.X && First.Y <= y && y <= Last.Y;
    }
};

// A straight line of cells, which is used up as it is walked.
struct CellRun {
    int Index = 0, Step = 0, Count = 0;

    int Take();
};

// Clockwise from the top left corner. A single row or column is walked there and back, so its inner cells
// come twice.
class PerimeterWalk {
public:
    PerimeterWalk(const CellRange& cells, int stride);
    std::optional<int> operator()();

private:
    std::array<CellRun, 4> _edges;
};

// A square spiral that leaves its centre to the right and turns clockwise, until it has met all the cells.
class SpiralWalk {
public:
    SpiralWalk(const CellRange& cells, Point2D centre, int stride);
    std::optional<int> operator()();

private:
    void BeginLeg();

    CellRange _cells;
    int _stride;
    int _remaining;
    Point2D _corner; // The next leg begins there.
    int _legs = 0;
    CellRun _run; // What is left of the present leg within the cells.
};

// A centre and the diamonds around it, cut to an octagon that encloses the disc whose radius is the range.
// The centre may lie anywhere: only the parts of the rings that cross the grid take time.
class RingsWalk {
public:
    RingsWalk(const CellRange& grid, Point2D centre, float range);
    std::optional<int> operator()();

private:
    struct Span {
        int64_t Least, Most;
    };

    bool NextOffset();

    CellRange _grid;
    Point2D _centre;
    float _range;
    Span _columns, _rows; // How far the grid's cells lie from the centre.
    int64_t _ring, _lastRing;
    int64_t _offset = -1; // Steps along the ring from each of its four corners.
    int _side = 4; // The next of the four cells at this offset.
    bool _hasBegun = false;
};

// Right, below, left, above; with 8 then above right, below right, below left and above left.
class NeighboursWalk {
public:
    NeighboursWalk(const CellRange& grid, Point2D centre, size_t count)
        : _grid(grid)
        , _centre(centre)
        , _count(count)
    {
    }
    std::optional<int> operator()();

private:
    CellRange _grid;
    Point2D _centre;
    size_t _count, _next = 0;
};

}
