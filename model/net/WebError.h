#pragma once

#include "engine/base/Values.h"

#include <string>

namespace net {

// Why a server call failed: what the server or the transport said, or what went wrong with the reply.
struct WebError {
    std::string message;
    int code = 0; // 0 unless the server sent one
    engine::JsonText data; // mostly a list

    static const engine::Table kTable;
};

}
