#include "core/Localization.h"
#include "match_flow/GameManager.h"
#include "model/app/Settings.h"
#include "model/club/PlayerRules.h"
#include "model/park/IncomeRules.h"
#include "net/Changes.h"
#include "park/ParkSimulator.h"
#include "ui/ViewModelBehavior.h"
#include "ui/text/FadingText.h"

#include <algorithm>

namespace start {
namespace {

constexpr float kShownSeconds = 4, kFadeSeconds = 0.5f;

bool IsSquadRested(const model::Club& club, const core::EpochTime& time)
{
    return std::ranges::all_of(club.User->Players, [&](const auto& player) {
        return ::club::StaminaAt(club, *player, time).Current >= ::club::MaxStaminaOf(*player);
    });
}

// Tells the player, if he wants it, when the cash box has filled and when his squad has rested. What happens
// during a match is told after it.
class Reminders final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<park::GameTickMessage>([this](auto&) { Look(); });
    }

    void Look()
    {
        if (_games->GetCurrentGame())
            return;
        const model::Club& club = _changes->Club();
        const app::Settings& wishes = *club.User->Settings;
        const bool isFull = park::SecondsUntilFull(club) == 0;
        if (wishes.NotificationIncomeFullEnabled && isFull && !_wasFull)
            Remind("push_notification_income_full");
        // Both moments are judged by the present squad, so that a drink or a sale reminds of nothing.
        if (wishes.NotificationStaminaFullEnabled && _lastLook && IsSquadRested(club, club.Now)
            && !IsSquadRested(club, _lastLook))
            Remind("push_notification_team_stamina_full");
        _wasFull = isFull;
        _lastLook = club.Now;
    }

    void Remind(const std::string& key)
    {
        const std::string text = core::Loca::Get(key + "_title") + "\n" + core::Loca::Get(key + "_text");
        _bus->Publish(ui::ShowFadingTextMessage{
            this, text, kShownSeconds, kFadeSeconds, ui::FadingTextSortLayer::Overlay, "Reminder"});
    }

    core::EnsuredService<net::IChanges> _changes;
    core::EnsuredService<match_flow::IGameManager> _games;
    core::EpochTime _lastLook; // It is empty before the first one.
    bool _wasFull = true; // A box that is full from the start is seen on the main screen.
};

const engine::Table Reminders::kTable = engine::Describe<Reminders, ui::ViewModelBehavior>("Reminders");

}
}
