#include "model/core/RandomRules.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace core {

SynchronisedRandom::SynchronisedRandom(const Parameters& parameters)
    : _parameters(parameters)
{
    if (parameters.Modulo < 1)
        throw engine::ArgumentError(
            "the modulo of the random numbers is " + std::to_string(parameters.Modulo));
}

int32_t SynchronisedRandom::GetNextInt(int32_t max)
{
    if (max < 1)
        throw engine::ArgumentError("a random number below " + std::to_string(max));
    const auto& [maxValue, multiplier, modulo, add] = _parameters;
    const float steps = std::ceil(static_cast<float>(maxValue) / static_cast<float>(multiplier));
    const auto largest = static_cast<int32_t>(int64_t{engine::ToInt32(steps)} - add);
    if (Base > largest)
        Base = 1;
    Base = static_cast<int32_t>(int64_t{multiplier} * Base + add) % modulo;
    return Base % max;
}

std::string SynchronisedRandom::ToString() const
{
    return fmt::format(
        "[TotallyRandomNumberGenerator]Max:{}\nMultiplier:{}\nMax:{}\nAdd:{}\nCurrentBase:{}\n",
        _parameters.MaxValue, _parameters.Multiplier, _parameters.Modulo, _parameters.Add, Base);
}

}
