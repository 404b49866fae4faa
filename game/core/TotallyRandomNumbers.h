#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"

#include <cstdint>

namespace core {

// The random numbers that the server repeats, seeded by the player's record. Changes draw from the same
// state with model::Club::Draw; a draw outside a change is one that the server never makes. For what only has
// to look lively take CosmeticRandom.
class TotallyRandomNumbers : public IService {
public:
    virtual int32_t GetNextInt(int32_t max) = 0;
    virtual std::string ToString() = 0; // the state of the generator, for developers
};

class ZeRand {
public:
    // From 0 to max - 1. One draw a statement: the server must make the same ones in the same order.
    static int32_t Get(int32_t max)
    {
        return ServiceLocator::Instance()->GetService<TotallyRandomNumbers>()->GetNextInt(max);
    }
};

}
