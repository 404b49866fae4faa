#include "match_flow/GameManager.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/input/Input.h"
#include "match/GameSimulator.h"
#include "match/SavedMatch.h"
#include "model/app/GetUserResponse.h"
#include "model/club/VOLeagueTemplate.h"
#include "park/InstanceManager.h"
#include "park_view/entities/MeshRenderModule.h"
#include "support/Clubs.h"
#include "support/Game.h"
#include "support/Match.h"

namespace match_flow {
namespace {

constexpr int kSeed = 1;

engine::Ref<match::Game> StartSample(test::LocalGame& game)
{
    const auto games = game.Get<IGameManager>();
    games->SetGame(devtools::SampleRecord({.Seed = kSeed, .UserId = game.Club().User->Id}),
        devtools::MakeScriptedSide(kSeed));
    const engine::Ref<match::Game> current = games->GetCurrentGame();
    current->SetPlanner(match::Side::User, devtools::MakeScriptedSide(kSeed));
    games->StartGame();
    return current;
}

template <class F>
void PlayUntil(test::LocalGame& game, double frameSeconds, F condition)
{
    for (int frame = 0; frame < 5000 && !condition(); ++frame) {
        game.Get<IGameManager>()->EndOwnTurn();
        game.Frames(1, frameSeconds);
    }
    ASSERT_TRUE(condition());
}

size_t EntityCount(const test::LocalGame& game)
{
    return game.Get<park::IInstanceManager>()->Current().EntityManager->GetEntities().size();
}

TEST(GameTemplates, TheTypeChoosesTheClass)
{
    const test::LogWatch log;
    const auto read = engine::FromJson<std::vector<engine::Ref<VOGameTemplate>>>(
        R"([{"type": "quickmatch", "ai_difficulty_offset": 2}, {"type": 2, "league": 7}, {"type": "Offline"},
            {"type": "Cup", "game_time": 9}])");

    EXPECT_EQ(engine::RefCast<VOMatchTemplate>(read[0])->AiDifficultyOffset, 2);
    EXPECT_EQ(engine::RefCast<club::VOLeagueTemplate>(read[1])->League, 7);
    EXPECT_TRUE(engine::RefCast<VOOfflineTemplate>(read[2]));
    EXPECT_EQ(engine::RefCast<VOOfflineTemplate>(read[3])->GameTime, 9);
    EXPECT_EQ(log.Entries().size(), 1u);
    std::string types;
    for (const auto& kind : engine::FromJson<std::vector<engine::Ref<VOGameTemplate>>>(engine::ToJson(read)))
        types += engine::NameOf(kind->Type) + " ";
    EXPECT_EQ(types, "QuickMatch League Offline Offline ");
}

TEST(GameTemplates, AMatchWithoutAPriceIsFree)
{
    for (const char* const json : {R"({"type": "QuickMatch"})", R"({"type": "QuickMatch", "price": null})"}) {
        const auto kind = engine::FromJson<engine::Ref<VOGameTemplate>>(json);
        EXPECT_EQ(economy::CheckPrice(test::NewClub(), kind->Price), economy::PaymentFailure::None) << json;
    }
}

TEST(GameManager, AMatchWithModelsIsTheSameAtAnyFrameRateAsInAPlainLoop)
{
    constexpr int kTurns = 3; // They hold tackles and a goal.
    std::vector<match::TurnRecord> plain;
    {
        test::Match match;
        match.Rules().GameTime = kTurns;
        match.Start({.Seed = kSeed});
        match.Game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(kSeed));
        match.Game->SetPlanner(match::Side::Opponent, devtools::MakeScriptedSide(kSeed));
        match::PlayToEnd(*match.Game);
        plain = match.Game->History();
    }

    test::LocalGame game;
    for (const double frameSeconds : {1.0 / 9, 1.0 / 61}) {
        const engine::Ref<match::Game> current = StartSample(game);
        PlayUntil(game, frameSeconds, [&] { return current->CurrentTurn() > kTurns; });
        EXPECT_TRUE(std::equal(plain.begin(), plain.end(), current->History().begin()));
        EXPECT_EQ(EntityCount(game), 15u); // The match before is gone.

        game.Frames(30);
        for (const auto& player : current->GetFootballers()) {
            const glm::vec3 shown = park_view::ModelOf(*player->Owner())->Transform().Position();
            EXPECT_TRUE(test::IsAt(player->Position(), shown.x, shown.z, 0.2));
        }
    }
}

TEST(GameManager, ATacklerStandsAtTheHoldersJointAndTheGameCanBeLeftMeanwhile)
{
    test::LocalGame game;
    const match::Game& current = *StartSample(game);
    PlayUntil(game, 0.1, [&] { return current.Simulator().ExecutingTackles(); });
    std::vector<match::FixedVector2> places;
    for (const auto& player : current.GetFootballers()) {
        if (const auto& stance = player->Transform().ShownStance)
            places.push_back(stance->Position);
    }
    ASSERT_EQ(places.size(), 2U);
    EXPECT_NEAR(static_cast<double>(Distance(places[0], places[1])), 1.6, 0.01);
}

TEST(GameManager, TheLatestMatchIsSavedAndPlaysAgainWithoutTheGame)
{
    for (const bool isClosed : {false, true}) {
        SCOPED_TRACE(isClosed);
        std::vector<match::TurnRecord> turns;
        {
            test::LocalGame game;
            const auto games = game.Get<IGameManager>();
            games->SearchMatch(games->FirstTemplate(GameType::Offline), Opposition::Offline);
            const engine::Ref<match::Game> current = games->GetCurrentGame();
            current->SetPlanner(match::Side::User, devtools::MakeScriptedSide(kSeed));
            games->StartGame();
            PlayUntil(game, 0.1, [&] { return current->CurrentTurn() > 2; });
            if (isClosed) {
                engine::WindowNotices::Current().QuitAsked();
                game.RunUntil([&] { return game.Runtime.IsQuitting(); });
            } else {
                games->ConcedeGame();
            }
            turns = current->History();
        }

        const std::filesystem::path file = engine::DataFolder() / "last_match.json";
        const auto saved = match::ReadMatch(engine::ReadFile(file).value());
        std::filesystem::remove(file);
        match::EmptyStadium stadium;
        const engine::Ref<match::Game> again = stadium.NewGame(saved.Record, saved.UserId);
        match::PlayAgain(*again, saved.Turns);
        EXPECT_TRUE(again->History() == turns);
    }
}

TEST(GameManager, ARecordThatCannotBePlayedIsReported)
{
    test::LocalGame game;
    game.Get<IGameManager>()->SetGame(devtools::SampleRecord({.UserId = "a stranger"}), nullptr);

    EXPECT_FALSE(game.Get<IGameManager>()->GetCurrentGame());
    EXPECT_EQ(game.Popups.size(), 1u);
    EXPECT_EQ(EntityCount(game), 0u);
}

}
}
