#include "app/account/UserManager.h"

#include "engine/base/Settings.h"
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

}
}
