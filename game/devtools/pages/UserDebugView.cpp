#include "app/account/UserLevelProvider.h"
#include "app/account/UserManager.h"
#include "app/settings/SettingsManager.h"
#include "club/PlayerNotificationData.h"
#include "club/TeamManager.h"
#include "comeback/LoginRewardManager.h"
#include "core/Updater.h"
#include "devtools/pages/RunningGame.h"
#include "devtools/view/AbstractDebugMode.h"
#include "feedback/popups/PopupMessages.h"
#include "friends/FriendsManager.h"
#include "model/economy/DeveloperGrants.h"
#include "model/park/DebugSkipTimeCommand.h"
#include "model/triggers/RewardActions.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"
#include "park/office/IncomeProvider.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

using park::DebugSkipTimeCommand;

// Who plays, and what a developer can give him.
class UserDebugView final : public AbstractDebugMode {
public:
    UserDebugView()
        : AbstractDebugMode("UserInfo", "See all infos about the current user", 10)
    {
    }

private:
    void PrintScrollViewContent() override
    {
        const model::Club* const club = RunningClub();
        overlay::Label(club ? Facts(*club->User) : "Nobody is logged in.\n", LABEL_STYLE);
        if (WideButton("Claim Friend Booster (if it hasn't been collected today)", club))
            friends::ClaimFriendBooster();
        if (WideButton("Fake MemoryWarning", _bus.Ensured()))
            _bus->Publish(app::MemoryWarningReceivedMessage{this});
        if (WideButton("Throw Exception"))
            throw engine::Error("test Exception from DebugView");
        {
            const overlay::Pale pale(!club);
            PrintGrants();
            if (WideButton("Upgrade Income"))
                core::EnsuredService<park::IIncomeProvider>()->UpgradeIncome();
            if (WideButton("Change UserName"))
                core::EnsuredService<app::IUserManager>()->EditUserName(app::IUserManager::Abort::Refused);
            if (WideButton("Show Levelup Popup"))
                ShowLevelUp(*club);
            if (WideButton("Show LoginReward Popup"))
                ShowLoginReward();
            if (WideButton("Skip time"))
                SkipTime();
            if (WideButton("Show Player Levelup Popup", club && !_team->GetTeamPlayers().empty()))
                ShowPlayerLevelUp();
        }
        std::string minutes = std::to_string(_timeToSkip);
        if (LabelledField("time to skip (1 - 1440 minutes): ", minutes, LABEL_STYLE)) {
            _timeToSkip = std::clamp(WholeNumberOf(minutes).value_or(0), DebugSkipTimeCommand::kFewestMinutes,
                DebugSkipTimeCommand::kMostMinutes);
        }
    }

    static std::string Facts(const app::IUser& user)
    {
        const app::UserLevel level = core::EnsuredService<app::IUserLevelProvider>()->Level();
        return fmt::format("Username: {}\nUser-ID: {}\nLevel: {}\nCurrent xp: {}\n", user.Username,
            user.Id.Value(), level.Level, level.Xp);
    }

    void PrintGrants()
    {
        for (const int amount : {5, 25, 50}) {
            if (WideButton(fmt::format("Grant {} XP", amount)))
                _changes->Make(economy::GrantFreeXpCommand{amount});
        }
        if (WideButton("Grant 250 Coins"))
            _changes->Make(economy::GrantFreeDefaultCommand{250});
        if (WideButton("Grant 100 Premium"))
            _changes->Make(economy::GrantFreePremiumCommand{100});
        if (WideButton("Grant 100 Booster-Points"))
            _changes->Make(economy::GrantFreeBoosterCommand{100});
    }

    void ShowLevelUp(const model::Club& club)
    {
        const auto data = engine::MakeRef<app::LevelUpNotificationData>();
        data->Title = std::to_string(club.User->CurrentLevel);
        data->NewLevel = app::GetLevelTemplateByLevel(club, club.User->CurrentLevel);
        _bus->Publish(feedback::ShowPopupMessage(this, {"LevelUpNotification", {}, data}));
    }

    void ShowLoginReward()
    {
        const auto coins = engine::MakeRef<triggers::GrantBalanceAction>();
        coins->Amount = 100;
        coins->Currency = economy::Currency::Default;
        const auto data = engine::MakeRef<comeback::LoginRewardNotificationData>();
        data->Rewards = {coins};
        _bus->Publish(feedback::ShowPopupMessage(this, {"LoginRewardNotification", {}, data}));
    }

    void ShowPlayerLevelUp()
    {
        const auto data = engine::MakeRef<club::PlayerLevelUpNotificationData>();
        data->Player = _team->GetTeamPlayers().front();
        _bus->Publish(feedback::ShowPopupMessage(this, {"PlayerLevelUpNotification", {}, data}));
    }

    // The minute that the simulator is given brings both its ticks at once.
    void SkipTime()
    {
        const int seconds = _timeToSkip * 60;
        const core::EnsuredService<park::ParkSimulator> simulator;
        simulator->GetCurrentParkState().LastSimUpdate.UnixMilliseconds -= seconds * int64_t{1000};
        _changes->Make(DebugSkipTimeCommand{static_cast<double>(seconds)}, net::IChanges::Send::Now, {},
            net::LogRefusal);
        dynamic_cast<core::IUpdatable&>(*simulator.Service()).TimedUpdate(60);
    }

    int _timeToSkip = 1; // minutes
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<club::ITeamManager> _team;
};

const RegisteredPage<UserDebugView> kPage(PagePlace::User);

}
}
