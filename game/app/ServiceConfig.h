#pragma once

#include "core/Config.h"
#include "resources/XmlHelper.h"

#include <optional>
#include <string>
#include <string_view>

namespace app {

// For developers.
struct DebugData {
    bool SessionEnabled = false;
    std::string SessionId;
    bool Extended = false;
    bool ShowLogin = false; // a list of accounts instead of the login with this device
    bool GetServerLogins = false;
};

struct ConfigData {
    int MaxRetries = 0;
    int Timeout = 0; // seconds
    int MaxTimeout = 0;
    struct {
        std::optional<std::string> EndPoint, Credentials;
    } Remote;
    struct {
        std::optional<std::string> BaseURL;
    } Cdn;
    struct {
        std::optional<std::string> AppId;
    } Relay;
    std::optional<DebugData> Debug;
};

// The program's configuration: where its servers are, and how patient it is with them. Paths are XPath from
// the root. The credentials of a server come from $TOUCHLINE_CREDENTIALS, never from a file that is shipped.
class ServiceConfig final : public core::IConfig {
public:
    explicit ServiceConfig(std::string_view text);

    std::optional<std::string> GetValue(std::string_view path) const override;
    bool HasValue(std::string_view path) const { return GetValue(path).has_value(); }
    const ConfigData& Config() const { return _config; }

    // Names the server, in place of any other. The relay of one that runs inside the game has the region
    // "local".
    void SetEndpoint(const std::string& address, bool isOwn = true);

private:
    int GetInteger(std::string_view path) const;
    bool GetSwitch(std::string_view path) const;
    void Read();

    resources::IGraphSerializer _root;
    ConfigData _config;
};

}
