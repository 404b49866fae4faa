#include "engine/canvas/Control.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

// Clicks the button beside it again and again while it is held, faster and faster.
class ButtonClickDelay final : public engine::Component, public engine::IPress {
public:
    void OnPointerDown(engine::PointerEvent&) override { _clicking = StartRoutine(Click()); }
    void OnPointerUp(engine::PointerEvent&) override { _clicking.Stop(); }

    static const engine::Table kTable;

private:
    engine::Routine Click()
    {
        float delay = _startDelay;
        for (int ticks = _ticksToWait;;) {
            co_await engine::Seconds(delay);
            GetObject().Get<engine::Button>()->Click();
            if (delay <= _delayDecrease)
                continue;
            if (ticks > 0) {
                --ticks;
            } else {
                delay -= _delayDecrease;
                ticks = _ticksToWait;
            }
        }
    }

    float _startDelay = 0.25f, _delayDecrease = 0.1f; // seconds
    int _ticksToWait = 3; // clicks more before it gets faster
    engine::RoutineHandle _clicking;
};

const engine::Table ButtonClickDelay::kTable =
    engine::Describe<ButtonClickDelay, engine::Component>("ButtonClickDelay",
        {
            {"StartDelay", &ButtonClickDelay::_startDelay},
            {"DelayDecrease", &ButtonClickDelay::_delayDecrease},
            {"TicksToWait", &ButtonClickDelay::_ticksToWait},
        });

}
}
