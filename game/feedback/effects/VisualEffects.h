#pragma once

#include "feedback/effects/EffectMessages.h"

#include <glm/vec3.hpp>

#include <optional>
#include <string>

namespace engine {
class Sprite;
}

// All places here are in world space: `Transform().Position()` of an object on a canvas, or of one on the
// pitch for particles that fly there. The templates lie in content/Prefabs/Effects.
namespace feedback {

inline constexpr glm::vec3 kScreenMiddle{0.5f, 0.5f, 0};

class AbstractVisualEffect : public IVisualEffect {
public:
    void SetOnDoneCallback(OnEffectDone onDone) final { _onDone = std::move(onDone); }
    void SetParent(engine::Object& parent) final;
    EffectLayer Layer() const override { return EffectLayer::Ingame; }

protected:
    void OnDone();
    // Returns the callback for an object that outlives the effect, which itself keeps none.
    OnEffectDone TakeOnDone();

    engine::Handle<engine::Object> Parent; // Without one, objects are made at the root.

private:
    OnEffectDone _onDone;
};

class AbstractPrefabVisualEffect : public AbstractVisualEffect {
protected:
    // Returns a copy of the template below the parent. An unknown name is logged and gives null.
    engine::Object* Instantiate(const std::string& name);
};

// An effect that its owner starts by himself and may end early.
class InterruptablePrefabVisualEffect : public AbstractPrefabVisualEffect {
public:
    virtual void Cancel() = 0;
    virtual bool Running() const = 0;
};

// How a thing begins its flight: at once, or after it has bounced on the spot.
enum class Drop { No, Yes };

struct MoveStyle {
    bool RandomMove = false; // A drop goes to one side by chance.
    feedback::Drop Drop = Drop::No;
    bool Shake = true; // It shakes when it arrives.
};

// A picture or a text flies from one place to another and pops there.
class MoveSpriteVisualEffect : public AbstractPrefabVisualEffect {
public:
    MoveSpriteVisualEffect(engine::Ref<engine::Sprite> sprite, const glm::vec3& from, const glm::vec3& to,
        EffectLayer layer, std::string effectPrefab);
    MoveSpriteVisualEffect(std::string text, const glm::vec3& from, const glm::vec3& to, EffectLayer layer,
        std::string effectPrefab, MoveStyle style);

    void Start() override;
    EffectLayer Layer() const override { return _layer; }

protected:
    // Sends one object on its way. Without a template the callback runs at once.
    void Spawn(const std::string& text, MoveStyle style, OnEffectDone onArrival);

private:
    engine::Ref<engine::Sprite> _sprite;
    std::string _text;
    glm::vec3 _from, _to;
    EffectLayer _layer;
    std::string _effectPrefab;
    MoveStyle _style;
};

// A reward flies to where it is kept. Up to four pictures fly singly; more are one picture with the number.
// When there is nothing to fly, the effect is done as soon as it starts.
class CollectEffect final : public MoveSpriteVisualEffect {
public:
    CollectEffect(engine::Ref<engine::Sprite> sprite, const glm::vec3& from, const glm::vec3& to, int amount,
        Drop drop, std::string effectPrefab);

    void Start() override;

private:
    int _amount;
    Drop _drop;
};

// Particles at a place. They are done when their template's ParticleSystemAutoDestroy ends them.
class ParticleVisualEffect final : public AbstractPrefabVisualEffect {
public:
    // The particles appear at the height of `objectSize` above the position. With a parent the position is
    // within that, and the particles go along with it.
    ParticleVisualEffect(const glm::vec3& position, const glm::vec3& objectSize, std::string effectName,
        engine::Handle<engine::Object> parent = {});

    void Start() override;
    void UpdatePosition(const glm::vec3& position);
    void Remove(); // Before the start this also drops the callback.

private:
    glm::vec3 _position;
    std::string _effectName;
    std::optional<engine::Handle<engine::Object>> _parent;
    engine::Handle<engine::Object> _particleEffect;
    bool _removed = false;
};

}
