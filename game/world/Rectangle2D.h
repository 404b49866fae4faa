#pragma once

#include "world/Cell.h"

namespace world {

// The pivot of a box's turn.
struct Point2D {
    int X = 0;
    int Y = 0;

    bool operator==(const Point2D&) const = default;
    std::string ToString() const;
};

inline Point2D operator-(Point2D a, Point2D b) { return {a.X - b.X, a.Y - b.Y}; }

// A box of cells. The tests against cells and boxes are flat: they want the same level and ignore the depth,
// except whether one box lies in another.
struct Rectangle2D {
    int X = 0;
    int Y = 0;
    int Width = 0;
    int Height = 0;
    int Z = 0;
    int Depth = 0;

    bool operator==(const Rectangle2D&) const = default;

    // The first column, row and level past the box.
    int X2() const { return X + Width; }
    int Y2() const { return Y + Height; }
    int Z2() const { return Z + Depth; }
    int Area() const { return Width * Height * Depth; }

    void AddCell(Cell v) { Merge({v.X(), v.Y(), 1, 1, v.Z(), 1}); }
    void Merge(const Rectangle2D& other);
    void Translate(int tx, int ty, int tz);
    Rectangle2D Translated(int tx, int ty, int tz) const;

    // Turns in the opposite sense to Cell::RotatedAround.
    void RotateAround90(Point2D pivot, double degrees);

    bool Contains(Cell v) const { return Contains(v.X(), v.Y(), v.Z()); }
    bool Contains(int x, int y, int z) const;
    bool Contains(const Rectangle2D& other) const;
    bool Intersects(const Rectangle2D& other) const;
    bool HasContact(const Rectangle2D& other) const; // a shared border, corners not counted
    bool HasContactOrIntersects(const Rectangle2D& other) const; // corners count
    bool HasContactOrContains(Cell cell) const;

    std::string ToString() const;

    static const engine::Table kTable;
};

}
