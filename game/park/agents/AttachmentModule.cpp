#include "park/agents/AttachmentModule.h"

#include "animation/AnimationRepository.h"
#include "animation/AnimationView.h"
#include "engine/movement/Animator.h"
#include "engine/scene/Object.h"
#include "world/GameEntity.h"

#include <optional>

namespace park {
namespace {

// Owns the controller of a prop, and makes the Animator beside it show what that plays.
class AnimatedProp final : public engine::Component {
public:
    std::optional<animation::AutoAnimationController> Controller; // It has one once an entity carries it.

    void Update(float) override
    {
        if (Controller)
            _view.Show(*Controller, *GetObject().Get<engine::Animator>());
    }

    static const engine::Table kTable;

private:
    animation::AnimationView _view;
};

const engine::Table AnimatedProp::kTable = engine::Describe<AnimatedProp, engine::Component>("AnimatedProp");

}

void AttachmentModule::OnRendererInit()
{
    InitAttachmentContollers(
        park_view::ModelOf(*Owner())->GetAllBelow<AttachmentController>(engine::Inactive::Include));
}

void AttachmentModule::OnAnimationStep()
{
    _followers.ForEach([](animation::AutoAnimationController& follower) { follower.Player().Step(nullptr); });
}

void AttachmentModule::OnAttached(const Prop& prop)
{
    auto* const animated = prop.Instance->Get<AnimatedProp>();
    if (const auto carrier = Owner()->GetModule<AnimationModule>(); animated && carrier) {
        const auto config = core::EnsuredService<animation::AnimationRepository>()->GetConfig(prop.AssetId);
        animated->Controller.emplace(config, animation::Idles::Always)
            .StartListenForMasterAnimations(carrier->AAC());
        _followers.Add(&*animated->Controller);
    }
    _messageBus->Publish(AttachMessage{this, prop.Point, prop.Instance});
}

void AttachmentModule::OnDetached(const Prop& prop)
{
    auto* const animated = prop.Instance ? prop.Instance->Get<AnimatedProp>() : nullptr;
    if (!animated || !animated->Controller)
        return;
    _followers.Remove(&*animated->Controller);
    animated->Controller->StopListenForMasterAnimations();
}

}
