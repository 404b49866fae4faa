/*
 * Puts effects into the world through Place, which creates the object and hands the callback to
 * the EffectObject in it. The Start methods differ in the position they choose and in what they do
 * with the object afterwards, and each copes with getting none. From then on the template's own
 * component decides when the effect ends.
 */
#include "feedback/effects/PlacedEffects.h"

#include "engine/draw/ParticleSystem.h"
#include "engine/movement/ClipPlayer.h"
#include "engine/scene/Object.h"
#include "feedback/effects/EffectComponents.h"
#include "resources/GameObjectPool.h"

#include <algorithm>

namespace feedback {
namespace {

constexpr float kLargestDust = 4.5f;

// Plays the clip of its ClipPlayer once, and then ends its object.
class AnimationEffectAutoDestroy final : public EffectObject {
public:
    void Play(const std::string& prefabName) { StartRoutine(PlayAndGo(prefabName)); }

    static const engine::Table kTable;

private:
    // The name is taken by value because the routine outlives the call that started it; a
    // reference could be dead after the wait.
    engine::Routine PlayAndGo(std::string prefabName)
    {
        _animation->Play();
        co_await engine::Seconds(_animation->Length());
        // Done before Finish, which destroys this object and runs the callback.
        core::EnsuredService<resources::IGameObjectPool>()->DestroyPrefabPool(prefabName);
        Finish();
    }

    engine::Handle<engine::ClipPlayer> _animation;
};

const engine::Table AnimationEffectAutoDestroy::kTable =
    engine::Describe<AnimationEffectAutoDestroy, EffectObject>(
        "AnimationEffectAutoDestroy", {{"Animation", &AnimationEffectAutoDestroy::_animation}});

}

engine::Object* AbstractPlacedEffect::Place(const std::string& name, const glm::vec3& position)
{
    Parent = nullptr; // That is a canvas, and this belongs to the world.
    _object = Instantiate(name);
    if (_object)
        _object->Transform().SetPosition(position);
    // Inactive ones are included, so that an end that is switched off for now still gets the
    // callback. TakeOnDone leaves nothing behind for OnDone below.
    if (auto* const end = _object ? _object->GetBelow<EffectObject>(engine::Inactive::Include) : nullptr)
        end->OnOver = TakeOnDone();
    OnDone(); // The callback is still here when nothing will tell of an end.
    // Asked of the handle again, since the callback may have destroyed the object.
    return _object.Get();
}

void AbstractPlacedEffect::Remove()
{
    // Destroying the object makes its EffectObject run the callback if that is still due. Before
    // Start there is no object, and the call does nothing.
    if (_object)
        _object->Destroy();
}

EntityPlacementEffect::EntityPlacementEffect(
    const glm::vec3& position, float objectSize, std::string effectName)
    : _position(position)
    , _objectSize(objectSize)
    , _effectName(std::move(effectName))
{
}

void EntityPlacementEffect::Start()
{
    engine::Object* const object = Place(_effectName, _position + glm::vec3(0, 0.25f, 0));
    if (auto* const dust = object ? object->GetBelow<engine::ParticleSystem>() : nullptr) {
        // An object of size 2 gets a radius of 1 and particles of size 2. At size 6 the radius is
        // 3, but the particles stay at 4.5.
        dust->Radius = _objectSize / 2;
        dust->Size = glm::vec2(std::min(_objectSize, kLargestDust));
    }
}

HarvestVisualEffect::HarvestVisualEffect(const glm::vec3& position, const glm::vec3& bonePosition,
    std::string effectName, std::string toolName, engine::Handle<engine::Object> parent, bool isUsedByTool)
    : ToolName(std::move(toolName))
    , IsUsedByTool(isUsedByTool)
    , _position(position)
    , _bonePosition(bonePosition)
    , _effectName(std::move(effectName))
    , _parent(parent)
{
}

void HarvestVisualEffect::Start()
{
    const bool isGrass = _effectName == "HarvestEffect_grass";
    engine::Object* const object =
        Place(_effectName, isGrass ? _position + glm::vec3(0.5f, 0, -0.5f) : _bonePosition);
    if (!object || !_parent)
        return;
    // At equal positions there is no direction to look in.
    if (!isGrass && _effectName != "HarvestEffect_water" && _parent->Transform().Position() != _position)
        _parent->Transform().LookAt(_position);
    // Comes after the turn, since a parent that turns takes its children along and would swing the
    // particles away from their place.
    object->SetParent(*_parent, engine::Keep::WorldPose);
}

AnimatedEffect::AnimatedEffect(const glm::vec3& from, std::string effectPrefab)
    : _from(from)
    , _effectPrefab(std::move(effectPrefab))
{
}

void AnimatedEffect::Start()
{
    engine::Object* const object = Place(_effectPrefab, _from);
    // The name goes along because the component clears the pool of that template once the clip is
    // over.
    if (auto* const player = object ? object->GetBelow<AnimationEffectAutoDestroy>() : nullptr)
        player->Play(_effectPrefab);
}

}
