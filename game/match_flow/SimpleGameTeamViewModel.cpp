#include "match_flow/SimpleGameTeamViewModel.h"

#include "club/look/EmblemViewModel.h"
#include "core/Localization.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"
#include "model/app/LevelChanges.h"
#include "model/app/Settings.h"
#include "model/club/VOGameTeam.h"
#include "net/Changes.h"
#include "ui/widgets/ProgressBar.h"

#include <algorithm>

namespace match_flow {
namespace {

int StrengthOf(const club::VOGameTeam& team)
{
    int sum = 0;
    for (const engine::Ref<club::VOPlayer>& player : team.Players) {
        for (const auto& [stat, value] : player->Stats)
            sum += value;
    }
    return sum;
}

}

const engine::Table SimpleGameTeamViewModel::kTable =
    engine::Describe<SimpleGameTeamViewModel, ui::ViewModelBehavior>("SimpleGameTeamViewModel",
        {
            {"Name", &SimpleGameTeamViewModel::_name},
            {"Emblem", &SimpleGameTeamViewModel::_emblem},
            {"LevelLabel", &SimpleGameTeamViewModel::_levelLabel},
            {"LevelProgressBar", &SimpleGameTeamViewModel::_levelProgressBar},
            {"TeamStrengthLabel", &SimpleGameTeamViewModel::_teamStrengthLabel},
            {"EmblemGroup", &SimpleGameTeamViewModel::_emblemGroup},
            {"LevelGroup", &SimpleGameTeamViewModel::_levelGroup},
        });

void SimpleGameTeamViewModel::SetTeam(const engine::Ref<club::VOGameTeam>& team)
{
    _team = team;
    if (_levelProgressBar)
        _levelProgressBar->Animate = false;
    Refresh();
}

void SimpleGameTeamViewModel::Advance(const engine::Ref<club::VOGameTeam>& team)
{
    _team = team;
    if (_levelProgressBar)
        _levelProgressBar->Animate = true;
    Refresh();
}

void SimpleGameTeamViewModel::ToggleActiveState(bool isInactive)
{
    if (_emblemGroup)
        _emblemGroup->SetAlpha(isInactive ? 0.2F : 1.0F);
    if (_levelGroup)
        _levelGroup->SetAlpha(isInactive ? 0.0F : 1.0F);
}

void SimpleGameTeamViewModel::Refresh()
{
    GetObject().SetActive(static_cast<bool>(_team));
    if (!_team)
        return;
    const app::GetUserResponse& user = *_changes->Club().User;
    const bool isUnnamed = _team->UserId == user.Id && !user.Settings->UsernameValidated;
    if (_name)
        _name->SetText(
            isUnnamed ? core::Loca::Get("username_placeholder") : engine::WithoutMarkup(_team->UserName));
    if (_emblem)
        _emblem->SetEmblem(_team->Emblem);
    if (_teamStrengthLabel) {
        _teamStrengthLabel->GetObject().SetActive(StrengthOf(*_team) > 0);
        _teamStrengthLabel->SetText(
            core::Loca::Get("game_team_view_team_strength", {{"strength", StrengthOf(*_team)}}));
    }
    ShowLevel();
}

// The bar runs from the need of the present level to that of the next. At the highest level it is full.
void SimpleGameTeamViewModel::ShowLevel()
{
    if (_levelLabel)
        _levelLabel->SetText(core::Loca::Get("game_team_view_level_bar_text", {{"level", _team->Level}}));
    if (!_levelProgressBar)
        return;
    const auto next = app::GetLevelTemplateByLevel(_changes->Club(), _team->Level + 1);
    const auto present = app::GetLevelTemplateByLevel(_changes->Club(), _team->Level);
    const auto start = static_cast<float>(present ? present->NeededXp : 0);
    const float xp = std::max(static_cast<float>(_team->Xp) - start, 0.0F);
    _levelProgressBar->UpdateCurrentAndMaxAmount(
        next ? xp : 1, next ? static_cast<float>(next->NeededXp) - start : 1);
}

}
