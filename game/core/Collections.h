#pragma once

#include "engine/base/Errors.h"

#include <algorithm>
#include <random>
#include <vector>

namespace core {

// For what only has to look lively: never for what the server or another player must compute too.
std::mt19937& CosmeticRandom();

// In random order.
template <class T>
std::vector<T> Randomized(std::vector<T> items)
{
    std::ranges::shuffle(items, CosmeticRandom());
    return items;
}

template <class T>
std::vector<T> GetRandomDistinctElements(std::vector<T> items, size_t count)
{
    if (count > items.size())
        throw engine::ArgumentError("count > this.Count");
    items = Randomized(std::move(items));
    items.erase(items.begin() + static_cast<ptrdiff_t>(count), items.end());
    return items;
}

// All whose key is the smallest.
template <class T, class Key>
std::vector<T> ElemenentsWithMin(const std::vector<T>& items, Key key)
{
    std::vector<T> smallest;
    for (const T& item : items) {
        if (!smallest.empty() && key(item) < key(smallest.front()))
            smallest.clear();
        if (smallest.empty() || !(key(smallest.front()) < key(item)))
            smallest.push_back(item);
    }
    return smallest;
}

// From 0 to mod - 1, also for a negative x.
constexpr int PositiveModulo(int x, int mod) { return (x % mod + mod) % mod; }

}
