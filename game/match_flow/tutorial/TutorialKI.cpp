/*
 * Plays the opponent of the lesson from a fixed table: the rows of the current turn become move
 * inputs for that side's footballers, and a turn without rows gives an empty list.
 */
#include "match_flow/tutorial/TutorialKI.h"

#include "match/actions/PlayerMoveInput.h"

namespace match_flow {
namespace {

using engine::Fixed;

struct ScriptedRun {
    int Turn;
    size_t Footballer; // The keeper is 0.
    engine::FixedVector2 Start, Target;
};

// The keeper's second run starts at 44.5, where his first one ends.
constexpr ScriptedRun kScript[] = {
    {1, 1, {36, 49}, {38, 41}},
    {1, 2, {50, 49}, {Fixed(43.5), 50}},
    {1, 0, {42, 61}, {Fixed(44.5), 61}},
    {2, 0, {Fixed(44.5), 61}, {41, 61}},
};

}

match::Actions TutorialKI::CreateOpponentActions(match::Game& game, const match::GameTeam& side)
{
    match::Actions actions;
    for (const ScriptedRun& scripted : kScript) {
        if (scripted.Turn != game.CurrentTurn())
            continue;
        const auto run =
            engine::MakeRef<match::PlayerMoveInput>(*game.GetEntitesForTeam(side)[scripted.Footballer]);
        run->Position = scripted.Start;
        run->Target = scripted.Target;
        actions.push_back(run);
    }
    return actions;
}

}
