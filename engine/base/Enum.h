#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What an enum knows of itself: its name and its members in the order in which they were declared.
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

    // Exactly this name first, then any letter case; a decimal number stands for itself.
    std::optional<int64_t> Find(std::string_view name) const;
    // The member's name; "A, C" for several flags; the number when there is none.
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

// An enum that knows the names of its members, at namespace scope: NAMED_ENUM(PlayerQuality, Bronze, Silver,
// Gold)
#define NAMED_ENUM(Name, ...)                                                                                \
    enum class Name : int { __VA_ARGS__ };                                                                   \
    inline const engine::EnumInfo& EnumInfoOf(Name)                                                          \
    {                                                                                                        \
        static const engine::EnumInfo info(#Name, #__VA_ARGS__);                                             \
        return info;                                                                                         \
    }
