/*
 * Turns numbers and marked-up text into strings for labels. Both kinds of number end in
 * GroupDigits, which takes a plain decimal string and puts in the localised separator. The markup
 * parser translates the tags it knows first, because its second pass deletes whatever still looks
 * like a tag.
 */
#include "core/StringUtils.h"

#include "core/Localization.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace core {

std::string StringUtils::FormatNumber(float value)
{
    constexpr int kSignificant = 7; // digits that a float holds
    const float size = std::abs(value);
    // Digits before the point use up the seven: 1234.5 has four, so it is printed as 1234.500 and
    // then trimmed. The floor keeps 999.9 from counting as the four digits of 1000.
    const int whole = size < 1 ? 0 : static_cast<int>(fmt::formatted_size("{:.0f}", std::floor(size)));
    std::string text = fmt::format("{:.{}f}", size, std::max(0, kSignificant - whole));
    if (text.find('.') != std::string::npos) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.'))
            text.pop_back();
    }
    return GroupDigits(std::signbit(value) && text != "0" ? "-" + text : text);
}

std::string StringUtils::GroupDigits(std::string number)
{
    const std::string separator = Loca::Get("string_format_separator_thousand");
    const size_t first = number.starts_with('-') ? 1 : 0;
    // Goes from right to left, so an insertion never moves the places still to come: 1234567 gets
    // one at 4, then one at 1.
    for (size_t i = std::min(number.find('.'), number.size()); i > first + 3;)
        number.insert(i -= 3, separator);
    return number;
}

std::string HtmlMarkupStringParser::ReplaceHtmlInText(std::string text)
{
    constexpr const char* kTags[][2] = {{"<br>", "\n"}, {"<br/>", "\n"}, {"<b>", "[FF0000]"}, {"</b>", "[-]"},
        {"<i>", "[00FF00]"}, {"</i>", "[-]"}};
    for (const auto& [tag, markup] : kTags)
        text = engine::ReplaceAll(std::move(text), tag, markup);
    size_t open = std::string::npos;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '<') {
            open = i;
        } else if (text[i] == '^') { // A face like <^_^> is no tag.
            open = std::string::npos;
        } else if (text[i] == '>' && open != std::string::npos) {
            text.erase(open, i + 1 - open);
            // For a tag at position 0 this wraps around, and ++i brings it back to 0.
            i = open - 1;
            open = std::string::npos;
        }
    }
    return text;
}

}
