#pragma once

#include "core/ErrorLogger.h"
#include "core/MessageBus.h"
#include "net/ZeJsonCall.h"

#include <memory>

namespace app {

// The server's list of errors.
struct ErrorLoggerService : net::BaseService {
    explicit ErrorLoggerService(core::Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "Util")
    {
    }
    net::ZeJsonCall<engine::JsonText> throwException{*this, "throwException"}; // kind, text
};

std::unique_ptr<core::IErrorLogger> MakeErrorLogger(
    core::Service<ErrorLoggerService>, core::Service<core::IMessageBus>);

}
