/*
 * Uses the developer pages for services and content: daily tasks, cutscenes, the games platform,
 * templates and attribution. The tests open a page, press its buttons and check the effect in the
 * club, in the messages or in the labels. Those on the fixture share the set-up of a visitor in a
 * development run. The last two start from a builder and from a game before login instead.
 */
#include "devtools/GameBeforeLogin.h"
#include "guidance/cutscenes/CutsceneManager.h"
#include "model/tasks/VOTask.h"
#include "support/Builder.h"
#include "support/Visitor.h"
#include "tasks/achievements/GamesPlatform.h"
#include "world/GameEntityEditorComponent.h"

#include <algorithm>

namespace devtools {
namespace {

using test::Developer;

class ServicePages : public testing::Test {
protected:
    test::Visitor visitor{test::LocalGame::Run::Development};
    // Keeps hold of the game and the hand above, so it has to be declared after the visitor.
    Developer developer{visitor.Game, visitor.Hand};
};

TEST_F(ServicePages, TheChosenDailyTaskIsOffered)
{
    developer.OpenPage("DailyTasks");
    const auto isOffered = [&](const std::string& id) {
        return std::ranges::any_of(visitor.Game.Club().User->Tasks,
            [&](const auto& task) { return task->DailyTaskTemplateId.Value() == id; });
    };
    const std::vector<std::string> buttons = Developer::Buttons();
    // The ids are searched from the sixth button on. The one chosen must not be offered yet, or
    // the last check would hold without any task having been created.
    const std::string id = *std::find_if_not(buttons.begin() + 5, buttons.end(), isOffered);
    developer.Press(id);
    developer.Press("Create DailyTask");
    visitor.Game.ExpectSameOnServer();
    EXPECT_TRUE(isOffered(id));
}

TEST_F(ServicePages, BothCutscenesPlay)
{
    std::vector<std::string> started;
    const engine::Subscription hearing =
        visitor.Game.Get<core::IMessageBus>()->Subscribe<guidance::CutsceneStartedMessage>(
            [&](auto& message) { started.push_back(message.CutsceneId); });
    developer.OpenPage("Intro");
    developer.Press("Start Welcome Cutscene");
    visitor.WaitUntil([&] { return !started.empty(); });
    // The second cutscene is asked for when the first has been heard to start. The list keeps the
    // order, so it also shows that neither was started twice.
    developer.Press("Start Promotion Cutscene");
    visitor.Hand.Press(engine::Key::F11);
    visitor.WaitUntil([&] {
        // Back is pressed again each time the condition is checked, until the second start has
        // been heard.
        visitor.Hand.Press(engine::Key::Back);
        return started.size() == 2;
    });
    EXPECT_EQ(started, (std::vector<std::string>{"welcome_cutscene", "promotion_cutscene"}));
}

TEST_F(ServicePages, ThePlatformNamesItsUserOnceHeIsSignedIn)
{
    developer.OpenPage("Platform Achievements Debug Mode");
    EXPECT_TRUE(Developer::Says("Authenticated: False"));
    const auto platform = visitor.Game.Get<tasks::IGamesPlatform>();
    platform->Activate();
    platform->SignIn([](bool) {});
    // Signing in need not be finished when the call returns, so the label is waited for.
    visitor.WaitUntil([] { return Developer::Says("Authenticated: True"); });
    EXPECT_TRUE(Developer::Says("User: "));
}

TEST(TemplatesPage, ShowsTheKindsOfTheGroundsWhoseObjectsAreOutlined)
{
    test::Builder builder;
    Developer developer(builder.Game, builder.Hand);
    developer.OpenPage("Templates");
    developer.Write("Filter:", "Decoration");
    builder.Look("debug_templates");
    EXPECT_TRUE(Developer::Says("0) DecorationFactory"));
    EXPECT_TRUE(Developer::Says("kiosk"));
    EXPECT_TRUE(builder.Game.Runtime.FindFirst<world::GameEntityEditorComponent>());
}

TEST(AttributionPage, SaysWhyTheServiceHasNoIdUntilItIsSetUp)
{
    test::GameBeforeLogin game({});
    game.Developer.OpenPage("Attribution Debug Mode");
    EXPECT_TRUE(Developer::Says("Attribution NOT AVAILABLE"));
    // The same page has to show an id after this press, without being opened again.
    game.Developer.Press("Init");
    EXPECT_FALSE(Developer::LabelAfter("Attribution ID: ").empty());
}

}
}
