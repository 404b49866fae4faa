#pragma once

#include "engine/base/OrderedMap.h"

#include <string>

namespace net {

// Adds fields to the headers of a request, and returns the headers. A field that is there already throws, and
// so does a line break, which would begin another field.
class WWWHeaders {
public:
    using Headers = engine::OrderedMap<std::string, std::string>;

    static std::string CreateAuthorization(
        const std::string& userName, const std::string& password); // "Basic ..."
    static Headers& AddAuthorizationHeader(
        Headers& headers, const std::string& userName, const std::string& password);
    static Headers& AddCookieHeader(Headers& headers, const std::string& cookie);
    static Headers& AddHeaderField(Headers& headers, const std::string& fieldName, const std::string& value);
};

}
