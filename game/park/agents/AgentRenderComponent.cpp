#include "animation/AnimationRepository.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/movement/Animator.h"
#include "engine/scene/Object.h"
#include "park/InstanceManager.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/ColorSchemeModule.h"
#include "park_view/entities/EntityRenderComponent.h"
#include "park_view/entities/MeshRenderModule.h"
#include "world/GameEntity.h"

namespace park {
namespace {

// Draws the agents, each in his own colours, and steps those whom no match has taken.
class AgentRenderComponent final : public park_view::EntityRenderComponent {
public:
    AgentRenderComponent() { _layerName = world::LAYER_AGENT; }

    void FixedUpdate(float) override
    {
        AgentGroup(_instanceManager->Current().EntityManager->GetEntitiesOfRendererLayer(_layerName)).Step();
    }

    static const engine::Table kTable;

private:
    // All parts that share the material of the figure's body get one copy of it.
    void CustomizePrefab(engine::Object& instance, world::GameEntity& entity) override
    {
        const auto colors = entity.GetModule<ColorSchemeModule>();
        const auto* const body = instance.GetBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Include);
        if (!colors || !body || !body->Material)
            return;
        const engine::Ref<engine::Material> shared = body->Material.Get();
        const auto own = engine::MakeRef<engine::Material>(*shared);
        for (auto* const part : instance.GetAllBelow<engine::MeshRenderer>(engine::Inactive::Include)) {
            if (part->Material.Get() == shared)
                part->Material = own;
        }
        colors->SetColorableMaterial(own);
    }
};

const engine::Table AgentRenderComponent::kTable =
    engine::Describe<AgentRenderComponent, park_view::EntityRenderComponent>("AgentRenderComponent");

// Makes the Animator beside it show what the agent does. The animator's machine has the numbers "velocity"
// and "direction", the switch "animate", which is on while a named animation plays, and the trigger
// "special", which enters the placeholder state "SpecialA".
class VisitorAnimatorController final : public engine::Component, public park_view::IEntityView {
public:
    void BindEntity(world::GameEntity& entity) override
    {
        _animator = GetObject().Get<engine::Animator>();
        _animations = entity.GetModule<AnimationModule>();
        _agent = entity.GetModule<AgentModule>();
        _motion = entity.GetModule<VisitorMotionModule>();
    }

    void Update(float seconds) override
    {
        if (!_animations || !_motion)
            return;
        _animator->IsPaused = _agent->HoldsPose;
        const bool isAnimated = ShowAnimation();
        const VisitorAnimatorState& target = _motion->GetActorAnimatorState();
        const auto ease = [&](engine::Fixed from, engine::Fixed to) {
            return isAnimated ? 0 : VisitorAnimatorState::Towards(from, to, kAgility, engine::Fixed(seconds));
        };
        _state = {ease(_state.Velocity, target.Velocity), ease(_state.Direction, target.Direction)};
        _animator->SetFloat("velocity", static_cast<float>(_state.Velocity));
        _animator->SetFloat("direction", static_cast<float>(_state.Direction));
        _animator->SetBool("animate", isAnimated);
    }

    static const engine::Table kTable;

private:
    static constexpr engine::Fixed kAgility = 6;

    // Returns whether a clip plays. Without its clip an animation shows the figure's motion.
    bool ShowAnimation()
    {
        const animation::AutoAnimationController& controller = _animations->AAC();
        const animation::AnimationPlayer& player = controller.Player();
        if (!player.CurrentAnimation())
            return _hasClip = false;
        if (std::exchange(_startCount, player.StartCount()) == player.StartCount())
            return _hasClip;
        const auto& clip = _repository->GetAnimation(controller.Config(), player.CurrentAnimation()->Name);
        _hasClip = static_cast<bool>(clip);
        if (_hasClip) {
            _animator->ReplaceClip("SpecialA", clip);
            _animator->SetTrigger("special");
        }
        return _hasClip;
    }

    engine::Handle<engine::Animator> _animator;
    engine::Handle<AgentModule> _agent;
    engine::Handle<AnimationModule> _animations;
    engine::Handle<VisitorMotionModule> _motion;
    core::EnsuredService<animation::AnimationRepository> _repository;
    VisitorAnimatorState _state;
    uint32_t _startCount = 0; // of the animation that is shown
    bool _hasClip = false;
};

const engine::Table VisitorAnimatorController::kTable =
    engine::Describe<VisitorAnimatorController, engine::Component>("VisitorAnimatorController");

}
}
