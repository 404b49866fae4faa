#include "app/settings/NotificationFilterToggle.h"
#include "club/look/AvatarView.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Toggle.h"
#include "feedback/popups/PopupDisplayViewModel.h"
#include "support/Game.h"
#include "support/Hand.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

class PopupSamples : public testing::Test {
protected:
    void Load(const std::string& name, double thenWait = 1)
    {
        program.Runtime.LoadScene(*engine::Prefab::Load("scenes/popups/" + name), "Sample");
        hand.Wait(thenWait);
    }
    std::string LastLogged() const { return program.Log.Entries().back().Text; }

    test::Program program;
    test::Hand hand{program};
};

TEST_F(PopupSamples, AFigureTakesThePlaceOfTheIcon)
{
    Load("figure");
    EXPECT_TRUE(program.Runtime.FindFirst<club::AvatarView>());
    EXPECT_FALSE(program.Runtime.FindObject("IconContainer"));
}

TEST_F(PopupSamples, TheTextFieldHasTheKeysAndAButtonReadsIt)
{
    Load("input");
    engine::Input::Current().Typed = "North Stand";
    hand.Hover({0, 0});
    hand.Click(*program.Runtime.FindObject("Primary"));
    EXPECT_EQ(LastLogged(), "The text is North Stand");
}

TEST_F(PopupSamples, APriceButtonHandsOnItsPriceOnceTheButtonsAreShown)
{
    Load("price", 0.3);
    EXPECT_FALSE(program.Runtime.FindObject("Buttons"));
    hand.Wait(1);
    hand.Click(*program.Runtime.FindObject("Standard"));
    EXPECT_EQ(LastLogged(), "The price is 12");
}

TEST_F(PopupSamples, EachValueHasItsOneIcon)
{
    Load("values");
    std::string icons;
    for (const auto* const row : program.Runtime.Root().GetAllBelow<PopupDisplayViewModel>()) {
        for (const engine::Image* const icon : row->GetObject().GetAllBelow<engine::Image>())
            icons += icon->GetObject().Name + " ";
    }
    EXPECT_EQ(icons, "Money Premium Xp Breeding ");
    EXPECT_FALSE(program.Runtime.FindFirst<app::NotificationFilterToggle>()->IsActive());
}

TEST(NotificationFilterToggle, IsOffWhileTheSettingsFilterItsKind)
{
    test::LocalGame game;
    game.Arrange([](model::Club& club) {
        club.User->Settings->PopupNotificationFilterLevel = app::NotificationFilter::NewVisitor;
    });
    EXPECT_FALSE(game.Add("Box + Toggle IsOn=true + NotificationFilterToggle Filter=NewVisitor")
                     .Get<engine::Toggle>()
                     ->IsOn());
    EXPECT_TRUE(
        game.Add("Box + Toggle + NotificationFilterToggle Filter=None").Get<engine::Toggle>()->IsOn());
}

}
}
