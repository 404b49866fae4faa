#pragma once

#include "world/Array2D.h"
#include "world/Rectangle2D.h"

#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace world {

// The shape of what occupies space on the grid: a set of cells, walked in the order in which they were added.
// The quick tests against the bounds look at the lowest level only; the sets of the world lie on level 0.
class CellSet {
public:
    CellSet() = default;
    CellSet(int x, int y, int width, int height, int z, int depth) { Add(x, y, width, height, z, depth); }
    template <class Cells>
    static CellSet FromCells(const Cells& cells)
    {
        CellSet set;
        set.Add(cells);
        return set;
    }

    auto begin() const { return _cells.begin(); }
    auto end() const { return _cells.end(); }
    int Count() const { return static_cast<int>(_cells.size()); }
    bool operator==(const CellSet& other) const; // the same cells in any order
    const Rectangle2D& Bounds() const; // all zeros for an empty set

    void Clear();
    void Add(int x, int y, int width, int height, int z, int depth);
    void Add(Cell cell);
    template <class Cells>
    void Add(const Cells& cells)
    {
        for (const Cell cell : cells)
            Add(cell);
    }
    void Merge(const CellSet& other) { Add(other); }
    void Remove(int x, int y, int width, int height, int z, int depth);
    void Remove(Cell cell) { Remove(cell.X(), cell.Y(), 1, 1, cell.Z(), 1); }

    void Translate(int tx, int ty, int tz) { *this = Translated(tx, ty, tz); }
    CellSet Translated(int tx, int ty, int tz) const;
    void TranslatedCopyTo(int tx, int ty, CellSet& target, int tz) const;
    void RotateAround(float centerX, float centerY, double rad)
    {
        *this = RotatedAround(centerX, centerY, rad);
    }
    CellSet RotatedAround(float centerX, float centerY, double rad) const;
    void RotatedAroundCopyTo(float centerX, float centerY, double rad, CellSet& target) const;

    bool Contains(Cell vec) const;
    bool Contains(const CellSet& other) const;
    bool Intersects(const CellSet& other) const;
    bool HasContactOrIntersects(const CellSet& other) const;
    bool HasContactOrContains(Cell cell) const; // contact is a shared face

    // The smallest column and in it the smallest row; 0, 0, 0 for an empty set.
    Cell GetTopLeftCell() const;
    void CalcBarycenter(float& x, float& y) const;
    CellSet GetBorderingCells(bool includeDepthBorders) const; // what lies outside and shares a face
    CellSet GetInnerRimCells() const;
    // One step away from the set, seen from a cell beside it; none when it is not beside it.
    Cell GetNextCellInBorderDirection(Cell borderCell) const;
    // The earlier one when two are as close; none for an empty set.
    Cell GetClosest(float x, float y, float z) const;
    Cell GetClosest(Cell vec) const
    {
        return GetClosest(
            static_cast<float>(vec.X()), static_cast<float>(vec.Y()), static_cast<float>(vec.Z()));
    }

    // Cuts the set into boxes, each grown from the earliest cell that is left.
    std::vector<Rectangle2D> GetLargestRectangles() const;

    template <class M>
    Array2D<M> ToArray(const M& data) const
    {
        Array2D<M> array(Bounds().Width, Bounds().Height, Bounds().X, Bounds().Y);
        for (const Cell cell : _cells)
            array.set(cell.X(), cell.Y(), data);
        return array;
    }

    // Appended to the bytes, and taken off their front. Cells that a form cannot hold throw, and so do bytes
    // that end too early; nothing has changed then. The compact form keeps up to 255 boxes near 0, 0, 0.
    void Serialize(std::string& bytes) const;
    void SerializeCompact(std::string& bytes) const;
    void Deserialize(std::string_view& bytes);
    void DeserializeCompact(std::string_view& bytes);

private:
    bool Has(Cell cell) const;

    std::vector<Cell> _cells;
    std::unordered_set<Cell> _index; // the same cells, once they are too many to walk
    mutable std::optional<Rectangle2D> _bounds;
};

}
