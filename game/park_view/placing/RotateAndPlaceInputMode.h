#pragma once

#include "park_view/placing/MoveEntityInputMode.h"

namespace park_view {

// A mode whose bar has a button that turns something.
class IRotationInputMode {
public:
    virtual ~IRotationInputMode() = default;

    virtual bool ShowRotateButton() const = 0;
    // With `visualize` the model swings round, and the player is told why it does not fit now.
    virtual void Rotate(float degree, bool visualize) = 0;
};

// Moves an entity and turns it. The corner of its footprint stays where it is during a turn.
class RotateAndPlaceInputMode final : public MoveEntityInputMode, public IRotationInputMode {
public:
    RotateAndPlaceInputMode(world::GameEntity& entity, const MoveSettings& settings);

    bool ShowRotateButton() const override { return true; }
    void Rotate(float degree, bool visualize) override;

private:
    void Keep() override;
    void Revert() override;
    void Turn(float degree);

    float _initialRotation;
};

}
