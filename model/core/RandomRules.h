#pragma once

#include <cstdint>
#include <string>

namespace core {

// The numbers that client and server draw alike, one step a draw. Whatever changes the player's stored state
// by chance comes from here; the server repeats the draws in the same order.
class SynchronisedRandom {
public:
    struct Parameters {
        int64_t MaxValue = 2147483647; // the largest integer of the server
        int32_t Multiplier = 32719;
        int32_t Modulo = 32749;
        int32_t Add = 3;
    };

    SynchronisedRandom() = default;
    explicit SynchronisedRandom(const Parameters& parameters); // a modulo below 1 throws

    int32_t Base = 0; // the seed, then the state after the last draw

    // From 0 to max - 1; negative after a negative seed, so look up what it chooses with at().
    int32_t GetNextInt(int32_t max);

    std::string ToString() const; // for developers

private:
    Parameters _parameters;
};

}
