#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The name of an enum and its members, in the order of their declaration.
class EnumInfo {
public:
    struct Member {
        std::string Name;
        int64_t Value;
    };

    // `members` is the text between the braces of the declaration: "A, B = 5, C = A | B".
    EnumInfo(const char* name, std::string_view members);

    const std::string Name;
    const std::vector<Member>& Members() const { return _members; }

    // Returns the value of the member with this name, preferring the exact letter case. A decimal number
    // stands for itself.
    std::optional<int64_t> Find(std::string_view name) const;
    // Returns the member's name, "A, C" for several flags, or the number when no member has it.
    std::string NameOf(int64_t value) const;

private:
    std::vector<Member> _members;
};

template <class E>
std::string NameOf(E value)
{
    return EnumInfoOf(value).NameOf(static_cast<int64_t>(value));
}

template <class E>
std::optional<E> ParseEnum(std::string_view name)
{
    const std::optional<int64_t> value = EnumInfoOf(E{}).Find(name);
    return value ? std::optional<E>(static_cast<E>(*value)) : std::nullopt;
}

template <class E>
std::vector<E> AllOf()
{
    std::vector<E> all;
    for (const EnumInfo::Member& member : EnumInfoOf(E{}).Members())
        all.push_back(static_cast<E>(member.Value));
    return all;
}

}

// Declares, at namespace scope, an enum that knows the names of its members.
#define NAMED_ENUM(Name, ...)                                                                                \
    enum class Name : int { __VA_ARGS__ };                                                                   \
    inline const engine::EnumInfo& EnumInfoOf(Name)                                                          \
    {                                                                                                        \
        static const engine::EnumInfo info(#Name, #__VA_ARGS__);                                             \
        return info;                                                                                         \
    }
