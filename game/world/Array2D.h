#pragma once

#include "engine/base/Errors.h"

#include <algorithm>
#include <vector>

namespace world {

// A dense plane of elements whose first one may lie at any column and row of the grid. An element that holds
// the type's default counts as empty: get answers as it does outside the array.
template <class T>
class Array2D {
public:
    Array2D(int width, int height, int left, int top)
        : _offsetX(-left)
        , _offsetY(-top)
        , _sizeX(width)
        , _sizeY(height)
    {
        if (width < 0 || height < 0)
            throw engine::OutOfRange("an array cannot have a negative size");
        clear();
    }

    int left() const { return -_offsetX; }
    int top() const { return -_offsetY; }
    int right() const { return _sizeX - _offsetX - 1; } // the last column, not the one past it
    int bottom() const { return _sizeY - _offsetY - 1; }
    int width() const { return _sizeX; }
    int height() const { return _sizeY; }

    void fill(const T& content) { std::ranges::fill(_array, content); }
    void replace(const T& before, const T& after) { std::ranges::replace(_array, T(before), T(after)); }
    void clear() { _array.assign(static_cast<size_t>(_sizeX) * static_cast<size_t>(_sizeY), T()); }

    // Another window on the grid, with this array's elements wherever the two overlap.
    Array2D clipped(int x, int y, int width, int height) const
    {
        Array2D result(width, height, x, y);
        for (int row = std::max(y, top()); row <= std::min(result.bottom(), bottom()); ++row) {
            for (int column = std::max(x, left()); column <= std::min(result.right(), right()); ++column)
                result.set(column, row, directGet(column + _offsetX, row + _offsetY));
        }
        return result;
    }

    void set(int x, int y, const T& content) { _array[Index(x + _offsetX, y + _offsetY)] = content; }
    T get(int x, int y, const T& def) const { return localGet(x + _offsetX, y + _offsetY, def); }

    // The first element of the array is 0, 0 here, wherever it lies on the grid.
    T localGet(int x, int y, const T& def) const
    {
        if (!Holds(x, y))
            return def;
        const T element = directGet(x, y);
        return element == T() ? def : element;
    }
    T directGet(int x, int y) const { return _array[Index(x, y)]; }

private:
    bool Holds(int x, int y) const { return x >= 0 && x < _sizeX && y >= 0 && y < _sizeY; }

    size_t Index(int x, int y) const
    {
        if (!Holds(x, y))
            throw engine::OutOfRange("a position outside the array");
        return static_cast<size_t>(x) + static_cast<size_t>(y) * static_cast<size_t>(_sizeX);
    }

    int _offsetX;
    int _offsetY;
    int _sizeX;
    int _sizeY;
    std::vector<T> _array;
};

// The integer form, whose reads answer 0 outside.
class IntArray2D : public Array2D<int> {
public:
    IntArray2D()
        : Array2D(0, 0, 0, 0)
    {
    }
    using Array2D::Array2D;

    int getInt(int x, int y) const { return get(x, y, 0); }
    int localGetInt(int x, int y) const { return localGet(x, y, 0); }
    int directGetInt(int x, int y) const { return directGet(x, y); }
};

}
