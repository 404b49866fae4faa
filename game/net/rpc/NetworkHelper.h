#pragma once

#include <string>

namespace net {

class NetworkHelper {
public:
    // Returns whether the address answers HEAD with status 200. It blocks for up to 15 seconds.
    static bool IsUrlReachable(const std::string& url);
};

}
