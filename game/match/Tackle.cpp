#include "match/Tackle.h"

#include "engine/scene/Object.h"
#include "match/Game.h"
#include "match/GamePresenter.h"
#include "match/GameXpManager.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park/agents/BehaviourJobs.h"

namespace match {
namespace {

constexpr int TacklingVariations = 1;

Fixed ValueOf(const BasePlayerDataProvider& player)
{
    return 1 + 5 * (Fixed(player.Stat(club::PlayerStat::Tackling)) / kMaxStat);
}

// Returns how far from the holder his model wants to see the tackler. Where no pictures are drawn there is no
// model, and the distance does not matter.
Fixed ShownDistance(const BasePlayerDataProvider& holder)
{
    const engine::Handle<engine::Object> joint = holder.PhysicsModule().TacklingAttachmentJoint;
    return joint ? Fixed(static_cast<double>(joint->Transform().LocalPosition().z)) : 0;
}

}

Tackle::Tackle(BasePlayerDataProvider& tackler, BasePlayerDataProvider& holder)
    : _game(tackler.Game())
    , _tackler(&tackler)
    , _holder(&holder)
{
    const std::string variation =
        "_var0" + std::to_string(_game.Pitch().Random.Range(0, TacklingVariations) + 1);
    _tacklerWins = tackler.IsGoalkeeper() || DrawWinner();
    const auto perform = [&](BasePlayerDataProvider& player, const std::string& role, bool wins) {
        BasePlayerBehaviourModule& behaviour = player.PhysicsModule();
        GameInput::Callback goesOn = behaviour.Interrupt();
        if (wins)
            _winnerGoesOn = std::move(goesOn);
        behaviour.Agent().AddBehaviourJob(engine::MakeRef<park::SpecialAnimationJob>(
            role + (wins ? "_win" : "_lose") + variation, nullptr, park::Begin::Immediately));
    };
    perform(tackler, "attack", _tacklerWins);
    perform(holder, "defend", !_tacklerWins);
    Stage();
}

// The player is shown his footballer's share of the two values, which is not quite his chance.
bool Tackle::DrawWinner()
{
    const Fixed attack = ValueOf(*_tackler), defence = ValueOf(*_holder);
    const BasePlayerDataProvider& own = _tackler->IsOwn() ? *_tackler : *_holder;
    _game.Presenter().ShowChance(own, "game_percentage_tackle", ValueOf(own) / (attack + defence));
    engine::FixedRandom& random = _game.Pitch().Random;
    const Fixed attackScore = attack * random.Range(1, 10);
    const Fixed defenceScore = defence * random.Range(1, 10);
    return attackScore > defenceScore;
}

// The two figures face each other with the ball between them.
void Tackle::Stage()
{
    const FixedVector2 place = _holder->Position();
    const Fixed facing = RotationTowards(place, _tackler->Position());
    const FixedVector2 way = Forward(facing) * ShownDistance(*_holder);
    _holder->Transform().ShownStance = {place, facing};
    _tackler->Transform().ShownStance = {place + way, facing + 180};
    _game.GetBall()->RootPosition().ShownStance = {place + way / 2, facing};
    for (const auto& player : _game.GetFootballers())
        player->PhysicsModule().Agent().HoldsPose = player != _tackler && player != _holder;
    _game.Presenter().OnTackleBegins(_tackler->Position(), _tacklerWins);
}

Tackle::~Tackle()
{
    for (const auto& player : _game.GetFootballers()) {
        player->Transform().ShownStance.reset();
        player->PhysicsModule().Agent().HoldsPose = false;
    }
    if (const auto ball = _game.GetBall())
        ball->RootPosition().ShownStance.reset();
    _game.Presenter().OnTackleEnds();
}

bool Tackle::IsOver() const
{
    return _tackler->PhysicsModule().Agent().IsIdle() && _holder->PhysicsModule().Agent().IsIdle();
}

void Tackle::Resolve()
{
    BasePlayerDataProvider& winner = _tacklerWins ? *_tackler : *_holder;
    BasePlayerDataProvider& loser = _tacklerWins ? *_holder : *_tackler;
    if (_tacklerWins)
        _game.ChangeBallPossession(&winner);
    ++winner.Team().Deeds[Deed::TackleWon];
    ++loser.Team().Deeds[Deed::TackleLost];
    if (winner.IsOwn())
        _game.Presenter().ShowText(winner, "scrolling_message_tackle_success");
    else
        _game.Presenter().ShowText(loser, "scrolling_message_tackle_lost");
    _game.XpManager().AddXp(match_flow::XpType::Tackle, winner);
    if (_winnerGoesOn)
        _winnerGoesOn();
}

}
