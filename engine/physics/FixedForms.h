#pragma once

#include "engine/base/Values.h"
#include "engine/physics/FixedVector.h"

// A fixed-point number is written as a decimal in prefabs: "0.5".
template <>
struct engine::Form<engine::Fixed> {
    static bool Read(std::string_view text, Fixed& value);
    static std::string Write(const Fixed& value);
};

// A vector is written as its decimals in prefabs: "0.5 -2". In JSON it is the list of the raw values of its
// components, so that no bit is lost; anything but a list reads as zero, and too short a list is refused.
template <>
struct engine::Form<engine::FixedVector2> {
    static bool Read(std::string_view text, FixedVector2& value);
    static std::string Write(const FixedVector2& value);
    static bool Read(const JsonValue& json, FixedVector2& value);
    static void Write(JsonWriter& json, const FixedVector2& value);
};

template <>
struct engine::Form<engine::FixedVector3> {
    static bool Read(std::string_view text, FixedVector3& value);
    static std::string Write(const FixedVector3& value);
    static bool Read(const JsonValue& json, FixedVector3& value);
    static void Write(JsonWriter& json, const FixedVector3& value);
};

template <>
struct engine::Form<engine::FixedQuaternion> {
    static bool Read(std::string_view text, FixedQuaternion& value);
    static std::string Write(const FixedQuaternion& value);
    static bool Read(const JsonValue& json, FixedQuaternion& value);
    static void Write(JsonWriter& json, const FixedQuaternion& value);
};
