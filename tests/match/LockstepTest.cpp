/*
 * Plays whole matches from fixed seeds and compares their histories, to show that the simulation
 * depends on nothing but its inputs. RestlessHand disturbs the planning phase with random
 * gestures, while scripted or computer planners supply the other side's plans. The recorded turns
 * are then replayed by a second client, compared with fixed hashes, or saved, read and played
 * again. The last test gives up matches at many different steps and counts what is left in memory
 * and on the pitch.
 */
#include "match/GameSimulator.h"
#include "match/SavedMatch.h"
#include "match/actions/ActionLists.h"
#include "match/opponent/GameKI.h"
#include "model/online/RulesVersion.h"
#include "park/InstanceManager.h"
#include "support/Match.h"

#include <algorithm>

#include <fmt/format.h>

namespace match {
namespace {

// A player who grabs, drags, lets go, cancels and taps at random, as the input modes would pass it on.
class RestlessHand {
public:
    // The hand draws from a generator of its own, so its choices take no numbers from the match.
    RestlessHand(Game& game, int seed)
        : _game(game)
        , _random(static_cast<uint32_t>(seed))
    {
    }

    // Needs an active turn, because the result of BeginPlanning is used without a check.
    void Plan()
    {
        for (int gestures = 0; gestures < 12; ++gestures) {
            BasePlayerDataProvider& piece = Pick();
            switch (_random.Range(0, 8)) {
            case 0:
                piece.TakeBackRun();
                break;
            case 1:
                piece.TakeBackKick();
                break;
            default:
                Drag(*piece.BeginPlanning(_random.Range(0, 2) == 0 ? Gesture::Hold : Gesture::DragBall));
            }
            // The game moves on between gestures, so previews and their jobs are under way when
            // the next gesture interrupts them.
            _game.Update();
        }
    }

private:
    // Starts from a random piece of the user's team, then sometimes prefers the ball's holder if
    // he is on that side, and sometimes the ghost if there is one. The later draws are skipped
    // when there is no such holder or ghost, so the same seed gives the same gestures only if the
    // game is in the same state.
    BasePlayerDataProvider& Pick()
    {
        auto player = _game.GetEntitesForTeam(_game.UserTeam())[static_cast<size_t>(_random.Range(0, 6))];
        const auto holder = _game.GetPlayerWithBallPossession();
        if (holder && holder->IsOwn() && _random.Range(0, 2) == 0)
            player = holder;
        return player->GetGhost() && _random.Range(0, 2) == 0 ? *player->GetGhost() : *player;
    }

    FixedVector2 Aim()
    {
        // Separate statements fix the order of the draws, x before y.
        const Fixed x = _random.Range(Fixed(22), Fixed(62));
        const Fixed y = _random.Range(Fixed(20), Fixed(75));
        return {x, y};
    }

    void Drag(const PlanRequest& request)
    {
        // The request may name another piece than the one that was grabbed, so all that follows
        // uses its player.
        BasePlayerDataProvider& player = *request.Player;
        engine::Ref<GameInput> action;
        if (request.MovePlayer) {
            const auto run = engine::MakeRef<PlayerMoveInput>(
                player, request.HasBallPossession ? Carrying::Ball : Carrying::Nothing);
            run->StartPreview();
            run->SetMove(player.Position(), Aim());
            action = run;
        } else {
            engine::Ref<BallInput> kick = engine::MakeRef<PassBallInput>(player);
            // A kickoff is for keepers and a shot for the others; when a draw picks neither, the
            // pass from the line above stays.
            if (_random.Range(0, 2) == 0 && player.IsGoalkeeper())
                kick = engine::MakeRef<KickoffInput>(player);
            else if (_random.Range(0, 2) == 0 && !player.IsGoalkeeper())
                kick = engine::MakeRef<ShootBallInput>(player);
            kick->StartPreview();
            kick->SetMove(Aim());
            action = kick;
        }
        // A cancelled action has not been given to the player yet, so it is reset and its preview
        // stopped here before the player gets his former plan back. A completed one goes before or
        // after the kept steps, as the request says.
        if (_random.Range(0, 4) == 0) {
            action->Reset();
            action->StopPreview();
            player.CancelPlanning();
        } else {
            using Insert = BasePlayerDataProvider::Insert;
            player.SetInput(action, request.InsertInputAsFirst ? Insert::First : Insert::Last);
        }
    }

    Game& _game;
    engine::FixedRandom _random;
};

// The parameter is the first of five seeds that one test case plays.
class Lockstep : public testing::TestWithParam<int> { };

// The second client plays the other side, never plans by hand, and gets the first one's plans as a
// stranger's.
TEST_P(Lockstep, TwoClientsAgreeAfterEachTurnWhateverOneDoesWhilePlanning)
{
    test::Match match;
    match.Rules().GameTime = 10;
    for (int seed = GetParam(); seed < GetParam() + 5; ++seed) {
        // The stats run from 0 to 10 and differ between the sides for most seeds: seed 13 gives 13
        // % 11 = 2 at home and 91 % 11 = 3 away.
        const devtools::SampleOptions options{
            .Seed = seed, .HomeStats = seed % 11, .AwayStats = seed * 7 % 11};
        match.Start(options);
        match.Game->SetPlanner(Side::Opponent, devtools::MakeScriptedSide(seed));
        for (RestlessHand hand(*match.Game, seed); !match.Game->IsEnded(); match.PlayTurn())
            hand.Plan();
        const std::vector<TurnRecord> first = match.Game->History();
        const match_flow::Result winner = match.Game->Result()->Winner;

        match.StartOnline(options, "away");
        // The script now plans for the user's side with the same seed, so it has to produce the
        // away plans of the first match again.
        match.Game->SetPlanner(Side::User, devtools::MakeScriptedSide(seed));
        for (const TurnRecord& turn : first) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", turn " << match.Game->CurrentTurn());
            // The away plan is this client's own, yet it must also pass the checks for plans that
            // come from outside.
            EXPECT_NO_THROW(ReadForeignPlan(*match.Game, match.Game->UserTeam(), turn.AwayActions));
            // The opponent's turn is ended and his plan handed over before PlayTurn, which
            // completes the turn.
            match.Game->EndOpponentTurn();
            match.Game->ReceiveOpponentActions(turn.HomeActions);
            match.PlayTurn();
            const TurnRecord& second = match.Game->History().back();
            // These stop at the first turn that differs, since all later ones would differ as a
            // consequence. Plans come first, then draws and steps, so the message names the
            // earliest cause rather than just the hash.
            ASSERT_EQ(second.HomeActions, turn.HomeActions);
            ASSERT_EQ(second.AwayActions, turn.AwayActions);
            ASSERT_EQ(second.Draws, turn.Draws);
            ASSERT_EQ(second.Steps, turn.Steps);
            ASSERT_EQ(second.Hash, turn.Hash);
            ASSERT_LT(second.Steps, GameSimulator::kMostSteps);
        }
        ASSERT_TRUE(match.Game->IsEnded());
        EXPECT_EQ(match.Game->Result()->Winner, winner);
    }
}

// The range gives 0, 5 and so on up to 45, so seeds 0 to 49 are each played once.
INSTANTIATE_TEST_SUITE_P(Seeds, Lockstep, testing::Range(0, 50, 5));

// When a rule or the frames of a clip change on purpose, so do these numbers.
TEST(GoldenMatch, IsTheSameWithEveryCompilerAndOptimisation)
{
    test::Match match;
    match.Start({.Seed = 2});
    match.Game->SetPlanner(Side::User, devtools::MakeScriptedSide(2));
    match.Game->SetPlanner(Side::Opponent, devtools::MakeScriptedSide(2));
    PlayToEnd(*match.Game);

    const std::vector<TurnRecord>& turns = match.Game->History();
    // Guards the indexes below, which would otherwise read past the end of a shorter match.
    ASSERT_EQ(turns.size(), 20u);
    EXPECT_EQ(turns[3].Hash, 0xE5B6902FA0657496);
    EXPECT_EQ(turns[10].Hash, 0x99214D7A03C574F3u);
    EXPECT_EQ(turns[16].Hash, 0xB4CF0BA2105B8CBF);
    EXPECT_EQ(turns[16].Draws, 36u);
    // The version begins with the last turn's hash in 16 lower-case hex digits, padded with zeros,
    // so 0xAB would be written as 00000000000000ab.
    EXPECT_EQ(online::kRulesVersion.substr(0, 16), fmt::format("{:016x}", turns.back().Hash))
        << "Games with other rules must not meet: put the new hash into model/online/RulesVersion.h.";
}

TEST(GoldenMatch, TheComputerPlansTheSameWithEveryCompiler)
{
    test::Match match;
    match.Start({.Seed = 5});
    match.Game->SetPlanner(Side::User, engine::MakeRef<GameKI>(3, 1));
    match.Game->SetPlanner(Side::Opponent, engine::MakeRef<GameKI>(6, 2));
    PlayToEnd(*match.Game);

    EXPECT_EQ(match.Game->History().at(9).Hash, 0x18E23F4242C541F8u);
    EXPECT_EQ(match.Game->History().back().Draws, 56u);
}

// Returns the text of a match that is left in its ninth turn, while the ball is in play.
std::string SaveUnfinishedMatch(test::Match& match)
{
    match.Start({.Seed = 5});
    match.Game->SetPlanner(Side::Opponent, engine::MakeRef<GameKI>(6, 2));
    match.Game->SetPlanner(Side::User, engine::MakeRef<GameKI>(3, 1));
    // Eight turns are complete when the loop ends; the ninth is begun below but does not get into
    // the history.
    while (match.Game->CurrentTurn() < 9)
        match.PlayTurn();
    match.Game->EndOwnTurn();
    match.Game->Update();
    return WriteMatch(*match.Game);
}

TEST(SavedMatch, IsPlayedAgainFromEitherSideAndCanGoOn)
{
    test::Match match;
    const SavedMatch saved = ReadMatch(SaveUnfinishedMatch(match));
    ASSERT_TRUE(saved.Turns == match.Game->History());
    ASSERT_EQ(saved.Turns.size(), 8u);
    // The computer has drawn from the match's numbers while it planned a dribble.
    ASSERT_NE(std::ranges::adjacent_find(saved.Turns,
                  [](const TurnRecord& a, const TurnRecord& b) { return a.Draws != b.DrawsAtStart; }),
        saved.Turns.end());

    // The record is the same for both users; only the side that counts as the own one changes. The
    // replay has to stop in the ninth turn, ready for new plans.
    for (const char* const user : {"home", "away"}) {
        const auto game = match.Stadium.NewGame(saved.Record, user);
        PlayAgain(*game, saved.Turns);
        EXPECT_EQ(game->CurrentTurn(), 9);
        EXPECT_TRUE(game->TurnActive());
    }
}

TEST(SavedMatch, ThatWasTamperedWithIsNoticed)
{
    const std::function<void(SavedMatch&)> forgeries[] = {
        [](SavedMatch& saved) { saved.Turns[2].AwayActions = "[]"; },
        [](SavedMatch& saved) { saved.Turns[2].HomeActions = "[7]"; },
        [](SavedMatch& saved) { saved.Turns[2].DrawsAtStart = 1'000'000'000'000; },
        [](SavedMatch& saved) { saved.Record->Teams.pop_back(); },
    };
    test::Match match;
    const std::string text = SaveUnfinishedMatch(match);
    for (const auto& forge : forgeries) {
        // Read anew for each forgery, so that one change does not carry over to the next.
        SavedMatch saved = ReadMatch(text);
        forge(saved);
        // Making the game is inside the check too, so a record with a missing team may be refused
        // there or during the replay.
        EXPECT_THROW(
            PlayAgain(*match.Stadium.NewGame(saved.Record, saved.UserId), saved.Turns), engine::Error);
    }
    EXPECT_THROW(ReadMatch("{}"), engine::Error);
}

TEST(Endurance, ASurrenderAtAnyStepLeavesNothingBehind)
{
    test::Match match;
    const auto& entities =
        match.Stadium.Services().GetService<park::IInstanceManager>()->Current().EntityManager;
    size_t living = 0;
    for (int seed = 0; seed < 45; ++seed) {
        const auto game = match.Stadium.NewGame(devtools::SampleRecord({.Seed = seed}), "home");
        // Counted when the former game is gone and the new one has not started, so an object that
        // outlived its match raises the number. Seed 2 is the first to be compared, with the count
        // of seed 1, which was taken after one whole match.
        const size_t livingNow = engine::HandleBase::All().size();
        if (seed > 1) {
            EXPECT_EQ(livingNow, living) << "after seed " << seed - 1;
        }
        living = livingNow;

        game->SetPlanner(Side::Opponent, engine::MakeRef<GameKI>(seed % 10, seed));
        game->Start();
        RestlessHand hand(*game, seed);
        // The limit grows with the square of the seed: seed 0 surrenders right after the start,
        // seed 10 after at most 40 * 10 = 400 steps and seed 44 after at most 7744.
        for (int step = 0; step < seed * seed * 4 && !game->IsEnded(); ++step) {
            if (game->TurnActive()) {
                hand.Plan();
                if (step % 3 == 0)
                    game->EndOwnTurn();
            }
            game->Update();
        }
        // Has to be read before the surrender, which ends the match as well. A match that was
        // already decided must keep its result.
        const bool wasOver = game->IsEnded();
        game->ConcedeGame(Side::User);
        const uint64_t hash = game->GetEntitiesHashCode();
        // Jobs that survived the end would move something during these updates and change the
        // hash.
        for (int step = 0; step < 200; ++step)
            game->Update();

        EXPECT_EQ(game->Result()->UserLeft, !wasOver);
        EXPECT_EQ(game->GetEntitiesHashCode(), hash);
        EXPECT_EQ(entities->GetEntities().size(), 15u); // No ghost is left.
        game->CleanUp();
        EXPECT_TRUE(entities->GetEntities().empty());
    }
}

}
}
