#include "club/players/PlayerDetailViewModel.h"

#include "club/PlayerLevelProvider.h"
#include "club/PlayerManager.h"
#include "club/players/PlayerCard.h"
#include "club/players/PlayerDialogs.h"
#include "club/players/StatBar.h"
#include "club/team/PlayerDragSource.h"
#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/base/Text.h"
#include "model/club/PlayerRules.h"
#include "park/office/EmployeeManager.h"
#include "ui/Pieces.h"
#include "ui/widgets/ProgressBar.h"

namespace club {
namespace {

using core::Loca;

bool HasPhysio()
{
    return core::EnsuredService<park::IEmployeeManager>()->GetBonusForType(park::EmployeeType::Physio) > 0;
}

// Explains stamina, and the physio while the club has one.
class StaminaToolTipText final : public engine::Component, public feedback::ITextToolTipProvider {
public:
    std::string ToolTipTitle() const override { return Loca::Get("window_team_tt_player_stamina_title"); }
    std::string ToolTipText() const override
    {
        return Loca::Get(
            HasPhysio() ? "window_team_tt_player_stamina_physio_text" : "window_team_tt_player_stamina_text");
    }

    static const engine::Table kTable;
};

const engine::Table StaminaToolTipText::kTable =
    engine::Describe<StaminaToolTipText, engine::Component>("StaminaToolTipText");

}

const engine::Table PlayerDetailViewModel::kTable =
    engine::Describe<PlayerDetailViewModel, ui::ViewModelBehavior>("PlayerDetailViewModel",
        {
            {"Occupied", &PlayerDetailViewModel::_occupied},
            {"Empty", &PlayerDetailViewModel::_empty},
            {"Card", &PlayerDetailViewModel::_card},
            {"DragSource", &PlayerDetailViewModel::_dragSource},
            {"Kind", &PlayerDetailViewModel::_kind},
            {"LevelBar", &PlayerDetailViewModel::_levelBar},
            {"LevelText", &PlayerDetailViewModel::_levelText},
            {"StaminaBar", &PlayerDetailViewModel::_staminaBar},
            {"StaminaText", &PlayerDetailViewModel::_staminaText},
            {"Physio", &PlayerDetailViewModel::_physio},
            {"RefillButton", &PlayerDetailViewModel::_refillButton},
            {"ContractBar", &PlayerDetailViewModel::_contractBar},
            {"ContractText", &PlayerDetailViewModel::_contractText},
            {"ExtendButton", &PlayerDetailViewModel::_extendButton},
            {"StatBars", &PlayerDetailViewModel::_statBars},
            {"AddStatsButton", &PlayerDetailViewModel::_addStatsButton},
        },
        {
            {"OnRefill", &PlayerDetailViewModel::OnRefill},
            {"OnExtend", &PlayerDetailViewModel::OnExtend},
            {"OnGiveItem", &PlayerDetailViewModel::OnGiveItem},
            {"OnAddStats", &PlayerDetailViewModel::OnAddStats},
            {"OnSell", &PlayerDetailViewModel::OnSell},
        });

void PlayerDetailViewModel::Init()
{
    ViewModelBehavior::Init();
    StartTimer(1);
}

void PlayerDetailViewModel::OnTimerTick()
{
    if (_player)
        ShowStamina();
}

void PlayerDetailViewModel::SetPlayer(const engine::Ref<VOPlayer>& player)
{
    _player = player;
    _occupied->SetActive(static_cast<bool>(player));
    _empty->SetActive(!player);
    if (!player)
        return;
    _card->Show(*player);
    _dragSource->Player = player;
    _kind->SetText(Loca::Get(engine::ToLower(
        "player_kind_" + engine::NameOf(player->PlayerType) + "_" + engine::NameOf(player->PlayerQuality))));
    ShowLevel();
    ShowStamina();
    ShowContract();
    for (size_t i = 0; i < _statBars.size(); ++i)
        _statBars[i]->Show(player, GetStatOrder(*player).at(i));
    _addStatsButton->SetActive(player->AvailableStatPoints > 0);
}

void PlayerDetailViewModel::ShowLevel()
{
    const auto next = _levels->GetPlayerLevelTemplateByLevel(_player->Level + 1);
    if (!next || _player->Level >= _player->MaxLevel) {
        ui::SetAmount(_levelBar, 1, 1);
        _levelText->SetText(Loca::Get("window_team_player_detail_levelbar_max", {{"level", _player->Level}}));
        return;
    }
    const auto present = _levels->GetPlayerLevelTemplateByLevel(_player->Level);
    const int start = present ? present->NeededXp : 0;
    ui::SetAmount(
        _levelBar, std::max(std::min(_player->Xp, next->NeededXp) - start, 0), next->NeededXp - start);
    _levelText->SetText(Loca::Get("window_team_player_detail_levelbar_text",
        {{"level", _player->Level}, {"xp", std::max(next->NeededXp - _player->Xp, 0)}}));
}

void PlayerDetailViewModel::ShowStamina()
{
    const int stamina = _players->GetStamina(*_player), full = MaxStaminaOf(*_player);
    ui::SetAmount(_staminaBar, stamina, full);
    _refillButton->SetActive(stamina < full);
    _physio->SetActive(HasPhysio());
    if (stamina >= 1) {
        const std::string text = Loca::Get(
            "window_team_player_detail_staminabar_text", {{"stamina", ui::Fraction(stamina, full)}});
        ui::SetText(_staminaText, text, ui::Tone::Normal);
        return;
    }
    const auto seconds = static_cast<double>(_players->GetSecondsToNextStamina(*_player));
    ui::SetText(_staminaText, core::DateUtils::timeSpanString(seconds), ui::Tone::Warning);
}

void PlayerDetailViewModel::ShowContract()
{
    const int played = _player->MatchesPlayed, covered = _player->CurrentContractTime;
    _contractBar->Color = ui::StyleColour(HasContract(*_player) ? "success" : "danger");
    ui::SetAmount(_contractBar, std::min(played, covered), covered);
    ui::SetText(_contractText,
        Loca::Get("window_team_player_detail_contractbar_text", {{"value", ui::Fraction(played, covered)}}),
        HasContract(*_player) ? ui::Tone::Normal : ui::Tone::Warning);
    _extendButton->SetActive(!HasContract(*_player));
}

void PlayerDetailViewModel::OnRefill() { AskToRefillStamina(_player); }
void PlayerDetailViewModel::OnExtend() { AskToExtendContract(_player, _contractBar->Transform().Position()); }
void PlayerDetailViewModel::OnGiveItem() { ShowInventory(_player); }
void PlayerDetailViewModel::OnAddStats() { ShowSkillPoints(_player); }
void PlayerDetailViewModel::OnSell() { AskToSell(_player); }

}
