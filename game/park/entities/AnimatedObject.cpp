#include "park/entities/AnimatedObject.h"

#include "engine/scene/Collider.h"
#include "engine/scene/Object.h"
#include "park/agents/AnimationModule.h"
#include "park/entities/GameObjectDefinition.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <algorithm>

namespace park {
namespace {

const std::string kTriggeredState = "triggered";

class TriggeredStateModule final : public world::IGameEntityModule,
                                   public world::IPlayerTriggerHandler,
                                   public IAnimationStepListener {
public:
    void OnPlayerEnterTrigger() override { ++_contacts; }
    void OnPlayerExitTrigger() override { --_contacts; }

    void OnAnimationStep() override
    {
        _stepsLeft = _contacts > 0 ? kLingeringSteps : std::max(_stepsLeft - 1, 0);
        const std::string& wanted = _stepsLeft > 0 ? kTriggeredState : kRestingState;
        // The way into the last state is played to its end first.
        const animation::AnimationPlayer& player = Owner()->GetModule<AnimationModule>()->AAC().Player();
        if (wanted != Owner()->Renderer()->State() && player.IsInterruptible())
            Owner()->Renderer()->SetState(wanted);
    }

private:
    // A new state brings a new model, whose trigger notices only in its first frame who is there.
    static constexpr int kLingeringSteps = 30;
    static inline const std::string kRestingState;

    int _contacts = 0;
    int _stepsLeft = 0;
};

// Tells the nearest handler at or above its object when an agent enters or leaves the TriggerBox beside it.
class EntityPlayerCollisionTrigger final : public engine::Component {
public:
    void Created() override
    {
        GetObject().SetLayer("PlayerCollision");
        engine::TriggerBox& box = *engine::Handle(GetObject().Get<engine::TriggerBox>());
        _entering = box.Entered.Subscribe([this](engine::Collider& other) { OnEntered(other); });
        _leaving = box.Left.Subscribe([this](engine::Collider* other) { OnLeft(other); });
    }

    static const engine::Table kTable;

private:
    void OnEntered(engine::Collider& other)
    {
        const auto* const shown = other.GetObject().GetAbove<world::GameEntityComponent>();
        if (!shown || !shown->GameEntity() || !shown->GameEntity()->HasModule<AgentModule>())
            return;
        if (!_entityComponent)
            _entityComponent = GetObject().GetAbove<world::IPlayerTriggerHandler>();
        if (!_entityComponent)
            return;
        _inside.emplace_back(&other);
        _entityComponent->OnPlayerEnterTrigger();
    }

    // Null stands for a collider that is gone, and so does its handle.
    void OnLeft(engine::Collider* other)
    {
        const auto found = std::ranges::find(_inside, other, &engine::Handle<engine::Collider>::Get);
        if (found == _inside.end())
            return;
        _inside.erase(found);
        if (_entityComponent)
            _entityComponent->OnPlayerExitTrigger();
    }

    engine::Handle<world::IPlayerTriggerHandler> _entityComponent;
    std::vector<engine::Handle<engine::Collider>> _inside;
    engine::Subscription _entering, _leaving;
};

const engine::Table EntityPlayerCollisionTrigger::kTable =
    engine::Describe<EntityPlayerCollisionTrigger, engine::Component>("EntityPlayerCollisionTrigger");

}

void AddAnimatedObjectModules(world::GameEntity& entity)
{
    if (!std::ranges::count(entity.GetModule<GameObjectDefinition>()->Components, "animatedobject",
            &GameObjectComponentRef::type))
        return;
    AddAnimationModule(entity, animation::Idles::Always);
    if (entity.Renderer()->HasState(kTriggeredState))
        entity.AddModule(engine::MakeRef<TriggeredStateModule>());
}

}
