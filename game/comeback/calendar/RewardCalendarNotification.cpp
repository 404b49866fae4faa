/*
 * Draws the month's rewards as a popup and turns its button, or its closing, into a request to the
 * calendar manager. Refresh rebuilds the view from the current calendar data when the popup gets
 * its data, when the simulation advances the calendar and when a collect has been answered. After
 * a reward was taken, a routine lets the popup linger and then closes it. An advance of the
 * calendar or a close by the player stops that routine first.
 */
#include "comeback/calendar/RewardCalendarManager.h"
#include "core/Localization.h"
#include "feedback/hints/HintViewModel.h"
#include "feedback/popups/BaseNotification.h"
#include "model/park/ParkChanges.h"
#include "net/Changes.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"

#include <fmt/format.h>

namespace comeback {
namespace {

using core::Loca;
using triggers::ActionViewModel;

constexpr int kLastDay = 25; // The days are numbered down from it, however many the month has.
constexpr double kLingerSeconds = 1.5;

// One day of the calendar.
class RewardCalendarActionViewModel final : public engine::Component {
public:
    // Today's card has the active mark until it is collected, and then the effect together with
    // the collected mark. An earlier day has the collected mark alone, and a coming day has none
    // of the three.
    void SetData(const engine::Ref<triggers::VOAction>& action, bool collected, bool activeDay)
    {
        _reward->Show(action);
        ui::SetShown(_collected, collected);
        ui::SetShown(_activeDay, activeDay && !collected);
        ui::SetShown(_activeDayCollectEffect, activeDay && collected);
    }

    static const engine::Table kTable;

private:
    engine::Handle<ActionViewModel> _reward;
    engine::Handle<engine::Object> _collected, _activeDay, _activeDayCollectEffect;
};

const engine::Table RewardCalendarActionViewModel::kTable =
    engine::Describe<RewardCalendarActionViewModel, engine::Component>("RewardCalendarActionViewModel",
        {
            {"Reward", &RewardCalendarActionViewModel::_reward},
            {"Collected", &RewardCalendarActionViewModel::_collected},
            {"ActiveDay", &RewardCalendarActionViewModel::_activeDay},
            {"ActiveDayCollectEffect", &RewardCalendarActionViewModel::_activeDayCollectEffect},
        });

// The month's rewards, with today's on a large card. Every way out of it collects.
class RewardCalendarNotification final
    : public feedback::AbstractNotification<RewardCalendarNotificationData> {
public:
    void CollectReward()
    {
        // Close comes through here as well, so a reward that is already collected must not be
        // asked for again.
        if (!IsOpen() || !_calendar->CalendarData().RewardCollectible)
            return;
        _redeemButton->SetInteractable(false);
        // The answer may wait for a tick and come after this popup is gone, so the callback holds
        // a handle and tests it instead of relying on `this`.
        _calendar->Collect([self = engine::Handle(this)](const auto& reward) {
            if (self)
                self->OnCollected(reward);
        });
    }

    void Close() override
    {
        // This has to come before the base class closes the popup, because CollectReward does
        // nothing unless the popup is open.
        CollectReward();
        _closing.Stop();
        BaseNotification::Close();
    }

    static const engine::Table kTable;

private:
    void ProcessData(const RewardCalendarNotificationData&) override { Refresh(); }

    void Init() override
    {
        BaseNotification::Init();
        On<park::ParkBackendSimulationMessage>([this](auto& message) {
            if (!message.Simulation.CalendarAdvanced || !IsOpen())
                return;
            _closing.Stop(); // It would collect a day that the player has not seen.
            // The new day may belong to a month without a template, and Refresh dereferences the
            // month. The popup then closes through the base class, which skips the collecting in
            // this class's Close.
            if (_calendar->GetCurrentMonth())
                Refresh();
            else
                BaseNotification::Close();
        });
    }

    void Refresh()
    {
        const IRewardCalendarData& data = _calendar->CalendarData();
        const auto month = _calendar->GetCurrentMonth();
        const std::string monthName = Loca::Get(fmt::format("month_{}_name", month->Month));
        _frame->SetTitle(Loca::Get("reward_calendar_title", {{"month", monthName}}));
        // The list is aligned at its end, so that the last reward falls on day 25. With 10 rewards
        // the first day is 25 + 1 - 10 = 16, and index 9 is day 25. With 28 rewards it starts at
        // -2, and index 27 is day 25 again.
        const int firstDay = kLastDay + 1 - static_cast<int>(month->Rewards.size());
        _rewardList->Show<RewardCalendarActionViewModel>(
            month->Rewards, [&](auto& view, auto& reward, int index) {
                const int day = firstDay + index;
                const bool isToday = day == data.LoginDays;
                // Days before today are drawn as collected without a further test, and today only
                // when its reward is no longer collectible. With LoginDays at 18 and the reward
                // taken, day 18 is marked and day 19 is not.
                view.SetData(reward, day < data.LoginDays || (isToday && !data.RewardCollectible), isToday);
            });
        _day->SetText(
            Loca::Get(data.RewardCollectible ? "reward_calendar_day" : "reward_calendar_day_collected",
                {{"day", data.LoginDays}}));
        _today->Show(GetReward(_changes->Club(), data.LoginDays),
            data.RewardCollectible ? ActionViewModel::Look::Golden : ActionViewModel::Look::Plain);
        // This takes back the disabling in CollectReward, which matters when the collect took
        // nothing or a new day has begun. The two lines below show one button or the other,
        // depending on whether there is something to collect.
        _redeemButton->SetInteractable(true);
        _redeemButton->GetObject().SetActive(data.RewardCollectible);
        _okButton->SetActive(!data.RewardCollectible);

        // The default reward may be missing or of a kind that cannot be displayed. The hint is
        // then hidden, so that no text of an earlier Refresh stays.
        if (const auto usual = engine::RefCast<triggers::IVisualizableAction>(month->DefaultReward)) {
            const triggers::ActionDisplay display = triggers::DisplayOf(*usual);
            const std::string reward = display.AmountText + " " + display.Name;
            _hint->Show({"reward_advisor", Loca::Get("advisor_reward_calendar_text", {{"reward", reward}})});
        } else {
            _hint->Hide();
        }
    }

    // The popup may have been closed while the collecting waited.
    void OnCollected(const engine::Ref<triggers::VOAction>& reward)
    {
        // The effect comes before the test for an open popup, so a reward that was collected by
        // closing still gets it while the object lives. It also starts before Refresh fills the
        // card anew.
        if (const auto shown = engine::RefCast<triggers::IVisualizableAction>(reward))
            triggers::PlayExecuteEffect(*_bus.Service(), *shown, _today->IconPosition());
        if (!IsOpen())
            return;
        Refresh();
        // With an empty reward the popup stays open and shows the refreshed day.
        if (reward)
            _closing = StartRoutine(CloseSoon());
    }

    engine::Routine CloseSoon()
    {
        co_await engine::Seconds(kLingerSeconds);
        // The Close of this class would try to collect once more and would stop the very routine
        // that is calling it.
        BaseNotification::Close();
    }

    engine::Handle<ui::ListConfig> _rewardList;
    engine::Handle<engine::Label> _day;
    engine::Handle<ActionViewModel> _today;
    engine::Handle<engine::Button> _redeemButton;
    engine::Handle<engine::Object> _okButton;
    engine::Handle<feedback::HintViewModel> _hint;
    core::EnsuredService<IRewardCalendarManager> _calendar;
    core::EnsuredService<net::IChanges> _changes;
    engine::RoutineHandle _closing;
};

const engine::Table RewardCalendarNotification::kTable =
    engine::Describe<RewardCalendarNotification, feedback::BaseNotification>("RewardCalendarNotification",
        {
            {"RewardList", &RewardCalendarNotification::_rewardList},
            {"Day", &RewardCalendarNotification::_day},
            {"Today", &RewardCalendarNotification::_today},
            {"RedeemButton", &RewardCalendarNotification::_redeemButton},
            {"OkButton", &RewardCalendarNotification::_okButton},
            {"Hint", &RewardCalendarNotification::_hint},
        },
        {{"CollectReward", &RewardCalendarNotification::CollectReward}});

}
}
