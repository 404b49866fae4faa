#include "engine/scene/Component.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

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
