#pragma once

#include "engine/base/Colour.h"
#include "engine/scene/Object.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// Names a value that can be moved, seen from some object: "Header:Group.Alpha", "Icon:position", ":scale",
// ":angles.z", ":offset.x". In front of ":" stands a path as in prefabs, or "@Hips" for the first object of
// that name anywhere below. Position, scale and angles are those within the parent; on a canvas, where the
// layout decides on the position, offset is how far it is away from there.
struct PropertyName {
    enum class Kind : uint8_t { Position, Rotation, Angles, Scale, Offset, Field };

    std::string Path;
    Kind Is = Kind::Position;
    const Table* Class = nullptr; // of the component
    std::string Field;
    uint8_t First = 0, Parts = 3; // of x, y, z, w

    // Throws ArgumentError when no class or field is called so, or its value is none that moves.
    static PropertyName Parse(std::string_view text);
    bool operator==(const PropertyName&) const = default;
};

// Such a value on a living object. All kinds are handled as up to four numbers; rotations as x, y, z, w.
class Property {
public:
    // Not alive when there is no such object or component.
    static Property Find(Object& from, const PropertyName& name);

    bool IsAlive() const { return _owner.IsAlive(); }
    bool IsRotation() const { return _kind == PropertyName::Kind::Rotation; }
    glm::vec4 Get() const;
    void Set(const glm::vec4& value) const;

private:
    engine::Transform& Place() const;
    float* FieldNumbers() const;
    glm::vec4 GetWhole() const; // all four numbers, also those that this property does not move

    Handle<Living> _owner; // the component of a field, the Rect of an offset, else the object
    PropertyName::Kind _kind = PropertyName::Kind::Position;
    uint8_t _first = 0, _parts = 3;
    uint32_t _offset = 0; // of the field within its component
};

inline glm::vec4 ToNumbers(float value) { return {value, 0, 0, 0}; }
inline glm::vec4 ToNumbers(const glm::vec2& value) { return {value, 0, 0}; }
inline glm::vec4 ToNumbers(const glm::vec3& value) { return {value, 0}; }
inline glm::vec4 ToNumbers(const glm::vec4& value) { return value; }
inline glm::vec4 ToNumbers(const Colour& value) { return {value.R, value.G, value.B, value.A}; }

}
