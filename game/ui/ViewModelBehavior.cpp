#include "ui/ViewModelBehavior.h"

#include "core/Localization.h"
#include "engine/scene/Object.h"
#include "feedback/popups/PopupMessages.h"

namespace ui {
namespace {

constexpr const char* kTimer = "TimerEvent";

}

const engine::Table ViewModelBehavior::kTable =
    engine::Describe<ViewModelBehavior, engine::Component>("ViewModelBehavior");

void ViewModelBehavior::AddSubscribtionForCleanup(engine::Subscription subscription)
{
    _tokens.push_back(std::move(subscription));
}

void ViewModelBehavior::StartTimer(float seconds)
{
    _timerInterval = seconds;
    StartRoutine(TickOnAndOn(), kTimer);
}

void ViewModelBehavior::StopTimer() { StopRoutines(kTimer); }

void ViewModelBehavior::ShowPopup(const std::string& text, const std::string& title, const std::string& icon)
{
    _bus->Publish(feedback::ShowTextMessage(
        this, text, title.empty() ? core::Loca::Get("general_error") : title, icon));
}

void ViewModelBehavior::Enabled()
{
    Init();
    if (IsActiveAndEnabled()) // Init may have hidden it
        StartRoutine(InitLate());
}

void ViewModelBehavior::Disabled()
{
    StopTimer();
    // Also when DeInit fails: what is hidden must hear of nothing.
    const std::vector<engine::Subscription> ending = std::exchange(_tokens, {});
    DeInit();
}

engine::Routine ViewModelBehavior::InitLate()
{
    co_await engine::RealSeconds(0.1);
    LateInit();
}

engine::Routine ViewModelBehavior::TickOnAndOn()
{
    for (;;) {
        OnTimerTick();
        co_await engine::Seconds(_timerInterval);
    }
}

}
