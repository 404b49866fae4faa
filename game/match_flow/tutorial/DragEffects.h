#pragma once

#include "engine/movement/Tween.h"
#include "feedback/effects/VisualEffects.h"
#include "match/actions/BallInput.h"
#include "match/actions/PlayerMoveInput.h"

namespace ui {
class MoveToGameObject;
}

namespace match_flow {

// A hand shows a drag for two seconds, with the preview that the real gesture has. It is only a picture: it
// plans nothing, and turns the footballer back when it ends or is destroyed.
class DragEffect : public feedback::InterruptablePrefabVisualEffect {
public:
    ~DragEffect() override { DragEffect::Cancel(); }

    void Start() override;
    void Cancel() override;
    bool Running() const override { return static_cast<bool>(_screenHand); }

protected:
    // The hand begins at that height above the grass, and ends on it.
    DragEffect(match::BasePlayerDataProvider& piece, engine::Ref<match::GameInput> preview,
        engine::FixedVector2 from, engine::FixedVector2 to, float startHeight);

    virtual void Aim(engine::FixedVector2 target) = 0;

    const engine::Ref<match::GameInput> _preview;

private:
    void OnUpdateTween(const glm::vec3& position);

    engine::Handle<match::BasePlayerDataProvider> _footballer;
    glm::vec3 _from, _to;
    engine::Handle<ui::MoveToGameObject> _screenHand;
    engine::Tween _tween;
};

// Drags a footballer from where he stands.
class DragPlayerEffect final : public DragEffect {
public:
    DragPlayerEffect(match::BasePlayerDataProvider& footballer, engine::FixedVector2 to);

private:
    void Aim(engine::FixedVector2 target) override;
};

// Drags the ball that hangs above a ghost.
template <class Kick>
class DragBallEffect final : public DragEffect {
public:
    DragBallEffect(match::BasePlayerDataProvider& ghost, engine::FixedVector2 from, engine::FixedVector2 to)
        : DragEffect(ghost, engine::MakeRef<Kick>(ghost), from, to, 0)
    {
    }

private:
    void Aim(engine::FixedVector2 target) override { engine::RefCast<Kick>(_preview)->SetMove(target); }
};

using DragPassBallEffect = DragBallEffect<match::PassBallInput>;
using DragShootBallEffect = DragBallEffect<match::ShootBallInput>;

}
