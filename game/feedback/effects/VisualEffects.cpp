#include "feedback/effects/VisualEffects.h"

#include "core/Logger.h"
#include "core/StringUtils.h"
#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"
#include "feedback/effects/EffectComponents.h"
#include "feedback/sound/Sounds.h"
#include "resources/GameObjectPool.h"

#include <utility>

namespace feedback {
namespace {

constexpr int kMostSingles = 4;

}

void AbstractVisualEffect::SetParent(engine::Object& parent) { Parent = &parent; }

OnEffectDone AbstractVisualEffect::TakeOnDone() { return std::exchange(_onDone, nullptr); }

void AbstractVisualEffect::OnDone()
{
    if (const OnEffectDone onDone = TakeOnDone())
        onDone();
}

engine::Object* AbstractPrefabVisualEffect::Instantiate(const std::string& name)
{
    engine::Object& parent = Parent ? *Parent : engine::Runtime::Current().Root();
    engine::Object* const object =
        core::EnsuredService<resources::IGameObjectPool>()->GetPrefabInstance(name, parent);
    if (!object)
        core::Logger::Log("[Effects] There is no effect \"" + name + "\".", core::LogLevel::Error);
    return object;
}

MoveSpriteVisualEffect::MoveSpriteVisualEffect(engine::Ref<engine::Sprite> sprite, const glm::vec3& from,
    const glm::vec3& to, EffectLayer layer, std::string effectPrefab)
    : MoveSpriteVisualEffect(std::string(), from, to, layer, std::move(effectPrefab), {})
{
    _sprite = std::move(sprite);
}

MoveSpriteVisualEffect::MoveSpriteVisualEffect(std::string text, const glm::vec3& from, const glm::vec3& to,
    EffectLayer layer, std::string effectPrefab, MoveStyle style)
    : _text(std::move(text))
    , _from(from)
    , _to(to)
    , _layer(layer)
    , _effectPrefab(std::move(effectPrefab))
    , _style(style)
{
}

void MoveSpriteVisualEffect::Start() { Spawn(_text, _style, TakeOnDone()); }

void MoveSpriteVisualEffect::Spawn(const std::string& text, MoveStyle style, OnEffectDone onArrival)
{
    engine::Object* const object = Instantiate(_effectPrefab);
    if (!object) {
        if (onArrival)
            onArrival();
        return;
    }
    object->Transform().SetPosition(_from);
    const engine::Handle mover = object->GetBelow<RandomMoveTo>(engine::Inactive::Include);
    mover->Show(_sprite, text);
    mover->StartMove(_to, style, std::move(onArrival));
}

CollectEffect::CollectEffect(engine::Ref<engine::Sprite> sprite, const glm::vec3& from, const glm::vec3& to,
    int amount, Drop drop, std::string effectPrefab)
    : MoveSpriteVisualEffect(std::move(sprite), from, to, EffectLayer::Overlay, std::move(effectPrefab))
    , _amount(amount)
    , _drop(drop)
{
}

void CollectEffect::Start()
{
    if (_amount <= 0)
        return OnDone();
    const bool isCounted = _amount > kMostSingles;
    for (int left = isCounted ? 1 : _amount; left > 0; --left) {
        Sounds::PlaySound("resource_plop");
        Spawn(isCounted ? core::StringUtils::FormatNumber(_amount) : "", {.RandomMove = true, .Drop = _drop},
            left == 1 ? TakeOnDone() : nullptr);
    }
}

ParticleVisualEffect::ParticleVisualEffect(const glm::vec3& position, const glm::vec3& objectSize,
    std::string effectName, engine::Handle<engine::Object> parent)
    : _position(position + glm::vec3(0, objectSize.y, 0))
    , _effectName(std::move(effectName))
{
    if (parent)
        _parent = parent;
}

void ParticleVisualEffect::Start()
{
    if (_removed)
        return;
    if (_parent && !*_parent)
        return OnDone(); // What it should adorn is gone already.
    Parent = _parent.value_or(nullptr);
    _particleEffect = Instantiate(_effectName);
    if (!_particleEffect)
        return OnDone();
    _particleEffect->Transform().SetLocalPosition(_position);
    if (auto* const end = _particleEffect->GetBelow<ParticleSystemAutoDestroy>(engine::Inactive::Include))
        end->OnOver = TakeOnDone();
}

void ParticleVisualEffect::UpdatePosition(const glm::vec3& position)
{
    if (_particleEffect)
        _particleEffect->Transform().SetPosition(position);
}

void ParticleVisualEffect::Remove()
{
    _removed = true;
    if (_particleEffect)
        _particleEffect->Destroy();
}

}
