/*
 * Follows adverts from the server's news data to the popups a visitor sees, and on to the browser.
 * The news is written first, then a refresh reads it, and the adverts with a usable picture open
 * one after the other. Saving before the visitor is replaced lets the next one start from what the
 * first has already seen.
 */
#include "comeback/news/BackendNotificationManager.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rect.h"
#include "support/Browser.h"
#include "support/ServerData.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace publisher {
namespace {

size_t Refresh(test::Visitor& visitor)
{
    const auto notifications = visitor.Game.Get<comeback::IBackendNotificationManager>();
    notifications->RefreshNotifications();
    visitor.Game.Save();
    return notifications->KnownIds().size();
}

void AwaitAdvert(test::Visitor& visitor)
{
    // The body must have faded in completely, because the waits in the test are timed from that
    // moment.
    visitor.WaitUntil(
        [&] { return visitor.Popup() && visitor.At("Body").Get<engine::Group>()->Alpha() == 1; });
}

TEST(Advert, FillsTheScreenReactsAfterASecondAndDoesNotComeAgain)
{
    const test::ServerData data;
    data.Write("news.json", R"([
        {"_id": "lost", "type": 183, "params": {"advert_background": "none.png"}},
        {"_id": "forbidden", "type": 183, "params": {"advert_background": "../assets/news/calendar.png"}},
        {"_id": "first", "type": 183, "params": {"advert_background": "news/calendar.png", "advert_bgcolor": "#15b",
            "advert_linktarget": "https://store.example/first"}},
        {"_id": "second", "type": 182, "params": {"advert_background": "news/calendar.png", "advert_bgcolor": "plaid",
            "advert_linktarget": "https://store.example/second"}}])");
    test::Browser browser;
    std::optional<test::Visitor> visitor(std::in_place);
    // All four ids become known, including the two whose pictures cannot be shown, so those are
    // not tried again either.
    EXPECT_EQ(Refresh(*visitor), 4u);
    AwaitAdvert(*visitor);
    visitor->Wait(0.3);
    // Both clicks fall within the first second and must do nothing. The same touch further down,
    // after the wait is over, opens the address.
    visitor->Click("Body/Touch", 0);
    visitor->Click("Body/Controls/Buttons/#0", 1);
    EXPECT_TRUE(browser.Opened.empty());
    visitor->Look("advert");
    const glm::vec2 size = engine::Rect::Of(visitor->At("Body/Picture")).Size();
    EXPECT_FLOAT_EQ(size.y, engine::Rect::Of(visitor->At(".")).Size().y);
    // The picture takes the full height and gets its width from its own proportions, 860 to 600.
    EXPECT_FLOAT_EQ(size.x, size.y * 860 / 600);
    // The short form "#15b" doubles each digit, which makes green 0x55.
    EXPECT_FLOAT_EQ(visitor->At("Body/Colour").Get<engine::Image>()->Colour().G, 0x55 / 255.f);
    visitor->Click("Body/Touch");
    for (const engine::LogEntry& entry : visitor->Game.Log.Entries())
        EXPECT_EQ(entry.Text.find("popup/opening"), std::string::npos) << entry.Text;

    AwaitAdvert(*visitor);
    // "plaid" is no colour, so the area behind the picture stays transparent.
    EXPECT_EQ(visitor->At("Body/Colour").Get<engine::Image>()->Colour().A, 0);
    visitor->Wait(1.2);
    // The Back key closes the second advert without opening its address.
    visitor->Hand.Press(engine::Key::Back);
    visitor->Wait(0.6);
    EXPECT_EQ(visitor->PopupType(), "");
    EXPECT_EQ(browser.Opened, std::vector<std::string>{"https://store.example/first"});
    visitor->Game.Save();
    // Destroys the old visitor before the new one is made, so only saved data passes between them.
    visitor.emplace();
    EXPECT_EQ(Refresh(*visitor), 0u);
}

}
}
