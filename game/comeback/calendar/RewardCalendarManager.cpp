/*
 * Decides when the calendar popup appears and carries out the collecting of a day's reward.
 * Received user data and an advanced calendar lead straight to ShowIfDue, while the end of the
 * tutorial gets there through a short coroutine. Collecting is put off until the park's ticks are
 * answered. The simulation message that advances the calendar also raises a counter, by which the
 * delayed callback sees whether the day it was asked for is still the current one.
 */
#include "comeback/calendar/RewardCalendarManager.h"

#include "app/account/UserManager.h"
#include "app/account/UserMessages.h"
#include "core/CoroutineStarter.h"
#include "core/InitializableService.h"
#include "feedback/popups/PopupPreviewManager.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"

namespace comeback {
namespace {

constexpr double kWelcomeSeconds = 0.5; // So soon after the first main window has opened, the welcome plays.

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
        // The user and the calendar must both exist here. GetCurrentMonth tests for them, so it
        // can be asked earlier.
        return *_changes->Club().User->RewardCalendar;
    }

    engine::Ref<IRewardCalendarTemplate> GetCurrentMonth() const override
    {
        const model::Club& club = _changes->Club();
        return club.User && club.User->RewardCalendar ? comeback::GetCurrentMonth(club) : nullptr;
    }

    void Show() override
    {
        // The popup dereferences the month when it fills itself, so without a month none is
        // published.
        if (GetCurrentMonth())
            _bus->Publish(feedback::ShowPopupMessage(
                this, {"RewardCalendarNotification", {}, engine::MakeRef<RewardCalendarNotificationData>()}));
    }

    void Collect(OnCollected done) override
    {
        // The counter is copied at the call and compared when the callback runs. If it was 3 and
        // an answered tick advances the calendar, it is 4 by then, and the reward stays empty.
        _ticks->WhenAnswered([this, day = _daysBegun, done = std::move(done)] {
            engine::Ref<triggers::VOAction> reward;
            if (day == _daysBegun && IsCalendarRewardWaiting(_changes->Club())) {
                // The reward is looked up before the command is made, so the lookup sees the
                // calendar as it was before the collecting.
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
        On<app::TutorialFinishedMessage>([this](auto&) { _starter->StartCoroutine(ShowAfterWelcome()); });
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (!message.Simulation.CalendarAdvanced)
                return;
            // It is raised even if no popup follows, because a waiting Collect compares its copy
            // with it.
            ++_daysBegun;
            ShowIfDue();
        });
        IsInitializedSelf = true;
    }

    // A new club sees the calendar once it has been welcomed.
    void ShowIfDue()
    {
        if (_changes->Club().User->TutorialFinished && IsCalendarRewardWaiting(_changes->Club()))
            Show();
    }

    // The main window that ends the tutorial begins the welcome too, and popups that come later wait for it.
    engine::Routine ShowAfterWelcome()
    {
        co_await engine::Seconds(kWelcomeSeconds);
        ShowIfDue();
    }

    core::Service<core::IMessageBus> _bus;
    core::Service<net::IChanges> _changes;
    core::Service<park::ParkSimulator> _ticks;
    core::EnsuredService<core::ICoroutineStarter> _starter;
    int _daysBegun = 0; // in this run
};

}

std::unique_ptr<IRewardCalendarManager> MakeRewardCalendarManager(core::Service<core::IMessageBus> bus,
    core::Service<net::IChanges> changes, core::Service<park::ParkSimulator> ticks)
{
    return std::make_unique<RewardCalendarManager>(bus, changes, ticks);
}

}
