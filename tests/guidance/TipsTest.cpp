#include "Listener.h"

#include "core/Localization.h"
#include "guidance/tips/TipManager.h"
#include "guidance/tips/TipPages.h"
#include "guidance/tips/TipWindowAction.h"
#include "ui/Destinations.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

#include <set>

namespace guidance {
namespace {

using core::Loca;
using engine::Key;

struct Tips : testing::Test {
    void Show(const std::string& id)
    {
        player.Publish(ShowTipMessage{this, id});
        player.Wait(0.5);
    }
    void Press(Key key)
    {
        player.Hand.Press(key);
        player.Wait(0.6);
    }
    std::string Page() const { return player.Find("Position")->Get<engine::Label>()->Text(); }

    test::Listener player;
    core::Service<ITipManager> tips = player.Game.Get<ITipManager>();
};

TEST_F(Tips, APictureTipIsTurnedBySwipeAndArrowAndClosesOnlyOnItsLastPage)
{
    Show("tip_stamina");
    EXPECT_NE(player.Find("Plate"), nullptr);
    player.Look("tip_1");
    player.Hand.Down(test::Hand::MiddleOf(*player.Find("List")));
    player.Hand.MoveBy({-200, 0}, 4);
    player.Hand.Up();
    Press(Key::Back);
    EXPECT_EQ(Page(), "2 / 3");
    EXPECT_EQ(player.Find("Close"), nullptr);
    player.ClickWhenShown("Next");
    EXPECT_NE(player.Find("Close"), nullptr);
    player.ClickWhenShown("Previous");
    EXPECT_EQ(player.Find("Close"), nullptr);
    player.ClickWhenShown("Next");
    EXPECT_FALSE(tips->UserKnowsTip("tip_stamina"));
    player.ClickWhenShown("Close");
    player.Wait(0.5);
    EXPECT_EQ(player.Popup(), nullptr);
    EXPECT_TRUE(tips->UserKnowsTip("tip_stamina"));
    player.Game.ExpectSameOnServer();
}

TEST_F(Tips, ReturnAloneLeadsThroughSeveralThatWait)
{
    for (const char* const id :
        {"tip_planning", "tip_unknown", "tip_league_run", "tip_league_run", "tip_stamina"})
        Show(id);
    for (int page = 0; page < 3; ++page)
        Press(Key::Return);
    EXPECT_EQ(player.Find("Plate"), nullptr);
    EXPECT_EQ(player.Find("Pager"), nullptr);
    player.Look("tip_text");
    Press(Key::Return);
    EXPECT_EQ(Page(), "1 / 3");
    for (int page = 0; page < 3; ++page)
        Press(Key::Return);
    EXPECT_EQ(player.Popup(), nullptr);
    tips->TipRead(*tips->GetTip("tip_planning"));
    EXPECT_EQ(tips->KnownTips(), std::vector<std::string>({"tip_planning", "tip_league_run", "tip_stamina"}));
}

TEST_F(Tips, TheWindowLeadsFromSubjectsToTitlesToATipAndBack)
{
    player.Open("InfoWindow");
    player.Look("tips_info");
    player.Click("Body/Content/Tips");
    EXPECT_EQ(player.TextAt("Body/Categories/Hint/Bubble/Text"), Loca::Get("hint_window_hint"));
    EXPECT_THROW(player.At("Body/Categories/Subjects/#10"), engine::Error);
    player.Look("tips_start");
    player.Click("Body/Categories/Subjects/#0");
    player.Click("Body/Categories/Subjects/#7");
    EXPECT_EQ(player.Find("Hint"), nullptr);
    player.Look("tips");
    player.Click("Body/Categories/Titles/Tips/Window/Content/#1");
    EXPECT_EQ(player.TextAt("Body/Detail/Panel/Name"), Loca::Get("tips_tip_contracts_name"));
    player.Look("tips_text");
    player.Click("Header/Back");
    player.Click("Body/Categories/Subjects/#7");
    EXPECT_EQ(player.Find("Titles"), nullptr);
    EXPECT_NE(player.Find("Hint"), nullptr);
    player.Click("Header/Back");
    EXPECT_EQ(player.Window(), "InfoWindow");
}

TEST_F(Tips, TheWindowCanBeUsedWithTheKeysAlone)
{
    player.Open("TipWindow");
    player.Hand.TabTo(player.At("Body/Categories/Subjects/#0"));
    Press(Key::Return);
    engine::Object& title = player.At("Body/Categories/Titles/Tips/Window/Content/#0");
    player.Hand.TabTo(title);
    Press(Key::Return);
    Press(Key::Return);
    EXPECT_EQ(Page(), "2 / 3");
    player.Look("tips_picture");
    Press(Key::Back);
    EXPECT_EQ(player.Hand.Marked(), &title);
    Press(Key::Back);
    EXPECT_EQ(player.Window(), "MainWindow");
}

TEST_F(Tips, TheWindowOpensAtTheTipThatIsAskedFor)
{
    const auto action = engine::MakeRef<TipWindowAction>();
    action->TipId = "tip_keys";
    ui::OpenWindow(*player.Game.Get<core::IMessageBus>(), "TipWindow", action);
    player.Wait(0.5);
    EXPECT_EQ(player.Find("Description")->Get<engine::Label>()->Text(), Loca::Get("tip_keys_1_description"));
}

TEST_F(Tips, APanelOfItsOwnHasItsCrossOnTheLastPageToo)
{
    const auto prefab = engine::Prefab::Parse(R"(
Panel + TipPopUp Pages=Pages CloseButton=Close
    Pages < styles/TipPages
    Close
)");
    engine::Object& panel = engine::Instantiate(*prefab, player.InScene("UI/Texts"));
    panel.GetBelow<TipPages>()->Show(*tips->GetTip("tip_planning"));
    for (int page = 1; page <= 3; ++page) {
        player.Wait(0.5);
        EXPECT_EQ(panel.FindChild("Close")->IsActive(), page == 3);
        player.Hand.Click(*panel.FindChild("Pages/Pager/Next"));
    }
}

TEST_F(Tips, PressesOnTheLoadingScreenGoRoundAllItsTips)
{
    player.Publish(ui::ShowLoadingScreenMessage{this});
    player.Wait(1);
    player.Look("loading");
    engine::Object& plate = player.InScene("UI/Loading/Content/Tips/Plate");
    const auto inSight = [&] {
        for (const engine::Label* const label : plate.GetAllBelow<engine::Label>()) {
            if (std::abs(label->Rect().ToScreen().x - test::Hand::MiddleOf(plate).x) < 50)
                return label->Text();
        }
        return std::string();
    };
    std::set<std::string> read;
    for (int press = 0; press < 22; ++press) {
        read.insert(inSight());
        player.Hand.Click(plate);
        player.Game.Frames(5, 0.25);
    }
    EXPECT_EQ(read.size(), 21U);
    EXPECT_TRUE(read.contains(Loca::Get("loading_tip_021")));
}

TEST_F(Tips, TheHandsThatAreSwitchedOnAreRemembered)
{
    const auto hands = player.Game.Get<ITutorialHandActivityProvider>();
    player.Publish(ShowTutorialMenuHandMessage{this, "packs", true});
    player.Publish(ShowTutorialMenuHandMessage{this, "team", true});
    player.Publish(ShowTutorialMenuHandMessage{this, "team", true});
    player.Publish(ShowTutorialMenuHandMessage{this, "team", false});
    EXPECT_TRUE(hands->IsHandActive("packs"));
    EXPECT_FALSE(hands->IsHandActive("team"));
}

}
}
