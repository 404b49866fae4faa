#pragma once

#include "animation/events/AnimationEventProvider.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "park_view/entities/MeshRenderModule.h"

#include <set>
#include <string>
#include <vector>

namespace animation {

// Carries out the animation events of its model's entity. The property "OverrideSourceID" names a thing, and
// the event's type says what becomes of it:
//     attachment   the prop is attached at the point "TargetNode", or else at its own target
//     detachment   the prop is taken off
//     visibility   the object below this one is shown or hidden, as "IsVisible" says
//     sfx          the sound is played
// Other types, "hit" among them, reach only the listeners: its own, and those of the entity's
// AnimationModule.
class AnimationEventHandler final : public engine::Component,
                                    public park_view::IEntityView,
                                    public IAnimationEventListener {
public:
    std::string EmptyHandedState; // Entering this visual state takes all props off, in whatever way he came.

    // A change during an event counts from the next one on.
    void Register(engine::Handle<IAnimationEventListener> listener);
    void UnRegister(engine::Handle<IAnimationEventListener> listener) { std::erase(_listeners, listener); }

    void BindEntity(world::GameEntity& entity) override;
    void OnAnimationEvent(const AnimationEventConfig& animationEvent) override;

    static const engine::Table kTable;

private:
    void CarryOut(const AnimationEventConfig& event, const std::string& thing);
    void PassOver(const AnimationEventConfig& event, const std::string& reason);

    engine::Handle<world::GameEntity> _entity;
    std::vector<engine::Handle<IAnimationEventListener>> _listeners;
    std::set<std::string> _passedOver; // The log has told of these events.
    engine::Subscription _stateChanges;
};

}
