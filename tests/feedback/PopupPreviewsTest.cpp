#include "engine/canvas/Label.h"
#include "feedback/popups/PopupPreviewManager.h"
#include "support/Visitor.h"

#include <gtest/gtest.h>

namespace feedback {
namespace {

struct Waiting final : IPopupPreviewHandler {
    std::vector<IPopupPreview> GetPreviews() override { return Previews; }
    std::vector<IPopupPreview> Previews;
};

NotificationConfig Saying(const std::string& text)
{
    return CreatePopupNotificationConfig("Waiting", text, {}, {}, "", {}, "alert_button_ok");
}

TEST(PopupPreviews, StandInTheOrderOfTheirHandlersCountDownAndOpenTheirPopups)
{
    Waiting gifts, offers;
    test::Visitor visitor;
    const auto bus = visitor.Game.Get<core::IMessageBus>();
    const auto manager = MakePopupPreviewManager(*bus);
    dynamic_cast<core::ServiceManager&>(*core::ServiceLocator::Instance()).RegisterInstance(*manager);
    manager->RegisterPreviewHandler(gifts);
    manager->RegisterPreviewHandler(offers);
    engine::Instantiate(
        *engine::Prefab::Parse("Test < styles/PopupPreviews + Rect Anchors=center IsFree=true"),
        visitor.At("."));

    offers.Previews = {
        {"icon_news", Saying("offer"), core::EpochTime::FromDelta(3 * 3600 + 90), "icon_clock"}};
    gifts.Previews = {
        {.Icon = "geschenke_blau", .Config = Saying("gift"), .SubIcon = "icon_key", .ShowEffect = true}};
    manager->UpdatePreviews();
    visitor.Wait(0.2);
    visitor.Look("previews");
    EXPECT_FALSE(visitor.At("Test/#0/Time").IsActive());
    EXPECT_TRUE(visitor.At("Test/#0/Sub").IsActive());
    EXPECT_FALSE(visitor.At("Test/#1/Sub").IsActive());
    const std::string left = visitor.TextAt("Test/#1/Time/Text");
    visitor.Game.Frames(1, 60);
    visitor.Wait(1.2);
    EXPECT_NE(visitor.TextAt("Test/#1/Time/Text"), left);

    gifts.Previews.clear();
    manager->UpdatePreviews();
    visitor.Wait(0.2);
    visitor.Click("Test/#0");
    EXPECT_EQ(visitor.Game.Popups, std::vector<std::string>{"offer"});
}

}
}
