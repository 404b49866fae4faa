#include "engine/canvas/Control.h"
#include "engine/canvas/Pointers.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"

// Small components for prefabs, which no other code knows.
namespace ui {
namespace {

// A press that moves this far becomes a drag: the finer the screen, the more pixels.
class EventSystemDpiConverter final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        int& threshold = GetObject().Get<engine::Pointers>()->DragThreshold;
        threshold = threshold * static_cast<int>(engine::Screen::Current().DotsPerInch) / _baseDpi;
    }

    int _baseDpi = 170;
};

const engine::Table EventSystemDpiConverter::kTable =
    engine::Describe<EventSystemDpiConverter, engine::Component>(
        "EventSystemDpiConverter", {{"baseDpi", &EventSystemDpiConverter::_baseDpi}});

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

// Shows something a while after it is shown itself.
class ShowHandAfterDelay final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        _hand->SetActive(false);
        StartRoutine(Show());
    }

    engine::Routine Show()
    {
        co_await engine::Seconds(_delay);
        _hand->SetActive(true);
    }

    engine::Handle<engine::Object> _hand;
    float _delay = 0; // seconds
};

const engine::Table ShowHandAfterDelay::kTable = engine::Describe<ShowHandAfterDelay, engine::Component>(
    "ShowHandAfterDelay", {{"Hand", &ShowHandAfterDelay::_hand}, {"Delay", &ShowHandAfterDelay::_delay}});

}
}
