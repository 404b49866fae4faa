/*
 * Gives enums their names at run time by parsing the text of their declaration. The constructor
 * assigns values as the language would, using the same lookup that later serves callers, and the
 * reverse direction also spells out combined flags.
 */
#include "engine/base/Enum.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <charconv>

namespace engine {
namespace {

// The whole text must be a number: "0x10" gives 16 and "-3" gives -3, while "12a" and empty text
// give nothing.
std::optional<int64_t> Number(std::string_view text)
{
    const bool hex = text.starts_with("0x");
    if (hex)
        text.remove_prefix(2);
    int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, hex ? 16 : 10);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

}

EnumInfo::EnumInfo(const char* name, std::string_view members)
    : Name(name)
{
    int64_t next = 0;
    for (const std::string_view declared : Split(members, ',')) {
        const size_t equals = declared.find('=');
        const std::string_view member = Trim(declared.substr(0, equals));
        // A comma after the last member leaves an empty piece.
        if (member.empty())
            continue;
        if (equals != std::string_view::npos) {
            next = 0;
            for (const std::string_view term : Split(declared.substr(equals + 1), '|')) {
                const size_t shift = term.find("<<");
                // The lookup sees only members already stored, and falls back to plain numbers. So
                // "A = 1, B = 1 << 2, C = A | B" gives 1, 4 and 5, and a member after C would get
                // 6.
                const std::optional<int64_t> value = Find(Trim(term.substr(0, shift)));
                const std::optional<int64_t> by =
                    shift == std::string_view::npos ? 0 : Number(Trim(term.substr(shift + 2)));
                if (!value || !by)
                    throw Error("enum " + Name + ": cannot read the value of " + std::string(member));
                next |= *value << *by;
            }
        }
        _members.push_back({std::string(member), next++});
    }
}

std::optional<int64_t> EnumInfo::Find(std::string_view name) const
{
    for (const Member& member : _members) {
        if (member.Name == name)
            return member.Value;
    }
    // A second pass, so that an exact match further down wins over an earlier one that differs in
    // case.
    for (const Member& member : _members) {
        if (EqualsIgnoringCase(member.Name, name))
            return member.Value;
    }
    return Number(name);
}

std::string EnumInfo::NameOf(int64_t value) const
{
    for (const Member& member : _members) {
        if (member.Value == value)
            return member.Name;
    }
    std::string names;
    int64_t rest = value;
    for (const Member& member : _members) {
        // Takes flags in declaration order and clears their bits. With A = 1, B = 2 and C = 4, 5
        // gives "A, C", but 9 leaves 8 over and gives "9". A member of value 0 would match
        // everything, so it is skipped.
        if (member.Value && (rest & member.Value) == member.Value) {
            names += (names.empty() ? "" : ", ") + member.Name;
            rest &= ~member.Value;
        }
    }
    return rest == 0 && !names.empty() ? names : std::to_string(value);
}

}
