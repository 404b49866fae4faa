#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "feedback/popups/NotificationData.h"
#include "model/app/VORewardCalendarData.h"
#include "model/comeback/RewardCalendar.h"

#include <functional>
#include <memory>

namespace net {
class IChanges;
}
namespace park {
class ParkSimulator;
}

namespace comeback {

using IRewardCalendarData = app::VORewardCalendarData;

struct RewardCalendarNotificationData : feedback::BaseNotificationData { };

// Shows the calendar whenever a day's reward begins to wait. The rules are in
// model/comeback/RewardCalendar.h.
class IRewardCalendarManager : public core::IService {
public:
    // It is told the reward, or an empty one when nothing was collected. Its screen may be gone by then.
    using OnCollected = std::function<void(const engine::Ref<triggers::VOAction>&)>;

    virtual const IRewardCalendarData& CalendarData() const = 0;
    // It is empty before the login and for a month without a template.
    virtual engine::Ref<IRewardCalendarTemplate> GetCurrentMonth() const = 0;
    virtual void Show() = 0;
    // Takes today's reward, once no tick is unanswered. If an answer brings another day, it takes nothing.
    virtual void Collect(OnCollected done) = 0;
};

std::unique_ptr<IRewardCalendarManager> MakeRewardCalendarManager(
    core::Service<core::IMessageBus>, core::Service<net::IChanges>, core::Service<park::ParkSimulator>);

}
