#include "comeback/calendar/RewardCalendarManager.h"
#include "engine/scene/Object.h"
#include "net/ClubChangedMessage.h"
#include "ui/ViewModelBehavior.h"

namespace comeback {
namespace {

// Shows the sidebar's button for the calendar while the month has rewards.
class RewardCalendarButton final : public ui::ViewModelBehavior {
public:
    void Open() { _calendar->Show(); }

    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<net::ClubChangedMessage>([this](auto&) { Refresh(); });
        Refresh();
    }

    void Refresh() { _button->SetActive(static_cast<bool>(_calendar->GetCurrentMonth())); }

    engine::Handle<engine::Object> _button;
    core::EnsuredService<IRewardCalendarManager> _calendar;
};

const engine::Table RewardCalendarButton::kTable =
    engine::Describe<RewardCalendarButton, ui::ViewModelBehavior>("RewardCalendarButton",
        {{"Button", &RewardCalendarButton::_button}}, {{"Open", &RewardCalendarButton::Open}});

}
}
