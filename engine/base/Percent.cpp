/*
 * Converts text byte by byte to and from percent escapes, and escapes the characters that delimit
 * tags and entities in markup.
 */
#include "engine/base/Percent.h"

#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cctype>
#include <charconv>

namespace engine {

std::string PercentEncoded(std::string_view value)
{
    std::string encoded;
    for (const unsigned char byte : value) {
        const bool isPlain = std::isalnum(byte) || byte == '-' || byte == '.' || byte == '_' || byte == '~';
        encoded += isPlain ? std::string(1, static_cast<char>(byte)) : fmt::format("%{:02X}", byte);
    }
    return encoded;
}

std::string PercentDecoded(std::string_view text)
{
    std::string value;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const char* const digits = text.data() + i + 1;
        // Both digits must have been consumed: "%41" becomes A, but parsing "%4G" stops after one
        // digit, so its percent sign is kept.
        if (text[i] == '%' && i + 2 < text.size()
            && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2) {
            value += static_cast<char>(byte);
            i += 2;
        } else {
            value += text[i] == '+' ? ' ' : text[i];
        }
    }
    return value;
}

std::string WithEntities(const std::string& text)
{
    // The ampersand goes first; otherwise the one in &lt; would be escaped again, to &amp;lt;.
    return ReplaceAll(ReplaceAll(ReplaceAll(text, "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

}
