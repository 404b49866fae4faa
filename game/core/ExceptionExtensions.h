#pragma once

#include <exception>
#include <string>

namespace core {

// For logs, inside the catch block: message and stack, then those of the errors that caused it, each a tab
// deeper.
std::string GetFormatted(const std::exception& error);

}
