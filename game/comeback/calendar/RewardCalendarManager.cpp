#include "comeback/calendar/RewardCalendarManager.h"

#include "app/account/UserMessages.h"
#include "core/InitializableService.h"
#include "feedback/popups/PopupPreviewManager.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"

namespace comeback {
namespace {

class RewardCalendarManager final : public IRewardCalendarManager,
                                    public feedback::IPopupPreviewHandler,
                                    public core::InitializableService {
public:
    RewardCalendarManager(core::Service<core::IMessageBus> bus, core::Service<net::IChanges> changes,
        core::Service<park::ParkSimulator> ticks)
        : _bus(bus)
        , _changes(changes)
        , _ticks(ticks)
    {
    }

    const IRewardCalendarData& CalendarData() const override
    {
        return *_changes->Club().User->RewardCalendar;
    }

    engine::Ref<IRewardCalendarTemplate> GetCurrentMonth() const override
    {
        const model::Club& club = _changes->Club();
        return club.User && club.User->RewardCalendar ? comeback::GetCurrentMonth(club) : nullptr;
    }

    void Show() override
    {
        if (GetCurrentMonth())
            _bus->Publish(feedback::ShowPopupMessage(
                this, {"RewardCalendarNotification", {}, engine::MakeRef<RewardCalendarNotificationData>()}));
    }

    void Collect(OnCollected done) override
    {
        _ticks->WhenAnswered([this, day = _daysBegun, done = std::move(done)] {
            engine::Ref<triggers::VOAction> reward;
            if (day == _daysBegun && IsCalendarRewardWaiting(_changes->Club())) {
                reward = GetReward(_changes->Club(), CalendarData().LoginDays);
                _changes->Make(CollectCalendarRewardCommand());
            }
            done(reward);
        });
    }

    std::vector<feedback::IPopupPreview> GetPreviews() override { return {}; } // The sidebar has its button.

private:
    void InitializeSelf() override
    {
        On<app::UserDataReceivedMessage>([this](auto&) { ShowIfDue(); });
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (!message.Simulation.CalendarAdvanced)
                return;
            ++_daysBegun;
            ShowIfDue();
        });
        IsInitializedSelf = true;
    }

    void ShowIfDue()
    {
        if (IsCalendarRewardWaiting(_changes->Club()))
            Show();
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<park::ParkSimulator> _ticks;
    int _daysBegun = 0; // in this run
};

}

std::unique_ptr<IRewardCalendarManager> MakeRewardCalendarManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<park::ParkSimulator> ticks)
{
    return std::make_unique<RewardCalendarManager>(bus, changes, ticks);
}

}
