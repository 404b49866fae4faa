#pragma once

#include <string_view>

namespace resources {

// Returns whether a name from the content may become part of a path: it cannot lead out of its folder.
inline bool IsSafeName(std::string_view name)
{
    return !name.starts_with('/') && name.find("..") == name.npos;
}

}
