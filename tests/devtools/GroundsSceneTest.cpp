/*
 * Plays the building scene with taps, drags, keys and tool buttons, and compares the world, the
 * stock, the drawn ground and the server's state with what should follow. Scene adds listeners to
 * test::Builder that keep what the last placing messages carried, so a test acts first and reads
 * them afterwards. Standing and MeshesOf turn the world and its ground into plain values, which
 * lets a test demand that a cancel, a journey or a restart leaves them equal.
 */
#include "app/settings/SettingsManager.h"
#include "core/ApplicationMessages.h"
#include "core/Collections.h"
#include "core/Logger.h"
#include "devtools/grounds/GroundsTools.h"
#include "devtools/grounds/VisitorOrders.h"
#include "engine/canvas/Control.h"
#include "engine/draw/MeshRenderer.h"
#include "feedback/hints/HintViewModel.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/StatisticRules.h"
#include "model/park/BuildingRules.h"
#include "park/InstanceManager.h"
#include "park/agents/AgentModule.h"
#include "park/building/EntityPlacementModule.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park/entities/FactoryManager.h"
#include "park/paths/PathManager.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/camera/ParkInputComponent.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/ground/GroundRenderComponent.h"
#include "park_view/marks/ContextMenuBase.h"
#include "park_view/marks/GroundShapes.h"
#include "park_view/placing/PlacingMessages.h"
#include "park_view/placing/RotateAndPlaceInputMode.h"
#include "resources/TextureRepository.h"
#include "support/Builder.h"
#include "support/Visitor.h"
#include "ui/Navigator.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/MinorModules.h"

#include <fmt/format.h>

#include <random>
#include <set>

namespace devtools {
namespace {

using park::NotPlacableReason;
using world::Cell;
using world::CellSet;

// Entries of an object's menu are pressed by the names of their icons.
constexpr const char* kMove = "icon_drehen_verschieben";
constexpr const char* kRemove = "icon_back_to_inventory";

Cell CellAt(int x, int y) { return Cell::GetCell(x, y, 0); }
CellSet Box(int x, int y, int width, int height) { return {x, y, width, height, 0, 1}; }

// Returns a line for each tile and object that stands in the world.
std::set<std::string> Standing(const world::IEntityManager& entities)
{
    // A set, so the order in which entities were created or loaded makes no difference.
    std::set<std::string> lines;
    for (const auto& entity : entities.GetEntities()) {
        // Entities without this provider are left out.
        if (const auto provider = entity->GetModule<park::ParkObjectDataProvider>())
            lines.insert(fmt::format("{} {} {} {}", provider->Id().Value(), provider->TemplateName(),
                entity->Spatial->OccupiedCells().Bounds().ToString(), entity->Spatial->Rotation()));
    }
    return lines;
}

// Returns the corners of each mesh of the ground, by the names of its chunk and its material.
std::map<std::string, std::vector<float>> MeshesOf(const park_view::GroundRenderComponent& ground)
{
    std::map<std::string, std::vector<float>> meshes;
    for (const engine::MeshRenderer* const part : ground.GetObject().GetAllBelow<engine::MeshRenderer>()) {
        std::vector<float>& numbers = meshes[part->GetObject().Parent()->Name + "/" + part->GetObject().Name];
        // The height is not compared, just the place on the ground and the place in the texture.
        for (const engine::MeshVertex& corner : part->Mesh->Vertices)
            numbers.insert(
                numbers.end(), {corner.Position.x, corner.Position.z, corner.Texture.x, corner.Texture.y});
    }
    return meshes;
}

struct Scene : test::Builder {
    Scene()
    {
        // The handlers hold `this`, so a scene must not be copied or moved.
        Listen<park::NotPlacableReasonsShownMessage>([this](auto& message) { Reasons = message.Reasons; });
        Listen<park_view::ShowValidCellsMessage>([this](auto& message) { Valid = message.Cells; });
        Listen<park_view::ShowNeutralCellsMessage>([this](auto& message) { Neutral = message.Cells; });
        Listen<park_view::ShowInvalidCellsMessage>([this](auto& message) { Invalid = message.Cells; });
    }

    template <class M, class H>
    void Listen(H handler)
    {
        // The subscriptions are kept as members and end with the scene, before the game of the
        // base class does.
        _tokens.push_back(Game.Get<core::IMessageBus>()->Subscribe<M>(handler));
    }

    world::IInputManager& Input() const { return *Game.Get<world::IInputManager>(); }
    park_view::GroundRenderComponent& Ground()
    {
        return *Game.Runtime.FindFirst<park_view::GroundRenderComponent>();
    }
    // Use it only while an object is being placed or moved, as the result of the cast is not
    // checked.
    park_view::MoveEntityInputMode& Mode() const
    {
        return *engine::HandleCast<park_view::MoveEntityInputMode>(Input().GetCurrentInputMode());
    }
    bool IsOkPale() const { return !Panel("Building/MoveBar/Ok").Get<engine::Control>()->IsInteractable(); }

    void StartMoving(int x, int y)
    {
        At(x, y)->GetModule<park::EntityPlacementModule>()->StartPlacementMode();
        // Starting has delayed steps, which get their time here.
        Wait(0.2);
    }

    bool HasMarks()
    {
        // Lets the mark draw into a mesh of its own; no corners mean that nothing is marked.
        engine::Mesh marks;
        Game.Runtime.Root()
            .FindChild("Grounds/Field/Marks")
            ->Get<park_view::GroundMark>()
            ->Shape(ui::WorldGUIUtils::MainCamera(), marks);
        return !marks.Vertices.empty();
    }

    std::vector<NotPlacableReason> Reasons; // those that were shown last
    // Each keeps the cells of its last message and is not emptied between actions.
    CellSet Valid, Neutral, Invalid;

private:
    std::vector<engine::Subscription> _tokens;
};

TEST(GroundsScene, ATourByPointerIsFoundAgainAfterARestart)
{
    // Lives outside the block, because the first game has to end before a second one can load what
    // was stored.
    std::set<std::string> before;
    {
        Scene scene;
        const model::Club& club = scene.Game.Club();
        const size_t sampleTiles = club.User->Grounds.size();
        ASSERT_GT(sampleTiles, 20U);
        EXPECT_FALSE(scene.Game.Get<ui::INavigator>()->CurrentNavigate());
        scene.Look("sample");

        scene.Press("Building/Tools/Buttons/Stock");
        scene.Choose("paving");
        // Tiles fill squares of four by four cells, so this stroke crosses those at x 8, 12, 16
        // and 20. Two of them are free, and the stock of ten falls to eight.
        scene.Drag(9, 33, 21, 33); // The ring lies in between.
        EXPECT_EQ(club.User->Grounds.size(), sampleTiles + 2) << "the bench at 20, 34 takes the last square";
        EXPECT_EQ(GroundsTools::StockOf("paving"), 8);
        scene.Look("painted");
        scene.Hand.Press(engine::Key::Back);
        EXPECT_TRUE(scene.Input().IsDefaultInputMode());
        EXPECT_EQ(scene.Game.Popups, std::vector<std::string>()) << "Escape must not ask whether to quit";

        scene.Choose("kiosk");
        // Taken while the mode runs, as Mode() cannot be asked once the kiosk has been set down.
        const engine::Handle<world::GameEntity> kiosk = scene.Mode().Entity();
        scene.Tap(38, 32);
        EXPECT_EQ(scene.Reasons, std::vector{NotPlacableReason::PlaceOccupied});
        // The kiosk would cover three by two cells from 38, 32. Just its last column is occupied;
        // the remaining cells are shown as neutral.
        EXPECT_EQ(scene.Invalid, Box(40, 32, 1, 2));
        EXPECT_EQ(scene.Neutral, Box(38, 32, 2, 2));
        EXPECT_TRUE(scene.IsOkPale());
        scene.Look("refused");
        // Turned, it is two cells wide and three deep, which keeps it off the occupied column at
        // 40.
        scene.Press("Building/MoveBar/Turn");
        EXPECT_EQ(scene.Valid, Box(38, 32, 2, 3));
        // The drag moves it by -6 and +1, from 38, 32 to 32, 33. The Left button then takes one
        // more step, to 31, 33.
        scene.Drag(39, 33, 33, 34);
        scene.Press("Building/MoveBar/Left");
        scene.Wait(2);
        scene.Look("turned");
        // Return confirms like the Ok button: the kiosk leaves the stock and the marks vanish.
        scene.Hand.Press(engine::Key::Return);
        EXPECT_EQ(kiosk->Spatial->OccupiedCells(), Box(31, 33, 2, 3));
        EXPECT_EQ(GroundsTools::StockOf("kiosk"), 9);
        EXPECT_FALSE(scene.HasMarks());

        scene.Tap(9, 33);
        scene.Look("menu");
        scene.PressInMenu(kMove);
        // The tap lies inside the square that begins at 12, 36, and the tile takes that whole
        // square.
        scene.Tap(13, 37);
        scene.Press("Building/MoveBar/Ok");
        EXPECT_FALSE(scene.At(9, 33));
        EXPECT_EQ(scene.At(15, 39)->Spatial->Cell(), CellAt(12, 36));
        // The paths must follow the tile to its new place.
        EXPECT_TRUE(scene.Game.Get<park::IInstanceManager>()->Main().PathManager->GetNavRectContainingCell(
            CellAt(13, 37)));

        scene.Tap(36, 28);
        scene.PressInMenu(kRemove);
        EXPECT_FALSE(scene.At(36, 28));
        // A removed object goes back to the stock, so ten become eleven.
        EXPECT_EQ(GroundsTools::StockOf("bench"), 11);

        scene.Press("Building/Tools/Buttons/Visitors");
        scene.Press("Building/Tools/Visitors/Bar/Add/RemoveAll");
        // A fixed seed, so the visitor is the same in each run.
        core::CosmeticRandom().seed(1);
        scene.Press("Building/Tools/Visitors/Bar/Add/One");
        // The visitor was added last and therefore stands at the end.
        const engine::Handle<world::GameEntity> visitor = scene.Entities().GetEntities().back();
        // Aims one unit above the model's origin, so that the pointer meets the body and not the
        // ground at its feet.
        const glm::vec3 chest = park_view::ModelOf(*visitor)->Transform().Position() + glm::vec3(0, 1, 0);
        scene.Hand.Down(ui::WorldGUIUtils::MainCamera().WorldToScreen(chest));
        scene.Hand.Up();
        scene.Press("Building/Tools/Visitors/Bar/Send/Kiosk");
        EXPECT_EQ(visitor->GetModule<park::AgentModule>()->State(), VisitorOrders::kState);

        scene.Game.ExpectSameOnServer();
        before = Standing(scene.Entities());
        // These messages just move the camera for the picture; what stands was recorded before.
        scene.Game.Get<core::IMessageBus>()->Publish(park_view::FocusMessage{&scene, CellAt(29, 46)});
        scene.Game.Get<core::IMessageBus>()->Publish(
            park_view::ZoomCameraMessage{&scene, park_view::ZoomType::FIXED, 1.5f});
        scene.Look("near");
    }
    test::Builder again;
    EXPECT_EQ(Standing(again.Entities()), before);
}

TEST(GroundsScene, TheOrdinaryGameShowsNothingOfWhatWasBuilt)
{
    {
        // Stores a club with a built scene and ends, so that the ordinary game below finds it.
        test::Builder builder;
        builder.Game.Save();
    }
    test::Visitor visitor(test::LocalGame::Run::Development);
    // The tiles are in the loaded club, so the empty world further down is not due to missing
    // data.
    EXPECT_FALSE(visitor.Game.Club().User->Grounds.empty());
    visitor.ClickWhenShown("Training");
    visitor.PlayMatch();
    EXPECT_EQ(
        Standing(*visitor.Game.Get<park::IInstanceManager>()->Main().EntityManager), std::set<std::string>());
}

TEST(GroundsScene, TheSampleReplacesWhatWasBuilt)
{
    Scene scene;
    const size_t standing = Standing(scene.Entities()).size();
    GroundsTools::GrantStock(1);
    // One tile more and one object fewer leave the count as it was, so it is the missing tile at
    // 4, 40 that tells of the replacement.
    GroundsTools::LayTile("paving", CellAt(4, 40));
    scene.At(28, 18)->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();

    scene.Press("Building/Tools/Buttons/Sample");
    EXPECT_EQ(Standing(scene.Entities()).size(), standing);
    EXPECT_FALSE(scene.At(4, 40));
    // The paths must know an entrance among the objects of the new sample.
    EXPECT_TRUE(scene.Game.Get<park::IInstanceManager>()->Main().PathManager->ParkEntrance);
    scene.Game.ExpectSameOnServer();
}

TEST(GroundsScene, NoRewardOfTheNextDaysCoversTheScene)
{
    {
        test::LocalGame game;
        // Moves the clock on by five days, 432,000 s, before the scene is opened.
        game.Clock.Advance(5 * 24 * 60 * 60);
    }
    test::Builder builder;
    builder.Game.Save();
    builder.Wait(2);
    // Popups notes what asked to be shown, and the check after it looks for a notification that
    // really is on the screen.
    EXPECT_FALSE(builder.Game.Popups.empty()) << "some have asked for their turn";
    EXPECT_FALSE(builder.Game.Runtime.FindFirst<feedback::BaseNotification>());
}

TEST(GroundsScene, TheViewReachesEveryCornerAtEveryZoom)
{
    test::Builder builder;
    for (const float zoom : {0.f, park_view::CameraComponent::MaxZoom}) {
        builder.Game.Get<core::IMessageBus>()->Publish(
            park_view::ZoomCameraMessage{&builder, park_view::ZoomType::FIXED, zoom});
        // Scrolls much further than the land reaches, so the view must stop at its corners: 0, 16
        // on one side and 60, 60 on the other.
        for (const auto& [way, corner] : {std::pair(-100.f, glm::vec2(0, 16)), {100.f, {60, 60}}}) {
            park_view::ParkInputComponent::Instance->Scroll(glm::vec2(way));
            builder.Wait(0.3);
            const glm::vec3 middle = park_view::CameraComponent::Instance->GetCurrentWorldViewPosition();
            EXPECT_LT(glm::distance(park_view::OnGround(middle), corner), 0.1f) << zoom;
        }
    }
}

TEST(GroundsScene, TemplatesHaveTheFootprintsOfTheManifest)
{
    test::Builder builder;
    for (const auto& factory : builder.Game.Get<park::IFactoryManager>()->Factories()) {
        for (const auto& kind : factory->GetTemplates()) {
            // The factory's entity is not placed anywhere. Its cells therefore start at 0, 0, and
            // it has to be disposed of here.
            const engine::Ref<world::GameEntity> entity =
                factory->CreateNewEntityByTemplateId(kind->Id.Value());
            EXPECT_EQ(entity->Spatial->OccupiedCells(), Box(0, 0, kind->Width, kind->Height))
                << kind->Id.Value();
            entity->Dispose();
        }
    }
}

TEST(GroundsScene, AModelStandsOnItsCellsInEveryRotationAndCancelLeavesNothingBehind)
{
    Scene scene;
    // Works on a copy, which takes effect when it is saved. With full strength the camera zooms in
    // during a placement, so the cancel has a zoom to undo.
    app::Settings settings = *scene.Game.Club().User->Settings;
    settings.PlacementZoomStrength = app::AutoZoomStrength::Full;
    scene.Game.Get<app::ISettingsManager>()->SaveSettings(settings);
    const std::set<std::string> before = Standing(scene.Entities());

    const engine::Handle<world::GameEntity> kiosk = scene.At(24, 48);
    scene.StartMoving(24, 48);
    EXPECT_GT(park_view::CameraComponent::Instance->Zoom(), 0);
    // Five quarter turns pass each rotation once and end at 90 degrees, so there is a turn left
    // for the cancel to undo.
    for (int turn = 0; turn < 5; ++turn) {
        // A cast to a reference throws if the mode cannot rotate.
        dynamic_cast<park_view::IRotationInputMode&>(scene.Mode()).Rotate(90, true);
        const world::Rectangle2D& cells = kiosk->Spatial->OccupiedCells().Bounds();
        const glm::vec3 middle = park_view::ModelOf(*kiosk)->Transform().Position();
        // Twice the middle is the sum of the two edges, so no width has to be halved.
        EXPECT_NEAR(2 * middle.x, cells.X + cells.X2(), 1e-3) << turn;
        EXPECT_NEAR(2 * middle.z, cells.Y + cells.Y2(), 1e-3) << turn;
    }
    scene.Input().InjectClicked(CellAt(5, 20));
    scene.Input().StopInputMode(world::InputModeStop::Cancel); // The zoom is still on its way.
    scene.Wait(1);

    EXPECT_EQ(Standing(scene.Entities()), before);
    // Standing reads the entity's data alone, so the direction of the model is checked separately.
    const glm::vec3 ahead = park_view::ModelOf(*kiosk)->Transform().Forward();
    EXPECT_NEAR(ahead.z, 1, 1e-3);
    EXPECT_EQ(park_view::CameraComponent::Instance->Zoom(), 0);
    EXPECT_FALSE(scene.HasMarks());
    const auto* const hint = scene.Game.Runtime.FindFirst<feedback::HintViewModel>();
    // The hint may be missing or merely have nothing to show.
    EXPECT_FALSE(hint && hint->Config());
}

TEST(GroundsScene, AMoveThatCannotStandChangesNothing)
{
    Scene scene;
    GroundsTools::GrantStock(1);
    const std::set<std::string> before = Standing(scene.Entities());
    const park::PathManager& paths = *scene.Game.Get<park::IInstanceManager>()->Main().PathManager;

    scene.StartMoving(29, 48);
    // Column 59 is the last of the land, so the fountain would reach beyond it.
    scene.Input().InjectClicked(CellAt(59, 30));
    scene.Input().StopInputMode(world::InputModeStop::Commit);
    EXPECT_EQ(scene.Reasons, std::vector{NotPlacableReason::NotEnoughPlace});

    GroundsTools::StartPlacing("gate", CellAt(4, 30));
    scene.Wait(0.2);
    scene.Input().StopInputMode(world::InputModeStop::Commit);
    EXPECT_EQ(scene.Reasons, std::vector{NotPlacableReason::AlreadyPlaced});
    // The refused gate must not have replaced the entrance in the paths.
    EXPECT_EQ(paths.ParkEntrance->Area().Y, 18) << "the first gate is still the entrance";

    GroundsTools::StartPlacing("bench", CellAt(4, 30));
    scene.Input().StopInputMode(world::InputModeStop::Cancel); // before its delayed steps
    // Gives the delayed steps the time to run, and they must find nothing to do any more.
    scene.Wait(0.3);
    EXPECT_EQ(Standing(scene.Entities()), before);
    // The one bench granted above was not used up.
    EXPECT_EQ(GroundsTools::StockOf("bench"), 1);

    scene.StartMoving(29, 48);
    // Removing the object that is being moved must also end the mode and its marks.
    scene.At(29, 48)->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();
    EXPECT_TRUE(scene.Input().IsDefaultInputMode());
    EXPECT_FALSE(scene.HasMarks());
    scene.Game.ExpectSameOnServer();
}

TEST(GroundsScene, AMenuClosesWithAToolItsObjectATapOnTheLawnAndEscape)
{
    Scene scene;
    // Looks for the menu anew each time, so no pointer to a closed one is kept.
    const auto isOpen = [&] { return scene.Game.Runtime.FindFirst<park_view::ContextMenuBase>() != nullptr; };
    const auto open = [&] {
        scene.Tap(24, 48);
        ASSERT_TRUE(isOpen());
    };
    open();
    scene.Press("Building/Tools/Buttons/Remove");
    EXPECT_FALSE(isOpen()) << "a tool has started";
    scene.Hand.Press(engine::Key::Back);
    EXPECT_TRUE(scene.Input().IsDefaultInputMode());

    open();
    scene.Tap(4, 44);
    EXPECT_FALSE(isOpen()) << "the lawn was tapped";

    open();
    scene.Hand.Press(engine::Key::Back);
    scene.Wait(0.2);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(scene.Game.Popups, std::vector<std::string>()) << "Escape must not ask whether to quit";

    open();
    // Sends upwards from the menu the same message that its own button would.
    scene.Game.Runtime.FindFirst<park_view::ContextMenuBase>()->GetObject().SendUpwards("Close");
    EXPECT_FALSE(isOpen()) << "a button of its own was pressed";

    open();
    scene.At(24, 48)->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();
    scene.Wait(0.2);
    EXPECT_FALSE(isOpen()) << "its object has gone";
}

TEST(GroundsScene, AFaultInTheGroundIsToldOnceAndTheChunksAreDrawnLater)
{
    Scene scene;
    const auto textures = scene.Game.Get<resources::TextureRepository>();
    const auto own = MeshesOf(scene.Ground());
    const engine::Handle<world::GroundModule> tile = scene.At(45, 33)->GetModule<world::GroundModule>();
    // Keeps the true material while the tile has one that cannot be drawn.
    const std::string gravel = std::exchange(tile->MaterialName, "torn");
    textures->Add("torn", {}); // It has no texture, which is a fault.
    scene.Game.Log.TakeErrors();

    // Counts the messages that begin with "[Ground]"; the comparison adds 0 or 1.
    int told = 0;
    const auto log = core::Logger::LoggingMessage().Subscribe(
        [&](const std::string& text, core::LogLevel) { told += text.starts_with("[Ground]"); });
    // Makes the chunks dirty together, so the fault comes up in the same frame as the work on the
    // others.
    scene.Ground().SetAllGroundsDirty();
    scene.Game.Frames(1);
    EXPECT_EQ(told, 1);
    tile->MaterialName = gravel;
    // With the material back, the chunks that were held up are drawn without another message and
    // equal the first state.
    scene.Game.Frames(3);
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(MeshesOf(scene.Ground()) == own);
}

// The sanitizer hears it when the other chunks, which a new material makes dirty, disturb the rebuilding.
TEST(GroundsScene, ATileIsDrawnAtOnceWithAMaterialThatIsNew)
{
    Scene scene;
    const engine::Handle<world::GameEntity> tile = scene.At(17, 25);
    tile->GetModule<world::GroundModule>()->MaterialName = "transitions.soil";
    // Moves the tile directly, without the rules of placing, so it may lie beyond the land.
    tile->Spatial->MoveTo(CellAt(100, 36));
    scene.Game.Frames(1);
    // Chunks are named by their lowest corner and measure 20 cells, so 100, 36 belongs to 100_20.
    EXPECT_TRUE(MeshesOf(scene.Ground()).contains("100_20/transitions.soil"));
}

TEST(GroundsScene, ARefusedTapMovesAFlagToTheNextFreeCell)
{
    Scene scene;
    scene.StartMoving(26, 19);
    // Returns where the flag really went, which may differ from the tapped cell.
    const auto tap = [&](int x, int y) {
        scene.Input().InjectClicked(CellAt(x, y));
        return scene.Mode().Entity()->Spatial->Cell();
    };
    // A refused tap moves the flag by one cell. At the edge of a square of tiles that is enough:
    // from 25, 27 it goes to 28 and from 43, 25 to 44. From 25, 25 it reaches 24, 25, which is
    // still on the tile, so it does not fit.
    EXPECT_EQ(tap(25, 27), CellAt(25, 28));
    EXPECT_EQ(tap(43, 25), CellAt(44, 25));
    EXPECT_EQ(tap(25, 24), CellAt(25, 23));
    EXPECT_EQ(tap(25, 25), CellAt(24, 25));
    EXPECT_FALSE(scene.Mode().Fits());

    // Records two cells, first x 6 and then 5, which gives a direction towards smaller x.
    for (const int x : {6, 5}) {
        tap(x, 30);
        scene.Mode().EnqueueLastCell();
    }
    EXPECT_EQ(tap(33, 19), CellAt(32, 19)) << "it goes on in the direction of the last two cells";
    // The recorded cells are static and would influence later placements.
    park_view::MoveEntityInputMode::ResetPrevCells();
    using Arrows = park_view::ShowMoveArrowsMessage;
    EXPECT_EQ(scene.Mode().GetNotBlockedDirections(), Arrows::North | Arrows::South)
        << "between gate and flag";
}

TEST(GroundsScene, ExactlyTheChosenTilesGoBackToTheStock)
{
    Scene scene;
    const size_t tiles = scene.Game.Club().User->Grounds.size();
    scene.Press("Building/Tools/Buttons/Remove");
    scene.Tap(45, 33);
    // The second tap on the same tile takes it out of the choice again.
    scene.Tap(41, 37);
    scene.Tap(41, 37);
    scene.Tap(29, 48); // a fountain
    scene.Tap(49, 33);
    // The stroke chooses the three squares at x 16, 20 and 24.
    scene.Drag(17, 25, 26, 25);
    scene.Look("chosen");
    // A chosen tile vanishes before the confirmation, so the tool must not remove it a second
    // time.
    scene.At(49, 33)->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();
    scene.Press("RemoveBar/Ok");

    for (const auto& [x, y] : {std::pair(45, 33), {17, 25}, {21, 25}, {25, 25}})
        EXPECT_FALSE(scene.At(x, y)) << x;
    // Four tiles are removed by the tool and one was removed before it. Each goes back once, which
    // makes five in the stock.
    EXPECT_EQ(scene.Game.Club().User->Grounds.size(), tiles - 5);
    EXPECT_EQ(GroundsTools::StockOf("path_gravel"), 5);
    EXPECT_FALSE(scene.HasMarks());
    scene.Look("removed");

    EXPECT_TRUE(GroundsTools::LayTile("path_gravel", CellAt(45, 33)));
    EXPECT_EQ(app::GetStatValue(scene.Game.Club(), "ground_built"), 0)
        << "a tile that came back is not built anew";

    scene.Press("Building/Tools/Buttons/Remove");
    scene.Hand.Down(scene.PixelOf(41, 29));
    scene.Hand.MoveBy(scene.PixelOf(41, 37) - scene.PixelOf(41, 29), 6);
    EXPECT_TRUE(scene.HasMarks());
    // The system ends the touch in the middle of the stroke: the choice is dropped, the tool ends
    // and the tiles stay.
    scene.Hand.Up(engine::TouchPhase::Canceled);
    EXPECT_FALSE(scene.HasMarks());
    EXPECT_FALSE(scene.Panel("RemoveBar").IsActive());
    EXPECT_TRUE(scene.Input().IsDefaultInputMode());
    EXPECT_TRUE(scene.At(41, 29));
    scene.Game.ExpectSameOnServer();
}

TEST(GroundsScene, AfterRandomEditsTheGroundIsAsIfItWereDrawnAtOnce)
{
    Scene scene;
    GroundsTools::GrantStock(200);
    // A fixed seed repeats the same edits, so a failure can be reproduced.
    std::mt19937 random(4);
    for (int edit = 0; edit < 300; ++edit) {
        const int x = static_cast<int>(random() % 60);
        // The land reaches from 16 to 59 in this direction and from 0 to 59 in the other.
        const int y = 16 + static_cast<int>(random() % 44);
        const engine::Handle<world::GameEntity> there = scene.At(x, y);
        // On a free cell each fourth edit starts placing a flower bed; the others lay a tile,
        // paving for odd numbers and gravel for even ones.
        if (!there && edit % 4 == 0) {
            GroundsTools::StartPlacing("flower_bed", CellAt(x, y));
        } else if (!there) {
            GroundsTools::LayTile(edit % 2 ? "paving" : "path_gravel", CellAt(x, y));
        } else if (edit % 3 == 0) {
            there->GetModule<park::IGameEntityDataProvider>()->CommitEntityRemoval();
        } else {
            there->GetModule<park::EntityPlacementModule>()->StartPlacementMode();
            // The exchanged coordinates give a second place without another random number. Where x
            // is below 16 it lies outside the land, so refused moves occur as well.
            scene.Input().InjectClicked(CellAt(y, x));
        }
        // After odd edits a frame runs before the mode is stopped; after even ones none does, so
        // several changes can meet in one redraw.
        scene.Game.Frames(edit % 2);
        // Each seventh edit is cancelled. The call is also made when the edit has started no mode.
        scene.Input().StopInputMode(edit % 7 ? world::InputModeStop::Commit : world::InputModeStop::Cancel);
    }
    scene.Game.Frames(1);
    scene.Look("random");
    const auto edited = MeshesOf(scene.Ground());
    // Makes sure that the comparison below has enough to compare.
    EXPECT_GT(edited.size(), 30U);

    for (const engine::MeshRenderer* const part :
        scene.Ground().GetObject().GetAllBelow<engine::MeshRenderer>()) {
        // The centre of a part must belong to the chunk under whose object it hangs.
        const glm::vec3 middle = part->Bounds().Centre();
        EXPECT_EQ(scene.Ground()
                      .FindChunkFor(static_cast<int>(middle.x), static_cast<int>(middle.z))
                      ->SceneObject.Get(),
            part->GetObject().Parent())
            << part->GetObject().Path() << " lies outside its chunk";
    }

    // Hands the ground the same entities at once; the result must equal what grew edit by edit.
    scene.Ground().ShowOnly(scene.Entities().GetEntities());
    scene.Game.Frames(1);
    EXPECT_TRUE(MeshesOf(scene.Ground()) == edited);
    scene.Game.ExpectSameOnServer();
}

TEST(GroundsScene, TheGroundIsDrawnAgainAfterAVisitToAFriend)
{
    Scene scene;
    const auto own = MeshesOf(scene.Ground());
    const auto instances = scene.Game.Get<park::IInstanceManager>();
    // Waits a second first, since the switch may not have begun yet. Then it waits for the end of
    // the switch and a little longer for the drawing.
    const auto arrive = [&] {
        scene.Wait(1);
        scene.Game.RunUntil([&] { return !instances->Switching(); });
        scene.Wait(0.2);
    };
    scene.StartMoving(17, 25);
    // The move is not confirmed, so the journey has to drop it and the tile must lie at its old
    // place afterwards.
    scene.Input().InjectClicked(CellAt(4, 40));
    scene.Game.Save();
    scene.Game.Get<core::IMessageBus>()->Publish(core::SwitchToFriendParkMessage{&scene, "somebody"});
    EXPECT_TRUE(scene.Input().IsDefaultInputMode());
    arrive();
    EXPECT_FALSE(instances->IsOwn());
    scene.Game.Get<core::IMessageBus>()->Publish(core::SwitchToOwnParkMessage{&scene});
    arrive();
    EXPECT_TRUE(MeshesOf(scene.Ground()) == own);
    // The objects need their models again too, not just the ground.
    EXPECT_TRUE(park_view::ModelOf(*scene.At(24, 48)));
}

TEST(GroundsScene, AStoredObjectOfAnUnknownKindIsLeftOut)
{
    size_t standing = 0;
    {
        test::Builder builder;
        standing = Standing(builder.Entities()).size();
        // Gives a stored decoration an id without a template. The block then ends this game, so
        // the next one has to load it.
        builder.Game.Arrange(
            [](model::Club& club) { club.User->Decorations.at(1)->decoration_id = "statue"; });
    }
    test::Builder again;
    // Just the unknown object is missing; the loading goes on with the others.
    EXPECT_EQ(Standing(again.Entities()).size(), standing - 1);
}

}
}
