/*
 * Plays the advisor in a running game, from the click on him to the windows behind his buttons.
 * The fixture creates him through his factory, puts him on a path and adds the manager that shows
 * context menus. OpenMenu() then sends him a click and returns the buttons that appear. Time
 * passes only through player.Wait() in these tests, so each action is followed by a wait before
 * its result is read.
 */
#include "Listener.h"

#include "comeback/calendar/RewardCalendarManager.h"
#include "engine/canvas/Control.h"
#include "guidance/advisor/AdvisorFactory.h"
#include "guidance/advisor/HintsManager.h"
#include "park/agents/AnimationModule.h"
#include "park/paths/PathManager.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/entities/MeshRenderModule.h"
#include "ui/Navigator.h"

#include <gtest/gtest.h>

namespace guidance {
namespace {

// The advisor stands in the stadium, on a single tile of path.
struct Advisor : testing::Test {
    Advisor()
    {
        AdvisorFactory factory(instances, player.Game.Get<core::IMessageBus>(),
            player.Game.Get<comeback::IRewardCalendarManager>());
        paths.AddNavRect(engine::MakeRef<park::NavRect>(0, 16, 4, 4, true));
        advisor = factory.CreateEntity("advisor", {});
        // He gets his place on the tile before he joins the entities, so he starts on the path.
        advisor->Spatial->MoveTo(world::Cell::GetCell(2, 16, 0));
        instances->Current().EntityManager->AddEntity(advisor);
        player.InScene("UI/Texts").AddComponent(*engine::Table::Find("ContextMenuManager"));
        player.Wait(0.3);
    }

    // Clicks him and collects the buttons below the text layer. The pointers belong to the menu
    // that is open now, so they must be fetched again after it has closed.
    std::vector<engine::Button*> OpenMenu()
    {
        advisor->GetModule<park_view::EntityInteractionModule>()->Interact(world::InteractionType::Click);
        player.Wait(0.3);
        return player.InScene("UI/Texts").GetAllBelow<engine::Button>();
    }

    // Members are built in this order and each of the next two needs the one before it, so the
    // player has to stay first.
    test::Listener player;
    core::Service<park::IInstanceManager> instances = player.Game.Get<park::IInstanceManager>();
    park::PathManager& paths = *instances->Current().PathManager;
    engine::Ref<world::GameEntity> advisor;
};

TEST_F(Advisor, HeTurnsToThePlayerAndHisFourButtonsLeadWhereTheySay)
{
    std::string reached;
    for (size_t button = 0; button < 4; ++button) {
        const std::vector<engine::Button*> buttons = OpenMenu();
        player.Look("advisor_menu");
        EXPECT_EQ(advisor->GetModule<park::AnimationModule>()->AAC().CurrentStateName(), "lookUp");
        // Looking along negative z means facing the player, and a perfect turn would give -1.
        EXPECT_LT(park_view::ModelOf(*advisor)->Transform().Forward().z, -0.9f);
        // at() throws if the menu has fewer buttons, which ends the test instead of reading past
        // the list.
        player.Hand.Click(buttons.at(button)->GetObject());
        player.Wait(0.6);
        // A button may lead to a popup or to a window, and a popup takes precedence. The space
        // after each name also explains the one at the end of the expected text.
        reached += (player.Popup() ? player.PopupType() : player.Window()) + " ";
        EXPECT_EQ(player.Game.Runtime.FindObject("AdvisorContextMenu"), nullptr);
        // Closes what the button opened, so that the next round can click him again.
        player.Hand.Press(engine::Key::Back);
        player.Wait(0.6);
    }
    EXPECT_EQ(reached, "SystemlogWindow TipWindow TaskWindow RewardCalendarNotification ");
}

TEST_F(Advisor, HeStrollsButStandsWhileHisMenuIsOpen)
{
    const auto place = [&] { return park_view::ModelOf(*advisor)->Transform().Position(); };
    // The second tile adjoins the first at x = 4 and gives him somewhere to go.
    paths.AddNavRect(engine::MakeRef<park::NavRect>(4, 16, 4, 4, true));
    player.Wait(1);
    OpenMenu();
    const glm::vec3 stopped = place();
    // He was placed on cell 2, so this shows that he had set off before the menu stopped him.
    EXPECT_GT(stopped.x, 2.8f);
    player.Wait(2);
    EXPECT_LT(glm::distance(place(), stopped), 0.1f);
    // Hiding the menu by message must release him just as he was held, and 1.2 seconds suffice for
    // a visible step.
    player.Game.Get<core::IMessageBus>()->Publish(park_view::HideContextMenuMessage{this});
    player.Wait(1.2);
    EXPECT_GT(glm::distance(place(), stopped), 0.3f);
}

TEST_F(Advisor, WithoutAMonthHeOffersNoCalendar)
{
    // The templates are emptied after he was created, so the menu has to look at them when it
    // opens.
    player.Game.Arrange([](model::Club& club) { club.Templates->RewardCalendar->Templates.clear(); });
    EXPECT_EQ(OpenMenu().size(), 3U);
}

TEST_F(Advisor, HisServiceStartsAndStopsThoughTheGameDoesWithoutIt)
{
    EXPECT_FALSE(player.Game.Get<IHintsManager>());
    // The game does not register this service, so the test builds one itself on the same
    // instances.
    HintsManager manager(instances);
    manager.Initialize();
    EXPECT_TRUE(manager.IsInitialized());
    manager.DeInitialize();
    EXPECT_FALSE(manager.IsInitialized());
}

}
}
