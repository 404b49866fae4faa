#include "club/TeamManager.h"

#include "club/PlayerManager.h"
#include "club/players/PlayerDialogs.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "economy/PriceTexts.h"
#include "feedback/popups/PopupMessages.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "net/BatchManager.h"
#include "net/Changes.h"
#include "products/ConsumablesManager.h"

#include <algorithm>

namespace club {
namespace {

using core::Loca;

constexpr const char* kContractIcon = "category_contract_icon";
constexpr const char* kStaminaIcon = "icon_out_of_stamina_large";

class TeamManager final : public ITeamManager, public core::InitializableService {
public:
    TeamManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<IPlayerManager> players, core::Service<net::IBatchManager> batches,
        core::Service<economy::IPaymentManager> payments,
        core::Service<products::IConsumablesManager> consumables)
        : _bus(bus)
        , _changes(changes)
        , _players(players)
        , _batches(batches)
        , _payments(payments)
        , _consumables(consumables)
    {
    }

    engine::Ref<VOTeam> GetTeam() const override
    {
        return Club().User && !Club().User->Teams.empty() ? Club().User->Teams.front() : nullptr;
    }
    Players GetTeamPlayers() const override { return club::GetTeamPlayers(Club()); }
    engine::Ref<VOTeamSlot> GetTeamSlot(const VOPlayer& player) const override
    {
        return club::GetTeamSlot(Club(), player.Id);
    }
    engine::Ref<VOTeamSlot> GetTeamSlot(int position) const override
    {
        return club::GetTeamSlot(Club(), position);
    }
    bool IsPlayerInTeam(const VOPlayer& player) const override { return GetTeamSlot(player) != nullptr; }
    bool HasTwinInLineup(const VOPlayer& player) const override
    {
        return club::HasTwinInLineup(Club(), player);
    }
    engine::Ref<VOGameTeam> GetGameTeam() const override { return GameTeamOf(Club()); }

    bool ValidateActiveTeam() const override { return IsLineupComplete(Club()); }

    bool ValidateTeamForMatch(Popup popup, std::function<void()> onFixed) override
    {
        for (const engine::Ref<VOPlayer>& player : GetTeamPlayers()) {
            const Obstacle obstacle = ObstacleOf(Club(), *player);
            if (obstacle == Obstacle::None)
                continue;
            if (popup == Popup::Show && obstacle == Obstacle::Retired)
                ShowRetired(player);
            else if (popup == Popup::Show && obstacle == Obstacle::Contract)
                OfferContracts(onFixed);
            else if (popup == Popup::Show)
                OfferStamina(onFixed);
            return true;
        }
        if (ValidateActiveTeam())
            return false;
        if (popup == Popup::Show)
            Tell("popup_team_not_enough_players", "icon_error");
        return true;
    }

private:
    using Callback = std::function<void()>;

    void InitializeSelf() override
    {
        On<TeamPlayerUpdatedMessage>([this](auto& message) {
            _changes->Make(UpdateTeamSlotCommand{message.SlotNumber, message.Player->Id});
        });
        On<TeamStaminaFullMessage>([this](auto&) {
            if (!_isFixing)
                Tell("popup_team_stamina_full", "icon_stamina_full");
        });
        IsInitializedSelf = true;
    }

    // Returns the footballers of the lineup whom a contract or a drink would help.
    Players Needing(Obstacle obstacle) const
    {
        Players players = GetTeamPlayers();
        std::erase_if(players, [&](const engine::Ref<VOPlayer>& player) {
            return obstacle == Obstacle::Stamina ? _players->GetStamina(*player) > 0
                                                 : ObstacleOf(Club(), *player) != obstacle;
        });
        return players;
    }

    void OfferContracts(const Callback& onFixed)
    {
        const Players players = Needing(Obstacle::Contract);
        const feedback::NotificationButtons buttons{
            {Loca::Get("popup_player_no_contract_refill_contracts",
                 {{"contracts", ChooseContracts(Club(), players).size()}, {"players", players.size()}}),
                [this, onFixed](auto&) { UseItems(Obstacle::Contract, onFixed); }},
            {Loca::Get("popup_player_no_contract_refill_default",
                 {{"amount", economy::StringWithIcon(PriceFor<IncreaseContractTimeRequest>(players))}}),
                [this, onFixed](auto&) { Pay<IncreaseContractTimeRequest>(Obstacle::Contract, onFixed); }},
        };
        _bus->Publish(feedback::ShowTextMessage(this,
            Loca::Get("popup_player_contract_time_expired_text", {{"amount", players.size()}}),
            Loca::Get("popup_player_contract_time_expired_title"), kContractIcon, buttons, {},
            feedback::PriceOnButton::Yes));
    }

    void OfferStamina(const Callback& onFixed)
    {
        const Players players = Needing(Obstacle::Stamina);
        const feedback::NotificationButtons buttons{
            {Loca::Get("popup_player_no_stamina_give_drinks",
                 {{"drinks", ChooseDrinks(Club(), players).size()}, {"playerCount", players.size()}}),
                [this, onFixed](auto&) { UseItems(Obstacle::Stamina, onFixed); }},
            {Loca::Get("popup_player_no_stamina_refill_premium",
                 {{"amount", economy::StringWithIcon(PriceFor<RefillStaminaRequest>(players))}}),
                [this, onFixed](auto&) { Pay<RefillStaminaRequest>(Obstacle::Stamina, onFixed); }},
        };
        const auto data = engine::MakeRef<feedback::StandardNotificationData>();
        data->Title = Loca::Get("popup_player_no_stamina_title");
        data->Content = Loca::Get("popup_player_no_stamina_text", {{"amount", players.size()}});
        data->Icon = kStaminaIcon;
        data->HasPriceOnButton = true;
        _bus->Publish(feedback::ShowPopupMessage(this, {"RefillStaminaNotification", buttons, data}));
    }

    template <class Request>
    economy::VOPrice PriceFor(const Players& players) const
    {
        economy::VOPrice sum;
        for (const engine::Ref<VOPlayer>& player : players) {
            const economy::VOPrice his = Request{.PlayerId = player->Id}.Price(Club()).First();
            sum = {his.Currency, sum.Amount + his.Amount};
        }
        return sum;
    }

    // Both remedies look anew at who needs them, because stamina comes back while the offer is open.
    void UseItems(Obstacle obstacle, const Callback& onFixed)
    {
        const Players players = Needing(obstacle);
        const bool isStamina = obstacle == Obstacle::Stamina;
        const std::vector<ItemForPlayer> items =
            isStamina ? ChooseDrinks(Club(), players) : ChooseContracts(Club(), players);
        if (items.size() < players.size()) {
            Tell(isStamina ? "popup_not_enough_drinks" : "popup_not_enough_contracts",
                isStamina ? kStaminaIcon : kContractIcon);
            return;
        }
        const engine::Subscription fixing = BeginFixing();
        for (const ItemForPlayer& item : items)
            _consumables->Consume(item.ProductId, *PlayerOf(Club(), item.PlayerId));
        CheckAgain(onFixed);
    }

    // Who cannot pay for all of them pays for none, because no match would begin.
    template <class Request>
    void Pay(Obstacle obstacle, const Callback& onFixed)
    {
        const Players players = Needing(obstacle);
        const economy::VOPrice price = PriceFor<Request>(players);
        if (const economy::PaymentFailure failure = economy::CheckPrice(Club(), price);
            failure != economy::PaymentFailure::None)
            return _payments->ShowFailMessage(failure, price);
        const engine::Subscription fixing = BeginFixing();
        for (const engine::Ref<VOPlayer>& player : players) {
            if (!_payments->ExecuteRequest(Request{.PlayerId = player->Id}))
                return;
        }
        CheckAgain(onFixed);
    }

    // A remedy leads straight to the match, where a popup about the rested team would cover the count-down.
    engine::Subscription BeginFixing()
    {
        _isFixing = true;
        return engine::Subscription([this] { _isFixing = false; });
    }

    void CheckAgain(const Callback& onFixed)
    {
        _batches->ExecuteLazyBatchNow();
        if (!ValidateTeamForMatch(Popup::Show, onFixed) && onFixed)
            onFixed();
    }

    void Tell(const std::string& key, const std::string& icon)
    {
        _bus->Publish(
            feedback::ShowTextMessage(this, Loca::Get(key + "_text"), Loca::Get(key + "_title"), icon));
    }

    const model::Club& Club() const { return _changes->Club(); }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<IPlayerManager> _players;
    core::Service<net::IBatchManager> _batches;
    core::Service<economy::IPaymentManager> _payments;
    core::Service<products::IConsumablesManager> _consumables;
    bool _isFixing = false;
};

}

std::unique_ptr<ITeamManager> MakeTeamManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<IPlayerManager> players,
    core::Service<net::IBatchManager> batches, core::Service<economy::IPaymentManager> payments,
    core::Service<products::IConsumablesManager> consumables)
{
    return std::make_unique<TeamManager>(bus, changes, players, batches, payments, consumables);
}

}
