#pragma once

#include "engine/base/Errors.h"

#include <algorithm>
#include <limits>
#include <random>
#include <ranges>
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

// Returns the element with the smallest cost, and of equals the earliest. Each cost is computed once.
template <std::ranges::forward_range Items, class Cost>
std::ranges::range_value_t<Items> Best(Items&& source, Cost cost)
{
    auto best = std::ranges::begin(source);
    const auto end = std::ranges::end(source);
    if (best == end)
        throw engine::ArgumentError("Sequence contains no elements");
    auto least = cost(*best);
    for (auto item = std::next(best); item != end; ++item) {
        if (const auto itsCost = cost(*item); itsCost < least) {
            least = itsCost;
            best = item;
        }
    }
    return *best;
}

// As Best, but returns the default value unless some cost lies below the highest finite float.
template <std::ranges::input_range Items, class Cost>
std::ranges::range_value_t<Items> BestOrDefault(
    Items&& source, Cost cost, std::ranges::range_value_t<Items> defaultValue = {})
{
    float least = std::numeric_limits<float>::max();
    for (const auto& item : source) {
        if (const float itsCost = cost(item); itsCost < least) {
            least = itsCost;
            defaultValue = item;
        }
    }
    return defaultValue;
}

// A list whose indices begin anew behind its end. It works on the list that it is given, which must outlive
// it. An index that would lie before the list's beginning throws, and so does any index into an empty list.
template <class T>
class RingList {
public:
    explicit RingList(std::vector<T>& list)
        : _wrapped(list)
    {
    }

    T& operator[](int index) const { return *At(index); }
    void Insert(int index, T item) { _wrapped.insert(At(index), std::move(item)); }
    void RemoveAt(int index) { _wrapped.erase(At(index)); }

    auto begin() const { return _wrapped.begin(); }
    auto end() const { return _wrapped.end(); }
    int Count() const { return static_cast<int>(_wrapped.size()); }
    bool Contains(const T& item) const { return IndexOf(item) >= 0; }
    void Add(T item) { _wrapped.push_back(std::move(item)); }
    void Clear() { _wrapped.clear(); }

    // Returns -1 for an item that is not there.
    int IndexOf(const T& item) const
    {
        const auto found = std::ranges::find(_wrapped, item);
        return found == end() ? -1 : static_cast<int>(found - begin());
    }

    // Removes the first such item, and returns whether there was one.
    bool Remove(const T& item)
    {
        const int index = IndexOf(item);
        if (index >= 0)
            RemoveAt(index);
        return index >= 0;
    }

private:
    auto At(int index) const
    {
        if (_wrapped.empty() || index % Count() < 0)
            throw engine::OutOfRange("the ring has no element at this index");
        return begin() + index % Count();
    }

    std::vector<T>& _wrapped;
};

// From 0 to mod - 1, also for a negative x.
constexpr int PositiveModulo(int x, int mod) { return (x % mod + mod) % mod; }

}
