#pragma once

#include "core/Collections.h"
#include "geometry/Vector2D.h"

#include <ranges>

// Draws from core::CosmeticRandom, for what only has to look lively.
namespace geometry::Rnd {

// Returns a vector in any direction. Its length is at least minLength and reaches the sum of the two lengths.
Vector2D V2D(float minLength, float maxLength);

// Returns any one of the elements, or the default value of their type when there is none.
template <std::ranges::forward_range Items>
std::ranges::range_value_t<Items> Draw(Items&& from)
{
    const ptrdiff_t count = std::ranges::distance(from);
    if (count == 0)
        return {};
    const ptrdiff_t index = std::uniform_int_distribution<ptrdiff_t>(0, count - 1)(core::CosmeticRandom());
    return *std::ranges::next(std::ranges::begin(from), index);
}

}
