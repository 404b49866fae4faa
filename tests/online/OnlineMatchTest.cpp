#include "club/LeagueManager.h"
#include "club/TeamManager.h"
#include "core/Collections.h"
#include "core/Localization.h"
#include "engine/base/Json.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "match_flow/Emotes.h"
#include "match_flow/MatchManager.h"
#include "match_flow/result/GameRewardManager.h"
#include "match_flow/result/RematchManager.h"
#include "model/app/GetUserResponse.h"
#include "model/app/StatisticRules.h"
#include "model/club/SquadChanges.h"
#include "model/club/TeamRules.h"
#include "model/economy/BalanceRules.h"
#include "net/Changes.h"
#include "online/RelayConnectionManager.h"
#include "online/RelayDebugLogHelper.h"
#include "park/ParkSimulator.h"
#include "support/Clubs.h"
#include "support/TwoGames.h"
#include "support/Weather.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>

namespace online {
namespace {

using match::TurnFlags;
using match_flow::RatingOf;
using test::Rival;
using test::TwoGames;
using test::Weather;
using MatchRef = engine::Ref<match::Game>;

// With $TOUCHLINE_LONG_TESTS, duels have their full length and searches are repeated fifty times.
const bool kIsLong = std::getenv("TOUCHLINE_LONG_TESTS") != nullptr;

// Each match against the computer makes a search wait one cycle longer, so these two cannot miss each other.
void MakePatient(model::Club& club)
{
    app::SetStat(club, "offline_games_daily", 20);
    app::SetStat(club, "offline_games_for_mm_daily", 20);
}

void SearchDuel(Rival& rival)
{
    const auto duels = rival.Game.Get<match_flow::IMatchManager>();
    duels->SearchMatch(core::FindById(duels->Templates(), "duell_100"));
}

MatchRef StartDuel(Rival& rival)
{
    rival.Arrange(MakePatient);
    rival.Pass(rival.IsHost ? 0 : 1.5);
    SearchDuel(rival);
    return rival.AwaitOpponent();
}

int TimesTold(const Rival& rival, const char* key)
{
    return static_cast<int>(std::ranges::count(rival.Game.Popups, core::Loca::Get(key)));
}

// Returns what the screen says of a lost connection, or nothing.
std::string ShownLine(Rival& rival)
{
    const engine::Object* const line =
        rival.Game.Runtime.Root().FindChild("Start/UI/UI_Ingame/Banners/NonFadingText");
    return line ? line->GetAllBelow<engine::Label>().at(0)->Text() : "";
}

bool CanPress(const Rival& rival, const char* name)
{
    return rival.Find(name)->Get<engine::Button>()->IsInteractable();
}

// Both have played the same turns, and the server's score is theirs.
void ExpectSameMatch(Rival& rival, const match::Game& game)
{
    const std::string history = engine::ToJson(game.History());
    EXPECT_FALSE(game.History().empty());
    EXPECT_EQ(history, rival.Swap(history));
    EXPECT_EQ(rival.TextAt("Stage/Score"),
        fmt::format("{} - {}", game.UserTeam().Goals, game.OpponentTeam().Goals));
    EXPECT_TRUE(rival.Find("Outcome"));
}

void ExpectAtRest(Rival& rival, int matches)
{
    rival.Await([&] { return rival.Window() == "MainWindow"; });
    EXPECT_EQ(rival.Game.Get<IRelayConnectionManager>()->ActiveState(), ConnectionState::Idle);
    EXPECT_FALSE(rival.Game.Get<park::ParkSimulator>()->MatchRunning);
    EXPECT_FALSE(rival.Game.Get<match_flow::IGameManager>()->GetCurrentGame());
    rival.ExpectSameOnServer();
    EXPECT_EQ(RatingOf(rival.Game.Club(), "duell_100").MatchesTotal, matches);
}

TEST(OnlineMatch, TwoGamesPlayADuelAndItsRematchOverABadLink)
{
    TwoGames(kIsLong ? 26 : 3).Play([](Rival& rival) {
        const model::Club& club = rival.Game.Club();
        const auto bus = rival.Game.Get<core::IMessageBus>();
        std::vector<std::string> heard;
        const auto hearing = bus->Subscribe<match_flow::ShowEmoteMessage>([&](auto& message) {
            if (!message.LocalPlayer)
                heard.push_back(message.Id);
        });
        const auto coins = [&] { return economy::BalanceOf(club, economy::Currency::Default); };
        const int64_t coinsBefore = coins();
        rival.Arrange(MakePatient);
        rival.Press("Play");
        rival.Await([&] { return rival.Find("Cards"); });
        rival.Pass(1);
        rival.Hand.Click(*rival.Find("Cards")->Children().at(2)->FindChild("Body/Start"));
        Weather::Delay = 0.2;
        Weather::LosesOneIn = 50;
        const MatchRef duel = rival.AwaitOpponent();
        ASSERT_EQ(duel->GameTemplate()->Id, "duell_100");
        rival.Await([&] { return duel->TurnActive(); });
        bus->Publish(match_flow::ShowEmoteMessage{&rival, "emote_ingame_faster", true});
        rival.PlayOn(*duel);
        rival.AwaitResult();
        ExpectSameMatch(rival, *duel);
        EXPECT_EQ(heard, std::vector<std::string>{"emote_ingame_faster"});
        EXPECT_EQ(app::GetStatValue(club, "offline_games_daily"), 19);
        EXPECT_EQ(app::GetStatValue(club, "offline_games_for_mm_daily"), 0);
        EXPECT_EQ(coins(), coinsBefore - 100 + app::GetStatValue(club, "duell_100_default_gained"));
        const float gain = RatingOf(club, "duell_100").Rating - club.Templates->Constant("elo_start_value");
        EXPECT_NEAR(gain, -std::stof(rival.Swap(std::to_string(gain))), 0.01);
        EXPECT_EQ(gain > 0.01, duel->UserTeam().Goals > duel->OpponentTeam().Goals);

        if (rival.IsHost) {
            rival.Press("Rematch");
            rival.Pass(0.3);
            EXPECT_TRUE(rival.Find("RematchAsked"));
            rival.Look("rematch_asked");
        } else {
            rival.Await([&] { return TimesTold(rival, "popup_game_rematch_text") == 1; });
            rival.Pass(0.6);
            rival.Look("rematch_question");
            bus->Publish(match_flow::ShowEmoteMessage{&rival, "emote_endgame_thanks", true});
            rival.Hand.Click(*rival.Find("Primary"));
        }
        const MatchRef rematch = rival.AwaitOpponent();
        EXPECT_NE(rematch->Id(), duel->Id());
        EXPECT_EQ(rematch->UserTeam().IsHomeTeam, !rival.IsHost) << "Who accepts creates the room.";
        rival.Await([&] { return rematch->TurnActive(); });
        rematch->EndOwnTurn();
        rival.Await([&] { return rematch->History().size() == 1; });
        rival.Meet();
        if (rival.IsHost)
            rival.Game.Get<match_flow::IGameManager>()->ConcedeGame();
        rival.AwaitResult();
        EXPECT_EQ(rival.TextAt("Stage/Score"), rival.IsHost ? "0 - 2" : "2 - 0");
        rival.Press("Continue");
        ExpectAtRest(rival, 2);
    });
}

TEST(OnlineMatch, NeighbouringLeaguesMeetWithTheirLatestLineupsAndWishesThatCrossAreARematch)
{
    TwoGames(kIsLong ? 26 : 2).Play([](Rival& rival) {
        const model::Club& club = rival.Game.Club();
        rival.Arrange([](model::Club& each) {
            MakePatient(each);
            if (each.User->Username == "Rovers")
                each.User->LeagueInfo->CurrentLeague = "league_14";
        });
        const core::MongoId moved = club::GetTeamPlayers(club).at(1)->Id;
        rival.Game.Get<net::IChanges>()->Make(club::UpdateTeamSlotCommand{4, moved});
        Weather::Delay = 0.2;
        rival.Game.Get<club::ILeagueManager>()->SearchMatch();
        Weather::LosesOneIn = 50;
        const MatchRef game = rival.AwaitOpponent();
        EXPECT_EQ(game->GameTemplate()->Id, rival.IsHost ? "league_14" : "league_15");
        EXPECT_NE(game->UserTeam().Data->Players.at(1)->Id, moved);
        rival.PlayOn(*game);
        rival.AwaitResult();
        ExpectSameMatch(rival, *game);
        const int lead = game->UserTeam().Goals - game->OpponentTeam().Goals;
        EXPECT_EQ(club.User->LeagueInfo->Points, lead > 0 ? 3 : lead == 0);
        EXPECT_EQ(club.User->LeagueInfo->PlayedGames, 1);
        rival.ExpectSameOnServer();

        Weather::Delay = 1;
        rival.Pass(3);
        rival.Meet();
        rival.Game.Get<match_flow::IRematchManager>()->Agree();
        rival.Await([&] { return rival.Window() == "MatchmakingWindow"; });
        Weather::Delay = 0.1;
        EXPECT_EQ(rival.AwaitOpponent()->UserTeam().IsHomeTeam, game->UserTeam().IsHomeTeam);
        rival.Meet();
    });
}

class CutAcceptance : public testing::TestWithParam<bool> { };

TEST_P(CutAcceptance, TheRematchBeginsAfterTheRejoin)
{
    const bool isHostCut = GetParam();
    TwoGames(1).Play([&](Rival& rival) {
        const MatchRef duel = StartDuel(rival);
        rival.PlayOn(*duel);
        rival.AwaitResult();
        rival.Meet();
        if (rival.IsHost)
            rival.Press("Rematch");
        else
            rival.Await([&] { return TimesTold(rival, "popup_game_rematch_text") == 1; });
        rival.Pass(0.6);
        rival.Meet();
        Weather::Delay = 0.5;
        if (rival.IsHost == isHostCut)
            Weather::Cut(1);
        rival.Meet();
        if (!rival.IsHost) { // The acceptance waits behind an emote.
            rival.Game.Get<core::IMessageBus>()->Publish(
                match_flow::ShowEmoteMessage{&rival, "emote_endgame_thanks", true});
            rival.Hand.Click(*rival.Find("Primary"));
        }
        const MatchRef next = rival.AwaitOpponent();
        EXPECT_NE(next->Id(), duel->Id());
        EXPECT_EQ(next->Id().Value(), rival.Swap(next->Id().Value()));
    });
}

INSTANTIATE_TEST_SUITE_P(OnlineMatch, CutAcceptance, testing::Bool());

class LostRematch : public testing::TestWithParam<bool> { };

TEST_P(LostRematch, IsCalledOffForWhoIsLeftAndTheTwoCanMeetAgain)
{
    const bool isCreatorLeft = GetParam();
    TwoGames(1).Play([&](Rival& rival) {
        rival.PlayOn(*StartDuel(rival));
        rival.AwaitResult();
        rival.Arrange(test::RaiseLevel);
        rival.Press(rival.IsHost ? "Rematch" : "Primary"); // Who accepts creates the room.
        rival.Await([&] { return rival.Window() == "MatchmakingWindow"; });
        rival.Pass(1);
        EXPECT_FALSE(rival.Popup()) << "A new level is celebrated after the rematch.";
        rival.Meet();
        if (rival.IsHost == isCreatorLeft) {
            rival.Open("MainWindow");
        } else {
            rival.Await([&] { return TimesTold(rival, "popup_game_void_text") == 1; }, 35);
            EXPECT_EQ(rival.PopupType(), "StandardNotification") << "What has happened is told first.";
        }
        ExpectAtRest(rival, 1);
        rival.Await([&] {
            const bool isCelebrated = rival.PopupType() == "LevelUpNotification";
            if (!isCelebrated && rival.Popup())
                rival.Hand.Press(engine::Key::Back);
            return isCelebrated;
        });
        rival.DismissPopups();
        rival.Meet();
        const std::string next = StartDuel(rival)->Id().Value();
        EXPECT_EQ(next, rival.Swap(next));
    });
}

INSTANTIATE_TEST_SUITE_P(OnlineMatch, LostRematch, testing::Bool());

NAMED_ENUM(Moment, Planning, PlanUnderWay, Goal, Whistle, ServerAway)

void PrintTo(Moment moment, std::ostream* out) { *out << engine::NameOf(moment); }

class CutLink : public testing::TestWithParam<Moment> { };

TEST_P(CutLink, TheMatchGoesOnAfterTenSeconds)
{
    const Moment moment = GetParam();
    TwoGames games(moment == Moment::Goal && kIsLong ? 26 : 2);
    games.Play([&](Rival& rival) {
        const MatchRef game = StartDuel(rival);
        const auto hasCome = [&] {
            switch (moment) {
            case Moment::PlanUnderWay:
                return game->HasFlag(TurnFlags::OwnTurnFinished)
                    && game->HasFlag(TurnFlags::OpponentTurnFinished);
            case Moment::Goal: // A short match seldom has one, so any execution will do there.
                return game->HasFlag(kIsLong ? TurnFlags::ExecutingGoal : TurnFlags::Executing);
            case Moment::Whistle:
                return game->IsEnded();
            default:
                return game->TurnActive();
            }
        };
        bool isCut = false, hasShownLine = false;
        rival.PlayOn(*game, [&] {
            hasShownLine |= !ShownLine(rival).empty();
            if (!hasCome() || std::exchange(isCut, true))
                return;
            if (moment == Moment::ServerAway && rival.IsHost) {
                games.StopServer();
                rival.Pass(10);
                games.StartServer();
            } else if (moment != Moment::ServerAway && !rival.IsHost) {
                Weather::Cut(10);
            }
            if (moment == Moment::Planning) {
                if (rival.IsHost)
                    game->EndOwnTurn();
                rival.Pass(2);
                rival.Look(rival.IsHost ? "waiting_for_opponent" : "own_connection");
                rival.Pass(6);
                rival.Look(rival.IsHost ? "opponents_connection" : "own_connection");
                // A guest who took the server for closed might quit, and lose.
                EXPECT_EQ(ShownLine(rival),
                    core::Loca::Get(rival.IsHost ? "connection_text_opponent_inactive"
                                                 : "connection_text_server_inactive"));
            }
        });
        EXPECT_TRUE(hasShownLine || moment == Moment::Whistle);
        rival.AwaitResult();
        ExpectSameMatch(rival, *game);
        EXPECT_EQ(TimesTold(rival, "popup_friends_server_gone_text"), 0);
        EXPECT_EQ(TimesTold(rival, "other_player_left_room_text"), 0);
        rival.Press("Continue");
        ExpectAtRest(rival, 1);
        EXPECT_EQ(ShownLine(rival), "");
    });
}

INSTANTIATE_TEST_SUITE_P(OnlineMatch, CutLink,
    testing::Values(
        Moment::Planning, Moment::PlanUnderWay, Moment::Goal, Moment::Whistle, Moment::ServerAway));

class LostGuest : public testing::TestWithParam<bool> { };

TEST_P(LostGuest, LosesAndCollectsThatOnceAtTheNextStart)
{
    const bool isKilled = GetParam();
    TwoGames games;
    games.Play([&](Rival& rival) {
        const MatchRef game = StartDuel(rival);
        rival.Await([&] { return game->TurnActive(); });
        rival.Meet();
        if (!rival.IsHost) {
            if (!isKilled) {
                Weather::Cut(40);
                rival.Await([&] { return game->IsEnded(); }, 25);
                EXPECT_EQ(TimesTold(rival, "popup_friends_server_gone_text"), 1);
                EXPECT_EQ(rival.Window(), "GameRewardWindow");
            }
            rival.Die();
        }
        rival.Game.Popups.clear();
        rival.PlayOn(*game);
        rival.AwaitResult();
        rival.Pass(1);
        rival.Look("opponent_left");
        EXPECT_EQ(rival.Game.Popups.front(), core::Loca::Get("other_player_left_room_text"));
        EXPECT_EQ(TimesTold(rival, "popup_opponent_conceded_text"), 0);
        EXPECT_EQ(rival.TextAt("Stage/Score"), "2 - 0");
        EXPECT_FALSE(CanPress(rival, "Rematch") || CanPress(rival, "Chat"));
    });
    for (int start = 0; start < 2; ++start) {
        games.RestartGuest([](Rival& guest) {
            ExpectAtRest(guest, 1);
            EXPECT_EQ(RatingOf(guest.Game.Club(), "duell_100").MatchesLost, 1);
        });
    }
}

INSTANTIATE_TEST_SUITE_P(OnlineMatch, LostGuest, testing::Bool());

TEST(OnlineMatch, AResultThatDoesNotComeIsShownAsUnconfirmedUntilItDoes)
{
    TwoGames(1).Play([](Rival& rival) {
        const MatchRef game = StartDuel(rival);
        rival.Arrange([](model::Club& club) {
            if (club.User->Username == "Rovers")
                economy::ChangeBalance(club, economy::Currency::Default, -1'000'000);
        });
        rival.PlayOn(*game);
        rival.AwaitResult();
        if (rival.IsHost) {
            rival.Pass(1);
            rival.Look("unconfirmed");
            EXPECT_TRUE(rival.Find("Unconfirmed"));
            EXPECT_FALSE(rival.Find("Outcome") || rival.Find("Score") || CanPress(rival, "Rematch"));
        } else {
            rival.Press("Rematch");
        }
        rival.Arrange(
            [](model::Club& club) { economy::ChangeBalance(club, economy::Currency::Default, 500); });
        if (!rival.IsHost) {
            rival.Meet();
            rival.Press("Continue");
            return ExpectAtRest(rival, 1);
        }
        EXPECT_EQ(TimesTold(rival, "popup_game_rematch_text"), 0);
        rival.Game.Get<match_flow::IGameRewardManager>()->CheckGameResults();
        rival.Await([&] { return rival.Popup() && TimesTold(rival, "popup_game_rematch_text") == 1; });
        rival.Meet();
        rival.Await([&] { return !rival.Popup(); }, 5); // The question goes with the opponent.
        EXPECT_TRUE(rival.Find("Outcome") && rival.Find("Score"));
        EXPECT_FALSE(rival.Find("Unconfirmed"));
    });
}

// The host wants a rematch. He has paid for a contract that it needs, and is now offered to rest his team.
void WantARematchWithATiredTeam(Rival& rival)
{
    rival.PlayOn(*StartDuel(rival));
    rival.AwaitResult();
    rival.Arrange([](model::Club& club) {
        club::VOPlayer& keeper = *club::GetTeamPlayers(club).front();
        keeper.MatchesPlayed = keeper.CurrentContractTime;
        keeper.CurrentStamina = 0;
    });
    if (rival.IsHost) {
        rival.Press("Rematch");
        rival.Await([&] { return rival.Popup(); });
        rival.Pass(0.6);
        rival.Answer(1);
        rival.Await([&] { return rival.PopupType() == "RefillStaminaNotification"; });
    }
    rival.Meet();
}

TEST(OnlineMatch, TheOfferToRestATiredTeamForARematchGoesWithTheOpponent)
{
    TwoGames(1).Play([](Rival& rival) {
        WantARematchWithATiredTeam(rival);
        if (!rival.IsHost) {
            rival.Press("Continue");
            return ExpectAtRest(rival, 1);
        }
        rival.Await([&] { return !rival.Popup(); }, 5);
    });
}

TEST(OnlineMatch, AfterARestForTheRematchWhichMayBePutOffANewLevelWaitsForItsEnd)
{
    TwoGames(1).Play([](Rival& rival) {
        WantARematchWithATiredTeam(rival);
        if (rival.IsHost) {
            rival.Hand.Press(engine::Key::Back);
            rival.Await([&] { return !rival.Popup(); });
            rival.Press("Rematch");
            rival.Await([&] { return rival.Popup(); });
        }
        rival.Arrange(test::RaiseLevel);
        if (rival.IsHost) {
            rival.Pass(0.5);
            rival.Hand.Press(engine::Key::Return);
            rival.Await([&] { return rival.Find("RematchAsked") && !rival.Popup(); }, 5);
            rival.Pass(1);
            EXPECT_FALSE(rival.Popup());
        }
        rival.Meet();
    });
}

TEST(OnlineMatch, SearchesSecondsApartMeetAndLeavingDuringTheCountDownCostsNothing)
{
    TwoGames().Play([](Rival& rival) {
        // By rare chance two searches stay in step to their end. So each cycle's length is drawn from a seed
        // of its own, whatever else has drawn numbers meanwhile.
        int seed = 0;
        const auto seeding = core::Logger::LoggingMessage().Subscribe([&](const std::string& line, auto) {
            if (line.starts_with("[Relay] Searching match"))
                core::CosmeticRandom().seed(seed++);
        });
        const int searches = kIsLong ? 50 : 3;
        for (int search = 0; search < searches; ++search) {
            seed = 100 * search + (rival.IsHost ? 0 : 50);
            rival.Meet();
            if (rival.IsHost)
                rival.Pass(5.0 * search / (searches - 1));
            SearchDuel(rival);
            const MatchRef game = rival.AwaitOpponent();
            EXPECT_EQ(game->Id().Value(), rival.Swap(game->Id().Value()));
            if (!rival.IsHost) {
                rival.Game.Get<match_flow::IGameManager>()->AbortSearchingMatch();
                rival.Open("MainWindow");
            }
            rival.Await([&] { return rival.Window() == "MainWindow"; }, 3);
            rival.DismissPopups();
        }
        EXPECT_EQ(TimesTold(rival, "popup_game_void_text"), rival.IsHost ? searches : 0);
        ExpectAtRest(rival, 0);
    });
}

}
}
