/*
 * Checks how texts are loaded, filled in and fetched one by one when missing. The fixture
 * registers the services on a test network where each answer is given by hand, and Load() starts
 * the texts and answers with a single one, "hello". The last test looks at a date in a running
 * game.
 */
#include "app/Localization.h"

#include "core/DateUtils.h"
#include "engine/text/TextBlock.h"
#include "model/app/Settings.h"
#include "support/Game.h"
#include "support/Network.h"
#include "support/Services.h"

#include <gtest/gtest.h>
#include <regex>

namespace app {
namespace {

struct LocalizationTest : testing::Test {
    LocalizationTest()
    {
        network.Services.RegisterPerRequest(net::MakeService<net::UtilService>);
        network.Services.RegisterSingleton(net::MakeService<UserService>);
        network.Services.RegisterSingleton(MakeLoginManager);
        network.Services.RegisterSingleton(MakeUserManager);
        network.Services.RegisterSingleton(MakeLocalization);
        texts = network.Services.GetService<core::ILocalization>();
    }

    void Load()
    {
        test::Start(*texts);
        // In this raw string the JSON value holds a backslash and an n as two characters, which
        // GetString() turns into a line break.
        network.Transport->Reply(R"({"result":{"Loca":{"hello":"Hello $username,\\n$n of [n]"}}})");
        network.Frames(2);
    }

    test::Network network;
    core::Service<core::ILocalization> texts;
};

TEST_F(LocalizationTest, PutsNamesAndNumbersIn)
{
    Load();
    // No user is loaded yet, so the name is empty. Both spellings, $n and [n], take the value.
    EXPECT_EQ(texts->GetString("hello", {{"n", 5}}), "Hello ,\n5 of 5");

    const auto users = network.Services.GetService<IUserManager>();
    test::Start(*users);
    network.Transport->Reply(
        R"({"result":{"login":"<b>Jo\\n","current_level":3,"settings":{"username_validated":true}}})");
    network.Frames(2);
    // The name is put in as plain text: its markup is disarmed and its own backslash and n stay
    // two characters. Placeholders without a value remain as they are.
    EXPECT_EQ(texts->GetString("hello"), "Hello " + engine::WithoutMarkup("<b>") + "Jo\\n,\n$n of [n]");
    users->User()->Settings->UsernameValidated = false;
    EXPECT_EQ(texts->GetString("hello"), "Hello ,\n$n of [n]");
}

TEST_F(LocalizationTest, AsksForATextThatIsMissing)
{
    EXPECT_EQ(texts->GetString("bye"), "bye");
    EXPECT_TRUE(network.Transport->Requests.empty());
    Load();
    EXPECT_EQ(texts->GetString(""), "");
    // The one request is that of Load(). Neither the early question for "bye" nor the empty key
    // has caused another.
    EXPECT_EQ(network.Transport->Requests.size(), 1U);
    EXPECT_EQ(texts->GetString("bye"), "bye");
    network.Transport->Reply(R"({"result":{"hash":"bye","value":"Goodbye"}})");
    network.Frames(2);
    EXPECT_EQ(texts->GetString("bye"), "Goodbye");
}

TEST_F(LocalizationTest, ALabelThatIsGoneStopsNobody)
{
    std::string label;
    // The first callback throws when the texts arrive. The second must still get its text, with
    // the error logged once.
    texts->GetStringLazyInit([](auto&) { engine::ThrowNull("Label"); }, "hello");
    texts->GetStringLazyInit([&](const std::string& text) { label += text; }, "hello", {{"n", 1}});
    Load();
    EXPECT_EQ(label, "Hello ,\n1 of 1");
    EXPECT_EQ(network.Log.TakeErrors().size(), 1U);
    EXPECT_TRUE(dynamic_cast<core::IInitializable&>(*texts).IsInitialized());
}

TEST(DateUtils, TheDateOfAMessageHasNoYear)
{
    const test::LocalGame game;
    // These milliseconds are 15 January, 08:00 UTC. The local day depends on the time zone, so the
    // pattern admits the days beside it, but no year.
    const std::string text = core::DateUtils::MessageDateString({1'800'000'000'000});
    EXPECT_TRUE(std::regex_match(text, std::regex(R"(1[456][./]01\.? \d\d:\d\d)"))) << text;
}

}
}
