#include "app/UserManager.h"

#include "engine/base/Settings.h"
#include "model/match_flow/VOElo.h"
#include "support/Network.h"
#include "support/Services.h"

#include <gtest/gtest.h>

namespace app {
namespace {

struct UserManagerTest : testing::Test {
    UserManagerTest()
    {
        network.Services.RegisterSingleton(net::MakeService<UserService>);
        network.Services.RegisterSingleton(MakeLoginManager);
        network.Services.RegisterSingleton(MakeUserManager);
        network.Services.RegisterAlias<IEloProvider, IUserManager>();
    }

    void Receive(const std::string& record)
    {
        test::Start(*network.Services.GetService<IUserManager>());
        network.Transport->Reply(R"({"result":)" + record + "}");
        network.Frames(2);
    }

    test::Network network;
};

TEST_F(UserManagerTest, OnlyANewPlayerStartsWithoutStoredSettings)
{
    const struct {
        const char* record;
        bool isNew;
    } cases[] = {
        {R"({"current_level":1,"current_xp":1})", false},
        {R"({"current_level":2,"current_xp":0})", false},
        {R"({"current_level":1,"current_xp":0})", true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.record);
        engine::Settings::Stored().SetFloat("music_volume", -3);
        dynamic_cast<core::IInitializable&>(*network.Services.GetService<IUserManager>()).DeInitialize();
        Receive(c.record);
        EXPECT_EQ(engine::Settings::Stored().Has("music_volume"), !c.isNew);
    }
    EXPECT_EQ(engine::Settings::Stored().GetText(PLAYER_PREFS_PLAYED_BEFORE), "True");
}

TEST_F(UserManagerTest, RatingsChangeInTheRecord)
{
    Receive(R"({"match_stats":{"duell_0":{"rating":1000,"matches_total":3,"won":1,"lost":2}}})");
    const auto ratings = network.Services.GetService<IEloProvider>();
    ratings->IncreaseElo(12.5f, 0, -3, "duell_0", true);
    const auto elo = network.Services.GetService<IUserManager>()->User()->MatchStatistics["duell_0"];
    EXPECT_EQ(elo->Rating, 1012.5f);
    EXPECT_EQ(elo->RatingDeviation, -3);
    EXPECT_EQ(elo->MatchesTotal, 4);
    EXPECT_EQ(elo->MatchesWon, 2);
    EXPECT_EQ(ratings->GetEloForMatchType("")->Rating, 0);
}

}
}
