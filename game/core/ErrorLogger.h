#pragma once

#include "core/Services.h"
#include "engine/base/Log.h"

#include <functional>
#include <string>

namespace net {
struct WebError;
}

namespace core {

// Tells server and player of errors in the running game. The fourth one ends it.
class IErrorLogger : public IService {
public:
    virtual void LogError(engine::LogKind kind, const std::string& text) = 0;
    // Only for the developers: neither counted nor shown. `received` comes once the server has it.
    virtual void SendLogToServer(
        engine::LogKind kind, const std::string& text, std::function<void()> received = {}) = 0;
    virtual void LogAssetLoadingError(const std::string& resource, const std::string& error) = 0;
    virtual void ResetErrorCount() = 0; // The next error is the first again.
};

class WebLogger {
public:
    static void Log(const net::WebError& error); // of a server call, to the log
};

}
