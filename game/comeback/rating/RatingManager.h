#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"

#include <memory>

namespace app {
class PublisherPages;
}

namespace comeback {

// The prompt has its cross and the switch against further prompts from its second showing on.
struct RatingNotificationData : feedback::BaseNotificationData {
    int RatingValue = 0; // The popup notes here how many stars are chosen.
};

// Asks the player for one to five stars when a trigger says so, and leads him to the publisher's pages.
class IRatingManager : public core::IService {
public:
    // Four stars and more open the store's page and end the asking. Fewer open the page for feedback.
    virtual void Rate(int stars) = 0;
    virtual void DontShowAgain() = 0;
    virtual void Show() = 0; // It shows nothing unless the configuration names both pages.
};

std::unique_ptr<IRatingManager> MakeRatingManager(
    core::Service<core::IMessageBus>, core::Service<app::PublisherPages>);

}
