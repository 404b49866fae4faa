#include "club/players/PlayerDialogs.h"

#include "club/PlayerManager.h"
#include "club/PlayerNotificationData.h"
#include "core/Localization.h"
#include "economy/PaymentManager.h"
#include "economy/PriceTexts.h"
#include "engine/text/TextBlock.h"
#include "feedback/Icons.h"
#include "feedback/effects/EffectsHelper.h"
#include "feedback/popups/PopupMessages.h"
#include "model/club/ClubMessages.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "park/office/EmployeeManager.h"
#include "products/InventoryWindowAction.h"
#include "ui/Destinations.h"

namespace club {
namespace {

using core::Loca;
namespace Icons = feedback::Icons;

constexpr int kContractMatches = 10;

core::IMessageBus& Bus() { return *core::EnsuredService<core::IMessageBus>().Service(); }
economy::IPaymentManager& Payments() { return *core::EnsuredService<economy::IPaymentManager>().Service(); }
const model::Club& OwnClub() { return core::EnsuredService<net::IChanges>()->Club(); }

std::string NameOf(const VOPlayer& player) { return engine::WithoutMarkup(player.Name); }

int DirectorBonus()
{
    return core::EnsuredService<park::IEmployeeManager>()->GetBonusForType(park::EmployeeType::Manager);
}

template <class Data>
void ShowAbout(const engine::Ref<VOPlayer>& player, const char* popup)
{
    const auto data = engine::MakeRef<Data>();
    data->Player = player;
    Bus().Publish(feedback::ShowPopupMessage({&Bus()}, {popup, {}, data}));
}

void GiveDrink(const engine::Ref<VOPlayer>& player)
{
    const std::vector<ItemForPlayer> drinks = ChooseDrinks(OwnClub(), {player});
    if (drinks.empty()) {
        Bus().Publish(feedback::ShowTextMessage({&Bus()}, Loca::Get("popup_not_enough_drinks_text"),
            Loca::Get("popup_not_enough_drinks_title"), Icons::NoStamina));
        return;
    }
    ShowInventory(player, drinks.front().ProductId);
}

}

void AskToSell(const engine::Ref<VOPlayer>& player)
{
    const core::Service<IPlayerManager> players = core::EnsuredService<IPlayerManager>().Service();
    if (!players->MaySellPlayer(*player)) {
        Bus().Publish(feedback::ShowTextMessage({&Bus()}, Loca::Get("sell_player_not_enough_players_content"),
            Loca::Get("sell_player_not_enough_players_title"), Icons::ERROR));
        return;
    }
    Bus().Publish(feedback::ShowTextMessageYesNo(
        {&Bus()}, Loca::Get("sell_player_confirmation_text", {{"playerName", NameOf(*player)}}),
        Loca::Get("sell_player_confirmation_title"), player->Avatar,
        [players, player](auto&) { players->SellPlayer(*player); },
        {{economy::Currency::Default, players->GetSellPrice(*player)}}, feedback::PopupFlag::Default,
        feedback::Question::Loss));
}

void AskToRefillStamina(const engine::Ref<VOPlayer>& player)
{
    const RefillStaminaRequest request{.PlayerId = player->Id};
    const std::string price = economy::StringWithIcon(request.Price(OwnClub()).First());
    Bus().Publish(feedback::ShowTextMessage({&Bus()}, Loca::Get("popup_refill_stamina_text"),
        Loca::Get("popup_refill_stamina_title"), Icons::NoStamina,
        feedback::NotificationButtons{
            {Loca::Get("popup_player_no_stamina_give_drink"), [player](auto&) { GiveDrink(player); }},
            {Loca::Get("popup_player_no_stamina_refill_premium", {{"amount", price}}),
                [request, player](auto&) {
                    // He may have recovered while the question was open.
                    if (core::EnsuredService<IPlayerManager>()->GetStamina(*player) < MaxStaminaOf(*player))
                        Payments().ExecuteRequest(request);
                }},
        },
        {}, feedback::PriceOnButton::Yes));
}

void AskToExtendContract(const engine::Ref<VOPlayer>& player, const glm::vec3& place)
{
    if (player->CurrentContractTime >= player->MaxContractTime) {
        AskToExtendCareer(player);
        return;
    }
    if (const std::vector<ItemForPlayer> contracts = ChooseContracts(OwnClub(), {player});
        !contracts.empty()) {
        ShowInventory(player, contracts.front().ProductId);
        return;
    }
    const int bonus = DirectorBonus();
    const int matches =
        std::min(kContractMatches + bonus, player->MaxContractTime - player->CurrentContractTime);
    Payments().ShowConfirmationPopup(IncreaseContractTimeRequest{.PlayerId = player->Id},
        {Loca::Get("extend_contract_title"),
            Loca::Get("extend_contract_content", {{"player", NameOf(*player)}, {"increase", matches}}),
            Icons::CONTRACT},
        [bonus, place](auto&) {
            if (bonus >= 1) {
                feedback::EffectsHelper::PlayScrollingText(Bus(),
                    Loca::Get("scrolling_text_manager_bonus", {{"amount", bonus}}), place,
                    place + glm::vec3(0, 1, 0));
            }
        });
}

void AskToExtendCareer(const engine::Ref<VOPlayer>& player)
{
    Payments().ShowConfirmationPopup(IncreaseMaxContractTimeRequest{.PlayerId = player->Id},
        {Loca::Get("extend_max_contract_title"),
            Loca::Get("extend_max_contract_content",
                {{"player", NameOf(*player)}, {"increase", kContractMatches + DirectorBonus()}}),
            Icons::CONTRACT});
}

void ShowSkillPoints(const engine::Ref<VOPlayer>& player)
{
    ShowAbout<AddSkillPointsNotificationData>(player, "AddSkillPointsNotification");
}

void ShowRetired(const engine::Ref<VOPlayer>& player)
{
    ShowAbout<PlayerRetiredNotificationData>(player, "PlayerRetiredNotification");
}

void ShowInventory(const engine::Ref<VOPlayer>& player, const core::MongoId& product)
{
    const auto action = engine::MakeRef<products::InventoryWindowAction>();
    action->Player = player;
    action->ProductId = product;
    ui::OpenWindow(Bus(), "InventoryWindow", action);
}

}
