#include "match_flow/replays/Replay.h"

#include "core/Localization.h"
#include "devtools/matches/SampleMatch.h"
#include "devtools/view/DebugView.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/canvas/Control.h"
#include "match/EmptyStadium.h"
#include "match/GameSimulator.h"
#include "match_flow/GameManager.h"
#include "match_flow/MatchManager.h"
#include "match_flow/replays/ReplayManager.h"
#include "model/app/GetUserResponse.h"
#include "model/app/StatisticRules.h"
#include "model/match_flow/VOGameTemplate.h"
#include "model/net/WebMessagePostData.h"
#include "online/RelayConnectionManager.h"
#include "park/InstanceManager.h"
#include "support/Developer.h"
#include "support/TwoGames.h"

#include <fmt/format.h>

#include <algorithm>

namespace match_flow {
namespace {

using match::TurnFlags;
using online::EventCode;
using Events = std::vector<online::RelayEventStruct>;
using History = std::vector<match::TurnRecord>;

// A match of two scripted sides, and what the relay would have stored of it: four events a turn.
struct PlayedDuel {
    PlayedDuel(int seed, size_t mostTurns)
    {
        match::EmptyStadium stadium;
        const engine::Ref<VOGame> record = devtools::SampleRecord({.Seed = seed});
        record->GameTemplateId = "duell_100";
        const engine::Ref<match::Game> game = stadium.NewGame(record, "home");
        game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(seed));
        game->SetPlanner(match::Side::Opponent, devtools::MakeScriptedSide(seed + 1));
        for (match::PlayUntilPlanning(*game); !game->IsEnded() && game->History().size() < mostTurns;) {
            game->EndOwnTurn();
            match::PlayUntilPlanning(*game);
        }
        Turns = game->History();
        for (const auto& team : game->GetTeams()) {
            Goals.push_back(team->Goals);
            HasThrowIn |= team->Deeds[match::Deed::ThrowIn] > 0;
        }
        IsDecidedByGoal = std::ranges::max(Goals) == game->GameTemplate()->RequiredGoals;

        Stored = {*record, 0, {}};
        for (int turn = 1; const match::TurnRecord& plans : Turns) {
            const auto add = [&](EventCode code, int id, engine::JsonText content, const char* user) {
                Stored.Events.push_back({code, id, std::move(content), 0, user});
            };
            add(EventCode::TurnFinished, 2 * turn, net::JsonOf(turn), "home");
            add(EventCode::TurnFinished, 2 * turn, net::JsonOf(turn), "away");
            add(EventCode::TurnExecute, 2 * turn + 1, net::JsonOf(plans.HomeActions), "home");
            add(EventCode::TurnExecute, 2 * turn + 1, net::JsonOf(plans.AwayActions), "away");
            ++turn;
        }
    }

    VOReplay Stored;
    History Turns;
    std::vector<int> Goals;
    bool HasThrowIn = false, IsDecidedByGoal = false;
};

// Returns the replay when it has ended or stands still.
engine::Ref<Replay> Watch(match::EmptyStadium& stadium, const VOReplay& stored, const char* user)
{
    const auto replay = engine::MakeRef<Replay>(stadium.Services(), engine::MakeRef<VOGame>(stored),
        core::FindById(stadium.Templates().Games, stored.GameTemplateId), user);
    replay->SetData(stored);
    replay->Start();
    for (int still = 0; still < 10 * match::kStepsPerSecond && !replay->IsEnded(); ++still) {
        replay->Update();
        EXPECT_FALSE(replay->TurnActive());
        if (replay->HasFlag(TurnFlags::Executing))
            still = 0;
    }
    replay->CleanUp();
    return replay;
}

TEST(Replay, ShowsTheMatchThatWasPlayedFromEitherSide)
{
    bool hasThrowIn = false, hasDecidingGoal = false, hasTurnLimit = false;
    for (int seed = 1; !(hasThrowIn && hasDecidingGoal && hasTurnLimit); ++seed) {
        ASSERT_LT(seed, 12);
        const PlayedDuel live(seed, 1000);
        const bool isNewEnd = !std::exchange(live.IsDecidedByGoal ? hasDecidingGoal : hasTurnLimit, true);
        const bool isNewThrowIn = live.HasThrowIn && !std::exchange(hasThrowIn, true);
        if (!isNewEnd && !isNewThrowIn)
            continue;
        for (const char* const user : {"home", "away"}) {
            match::EmptyStadium stadium;
            const engine::Ref<Replay> replay = Watch(stadium, live.Stored, user);
            EXPECT_EQ(replay->History(), live.Turns) << seed << user;
            EXPECT_EQ((std::vector{replay->GetTeams()[0]->Goals, replay->GetTeams()[1]->Goals}), live.Goals);
            EXPECT_EQ(replay->IsEnded(), live.IsDecidedByGoal);
        }
    }
}

TEST(Replay, DamagedEventsMakeItShorterAtMost)
{
    const struct {
        const char* Damage;
        void (*Do)(Events&);
        size_t Turns;
    } cases[] = {
        {"no events", [](Events& events) { events.clear(); }, 0},
        {"repeated", [](Events& events) { events.insert(events.begin() + 4, events[2]); }, 3},
        {"a third user",
            [](Events& events) {
                events.insert(events.begin() + 2, {EventCode::TurnExecute, 3, net::JsonOf(1), 0, "third"});
            },
            3},
        {"the last plan is missing", [](Events& events) { events.pop_back(); }, 2},
        {"a gap", [](Events& events) { events.erase(events.begin() + 4, events.begin() + 8); }, 1},
        {"an unreadable plan", [](Events& events) { events[7].Content = {R"("[{")"}; }, 1},
        {"the other side's plan", [](Events& events) { events[11].Content = events[10].Content; }, 2},
    };
    const PlayedDuel live(1, 3);
    for (const auto& [damage, apply, turns] : cases) {
        VOReplay stored = live.Stored;
        apply(stored.Events);
        match::EmptyStadium stadium;
        const engine::Ref<Replay> replay = Watch(stadium, stored, "home");
        EXPECT_EQ(replay->History(), History(live.Turns.begin(), live.Turns.begin() + turns)) << damage;
        EXPECT_FALSE(replay->IsEnded()) << damage;
    }
}

size_t EntitiesOf(const test::Visitor& visitor)
{
    return visitor.Game.Get<park::IInstanceManager>()->Main().EntityManager->GetEntities().size();
}

TEST(Replay, CanBeLeftAtAnyMomentAndChangesNothing)
{
    VOReplay stored = PlayedDuel(1, 1000).Stored;
    test::Visitor visitor;
    const auto games = visitor.Game.Get<IGameManager>();
    const auto replays = visitor.Game.Get<IReplayManager>();
    const core::MongoId club = visitor.Game.Club().User->Id;
    stored.Teams[0]->UserId = club;
    for (online::RelayEventStruct& event : stored.Events)
        event.UserId = event.UserId == "home" ? club : event.UserId;
    visitor.Wait(1);
    visitor.Game.Save();
    const std::string before = engine::ToJson(visitor.Game.Club().User);
    const size_t entities = EntitiesOf(visitor);

    const std::function<bool(match::Game&)> moments[] = {
        [](match::Game&) { return true; },
        [](match::Game& game) { return game.Simulator().ExecutingTackles(); },
        [](match::Game& game) { return game.HasFlag(TurnFlags::ExecutingGoal); },
    };
    for (const auto& hasCome : moments) {
        replays->StartReplay(stored);
        const engine::Ref<match::Game> first = games->GetCurrentGame();
        replays->StartReplay(stored);
        EXPECT_TRUE(first->IsCleanedUp());
        const engine::Ref<match::Game> replay = games->GetCurrentGame();
        visitor.WaitUntil([&] {
            for (int step = 0; step < 200 && replay->CurrentTurn() > 0 && !hasCome(*replay); ++step)
                replay->Update();
            return hasCome(*replay);
        });
        games->EndOwnTurn();
        visitor.ClickWhenShown("Continue");
        visitor.WaitFor("MainWindow");
        EXPECT_EQ(EntitiesOf(visitor), entities);
    }
    EXPECT_EQ(engine::ToJson(visitor.Game.Club().User), before);
    EXPECT_FALSE(engine::ReadFile(engine::DataFolder() / "last_match.json"));
    visitor.Game.ExpectSameOnServer();

    visitor.ClickWhenShown("Training");
    visitor.WaitUntil([&] { return games->GetCurrentGame() && games->GetCurrentGame()->TurnActive(); });
    replays->StartReplay(stored);
    EXPECT_FALSE(Replay::Of(*games->GetCurrentGame()));
}

TEST(Replay, ARecordThatCannotBePlayedGetsAPopup)
{
    test::Visitor visitor;
    void (*const damages[])(VOGame&) = {
        [](VOGame& record) { record.Teams[0]->UserId = "stranger"; },
        [](VOGame& record) { record.Teams.clear(); },
        [](VOGame& record) { record.Teams[1]->Players.pop_back(); },
        [](VOGame& record) { record.GameTemplateId = "unknown"; },
    };
    for (const auto damage : damages) {
        VOReplay stored{*devtools::SampleRecord({.UserId = visitor.Game.Club().User->Id}), 0, {}};
        damage(stored);
        visitor.Game.Popups.clear();
        visitor.Game.Get<IReplayManager>()->StartReplay(stored);
        visitor.Wait(1);
        EXPECT_EQ(visitor.Game.Popups, std::vector{core::Loca::Get("popup_game_unplayable_text")});
        EXPECT_TRUE(visitor.Popup());
        EXPECT_EQ(visitor.Window(), "MainWindow");
        visitor.Hand.Press(engine::Key::Back);
        visitor.Wait(1);
    }
}

TEST(Replay, BothClubsWatchTheirDuelFromTheDevelopersPage)
{
    test::TwoGames(2).Play([](test::Rival& rival) {
        rival.Arrange([](model::Club& club) { // Neither search falls back to the computer.
            app::SetStat(club, "offline_games_daily", 20);
            app::SetStat(club, "offline_games_for_mm_daily", 20);
        });
        rival.Pass(rival.IsHost ? 0 : 1.5);
        const auto duels = rival.Game.Get<IMatchManager>();
        duels->SearchMatch(core::FindById(duels->Templates(), "duell_100"));
        const engine::Ref<match::Game> live = rival.AwaitOpponent();
        rival.PlayOn(*live);
        rival.AwaitResult();
        rival.Press("Continue");
        rival.DismissPopups();

        const auto replays = rival.Game.Get<IReplayManager>();
        std::vector<std::string> answers;
        const auto note = [&](auto& replay) { answers.push_back(replay ? "replay" : "nothing"); };
        replays->GetReplayById(live->Id(), note);
        replays->GetReplayById("unknown", note);
        rival.Pass(2);
        EXPECT_EQ(answers, (std::vector<std::string>{"nothing", "nothing"}));

        if (!devtools::DebugView::Instance)
            rival.Game.Add("Tools + DebugView");
        rival.Pass(0.3);
        test::Developer developer(rival.Game, rival.Hand);
        developer.OpenPage("Replays");
        const size_t buttons = test::Developer::Buttons().size();
        const auto awaitButtons = [&](size_t more) {
            rival.Await([&] { return test::Developer::Buttons().size() == buttons + more; });
        };
        developer.Press("Get Replay List");
        awaitButtons(1);
        const std::string time = test::Developer::Buttons().back();
        developer.Press(time);
        awaitButtons(2);
        const std::string side = rival.IsHost ? "_host" : "_guest";
        rival.Look("replay_page" + side);
        developer.Press("Start Replay " + time);
        rival.Hand.Press(engine::Key::F11);

        const engine::Ref<match::Game> replay = rival.Game.Get<IGameManager>()->GetCurrentGame();
        ASSERT_TRUE(replay);
        rival.Await([&] { return replay->History().size() == live->History().size(); });
        EXPECT_EQ(replay->History(), live->History());
        rival.Pass(1);
        rival.Look("replay" + side);
        if (rival.IsHost)
            rival.Hand.Click(*rival.Game.Runtime.FindObject("EndReplay"));
        else
            rival.Hand.Press(engine::Key::Back);
        rival.Await([&] { return rival.Find("Continue"); }, 1);
        rival.Pass(0.5);
        rival.Look("replay_result" + side);
        EXPECT_EQ(rival.TextAt("Stage/Score"),
            fmt::format("{} - {}", live->UserTeam().Goals, live->OpponentTeam().Goals));
        EXPECT_FALSE(rival.Find("Rematch")->Get<engine::Button>()->IsInteractable());
        rival.Press("Continue");
        rival.Await([&] { return rival.Window() == "MainWindow"; });
        EXPECT_EQ(
            rival.Game.Get<online::IRelayConnectionManager>()->ActiveState(), online::ConnectionState::Idle);
        rival.ExpectSameOnServer();
        rival.Meet();
    });
}

}
}
