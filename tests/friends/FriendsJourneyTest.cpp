#include "app/account/UserManager.h"
#include "core/ApplicationMessages.h"
#include "core/Localization.h"
#include "engine/canvas/TextInput.h"
#include "friends/FriendNotices.h"
#include "friends/FriendNotificationData.h"
#include "friends/FriendsManager.h"
#include "friends/screens/FriendDetails.h"
#include "friends/screens/FriendsWindowAction.h"
#include "model/app/AccountChanges.h"
#include "model/friends/FriendChanges.h"
#include "model/products/WarehouseRules.h"
#include "model/triggers/ClubConditions.h"
#include "net/Changes.h"
#include "server/Command.h"
#include "support/Tasks.h"
#include "support/TwoGames.h"
#include "support/WithFriends.h"
#include "triggers/Condition.h"
#include "ui/Destinations.h"

namespace friends {
namespace {

using test::Rival;

const std::string kOddName = "<b>$level [date] [user]";
const std::string kOddText = "<color=red>[user]</color> See you on Saturday, and bring the good ball along.";

// Brings all friendships within two helps of their first level.
struct AgeFriendships {
    void Apply(model::Club&) { }
    static const engine::Table kTable;
};

const engine::Table AgeFriendships::kTable = model::DescribeChange<AgeFriendships>("testAgeFriendships");
const server::Command kAge(
    "testAgeFriendships", [](server::Club&, const engine::JsonValue&, server::Call& call) {
        call.Store.Tables().Run("UPDATE friendships SET xp = 80");
        return server::Done();
    });

const engine::Label* FindLabel(const std::string& part)
{
    for (const engine::Label* const label : engine::Runtime::Current().Root().GetAllBelow<engine::Label>()) {
        if (label->Text().find(engine::WithoutMarkup(part)) != std::string::npos)
            return label;
    }
    return nullptr;
}

int Drinks(test::Visitor& visitor)
{
    return products::GetProductCount(visitor.Game.Club(), "product_drink_bronze");
}

void HearNews(Rival& rival)
{
    test::Tick(rival.Game);
    rival.Pass(1.5);
}

void OpenFriends(Rival& rival)
{
    rival.Press("Friends");
    rival.Await([&] { return rival.Window() == "FriendsWindow"; });
    rival.Pass(1);
}

// The host invites the guest, who accepts. Both end in the friends' window.
void Befriend(Rival& rival, bool byName)
{
    if (!rival.IsHost) {
        rival.Game.Get<app::IUserManager>()->ChangeUserName(kOddName);
        rival.Pass(1);
        rival.DismissPopups();
    }
    rival.Meet();
    if (rival.IsHost) {
        OpenFriends(rival);
        rival.Look("friends_none");
        rival.Press("Free");
        rival.Await([&] { return rival.Popup() && FindLabel(kOddName); });
        rival.Pass(0.5);
        rival.Look("friends_invite");
        if (byName)
            rival.Type("<B>$LEVEL [date] [user]");
        rival.Press(byName ? "Invite" : "Emblem");
        rival.Await([&] { return !rival.Popup() && rival.Find("Withdraw"); });
    }
    rival.Meet();
    if (!rival.IsHost) {
        HearNews(rival);
        EXPECT_EQ(rival.TextAt("Club/Friends/New/Count"), "1");
        OpenFriends(rival);
        rival.Press("Answer");
        rival.Press("Primary");
        rival.Await([&] { return !rival.Popup() && rival.Find("Profile"); });
    }
    rival.Meet();
    HearNews(rival);
}

void Age(Rival& rival)
{
    rival.Game.Get<net::IChanges>()->Make(AgeFriendships(), net::IChanges::Send::Now);
    rival.Pass(1);
    rival.Meet();
}

// Returns the popups that have followed.
std::vector<std::string> HelpAll(Rival& rival)
{
    rival.Press("HelpAll");
    rival.Press("Primary");
    rival.Pass(1.5);
    return test::ClosePopups(rival);
}

TEST(FriendsInvitation, ATypedNameStaysWhileTheSuggestionsAreDragged)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    visitor.Game.Get<IFriendsManager>()->Invites().OpenFriendInvite();
    visitor.Wait(0.8);
    visitor.Game.Get<core::IMessageBus>()->Publish(
        FriendSuggestionsReceivedMessage{&visitor, std::vector<VOFriendSuggestion>(12)});
    visitor.Wait(0.5);
    visitor.Type("Bert");
    visitor.Hand.Down(test::Hand::MiddleOf(visitor.At("Body/Panel/More/Room/Suggestions/Window")));
    visitor.Hand.MoveBy({-300, 0}, 6);
    visitor.Hand.Up();
    visitor.Wait(0.5);
    visitor.Type("a");
    EXPECT_EQ(visitor.At("Body/Panel/More/ByName/Input").Get<engine::TextInput>()->Text(), "Bert");
}

TEST(FriendsJourney, TwoClubsMeetReachALevelWriteAndPart)
{
    const test::WithFriends switchedOn;
    test::TwoGames().Play([](Rival& rival) {
        triggers::Condition hasFriend(engine::MakeRef<triggers::FriendsInListCondition>());
        hasFriend.Register();
        EXPECT_FALSE(hasFriend.Fulfilled());
        Befriend(rival, true);
        EXPECT_TRUE(hasFriend.Fulfilled());
        EXPECT_TRUE(FindLabel(rival.IsHost ? kOddName : "Rovers"));
        if (rival.IsHost)
            rival.Look("friends_profile");

        Age(rival);
        std::vector<std::string> popups = HelpAll(rival);
        rival.Meet();
        HearNews(rival);
        std::ranges::copy(test::ClosePopups(rival), std::back_inserter(popups));
        EXPECT_EQ(std::ranges::count(popups, "FriendLevelUpNotification"), 1);

        rival.Press("Mail");
        rival.Pass(0.5);
        rival.Look("friends_first_words");
        EXPECT_FALSE(rival.Find("Profile"));
        const engine::Handle<engine::TextInput> input(rival.Find("Input")->Get<engine::TextInput>());
        rival.Type(rival.IsHost ? "Hello!" : kOddText);
        rival.Hand.Press(engine::Key::Return);
        rival.Await([&] { return input->Text().empty(); });
        rival.Meet();
        rival.Type(rival.IsHost ? "Hello!" : "Half a");
        HearNews(rival);
        EXPECT_TRUE(FindLabel(kOddText));
        EXPECT_TRUE(FindLabel("Hello!"));
        EXPECT_EQ(input->Text(), rival.IsHost ? "Hello!" : "Half a");
        rival.Meet();

        if (rival.IsHost) {
            rival.Look("friends_messages");
            rival.Press("Send");
            rival.Await(
                [&] {
                    return rival.Popup()
                        && FindLabel(core::Loca::Get("popup_content_message_result_error_double"));
                },
                5);
            EXPECT_EQ(input->Text(), "Hello!");
            rival.DismissPopups();
            rival.Press("ToProfile");
            rival.Press("Remove");
            rival.Pass(1);
            EXPECT_NE(
                rival.Popup()->GetData()->Content.find(engine::WithoutMarkup(kOddName)), std::string::npos);
            rival.Press("Standard");
            rival.Pass(1);
            rival.Look("friends_remove");
            rival.Press("Negative");
            rival.Await([&] { return !rival.Popup() && rival.Find("Ended"); });
        }
        rival.Meet();
        HearNews(rival);
        EXPECT_TRUE(rival.Find("Ended") && rival.Find("Nobody"));
        EXPECT_FALSE(hasFriend.Fulfilled());
        rival.ExpectSameOnServer();
    });
}

TEST(FriendsJourney, GiftsAndThePackOutliveAGameThatIsKilledWithAGiftShown)
{
    const test::WithFriends switchedOn;
    test::TwoGames games;
    games.Play([](Rival& rival) {
        Befriend(rival, false);
        Age(rival);
        rival.Arrange(
            [](model::Club& club) { economy::ChangeBalance(club, economy::Currency::Friend_point, 29); });
        const int drinks = Drinks(rival);
        HelpAll(rival);
        EXPECT_EQ(economy::BalanceOf(rival.Game.Club(), economy::Currency::Friend_point), 30);
        EXPECT_FALSE(rival.Find("HelpAll")->Get<engine::Button>()->IsInteractable());
        rival.Meet();
        HearNews(rival);
        test::ClosePopups(rival);
        rival.Press("Back");
        HearNews(rival);
        if (rival.IsHost)
            rival.Look("friends_main");
        rival.Press("Preview");
        rival.Pass(1);
        EXPECT_EQ(rival.PopupType(), "FriendGiftsReceivedNotification");
        rival.Meet();
        if (!rival.IsHost)
            rival.Die();
        EXPECT_TRUE(FindLabel(kOddName));
        rival.Look("friends_gifts");
        test::Tick(rival.Game); // Its answer tells the gift once more.
        rival.Hand.Click(*rival.Find("Collect"));
        rival.Pass(2);
        EXPECT_EQ(Drinks(rival), drinks + 1);
        EXPECT_FALSE(rival.Find("Preview"));
        rival.ExpectSameOnServer();
    });
    games.RestartGuest([](Rival& rival) {
        EXPECT_EQ(rival.Game.Club().User->PendingFriendGifts.size(), 1u);
        rival.Pass(1.5);
        rival.Click("Body/Rewards/Cards/#0");
        rival.Pass(1);
        EXPECT_TRUE(rival.Game.Club().User->PendingFriendGifts.empty());

        const int drinks = Drinks(rival);
        HearNews(rival);
        const auto manager = rival.Game.Get<IFriendsManager>();
        const FriendRef host = manager->Friends().at(0);
        EXPECT_TRUE(manager->Gifts().FriendHasGift(*host));
        manager->Gifts().CollectGiftsOfFriend(*host);
        rival.Press("Collect");
        rival.Pass(1);
        EXPECT_EQ(Drinks(rival), drinks + 1);
        EXPECT_FALSE(manager->Gifts().FriendHasGift(*host));

        OpenFriends(rival);
        rival.Press("Claim");
        rival.Await([&] { return rival.Window() == "BoosterGameWindow"; });
        rival.ExpectSameOnServer();
    });
}

TEST(FriendScreens, ASelectionIsRerolledAndChosenAtTheNextStart)
{
    const test::WithFriends switchedOn;
    test::LocalGame().Arrange([](model::Club& club) {
        club.User->PendingFriendGifts = {engine::MakeRef<VOFriendGiftSelection>(
            VOFriendGiftSelection{"gifts", {"product_drink_bronze", "product_of_the_past"}, 1})};
    });
    test::Visitor visitor;
    visitor.Wait(2);
    ASSERT_EQ(visitor.PopupType(), "ChooseFriendGiftNotification");
    EXPECT_THROW(visitor.At("Body/Rewards/Cards/#1"), std::exception);
    visitor.Click("Body/Other/Reroll", 1.5);
    visitor.Look("friends_choose");
    const std::string third = visitor.Game.Club().User->PendingFriendGifts.at(0)->ProductIds.at(2);
    const int before = products::GetProductCount(visitor.Game.Club(), third);
    visitor.Click("Body/Rewards/Cards/#2", 1);
    EXPECT_EQ(products::GetProductCount(visitor.Game.Club(), third), before + 1);
    EXPECT_EQ(visitor.Popup(), nullptr);
    visitor.Game.ExpectSameOnServer();
}

TEST(FriendScreens, AHigherFriendLevelIsCelebratedOnce)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    const FriendRef dummy = CreateDummyFriends(1).at(0);
    for (const int xp : {99, 100, 399}) {
        const auto told = engine::MakeRef<VOFriend>(*dummy);
        told->Name = kOddName;
        told->Relation.Xp = xp;
        visitor.Game.Get<FriendsService>()->getFriends.OnComplete(
            GetFriendsResult{.total = 1, .data = {told}});
        visitor.Wait(1);
        ASSERT_EQ(visitor.PopupType(), xp == 100 ? "FriendLevelUpNotification" : "");
        if (xp != 100)
            continue;
        visitor.Wait(3.2);
        visitor.Look("friends_level");
        EXPECT_TRUE(FindLabel(kOddName));
        const engine::Object& sky = visitor.At("Sky");
        EXPECT_EQ(sky.Children().size(), 1u + 9);
        visitor.Click("Body/Collect", 1);
        EXPECT_EQ(sky.Children().size(), 1u);
    }
}

TEST(FriendScreens, TheWindowNeedsANameSellsASlotAndOpensTheFriendPack)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    visitor.Game.Arrange([](model::Club& club) {
        club.User->Settings->UsernameValidated = false;
        economy::ChangeBalance(club, economy::Currency::Friend_point, 30);
    });
    visitor.Click("Club/Friends", 1);
    EXPECT_EQ(visitor.PopupType(), "ChangeUserNameNotification");
    visitor.Click("Body/Panel/Close", 1.5);
    EXPECT_EQ(visitor.Window(), "MainWindow");

    visitor.Click("Club/Friends", 1);
    visitor.Type("Rovers");
    visitor.ClickWhenShown("Confirm");
    visitor.Game.Save();
    test::ClosePopups(visitor);
    ASSERT_EQ(visitor.Window(), "FriendsWindow");
    visitor.ClickWhenShown("Locked");
    visitor.ClickWhenShown("Primary");
    visitor.Wait(1);
    EXPECT_EQ(visitor.Game.Club().User->MaxFriendSlots, 6);
    visitor.Look("friends_pages");
    visitor.ClickWhenShown("Claim");
    visitor.WaitFor("BoosterGameWindow");
    EXPECT_EQ(economy::BalanceOf(visitor.Game.Club(), economy::Currency::Friend_point), 0);
    visitor.Game.ExpectSameOnServer();
}

TEST(FriendsJourney, WhoTakesAForeignNameIsAskedForAnotherOne)
{
    const test::WithFriends switchedOn;
    test::TwoGames().Play([](Rival& rival) {
        rival.Arrange([](model::Club& club) {
            club.User->Settings->UsernameValidated = club.User->Username == "Rovers";
        });
        if (rival.IsHost)
            return;
        OpenFriends(rival);
        rival.Type("rovers");
        rival.Press("Confirm");
        rival.Await([&] { return rival.PopupType() == "StandardNotification"; });
        rival.Pass(0.5);
        rival.Press("Primary");
        rival.Await([&] { return rival.PopupType() == "ChangeUserNameNotification"; });
        rival.Pass(0.5);
        rival.Type("Rangers");
        rival.Press("Confirm");
        rival.Pass(1);
        rival.DismissPopups();
        EXPECT_EQ(rival.Window(), "FriendsWindow");
        rival.ExpectSameOnServer();
        EXPECT_EQ(rival.Game.Club().User->Username, "Rangers");
    });
}

TEST(FriendScreens, TheWindowOpensAtAFriendDropsForeignMessagesAndTellsOfAFailure)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    visitor.Game.Arrange([](model::Club& club) { club.User->Settings->UsernameValidated = true; });
    const auto bus = visitor.Game.Get<core::IMessageBus>();
    const FriendList dummies = CreateDummyFriends(2);
    const auto action = engine::MakeRef<FriendsWindowAction>();
    action->SelectedFriend = dummies[1];
    action->ShowMessages = true;
    ui::OpenWindow(*bus, "FriendsWindow", action);
    bus->Publish(FriendsChangedMessage{&visitor, dummies});
    EXPECT_EQ(visitor.At("Body/Details").Get<FriendDetails>()->Friend(), dummies[1]);
    for (const FriendRef& sender : dummies) {
        const VOMessage message{sender->Id, core::EpochTime::NOW(), "Greetings from " + sender->Name};
        bus->Publish(FriendMessagesReceivedMessage{&visitor, {message}, sender->InviteId()});
        EXPECT_EQ(FindLabel(message.Message) != nullptr, sender == dummies[1]);
    }

    visitor.Wait(1);
    visitor.Game.Get<FriendsService>()->getFriends.OnError(net::WebError());
    EXPECT_TRUE(FindLabel(core::Loca::Get("generic_connection_error_action")));
}

TEST(FriendScreens, TheWayBackFromTheMessagesLeadsToTheProfileFirst)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    visitor.Game.Arrange([](model::Club& club) { club.User->Settings->UsernameValidated = true; });
    visitor.Click("Club/Friends", 1);
    visitor.WaitUntil([&] { return !visitor.Find("Waiting"); }); // The server knows of no friends.
    visitor.Game.Get<core::IMessageBus>()->Publish(FriendsChangedMessage{&visitor, CreateDummyFriends(1)});
    visitor.ClickWhenShown("Mail");
    EXPECT_FALSE(visitor.Find("Profile"));
    visitor.Hand.Press(engine::Key::Back);
    EXPECT_EQ(visitor.Window(), "FriendsWindow");
    EXPECT_TRUE(visitor.Find("Profile"));
    visitor.Hand.Press(engine::Key::Back);
    visitor.WaitFor("MainWindow");
}

TEST(FriendScreens, InvitationsCanBeRefusedAndComingHomeShowsTheFriends)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    visitor.Open("SettingsWindow");
    visitor.Click("Body/Content/Invitations/Switch");
    visitor.Look("friends_settings");
    visitor.Click("Header/Back", 1);
    EXPECT_FALSE(visitor.Game.Club().User->Settings->AllowFriendRequests);
    visitor.Game.ExpectSameOnServer();

    const auto selection =
        engine::MakeRef<VOFriendGiftSelection>(VOFriendGiftSelection{"new", {"product_of_the_past"}, 1});
    visitor.Game.Get<IFriendsManager>()->Gifts().AddNewGiftSelection(selection);
    EXPECT_EQ(visitor.Game.Club().User->PendingFriendGifts, std::vector{selection});
    visitor.ClickWhenShown("Collect"); // It has no card, so it can be left.

    visitor.Game.Get<core::IMessageBus>()->Publish(core::SwitchToOwnParkMessage{&visitor, {}, 3});
    visitor.WaitFor("FriendsWindow");
}

TEST(FriendScreens, AnInvitationIsDeclinedFromItsNotification)
{
    const test::WithFriends switchedOn;
    test::Visitor visitor;
    std::string requests;
    const auto heard =
        net::OnCallStep().Subscribe([&](auto, auto& message) { requests += message.LoggedData(); });
    FriendInviteManager& invites = visitor.Game.Get<IFriendsManager>()->Invites();
    invites.FriendNewsReceived({.CurrentInvites = 2});
    FriendInviteNotificationData notification;
    notification.InviteId = "invitation";
    invites.DeclineInvite(notification);
    visitor.WaitUntil([&] { return invites.CurrentInvites() == 1; });
    EXPECT_NE(requests.find(R"("removeInvite","params":["invitation"])"), std::string::npos);
}

TEST(FriendScreens, NoSlotIsSoldOnAServerWithoutFriends)
{
    std::optional<test::WithFriends> switchedOn(std::in_place);
    test::Visitor visitor;
    switchedOn.reset();
    test::Tick(visitor.Game);
    visitor.Game.Save();
    visitor.Open("FriendsWindow");
    visitor.Look("friends_off");
    EXPECT_TRUE(FindLabel(core::Loca::Get("friend_invite_friend_feature_disabled")));
    EXPECT_FALSE(visitor.Find("Locked"));
}

TEST(FriendScreens, WithoutTheOptionOnlyTheKitShowsThem)
{
    std::string requests;
    const auto heard =
        net::OnCallStep().Subscribe([&](auto, auto& message) { requests += message.LoggedData(); });
    test::Visitor visitor;
    EXPECT_FALSE(visitor.Find("Friends"));
    visitor.Open("SettingsWindow");
    EXPECT_FALSE(visitor.Find("Invitations"));
    ui::OpenWindow(*visitor.Game.Get<core::IMessageBus>(), "PiecesWindow", {}, ui::WindowMode::ShowOverlay);
    visitor.Wait(1);
    visitor.Click("Header/Friends");
    visitor.Look("friends_kit");
    EXPECT_TRUE(visitor.Find("Withdraw") && visitor.Find("Ended"));
    EXPECT_NE(requests.find(R"("source":"user")"), std::string::npos);
    EXPECT_EQ(requests.find(R"("source":"friends")"), std::string::npos);
}

}
}
