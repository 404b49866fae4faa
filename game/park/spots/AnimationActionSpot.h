#pragma once

#include "park/spots/ActionSpotProviderModule.h"

#include <string>

namespace park {

// A cell in which anybody may stop, look at the object and play an animation.
class AnimationActionSpot final : public AbstractActionSpot {
public:
    AnimationActionSpot(world::Cell cell, const glm::vec3& ownerPos, std::string animation)
        : AbstractActionSpot(cell, ownerPos)
        , _animation(std::move(animation))
    {
    }

    bool MayInteract(const world::GameEntity&) const override { return true; }
    void ExecuteAction(world::GameEntity& entity, std::function<void()> onDone) override;

private:
    std::string _animation;
};

// Surrounds an object with such spots.
class AnimationSpotProviderModule final : public ActionSpotProviderModule {
public:
    AnimationSpotProviderModule(PathManager& pathManager, std::string animation)
        : ActionSpotProviderModule(pathManager)
        , _animation(std::move(animation))
    {
    }

private:
    engine::Ref<AbstractActionSpot> CreateActionSpot(world::Cell cell) const override;

    std::string _animation;
};

}
