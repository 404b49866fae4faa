#include "Listener.h"

#include "core/Localization.h"
#include "engine/canvas/Control.h"
#include "feedback/hints/HintViewModel.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

struct Hints : testing::Test {
    void Show(HintConfig config) { player.Publish(ShowHintMessage{this, std::move(config)}); }
    void Hide(const std::string& type) { player.Publish(HideHintMessage{this, type}); }
    std::string Said() const
    {
        return hint.IsActive() ? hint.FindChild("Bubble/Text")->Get<engine::Label>()->Text() : "";
    }

    test::Listener player;
    engine::Object& hint = player.InScene("UI/Advisor/Panel/Hint");
};

TEST_F(Hints, ANewOneReplacesTheOldWhoseHideAndTimerLeaveItAlone)
{
    Show({.HintType = "old", .Text = "Old", .LifeTime = 1});
    Show({.HintType = "new", .Text = "New", .LifeTime = 2.5f});
    Hide("old");
    player.Wait(2.3);
    EXPECT_EQ(Said(), "New");
    std::string hidden;
    player.Hear<HideHintMessage>([&](auto& message) { hidden += message.HintType; });
    player.Wait(0.4);
    EXPECT_EQ(Said(), "");
    EXPECT_EQ(hidden, "new");
}

TEST_F(Hints, OneWaitsForTheLoadingScreenUnlessItIsHiddenMeanwhile)
{
    for (const bool isHidden : {true, false}) {
        player.Publish(ui::ShowLoadingScreenMessage{this});
        Show({"early", "Early"});
        player.Wait(0.2);
        EXPECT_EQ(Said(), "");
        if (isHidden)
            Hide("early");
        player.Publish(ui::HideLoadingScreenMessage{this});
        player.Wait(0.2);
        EXPECT_EQ(Said(), isHidden ? "" : "Early");
    }
}

TEST_F(Hints, TheBubbleShrinksAtAPressAndMakesRoomForButtonsOnce)
{
    Show({.HintType = "a", .Text = "A", .ShowMenuButtons = true});
    Show({.HintType = "b", .Text = "B", .ShowMenuButtons = true});
    EXPECT_FLOAT_EQ(engine::Rect::Of(hint).Position().y, -100);
    Show({"c", "C"});
    EXPECT_FLOAT_EQ(engine::Rect::Of(hint).Position().y, 0);
    player.Wait(0.4);
    player.Hand.Click(*hint.FindChild("Bubble"));
    EXPECT_EQ(Said(), "...");
    player.Hand.Click(*hint.FindChild("Bubble"));
    EXPECT_EQ(Said(), "C");
}

TEST_F(Hints, TheShopAndTheWarehouseHaveTheirsUntilTheyAreLeft)
{
    player.Click("Club/Shop");
    EXPECT_EQ(Said(), core::Loca::Get("hint_shop"));
    player.Look("hint_shop");
    player.Click("Body/Entrance/Stores/Warehouse");
    EXPECT_EQ(Said(), core::Loca::Get("hint_warehouse"));
    player.Look("hint_warehouse");
    player.Click("Header/Back");
    player.Click("Body/Entrance/Departments/#1");
    player.Look("hint_shelves");
    player.Hand.Hover(test::Hand::MiddleOf(player.At("Body/Shelves/Goods")));
    player.Hand.Wheel(-200);
    player.Wait(1);
    const float bubbleTop = engine::Rect::Of(hint).ToScreen({0, 1}).y;
    for (const engine::Button* const button : player.At("Body/Shelves").GetAllBelow<engine::Button>())
        EXPECT_LT(button->Rect().ToScreen({0, 0}).y, bubbleTop);
    player.Click("Header/Back");
    player.Click("Header/Back");
    EXPECT_EQ(Said(), "");
}

}
}
