#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "tasks/achievements/GamesPlatform.h"
#include "tasks/achievements/MobilePlatformManager.h"

namespace devtools {
namespace {

class PlatformGamesDebugMode final : public AbstractDebugMode {
public:
    PlatformGamesDebugMode()
        : AbstractDebugMode("Platform Achievements Debug Mode", "Debug mobile platform Integrations", 120)
    {
    }

private:
    void PrintStaticContent() override
    {
        const bool hasManager = RunningClub() && _manager.Ensured();
        if (WideButton("Force Authenticate", hasManager))
            _manager->ForceAuthenticate();
        if (WideButton("Show Achievements UI", hasManager && !RunningMatch()))
            _manager->ShowAchievementsUI();
        const std::optional<tasks::PlatformUser> user =
            _platform.Ensured() ? _platform->LocalUser() : std::nullopt;
        overlay::Label(std::string("Authenticated: ") + TrueOrFalse(user.has_value()), LABEL_STYLE);
        if (user)
            overlay::Label("User: " + user->Name + " (" + user->Id + ")", LABEL_STYLE);
    }

    core::EnsuredService<tasks::IMobilePlatformManager> _manager;
    core::EnsuredService<tasks::IGamesPlatform> _platform;
};

const RegisteredPage<PlatformGamesDebugMode> kPage(PagePlace::PlatformGames);

}
}
