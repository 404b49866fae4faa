#pragma once

#include <cstddef>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

// All that decides how a picture will look, noted before it is drawn. As long as the notes stay the same, so
// does the picture.
class PictureNotes {
public:
    void Begin()
    {
        std::swap(_now, _before);
        _now.clear();
    }
    template <class T>
    requires std::is_trivially_copyable_v<T>
    void Add(const T& value) { AddAll(std::span(&value, 1)); }
    template <class T>
    void AddAll(std::span<const T> values)
    {
        const auto bytes = std::as_bytes(values);
        _now.insert(_now.end(), bytes.begin(), bytes.end());
    }
    bool HaveChanged() const { return _now != _before; }

private:
    std::vector<std::byte> _now, _before;
};

}
