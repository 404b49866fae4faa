#include "club/PlayerManager.h"

#include "app/NewMarks.h"
#include "app/reminders/Reminder.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "economy/BalanceWidget.h"
#include "feedback/effects/VisualEffects.h"
#include "feedback/popups/PopupMessages.h"
#include "model/app/Settings.h"
#include "model/club/PlayerRules.h"
#include "model/club/RestedLineup.h"
#include "model/club/SquadChanges.h"
#include "net/Changes.h"
#include "net/ClubChangedMessage.h"
#include "ui/Destinations.h"

#include <algorithm>
#include <cmath>

namespace club {
namespace {

using core::Loca;

constexpr app::NewMarks kNewPlayers{"new_players"};
constexpr const char* kTeamWindow = "TeamWindow";

class PlayerManager final : public IPlayerManager, public core::InitializableService {
public:
    PlayerManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
        : _bus(bus)
        , _changes(changes)
    {
    }

    std::vector<engine::Ref<VOPlayer>> GetUserPlayers() const override { return Club().User->Players; }
    engine::Ref<VOPlayer> GetUserPlayer(const core::MongoId& playerId) const override
    {
        return core::FindById(Club().User->Players, playerId);
    }

    int GetStamina(const VOPlayer& player) const override
    {
        return StaminaAt(Club(), player, core::EpochTime::NOW()).Current;
    }

    int64_t GetSecondsToNextStamina(const VOPlayer& player) const override
    {
        const core::EpochTime now = core::EpochTime::NOW();
        const Stamina stamina = StaminaAt(Club(), player, now);
        if (stamina.Current >= MaxStaminaOf(player))
            return 0;
        const int64_t period = 60 * engine::ToInt64(std::ceil(GetStaminaRegenTime())); // whole minutes count
        return std::max<int64_t>(period - (now.ToLong() - stamina.LastRefill.ToLong()), 1);
    }

    float GetStaminaRegenTime() const override
    {
        return club::GetStaminaRegenTime(Club(), core::EpochTime::NOW());
    }

    void ScheduleStaminaNotification() override
    {
        const bool isWanted = Club().User->Settings->NotificationStaminaFullEnabled;
        _reminder.Set(isWanted ? WhenLineupIsRested(Club()) : core::EpochTime());
    }

    int GetSellPrice(const VOPlayer& player) const override { return club::GetSellPrice(player); }
    bool MaySellPlayer(const VOPlayer& player) const override { return club::MaySellPlayer(Club(), player); }
    void SellPlayer(const VOPlayer& player) override { _changes->Make(SellPlayerCommand{.Id = player.Id}); }

    bool PlayerLimitReached() const override { return club::PlayerLimitReached(Club()); }

    void HandleTeamLimit(const std::string& windowType) override
    {
        _toTeamWindow = false;
        if (!PlayerLimitReached())
            return;
        const feedback::NotificationButton toTeam{
            Loca::Get("popup_player_limit_reached_to_team_window"), [this](auto&) { OpenTeamWindow(); }};
        _bus->Publish(feedback::ShowTextMessage(this, Loca::Get("popup_player_limit_reached_content"),
            Loca::Get("popup_player_limit_reached_title"), "icon_team", feedback::NotificationButtons{toTeam},
            [this, windowType](auto&) {
                if (!_toTeamWindow && windowType != kTeamWindow && windowType != "MainWindow")
                    _bus->Publish(ui::Navigate{this, windowType, ui::NavigateAction::Close});
            }));
    }

    std::vector<engine::Ref<VOPlayer>> GetNewUserPlayers() const override
    {
        return kNewPlayers.Among(Club().User->Players);
    }
    void ResetNewPlayers() override { kNewPlayers.Reset(); }

private:
    void InitializeSelf() override
    {
        On<PlayerAddedMessage>([](auto& message) { kNewPlayers.Add(message.PlayerId); });
        On<PlayerSoldMessage>([this](auto& message) {
            economy::CollectMoney(*_bus, economy::Currency::Default, message.Price, feedback::kScreenMiddle);
        });
        On<core::AllInitializedMessage>([this](auto&) { ScheduleStaminaNotification(); });
        On<net::ClubChangedMessage>([this](auto&) { ScheduleStaminaNotification(); });
        IsInitializedSelf = true;
    }

    void OpenTeamWindow()
    {
        _toTeamWindow = true;
        ui::OpenWindow(*_bus, kTeamWindow);
    }

    const model::Club& Club() const { return _changes->Club(); }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    app::Reminder _reminder{app::PushNotificationType::StaminaFull, "push_notification_team_stamina_full"};
    bool _toTeamWindow = false; // the player has answered the warning by going to his squad
};

}

std::unique_ptr<IPlayerManager> MakePlayerManager(
    core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes)
{
    return std::make_unique<PlayerManager>(bus, changes);
}

}
