#pragma once

#include "animation/AutoAnimationController.h"
#include "animation/actors/Path.h"

#include <functional>
#include <string>

namespace animation {

NAMED_ENUM(MotionState, Idle, StartWalk, Walk, StartTurnAround, StandTurn, StartStandTurn, TurnAround, Stop,
    PlayAnimation)
NAMED_ENUM(MotionActionResult, Success, Canceled, Failed)

// An actor who walks by himself, whereas an agent is moved by his jobs. The game has none so far.
class IActorController {
public:
    virtual ~IActorController() = default;

    virtual float DefaultMovementSpeed() const = 0;
    virtual void SetDefaultMovementSpeed(float speed) = 0;
    virtual float GetDistanceToTarget() const = 0;

    virtual void PlayAnimation(
        const std::string& name, AnimationCompleteCallback onComplete, float abortFadeTime) = 0;
    virtual void SetVisualState(const std::string& name, AnimationCompleteCallback onComplete) = 0;
    virtual void StopAnimation() = 0;

    virtual void MoveOnPath(
        const Path& path, float positionTolerance, std::function<void(MotionActionResult)> onComplete) = 0;
    virtual void StopMove() = 0;
    virtual void SetTargetRotation(const glm::quat& rotation, float tolerance) = 0;
    virtual void SetTargetPosition(const glm::vec3& position) = 0;
    virtual void SetLookAtPosition(const glm::vec3& position, float tolerance) = 0;
    virtual void ForcePosition(const glm::vec3& position) = 0;
    virtual void AbortCurrentAnimation(float fadeTime) = 0;

    virtual bool IsTargetRotationReached() const = 0;
    virtual AutoAnimationController& GetAutoAnimationController() = 0;
    virtual MotionState GetMotionState() const = 0;
    virtual glm::vec3 GetPosition() const = 0;
    virtual glm::quat GetRotation() const = 0;
    virtual glm::vec3 GetForwardDir() const = 0;
};

}
