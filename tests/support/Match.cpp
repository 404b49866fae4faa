#include "support/Match.h"

#include "feedback/effects/ScrollingMessages.h"
#include "match/GameSimulator.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "ui/text/FadingText.h"

#include <algorithm>

namespace test {
namespace {

class GivenPlan final : public match::IGameKI {
public:
    explicit GivenPlan(match::Actions& plan)
        : _plan(plan)
    {
    }

    match::Actions CreateOpponentActions(match::Game&, const match::GameTeam&) override
    {
        return std::exchange(_plan, {});
    }

private:
    match::Actions& _plan;
};

}

engine::FixedVector2 At(double x, double y) { return {engine::Fixed(x), engine::Fixed(y)}; }

testing::AssertionResult IsAt(engine::FixedVector2 place, double x, double y, double tolerance)
{
    if (Distance(place, At(x, y)) <= engine::Fixed(tolerance))
        return testing::AssertionSuccess();
    return testing::AssertionFailure()
        << "it is at " << static_cast<double>(place.X) << ", " << static_cast<double>(place.Y);
}

Match::Match()
{
    Stadium.Services().RegisterInstance<online::IRelayEventManager>(Relay);
    const auto bus = Stadium.Services().GetService<core::IMessageBus>();
    const auto note = [this](auto& message) { Texts.push_back(message.Text); };
    _tokens.push_back(bus->Subscribe<feedback::ShowScrollingMessageMessage>(note));
    _tokens.push_back(bus->Subscribe<ui::ShowFadingTextMessage>(note));
    Rules().GameTime = 20;
    Rules().RequiredGoals = 3;
}

match_flow::VOGameTemplate& Match::Rules() const
{
    return *core::FindById(Stadium.Templates().Games, "training");
}

void Match::Start(const engine::Ref<match_flow::VOGame>& record, const core::MongoId& user)
{
    Texts.clear();
    Relay.Events.clear();
    Game = Stadium.NewGame(record, user);
    Game->SetPlanner(match::Side::Opponent, engine::MakeRef<GivenPlan>(OpponentPlan));
    Game->SetOpponentReadyForStart();
    match::PlayUntilPlanning(*Game);
}

void Match::StartOnline(const devtools::SampleOptions& options, const core::MongoId& user)
{
    const engine::Ref<match_flow::VOGame> record = devtools::SampleRecord(options);
    record->IsOffline = false;
    Start(record, user);
}

std::string Match::Holder() const
{
    const auto holder = Game->GetPlayerWithBallPossession();
    return holder ? holder->Id().Value() : "";
}

void Match::ClearPitch()
{
    for (double y = 25; const auto& player : Game->GetFootballers()) {
        if (!player->IsGoalkeeper())
            Place(player->Id(), 28, y += 3);
    }
}

void Match::Place(const core::MongoId& id, double x, double y)
{
    match::BasePlayerBehaviourModule& behaviour = Player(id).PhysicsModule();
    behaviour.SnapToPosition(At(x, y));
    behaviour.SetRotation(Player(id).Team().IsHomeTeam ? 0 : 180);
    Game->Simulator().SaveTurnStart();
}

void Match::GiveBall(const core::MongoId& id, double x, double y)
{
    Game->ChangeBallPossession(&Player(id));
    Place(id, x, y);
}

engine::Ref<match::PlayerMoveInput> Match::Run(const core::MongoId& id, double x, double y)
{
    match::BasePlayerDataProvider& player = Player(id);
    const bool carries = player.HasBallPossession() && !player.GetInput();
    const auto run = engine::MakeRef<match::PlayerMoveInput>(
        player, carries ? match::Carrying::Ball : match::Carrying::Nothing);
    run->SetMove(player.Position(), At(x, y));
    Plan(run);
    return run;
}

void Match::Plan(const engine::Ref<match::GameInput>& step)
{
    match::BasePlayerDataProvider& player = match::PlayerOf(step);
    const bool isNew = !player.GetInput();
    player.SetInput(step);
    if (isNew && !player.IsOwn())
        OpponentPlan.push_back(player.GetInput());
}

void Match::PlayTurn()
{
    Game->EndOwnTurn();
    match::PlayUntilPlanning(*Game);
}

bool Match::HasShown(const std::string& key) const { return std::ranges::count(Texts, key) > 0; }

}
