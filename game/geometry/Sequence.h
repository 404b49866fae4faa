#pragma once

#include <cstddef>
#include <iterator>
#include <optional>
#include <ranges>
#include <type_traits>

namespace geometry {

// A range whose elements are computed one by one. A walk is a function object that returns the next element
// with each call, and nothing at the end. Each iterator has its own copy of the walk, so every pass starts
// afresh and any number of passes may be under way.
template <class Walk>
class Sequence : public std::ranges::view_base {
    // Holds a walk so that it can be assigned, which a lambda cannot.
    struct Holder {
        Holder() = default;
        explicit Holder(Walk walk)
            : Held(std::move(walk))
        {
        }
        Holder(const Holder&) = default;
        Holder(Holder&&) = default;
        Holder& operator=(Holder other)
        {
            Held.reset();
            if (other.Held)
                Held.emplace(std::move(*other.Held));
            return *this;
        }

        std::optional<Walk> Held;
    };

public:
    class Iterator {
    public:
        using value_type = typename std::invoke_result_t<Walk&>::value_type;
        using difference_type = ptrdiff_t;

        Iterator() = default;
        explicit Iterator(const Holder& walk)
            : _walk(walk)
            , _current((*_walk.Held)())
        {
        }

        value_type operator*() const { return *_current; }
        Iterator& operator++()
        {
            _current = (*_walk.Held)();
            ++_position;
            return *this;
        }
        Iterator operator++(int)
        {
            Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return _position == other._position; }
        bool operator==(std::default_sentinel_t) const { return !_current; }

    private:
        Holder _walk;
        std::optional<value_type> _current;
        size_t _position = 0;
    };

    explicit Sequence(Walk walk)
        : _start(std::move(walk))
    {
    }

    Iterator begin() const { return Iterator(_start); }
    std::default_sentinel_t end() const { return {}; }

private:
    Holder _start;
};

}
