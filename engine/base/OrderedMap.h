/*
 * Keeps pairs in a vector in the order of their insertion and compares keys from the front at each
 * lookup, so the cost of a lookup grows with the count.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <utility>
#include <vector>

namespace engine {

// A small map that keeps the order in which its keys came; looked up by walking.
template <class K, class T>
class OrderedMap {
public:
    using key_type = K;
    using mapped_type = T;
    using value_type = std::pair<K, T>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> items)
        : _items(items)
    {
    }

    T& operator[](const K& key)
    {
        if (T* item = Find(key))
            return *item;
        // A missing key is added at the end with a value-initialized T. This may move the vector's
        // storage, so references, pointers and iterators taken earlier must not be used
        // afterwards.
        return _items.emplace_back(key, T()).second;
    }

    // Null when there is none.
    T* Find(const K& key) { return const_cast<T*>(std::as_const(*this).Find(key)); }
    const T* Find(const K& key) const
    {
        for (const value_type& item : _items) {
            if (item.first == key)
                return &item.second;
        }
        return nullptr;
    }

    bool Contains(const K& key) const { return Find(key) != nullptr; }
    bool Remove(const K& key)
    {
        return std::erase_if(_items, [&](const value_type& item) { return item.first == key; }) > 0;
    }

    size_t size() const { return _items.size(); }
    bool empty() const { return _items.empty(); }
    void clear() { _items.clear(); }
    void reserve(size_t count) { _items.reserve(count); }
    auto begin() { return _items.begin(); }
    auto end() { return _items.end(); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }
    // Compares pair by pair in order, so the same entries added in another order make an unequal
    // map.
    bool operator==(const OrderedMap&) const = default;

private:
    std::vector<value_type> _items;
};

}
