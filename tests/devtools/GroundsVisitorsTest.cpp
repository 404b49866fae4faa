/*
 * Runs a park with simulated visitors and checks that they keep to the paths, obey orders and
 * release what they occupy. Orders go through the tool bar with Use or through taps, and Follow
 * then steps the game until the visitor is back in his default state. The loops advance time with
 * Game.Frames, so their limits are measured in game time. The fixture's manager and paths are
 * shared by the helpers and the tests. Randomness is seeded, both for the game's cosmetic choices
 * and for the long building test.
 */
#include "core/Collections.h"
#include "devtools/grounds/GroundsTools.h"
#include "devtools/grounds/VisitorOrders.h"
#include "engine/canvas/Control.h"
#include "engine/draw/Camera.h"
#include "feedback/Icons.h"
#include "feedback/popups/BaseNotification.h"
#include "model/park/VOParkObject.h"
#include "park/InstanceManager.h"
#include "park/agents/BehaviourJobs.h"
#include "park/building/EntityPlacementModule.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park/spots/WaitInQueueJob.h"
#include "park/visitors/VisitorManager.h"
#include "park_view/camera/ParkInputComponent.h"
#include "park_view/marks/Pin.h"
#include "support/Builder.h"
#include "support/Developer.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/GameEntity.h"
#include "world/InputManager.h"

#include <random>

namespace devtools {
namespace {

using engine::Handle;
using world::Cell;
using world::GameEntity;

// The sample of the level: a ring from the gate at 28, 18 to the square before the kiosk at 24, 48.
struct GroundsVisitors : testing::Test, test::Builder {
    GroundsVisitors() { core::CosmeticRandom().seed(3); }

    static park::AgentModule& AgentOf(const GameEntity& visitor)
    {
        return *visitor.GetModule<park::AgentModule>();
    }
    static park::WalkerModule& WalkerOf(const GameEntity& visitor)
    {
        return *visitor.GetModule<park::WalkerModule>();
    }
    static std::string AnimationOf(const GameEntity& visitor)
    {
        const auto* const animation =
            visitor.GetModule<park::AnimationModule>()->AAC().Player().CurrentAnimation();
        return animation ? animation->Name : "";
    }

    // The bar's own button is pressed only while the bar is inactive, so calls can follow one
    // another. The argument is a path below the bar, such as Add/Ten.
    void Use(const std::string& button)
    {
        if (!Panel("Building/Tools/Visitors/Bar").IsActive())
            Press("Building/Tools/Buttons/Visitors");
        Press("Building/Tools/Visitors/Bar/" + button);
    }

    // Removes the present visitors first, so count is the new total and not an addition. Spawn(0)
    // leaves the grounds without visitors.
    void Spawn(int count)
    {
        Entities().RemoveEntities(manager->Visitors());
        manager->DebugSpawnVisitor(count);
    }

    void ZoomToSquare()
    {
        Hand.Hover(PixelOf(30, 34));
        for (int i = 0; i < 3; ++i)
            Hand.Wheel(3);
        Wait(1);
        park_view::ParkInputComponent::Instance->FocusWorldPosition({29, 0, 48});
        Wait(0.2);
    }

    // The cell must hold an object, since the result of At is used without a check.
    void Remove(int x, int y) { At(x, y)->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval(); }

    // Lets the visitor carry out his order on the paths, and returns the animations that he has played.
    std::string Follow(const GameEntity& visitor)
    {
        const animation::AnimationPlayer& player = visitor.GetModule<park::AnimationModule>()->AAC().Player();
        // Starts are counted instead of names compared, so an animation that begins twice in a row
        // is listed twice.
        uint32_t starts = player.StartCount();
        std::string played;
        // Ends when the visitor leaves the order's state, or after 900 frames of 0.1, which is 90
        // seconds. The check below the loop tells the two apart.
        for (int i = 0; i < 900 && AgentOf(visitor).State() == VisitorOrders::kState; ++i) {
            Game.Frames(1, 0.1);
            EXPECT_TRUE(WalkerOf(visitor).Rect()) << visitor.Spatial->Cell().ToString();
            // The exchange stores the new count and yields the old one, so a name is added at most
            // once per frame, with a space after it. Expected strings therefore end in a space, as
            // in "take drink ".
            if (std::exchange(starts, player.StartCount()) != player.StartCount())
                played += AnimationOf(visitor) + " ";
        }
        EXPECT_EQ(AgentOf(visitor).State(), "default");
        return played;
    }

    void ExpectAllSpotsFree() const
    {
        for (const auto& spot : paths.GetActionSpots()) {
            // The cast gives null for a spot without a queue, and then only Occupied decides.
            const auto queued = engine::HandleCast<park::QueuedActionSpot>(spot);
            EXPECT_FALSE(spot->Occupied() || (queued && queued->QueueLength() > 0))
                << spot->Cell().ToString();
        }
    }

    core::Service<park::IVisitorManager> manager = Game.Get<park::IVisitorManager>();
    park::PathManager& paths = *Game.Get<park::IInstanceManager>()->Current().PathManager;
};

TEST_F(GroundsVisitors, TwentyStayOnThePathsAndUseEveryKindOfSpotAgainAndAgain)
{
    EXPECT_EQ(manager->Visitors().size(), 20U);
    Spawn(20);
    std::map<std::string, int> begun;
    std::map<const GameEntity*, std::string> last;
    // 900 frames of 0.2 are 180 seconds of game time.
    for (int frame = 0; frame < 900; ++frame) {
        Game.Frames(1, 0.2);
        for (const auto& visitor : manager->Visitors()) {
            ASSERT_TRUE(WalkerOf(*visitor).Rect()) << visitor->Spatial->Cell().ToString();
            std::string now = AnimationOf(*visitor);
            // The fountain is applauded with the same animation as other things, so applause
            // within 1.5 of this point is counted under a name of its own.
            if (now == "applaud" && WalkerOf(*visitor).DistanceTo({30, 0, 47.4}) < 1.5f)
                now = "fountain";
            // Counts changes of animation, not frames. A visitor seen for the first time has an
            // empty last name, so his first animation counts as a change.
            if (std::exchange(last[visitor.Get()], now) != now)
                ++begun[now];
        }
        // Unlike the other entries, this one counts the frames in which a cup exists.
        begun["cup"] += Game.Runtime.FindObject("Cup") ? 1 : 0;
        if (frame == 300)
            Look("visitors");
    }
    ZoomToSquare();
    Look("visitors_near");
    for (const char* const action : {"sit_down", "take", "drink", "cup", "applaud", "fountain"})
        EXPECT_GE(begun[action], 4) << action;
    // Each drink follows a take, so the counts may differ only by a visitor who has taken his cup
    // and not yet begun to drink when the loop ends.
    EXPECT_LE(begun["take"] - begun["drink"], 1);
}

TEST_F(GroundsVisitors, ATappedVisitorGoesWhereHeIsSentAndRoundAGap)
{
    Use("Add/Advisor");
    Use("Add/Advisor");
    Use("Add/Ten");
    // 20 visitors from the start, ten more and one advisor make 31, so the second press on Advisor
    // must not have added another.
    EXPECT_EQ(Entities().GetEntitiesOfRendererLayer(world::LAYER_AGENT).size(), 31U);
    Use("Add/RemoveAll");
    Use("Add/One");
    GameEntity& visitor = *manager->Visitors().at(0);
    // The long wait takes the place of his current job and keeps him standing at 26, 26 until he
    // is tapped.
    AgentOf(visitor).AddBehaviourJob(
        engine::MakeRef<park::WaitForSecondsJob>(60), park::CurrentJobIs::Cancelled);
    visitor.Spatial->MoveTo(26, 26, 0);
    Wait(1);
    // Aims 0.8 above the ground to hit his body. The tap that follows names the goal.
    Hand.Down(ui::WorldGUIUtils::MainCamera().WorldToScreen({26, 0.8, 26}));
    Hand.Up();
    Tap(21, 42);
    Wait(1);
    Look("visitor_sent");
    // The tile goes after the order has been given, so he has to find a way round while already
    // under way. Follow checks in each frame that he is still on a path.
    Remove(17, 33);
    Follow(visitor);
    // The middle of cell 21, 42 lies at 21.5, 42.5.
    EXPECT_LT(WalkerOf(visitor).DistanceTo({21.5, 0, 42.5}), 0.5f);
    Wait(0.2);
    EXPECT_EQ(AnimationOf(visitor), "applaud");

    Use("Send/Kiosk");
    EXPECT_EQ(Follow(visitor), "take drink ");
    Use("Send/Fountain");
    EXPECT_EQ(Follow(visitor), "applaud ");
    EXPECT_LT(WalkerOf(visitor).DistanceTo({30, 0, 47.4}), 1.5f);
    Use("Send/Bench");
    // Only the beginning is compared, because the animations after sitting are left open.
    EXPECT_TRUE(Follow(visitor).starts_with("sit_down sit "));
    EXPECT_LT(WalkerOf(visitor).DistanceTo({33.55, 0, 47.9}), 0.01f);
    ExpectAllSpotsFree();
}

TEST_F(GroundsVisitors, TheAdvisorFindsThePathsAndHisMenuOpensNoWindowHere)
{
    // With no visitors left, the advisor is the only agent and can be fetched as the first of his
    // layer.
    Spawn(0);
    Use("Add/Advisor");
    Hand.Press(engine::Key::Back);
    const GameEntity& advisor = *Entities().GetEntitiesOfRendererLayer(world::LAYER_AGENT).at(0);
    for (int i = 0; i < 300 && advisor.Spatial->Cell().Y() < 26; ++i)
        Game.Frames(1, 0.2);
    // Each entry is tried in turn. He must have moved on from where he stopped one second after
    // the press, which shows that the menu has let him go.
    for (const char* const icon : {feedback::Icons::FAQ, feedback::Icons::QUESTS}) {
        Hand.Down(
            ui::WorldGUIUtils::MainCamera().WorldToScreen(WalkerOf(advisor).Position() + glm::vec3(0, 1, 0)));
        Hand.Up();
        Wait(0.5);
        Look("advisor_on_grounds");
        const glm::vec3 stopped = WalkerOf(advisor).Position();
        PressInMenu(icon);
        Wait(1);
        EXPECT_GT(WalkerOf(advisor).DistanceTo(stopped), 0.1f);
    }
    EXPECT_TRUE(Panel("Building/Tools/Buttons").IsActive());
}

TEST_F(GroundsVisitors, TheDebugPageSpawnsAsManyAsItsFieldSays)
{
    test::Developer developer(Game, Hand);
    developer.OpenPage("Visitors");
    developer.Write("Count:", "7");
    developer.Press("Spawn Visitors");
    // The page adds to the 20 who are already there.
    EXPECT_EQ(manager->Visitors().size(), 27U);
    // A value that is not wholly a number must make the button pale.
    developer.Write("Count:", "7x");
    EXPECT_TRUE(test::Developer::IsPale("Spawn Visitors"));
}

TEST_F(GroundsVisitors, AVisitorGetsUpFromABenchThatIsMoved)
{
    Spawn(1);
    GameEntity& visitor = *manager->Visitors().at(0);
    visitor.Spatial->MoveTo(18, 35, 0);
    for (int i = 0; i < 100 && AnimationOf(visitor) != "sit"; ++i)
        Game.Frames(1, 0.1);
    // The rest makes sense only if he is seated, so the test stops here otherwise.
    ASSERT_EQ(AnimationOf(visitor), "sit");
    EXPECT_LT(WalkerOf(visitor).Forward().x, -0.99f); // This bench is turned, and he has his back to it.
    // Picks up the bench while he sits on it; 0.3 seconds later he must be getting up.
    At(20, 34)->GetModule<park::EntityPlacementModule>()->StartPlacementMode();
    Wait(0.3);
    EXPECT_EQ(AnimationOf(visitor), "stand_up");
    Hand.Press(engine::Key::Back);
    EXPECT_EQ(paths.GetNavRectContainingCell(Cell::GetCell(18, 35, 0))->GetActionSpots().size(), 2U);
    ExpectAllSpotsFree();
}

TEST_F(GroundsVisitors, ACutPathShowsTheKiosksPinAndTheServerKnows)
{
    // Lets 3.4 seconds pass, compares with the server and returns the kiosk's connection flag. The
    // inequality demands a pin exactly when the kiosk is not connected.
    const auto isConnectedAfterTick = [&] {
        Game.Frames(17, 0.2);
        Game.ExpectSameOnServer();
        const auto id = At(24, 48)->GetModule<park::IGameEntityDataProvider>()->Id();
        const bool isConnected = core::FindById(Game.Club().User->Decorations, id)->ConnectedToEntrance;
        EXPECT_NE(isConnected, Game.Runtime.FindObject("Pins")->GetBelow<park_view::Pin>() != nullptr);
        return isConnected;
    };
    EXPECT_TRUE(isConnectedAfterTick());
    Remove(28, 24);
    EXPECT_FALSE(isConnectedAfterTick());
    ZoomToSquare();
    Look("kiosk_not_connected");
    Game.Runtime.FindObject("Pins")->GetBelow<park_view::Pin>()->OnClick();
    Wait(1);
    const Handle popup(Game.Runtime.FindFirst<feedback::BaseNotification>());
    Hand.Click(popup->GetObject().FindChild("Body/Panel/Buttons")->GetBelow<engine::Button>()->GetObject());
    Wait(1);
    EXPECT_EQ(At(24, 48)->CurrentState(), world::GameEntityState::Placing);
    Hand.Press(engine::Key::Back);
    // Closes the gap cut at 28, 24. Without this tile the last check would prove nothing, hence
    // the assertion.
    ASSERT_TRUE(GroundsTools::LayTile("path_gravel", Cell::GetCell(28, 24, 0)));
    EXPECT_TRUE(isConnectedAfterTick());
}

TEST_F(GroundsVisitors, TenMinutesOfBuildingAmongFiftyLeaveNothingBehind)
{
    const std::vector<std::string> objects{"bench", "kiosk", "fountain", "flower_bed", "flag", "gate"};
    std::mt19937 chance(5);
    const auto below = [&](size_t count) { return chance() % count; };
    const auto anyCell = [&] {
        // x runs from 12 to 47 and y from 20 to 51.
        const int x = 12 + static_cast<int>(below(36));
        return Cell::GetCell(x, 20 + static_cast<int>(below(32)), 0);
    };
    const auto input = Game.Get<world::IInputManager>();
    // Moves an entity that is already in placement and commits it by stopping the input mode.
    const auto putDown = [&](const Handle<GameEntity>& entity, Cell cell) {
        Game.Frames(1, 0.2);
        entity->Spatial->MoveTo(cell);
        input->StopInputMode(world::InputModeStop::Commit);
    };
    GroundsTools::GrantStock(200);
    Spawn(50);
    const double end = Game.Runtime.Time().SinceStart + 600;
    // Each round takes at least 15 frames of 0.2, or 3 seconds, so 600 seconds give about 200
    // rounds at most.
    while (Game.Runtime.Time().SinceStart < end) {
        const Cell cell = anyCell();
        const Handle<GameEntity> there = At(cell.X(), cell.Y());
        // On an empty cell 0 and 1 lay paving, 2 and 3 gravel, and 4 to 7 place an object. On an
        // occupied one 0 to 2 remove what is there and 3 to 7 move it.
        const size_t choice = below(8);
        if (!there && choice < 4) {
            GroundsTools::LayTile(choice < 2 ? "paving" : "path_gravel", cell);
        } else if (!there) {
            GroundsTools::StartPlacing(objects[below(objects.size())], cell);
            // Takes the entity just started to be the last in the list.
            putDown(Entities().GetEntities().back(), cell);
        } else if (choice < 3) {
            Remove(cell.X(), cell.Y());
        } else {
            there->GetModule<park::EntityPlacementModule>()->StartPlacementMode();
            const Cell goal = anyCell();
            const bool isTile = there->Renderer()->Layer == world::LAYER_GROUND;
            // Tiles are moved only to multiples of 4: a goal of 23, 30 becomes 20, 28. Other
            // objects may go to any cell.
            putDown(there, isTile ? goal.Translated(-(goal.X() % 4), -(goal.Y() % 4), 0) : goal);
        }
        const std::array orders{
            VisitorOrders::SendToKiosk, VisitorOrders::SendToFountain, VisitorOrders::SendToBench};
        // The index relies on the 50 visitors spawned above still being there.
        GameEntity& visitor = *manager->Visitors()[below(50)];
        orders[below(orders.size())](visitor);
        Game.Frames(15, 0.2);
    }
    // Visitors may be using spots at this moment, so they go first. Whatever is still occupied or
    // queued for afterwards was left behind.
    Entities().RemoveEntities(manager->Visitors());
    Game.Frames(2);
    ExpectAllSpotsFree();
    EXPECT_EQ(Game.Runtime.FindObject("Cup"), nullptr);
    Game.ExpectSameOnServer();
}

}
}
