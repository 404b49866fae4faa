/*
 * Starts the game before login, picks an entry in the login view and compares the ids of the clubs
 * that result. The fixture supplies test logins through a file named in an environment variable,
 * which must be set before a game is created.
 */
#include "devtools/view/LoginView.h"

#include "devtools/GameBeforeLogin.h"
#include "devtools/view/DebugPanel.h"
#include "support/TemporaryFolder.h"

namespace devtools {
namespace {

using test::Developer;
using test::GameBeforeLogin;

// The label of the entry that logs in without a test login.
const std::string kDevice = "Mit Gerät einloggen";

class LoginPicker : public testing::Test {
protected:
    LoginPicker()
    {
        // Mixes a comment, a blank line, both line endings, a space and a tab as separators, and a
        // password containing a space. Only anna and ben may come out as entries.
        engine::WriteFile(_folder / "logins", "# Ours\nanna open sesame\r\n\nben\tsecond\n");
        setenv("TOUCHLINE_TEST_LOGINS", (_folder / "logins").c_str(), 1);
    }
    // The variable belongs to the whole process and would otherwise reach later tests.
    ~LoginPicker() override { unsetenv("TOUCHLINE_TEST_LOGINS"); }

    // Returns the id of the club.
    static std::string LogIn(GameBeforeLogin& game, const std::string& entry)
    {
        game.Developer.Press(entry);
        game.RunUntil([&] { return game.IsReady; });
        EXPECT_FALSE(game.Runtime.FindFirst<LoginView>());
        return game.Get<app::IUserManager>()->User()->Id.Value();
    }

private:
    test::TemporaryFolder _folder;
};

TEST_F(LoginPicker, ATestLoginHasAClubOfItsOwnWhichTheServersListNames)
{
    std::string anna;
    {
        GameBeforeLogin game({});
        EXPECT_EQ(Developer::Buttons(), (std::vector<std::string>{"anna", "ben", kDevice}));
        anna = LogIn(game, "anna");
        // The password must not show up in the recorded requests.
        for (const DebugPanelDataset& record : DebugPanel::Instance->DoneRequests())
            EXPECT_EQ(record.Request.find("sesame"), std::string::npos);
    }
    {
        GameBeforeLogin game({});
        // The filter ignores case: "EN" matches ben and the end of "einloggen", but not anna.
        game.Developer.Write("", "EN");
        EXPECT_EQ(Developer::Buttons(), (std::vector<std::string>{"ben", kDevice}));
        EXPECT_NE(LogIn(game, "ben"), anna);
    }
    {
        GameBeforeLogin game({});
        EXPECT_EQ(LogIn(game, "anna"), anna);
    }
    GameBeforeLogin game({.ListsServer = true});
    // Still three entries, though anna and ben now have clubs on the server as well.
    ASSERT_EQ(Developer::Buttons().size(), 3U);
    game.Developer.Write("", anna);
    ASSERT_EQ(Developer::Buttons().size(), 1U);
    EXPECT_EQ(LogIn(game, Developer::Buttons().front()), anna);
}

TEST_F(LoginPicker, APlayersServerRefusesATestLoginAndTheSecondChoiceCounts)
{
    GameBeforeLogin game({.IsServerForDevelopers = false});
    game.Developer.Press("anna");
    // The refusal must appear first; the same game then accepts another choice.
    game.RunUntil([] { return Developer::Says("refused"); });
    EXPECT_FALSE(LogIn(game, kDevice).empty());
}

TEST_F(LoginPicker, TheConfigurationAloneOpensNothing)
{
    // The fixture has set the variable here too, yet the game is ready without a choice.
    const GameBeforeLogin game({.IsGameForDevelopers = false});
    EXPECT_TRUE(game.IsReady);
    EXPECT_FALSE(engine::Overlay::Find());
}

}
}
