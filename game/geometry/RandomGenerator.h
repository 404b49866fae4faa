#pragma once

#include "geometry/Vector2D.h"

#include <array>
#include <cstdint>
#include <vector>

namespace geometry {

// A small multiply-with-carry generator that gives the same numbers for the same seed on every machine. Z and
// W are its whole state. One generator belongs to one thread.
//
// Its real numbers reach 2 and not 1. So each real range is twice as wide as its bounds say, and NextBool is
// true half as often. The game uses only its whole numbers.
class RandomGenerator {
public:
    uint32_t Z;
    uint32_t W = 42;

    RandomGenerator(); // The seed is the millisecond of the present time.
    explicit RandomGenerator(int seed)
        : Z(static_cast<uint32_t>(seed))
    {
    }
    void Reseed(uint32_t z, uint32_t w) { Z = z, W = w; }

    // The upper bound is never reached, and a range without a number throws.
    int Next() { return Next(INT32_MAX); }
    int Next(int max); // The sign of max does not count.
    int Next(int min, int max) { return min + Next(max - min); }

    double NextDouble() { return InternalNext() / static_cast<double>(INT32_MAX); }
    double NextDouble(double max) { return NextDouble() * max; }
    double NextDouble(double min, double max) { return (max - min) * NextDouble() + min; }
    float NextFloat() { return static_cast<float>(NextDouble()); }
    float NextFloat(float max) { return static_cast<float>(NextDouble(max)); }
    float NextFloat(double min, double max) { return static_cast<float>(NextDouble(min, max)); }
    bool NextBool(double chance = 0.5) { return NextDouble() <= chance; }
    Vector2D NextVector(float minLength, float maxLength);

    // An empty list gives the default value and draws nothing; an empty array throws.
    template <class T>
    T PickOne(const std::vector<T>& list)
    {
        return list.empty() ? T() : list[NextIndex(list.size())];
    }
    template <class T, size_t Count>
    T PickOne(const std::array<T, Count>& array)
    {
        return array[NextIndex(Count)];
    }

private:
    uint32_t InternalNext();
    size_t NextIndex(size_t count) { return static_cast<size_t>(Next(static_cast<int>(count))); }
};

}
