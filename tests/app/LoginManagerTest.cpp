/*
 * Leads the login through refusals to success and checks the login type sent at each stage. The
 * test plays the server with answer(), reads the newest request with sends() and presses the
 * popup's buttons, which it has copied from the message on the bus.
 */
#include "app/account/LoginManager.h"

#include "engine/base/Settings.h"
#include "feedback/popups/PopupMessages.h"
#include "support/Network.h"
#include "support/OpenPopup.h"

#include <gtest/gtest.h>

namespace app {
namespace {

// Another club is begun only when the player asks for it.
TEST(LoginManager, SaysWhatKindOfLoginItIs)
{
    // This has to be stored before the manager is made and asked to log in, for the first login
    // type depends on it.
    engine::Settings::Stored().SetText(PLAYER_PREFS_PLAYED_BEFORE, "False");
    test::Network network;
    network.Services.RegisterSingleton(net::MakeService<UserService>);
    network.Services.RegisterSingleton(MakeLoginManager);
    const auto login = network.Services.GetService<ILoginManager>();
    std::vector<feedback::NotificationButton> buttons;
    int logins = 0;
    const engine::Subscription tokens[] = {
        network.Bus->Subscribe<feedback::ShowPopupMessage>(
            [&](auto& message) { buttons = message.Config.Buttons; }),
        network.Bus->Subscribe<UserLoggedInMessage>([&](auto&) { ++logins; }),
    };
    const auto answer = [&](const char* auth) {
        network.Transport->Reply(std::string(R"({"result":{"Auth":")") + auth + "\"}}");
        network.Frames(2);
    };
    const auto sends = [&](const char* type) {
        return network.Transport->Newest().bytes.find(std::string("\"login_type\":\"") + type + "\"")
            != std::string::npos;
    };

    // Without an earlier login there is nothing to repeat, so no request goes out.
    login->ReLogin();
    EXPECT_TRUE(network.Transport->Requests.empty());
    login->Login();
    EXPECT_TRUE(sends("freshinstall"));
    // The popup's labels are made while the answer is handled, so German is needed only around
    // that call. LANGUAGE takes precedence over LC_ALL when translations are chosen, so both are
    // set.
    setenv("LC_ALL", "de_DE.UTF-8", 1);
    setenv("LANGUAGE", "de", 1);
    answer("-4");
    unsetenv("LANGUAGE");
    setenv("LC_ALL", "C", 1);
    ASSERT_EQ(buttons.size(), 2U);
    EXPECT_EQ(buttons[0].Label + ", " + buttons[1].Label, "Noch einmal, Beenden");
    test::OpenPopup open;
    buttons[0].OnClick(open); // tries again
    answer("66");
    EXPECT_EQ(logins, 0);
    ASSERT_EQ(buttons.size(), 2U);
    buttons[1].OnClick(open);
    // Only this second button asks for a new club; the first just sent the login again.
    EXPECT_TRUE(sends("forcenew"));
    answer("1");
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(engine::Settings::Stored().GetText(PLAYER_PREFS_PLAYED_BEFORE), "True");
    login->Login(); // It repeats the last choice.
    EXPECT_TRUE(sends("standard"));
    EXPECT_NE(network.Transport->Newest().bytes.find("loginAction"), std::string::npos);
}

}
}
