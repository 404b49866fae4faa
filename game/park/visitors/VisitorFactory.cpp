#include "park/visitors/VisitorFactory.h"

#include "park/InstanceManager.h"
#include "park/agents/AttachmentModule.h"
#include "park/agents/ColorSchemeModule.h"
#include "park/entities/PinModule.h"
#include "park/visitors/VisitorActionBehaviour.h"
#include "park/walking/StayOnPathBehaviour.h"
#include "park/walking/StrollBehaviour.h"
#include "park/walking/WalkerModule.h"
#include "resources/GameObjectPool.h"
#include "world/EntityMessages.h"

namespace park {

using engine::MakeRef;

void AddVisitorBehaviours(world::GameEntity& agent, PathManager& paths)
{
    agent.AddModule(MakeRef<WalkerModule>(paths));
    AgentModule& module = *agent.GetModule<AgentModule>();
    module.AddBehaviour(MakeRef<StayOnPathBehaviour>(paths, CurrentJobIs::Kept));
    module.AddBehaviour(MakeRef<VisitorActionBehaviour>(paths));
    module.AddBehaviour(MakeRef<StrollBehaviour>(paths));
}

void VisitorFactory::AddModules(world::GameEntity& entity, const VisitorData&)
{
    entity.AddModule(MakeRef<PinModule>(_messageBus, _instances.Service(), PinPosition::Transform));
    entity.AddModule(MakeRef<ColorSchemeModule>());
    entity.AddModule(MakeRef<world::SpatialStatePublisherModule>(_messageBus));
    AddAgentModules(entity, _messageBus);
    entity.AddModule(
        MakeRef<AttachmentModule>(core::EnsuredService<resources::IGameObjectPool>().Service(), _messageBus));
    AddVisitorBehaviours(entity, *_instances->Current().PathManager);
}

void VisitorFactory::ModifyEntity(world::GameEntity& entity, const VisitorData&)
{
    entity.SetCurrentState(world::GameEntityState::Default);
}

}
