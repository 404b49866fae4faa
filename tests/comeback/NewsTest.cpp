/*
 * Follows news and other notifications from the server's answer to the popup and the link behind
 * its button. The shipped news are fetched from the server in the first test, while Receive feeds
 * hand-written answers into the message bus, as if the server had sent them. From there the
 * manager picks a handler by type, sorts by urgency and opens popups, whose data Shown reads back.
 * Further tests cover links and pictures that are refused, fail or come late.
 */
#include "comeback/news/NewsManager.h"
#include "engine/canvas/Rect.h"
#include "model/app/LevelChanges.h"
#include "net/ZeJsonCall.h"
#include "support/Browser.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace comeback {
namespace {

constexpr const char* kNews = "NewsNotification";

void Receive(test::Visitor& visitor, const std::string& json)
{
    visitor.Game.Get<core::IMessageBus>()->Publish(
        NotificationsReceivedMessage{&visitor, engine::FromJson<GetNotificationsResponse>(json)});
    visitor.Wait(0.6);
}

const NewsData& Shown(test::Visitor& visitor)
{
    // Needs an open popup. One with data of another kind makes the cast throw, which fails the
    // test.
    return dynamic_cast<const NewsData&>(*visitor.Popup()->GetData());
}

TEST(News, TheShippedOnesComeFromTheirLevelOnWithTheirPictureUntilTheyWereSeen)
{
    std::optional<test::Visitor> visitor(std::in_place);
    // Takes the visitor by reference, so it asks the new game after the restart further down. The
    // refresh sends the question, and the save brings the answer before the ids are counted.
    const auto known = [&] {
        const auto notifications = visitor->Game.Get<IBackendNotificationManager>();
        notifications->RefreshNotifications();
        visitor->Game.Save();
        return notifications->KnownIds().size();
    };
    EXPECT_EQ(known(), 0u);
    visitor->Game.Arrange([](model::Club& club) {
        // Level and experience are set together, so that the club is not at a level it has not
        // earned.
        club.User->CurrentLevel = 6;
        club.User->CurrentXp = app::GetLevelTemplateByLevel(club, 6)->NeededXp;
    });
    EXPECT_EQ(known(), 1u);
    // Other popups may come before the news, and they are closed until it is its turn.
    visitor->WaitUntil([&] {
        if (visitor->Popup() && visitor->PopupType() != kNews)
            visitor->Popup()->Close();
        return visitor->PopupType() == kNews;
    });
    visitor->Wait(0.6);
    visitor->Look("news_picture");
    ASSERT_TRUE(Shown(*visitor).Background);
    EXPECT_EQ(Shown(*visitor).Title, "A pack for loyal managers");
    EXPECT_EQ(engine::Rect::Of(visitor->At("Body")).Size(), glm::vec2(860, 600));

    int reports = 0;
    const auto counting =
        net::OnCallStep().Subscribe([&](net::CallStep step, const net::WebMessage& message) {
            // Counts how often the name occurs in an answered reply, as one reply may cover
            // several calls. The search goes on one character behind the last hit; for the other
            // steps the loop ends at once.
            const std::string& reply = message.result;
            for (size_t at = 0; step == net::CallStep::Answered
                 && (at = reply.find("setNotificationFetched", at + 1)) != reply.npos;)
                ++reports;
        });
    visitor->Click("Body/Panel/Buttons/#0");
    visitor->Game.Save();
    EXPECT_EQ(reports, 1);
    // The news was reported as seen, so the server no longer sends it to a new game.
    visitor.emplace();
    EXPECT_EQ(known(), 0u);
}

TEST(News, ALinkLeadsToTheShopToTheBrowserOrNowhere)
{
    test::Browser browser;
    test::Visitor visitor;
    // An empty link, an action with something added, an unknown action and a file address do
    // nothing. Only the web address gets to the browser.
    for (const char* link :
        {"", "action:payment:now", "action:quit", "file:///etc/passwd", "https://club.example/"})
        visitor.Game.Get<NewsManager>()->HandleLink(link);
    EXPECT_EQ(browser.Opened, std::vector<std::string>{"https://club.example/"});
    EXPECT_EQ(visitor.Window(), "MainWindow");

    Receive(visitor, R"([{"_id": "a", "type": 181,
        "params": {"title": "Gems", "body": "One<br />two", "advert_linktarget": "action:payment"}}])");
    visitor.Look("news");
    // The line break of the markup becomes a real one in the label.
    EXPECT_EQ(visitor.TextAt("Body/Panel/Head/Texts/Scroll/Window/Content/Message"), "One\ntwo");
    EXPECT_EQ(visitor.TextAt("Body/Panel/Buttons/#0/Text"), "Where to get gems");
    visitor.Click("Body/Panel/Buttons/#0");
    EXPECT_EQ(visitor.Window(), "PremiumShopWindow");
    visitor.Game.ExpectSameOnServer(); // The server refuses the id, and the game goes on.
}

TEST(News, APictureThatIsForbiddenMissingOrLateGivesThePlainPopup)
{
    test::Visitor visitor;
    const auto news = visitor.Game.Get<NewsManager>();
    // These would leave the folder, name another host or scheme, or write dots as escapes. They
    // give an empty address, so nothing is fetched.
    for (const char* path :
        {"/assets/../x.png", "/assets//host/x.png", "/assets/https:x.png", "/assets/%2e%2e/x"})
        EXPECT_EQ(news->AddressOf(path), "") << path;
    Receive(visitor, R"([{"_id": "a", "type": 181, "params": {"title": "A", "background": "none.png"}}])");
    // The popup waits for the failed download and then comes without a picture.
    visitor.WaitUntil([&] { return visitor.Popup(); });
    EXPECT_FALSE(Shown(visitor).Background);

    std::vector<bool> pictures;
    news->FetchPicture(news->AddressOf("/assets/news/calendar.png"),
        [&](const auto& picture) { pictures.push_back(static_cast<bool>(picture)); });
    resources::TextureLoader::Instance->StopAllRoutines(); // The download never ends.
    // The time limit lies between 9.5 and 10.5 seconds. The callback then comes exactly once, with
    // no picture, so whoever waits for it can go on.
    visitor.Wait(9.5);
    EXPECT_TRUE(pictures.empty());
    visitor.Wait(1);
    EXPECT_EQ(pictures, std::vector{false});
}

TEST(News, APictureLargerThanTheScreenIsShownSmaller)
{
    test::Visitor visitor;
    const auto data = engine::MakeRef<NewsData>();
    // Handed straight to the popup, without a download, to get a size that does not fit.
    data->Background = engine::MakeRef<engine::Texture>(2000, 2000);
    visitor.Game.Get<core::IMessageBus>()->Publish(feedback::ShowPopupMessage(&visitor, {kNews, {}, data}));
    visitor.Wait(0.6);
    const glm::vec2 size = engine::Rect::Of(visitor.At("Body")).Size();
    // A square picture stays square. Its height is what the screen leaves after a margin of 48.
    EXPECT_FLOAT_EQ(size.x, size.y);
    EXPECT_FLOAT_EQ(size.y, engine::Rect::Of(visitor.At(".")).Size().y - 48);
}

TEST(BackendNotifications, EachIsHandledOnceARunTheUrgentOnesFirst)
{
    test::Visitor visitor;
    const auto notifications = visitor.Game.Get<IBackendNotificationManager>();
    const auto plain = [](const VOBackendNotification& notification) {
        const auto data = engine::MakeRef<BackendNotificationData>();
        data->Id = notification.Id;
        data->Title = "Post";
        data->Content = notification.Id.Value();
        data->SubTitle = "From the league";
        data->Icon = "icon_mail";
        data->IconOverlay = "icon_clock";
        return feedback::NotificationConfig{"StandardBackendNotification", {{"OK"}}, data};
    };
    // Type 1 gives a plain popup and type 2 an error, which is shown first although it stands
    // second in the answer.
    notifications->AddNotificationHandler(1, plain);
    notifications->AddNotificationHandler(2, [](const auto&) {
        const auto data = engine::MakeRef<feedback::ErrorNotificationData>();
        data->Content = "urgent";
        return feedback::NotificationConfig{"ErrorNotification", {}, data};
    });
    const std::string three =
        R"([{"_id": "plain", "type": 1}, {"_id": "b", "type": 2}, {"_id": "unknown", "type": 999}])";
    Receive(visitor, three);
    // The notification of type 999 came before its handler and counts as handled all the same.
    // Receiving it again in this run therefore shows nothing, and the other two are not repeated
    // either.
    notifications->AddNotificationHandler(999, plain);
    Receive(visitor, three);
    EXPECT_EQ(visitor.Game.Popups, (std::vector<std::string>{"urgent", "plain"}));
    // The urgent popup covers the plain one, which opens once it is closed.
    visitor.Popup()->Close();
    visitor.Wait(1);
    visitor.Look("backend_notification");
    EXPECT_TRUE(visitor.Find("SubTitle") && visitor.Find("Overlay"));

    // Clears the memory of handled ids, so the same answer is handled afresh and type 999 now
    // finds its handler.
    notifications->Forget();
    Receive(visitor, three);
    EXPECT_EQ(visitor.Game.Popups.back(), "unknown");
}

}
}
