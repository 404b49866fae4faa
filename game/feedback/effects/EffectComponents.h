#pragma once

#include "engine/movement/Tween.h"
#include "engine/scene/Component.h"
#include "feedback/effects/VisualEffects.h"

#include <functional>
#include <string>

namespace engine {
class Image;
class Label;
}

namespace feedback {

// Base of the components that end an effect's object. OnOver runs once: at the end, or when something else
// destroys the object first. It does not run when the whole scene goes.
class EffectObject : public engine::Component {
public:
    OnEffectDone OnOver;

    void Destroyed() override;

    static const engine::Table kTable;

protected:
    void Finish();
};

// Flies its object to a target, lets it pop there, and ends it.
class RandomMoveTo final : public EffectObject {
public:
    // Without a sprite the template's picture stays. An empty text hides the plate that it stands on.
    void Show(const engine::Ref<engine::Sprite>& sprite, const std::string& text);
    void StartMove(const glm::vec3& target, MoveStyle style, OnEffectDone onTargetReached);

    static const engine::Table kTable;

private:
    void DropDown(float sideways);
    void FlyInACurve();
    void Arrive();
    void Pop();

    engine::Handle<engine::Image> _picture;
    engine::Handle<engine::Label> _label;
    engine::Handle<engine::Object> _plate;
    glm::vec3 _target{0};
    bool _shake = false;
};

// Ends its object `delay` seconds after the first particle system at or below it has stopped emitting.
class ParticleSystemAutoDestroy final : public EffectObject {
public:
    void Enabled() override;

    static const engine::Table kTable;

private:
    engine::Routine FinishAfter(float seconds);

    float _delay = 0;
};

// Grows or shrinks its object evenly.
class ScaleToEffect : public engine::Component {
public:
    float StartScale = 0, TargetScale = 1;
    std::function<void()> TweenComplete; // Runs once and is forgotten.

    void Run(float seconds, engine::Ease ease);

    static const engine::Table kTable;
};

// Lets a piece of the interface spring into view and out of it. It is invisible until PopIn.
class AppearingEffects final : public ScaleToEffect {
public:
    enum class Entry { Animated, AtOnce };
    enum class Afterwards { Hide, Destroy };

    float PopInTime = 2, PopOutTime = 1; // Seconds.
    bool DestroyAfterwards = true; // When the time limit ends it.
    std::function<void(AppearingEffects&)> DisappearedDelegate;

    void PopIn(Entry entry = Entry::Animated);
    void PopOut(Afterwards afterwards);
    bool IsClosing() const { return _isClosing; }
    // It pops out by itself after so many seconds; 0 or less takes the limit away.
    void SetAppeareanceTimeLimit(float seconds);

    void Created() override;

    static const engine::Table kTable;

private:
    engine::Routine PopOutAfter(float seconds);

    engine::RoutineHandle _timeLimit;
    bool _isClosing = false;
};

}
