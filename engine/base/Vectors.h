#pragma once

#include "engine/base/Values.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Vectors as fields, written "1 2.5 -3"; a single number fills all parts.
namespace engine {

template <int N>
struct VectorForm {
    using V = glm::vec<N, float>;
    static bool Read(std::string_view text, V& value);
    static std::string Write(const V& value);
};

template <>
struct Form<glm::vec2> : VectorForm<2> {
};
template <>
struct Form<glm::vec3> : VectorForm<3> {
};
template <>
struct Form<glm::vec4> : VectorForm<4> {
};

}
