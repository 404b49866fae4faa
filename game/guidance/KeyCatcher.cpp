#include "engine/canvas/Pointers.h"
#include "engine/scene/Operations.h"
#include "engine/scene/Runtime.h"

#include <algorithm>

namespace guidance {
namespace {

// Stands on something that covers the screen, and keeps Return, Space and Escape from what lies behind it.
// While something else covers it in turn, such as an error, the keys are left to that.
class KeyCatcher final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Enabled() override
    {
        _hearing = engine::Runtime::Current().OnPhase(engine::Phase::Input, [this] { Hear(); });
        if (engine::Pointers* const pointers = engine::Pointers::Find()) {
            _markedBefore = pointers->IsKeyboardUsed() ? pointers->Selected() : nullptr;
            pointers->Select(nullptr);
        }
    }

    void Disabled() override
    {
        _hearing.End();
        engine::Pointers* const pointers = engine::Pointers::Find();
        if (pointers && pointers->IsKeyboardUsed() && _markedBefore && _markedBefore->IsActive())
            pointers->Select(_markedBefore.Get());
    }

    // This runs after `Pointers`, which has taken the keys that a marked button wants.
    void Hear()
    {
        std::vector<engine::KeyPress>& keys = engine::Input::Current().Keys;
        const auto caught = std::ranges::find_if(keys, IsCaught);
        if (caught == keys.end() || !engine::Pointers::Current().CanBeHit(GetObject()))
            return;
        const engine::KeyPress press = *caught;
        std::erase_if(keys, IsCaught);
        if (!press.Repeated)
            (press.Key == engine::Key::Back ? _onBack : _onConfirm)();
    }

    static bool IsCaught(const engine::KeyPress& press)
    {
        return press.Key == engine::Key::Return || press.Key == engine::Key::Space
            || press.Key == engine::Key::Back;
    }

    engine::Binding _onConfirm, _onBack;
    engine::Subscription _hearing;
    engine::Handle<engine::Object> _markedBefore;
};

const engine::Table KeyCatcher::kTable = engine::Describe<KeyCatcher, engine::Component>(
    "KeyCatcher", {{"OnConfirm", &KeyCatcher::_onConfirm}, {"OnBack", &KeyCatcher::_onBack}});

}
}
