#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Pointers.h"
#include "match_flow/MatchByHand.h"
#include "park/entities/PinModule.h"
#include "park_view/entities/EntityInteractionModule.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "park_view/marks/HighlightMessages.h"
#include "ui/drag/DragDropManager.h"
#include "world/GameEntity.h"

#include <gtest/gtest.h>

#include <memory>

namespace park_view {
namespace {

struct ButtonThatCountsDown final : world::IGameEntityModule, IContextMenuButtonProvider {
    std::vector<ContextMenuButtonConfig> GetButtonConfig() override
    {
        return {{.Label = "Ready", .RemainingSeconds = 2, .Priority = -1}};
    }
};

struct TakerOfNumbers final : world::IGameEntityModule, IEntityDropHandler, IEntityDragOverHandler {
    bool MayDrop(const std::any& item) const override { return item.type() == typeid(int); }
    void HandleDrop(const std::any&) override { Log += "drop "; }
    void HandleDragOver(const std::any&) override { Log += "over "; }

    std::string Log;
};

class MarksAboveFootballers : public testing::Test, public test::MatchByHand {
protected:
    void OpenMenu(Footballer& footballer)
    {
        Get<core::IMessageBus>()->Publish(
            ShowContextMenuMessage{this, "PlayerContextMenu", footballer.Owner()});
        Hand.Wait(0.3);
    }

    std::vector<engine::Control*> Buttons()
    {
        return Runtime.FindObject("Menus")->GetAllBelow<engine::Control>();
    }
};

TEST_F(MarksAboveFootballers, AButtonOfAFootballersMenuAndATapPlanAPass)
{
    Start();
    Footballer& holder = Own(4);
    GiveBall(holder, {42, 40});
    OpenMenu(holder);
    Picture("menu");
    EXPECT_TRUE(holder.Selected());
    Hand.Click(Buttons().at(1)->GetObject());
    EXPECT_TRUE(Buttons().empty());
    Tap(PointerFor({46, 44}));
    EXPECT_EQ(PlanOf(holder), "pass");
}

TEST_F(MarksAboveFootballers, AFootballerHearsOfADragOverHimAndTakesItsItemOnce)
{
    Start();
    const auto taker = engine::MakeRef<TakerOfNumbers>();
    Own(2).Owner()->AddModule(taker);
    const engine::Subscription refusal = Get<core::IMessageBus>()->Subscribe<ui::NoDropTargetFoundMessage>(
        [&](auto&) { taker->Log += "refused "; });
    ui::DragDropManager& drags = *Get<ui::DragDropManager>();
    for (const float aside : {0.f, 4.f}) {
        Hand.Down({640, 690});
        ASSERT_TRUE(drags.DoDragDrop(7, engine::Sprite::Load("icon_team"), {}, ui::DragCursorType::Default));
        engine::Pointers::HandOver(*engine::Pointers::Current().FindDown(0), drags.GetObject());
        Hand.MoveBy(Pixels(PlaceOf(Own(2)) + glm::vec2(0, aside), 1) - glm::vec2(640, 690));
        Picture(aside == 0 ? "drag_over" : "drag_beside");
        EXPECT_EQ(drags.Cursor()->Highlight->IsActive(), aside == 0);
        Hand.Up();
    }
    EXPECT_EQ(taker->Log, "over drop refused ");
}

TEST_F(MarksAboveFootballers, AButtonStopsCountingAtZero)
{
    Start();
    Own(4).Owner()->AddModule(engine::MakeRef<ButtonThatCountsDown>());
    OpenMenu(Own(4));
    const engine::Label& text = *Buttons().at(0)->GetObject().GetBelow<engine::Label>();
    EXPECT_NE(text.Text(), "Ready");
    Hand.Wait(3);
    EXPECT_EQ(text.Text(), "Ready");
}

TEST_F(MarksAboveFootballers, TextsProgressAndArrowsFollowWhatTheyAreGiven)
{
    Start();
    Hand.Wait(2); // The triangles of the turn's start go.
    const auto count = std::make_shared<int>(1);
    const auto words = engine::MakeRef<PinConfig>("words", PinBaseType::RaisingPin);
    words->Data = PinInfo([count] { return std::to_string(*count); });
    Own(1).Owner()->GetModule<park::PinModule>()->ShowPin(words);
    const auto progress = engine::MakeRef<PinConfig>("progress", PinBaseType::ProgressPin);
    progress->Data = engine::MakeRef<PinProgressData>(PinProgressData{1, 3});
    Own(2).Owner()->GetModule<park::PinModule>()->ShowPin(progress);
    Get<core::IMessageBus>()->Publish(
        ShowEntityHighlightArrowsMessage{this, {Own(4).Owner()}, {}, {Own(5).Owner()}});
    Hand.Wait(0.3);
    Picture("marks");
    const engine::Object& pins = *Runtime.FindObject("Pins");
    EXPECT_EQ(pins.FindChild("Highlights")->GetAllBelow<engine::Graphic>().size(), 2u);

    *count = 2;
    Get<core::IMessageBus>()->Publish(ShowEntityHighlightArrowsMessage{this});
    Frames(2);
    EXPECT_EQ(pins.FindChild("Normal/RaisingPin")->GetBelow<engine::Label>()->Text(), "2");
    EXPECT_TRUE(pins.FindChild("Highlights")->GetAllBelow<engine::Graphic>().empty());
}

}
}
