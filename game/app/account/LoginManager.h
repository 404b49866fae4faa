#pragma once

#include "app/account/UserService.h"
#include "core/MessageBus.h"
#include "core/Services.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace app {

// Marks an installation that has logged in before, in the stored settings.
inline constexpr const char* PLAYER_PREFS_PLAYED_BEFORE = "playedBefore";

// With this device, or with a name and a password.
struct LoginData {
    std::string Name;
    std::string Password;
    bool IsVendorLogin = false; // with the device
    std::string Id{}; // of a test account, to be shown
    std::optional<std::string> Identifier{}; // another device's

    static const LoginData DEFAULT_LOGIN;
};

struct GameVersionValidatedMessage : core::MessageBase {
    bool VersionValid;
};

struct UserLoggedInMessage : core::MessageBase {
    app::LoginData LoginData;
};

class ILoginManager : public core::IService {
public:
    virtual void ValidateVersion(const std::string& version) = 0;
    virtual const std::string& DeviceUUID() const = 0;
    // Without data it repeats the last login, and the first one is then that of this device.
    virtual void Login(const std::optional<LoginData>& loginData = {}) = 0;
    virtual void ReLogin() = 0;
    // Texts that come with the login, before all others. One that is missing is its key.
    virtual std::string GetPreloadedLoca(const std::string& key) const = 0;
};

std::unique_ptr<ILoginManager> MakeLoginManager(core::Service<core::IMessageBus>, core::Service<UserService>);

}
