#include "app/reminders/PushNotificationsManager.h"
#include "engine/text/TextBlock.h"
#include "match_flow/GameManager.h"
#include "ui/ViewModelBehavior.h"
#include "ui/text/FadingText.h"

#include <deque>

namespace start {
namespace {

constexpr float kShownSeconds = 4, kFadeSeconds = 0.5f;

// Shows the reminders that come due while the player is in the game, one plate after the other. What comes
// due during a match is told after it.
class Reminders final : public ui::ViewModelBehavior {
public:
    static const engine::Table kTable;

private:
    void Init() override
    {
        ViewModelBehavior::Init();
        On<app::ReminderDueMessage>([this](auto& message) {
            _waiting.push_back(
                engine::WithoutMarkup(message.Title) + "\n" + engine::WithoutMarkup(message.Text));
            if (!_showing.IsRunning())
                _showing = StartRoutine(ShowAll());
        });
    }

    engine::Routine ShowAll()
    {
        while (!_waiting.empty()) {
            co_await engine::Until([this] { return !_games->GetCurrentGame(); });
            _bus->Publish(ui::ShowFadingTextMessage{this, _waiting.front(), kShownSeconds, kFadeSeconds,
                ui::FadingTextSortLayer::Overlay, "Reminder"});
            _waiting.pop_front();
            co_await engine::Seconds(kShownSeconds + kFadeSeconds);
        }
    }

    core::EnsuredService<match_flow::IGameManager> _games;
    std::deque<std::string> _waiting;
    engine::RoutineHandle _showing;
};

const engine::Table Reminders::kTable = engine::Describe<Reminders, ui::ViewModelBehavior>("Reminders");

}
}
