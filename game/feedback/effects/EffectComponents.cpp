/*
 * Moves, scales and ends the objects of effects. RandomMoveTo chains tweens, each starting the
 * next step when it is done, until Finish destroys the object and runs OnOver;
 * ParticleSystemAutoDestroy reaches Finish after a wait. AppearingEffects builds on ScaleToEffect
 * and leaves its closing work in TweenComplete, so that must be set or cleared before a new run
 * ends.
 */
#include "feedback/effects/EffectComponents.h"

#include "core/Collections.h"
#include "engine/canvas/Group.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/scene/Object.h"
#include "feedback/effects/EffectManager.h"
#include "geometry/Rnd.h"

#include <algorithm>
#include <deque>
#include <random>
#include <utility>
#include <vector>

namespace feedback {
namespace {

using engine::Ease;
using engine::Tween;

constexpr float kFlightSeconds = 0.75f;
constexpr float kDropSeconds = 0.8f;
constexpr float kDropHeight = 150; // Canvas units.
constexpr float kLargestBend = 3; // World units.

// Returns how far a drop goes sideways. No two of five drops in a row land on each other.
float NextOffset(bool isRandom)
{
    // Shared by all drops. It holds at most the last four offsets, so at least four of the eight
    // values stay free: after -200, 80, 120 and -80 the next is drawn from -160, -120, 160 and
    // 200. A drop that is not random adds a 0, which blocks nothing but pushes an older offset
    // out.
    static std::deque<float> lastRandomOffsets;
    float offset = 0;
    if (isRandom) {
        std::vector<float> free{-200, -160, -120, -80, 80, 120, 160, 200};
        for (const float taken : lastRandomOffsets)
            std::erase(free, taken);
        offset = geometry::Rnd::Draw(free);
    }
    if (lastRandomOffsets.size() >= 4)
        lastRandomOffsets.pop_front();
    lastRandomOffsets.push_back(offset);
    return offset;
}

bool IsSceneGoing()
{
    const engine::Handle<EffectManager> manager = EffectManager::Instance();
    const engine::Object* object = manager ? &manager->GetObject() : nullptr;
    // Climbs from the manager's object to the root. It stops early at a destroyed ancestor, which
    // leaves `object` set and means that the scene is going; past the root it is null. Without a
    // manager the scene also counts as going.
    while (object && !object->IsDestroyed())
        object = object->Parent();
    return !manager || object;
}

}

const engine::Table EffectObject::kTable = engine::Describe<EffectObject, engine::Component>("EffectObject");

void EffectObject::Finish()
{
    GetObject().Destroy();
    // Destroyed empties OnOver in the same way, so whichever of the two takes the callback first
    // is the only one to run it.
    if (const OnEffectDone onOver = std::exchange(OnOver, nullptr))
        onOver();
}

void EffectObject::Destroyed()
{
    // Reached with OnOver still set when the object was destroyed from outside, before Finish
    // could take the callback.
    if (OnOver && !IsSceneGoing())
        std::exchange(OnOver, nullptr)();
}

const engine::Table RandomMoveTo::kTable = engine::Describe<RandomMoveTo, EffectObject>("RandomMoveTo",
    {
        {"Picture", &RandomMoveTo::_picture},
        {"Label", &RandomMoveTo::_label},
        {"Plate", &RandomMoveTo::_plate},
    });

void RandomMoveTo::Show(const engine::Ref<engine::Sprite>& sprite, const std::string& text)
{
    if (sprite && _picture)
        _picture->SetSprite(sprite);
    if (_label)
        _label->SetText(text);
    if (_plate)
        _plate->SetActive(!text.empty());
}

void RandomMoveTo::StartMove(const glm::vec3& target, MoveStyle style, OnEffectDone onTargetReached)
{
    _target = target;
    _shake = style.Shake;
    OnOver = std::move(onTargetReached);
    // RandomMove matters only for a drop; the straight flight below ignores it.
    if (style.Drop == Drop::Yes)
        return DropDown(NextOffset(style.RandomMove));
    Tween::Move(GetObject(), target, kFlightSeconds).With(Ease::CubicInOut).OnDone([this] { Arrive(); });
}

void RandomMoveTo::DropDown(float sideways)
{
    Transform().SetLocalScale({0.5f, 0.5f, 1});
    Tween::Scale(GetObject(), glm::vec3(1), 0.3f);
    // `floor` is the local position at the time of this call. With sideways = -200, part 0 is 150
    // above the floor and part 1 is on it, 200 to the left.
    const auto place = [this, sideways, floor = Transform().LocalPosition()](float part) {
        const auto fallen = static_cast<float>(engine::Eased(Ease::BounceOut, part));
        Transform().SetLocalPosition(floor + glm::vec3(sideways * part, kDropHeight * (1 - fallen), 0));
    };
    // Lifts the object at once, so that it is not seen on the floor before the tween's first step.
    place(0);
    Tween::Value(GetObject(), 0.f, 1.f, kDropSeconds, place).OnDone([this] { FlyInACurve(); });
}

void RandomMoveTo::FlyInACurve()
{
    const glm::vec3 start = Transform().Position();
    glm::vec3 middle = (start + _target) / 2.f;
    // Bends the path sideways by a random amount: from x = 0 to x = 8 the middle is 4, moved to
    // somewhere between 1 and 7.
    middle.x += std::uniform_real_distribution<float>(-kLargestBend, kLargestBend)(core::CosmeticRandom());
    Tween::MoveAlong(GetObject(), {start, start, middle, _target, _target}, kFlightSeconds)
        .With(Ease::CubicInOut)
        .After(0.5f)
        .OnDone([this] { Arrive(); });
}

void RandomMoveTo::Arrive()
{
    if (auto* const trail = GetObject().GetBelow<engine::ParticleSystem>())
        trail->Stop();
    if (_shake)
        Tween::Shake(GetObject(), {0, 0, 30}, 0.2f);
    Pop();
}

void RandomMoveTo::Pop()
{
    Tween::Scale(GetObject(), {1.3f, 1.3f, 1}, 0.2f).With(Ease::BounceOut);
    // Starts at 0.22 s, when the growth of 0.2 s is over, so the two do not fight over the scale.
    // OnOver therefore runs about 0.32 s after the arrival, not at it.
    Tween::Scale(GetObject(), {0, 0, 1}, 0.1f).With(Ease::QuadIn).After(0.22f).OnDone([this] { Finish(); });
}

const engine::Table ParticleSystemAutoDestroy::kTable =
    engine::Describe<ParticleSystemAutoDestroy, EffectObject>(
        "ParticleSystemAutoDestroy", {{"delay", &ParticleSystemAutoDestroy::_delay}});

void ParticleSystemAutoDestroy::Enabled()
{
    const engine::Handle system = GetObject().GetBelow<engine::ParticleSystem>();
    // With a Delay of 0.5, a Duration of 2 and a _delay of 1 the object ends after 3.5 s. A
    // particle system must be there to be read.
    StartRoutine(FinishAfter(system->Delay + system->Duration + _delay));
}

engine::Routine ParticleSystemAutoDestroy::FinishAfter(float seconds)
{
    co_await engine::Seconds(seconds);
    Finish();
}

const engine::Table ScaleToEffect::kTable =
    engine::Describe<ScaleToEffect, engine::Component>("ScaleToEffect",
        {{"StartScale", &ScaleToEffect::StartScale}, {"TargetScale", &ScaleToEffect::TargetScale}});

void ScaleToEffect::Run(float seconds, engine::Ease ease)
{
    // Two tweens on one scale would disturb each other. This also cancels tweens of the object
    // that have nothing to do with scale.
    Tween::CancelAll(GetObject());
    Transform().SetLocalScale(glm::vec3(StartScale));
    Tween::Scale(GetObject(), glm::vec3(TargetScale), seconds).With(ease).OnDone([this] {
        // Emptied before the call, so that the callback can set a new TweenComplete and start
        // another run.
        if (const auto complete = std::exchange(TweenComplete, nullptr))
            complete();
    });
}

const engine::Table AppearingEffects::kTable =
    engine::Describe<AppearingEffects, ScaleToEffect>("AppearingEffects",
        {
            {"PopInTime", &AppearingEffects::PopInTime},
            {"PopOutTime", &AppearingEffects::PopOutTime},
            {"DestroyAfterwards", &AppearingEffects::DestroyAfterwards},
        });

void AppearingEffects::Created() { Transform().SetLocalScale(glm::vec3(0)); }

void AppearingEffects::PopIn(Entry entry)
{
    // Run cancels too, but AtOnce does not go through it, and a PopOut under way would go on
    // shrinking the object.
    Tween::CancelAll(GetObject());
    StartScale = 0;
    TargetScale = 1;
    if (auto* const group = GetObject().Get<engine::Group>()) {
        group->SetInteractable(true);
        group->SetCatchesPointer(true);
    }
    _isClosing = false;
    GetObject().SetActive(true);
    // Drops what an interrupted PopOut left here; otherwise the end of this PopIn would hide or
    // destroy the object.
    TweenComplete = nullptr;
    if (entry == Entry::Animated)
        Run(PopInTime, Ease::ElasticOut);
    else
        Transform().SetLocalScale(glm::vec3(1));
}

void AppearingEffects::PopOut(Afterwards afterwards)
{
    _timeLimit.Stop();
    StartScale = 1;
    TargetScale = 0;
    if (auto* const group = GetObject().Get<engine::Group>())
        group->SetCatchesPointer(false);
    _isClosing = true;
    // A second PopOut while closing replaces this and shrinks from full size again, so the later
    // choice between Hide and Destroy wins.
    TweenComplete = [this, afterwards] {
        _isClosing = false;
        if (afterwards == Afterwards::Destroy)
            GetObject().Destroy();
        else
            GetObject().SetActive(false);
        if (DisappearedDelegate)
            DisappearedDelegate(*this);
    };
    Run(PopOutTime, Ease::ElasticIn);
}

void AppearingEffects::SetAppeareanceTimeLimit(float seconds)
{
    // A new limit replaces the old one: 5 s set again after 3 s ends at 8 s, not at 5.
    _timeLimit.Stop();
    if (seconds > 0)
        _timeLimit = StartRoutine(PopOutAfter(seconds));
}

engine::Routine AppearingEffects::PopOutAfter(float seconds)
{
    co_await engine::Seconds(seconds);
    // DestroyAfterwards is read when the time is up, so it can still be changed while the limit
    // runs.
    PopOut(DestroyAfterwards ? Afterwards::Destroy : Afterwards::Hide);
}

namespace {

// Lets a clip's event or a button end its object.
class DestroyGameObject final : public engine::Component {
public:
    void DestroyObject() { GetObject().Destroy(); }

    static const engine::Table kTable;
};

const engine::Table DestroyGameObject::kTable = engine::Describe<DestroyGameObject, engine::Component>(
    "DestroyGameObject", {}, {{"DestroyObject", &DestroyGameObject::DestroyObject}});

}
}
