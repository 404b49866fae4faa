#include "animation/AnimationView.h"
#include "animation/actors/MeshCombiner.h"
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
        auto* const combiner = instance.GetBelow<animation::MeshCombiner>(engine::Inactive::Include);
        auto* const body = instance.GetBelow<engine::SkinnedMeshRenderer>(engine::Inactive::Include);
        if ((!colors && !combiner) || !body || !body->Material)
            return;
        const engine::Ref<engine::Material> shared = body->Material.Get();
        body->OwnMaterial();
        const engine::Ref<engine::Material> own = body->Material.Get();
        for (auto* const part : instance.GetAllBelow<engine::MeshRenderer>(engine::Inactive::Include)) {
            if (part->Material.Get() == shared)
                part->Material = own;
        }
        if (colors)
            colors->SetColorableMaterial(own);
        if (combiner)
            combiner->Combine(own);
    }

    // The model's components have chosen its parts by now.
    void OnPrefabApplied(engine::Object& instance) override
    {
        if (auto* const combiner = instance.GetBelow<animation::MeshCombiner>(engine::Inactive::Include))
            combiner->SetComponentsSet(true);
    }
};

const engine::Table AgentRenderComponent::kTable =
    engine::Describe<AgentRenderComponent, park_view::EntityRenderComponent>("AgentRenderComponent");

// Makes the Animator beside it show what its agent or object does. The machine has what an AnimationView
// needs, and for an agent the numbers "velocity" and "direction".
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
        if (!_animations)
            return;
        _animator->IsPaused = _agent && _agent->HoldsPose;
        const bool isAnimated = _view.Show(_animations->AAC(), *_animator);
        if (!_motion)
            return;
        _state = isAnimated ? VisitorAnimatorState()
                            : VisitorAnimatorState::Towards(
                                _state, _motion->GetActorAnimatorState(), kAgility, engine::Fixed(seconds));
        _animator->SetFloat("velocity", static_cast<float>(_state.Velocity));
        _animator->SetFloat("direction", static_cast<float>(_state.Direction));
    }

    static const engine::Table kTable;

private:
    static constexpr engine::Fixed kAgility = 6;

    engine::Handle<engine::Animator> _animator;
    engine::Handle<AgentModule> _agent;
    engine::Handle<AnimationModule> _animations;
    engine::Handle<VisitorMotionModule> _motion;
    animation::AnimationView _view;
    VisitorAnimatorState _state;
};

const engine::Table VisitorAnimatorController::kTable =
    engine::Describe<VisitorAnimatorController, engine::Component>("VisitorAnimatorController");

}
}
