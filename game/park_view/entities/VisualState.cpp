/*
 * Makes the parts of a model follow the flags of its entity. The binding collects the entity's
 * flag providers and listens to them; at each change, and when it is enabled or bound, it hands
 * itself to the parts below it, which ask it for the flags they need. The parts switch a renderer,
 * a whole object, an animator's parameter or an agent's animation. A separate component passes
 * clicks from a collider inside a model to an object above it.
 */
#include "park_view/entities/VisualState.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/movement/Animator.h"
#include "park/agents/AnimationModule.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <algorithm>

namespace park_view {

const engine::Table VisualGameEntityBinding::kTable =
    engine::Describe<VisualGameEntityBinding, engine::Component>("VisualGameEntityBinding");

void VisualGameEntityBinding::SetEntity(engine::Handle<world::GameEntity> entity)
{
    // Binding the same entity again throws too, so ClearEntity has to come first.
    if (_entity)
        throw engine::Error("VisualGameEntityBinding is not reusable");
    ClearEntity();
    _entity = entity;
    _visualStateModules = entity->GetModules<IVisualStateProvider>();
    for (const auto& provider : _visualStateModules)
        _changes.push_back(provider->OnStateChanged.Subscribe([this] { OnVisualStateChanged(); }));
    // The parts take their first look from the flags as they are now, without waiting for a
    // change.
    OnVisualStateChanged();
}

// Ends the subscriptions together with the list. The parts are not told, so they keep their last
// look until the next update.
void VisualGameEntityBinding::ClearEntity()
{
    _changes.clear();
    _visualStateModules.clear();
    _entity = nullptr;
}

// One provider with the flag is enough. Without an entity the list is empty and every flag counts
// as not given.
bool VisualGameEntityBinding::HasStateFlag(const std::string& stateFlag) const
{
    return std::ranges::any_of(_visualStateModules,
        [&](const auto& provider) { return provider && provider->HasVisualState(stateFlag); });
}

// The parts are searched anew each time, so one that was added since the last change is reached
// too. Enabled can lead here before an entity is bound: then a FlagSwitch with a required flag is
// off, and one with forbidden flags only is on.
void VisualGameEntityBinding::OnVisualStateChanged()
{
    for (IVisualStateComponent* const part : GetObject().GetAllBelow<IVisualStateComponent>())
        part->UpdateVisibility(*this);
}

namespace {

// Shows something while the entity has all of the required flags and none of the forbidden ones.
class FlagSwitch : public engine::Component, public IVisualStateComponent {
public:
    static const engine::Table kTable;

protected:
    bool IsStateGiven(const VisualGameEntityBinding& binding) const
    {
        // With the prefix "door." and the required flag "open" the binding is asked for
        // "door.open". An empty list sets no condition, so with both empty the result is true.
        const auto has = [&](const std::string& flag) { return binding.HasStateFlag(_prefix + flag); };
        return std::ranges::all_of(_required, has) && std::ranges::none_of(_forbidden, has);
    }

private:
    std::vector<std::string> _required, _forbidden;
    std::string _prefix; // of every flag
};

const engine::Table FlagSwitch::kTable = engine::Describe<FlagSwitch, engine::Component>("FlagSwitch",
    {
        {"RequiredStateFlags", &FlagSwitch::_required},
        {"ForbiddenStateFlags", &FlagSwitch::_forbidden},
        {"Prefix", &FlagSwitch::_prefix},
    });

// Switches the renderer of its own object, and the collider if there is one.
class VisualStateComponent final : public FlagSwitch {
public:
    void UpdateVisibility(const VisualGameEntityBinding& binding) override
    {
        const bool isGiven = IsStateGiven(binding);
        engine::Handle<engine::MeshRenderer>(GetObject().Get<engine::MeshRenderer>())->SetEnabled(isGiven);
        if (auto* const collider = GetObject().Get<engine::Collider>())
            collider->SetEnabled(isGiven);
    }

    static const engine::Table kTable;
};

const engine::Table VisualStateComponent::kTable =
    engine::Describe<VisualStateComponent, FlagSwitch>("VisualStateComponent");

// Switches a whole object, the one set as VisualStateObject, instead of single components. With
// none set it does nothing.
class VisualStateComponentGameObject final : public FlagSwitch {
public:
    void UpdateVisibility(const VisualGameEntityBinding& binding) override
    {
        if (_object)
            _object->SetActive(IsStateGiven(binding));
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Object> _object;
};

const engine::Table VisualStateComponentGameObject::kTable =
    engine::Describe<VisualStateComponentGameObject, FlagSwitch>(
        "VisualStateComponentGameObject", {{"VisualStateObject", &VisualStateComponentGameObject::_object}});

// Keeps a parameter of the animator on its own object equal to one flag.
class VisualStateAnimatorComponent final : public engine::Component, public IVisualStateComponent {
public:
    void UpdateVisibility(const VisualGameEntityBinding& binding) override
    {
        const engine::Handle<engine::Animator> animator = GetObject().Get<engine::Animator>();
        animator->SetBool(_animatorBool, binding.HasStateFlag(_state));
    }

    static const engine::Table kTable;

private:
    // _state is the flag as the providers know it, without a prefix; _animatorBool names the
    // parameter.
    std::string _state, _animatorBool;
};

const engine::Table VisualStateAnimatorComponent::kTable =
    engine::Describe<VisualStateAnimatorComponent, engine::Component>("VisualStateAnimatorComponent",
        {
            {"State", &VisualStateAnimatorComponent::_state},
            {"AnimatorBool", &VisualStateAnimatorComponent::_animatorBool},
        });

struct StateAnimationBinding {
    std::string VisualState; // a flag
    std::string AnimationState;

    static const engine::Table kTable;
};

const engine::Table StateAnimationBinding::kTable =
    engine::Describe<StateAnimationBinding>("StateAnimationBinding",
        {{"VisualState", &StateAnimationBinding::VisualState},
            {"AnimationState", &StateAnimationBinding::AnimationState}});

// Puts an agent into the animation state of the first listed flag that he has, or into "default".
class VisualStateAnimationComponent final : public engine::Component, public IVisualStateComponent {
public:
    void UpdateVisibility(const VisualGameEntityBinding& binding) override
    {
        // The order of the list is the priority: with "selected" before "sleeping" and both flags
        // given, the animation of "selected" is taken.
        const auto given = std::ranges::find_if(
            _bindedStates, [&](auto& entry) { return binding.HasStateFlag(entry.VisualState); });
        const std::string target = given == _bindedStates.end() ? "default" : given->AnimationState;
        // A change of any flag leads here, so a target that has been reached already must not be
        // started again.
        if (!binding.Entity() || target == _currentState)
            return;
        binding.Entity()->GetModule<park::AnimationModule>()->SetVisualState(
            target, [self = engine::Handle(this), target](animation::AnimationResult result) {
                // The answer may come after the component is gone, which the handle shows. Only a
                // success is recorded, so a target that was not reached is asked for again at the
                // next update that wants it.
                if (self && result == animation::AnimationResult::Success)
                    self->_currentState = target;
            });
    }

    static const engine::Table kTable;

private:
    std::vector<StateAnimationBinding> _bindedStates;
    std::string _currentState; // the last one that was reached
};

const engine::Table VisualStateAnimationComponent::kTable =
    engine::Describe<VisualStateAnimationComponent, engine::Component>(
        "VisualStateAnimationComponent", {{"BindedStates", &VisualStateAnimationComponent::_bindedStates}});

// Stands on a collider inside a model and passes the pointer on to the nearest clickable object above it.
class ClickColliderProxy final : public engine::Component, public world::IClickableSceneObject {
public:
    void OnClicked(world::Cell cell) override
    {
        if (IClickableSceneObject* const target = Target())
            target->OnClicked(cell);
    }
    void OnPointerEnter() override
    {
        if (IClickableSceneObject* const target = Target())
            target->OnPointerEnter();
    }
    void OnPointerExit() override
    {
        if (IClickableSceneObject* const target = Target())
            target->OnPointerExit();
    }
    bool OnDrag(glm::vec3) override { return false; }

    static const engine::Table kTable;

private:
    // The search starts at the parent because the proxy is clickable itself and must not become
    // its own target.
    IClickableSceneObject* Target() const { return GetObject().Parent()->GetAbove<IClickableSceneObject>(); }
};

const engine::Table ClickColliderProxy::kTable =
    engine::Describe<ClickColliderProxy, engine::Component>("ClickColliderProxy");

}
}
