/*
 * Asks the player for a rating when a flow action requests it, and opens a page that depends on
 * the stars. Two stored integers steer the popup: one silences it, the other counts how often it
 * was requested for display. The primary button passes the chosen stars to Rate.
 */
#include "comeback/rating/RatingManager.h"

#include "app/settings/PublisherPages.h"
#include "core/InitializableService.h"
#include "core/Localization.h"
#include "core/Logger.h"
#include "engine/base/Settings.h"
#include "engine/input/Device.h"
#include "feedback/popups/PopupMessages.h"
#include "model/triggers/FlowActions.h"

namespace comeback {
namespace {

using core::Loca;

constexpr const char* PlayerPrefsKey = "rating_hide";
constexpr const char* PlayerPrefsCounterKey = "rating_trigger_count";
constexpr int kGoodRating = 4; // stars

class RatingManager final : public IRatingManager, public core::InitializableService {
public:
    RatingManager(core::Service<core::IMessageBus> bus, core::Service<app::PublisherPages> pages)
        : _bus(bus)
        , _pages(pages)
    {
    }

    void Rate(int stars) override
    {
        // A good rating also ends the asking, while a lower one leaves the popup free to return. 4
        // stars lead to the store page, 3 to the feedback page.
        if (stars >= kGoodRating)
            DontShowAgain();
        // Show has tested both pages, but Rate can also be called directly, so it looks again.
        if (const auto& page = stars >= kGoodRating ? _pages->StorePage() : _pages->FeedbackPage())
            engine::OpenAddress(*page);
    }

    void DontShowAgain() override { engine::Settings::Stored().SetInt(PlayerPrefsKey, 1); }

    void Show() override
    {
        engine::Settings& stored = engine::Settings::Stored();
        if (stored.GetInt(PlayerPrefsKey) == 1)
            return;
        // Both pages are needed, since the stars are not known yet. The test stands before the
        // counter, so a request that shows nothing does not use up the first showing.
        if (!_pages->StorePage() || !_pages->FeedbackPage()) {
            core::Logger::Log("[Rating] The configuration names no pages for a rating", core::LogLevel::Log);
            return;
        }
        // The value before the increase decides how the popup can be declined. At 0 it has a "not
        // now" button and no close button, and from 1 on it is the other way round.
        const int count = stored.GetInt(PlayerPrefsCounterKey);
        stored.SetInt(PlayerPrefsCounterKey, count + 1);

        const auto data = engine::MakeRef<RatingNotificationData>();
        data->Title = Loca::Get("label_ratingtitle");
        data->Content = Loca::Get("label_ratingtext");
        data->MayUseCloseButton = count > 0;
        feedback::NotificationButtons buttons;
        if (count == 0)
            buttons.push_back({Loca::Get("alert_button_not_now")});
        // The callback holds the data object and reads RatingValue at the click, because the
        // player chooses the stars only after this line has run.
        buttons.push_back({Loca::Get("button_rating"), [this, data](auto&) { Rate(data->RatingValue); },
            feedback::NotificationButtonType::Primary});
        _bus->Publish(feedback::ShowPopupMessage(this, {"RatingNotification", buttons, data}));
    }

private:
    void InitializeSelf() override
    {
        On<triggers::ActionExecutedMessage>([this](auto& message) {
            // The cast gives null for other kinds of action, and the condition below passes over
            // them.
            const auto* const action =
                dynamic_cast<const triggers::ShowSpecificNotificationAction*>(&message.Action);
            if (action && action->NotificationToShow == triggers::DefinedNotification::ShopRate)
                Show();
        });
        IsInitializedSelf = true;
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<app::PublisherPages> _pages;
};

}

std::unique_ptr<IRatingManager> MakeRatingManager(
    core::Service<core::IMessageBus> bus, core::Service<app::PublisherPages> pages)
{
    return std::make_unique<RatingManager>(bus, pages);
}

}
