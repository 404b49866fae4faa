#pragma once

#include "engine/base/Bytes.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

namespace match {

// Returns 32 upper-case hexadecimal digits that are equal for equal values on every machine, so that
// developers can compare two games at a glance. They are the MD5 digest of the value's JSON text.
template <class T>
std::string GenerateKey(const T& value)
{
    const std::string json = engine::ToJson(value);
    if (json == "null")
        throw engine::ArgumentError("Null as parameter is not allowed");
    return engine::ToUpper(engine::Md5(json));
}

}
