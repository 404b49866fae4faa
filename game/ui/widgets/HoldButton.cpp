#include "engine/canvas/Events.h"
#include "engine/scene/Operations.h"

#include <utility>

namespace ui {
namespace {

// Tells when a pointer goes down on its object and when it is lifted. Being hidden counts as a lift.
class HoldButton final : public engine::Component, public engine::IPress {
public:
    void OnPointerDown(engine::PointerEvent&) override
    {
        _isHeld = true;
        _onDown();
    }
    void OnPointerUp(engine::PointerEvent&) override { LetGo(); }
    void Disabled() override { LetGo(); }

    static const engine::Table kTable;

private:
    void LetGo()
    {
        if (std::exchange(_isHeld, false))
            _onUp();
    }

    engine::Binding _onDown, _onUp;
    bool _isHeld = false;
};

const engine::Table HoldButton::kTable = engine::Describe<HoldButton, engine::Component>(
    "HoldButton", {{"OnDown", &HoldButton::_onDown}, {"OnUp", &HoldButton::_onUp}});

}
}
