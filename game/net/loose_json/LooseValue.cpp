/*
 * Converts between loose values and their text forms. The getters of lists, objects and tables
 * build on these functions, so a change here shifts what they all accept.
 */
#include "net/loose_json/LooseValue.h"

#include "engine/base/Text.h"

#include <fmt/format.h>

#include <charconv>

namespace net {
namespace {

template <class T>
std::optional<T> Parse(std::string_view text)
{
    text = engine::Trim(text);
    // from_chars takes no leading plus, so "+5" would fail without this.
    if (text.starts_with('+'))
        text.remove_prefix(1);
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up: "12a" gives nothing, and neither does a number too large for
    // T.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

}

std::string TextFormOf(const LooseValue& value)
{
    return std::visit(
        []<class T>(const T& held) -> std::string {
            // A flag is arithmetic too, so this branch must come before the next.
            if constexpr (std::is_same_v<T, bool>)
                return held ? "True" : "False";
            else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
                return fmt::format("{}", held);
            else
                return "";
        },
        value);
}

std::optional<int32_t> ParseInt(std::string_view text) { return Parse<int32_t>(text); }
std::optional<double> ParseDouble(std::string_view text) { return Parse<double>(text); }

}
