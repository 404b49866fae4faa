#include "animation/AnimationRepository.h"
#include "engine/base/Json.h"
#include "match/GameXpManager.h"
#include "match/pieces/FootballerAnimations.h"
#include "model/core/EncodingUtils.h"
#include "support/Match.h"

#include <algorithm>
#include <set>

namespace match {
namespace {

using match_flow::Result;
using test::IsAt;
using Texts = std::vector<std::string>;

// The keeper is out of the way, and the shot is too short to stray.
void ScoreForHome(test::Match& match)
{
    match.ClearPitch();
    match.Place("away0", 50, 50);
    match.GiveBall("home4", 42, 58);
    match.Kick<ShootBallInput>("home4", 42, 62);
    match.PlayTurn();
}

TEST(Game, StartsWithFifteenPiecesInOrderAndTheBallAtAHomeFootballer)
{
    test::Match match;
    std::set<std::string> holders;
    for (int seed = 0; seed < 12; ++seed) {
        match.Start(devtools::SampleRecord({.Seed = seed}), "away");
        holders.insert(match.Holder());
    }

    Texts pieces;
    for (const auto& entity : match.Game->GetEntities())
        pieces.push_back(entity->Renderer()->SpriteName);
    const std::string opponent = "player_opponent";
    EXPECT_EQ(pieces,
        (Texts{"ball", "goalkeeper_opponent", opponent, opponent, opponent, opponent, opponent, "goalkeeper",
            "player", "player", "player", "player", "player", "goal", "goal"}));
    EXPECT_EQ(holders, (std::set<std::string>{"home1", "home2", "home3"}));
    EXPECT_EQ(match.Player("away0").Transform().Rotation(), 180);
    EXPECT_EQ(match.Game->CurrentTurn(), 1);
}

TEST(Game, RefusesARecordThatCannotBePlayed)
{
    using Record = match_flow::VOGame;
    const std::function<void(Record&)> faults[] = {
        [](Record& record) { record.GameTemplateId = "unknown"; },
        [](Record& record) { record.Teams.pop_back(); },
        [](Record& record) { record.Teams[0]->UserId = "somebody else"; },
        [](Record& record) { record.Teams[1]->UserId = "home"; },
        [](Record& record) { record.Teams[1]->Players.pop_back(); },
        [](Record& record) { record.Teams[1]->Players[2] = nullptr; },
        [](Record& record) { record.Teams[1]->Players[2]->Id = "home2"; },
        [](Record& record) { std::swap(record.Teams[1]->Players[0], record.Teams[1]->Players[1]); },
    };
    test::Match match;
    for (const auto& fault : faults) {
        const auto record = devtools::SampleRecord({});
        fault(*record);
        EXPECT_THROW(match.Stadium.NewGame(record, "home"), engine::ArgumentError);
    }
}

TEST(Game, RefusesAnimationsThatWouldSpoilIt)
{
    using Animations = std::vector<animation::AutoAnimationAnimConfig>;
    // The state "ready" has the idle animation, the pass and the shot.
    const std::function<void(Animations&, Animations&)> faults[] = {
        [](Animations& usual, Animations&) { usual.pop_back(); },
        [](Animations&, Animations& ready) { ready[0].Abortable = false; },
        [](Animations&, Animations& ready) { ready[1].DetachBall.reset(); },
        [](Animations&, Animations& ready) { ready[1].DetachBall = ready[1].StopFrame + 1; },
        [](Animations&, Animations& ready) { ready[2].Chance = 1; },
        [](Animations& usual, Animations& ready) { std::swap(usual[0], ready[2]); },
    };
    test::Match match;
    const auto repository = match.Stadium.Services().GetService<animation::AnimationRepository>();
    for (const auto& fault : faults) {
        animation::AutoAnimationConfig actor = *repository->GetConfig("footballer");
        fault(actor.States[0].Animations, actor.States[1].Animations);
        EXPECT_THROW(CheckFootballerAnimations(actor), engine::ArgumentError);
    }

    const auto addition = resources::MakeXmlGraphSerializerFactory()->CreateSerializer("manifest",
        R"(<manifest><animations><actor name="footballer"><state name="default">
            <animation name="ready_pass"/></state></actor></animations></manifest>)");
    repository->Load(addition.GetChildNode("animations"));
    EXPECT_THROW(match.Start(), engine::ArgumentError);
}

TEST(Game, CountsTheLastTurnsDownAndEndsInADraw)
{
    test::Match match;
    match.Rules().GameTime = 5;
    match.Start();
    PlayToEnd(*match.Game);

    EXPECT_EQ(match.Texts,
        (Texts{"fading_text_game_last_turns_text", "fading_text_game_last_turns_text",
            "fading_text_game_last_turn_text"}));
    EXPECT_EQ(match.Game->CurrentTurn(), 5);
    const std::string id = match.Game->Id().Value();
    EXPECT_EQ(engine::ToJson(*match.Game->Result()),
        R"({"game_id":")" + id + R"(","checksum":")" + core::EncodingUtils::GetMd5Sum(id + "draw")
            + R"(","player_xp":null,"user_left":false,"result":"Draw","user_goals":0})");
}

TEST(Game, EndsThePlanningWhenItsTimeIsUp)
{
    test::Match match;
    for (const int seconds : {2, 0}) {
        match.Rules().TurnTime = seconds;
        match.Start();
        for (int step = 1; step < 2 * kStepsPerSecond; ++step)
            match.Game->Update();
        EXPECT_TRUE(match.Game->TurnActive());
        match.Game->Update();
        EXPECT_EQ(match.Game->TurnActive(), seconds == 0);
    }
}

TEST(Game, OnlineExecutesOnlyWhenBothHaveFinishedAndThePlanIsThere)
{
    test::Match match;
    match.StartOnline();
    Game& game = *match.Game;

    game.ReceiveOpponentActions("[]"); // Too early.
    game.EndOwnTurn();
    game.EndOwnTurn();
    EXPECT_EQ(match.Relay.Events, (Texts{"start", "finished 1"}));

    game.EndOpponentTurn();
    game.UnsetTurnFlag(TurnFlags::ExecutingThrowIn);
    for (int step = 0; step < 100; ++step)
        game.Update();
    EXPECT_EQ(game.CurrentTurn(), 1);
    EXPECT_TRUE(game.History().empty());

    game.ReceiveOpponentActions("[]");
    game.SetReadyForNextTurn(Side::Opponent);
    PlayUntilPlanning(game);
    EXPECT_EQ(game.History().size(), 1u);
    EXPECT_EQ(match.Relay.Events, (Texts{"start", "finished 1", "execute", "next 2"}));
}

TEST(Game, AfterAGoalTheOtherSideKicksOffFromTheFormations)
{
    test::Match match;
    match.Start();
    ScoreForHome(match);

    EXPECT_EQ(match.Game->UserTeam().Goals, 1);
    EXPECT_EQ(match.Game->CurrentTurn(), 2);
    EXPECT_TRUE(match.Holder().starts_with("away"));
    EXPECT_TRUE(IsAt(match.Player("home4").Position(), 34, 42));
    EXPECT_TRUE(IsAt(match.Player("away0").Position(), 42, 60));
}

TEST(Game, TheDecidingGoalEndsItAndOnlyTheFirstGoalsEarnExperience)
{
    test::Match match;
    match.Rules().RequiredGoals = 4;
    match.Start();
    for (int goal = 0; goal < 4; ++goal)
        ScoreForHome(match);

    const match_flow::GameResult& result = *match.Game->Result();
    EXPECT_EQ(result.Winner, Result::HomeWin);
    EXPECT_EQ(result.UserGoals, 4);
    const model::Templates& templates = match.Stadium.Templates();
    EXPECT_EQ(CalcPlayerBonusXp(templates, result.PlayerXp, "home4"),
        templates.Constant("player_xp_threshold_goal") * templates.Constant("player_xp_amount_goal"));
    EXPECT_EQ(CalcPlayerBonusXp(templates, result.PlayerXp, "home5"), 0);
}

TEST(Game, AGoalCountsOnlyWhileATurnIsExecuted)
{
    test::Match match;
    match.Rules().RequiredGoals = 1;
    match.Start();
    match.Game->GoalConceded(match.Game->OpponentTeam());
    EXPECT_EQ(match.Game->UserTeam().Goals, 0);
    EXPECT_TRUE(match.Game->TurnActive());

    match.Game->EndOwnTurn();
    match.Game->GoalConceded(match.Game->OpponentTeam());
    EXPECT_TRUE(match.Game->IsEnded());
    EXPECT_EQ(match.Game->History().size(), 1u);
}

TEST(Game, AnOwnGoalCountsButEarnsNothing)
{
    test::Match match;
    match.Start();
    match.ClearPitch();
    match.Place("away0", 50, 50);
    match.GiveBall("away1", 42, 58);
    match.Kick<PassBallInput>("away1", 42, 62);
    match.PlayTurn();

    EXPECT_EQ(match.Game->UserTeam().Goals, 1);
    EXPECT_TRUE(match.Game->XpManager().GetXpList().empty());
}

TEST(Game, TheNextTurnWaitsUntilTheThrowerHasTheBall)
{
    test::Match match;
    match.Start();
    match.ClearPitch();
    match.Place("away2", 50, 46);
    match.GiveBall("home3", 53, 40);
    match.Kick<PassBallInput>("home3", 57, 40);
    match.PlayTurn();

    EXPECT_TRUE(match.HasShown("ingame_ball_out_fading_text"));
    EXPECT_EQ(match.Holder(), "away2");
    EXPECT_TRUE(IsAt(match.Player("away2").Position(), 55.25, 40));
    EXPECT_TRUE(IsAt(match.Game->GetBall()->Position(), 54.55, 40));
    EXPECT_EQ(match.Game->History().size(), 1u);
}

TEST(Game, ABallOverTheGoalLineIsThrownInFromACornerAndStaysInPlay)
{
    for (const double direction : {-1, 1}) {
        test::Match match;
        match.Start({.HomeStats = 10});
        match.ClearPitch();
        match.GiveBall("home3", 52, 39.5 + 20 * direction);
        match.Kick<PassBallInput>("home3", 52, 39.5 + 32 * direction);
        match.PlayTurn();
        const std::string thrower = match.Holder();
        const double y = static_cast<double>(match.Player(thrower).Position().Y);
        EXPECT_TRUE(y >= 18.5 && y <= 60.5) << y;

        match.Kick<PassBallInput>(thrower, 52, y);
        match.PlayTurn();
        EXPECT_EQ(std::ranges::count(match.Texts, "ingame_ball_out_fading_text"), 1);
    }
}

TEST(Game, WhoeverGivesUpLosesTwoToNothing)
{
    struct Case {
        const char* User;
        Side GivesUp;
        Result Winner;
        Texts Told;
    };
    test::Match match;
    for (const Case& given : {Case{"home", Side::User, Result::AwayWin, {"start", "concede", "end"}},
             Case{"away", Side::User, Result::HomeWin, {"start", "concede", "end"}},
             Case{"away", Side::Opponent, Result::AwayWin, {"start", "end"}}}) {
        match.StartOnline({}, given.User);
        match.Game->UserTeam().Goals = 3;
        match.Game->ConcedeGame(given.GivesUp);
        match.Game->ConcedeGame(Side::Opponent);

        const bool hasLeft = given.GivesUp == Side::User;
        EXPECT_EQ(match.Game->Result()->Winner, given.Winner);
        EXPECT_EQ(match.Game->Result()->UserLeft, hasLeft);
        EXPECT_EQ(match.Game->Result()->UserGoals, hasLeft ? 0 : 2);
        EXPECT_EQ(match.Relay.Events, given.Told);
    }
}

}
}
