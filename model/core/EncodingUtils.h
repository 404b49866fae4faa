#pragma once

#include <string>
#include <string_view>

namespace core {

class EncodingUtils {
public:
    // What this installation logs in with: 128 hexadecimal digits made from its secret, the same after every
    // start.
    static std::string GetUniqueDeviceIdentifier();
    // Of the text as ASCII: any other character counts as "?".
    static std::string GetMd5Sum(std::string_view text);
};

}
