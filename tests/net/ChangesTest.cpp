#include "net/Changes.h"

#include "model/app/AccountChanges.h"
#include "model/app/StatisticRules.h"
#include "model/park/VOIncome.h"
#include "net/WebMessage.h"
#include "net/ZeJsonCall.h"
#include "resources/DBCache.h"
#include "support/Game.h"

#include <gtest/gtest.h>

namespace net {
namespace {

struct TryLuck {
    void Apply(model::Club& club)
    {
        app::IncrementStat(club, "luck", static_cast<float>(club.Draw(100)));
        club.User->Income->LastCollectedTimestamp = club.Now;
    }
    static const engine::Table kTable;
};
const engine::Table TryLuck::kTable = model::DescribeChange<TryLuck>("testTryLuck");

struct Cheat {
    static constexpr bool kForDevelopers = true;
    void Apply(model::Club& club) { club.User->PlayerLimit = 99; }
    static const engine::Table kTable;
};
const engine::Table Cheat::kTable = model::DescribeChange<Cheat>("testCheat");

TEST(Changes, DrawAndCountAtTheSameTimeOnBothSides)
{
    test::LocalGame game;
    const auto changes = game.Get<IChanges>();
    engine::Subscription again =
        game.Get<core::IMessageBus>()->Subscribe<app::StatisticChangedMessage>([&](auto&) {
            again.End();
            changes->Make(TryLuck());
        });
    changes->Make(TryLuck());
    changes->Make(app::SetLoginPasswordCommand{.Login = " Jim "});
    game.Frames(2, 4); // The server hears of it later.
    game.ExpectSameOnServer();
    EXPECT_EQ(game.Club().User->Username, "Jim");
}

TEST(Changes, TheNextStartTakesTheSameTemplatesFromTheDisk)
{
    std::string asked;
    const engine::Subscription listening = OnCallStep().Subscribe([&](CallStep, const WebMessage& message) {
        if (message.postData.find("getTemplates") != std::string::npos)
            asked = message.postData;
    });
    const auto start = [] {
        test::LocalGame game;
        game.RunUntil([&] { return !game.Get<resources::DBCache>()->CacheIsBusy(); });
        game.Frames(2); // The cache is marked as whole a frame after its last file.
        return engine::ToJson(*game.Club().Templates);
    };
    const std::string fromServer = start();
    EXPECT_NE(asked.find("getProducts"), std::string::npos);
    EXPECT_TRUE(start() == fromServer);
    EXPECT_EQ(asked.find("getProducts"), std::string::npos);
}

TEST(Changes, ThoseForDevelopersAreRefusedInANormalRun)
{
    model::Club club;
    club.User = engine::MakeRef<app::GetUserResponse>();
    const engine::JsonDocument entry("{}");
    EXPECT_THROW(model::FindChange("testCheat")(entry.Root(), club), engine::Error);
    club.IsDevelopment = true;
    model::FindChange("testCheat")(entry.Root(), club);
    EXPECT_EQ(club.User->PlayerLimit, 99);
}

}
}
