#pragma once

#include "core/Services.h"
#include "model/match_flow/GameResult.h"

namespace core {
class IGameConstants;
}
namespace park {
class IEmployeeManager;
}

namespace match {

class BasePlayerDataProvider;
class Game;

// Counts the deeds by which the user's footballers earn experience in one match, and shows what they earn.
class GameXpManager {
public:
    GameXpManager(Game& game, core::ServiceManager& services);

    // Does nothing for an opponent, and nothing once the match has had its share of that type.
    void AddXp(match_flow::XpType type, const BasePlayerDataProvider& player);
    const match_flow::XpList& GetXpList() const { return _list; }
    void ShowBaseXp(const BasePlayerDataProvider& player) const; // What he gets for having played.

private:
    void ShowPlayerXp(const BasePlayerDataProvider& player, float amount) const;

    Game& _game;
    core::Service<core::IGameConstants> _constants;
    core::Service<park::IEmployeeManager> _employees; // May be empty.
    match_flow::XpList _list;
};

}
