#include "match/Game.h"
#include "match_flow/MatchManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "model/app/AccountChanges.h"
#include "model/app/StatisticRules.h"
#include "net/Changes.h"
#include "support/Clubs.h"
#include "support/Visitor.h"

#include <csignal>
#include <cstdlib>

// The game and the server inside it run in a process of their own, which is killed without a warning.
namespace match_flow {
namespace {

using test::Footballer;

void ExpectKilled(const std::function<void()>& play)
{
    EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");
}

// Lets so many requests leave or be answered, and the server work a little longer on the last one.
void DieAfter(test::LocalGame& game, int steps, int microseconds)
{
    const engine::Subscription counting = net::OnCallStep().Subscribe([&](net::CallStep step, auto&) {
        steps -= step == net::CallStep::RequestCreated || step == net::CallStep::Answered;
    });
    game.RunUntil([&] { return steps <= 0; });
    if (microseconds > 0) {
        game.Frames(1, 0.0001);
        std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
    }
    raise(SIGKILL);
}

void AwaitRewards(test::LocalGame& game, int matches)
{
    game.RunUntil([&] { return RatingOf(game.Club(), "duell_0").MatchesTotal >= matches; });
    game.ExpectSameOnServer();
    EXPECT_EQ(RatingOf(game.Club(), "duell_0").MatchesTotal, matches);
    EXPECT_EQ(Footballer(game.Club(), 0).MatchesPlayed, matches);
}

// Report, fetch and collection each leave the game, reach the server and are answered.
TEST(KilledGame, TheRewardComesExactlyOnceWheneverItDiesAfterTheWhistle)
{
    constexpr int kMatches = 20;
    test::LocalGame().Save(); // Loads once what every process would load anew.
    for (int won = 0; won < kMatches && !HasFailure(); ++won) {
        SCOPED_TRACE(won);
        ExpectKilled([won] {
            test::LocalGame game;
            AwaitRewards(game, won);
            if (HasFailure())
                std::_Exit(1); // The last reward was lost or paid twice.
            game.Get<IGameRewardManager>()->Report(test::ReportOf(game.Club(), "duell_0", 2, 0));
            DieAfter(game, won % 6, won / 6 * 700);
        });
    }
    test::LocalGame game;
    AwaitRewards(game, kMatches);
    EXPECT_EQ(app::GetStatValue(game.Club(), "duell_0_default_gained"), 100 * kMatches);
}

TEST(KilledGame, AMatchCostsNothingBeforeTheWhistleAndPaysFromThenOn)
{
    for (const bool isAtWhistle : {false, true}) {
        ExpectKilled([isAtWhistle] {
            test::Visitor player;
            player.Game.Get<net::IChanges>()->Make(app::SetLoginPasswordCommand{.Login = "Jim"});
            const auto matches = player.Game.Get<IMatchManager>();
            matches->SearchMatch(matches->Templates().at(0));
            const engine::Subscription whistle =
                player.Game.Get<core::IMessageBus>()->Subscribe<match::GameEndedMessage>(
                    [](auto&) { raise(SIGKILL); });
            if (isAtWhistle) {
                player.PlayMatch();
                return;
            }
            const auto games = player.Game.Get<IGameManager>();
            player.WaitUntil(
                [&] { return games->GetCurrentGame() && games->GetCurrentGame()->CurrentTurn() > 0; });
            raise(SIGKILL);
        });
        test::LocalGame game;
        AwaitRewards(game, isAtWhistle ? 1 : 0);
    }
}

}
}
