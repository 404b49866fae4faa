/*
 * Presses the options on the pages of the tools in three states of a game: before the login, on
 * the main window and in a match. PressEverything opens each page by its name, presses what
 * follows the header and allows no logged error except from the button that is meant to throw.
 * Another test compares the order of the pages with a fixed list.
 */
#include "devtools/GameBeforeLogin.h"
#include "devtools/view/DebugView.h"
#include "engine/base/Text.h"
#include "feedback/popups/PopupMessages.h"
#include "match/Game.h"
#include "match_flow/GameManager.h"
#include "support/Visitor.h"

#include <algorithm>

namespace devtools {
namespace {

using test::Developer;

// The header's buttons come first on a page and turn the pages, so the pressing starts behind
// them.
constexpr size_t kHeaderButtons = 3;

// Presses all that is on all pages. `look` may take a picture of each page afterwards.
void PressEverything(test::Game& game, test::Hand& hand, const std::function<void(const std::string&)>& look)
{
    Developer developer(game, hand);
    for (const auto& page : DebugView::Instance->Modes()) {
        developer.OpenPage(page->Name);
        // The number is read anew each time, since a press may add or remove buttons.
        for (size_t button = kHeaderButtons; button < Developer::Buttons().size(); ++button) {
            const std::string text = Developer::Buttons()[button];
            developer.PressButton(button);
            // Errors are taken after each press, so a failure can name the button that caused it.
            const std::vector<std::string> errors = game.Log.TakeErrors();
            ASSERT_EQ(errors.size(), text == "Throw Exception" ? 1U : 0U) << page->Name << ": " << text;
            // Some options lead to another page. Without the way back, the next index would count
            // that page's buttons.
            if (&DebugView::Instance->CurrentMode() != page.get())
                developer.OpenPage(page->Name);
        }
        look(engine::ReplaceAll(page->Name, " ", "_"));
        // Closes what the page may have opened, after the picture and before the next page.
        game.Get<core::IMessageBus>()->Publish(feedback::CloseCurrentPopupMessage{&game, true});
    }
}

TEST(EveryPage, StandsAtItsPlace)
{
    const std::vector<std::string> order{"Index", "Console", "PathNetwork", "Performance",
        "Fixed-point Physics", "MemoryData", "Intro", "UserInfo", "Relay Connection", "Loca", "DailyTasks",
        "Actions", "Info", "Team", "Animator", "AutoAnimation", "Visitors", "Ball", "Game", "Templates",
        "Attribution Debug Mode", "Platform Achievements Debug Mode", "Replays", "Push Notifications"};
    test::Program program;
    auto place = order.begin();
    for (const auto& page : program.Add("Tools + DebugView").Get<DebugView>()->Modes()) {
        // The search goes on from the last hit, so a page out of order is not found. Names in the
        // list that this program has no page for are skipped.
        place = std::find(place, order.end(), page->Name);
        ASSERT_NE(place, order.end()) << page->Name;
    }
}

TEST(EveryPage, CanBeUsedBeforeTheLogin)
{
    test::GameBeforeLogin game({});
    game.Runtime.FindObject("Bootstrap")->Components().back()->Destroy(); // Nobody is to log in by mistake.
    PressEverything(game, game.Hand, [](auto&) {});
    EXPECT_FALSE(game.IsReady);
}

TEST(EveryPage, CanBeUsedOnTheMainWindow)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    PressEverything(visitor.Game, visitor.Hand, [&](auto& page) { visitor.Look("main_" + page); });
    visitor.Game.ExpectSameOnServer();
}

TEST(EveryPage, CanBeUsedInAMatch)
{
    test::Visitor visitor(test::LocalGame::Run::Development);
    const auto games = visitor.Game.Get<match_flow::IGameManager>();
    visitor.ClickWhenShown("Training");
    // The pressing waits for an active turn, so the pages meet a match in full play.
    visitor.WaitUntil([&] { return games->GetCurrentGame() && games->GetCurrentGame()->TurnActive(); });
    // Holds the match, so its score can be read even if a button has ended it.
    const engine::Ref<match::Game> match = games->GetCurrentGame();
    PressEverything(visitor.Game, visitor.Hand, [&](auto& page) { visitor.Look("match_" + page); });
    EXPECT_EQ(match->UserTeam().Goals, 1);
    EXPECT_EQ(match->OpponentTeam().Goals, 0); // That button was pale while the goal was celebrated.
    visitor.Game.ExpectSameOnServer();
}

}
}
