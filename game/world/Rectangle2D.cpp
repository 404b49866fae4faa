/*
 * Does the arithmetic of cell boxes as half-open ranges: a box runs from X up to, but not
 * including, X2, and likewise on the other axes. Merging, shifting and turning produce new edges,
 * while the tests compare the edges of two boxes. Since X2 is the first column past the box,
 * strict comparisons find shared cells and equality finds borders that touch.
 */
#include "world/Rectangle2D.h"

#include "engine/base/Table.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace world {

const engine::Table Rectangle2D::kTable = engine::Describe<Rectangle2D>("Rectangle2D",
    {
        {"X", &Rectangle2D::X},
        {"Y", &Rectangle2D::Y},
        {"Z", &Rectangle2D::Z},
        {"Width", &Rectangle2D::Width},
        {"Height", &Rectangle2D::Height},
        {"Depth", &Rectangle2D::Depth},
    });

std::string Point2D::ToString() const { return fmt::format("Point2D({}:{})", X, Y); }

void Rectangle2D::Merge(const Rectangle2D& other)
{
    // The far edges are taken before X, Y and Z change, since they are computed from these.
    // Columns 2 to 4 merged with column 0 give x2 = 5, X = 0 and Width = 5.
    const int x2 = std::max(X2(), other.X2());
    const int y2 = std::max(Y2(), other.Y2());
    const int z2 = std::max(Z2(), other.Z2());
    X = std::min(X, other.X);
    Y = std::min(Y, other.Y);
    Z = std::min(Z, other.Z);
    Width = x2 - X;
    Height = y2 - Y;
    Depth = z2 - Z;
}

void Rectangle2D::Translate(int tx, int ty, int tz)
{
    X += tx;
    Y += ty;
    Z += tz;
}

Rectangle2D Rectangle2D::Translated(int tx, int ty, int tz) const
{
    return {X + tx, Y + ty, Width, Height, Z + tz, Depth};
}

void Rectangle2D::RotateAround90(Point2D pivot, double degrees)
{
    if (std::fmod(degrees, 90) != 0) // NaN too
        throw engine::Error(fmt::format("degrees must be a numerous of 90° but it is {}", degrees));
    // Rounding removes the tiny errors of sin and cos at quarter turns and leaves exactly 0, 1 or
    // -1.
    const int s = static_cast<int>(std::nearbyint(std::sin(degrees * M_PI / 180)));
    const int c = static_cast<int>(std::nearbyint(std::cos(degrees * M_PI / 180)));
    const auto turned = [&](int x, int y) {
        const Point2D d = Point2D{x, y} - pivot;
        return Point2D{pivot.X + c * d.X - s * d.Y, pivot.Y + s * d.X + c * d.Y};
    };
    // Turns the two opposite corner cells, hence the -1, and takes the lesser coordinates as the
    // new corner. A box at 0:0, 3 wide and 1 high, turned by 90 about 0:0 has its last cell go
    // from 2:0 to 0:2; it stays at 0:0 and becomes 1 wide and 3 high.
    const Point2D first = turned(X, Y);
    const Point2D last = turned(X2() - 1, Y2() - 1);
    X = std::min(first.X, last.X);
    Y = std::min(first.Y, last.Y);
    if (s != 0)
        std::swap(Width, Height);
}

bool Rectangle2D::Contains(int x, int y, int z) const
{
    return X <= x && x < X2() && Y <= y && y < Y2() && z == Z;
}

bool Rectangle2D::Contains(const Rectangle2D& other) const
{
    return X <= other.X && other.X2() <= X2() && Y <= other.Y && other.Y2() <= Y2() && Z <= other.Z
        && other.Z2() <= Z2();
}

bool Rectangle2D::Intersects(const Rectangle2D& other) const
{
    return X < other.X2() && other.X < X2() && Y < other.Y2() && other.Y < Y2() && Z == other.Z;
}

bool Rectangle2D::HasContact(const Rectangle2D& other) const
{
    // Touching edges count only where the other axis overlaps. Of two boxes of 2 by 2, one at 0:0
    // has contact with one at 2:1, but not with one at 2:2, where neither axis overlaps.
    const bool columnsOverlap = X < other.X2() && other.X < X2();
    const bool rowsOverlap = Y < other.Y2() && other.Y < Y2();
    return Z == other.Z
        && ((columnsOverlap && (Y2() == other.Y || other.Y2() == Y))
            || (rowsOverlap && (X2() == other.X || other.X2() == X)));
}

bool Rectangle2D::HasContactOrIntersects(const Rectangle2D& other) const
{
    // The comparisons admit equality, so ranges that merely touch pass on both axes, and the boxes
    // at 0:0 and 2:2 pass here.
    return other.X2() >= X && X2() >= other.X && other.Y2() >= Y && Y2() >= other.Y && Z == other.Z;
}

bool Rectangle2D::HasContactOrContains(Cell cell) const
{
    return HasContactOrIntersects({cell.X(), cell.Y(), 1, 1, cell.Z(), 1});
}

std::string Rectangle2D::ToString() const
{
    return fmt::format(
        "X: {}, Y: {}, Z: {}, Width: {}, Height: {}, Depth: {}", X, Y, Z, Width, Height, Depth);
}

}
