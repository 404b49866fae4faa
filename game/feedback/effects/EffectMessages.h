#pragma once

#include "core/MessageBus.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"

#include <functional>

namespace engine {
class Object;
}

namespace feedback {

// Effects of the game lie below the windows, those of the overlay above everything.
enum class EffectLayer { Ingame, Overlay };

using OnEffectDone = std::function<void()>;

class IEffect {
public:
    virtual ~IEffect() = default;
    virtual void Start() = 0; // The effect manager calls this for all that is published.
    // The callback runs once, when the effect is over. Its screen may be gone by then: capture a Handle.
    virtual void SetOnDoneCallback(OnEffectDone onDone) = 0;
};

class IVisualEffect : public IEffect {
public:
    virtual void SetParent(engine::Object& parent) = 0;
    virtual EffectLayer Layer() const = 0;
};

// Asks for an effect, which starts with the effect manager's next update and never within the call.
struct EffectMessage : core::MessageBase {
    engine::Ref<IEffect> Effect;
};

// Tells whether the game is in view, or covered by a window or the loading screen.
struct ToggleEffectsMessage : core::MessageBase {
    bool EnableEffects = false;
};

}
