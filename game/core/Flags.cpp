#include "core/Flags.h"

#include "engine/base/Errors.h"

#include <algorithm>

namespace core {
namespace {

constexpr size_t kBits = 32;

int Bit(size_t number) { return static_cast<int>(1u << number); }

}

BitField::BitField(const engine::EnumInfo& enumeration)
{
    const auto& members = enumeration.Members();
    while (_names.size() < kBits) {
        const auto next = std::ranges::find(members, Bit(_names.size()),
            [](const engine::EnumInfo::Member& member) { return static_cast<int>(member.Value); });
        if (next == members.end())
            break;
        _names.push_back(next->Name);
    }
}

int BitField::GetBits(std::string_view name)
{
    const auto number = static_cast<size_t>(std::ranges::find(_names, name) - _names.begin());
    if (number == kBits)
        throw engine::ArgumentError("no bit is left for " + std::string(name));
    if (number == _names.size())
        _names.emplace_back(name);
    return Bit(number);
}

int BitField::GetBits(std::initializer_list<std::string_view> names)
{
    int bits = 0;
    for (const std::string_view name : names)
        bits |= GetBits(name);
    return bits;
}

int BitField::GetAllBits() const { return static_cast<int>((uint64_t{1} << _names.size()) - 1); }

std::vector<std::string> BitField::GetNames(int flags) const
{
    std::vector<std::string> names;
    for (size_t number = 0; number < _names.size(); ++number) {
        if ((flags & Bit(number)) != 0)
            names.push_back(_names[number]);
    }
    return names;
}

}
