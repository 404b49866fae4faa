#include "club/players/PlayerCard.h"

#include "club/PlayerManager.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/text/TextBlock.h"
#include "model/club/PlayerRules.h"
#include "ui/Pieces.h"
#include "ui/widgets/ProgressBar.h"

#include <algorithm>

namespace club {
namespace {

const char* StatusIcon(const VOPlayer& player, int stamina)
{
    if (IsRetired(player))
        return "status_retired";
    if (!HasContract(player))
        return "status_contract";
    if (player.AvailableStatPoints >= 1)
        return "status_points";
    return stamina < 1 ? "status_tired" : "";
}

ui::Tone ToneOf(int left) { return left < 1 ? ui::Tone::Warning : ui::Tone::Normal; }

}

const std::array<PlayerStat, 5>& GetStatOrder(const VOPlayer& player)
{
    using enum PlayerStat;
    static constexpr std::array NormalPlayerStatOrder{Pace, Passing, Tackling, Shooting, Stamina};
    static constexpr std::array GoalkeeperStatOrder{Diving, Passing, Catching, Kickout, Stamina};
    return player.PlayerType == PlayerType::Goalkeeper ? GoalkeeperStatOrder : NormalPlayerStatOrder;
}

std::string StatKey(PlayerStat stat) { return engine::ToLower(engine::NameOf(stat)); }

std::string StatIcon(PlayerStat stat) { return "player_card_icon_stat_" + StatKey(stat); }

int StatIn(const std::map<PlayerStat, int>& stats, PlayerStat stat)
{
    const auto found = stats.find(stat);
    return found == stats.end() ? 0 : found->second;
}

const engine::Table HorizontalStatInfoViewModel::kTable =
    engine::Describe<HorizontalStatInfoViewModel, engine::Component>("HorizontalStatInfoViewModel",
        {
            {"Icon", &HorizontalStatInfoViewModel::_icon},
            {"Name", &HorizontalStatInfoViewModel::_name},
            {"Current", &HorizontalStatInfoViewModel::_current},
            {"Maximum", &HorizontalStatInfoViewModel::_maximum},
        });

void HorizontalStatInfoViewModel::SetStatValue(PlayerStat stat, int current, int maximum)
{
    ui::SetIcon(_icon, StatIcon(stat));
    if (_name)
        _name->SetText(core::Loca::Get("boostercard_tt_stat_" + StatKey(stat)));
    ui::SetText(_current, std::to_string(current));
    ui::SetText(_maximum, std::to_string(maximum));
}

const engine::Table PlayerCard::kTable = engine::Describe<PlayerCard, engine::Component>("PlayerCard",
    {
        {"Card", &PlayerCard::_card},
        {"Portrait", &PlayerCard::_portrait},
        {"Level", &PlayerCard::_level},
        {"Name", &PlayerCard::_name},
        {"LastName", &PlayerCard::_lastName},
        {"Stamina", &PlayerCard::_stamina},
        {"StaminaBar", &PlayerCard::_staminaBar},
        {"Contract", &PlayerCard::_contract},
        {"Keeper", &PlayerCard::_keeper},
        {"Star", &PlayerCard::_star},
        {"Status", &PlayerCard::_status},
        {"Sparkle", &PlayerCard::_sparkle},
        {"Stats", &PlayerCard::_stats},
    });

std::string LastNameOf(const VOPlayer& player)
{
    const std::string name = engine::WithoutMarkup(player.Name);
    return name.substr(name.rfind(' ') + 1);
}

void PlayerCard::Show(const VOPlayer& player, const engine::Ref<VOAvatar>& kit)
{
    ui::PaintCard(_card, engine::ToLower(engine::NameOf(player.PlayerQuality)));
    _portrait->SetAvatar(player.Avatar, kit);
    ui::SetText(_level, std::to_string(player.Level));
    ui::SetText(_name, engine::WithoutMarkup(player.Name));
    ui::SetText(_lastName, LastNameOf(player));
    ui::SetShown(_keeper, player.PlayerType == PlayerType::Goalkeeper);
    ui::SetShown(_star, player.Unique);
    ShowCondition(player);

    const auto& order = GetStatOrder(player);
    for (size_t i = 0; i < std::min(_stats.size(), order.size()); ++i)
        _stats[i]->SetStatValue(
            order[i], StatIn(player.Stats, order[i]), StatIn(player.StatLimits, order[i]));
}

void PlayerCard::ShowCondition(const VOPlayer& player)
{
    if (!_status && !_stamina && !_staminaBar && !_contract)
        return;
    const int stamina = _players->GetStamina(player);
    const int matchesLeft = std::max(player.CurrentContractTime - player.MatchesPlayed, 0);
    const std::string status = StatusIcon(player, stamina);
    ui::SetIcon(_status, status);
    ui::SetShown(_sparkle, status == "status_points");
    ui::SetText(_stamina, ui::Fraction(stamina, MaxStaminaOf(player)), ToneOf(stamina));
    ui::SetText(_contract, std::to_string(matchesLeft), ToneOf(matchesLeft));
    ui::SetAmount(_staminaBar, stamina, MaxStaminaOf(player));
}

}
