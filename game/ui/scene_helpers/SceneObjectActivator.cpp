#include "engine/scene/Object.h"

namespace ui {
namespace {

// Shows an object some seconds after its own start.
class SceneObjectActivator final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Started() override { StartRoutine(Activate()); }

    engine::Routine Activate()
    {
        co_await engine::Seconds(_activationDelay);
        if (_target)
            _target->SetActive(true);
    }

    engine::Handle<engine::Object> _target;
    float _activationDelay = 0;
};

const engine::Table SceneObjectActivator::kTable =
    engine::Describe<SceneObjectActivator, engine::Component>("SceneObjectActivator",
        {{"Target", &SceneObjectActivator::_target},
            {"ActivationDelay", &SceneObjectActivator::_activationDelay}});

}
}
