#pragma once

#include "core/MessageBus.h"
#include "engine/base/Log.h"
#include "net/ZeJsonCall.h"

#include <memory>
#include <string>

namespace core {

// The server's list of errors.
struct ErrorLoggerService : net::BaseService {
    explicit ErrorLoggerService(Service<net::IRemoteServices> remoting)
        : BaseService(remoting, "Util")
    {
    }
    net::ZeJsonCall<engine::JsonText> throwException{*this, "throwException"}; // kind, text
};

// Tells server and player of errors in the running game. The fourth one ends it.
class IErrorLogger : public IService {
public:
    virtual void LogError(engine::LogKind kind, const std::string& text) = 0;
    // Only for the developers: neither counted nor shown.
    virtual void SendLogToServer(engine::LogKind kind, const std::string& text) = 0;
    virtual void LogAssetLoadingError(const std::string& resource, const std::string& error) = 0;
};

std::unique_ptr<IErrorLogger> MakeErrorLogger(Service<ErrorLoggerService>, Service<IMessageBus>);

class WebLogger {
public:
    static void Log(const net::WebError& error); // of a server call, to the log
};

}
