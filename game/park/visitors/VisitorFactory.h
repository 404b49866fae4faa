#pragma once

#include "park/entities/EntityFactory.h"

namespace park {

class IInstanceManager;
class PathManager;

struct VisitorData {
    int Mood = 0; // Nothing reads it.
};

// Gives an agent what makes him a visitor of these paths: a WalkerModule and the three behaviours.
void AddVisitorBehaviours(world::GameEntity& agent, PathManager& paths);

// Makes visitors for the current grounds.
class VisitorFactory final : public DataEntityFactory<VisitorData> {
public:
    explicit VisitorFactory(core::Service<core::IMessageBus> messageBus)
        : DataEntityFactory(messageBus, world::LAYER_AGENT)
    {
    }

private:
    void AddModules(world::GameEntity& entity, const VisitorData&) override;
    void ModifyEntity(world::GameEntity& entity, const VisitorData&) override;

    core::EnsuredService<IInstanceManager> _instances;
};

}
