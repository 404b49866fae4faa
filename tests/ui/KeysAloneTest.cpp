/*
 * Drives a whole local game with simulated keys, and now and then a click, and checks where the
 * mark stands and what Return sets off. The hand sends the input and lets time pass, while the
 * fixture's helpers look up the current window, popup or mark anew at each call, because these
 * change during a test. The last test is about layout instead and checks how texts are stacked on
 * the screen.
 */
#include "core/Localization.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Pointers.h"
#include "feedback/popups/PopupManager.h"
#include "support/Clubs.h"
#include "support/Game.h"
#include "support/Hand.h"
#include "ui/Destinations.h"
#include "ui/lists/SwipeList.h"
#include "ui/text/FadingText.h"

#include <gtest/gtest.h>

#include <set>

namespace ui {
namespace {

using engine::Key;
using engine::Object;

class KeysAlone : public testing::Test {
protected:
    KeysAlone() { Hand.Wait(1.5); }

    // Lets half a second pass so that a window or popup can come or go before the next check.
    // Tests call Hand.Press directly where they step quickly or wait for a condition themselves.
    void Press(Key key)
    {
        Hand.Press(key);
        Hand.Wait(0.5);
    }
    // value() throws when no window is current. Fetch the reference again after a key that
    // navigates, as it belongs to the window of that moment.
    Object& Window() { return Game.Get<INavigator>()->CurrentNavigate().value().WindowInstance->GetObject(); }
    feedback::BaseNotification* Popup() { return Game.Runtime.FindFirst<feedback::BaseNotification>(); }
    static std::string MarkedText() { return test::Hand::Marked()->GetBelow<engine::Label>()->Text(); }

    // Must stay above Hand, which is built from it: members are initialised in order of
    // declaration.
    test::LocalGame Game;
    test::Hand Hand{Game};
};

TEST_F(KeysAlone, TabReachesEveryButtonOfTheMainScreenAndNoneBehindAWindow)
{
    // Tabs until a mark turns up that is already in the set, when insert() reports false, so the
    // length of the round need not be known.
    const auto round = [&] {
        std::set<Object*> marked;
        do
            Hand.Press(Key::Tab);
        while (marked.insert(Hand.Marked()).second);
        return marked;
    };
    const std::set<Object*> onMainScreen = round();
    for (const char* const part : {"MainWindow", "Sidebar", "Balance"}) {
        for (const engine::Button* const button :
            Game.Runtime.FindObject(part)->GetAllBelow<engine::Button>())
            EXPECT_TRUE(onMainScreen.contains(&button->GetObject())) << button->GetObject().Path();
    }
    Hand.TabTo(*Window().FindChild("Club/Management"));
    Press(Key::Return);
    for (const Object* const marked : round())
        EXPECT_EQ(marked->Path().find("Sidebar"), std::string::npos);
}

TEST_F(KeysAlone, AListIsWalkedAndTheWayBackFindsTheMarkAgain)
{
    Object& tile = *Window().FindChild("Club/Team");
    Hand.TabTo(tile);
    Press(Key::Return);
    ASSERT_EQ(Window().Name, "TeamWindow");
    SwipeListConfig& squad = *Window().GetBelow<SwipeListConfig>();
    Hand.TabTo(*squad.Rows<Object>().front()->FindChild("Card"));
    // The first row is marked already, so Count() - 1 steps lead to the last one.
    for (int i = 1; i < squad.Count(); ++i)
        Hand.Press(Key::Right);
    EXPECT_EQ(Hand.Marked(), squad.Rows<Object>().back()->FindChild("Extend"));
    EXPECT_TRUE(engine::Pointers::Current().CanBeHit(*Hand.Marked()));

    Hand.TabTo(*Window().FindChild("Header/Back"));
    Press(Key::Return);
    // Compares addresses, so the tile must be the same object as before the team window was
    // opened.
    EXPECT_EQ(Hand.Marked(), &tile);
}

TEST_F(KeysAlone, ReturnPressesTheMarkedButtonOfAPopupAndQuittingIsNotTheOne)
{
    Press(Key::Back);
    ASSERT_TRUE(Popup());
    EXPECT_EQ(MarkedText(), core::Loca::Get("alert_button_no"));
    Press(Key::Return);
    EXPECT_FALSE(Popup() || Game.Runtime.IsQuitting());

    Press(Key::Back);
    Press(Key::Left);
    EXPECT_EQ(MarkedText(), core::Loca::Get("alert_button_yes"));
    Hand.Press(Key::Return);
    Game.RunUntil([this] { return Game.Runtime.IsQuitting(); });
}

TEST_F(KeysAlone, ReturnCollectsARewardThatHasBeenClicked)
{
    Game.Arrange(test::RaiseLevel);
    Game.RunUntil([this] { return Popup(); });
    Hand.Wait(1);
    ASSERT_EQ(Popup()->PopupType(), "LevelUpNotification");
    Hand.Click(*Popup()->GetObject().FindChild("Body/Rewards/Cards/Window"));
    Press(Key::Return);
    EXPECT_FALSE(Popup());
}

TEST_F(KeysAlone, TheMarkGoesOnIntoADepartmentOfTheShopAndIntoAPack)
{
    OpenWindow(*Game.Get<core::IMessageBus>(), "ShopWindow");
    Hand.Wait(0.5);
    Hand.TabTo(Window().FindChild("Body/Entrance/Departments")->GetBelow<engine::Button>()->GetObject());
    Press(Key::Return);
    ASSERT_TRUE(Hand.Marked());
    EXPECT_EQ(Hand.Marked()->Parent(), Window().GetBelow<SwipeListConfig>()->Rows<Object>().front());

    OpenWindow(*Game.Get<core::IMessageBus>(), "BoosterWindow");
    Hand.Wait(0.5);
    // Without a TabTo before it, this Return works only if the window has placed the mark by
    // itself.
    Press(Key::Return);
    Hand.Wait(1.5);
    ASSERT_EQ(Window().Name, "BoosterGameWindow");
    Press(Key::Return);
    EXPECT_TRUE(Window().FindChild("Table")->IsActive());
}

TEST_F(KeysAlone, PopupComesAndGoesWhileTimeStandsStill)
{
    // With game time halted, the popup's fade and its answer to Return can't depend on scaled
    // time.
    Game.Runtime.SetTimeScale(0);
    bool isAgreed = false;
    Game.Get<core::IMessageBus>()->Publish(
        feedback::ShowTextMessageYesNo(this, "Go on?", "Break", "", [&](auto&) { isAgreed = true; }));
    Hand.Wait(0.5);
    EXPECT_EQ(Popup()->GetObject().Get<engine::Group>()->Alpha(), 1);
    Press(Key::Return);
    EXPECT_TRUE(isAgreed);
    EXPECT_FALSE(Popup());
}

TEST_F(KeysAlone, TextsStandBelowEachOtherAndBelowTheMoney)
{
    for (const char* const id : {"weak", "away"})
        Game.Get<core::IMessageBus>()->Publish(
            ShowNonFadingTextMessage{this, id, id, FadingTextSortLayer::Overlay});
    for (const char* const text : {"2", "1"})
        Game.Get<core::IMessageBus>()->Publish(
            ShowFadingTextMessage{this, text, 1, 1, FadingTextSortLayer::Overlay});
    Hand.Wait(0.1);
    float bottom = 80;
    // Screen y grows downwards, so {0, 1} is a plate's upper corner and {0, 0} its lower one. Each
    // plate must start below the end of the one before.
    for (const auto& text : Game.Runtime.FindObject("Advisor")->FindChild("../Texts")->Children()) {
        const engine::Rect& plate = engine::Rect::Of(*text->FindChild("Plate"));
        EXPECT_GT(plate.ToScreen({0, 1}).y, bottom);
        bottom = plate.ToScreen({0, 0}).y;
    }
    // Without texts the loop would leave 80 here, so this also proves that some were shown.
    EXPECT_GT(bottom, 360);
}

}
}
