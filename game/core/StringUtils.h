#pragma once

#include <string>

namespace core {

class StringUtils {
public:
    // An amount with the thousands separator of the player's language: "1.234.567".
    static std::string FormatNumber(float value);
};

class HtmlMarkupStringParser {
public:
    // Line breaks, bold and italics become what our labels understand; other tags go.
    static std::string ReplaceHtmlInText(std::string text);
};

}
