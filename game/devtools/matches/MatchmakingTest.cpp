/*
 * Plays one online duel after another in a coroutine until something sets an ending. The
 * constructor subscribes to match messages and starts the loop; each round mends the line-up, then
 * searches, plays and collects a result. The message handlers only set flags and keep the ended
 * game, and the coroutine waits on these, so the flags must be reset between matches. End is the
 * way out for failures and for Stop: it records the reason, drops the subscriptions and sets the
 * count of offline games back to zero.
 */
#include "devtools/matches/MatchmakingTest.h"

#include "club/TeamManager.h"
#include "core/Collections.h"
#include "core/CoroutineStarter.h"
#include "economy/PaymentManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "match/Game.h"
#include "match_flow/MatchManager.h"
#include "match_flow/search/MatchSearch.h"
#include "model/club/PlayerRules.h"
#include "model/club/SquadChanges.h"
#include "model/economy/DeveloperGrants.h"
#include "model/match_flow/ResultChanges.h"
#include "model/match_flow/SetOfflineGamesDebugCommand.h"
#include "net/BatchManager.h"
#include "online/RelayClient.h"
#include "online/RelayConnectionManager.h"
#include "park/ParkSimulator.h"

#include <fmt/format.h>

#include <algorithm>
#include <random>

namespace devtools {
namespace {

constexpr const char* kDuel = "duell_100";
constexpr double kLongestWait = 40; // seconds, for a connection and for a result
// Seconds between the purchases and the second look at the line-up.
constexpr double kAfterMending = 5;

double Now() { return engine::Clock::Current().Seconds(); }

engine::Ref<match_flow::VOMatchTemplate> FindDuel()
{
    return core::FindById(core::EnsuredService<match_flow::IMatchManager>()->Templates(), kDuel);
}

bool IsLineupBlocked()
{
    return core::EnsuredService<club::ITeamManager>()->ValidateTeamForMatch(club::ITeamManager::Popup::None);
}

void SetOfflineGames(int count)
{
    // The answer to a tick may begin a new day, which takes the old day's count off the counter.
    core::EnsuredService<park::ParkSimulator>()->WhenAnswered([count] {
        core::EnsuredService<net::IChanges>()->Make(match_flow::SetOfflineGamesDebugCommand{count});
    });
}

// Each online match lowers the count and a new day clears it, so this comes before every search.
void KeepComputerOut()
{
    const model::Club& club = core::EnsuredService<net::IChanges>()->Club();
    // With a cap of 3 the count becomes 8, so it is still above the cap when the coming match has
    // lowered it.
    SetOfflineGames(engine::ToInt32(club.Templates->Constant("offline_ranked_games_cap")) + 5);
}

void BuyStaminaAndContracts(const std::vector<engine::Ref<club::VOPlayer>>& lineup)
{
    const core::EnsuredService<economy::IPaymentManager> payments;
    // The grant goes ahead of the payment requests below, so that it is already made when they
    // are.
    core::EnsuredService<net::IChanges>()->Make(economy::GrantFreePremiumCommand{1000});
    for (const engine::Ref<club::VOPlayer>& player : lineup) {
        // Less than one whole point counts as exhausted, so a footballer with 0.5 is refilled too.
        if (player->CurrentStamina < 1)
            payments->ExecuteRequest(club::RefillStaminaRequest{.PlayerId = player->Id});
        // A contract is used up once the matches played reach its length: 10 of 10 is extended, 9
        // of 10 is not.
        if (player->MatchesPlayed >= player->CurrentContractTime)
            payments->ExecuteRequest(club::IncreaseContractTimeRequest{.PlayerId = player->Id});
    }
    // The batch is sent now rather than when it falls due, because MendLineup checks the line-up
    // again after a few seconds.
    core::EnsuredService<net::IBatchManager>()->ExecuteLazyBatchNow();
}

}

MatchmakingTest::MatchmakingTest()
{
    // Without the template nothing is subscribed or started. The ending set here makes Status show
    // the reason and Stop return at once.
    if (!FindDuel()) {
        _ending = fmt::format("There is no match {}.", kDuel);
        return;
    }
    _tokens.push_back(_bus->Subscribe<match::TurnStartedEndedMessage>([this](auto& message) {
        // Once set, this holds through later turns until PlayOnce resets it for the next match.
        _turnStarted = _turnStarted || (message.Started && message.TurnNumber == 1);
    }));
    _tokens.push_back(
        _bus->Subscribe<match::GameEndedMessage>([this](auto& message) { _endedGame = message.Game; }));
    _tokens.push_back(
        _bus->Subscribe<match_flow::GameRewardsGrantedMessage>([this](auto&) { _rewardsGranted = true; }));
    core::EnsuredService<net::IChanges>()->Make(economy::GrantFreeDefaultCommand{1'000'000});
    _routine = core::EnsuredService<core::ICoroutineStarter>()->StartCoroutine(TestMatchmaking());
}

void MatchmakingTest::Stop()
{
    if (!_ending.empty())
        return;
    // The routine is stopped first, so that it cannot go on with a search that is being given up.
    _routine.Stop();
    const core::EnsuredService<match_flow::IGameManager> games;
    // Both are asked because a match that has ended may still be waiting for its result, and then
    // there is no search to abort. End clears the ended game, so this has to come before it.
    if (!games->GetCurrentGame() && !_endedGame)
        games->AbortSearchingMatch();
    End("It was stopped.");
}

void MatchmakingTest::End(const std::string& reason)
{
    // The reason must not be empty, since an empty ending means that the test is still running.
    _ending = reason;
    _tokens.clear();
    _endedGame = nullptr;
    SetOfflineGames(0);
}

std::string MatchmakingTest::Status() const
{
    return fmt::format(
        "Matchmaking test: {} played. {}", _matches, _ending.empty() ? "It is running." : _ending);
}

void MatchmakingTest::ClosePopup() const { _bus->Publish(feedback::CloseCurrentPopupMessage{this, false}); }

engine::Routine MatchmakingTest::TestMatchmaking()
{
    // Either step may call End, so the ending is looked at before the match as well as before the
    // next round.
    while (_ending.empty()) {
        co_await MendLineup();
        if (_ending.empty())
            co_await PlayOnce();
    }
}

engine::Routine MatchmakingTest::MendLineup()
{
    if (!IsLineupBlocked())
        co_return;
    const auto lineup = core::EnsuredService<club::ITeamManager>()->GetTeamPlayers();
    for (const engine::Ref<club::VOPlayer>& player : lineup) {
        // Stamina and contracts can be bought but retirement cannot be undone, so this is checked
        // before anything is spent.
        if (club::IsRetired(*player)) {
            End(player->Name + " has retired.");
            co_return;
        }
    }
    BuyStaminaAndContracts(lineup);
    co_await engine::Seconds(kAfterMending);
    if (IsLineupBlocked())
        End("The line-up cannot be mended.");
}

engine::Routine MatchmakingTest::PlayOnce()
{
    const core::EnsuredService<online::IRelayClient> client;
    const core::EnsuredService<online::IRelayConnectionManager> connection;
    KeepComputerOut();
    ClosePopup();
    core::EnsuredService<match_flow::IMatchSearch>()->PrepareSearchMatch();
    double deadline = Now() + kLongestWait;
    // When the time runs out the search is tried all the same, and a refusal is then noticed
    // below.
    co_await engine::Until([&] { return client->IsConnectedAndReady() || Now() > deadline; });

    // Reset right before the search, so that late messages about the previous match do not count
    // for this one.
    _turnStarted = _rewardsGranted = false;
    core::EnsuredService<match_flow::IMatchManager>()->SearchMatch(FindDuel());
    const auto isOver = [&] {
        // An idle connection without an ended game means that no match came about or that it broke
        // off.
        return _endedGame || connection->ActiveState() == online::ConnectionState::Idle;
    };
    co_await engine::Until([&] { return _turnStarted || isOver(); });
    // With a test running on both clients of a room, one of them concedes and the other waits for
    // the end.
    if (_turnStarted && client->IsMasterClient())
        core::EnsuredService<match_flow::IGameManager>()->ConcedeGame();
    co_await engine::Until([&] { return isOver(); });
    if (!_endedGame) {
        End("The search was refused, or the match called off.");
        co_return;
    }

    // The relay refuses a club whose last result is not collected.
    deadline = Now() + kLongestWait;
    co_await engine::Until([&] { return _rewardsGranted || Now() > deadline; });
    ClosePopup();
    if (!_rewardsGranted) {
        // The game is cleaned up before End, which lets go of it.
        _endedGame->CleanUp();
        End("The last result has not come.");
        co_return;
    }
    ++_matches;
    const double pause = std::uniform_real_distribution<double>(2, 4)(core::CosmeticRandom());
    co_await engine::Seconds(pause);
    // The member is emptied before the next round, where a game left in it would make isOver true
    // at once.
    std::exchange(_endedGame, nullptr)->CleanUp();
    connection->DisconnectService();
    // Waiting for the disconnection keeps the next round from taking the old connection for a new
    // one that is ready.
    co_await engine::Until([&] { return client->State() == online::ClientState::Disconnected; });
}

}
