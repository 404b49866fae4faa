#include "match/GameXpManager.h"

#include "core/GameConstants.h"
#include "match/Game.h"
#include "match/GamePresenter.h"
#include "match/pieces/PlayerDataProvider.h"
#include "model/match_flow/VOGameTemplate.h"
#include "park/office/EmployeeManager.h"

#include <cmath>

namespace match {

GameXpManager::GameXpManager(Game& game, core::ServiceManager& services)
    : _game(game)
    , _constants(services.GetService<core::IGameConstants>())
    , _employees(services.GetService<park::IEmployeeManager>())
{
}

void GameXpManager::AddXp(match_flow::XpType type, const BasePlayerDataProvider& player)
{
    if (!player.IsOwn())
        return;
    std::vector<core::MongoId>& entries = _list[type];
    if (static_cast<int>(entries.size()) >= static_cast<int>(_constants->GetNumber(XpThresholdKey(type))))
        return;
    entries.push_back(player.Id());
    ShowPlayerXp(player, _constants->GetNumber(XpAmountKey(type)));
}

void GameXpManager::ShowBaseXp(const BasePlayerDataProvider& player) const
{
    ShowPlayerXp(player, std::trunc(_constants->GetNumber(match_flow::kXpPerGameKey)));
}

void GameXpManager::ShowPlayerXp(const BasePlayerDataProvider& player, float amount) const
{
    const auto xp = static_cast<int>(amount * _game.GameTemplate()->XpFactor);
    if (xp < 1)
        return;
    _game.Presenter().ShowText(player, "scrolling_text_player_xp", {{"xp", xp}});
    const int percent = _employees ? _employees->GetBonusForType(park::EmployeeType::Trainer) : 0;
    if (percent >= 1)
        _game.Presenter().ShowText(
            player, "scrolling_text_trainer_bonus_xp", {{"xp", (xp * percent + 99) / 100}});
}

}
