#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Values.h"

#include <string>
#include <string_view>

namespace engine {
class Clip;
}

namespace animation {

// A number that runs over time. It is written as the keys of a clip's track are: "0 0, 0.5 1 SineOut, 1 0".
class Curve {
public:
    Curve() = default;
    explicit Curve(std::string_view keys); // Throws when the keys cannot be read. An empty text has none.

    bool HasKeys() const { return static_cast<bool>(_clip); }
    // Both return 0 for a curve without keys.
    float Length() const;
    float At(float time) const;

    const std::string& Keys() const { return _keys; }
    bool operator==(const Curve& other) const { return _keys == other._keys; }

private:
    std::string _keys;
    engine::Ref<engine::Clip> _clip; // It has the one track.
};

}

template <>
struct engine::Form<animation::Curve> {
    static bool Read(std::string_view text, animation::Curve& value);
    static std::string Write(const animation::Curve& value) { return value.Keys(); }
};
