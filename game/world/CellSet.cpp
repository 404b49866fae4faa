#include "world/CellSet.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <span>
#include <tuple>

namespace world {
namespace {

constexpr size_t kWalkable = 16; // the footprint of a ground tile

struct Step {
    int x, y, z;
};

// The neighbours on the same level come first.
constexpr Step kFaces[] = {{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}, {0, 0, 1}};

void Put(std::string& bytes, int value, size_t size, int min, int max)
{
    if (value < min || value > max)
        throw engine::OutOfRange("a cell set does not fit its stored form");
    for (size_t i = 0; i < size; ++i)
        bytes += static_cast<char>(value >> (8 * i));
}

std::string_view Take(std::string_view& bytes, size_t size)
{
    if (bytes.size() < size)
        throw engine::OutOfRange("a stored cell set ends too early");
    const std::string_view taken = bytes.substr(0, size);
    bytes.remove_prefix(size);
    return taken;
}

int Int16At(std::string_view bytes, size_t at)
{
    return static_cast<int16_t>(static_cast<uint8_t>(bytes[at]) | static_cast<uint8_t>(bytes[at + 1]) << 8);
}

}

bool CellSet::Has(Cell cell) const
{
    return _cells.size() <= kWalkable ? std::ranges::find(_cells, cell) != _cells.end()
                                      : _index.contains(cell);
}

bool CellSet::operator==(const CellSet& other) const
{
    return Count() == other.Count() && std::ranges::all_of(other, [this](Cell cell) { return Has(cell); });
}

const Rectangle2D& CellSet::Bounds() const
{
    if (!_bounds) {
        _bounds.emplace();
        if (!_cells.empty())
            _bounds = Rectangle2D{_cells[0].X(), _cells[0].Y(), 1, 1, _cells[0].Z(), 1};
        for (const Cell cell : _cells)
            _bounds->AddCell(cell);
    }
    return *_bounds;
}

void CellSet::Clear()
{
    _cells.clear();
    _index.clear();
    _bounds.reset();
}

void CellSet::Add(Cell cell)
{
    if (Has(cell))
        return;
    _cells.push_back(cell);
    _bounds.reset();
    if (_cells.size() == kWalkable + 1)
        _index.insert(_cells.begin(), _cells.end());
    else if (_cells.size() > kWalkable)
        _index.insert(cell);
}

void CellSet::Add(int x, int y, int width, int height, int z, int depth)
{
    for (int i = x; i < x + width; ++i) {
        for (int j = y; j < y + height; ++j) {
            for (int k = z; k < z + depth; ++k)
                Add(Cell::GetCell(i, j, k));
        }
    }
}

void CellSet::Remove(int x, int y, int width, int height, int z, int depth)
{
    const Rectangle2D box{x, y, width, height, z, depth};
    std::vector<Cell> left;
    for (const Cell cell : _cells) {
        if (!box.Contains({cell.X(), cell.Y(), 1, 1, cell.Z(), 1}))
            left.push_back(cell);
    }
    Clear();
    Add(left);
}

CellSet CellSet::Translated(int tx, int ty, int tz) const
{
    CellSet moved;
    TranslatedCopyTo(tx, ty, moved, tz);
    return moved;
}

void CellSet::TranslatedCopyTo(int tx, int ty, CellSet& target, int tz) const
{
    target.Clear();
    for (const Cell cell : _cells)
        target.Add(cell.Translated(tx, ty, tz));
}

CellSet CellSet::RotatedAround(float centerX, float centerY, double rad) const
{
    CellSet turned;
    RotatedAroundCopyTo(centerX, centerY, rad, turned);
    return turned;
}

void CellSet::RotatedAroundCopyTo(float centerX, float centerY, double rad, CellSet& target) const
{
    target.Clear();
    for (const Cell cell : _cells)
        target.Add(cell.RotatedAround(centerX, centerY, rad));
}

bool CellSet::Contains(Cell vec) const { return Bounds().Contains(vec) && Has(vec); }

bool CellSet::Contains(const CellSet& other) const
{
    return Bounds().Contains(other.Bounds())
        && std::ranges::all_of(other, [this](Cell cell) { return Contains(cell); });
}

bool CellSet::Intersects(const CellSet& other) const
{
    return Bounds().Intersects(other.Bounds())
        && std::ranges::any_of(other, [this](Cell cell) { return Contains(cell); });
}

bool CellSet::HasContactOrIntersects(const CellSet& other) const
{
    return Bounds().HasContactOrIntersects(other.Bounds())
        && std::ranges::any_of(other, [this](Cell cell) { return HasContactOrContains(cell); });
}

bool CellSet::HasContactOrContains(Cell cell) const
{
    if (Contains(cell))
        return true;
    return Bounds().HasContactOrContains(cell) && std::ranges::any_of(kFaces, [&](Step step) {
        return Contains(cell.Translated(step.x, step.y, step.z));
    });
}

Cell CellSet::GetTopLeftCell() const
{
    if (_cells.empty())
        return Cell::Empty;
    return *std::ranges::min_element(
        _cells, {}, [](Cell cell) { return std::tuple(cell.X(), cell.Y(), cell.Z()); });
}

void CellSet::CalcBarycenter(float& x, float& y) const
{
    x = y = 0;
    for (const Cell cell : _cells) {
        x += cell.X() + 0.5f;
        y += cell.Y() + 0.5f;
    }
    x /= static_cast<float>(_cells.size());
    y /= static_cast<float>(_cells.size());
}

CellSet CellSet::GetBorderingCells(bool includeDepthBorders) const
{
    CellSet border;
    for (const Cell cell : _cells) {
        for (const Step step : std::span(kFaces, includeDepthBorders ? 6 : 4)) {
            const Cell neighbour = cell.Translated(step.x, step.y, step.z);
            if (!Has(neighbour))
                border.Add(neighbour);
        }
    }
    return border;
}

CellSet CellSet::GetInnerRimCells() const
{
    constexpr Step kAround[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}};
    CellSet rim;
    for (const Cell cell : _cells) {
        if (std::ranges::any_of(kAround,
                [&](Step step) { return !Contains(Cell::GetCell(cell.X() + step.x, cell.Y() + step.y, 0)); }))
            rim.Add(cell);
    }
    return rim;
}

Cell CellSet::GetNextCellInBorderDirection(Cell borderCell) const
{
    constexpr Step kAway[] = {{1, 0}, {-1, 0}, {0, -1}, {0, 1}};
    for (const Step step : kAway) {
        if (Has(Cell::GetCell(borderCell.X() - step.x, borderCell.Y() - step.y, 0)))
            return Cell::GetCell(step.x, step.y, 0);
    }
    return Cell();
}

Cell CellSet::GetClosest(float x, float y, float z) const
{
    Cell closest;
    double shortest = std::numeric_limits<double>::infinity();
    for (const Cell cell : _cells) {
        const double distance = cell.Distance(x, y, z);
        if (distance < shortest) {
            shortest = distance;
            closest = cell;
        }
    }
    return closest;
}

std::vector<Rectangle2D> CellSet::GetLargestRectangles() const
{
    std::unordered_set<Cell> remaining(_cells.begin(), _cells.end());
    const auto isFree = [&](const Rectangle2D& strip) {
        for (int x = strip.X; x < strip.X2(); ++x) {
            for (int y = strip.Y; y < strip.Y2(); ++y) {
                if (!remaining.contains(Cell::GetCell(x, y, strip.Z)))
                    return false;
            }
        }
        return true;
    };
    std::vector<Rectangle2D> boxes;
    for (const Cell seed : _cells) {
        if (!remaining.contains(seed))
            continue;
        Rectangle2D box{seed.X(), seed.Y(), 1, 1, seed.Z(), 1};
        for (bool grown = true; grown;) {
            const Rectangle2D sides[] = {
                {box.X - 1, box.Y, 1, box.Height, box.Z, 1},
                {box.X2(), box.Y, 1, box.Height, box.Z, 1},
                {box.X, box.Y - 1, box.Width, 1, box.Z, 1},
                {box.X, box.Y2(), box.Width, 1, box.Z, 1},
            };
            const auto side = std::ranges::find_if(sides, isFree);
            grown = side != std::end(sides);
            if (grown)
                box.Merge(*side);
        }
        for (int x = box.X; x < box.X2(); ++x) {
            for (int y = box.Y; y < box.Y2(); ++y)
                remaining.erase(Cell::GetCell(x, y, box.Z));
        }
        boxes.push_back(box);
    }
    return boxes;
}

void CellSet::Serialize(std::string& bytes) const
{
    std::string form;
    Put(form, Count(), 4, 0, INT32_MAX);
    for (const Cell cell : _cells) {
        for (const int coordinate : {cell.X(), cell.Y(), cell.Z()})
            Put(form, coordinate, 2, INT16_MIN, INT16_MAX);
    }
    bytes += form;
}

void CellSet::Deserialize(std::string_view& bytes)
{
    std::string_view rest = bytes;
    const std::string_view head = Take(rest, 4);
    const size_t count = static_cast<uint16_t>(Int16At(head, 0))
        | static_cast<size_t>(static_cast<uint16_t>(Int16At(head, 2))) << 16;
    const std::string_view cells = Take(rest, count * 6);
    Clear();
    for (size_t at = 0; at < cells.size(); at += 6)
        Add(Cell::GetCell(Int16At(cells, at), Int16At(cells, at + 2), Int16At(cells, at + 4)));
    bytes = rest;
}

void CellSet::SerializeCompact(std::string& bytes) const
{
    const std::vector<Rectangle2D> boxes = GetLargestRectangles();
    std::string form;
    Put(form, static_cast<int>(boxes.size()), 1, 0, UINT8_MAX);
    for (const Rectangle2D& box : boxes) {
        for (const int corner : {box.X, box.Y, box.Z})
            Put(form, corner, 1, INT8_MIN, INT8_MAX);
        for (const int extent : {box.Width, box.Height, box.Depth})
            Put(form, extent, 1, 0, UINT8_MAX);
    }
    bytes += form;
}

void CellSet::DeserializeCompact(std::string_view& bytes)
{
    std::string_view rest = bytes;
    const size_t count = static_cast<uint8_t>(Take(rest, 1)[0]);
    const std::string_view boxes = Take(rest, count * 6);
    Clear();
    for (size_t at = 0; at < boxes.size(); at += 6) {
        const auto corner = [&](size_t i) { return static_cast<int>(static_cast<int8_t>(boxes[at + i])); };
        const auto extent = [&](size_t i) { return static_cast<int>(static_cast<uint8_t>(boxes[at + i])); };
        Add(corner(0), corner(1), extent(3), extent(4), corner(2), extent(5));
    }
    bytes = rest;
}

}
