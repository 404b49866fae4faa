#include "core/EnumConverter.h"

#include "core/Logger.h"
#include "engine/base/Text.h"

#include <algorithm>

namespace core {
namespace {

int64_t Refuse(const engine::EnumInfo& info, std::string_view text, std::string_view reason)
{
    Logger::Log(
        "[Error:r]" + std::string(text) + std::string(reason) + info.Name + " enumeration.", LogLevel::Log);
    return 0;
}

}

int64_t ConvertEnum(const engine::EnumInfo& info, std::string_view text)
{
    int64_t value = 0;
    for (const std::string_view name : engine::Split(text, ',')) {
        const std::optional<int64_t> part = info.Find(engine::Trim(name));
        if (!part)
            return Refuse(info, text, " is not a member of the ");
        value |= *part;
    }
    const bool isMember = std::ranges::count(info.Members(), value, &engine::EnumInfo::Member::Value) > 0;
    const bool isJoined = text.find(',') != std::string_view::npos;
    if (!isMember && !isJoined) // also a lone number that some members would add up to
        return Refuse(info, text, " is not an underlying value of the ");
    return value;
}

}
