#pragma once

#include "geometry/grids/GridLayout.h"

#include <type_traits>
#include <vector>

namespace geometry {

// Keeps one value for each square cell of a region. Unless a function says otherwise, a point outside the
// region stands for the nearest cell.
template <class T>
class Grid : public GridLayout {
public:
    Grid(const Rectangle2D& region, float spacing)
        : GridLayout(region, spacing)
        , _data(static_cast<size_t>(CellCount()))
    {
    }

    // Returns the values themselves, row by row.
    auto RawData() { return std::ranges::subrange(_data); }
    auto RawData() const { return std::ranges::subrange(_data); }

    void Clear(const T& value) { std::fill(_data.begin(), _data.end(), value); }
    template <class Generator>
    requires std::is_invocable_r_v<T, Generator&>
    void Clear(Generator generator) { std::generate(_data.begin(), _data.end(), generator); }

    void Chart(Vector2D point, T newData) { RawData()[CellIndexClamped(point)] = std::move(newData); }
    // Throws for a point that lies in no cell.
    void ChartRaw(Vector2D point, T newData) { RawData()[CellIndex(point)] = std::move(newData); }

    T Sample(Vector2D point) const { return At(CellIndexClamped(point)); }
    // Returns the default value unless the point lies at least 0.01 inside the region.
    T SampleOrDefault(Vector2D point) const { return IsInInnerRegion(point) ? Sample(point) : T(); }

    // Returns the values of the cells that meet the rectangle, row by row.
    std::vector<T> SampleRegion(const Rectangle2D& region) const
    {
        std::vector<T> values;
        const auto [first, last] = CellsMeeting(region);
        for (int y = first.Y; y <= last.Y; ++y) {
            for (int x = first.X; x <= last.X; ++x)
                values.push_back(At(x + Stride() * y));
        }
        return values;
    }

    // These five are lazy: they read each value when they come to it, and the grid must outlive them.
    // GridWalks.h describes their orders. The perimeter of a single row yields its inner cells twice.
    auto SamplePerimeter(const Rectangle2D& rect) const
    {
        return Values(PerimeterWalk(CellsMeeting(rect), Stride()));
    }
    auto SampleRegionOutward(const Rectangle2D& region) const
    {
        return Values(SpiralWalk(CellsMeeting(region), CellOfClamped(region.Center()), Stride()));
    }
    // The range counts cells, and a point outside the region stays where it is.
    auto SampleOutward(Vector2D point, float range) const
    {
        return Values(RingsWalk(AllCells(), CellOf(point), range));
    }
    auto Sample4Connected(Vector2D point) const
    {
        return Values(NeighboursWalk(AllCells(), CellOfClamped(point), 4));
    }
    auto Sample8Connected(Vector2D point) const
    {
        return Values(NeighboursWalk(AllCells(), CellOfClamped(point), 8));
    }

protected:
    // The four cells whose centres surround a point. U and V go from 0 at the top left centre to 1 at the
    // bottom right one. At the region's border the cells there come twice.
    struct Probe {
        T TopLeft, TopRight, BottomLeft, BottomRight;
        float U, V;
    };

    Probe SampleProbe(Vector2D point) const
    {
        const auto [left, right, u] = BlendColumns(point.X);
        const auto [top, bottom, v] = BlendRows(point.Y);
        const int upper = Stride() * top, lower = Stride() * bottom;
        return {At(upper + left), At(upper + right), At(lower + left), At(lower + right), u, v};
    }

private:
    T At(int index) const { return _data[static_cast<size_t>(index)]; }

    template <class Walk>
    auto Values(Walk indices) const
    {
        return Sequence(indices) | std::views::transform([this](int index) { return At(index); });
    }

    std::vector<T> _data;
};

}
