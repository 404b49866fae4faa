/*
 * Plays the rating popup through a whole game and checks when it may appear, how its stars light
 * up, which page it opens and what ends the asking. The fixture pairs a Browser, which collects
 * the opened addresses, with a Visitor, which clicks through the game. NamePages has to run before
 * a popup can be expected, since Show opens nothing while the pages are unknown.
 */
#include "app/ServiceConfig.h"
#include "app/settings/PublisherPages.h"
#include "comeback/rating/RatingManager.h"
#include "engine/canvas/Image.h"
#include "feedback/popups/BaseNotification.h"
#include "model/app/LevelChanges.h"
#include "support/Browser.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace comeback {
namespace {

const std::string kStars = "Body/Panel/More/Stars/";
const std::string kStore = "https://store.example/touchline", kFeedback = "https://club.example/feedback";

struct Rating : testing::Test {
    void NamePages()
    {
        // The spaces around the feedback address are deliberate: the browser is later expected to
        // get it without them.
        Visitor.Game.Get<app::PublisherPages>()->Configure(app::ServiceConfig("<config><publisher><store>"
            + kStore + "</store><feedback> " + kFeedback + " </feedback></publisher></config>"));
    }

    // True if any popup is up after the wait, whichever kind it is.
    bool Ask()
    {
        Visitor.Game.Get<IRatingManager>()->Show();
        Visitor.Wait(0.6);
        return Visitor.Popup();
    }

    // Compares sprites by identity, so it relies on Load giving the same sprite for the same name.
    int LitStars()
    {
        int lit = 0;
        for (int star = 0; star < 5; ++star)
            lit += Visitor.At(kStars + "#" + std::to_string(star) + "/Icon").Get<engine::Image>()->Sprite()
                == engine::Sprite::Load("icon_star");
        return lit;
    }

    test::Browser Browser;
    test::Visitor Visitor;
};

TEST_F(Rating, FewStarsLeadToTheFeedbackAndManyToTheStoreForTheLastTime)
{
    EXPECT_FALSE(Ask()) << "its buttons would lead nowhere";
    NamePages();
    ASSERT_TRUE(Ask());
    EXPECT_FALSE(Visitor.Find("Close") || Visitor.Find("Never"));
    Visitor.Click(kStars + "#2");
    Visitor.Look("rating");
    // Hovering only previews: the fifth star lights all five, and moving away brings back the
    // three that were clicked.
    Visitor.Hand.Hover(test::Hand::MiddleOf(Visitor.At(kStars + "#4")));
    EXPECT_EQ(LitStars(), 5);
    Visitor.Hand.Hover({5, 5});
    EXPECT_EQ(LitStars(), 3);
    Visitor.Click("Body/Panel/Buttons/#1");

    // Three stars led to the feedback page and did not end the asking, so a second popup comes,
    // with no star lit and now with ways to refuse.
    ASSERT_TRUE(Ask());
    EXPECT_EQ(LitStars(), 0);
    EXPECT_TRUE(Visitor.Find("Close") && Visitor.Find("Never"));
    Visitor.Click(kStars + "#3");
    Visitor.Look("rating_again");
    Visitor.Click("Body/Panel/Buttons/#0");
    EXPECT_EQ(Browser.Opened, (std::vector{kFeedback, kStore}));
    // Four stars opened the store, and after that Show stays silent.
    EXPECT_FALSE(Ask());
}

TEST_F(Rating, Level7AsksAndTheSwitchEndsTheAsking)
{
    NamePages();
    Visitor.Game.Arrange([](model::Club& club) {
        // Grants exactly the XP that level 7 needs, so the popup comes from the level change and
        // not from a call of Show.
        app::GrantXp(club, static_cast<int>(app::GetLevelTemplateByLevel(club, 7)->NeededXp));
    });
    Visitor.Wait(1);
    EXPECT_EQ(
        std::ranges::count(Visitor.Game.Popups, "Choose your stars. A page then opens in your browser."), 1);
    Visitor.Game.Get<core::IMessageBus>()->Publish(feedback::CloseCurrentPopupMessage{this, true});

    Visitor.Game.Get<IRatingManager>()->Show();
    // Other popups may be queued in front, so they are closed until the rating with its Never
    // switch is up. That switch is missing on a first asking, which is why the popup had to appear
    // once before.
    Visitor.WaitUntil([&] {
        if (Visitor.Popup() && Visitor.PopupType() != "RatingNotification")
            Visitor.Popup()->Close();
        return Visitor.Find("Never");
    });
    Visitor.ClickWhenShown("Never");
    Visitor.Click("Body/Panel/Close");
    const size_t popups = Visitor.Game.Popups.size();
    Visitor.Game.Get<IRatingManager>()->Show();
    EXPECT_EQ(Visitor.Game.Popups.size(), popups);
    EXPECT_TRUE(Browser.Opened.empty());
}

}
}
