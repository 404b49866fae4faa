#pragma once

#include <string>
#include <string_view>

// Texts as they stand in web addresses, forms and pages.
namespace engine {

std::string PercentEncoded(std::string_view value); // Only letters, digits and "-._~" stay as they are.
std::string PercentDecoded(std::string_view text); // "+" is a blank, and a "%" without two digits stays.
std::string WithEntities(const std::string& text); // Escapes "&", "<" and ">", so that no tag is read in it.

}
