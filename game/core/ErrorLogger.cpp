#include "core/ErrorLogger.h"

#include "core/Logger.h"
#include "engine/base/Json.h"
#include "model/net/WebError.h"

namespace core {

void WebLogger::Log(const net::WebError& error)
{
    std::string text = error.message + "\n";
    if (!error.data.Text.empty()) {
        const engine::JsonDocument data(error.data.Text);
        data.Root().ForEachItem(
            [&](engine::JsonValue item) { text += std::string(item.AsText(item.ToText())) + "\n"; });
    }
    Logger::Log(text, LogLevel::Error);
}

}
