/*
 * Plays a whole local game with its server and walks through its windows and popups by messages,
 * clicks and the back key. The fixture's helpers read the current window and popup as plain names,
 * empty when there is none. Frames are run after each step, because opening and closing take time.
 */
#include "core/Localization.h"
#include "core/Logger.h"
#include "core/TerminateGameMessage.h"
#include "engine/base/Files.h"
#include "engine/canvas/Control.h"
#include "engine/input/Input.h"
#include "feedback/popups/PopupManager.h"
#include "support/Game.h"
#include "ui/Navigator.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace ui {
namespace {

struct Windows : testing::Test {
    // Stands before Game so that it listens while the game starts and until it has been taken
    // down.
    engine::Subscription Log = core::WriteLogToConsole(); // what it calls an error fails the test too
    test::LocalGame Game;
    core::Service<INavigator> Navigator = Game.Get<INavigator>();
    engine::Handle<feedback::PopupManager> Popups = Game.Runtime.FindFirst<feedback::PopupManager>();

    std::string Shown() const
    {
        const std::optional<Navigate>& shown = Navigator->CurrentNavigate();
        return shown ? shown->ScreenType : "";
    }
    std::string PopupTitle() const
    {
        const feedback::INotification* const popup = Popups->GetActiveNotification();
        return popup ? popup->GetData()->Title : "";
    }
    void PressPrimary()
    {
        for (engine::Button* button : Popups->GetObject().GetAllBelow<engine::Button>()) {
            if (button->GetObject().Name == "Primary" || button->GetObject().Name == "Positive")
                button->Click();
        }
    }
    void PressBack()
    {
        // The key lies in the shared input for one frame. NextFrame then ends that input frame
        // before the other 20 run, so that one press is not taken for several.
        engine::Input::Current().Keys.push_back({engine::Key::Back});
        Game.Frames(1);
        engine::Input::Current().NextFrame();
        Game.Frames(20);
    }
};

TEST_F(Windows, EachOpensAndCloses)
{
    std::vector<std::string> opened;
    const auto token = Game.Get<core::IMessageBus>()->Subscribe<WindowOpenedMessage>(
        [&](auto& message) { opened.push_back(message.WindowType); });
    // The names come from the prefab files, so a new window is tested without a change here. The
    // file's stem must equal both the screen type to navigate to and the type reported on opening.
    for (const std::string& file : engine::content::List(WindowTemplate(""), ".prefab")) {
        const std::string name = std::filesystem::path(file).stem();
        if (name == "BoosterGameWindow")
            continue; // Without an open pack it leads home at once.
        SCOPED_TRACE(name);
        Game.Get<core::IMessageBus>()->Publish(Navigate{this, name});
        Game.Frames(20);
        EXPECT_EQ(Shown(), name);
        // Stops the test here when nothing was reported, since back() on an empty vector is
        // undefined.
        ASSERT_FALSE(opened.empty());
        EXPECT_EQ(opened.back(), name);
        EXPECT_TRUE(Navigator->CurrentNavigate()->WindowInstance->IsOpen());
        Navigator->CurrentNavigate()->WindowInstance->OnCloseClicked();
        Game.Frames(40);
        EXPECT_EQ(Shown(), "MainWindow");
    }
}

TEST(WindowsAtStart, TheBackKeyAsksNothingBeforeTheTextsAreThere)
{
    // Declared before the game and filled by its callback, so the server is destroyed after the
    // game that talks to it.
    std::optional<server::Server> server;
    test::Game game({.StartServer = [&] {
        server.emplace(server::Options{
            .Folder = engine::DataFolder() / "server", .Beginning = server::Beginning::Settled});
        return server->Endpoint();
    }});
    game.Frames(1);
    engine::Input::Current().Keys.push_back({engine::Key::Back});
    game.Frames(1);
    engine::Input::Current().NextFrame();
    EXPECT_EQ(game.Popups, std::vector<std::string>());
}

TEST_F(Windows, AFatalErrorLeavesAWayOut)
{
    Game.Frames(40);
    // An ordinary popup is opened first to show that the fatal one takes its place instead of
    // queueing behind it.
    Game.Get<core::IMessageBus>()->Publish(feedback::ShowTextMessage(this, "Good morning", "News", ""));
    Game.Frames(20);
    const std::string title = core::Loca::Get("popup_app_restart_requested_title");
    Game.Get<core::IMessageBus>()->Publish(
        core::TerminateGameMessage{this, core::TerminateError::ForceRestart});
    Game.Frames(40);
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(PopupTitle(), title);
    // Had this closed the popup, the next call would find no button to press and the game would
    // never quit.
    PressBack(); // leads nowhere
    PressPrimary();
    Game.RunUntil([this] { return Game.Runtime.IsQuitting(); });
}

}
}
