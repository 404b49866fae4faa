#pragma once

#include "match/pieces/BallBehaviourModule.h"
#include "match/pieces/GoalBehaviourModule.h"
#include "match/pieces/PlayerDataProvider.h"
#include "park/entities/EntityFactory.h"

// Make the entities of a match. They have no bodies until the match gives them theirs.
namespace match {

class PlayerFactory final : public park::DataEntityFactory<VOPlayerData> {
public:
    explicit PlayerFactory(core::Service<core::IMessageBus> bus)
        : DataEntityFactory(bus, world::LAYER_AGENT)
    {
    }

private:
    void AddModules(world::GameEntity& entity, const VOPlayerData& data) override;
};

class BallFactory final : public park::DataEntityFactory<VOBallData> {
public:
    explicit BallFactory(core::Service<core::IMessageBus> bus)
        : DataEntityFactory(bus)
    {
    }

private:
    void AddModules(world::GameEntity& entity, const VOBallData& data) override;
};

class GoalFactory final : public park::DataEntityFactory<VOGoalData> {
public:
    explicit GoalFactory(core::Service<core::IMessageBus> bus)
        : DataEntityFactory(bus)
    {
    }

private:
    void AddModules(world::GameEntity& entity, const VOGoalData& data) override;
};

}
