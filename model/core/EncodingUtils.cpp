#include "model/core/EncodingUtils.h"

#include "engine/base/Bytes.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace core {

std::string EncodingUtils::GetUniqueDeviceIdentifier()
{
    return engine::ToUpper(engine::Sha512(engine::InstallSecret()));
}

std::string EncodingUtils::GetMd5Sum(std::string_view text)
{
    std::string ascii;
    for (const char32_t c : engine::ToCodePoints(text)) {
        if (c < 0x80)
            ascii += static_cast<char>(c);
        else
            ascii += c > 0xFFFF ? "??" : "?"; // as many as it has UTF-16 characters
    }
    return engine::Md5(ascii);
}

}
