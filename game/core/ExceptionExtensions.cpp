#include "core/ExceptionExtensions.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"

namespace core {
namespace {

std::string Formatted(const std::exception& error, const std::string& stack, size_t depth)
{
    const std::string tabs(depth, '\t');
    std::string text = tabs + error.what() + "\n";
    for (const std::string_view call : engine::Split(stack, '\n')) {
        if (!call.empty())
            text += tabs + std::string(call) + "\n";
    }
    try {
        std::rethrow_if_nested(error);
    } catch (const std::exception& cause) {
        text += Formatted(cause, {}, depth + 1); // where a cause was thrown is not known any more
    }
    return text;
}

}

std::string GetFormatted(const std::exception& error)
{
    return Formatted(error, engine::StackOfCurrentException(), 0);
}

}
