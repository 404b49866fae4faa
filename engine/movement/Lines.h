#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// What the texts of clips and state machines have in common.
namespace engine {

// Calls `read` for every line that is neither empty nor a comment. Its ArgumentErrors become MovementErrors
// that name file and line.
void ReadLines(std::string_view text, const std::string& file,
    const std::function<void(std::string_view line, bool isIndented)>& read);

std::vector<std::string_view> SplitWords(std::string_view text);

bool IsNumber(std::string_view word);
float ToNumber(std::string_view word); // throws ArgumentError when it is none

}
