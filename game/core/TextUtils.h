#pragma once

#include <string>
#include <string_view>

namespace core::TextUtils {

// Returns the text as it is when it does not contain `search`.
inline std::string ReplaceFirst(std::string text, std::string_view search, std::string_view replace)
{
    if (const size_t place = text.find(search); place != std::string::npos)
        text.replace(place, search.size(), replace);
    return text;
}

}
