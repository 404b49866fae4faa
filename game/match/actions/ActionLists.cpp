#include "match/actions/ActionLists.h"

#include "engine/base/Json.h"
#include "engine/physics/FixedForms.h"
#include "match/Game.h"
#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/PlayerBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"

#include <set>

namespace match {
namespace {

constexpr engine::JsonLimits kLimits{.Bytes = 64 << 10, .Depth = 8};
constexpr size_t kMostChains = 6;
constexpr size_t kMostMembers = 8;
constexpr Fixed kFarthest = 1000;
constexpr Fixed kSlack = Fixed::Hundredth; // For the rounding of a target that was cut to its range.

void Require(bool condition, const char* fault)
{
    if (!condition)
        throw IllegalActions(fault);
}

void WriteList(engine::JsonWriter& json, const Actions& actions)
{
    json.BeginList();
    for (const engine::Ref<GameInput>& action : actions) {
        json.BeginObject().Key("type").Text(action->Type());
        if (const auto chain = engine::RefCast<ChainInput>(action)) {
            WriteList(json.Key("inputs"), chain->Inputs());
        } else if (const auto run = engine::RefCast<PlayerMoveInput>(action)) {
            json.Key("player_id").Value(run->PlayerId());
            json.Key("position").Value(run->Position).Key("target").Value(run->Target);
        } else if (const auto kick = engine::RefCast<BallInput>(action)) {
            json.Key("player_id").Value(kick->PlayerId()).Key("target").Value(kick->Target);
        }
        json.EndObject();
    }
    json.EndList();
}

FixedVector2 ReadPoint(const engine::JsonValue& json)
{
    FixedVector2 point;
    if (json)
        engine::ReadJson(json, point);
    Require(Abs(point.X) <= kFarthest && Abs(point.Y) <= kFarthest, "a point lies far outside the pitch");
    return point;
}

engine::Ref<BallInput> MakeKick(std::string_view type, BasePlayerDataProvider& player)
{
    if (type == "PassBallInput")
        return engine::MakeRef<PassBallInput>(player);
    if (type == "ShootBallInput")
        return engine::MakeRef<ShootBallInput>(player);
    Require(type == "KickoffInput", "an action is of no known type");
    return engine::MakeRef<KickoffInput>(player);
}

engine::Ref<GameInput> ReadStep(const Game& game, const engine::JsonValue& json)
{
    core::MongoId id;
    if (json["player_id"])
        engine::ReadJson(json["player_id"], id);
    const auto player = game.GetPlayer(id);
    Require(static_cast<bool>(player), "an action names no footballer of the match");
    const std::string_view type = json["type"].AsText();
    if (type == "PlayerMoveInput") {
        const auto run = engine::MakeRef<PlayerMoveInput>(*player);
        run->Position = ReadPoint(json["position"]);
        run->Target = ReadPoint(json["target"]);
        return run;
    }
    const engine::Ref<BallInput> kick = MakeKick(type, *player);
    kick->Target = ReadPoint(json["target"]);
    return kick;
}

void RequireList(const engine::JsonValue& json, size_t most)
{
    Require(json.GetKind() == engine::JsonValue::Kind::List, "a list of actions is no list");
    Require(json.Count() <= most, "a list of actions is too long");
}

engine::Ref<GameInput> ReadEntry(const Game& game, const engine::JsonValue& json)
{
    if (json["type"].AsText() != "ChainInput")
        return ReadStep(game, json);
    const auto chain = engine::MakeRef<ChainInput>();
    if (const engine::JsonValue inputs = json["inputs"]) {
        RequireList(inputs, kMostMembers);
        inputs.ForEachItem([&](engine::JsonValue item) { chain->AddInput(ReadStep(game, item)); });
    }
    return chain;
}

void CheckRun(const PlayerMoveInput& run, Carrying carrying)
{
    const BasePlayerDataProvider& player = run.Player();
    const Fixed range = PlayerMoveInput::CalcMaxDistance(*player.Data().Player, carrying);
    const FixedVector2 start = player.Position();
    Require(!player.IsGoalkeeper() || !player.HoldsBall(), "a keeper runs with the ball");
    // A throw-in puts a field player a step outside his area, and a run along the line may end there.
    const Fixed outside = Distance(run.Target, player.PhysicsModule().NearestInPlayArea(run.Target));
    Require(run.Target == start || outside <= (player.IsGoalkeeper() ? 0 : 1), "a run leaves its area");
    Require(
        player.IsGoalkeeper() || Distance(start, run.Target) <= range + PlayerMoveInput::kOverreach + kSlack,
        "a run is too long");
}

void CheckKick(const BallInput& kick, FixedVector2 start)
{
    Require(kick.Player().HoldsBall(), "a footballer kicks without the ball");
    Require(!kick.IsTooShort(), "a keeper's kick is too short");
    if (kick.Kind() != ActiveBallInput::Pass) {
        const bool isKeepersKick = kick.Kind() == ActiveBallInput::Kickoff;
        Require(isKeepersKick == kick.Player().IsGoalkeeper(), "a footballer takes a kick that is not his");
    }
    Require(Distance(start, kick.Target) <= kick.MaxDistance() + kSlack, "a kick is too long");
}

// The steps of one footballer.
void CheckSteps(const Actions& steps)
{
    const BasePlayerDataProvider& player = PlayerOf(steps.front());
    FixedVector2 place = player.Position();
    Carrying carrying = player.HasBallPossession() ? Carrying::Ball : Carrying::Nothing;
    int runs = 0, kicks = 0;
    for (const engine::Ref<GameInput>& step : steps) {
        Require(&PlayerOf(step) == &player, "a chain names two footballers");
        if (const auto run = engine::RefCast<PlayerMoveInput>(step)) {
            Require(++runs == 1, "a footballer runs twice");
            CheckRun(*run, carrying);
            place = run->Target;
        } else {
            Require(++kicks == 1, "a footballer kicks twice");
            CheckKick(*engine::RefCast<BallInput>(step), place);
            carrying = Carrying::Nothing;
        }
    }
}

}

std::string WriteActions(const Actions& actions)
{
    engine::JsonWriter json;
    WriteList(json, actions);
    return json.Take();
}

Actions ReadActions(const Game& game, std::string_view text)
{
    try {
        const engine::JsonDocument document(text, kLimits);
        RequireList(document.Root(), kMostChains);
        Actions actions;
        document.Root().ForEachItem(
            [&](engine::JsonValue item) { actions.push_back(ReadEntry(game, item)); });
        return actions;
    } catch (const engine::JsonError& error) {
        throw IllegalActions(error.what());
    }
}

void CheckActions(const Game& game, const GameTeam& sender, const Actions& actions)
{
    std::set<const BasePlayerDataProvider*> planned;
    for (const engine::Ref<GameInput>& action : actions) {
        const Actions steps = StepsOf(action);
        if (steps.empty())
            continue;
        const BasePlayerDataProvider& player = PlayerOf(steps.front());
        Require(&player.Team() == &sender, "an action is for a footballer of the other side");
        Require(planned.insert(&player).second, "a footballer has two plans");
        CheckSteps(steps);
    }
    // Nobody can tackle a keeper, so one who kept the ball would decide the match.
    const auto keeper = game.GetEntitesForTeam(sender).front();
    Require(!keeper->MustPlayBall() || planned.contains(keeper.Get()), "a keeper holds the ball too long");
}

Actions ReadForeignPlan(const Game& game, const GameTeam& sender, std::string_view text)
{
    Actions actions = ReadActions(game, text);
    CheckActions(game, sender, actions);
    return actions;
}

}
