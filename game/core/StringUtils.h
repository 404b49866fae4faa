#pragma once

#include <concepts>
#include <string>

namespace core {

class StringUtils {
public:
    // An amount with the thousands separator of the player's language: "1.234.567".
    static std::string FormatNumber(float value);
    static std::string FormatNumber(std::integral auto value) { return GroupDigits(std::to_string(value)); }

private:
    static std::string GroupDigits(std::string number);
};

class HtmlMarkupStringParser {
public:
    // Line breaks, bold and italics become what our labels understand; other tags go.
    static std::string ReplaceHtmlInText(std::string text);
};

}
