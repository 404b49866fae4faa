#pragma once

#include "engine/physics/Fixed.h"

namespace engine {

// The random numbers of a match. Each call draws exactly once, so that two clients stay in step; a copy goes
// on with the same numbers.
class FixedRandom {
public:
    explicit FixedRandom(uint32_t seed)
        : _start(Mixed(seed))
    {
    }

    // From 0 to 1, both included.
    Fixed Value()
    {
        const uint32_t bits = Draw();
        return Fixed::FromRaw(static_cast<int64_t>(bits) + (bits >> 31));
    }

    // From `lower` up to, but without, `upper`; `lower` when there is nothing between them.
    int Range(int lower, int upper)
    {
        const int64_t size = std::max<int64_t>(static_cast<int64_t>(upper) - lower, 0);
        return static_cast<int>(lower + static_cast<int64_t>(static_cast<uint64_t>(size) * Draw() >> 32));
    }

    Fixed Range(Fixed lower, Fixed upper) { return lower + (upper - lower) * Value(); }

    // The seed and the count of draws are the whole state.
    uint64_t Draws() const { return _draws; }
    void SkipTo(uint64_t draws) { _draws = draws; }

private:
    uint32_t Draw() { return static_cast<uint32_t>(Mixed(_start + ++_draws * 0x9E3779B97F4A7C15) >> 32); }

    static uint64_t Mixed(uint64_t bits)
    {
        bits = (bits ^ (bits >> 30)) * 0xBF58476D1CE4E5B9;
        bits = (bits ^ (bits >> 27)) * 0x94D049BB133111EB;
        return bits ^ (bits >> 31);
    }

    uint64_t _start;
    uint64_t _draws = 0;
};

}
