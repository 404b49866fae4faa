#pragma once

#include "app/ServiceConfig.h"
#include "app/account/UserManager.h"
#include "devtools/view/SharedOverlay.h"
#include "engine/scene/Component.h"

#include <optional>
#include <vector>

namespace devtools {

// Lets a developer choose the account to log in with: the server's clubs, or else the test logins in the file
// that $TOUCHLINE_TEST_LOGINS names, which has a name and a password in each line. Bootstrap adds it in place
// of the login with the device, and destroys it when somebody has logged in.
class LoginView final : public engine::Component {
public:
    void Init(const app::ConfigData& config);

    static const engine::Table kTable;

private:
    void Update(float) override;
    void Destroyed() override;

    void OnAllUsersReceived(const app::AllUsersReceivedMessage& message);
    bool IsReady() const;
    void Draw();
    void DrawEntry(const app::LoginData& login, int rowHeight);

    std::vector<app::LoginData> _dummyLogins; // the test logins, and last that of the device
    std::vector<app::LoginData> _logins; // It is empty until the entries are known.
    std::string _loginFilter;
    glm::vec2 _scrollViewPosition{0};
    bool _isAsking = false; // A login is on its way.
    bool _wasAnswered = false;
    std::optional<SharedOverlay> _overlay;
    std::vector<engine::Subscription> _tokens;

    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<app::IUserManager> _userManager;
    core::EnsuredService<app::ILoginManager> _loginManager;
};

}
