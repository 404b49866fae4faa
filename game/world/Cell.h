#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Values.h"

#include <functional>
#include <string>

namespace world {

// One position of the world grid: column X and row Y on the ground, level Z above it. A plain value, so equal
// coordinates are the same cell everywhere and on every thread. A Cell() is none.
class Cell {
public:
    Cell() = default;
    static Cell GetCell(int x, int y, int z); // none may be greater than 32767
    static const Cell Empty; // the cell 0, 0, 0

    int X() const { return Existing()._x; }
    int Y() const { return Existing()._y; }
    int Z() const { return Existing()._z; }

    explicit operator bool() const { return _exists; }
    bool operator==(const Cell&) const = default;

    Cell Translated(Cell other) const { return Translated(other.X(), other.Y(), other.Z()); }
    Cell Translated(int tx, int ty, int tz) const { return GetCell(X() + tx, Y() + ty, Z() + tz); }

    // By quarter turns: (x, y) goes to (centerX + y - centerY, centerY - x + centerX), truncated toward zero.
    Cell RotatedAround(float centerX, float centerY, double rad) const;

    double Distance(Cell v) const { return Distance(v.X(), v.Y(), v.Z()); }
    double Distance(double x, double y, double z) const;
    double DistanceSqr(Cell cell) const;

    std::string ToString() const;

private:
    const Cell& Existing() const
    {
        if (!_exists)
            engine::ThrowNull(typeid(Cell).name());
        return *this;
    }

    int _x = 0;
    int _y = 0;
    int _z = 0;
    bool _exists = false;
};

}

template <>
struct std::hash<world::Cell> {
    size_t operator()(world::Cell cell) const
    {
        return (static_cast<size_t>(static_cast<uint32_t>(cell.X())) * 0x9E3779B1u
                   + static_cast<uint32_t>(cell.Y()))
            * 0x9E3779B1u
            + static_cast<uint32_t>(cell.Z());
    }
};

// Stored as {"x": 3, "y": 7, "z": 0}; none is null.
template <>
struct engine::Form<world::Cell> {
    static bool Read(const JsonValue& json, world::Cell& cell);
    static void Write(JsonWriter& json, const world::Cell& cell);
};
