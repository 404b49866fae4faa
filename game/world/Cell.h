#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Values.h"

#include <functional>
#include <string>

namespace world {

// One position of the world grid: column X and row Y on the ground, level Z above it. There is one shared
// instance for each coordinate, so this is only a reference to it: one word to copy, compare or hash. A
// Cell() refers to none.
class Cell {
public:
    Cell() = default;
    static Cell GetCell(int x, int y, int z);
    static const Cell Empty; // the cell 0, 0, 0

    int X() const { return Shared().X; }
    int Y() const { return Shared().Y; }
    int Z() const { return Shared().Z; }

    explicit operator bool() const { return _shared; }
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
    struct Position {
        int X, Y, Z;
        bool operator==(const Position&) const = default;
    };
    struct Hash {
        size_t operator()(const Position& p) const;
    };

    const Position& Shared() const
    {
        if (!_shared)
            engine::ThrowNull(typeid(Cell).name());
        return *_shared;
    }

    const Position* _shared = nullptr;

    friend std::hash<Cell>;
};

}

// By coordinates, so that no order ever depends on addresses.
template <>
struct std::hash<world::Cell> {
    size_t operator()(world::Cell cell) const { return world::Cell::Hash()(cell.Shared()); }
};

// Stored as {"x": 3, "y": 7, "z": 0}; none is null.
template <>
struct engine::Form<world::Cell> {
    static bool Read(const JsonValue& json, world::Cell& cell);
    static void Write(JsonWriter& json, const world::Cell& cell);
};
