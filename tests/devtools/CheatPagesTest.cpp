#include "app/reminders/PushNotificationsManager.h"
#include "engine/base/Calendar.h"
#include "model/app/VORewardCalendarData.h"
#include "model/economy/BalanceRules.h"
#include "model/park/DebugSkipTimeCommand.h"
#include "model/triggers/VOAction.h"
#include "net/BatchManager.h"
#include "support/Developer.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

#include <map>

namespace devtools {
namespace {

using test::Developer;

class CheatPages : public testing::Test {
protected:
    int Coins() const { return static_cast<int>(BalanceOf(visitor.Game.Club(), economy::Currency::Default)); }

    test::Visitor visitor{test::LocalGame::Run::Development};
    Developer developer{visitor.Game, visitor.Hand};
};

TEST_F(CheatPages, SevenSkippedDaysBringSevenDaysOfTheCalendar)
{
    const std::string field = "time to skip (1 - 1440 minutes): ";
    const auto days = [&] { return visitor.Game.Club().User->RewardCalendar->LoginDays; };
    ASSERT_NE(engine::ToUtc(visitor.Game.Clock.UnixMilliseconds()).Day, 1);
    const int before = days();
    developer.OpenPage("UserInfo");
    developer.Write(field, "soon");
    EXPECT_EQ(Developer::FieldAfter(field), "1");
    developer.Press("Skip time");
    visitor.Game.Save();
    EXPECT_EQ(days(), before);

    developer.Write(field, "99999");
    EXPECT_EQ(Developer::FieldAfter(field), "1440");
    for (int day = 1; day <= 7; ++day) {
        developer.Press("Skip time");
        visitor.Game.Save();
        EXPECT_EQ(days(), before + day);
    }
    visitor.Game.ExpectSameOnServer();
}

TEST(SkipTime, IsRefusedForAnImpossibleSpanAndOnAPlayersServer)
{
    using Run = test::LocalGame::Run;
    for (const auto& [run, spans] : {std::pair{Run::Development, std::vector{"59", "86401", "-600", "null"}},
             {Run::Normal, std::vector{"600"}}}) {
        test::LocalGame game(test::MakePatientTransport, run);
        size_t refused = 0;
        for (const std::string span : spans) {
            game.Get<net::IBatchManager>()->LazyBatch().AddBatchAction(
                {engine::FromJson<net::TransferData>(
                     R"({"command_name": "debugSkipTime", "time_to_skip": )" + span + "}"),
                    {}, [&](auto&) { ++refused; }});
        }
        game.Save();
        EXPECT_EQ(refused, spans.size());
    }
}

TEST_F(CheatPages, AWrongParameterIsNamedAndLeavesTheLastValue)
{
    developer.OpenPage("Actions");
    EXPECT_TRUE(Developer::IsPale("Execute Action"));
    developer.Press("GrantBalanceAction");
    EXPECT_TRUE(Developer::Says("INPUT IS NOT OF TYPE: Currency"));
    EXPECT_FALSE(Developer::Says("INPUT IS NOT OF TYPE: int"));
    developer.Write("currency:", "DEFAULT");
    developer.Write("amount:", "12");
    developer.Write("amount:", "12x");
    EXPECT_TRUE(Developer::Says("INPUT IS NOT OF TYPE: int"));
    const int before = Coins();
    developer.Press("Execute Action");
    EXPECT_EQ(Coins(), before + 12);

    developer.Press("CreateTaskAction");
    developer.Write("task_template_id:", "nothing");
    developer.Press("Execute Action");
    visitor.Look("debug_actions");
    EXPECT_TRUE(Developer::Says("The action failed: "));
    visitor.Game.ExpectSameOnServer();
}

TEST_F(CheatPages, EveryKindOfActionCanBeFilledAndRun)
{
    const std::map<std::string, std::string> texts{{"amount:", "2"}, {"currency:", "Premium"},
        {"product_id:", "product_drink_bronze"}, {"booster_id:", "booster_friend"},
        {"category:", "consumable"}, {"stat:", "Pace"}, {"offer_id:", "offer_care"},
        {"package_id:", "sponsor_large"}, {"visible:", "true"}, {"task_template_id:", "career_1_1"},
        {"featured:", "None"}, {"cutscene_name:", "promotion_cutscene"}};
    developer.OpenPage("Actions");
    const std::vector<std::string> buttons = Developer::Buttons();
    ASSERT_GT(buttons.size(), 30U);
    for (const std::string& kind : std::vector(buttons.begin() + 3, buttons.end() - 1)) {
        developer.Press(kind);
        for (const std::string& label : Developer::Labels()) {
            if (texts.contains(label))
                developer.Write(label, texts.at(label));
        }
        developer.Press("Execute Action");
        EXPECT_FALSE(Developer::Says("The action failed: ")) << kind << ": " << Developer::Labels().back();
    }
    visitor.Game.ExpectSameOnServer();
}

TEST_F(CheatPages, PopupsOnDemandOpenAndGrantNothing)
{
    const int before = Coins();
    for (const auto& [button, popup] : {std::pair{"Show Levelup Popup", "LevelUpNotification"},
             {"Show LoginReward Popup", "LoginRewardNotification"},
             {"Show Player Levelup Popup", "PlayerLevelUpNotification"}}) {
        developer.OpenPage("UserInfo");
        developer.Press(button);
        visitor.Hand.Press(engine::Key::F11);
        visitor.Wait(2);
        EXPECT_EQ(visitor.PopupType(), popup);
        visitor.Hand.Press(engine::Key::Return);
        visitor.Wait(2);
        EXPECT_NE(visitor.PopupType(), popup);
    }
    EXPECT_EQ(Coins(), before);
    visitor.Game.ExpectSameOnServer();
}

TEST_F(CheatPages, ARoomOfTheRelayIsMadeAndLeftByHand)
{
    const auto pressAndAwait = [&](const char* button, const std::string& state) {
        developer.Press(button);
        visitor.Game.RunUntil([&] { return Developer::LabelAfter("Relay Connection State: ") == state; });
    };
    developer.OpenPage("Relay Connection");
    EXPECT_TRUE(Developer::IsPale("Create Room (TestLobby)"));
    pressAndAwait("Connect To Relay Server", "ConnectedToMaster");
    pressAndAwait("Create Room (TestLobby)", "Joined");
    developer.Press("Show/Hide Networking Stats");
    visitor.Look("debug_relay");
    EXPECT_TRUE(Developer::Says("\nPlayerTTL: 30000\nExpectedUsers: None\n"));
    pressAndAwait("Leave Room", "ConnectedToMaster");
    pressAndAwait("Disconnect From Relay", "Disconnected");
}

TEST_F(CheatPages, TheLaterOfTwoTestRemindersComes)
{
    int due = 0;
    const engine::Subscription hearing =
        visitor.Game.Get<core::IMessageBus>()->Subscribe<app::ReminderDueMessage>(
            [&](auto& message) { due += message.Title == "Test notification"; });
    developer.OpenPage("Push Notifications");
    developer.Write("Seconds to trigger:", "2");
    developer.Press("Fire");
    developer.Write("Seconds to trigger:", "5");
    developer.Press("Fire");
    visitor.Wait(3.5);
    EXPECT_EQ(due, 0);
    visitor.Wait(3.5);
    EXPECT_EQ(due, 1);
    EXPECT_TRUE(Developer::Says("List:0"));
}

}
}
