/*
 * Builds made-up match records and a computer side that plays them by a seeded script.
 * SampleRecord dresses and names two teams of six and puts them into an offline record. The
 * scripted side keeps nothing but its seed: for each turn it makes a fresh Script, which reads the
 * places of the pieces, draws random numbers from a generator seeded for that side and turn, and
 * returns a chain of inputs per footballer. Since the draws follow one another in a fixed order,
 * changing their order or number changes the plans.
 */
#include "devtools/matches/SampleMatch.h"

#include "match/actions/PlayerMoveInput.h"
#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "model/match_flow/VOGame.h"

#include <fmt/format.h>

#include <algorithm>

namespace devtools {
namespace {

using namespace match;

constexpr club::VOColour kWhite{255, 255, 255};

engine::Ref<club::VOAvatarEquipment> Wear(const char* kind, size_t number, club::VOColour colour)
{
    const auto part = engine::MakeRef<club::VOAvatarEquipment>();
    // The number is padded to two digits: "shoes" and 3 give "shoes_03".
    part->EquipmentId = fmt::format("{}_{:02}", kind, number);
    part->PrimaryColour = engine::MakeRef<club::VOColour>(colour);
    part->SecondaryColour = engine::MakeRef<club::VOColour>(kWhite);
    return part;
}

engine::Ref<club::VOPlayer> SamplePlayer(const std::string& side, size_t number, int stats)
{
    // There are as many names as footballers in SampleTeam, so number must stay below 6.
    constexpr const char* kNames[] = {"Abel", "Berg", "Costa", "Diallo", "Engel", "Faber"};
    constexpr club::VOColour kSkins[] = {{241, 194, 160}, {198, 140, 100}, {125, 82, 56}};
    constexpr club::VOColour kHairs[] = {{214, 170, 84}, {96, 60, 36}, {32, 26, 24}};
    const auto player = engine::MakeRef<club::VOPlayer>();
    player->Id = side + std::to_string(number);
    player->Name = kNames[number];
    player->PlayerType = number == 0 ? club::PlayerType::Goalkeeper : club::PlayerType::Player;
    player->Level = 1;
    for (const club::PlayerStat stat : engine::AllOf<club::PlayerStat>())
        player->Stats[stat] = stats;
    player->Avatar = engine::MakeRef<club::VOAvatar>();
    // Looks follow from the number alone. Number 4 gets hair_05 and head_05, the second of the
    // three hair and skin colours, and shoes_02, since 4 % 3 is 1.
    player->Avatar->Hair = Wear("hair", number + 1, kHairs[number % 3]);
    player->Avatar->Head = Wear("head", number + 1, kSkins[number % 3]);
    player->Avatar->Skin = Wear("skin", 1, kSkins[number % 3]);
    player->Avatar->Shoes = Wear("shoes", number % 3 + 1, kHairs[2]);
    return player;
}

engine::Ref<club::VOGameTeam> SampleTeam(
    const std::string& side, const char* name, club::VOColour colour, int stats)
{
    const auto team = engine::MakeRef<club::VOGameTeam>();
    team->UserId = side;
    team->UserName = name;
    team->Level = 1;
    team->TeamAvatar = engine::MakeRef<club::VOAvatar>();
    team->TeamAvatar->Shirt = Wear("shirt", 1, colour);
    team->TeamAvatar->Trousers = Wear("trousers", 1, colour);
    team->TeamAvatar->Socks = Wear("socks", 1, colour);
    for (size_t number = 0; number < 6; ++number)
        team->Players.push_back(SamplePlayer(side, number, stats));
    return team;
}

// The plan of one side for one turn.
class Script {
public:
    Script(Game& game, const GameTeam& side, int seed)
        : _game(game)
        , _side(game.GetEntitesForTeam(side))
        , _goal(game.GetGoalForTeam(game.OtherTeam(side)).Position())
        , _random(static_cast<uint32_t>(seed * 1000 + game.CurrentTurn() * 2 + side.IsHomeTeam))
    {
    }

    // The two who are nearest to a ball that their side does not have go for it; the others go forward.
    Actions Plan()
    {
        const auto holder = _game.GetPlayerWithBallPossession();
        const bool attacks = holder && std::ranges::count(_side, holder) > 0;
        // A loose ball has no holder; then its own position counts and neither side attacks.
        const FixedVector2 ball = holder ? holder->Position() : _game.GetBall()->Position();
        const auto distanceOf = [&](const auto& player) { return ExactSquare(player->Position() - ball); };
        Actions actions;
        for (const auto& player : _side) {
            const auto chain = engine::MakeRef<ChainInput>();
            // The rank of a player by distance from the ball. The first entry of the side is not
            // counted, and ties share a rank: squared distances of 4, 9, 9 and 16 give 0, 1, 1 and
            // 3, so three would go for the ball.
            const auto nearer = std::count_if(_side.begin() + 1, _side.end(),
                [&](const auto& mate) { return distanceOf(mate) < distanceOf(player); });
            if (player == holder)
                PlayBall(*player, *chain);
            else if (player->IsGoalkeeper())
                chain->AddInput(Run(*player, Near(player->Position(), 2)));
            else if (!attacks && nearer < 2)
                chain->AddInput(Run(*player, Near(ball, nearer * 3)));
            else
                chain->AddInput(Run(*player, Near(attacks ? (ball + _goal) / 2 : ball, 9)));
            actions.push_back(chain);
        }
        return actions;
    }

private:
    FixedVector2 Near(FixedVector2 place, Fixed spread)
    {
        // The spread applies to either axis by itself, so the place lies in a square and not in a
        // circle. Drawing x before y is part of what makes the plans repeatable.
        const Fixed x = _random.Range(-spread, spread);
        const Fixed y = _random.Range(-spread, spread);
        return place + FixedVector2{x, y};
    }

    static engine::Ref<PlayerMoveInput> Run(
        BasePlayerDataProvider& player, FixedVector2 target, Carrying carrying = Carrying::Nothing)
    {
        const auto run = engine::MakeRef<PlayerMoveInput>(player, carrying);
        run->SetMove(player.Position(), target);
        return run;
    }

    template <class Kind>
    static engine::Ref<Kind> Kick(BasePlayerDataProvider& player, FixedVector2 start, FixedVector2 target)
    {
        const auto kick = engine::MakeRef<Kind>(player);
        // The inputs for kicks take the target first and the start second, the other way round
        // than the run above.
        kick->SetMove(target, start);
        return kick;
    }

    void PlayBall(BasePlayerDataProvider& player, ChainInput& chain)
    {
        // Where the next kick starts: at the player, or at the end of his run if he takes the ball
        // along.
        FixedVector2 place = player.Position();
        const FixedVector2 mate = _side[static_cast<size_t>(_random.Range(1, 6))]->Position();
        // A bold player runs with the ball or, as goalkeeper, tries a long kick; the others pass
        // or shoot first and run afterwards.
        const bool isBold = _random.Range(0, 2) == 0;
        if (player.IsGoalkeeper()) {
            // A long kick that turns out too short is dropped for a pass towards the goal, as is
            // done when the goalkeeper is not bold.
            const auto longKick = isBold ? Kick<KickoffInput>(player, place, Near(mate, 3)) : nullptr;
            if (longKick && !longKick->IsTooShort())
                chain.AddInput(longKick);
            else
                chain.AddInput(Kick<PassBallInput>(player, place, Near(_goal, 20)));
            return;
        }
        if (isBold) {
            const auto run = Run(player, Near(_goal, 8), Carrying::Ball);
            chain.AddInput(run);
            // The target is read back from the run, so that the kick starts where the run really
            // ends.
            place = run->Target;
        }
        // A bold run aims at most 8 off the goal on either axis, which is about 11.3 away at the
        // corner and so within 14. It ends in a shot if it keeps that target, and otherwise
        // perhaps without a kick.
        if (Distance(place, _goal) < 14)
            chain.AddInput(Kick<ShootBallInput>(player, place, Near(_goal, 3)));
        else if (!isBold)
            chain.AddInput(Kick<PassBallInput>(player, place, Near((mate + _goal) / 2, 8)));
        if (!isBold)
            chain.AddInput(Run(player, Near(_goal, 8)));
    }

    Game& _game;
    // A reference into the game, so a Script must not outlive the planning of its turn.
    const Footballers& _side;
    FixedVector2 _goal; // The one that they attack.
    engine::FixedRandom _random;
};

class ScriptedSide final : public IGameKI {
public:
    explicit ScriptedSide(int seed)
        : _seed(seed)
    {
    }

    Actions CreateOpponentActions(Game& game, const GameTeam& side) override
    {
        return Script(game, side, _seed).Plan();
    }

private:
    int _seed;
};

}

engine::Ref<match_flow::VOGame> SampleRecord(const SampleOptions& options)
{
    const auto record = engine::MakeRef<match_flow::VOGame>();
    // Pads the seed to 24 hexadecimal digits: 255 ends in "ff" after 22 zeros. The cast keeps a
    // minus sign out of the id, so that -1 ends in "ffffffff".
    record->Id = fmt::format("{:024x}", static_cast<uint32_t>(options.Seed));
    record->GameTemplateId = "training";
    record->Teams = {SampleTeam("home", "Blue Rovers", {47, 125, 225}, options.HomeStats),
        SampleTeam("away", "Red Athletic", {220, 60, 55}, options.AwayStats)};
    // Replaced after the team is built, so the footballers keep ids that begin with "home" whoever
    // the owner is.
    record->Teams.front()->UserId = options.UserId;
    record->RandomSeed = options.Seed;
    record->IsOffline = true;
    return record;
}

engine::Ref<IGameKI> MakeScriptedSide(int seed) { return engine::MakeRef<ScriptedSide>(seed); }

}
