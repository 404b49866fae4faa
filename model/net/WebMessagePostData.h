#pragma once

#include "engine/base/Json.h"
#include "model/net/WebError.h"

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace net {

// Any value as it travels in a request.
template <class T>
engine::JsonText JsonOf(const T& value)
{
    if constexpr (std::convertible_to<const T&, std::string_view>)
        return {engine::ToJson(std::string(value))};
    else
        return {engine::ToJson(value)};
}

// What the game posts for each call of the server.
struct WebMessagePostData {
    std::string source; // the server's service: "user"
    std::string method; // "getUser"
    std::vector<engine::JsonText> params;
    int id = 0;
    bool resend = false;

    static const engine::Table kTable;
};

// What the server answers: a result, or an error.
struct JsonRpcResponse {
    std::optional<WebError> error;
    engine::JsonText result;

    static const engine::Table kTable;
};

}
