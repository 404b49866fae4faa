#include "world/Cell.h"

#include <fmt/format.h>

#include <cmath>
#include <unordered_set>

namespace world {

const Cell Cell::Empty = GetCell(0, 0, 0);

size_t Cell::Hash::operator()(const Position& p) const
{
    return (size_t(uint32_t(p.X)) * 0x9E3779B1u + uint32_t(p.Y)) * 0x9E3779B1u + uint32_t(p.Z);
}

// The table only grows, and only the main thread uses it.
Cell Cell::GetCell(int x, int y, int z)
{
    static std::unordered_set<Position, Hash> cells;
    auto found = cells.find({x, y, z});
    if (found == cells.end()) {
        constexpr int kMax = 32767;
        if (x > kMax || y > kMax || z > kMax)
            throw engine::OutOfRange(x > kMax ? "x" : y > kMax ? "y" : "z");
        found = cells.insert({x, y, z}).first;
    }
    Cell cell;
    cell._shared = &*found;
    return cell;
}

Cell Cell::RotatedAround(float centerX, float centerY, double rad) const
{
    const double s = std::nearbyint(std::sin(rad));
    const double c = std::nearbyint(std::cos(rad));
    const double dx = X() - double(centerX);
    const double dy = Y() - double(centerY);
    return GetCell(int(centerX + c * dx + s * dy), int(centerY - s * dx + c * dy), Z());
}

double Cell::Distance(double x, double y, double z) const
{
    const double dx = X() - x;
    const double dy = Y() - y;
    const double dz = Z() - z;
    return std::sqrt(dx * dx + dy * dy + dz * dz);
}

double Cell::DistanceSqr(Cell cell) const
{
    const double dx = X() - cell.X();
    const double dy = Y() - cell.Y();
    const double dz = Z() - cell.Z();
    return dx * dx + dy * dy + dz * dz;
}

std::string Cell::ToString() const { return fmt::format("[{}:{}:{}]", X(), Y(), Z()); }

}
