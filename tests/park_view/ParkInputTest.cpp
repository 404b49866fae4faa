#include "engine/draw/MeshRenderer.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match_flow/MatchByHand.h"
#include "park/entities/GameObjectDefinition.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/camera/ParkInputComponent.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/PreviewMessages.h"
#include "ui/over_world/WorldGUIUtils.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <gtest/gtest.h>

namespace park_view {
namespace {

// A thing on the pitch by which a footballer can be taken hold of.
struct Handlebar final : engine::Component, world::IClickableSceneObject, IDragableEntityProvider {
    void OnClicked(world::Cell) override { }
    void OnPointerEnter() override { Log += "enter "; }
    void OnPointerExit() override { Log += "exit "; }
    bool OnDrag(glm::vec3) override { return false; }
    engine::Handle<world::GameEntity> Owner() const override { return Entity; }

    engine::Handle<world::GameEntity> Entity;
    std::string Log;

    static const engine::Table kTable;
};

const engine::Table Handlebar::kTable = engine::Describe<Handlebar, engine::Component>("Handlebar");

class ParkInput : public testing::Test, public test::MatchByHand {
protected:
    ParkInput() { Start(); }

    ParkInputComponent& Input = *ParkInputComponent::Instance;
};

TEST_F(ParkInput, AThingHearsThePointerComeAndGoAndStandsForAnEntity)
{
    Handlebar& bar = Add("Bar at=\"52 1 55\" + BoxCollider").AddComponent<Handlebar>();
    bar.Entity = Own(2).Owner();
    Hand.Hover(Pixels({52, 55}, 1));
    Frames(3);
    EXPECT_EQ(bar.Log, "enter ");
    Hand.Down(Pixels({52, 55}, 1));
    Hand.MoveBy({-200, 0}, 3);
    Hand.Up();
    EXPECT_EQ(bar.Log, "enter exit ");
    EXPECT_EQ(PlanOf(Own(2)), "run");

    Get<core::IMessageBus>()->Publish(HideAllArrowsMessage{this});
    engine::Mesh marks;
    Runtime.FindObject("Marks")->Get<engine::ShapeRenderer>()->Shape(ui::WorldGUIUtils::MainCamera(), marks);
    EXPECT_TRUE(marks.Indices.empty());
}

TEST_F(ParkInput, ATimedLongPressBeginsAPlanThatCanBeAimedWithoutAMove)
{
    Hand.Down(Pixels(PlaceOf(Own(2)), 1));
    Input.UpdateHoldDownEntity(0.15f);
    EXPECT_FALSE(Own(2).Selected());
    Input.UpdateHoldDownEntity(0.1f);
    EXPECT_TRUE(Own(2).Selected());

    Input.OnDoubleClick();
    Frames(2);
    EXPECT_FALSE(Runtime.FindObject("Ghost"));
    Input.ForceCurrentCellUpdate();
    Frames(2);
    EXPECT_TRUE(Runtime.FindObject("Ghost"));
    Hand.Up();
    EXPECT_EQ(PlanOf(Own(2)), "run"); // The release is no tap, which would take it back.
}

TEST_F(ParkInput, AfterASnapshotADragOfTheViewDoesNotMakeUpForAZoom)
{
    Hand.Down(Pixels({53, 56}));
    Hand.MoveBy({-30, 0}, 2);
    Get<core::IMessageBus>()->Publish(ZoomCameraMessage{this, ZoomType::FIXED, 1.5f});
    Input.SnapshotPosition();
    const glm::vec3 middle = CameraComponent::Instance->GetCurrentWorldViewPosition();
    Hand.MoveBy({-1, 0});
    EXPECT_LT(glm::distance(CameraComponent::Instance->GetCurrentWorldViewPosition(), middle), 0.1f);
}

TEST_F(ParkInput, AComponentOfAnUnknownTypeGetsNoModel)
{
    world::GameEntity& goal = *Match->GetGoalForTeam(Match->UserTeam()).Owner();
    for (const std::string type : {"hologram", "object"}) {
        goal.GetModule<park::GameObjectDefinition>()->Components.at(0).type = type;
        Get<core::IMessageBus>()->Publish(world::EntityStateChangedMessage{this, &goal});
        EXPECT_EQ(static_cast<bool>(ModelOf(goal)), type == "object");
    }
}

}
}
