/*
 * Passes each animation event on to listeners and then applies its effect to the entity's props,
 * visible parts or sounds. BindEntity must come first: it joins the handler to the entity's
 * animation module and watches its visual state. From then on OnAnimationEvent serves the
 * handler's own listeners, then the module, and last CarryOut. Listeners may change or end things
 * on the way, so handles are tested again between these steps.
 */
#include "animation/events/AnimationEventHandler.h"

#include "engine/base/Log.h"
#include "engine/scene/Object.h"
#include "feedback/sound/Sounds.h"
#include "park/agents/AnimationModule.h"
#include "park/agents/AttachmentModule.h"
#include "park/entities/SoundModule.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <algorithm>

namespace animation {
namespace {

// Searches depth first and begins with the object itself, so the handler's own object can be the
// match. Among equal names the first one reached wins.
engine::Object* FindBelow(engine::Object& object, const std::string& name)
{
    if (object.Name == name)
        return &object;
    for (const auto& child : object.Children()) {
        if (engine::Object* const found = FindBelow(*child, name))
            return found;
    }
    return nullptr;
}

}

const engine::Table AnimationEventHandler::kTable =
    engine::Describe<AnimationEventHandler, engine::Component>(
        "AnimationEventHandler", {{"EmptyHandedState", &AnimationEventHandler::EmptyHandedState}});

// A listener that registers twice is kept once, and so hears each event once.
void AnimationEventHandler::Register(engine::Handle<IAnimationEventListener> listener)
{
    if (std::ranges::find(_listeners, listener) == _listeners.end())
        _listeners.push_back(listener);
}

void AnimationEventHandler::BindEntity(world::GameEntity& entity)
{
    // Without an animation module the handler stays unbound, and OnAnimationEvent then returns at
    // once.
    const auto animations = entity.GetModule<park::AnimationModule>();
    if (!animations)
        return;
    _entity = &entity;
    animations->Events().AnimationEvent.Add(this);
    // The state name is compared at each change, so a later edit of EmptyHandedState takes effect
    // without binding again.
    _stateChanges = animations->AAC().VisualStateChanged.Subscribe([this](auto&, const std::string& state) {
        if (_entity && state == EmptyHandedState && _entity->HasModule<park::AttachmentModule>())
            _entity->GetModule<park::AttachmentModule>()->DetachAll();
    });
}

void AnimationEventHandler::OnAnimationEvent(const AnimationEventConfig& animationEvent)
{
    // A model that was replaced has left its entity, and lives to the end of the frame.
    if (!_entity || !GetObject().GetAbove<world::GameEntityComponent>())
        return;
    // The module is fetched before the listeners run, because one of them may end the entity. The
    // handle is tested only afterwards.
    const engine::Handle<park::AnimationModule> animations = _entity->GetModule<park::AnimationModule>();
    // The loop runs over a copy, so that Register and UnRegister can change the list meanwhile. A
    // listener removed during the event still hears this one.
    for (const auto& listener : std::vector(_listeners)) {
        if (listener)
            listener->OnAnimationEvent(animationEvent);
    }
    if (animations)
        animations->FireEvent(animationEvent.Type, animationEvent.Properties);
    static const std::string kThing = "OverrideSourceID";
    // The entity is tested once more after the calls above. An event that names no thing has
    // nothing to carry out.
    if (const std::string thing = animationEvent.GetPropertyValue(kThing); _entity && !thing.empty())
        CarryOut(animationEvent, thing);
}

void AnimationEventHandler::CarryOut(const AnimationEventConfig& event, const std::string& thing)
{
    const auto attachments = _entity->GetModule<park::AttachmentModule>();
    if (event.Type == "attachment") {
        if (attachments)
            attachments->Attach(thing, event.GetPropertyValue("TargetNode"));
        else
            PassOver(event, "the entity cannot carry anything");
    } else if (event.Type == "detachment") {
        // An entity without the module carries no props, so there is nothing to take off and
        // nothing to log.
        if (attachments)
            attachments->Detach(thing);
    } else if (event.Type == "visibility") {
        // A missing "IsVisible" counts as false and hides the part. Another word, such as "yes",
        // is logged and changes nothing.
        const std::optional<bool> isVisible = event.GetBoolValue("IsVisible", false);
        if (!isVisible)
            PassOver(event, "IsVisible is neither true nor false");
        else if (engine::Object* const part = FindBelow(GetObject(), thing))
            part->SetActive(*isVisible);
    } else if (event.Type == "sfx") {
        // The entity's own sound module has precedence; the general player serves entities without
        // one.
        if (const auto sounds = _entity->GetModule<park::SoundModule>())
            sounds->PlaySound(thing);
        else
            feedback::Sounds::PlaySound(thing);
    }
}

void AnimationEventHandler::PassOver(const AnimationEventConfig& event, const std::string& reason)
{
    // The insertion succeeds only the first time, so each event name is logged once, even if a
    // later reason differs.
    if (_passedOver.insert(event.Name).second)
        engine::Log(
            engine::LogKind::Warning, "the animation event '" + event.Name + "' is passed over: " + reason);
}

}
