#include "park_view/entities/MeshRenderModule.h"

#include "park/entities/GameObjectDefinition.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace park_view {

void MeshRenderModule::SetState(const std::string& state)
{
    if (state == _state || !HasState(state))
        return;
    _state = state;
    _messageBus->Publish(world::EntityStateChangedMessage{this, Owner});
}

bool MeshRenderModule::HasState(const std::string& state) const
{
    const auto definition = Owner->GetModule<park::GameObjectDefinition>();
    return definition
        && std::ranges::count(definition->Components, state, &park::GameObjectComponentRef::state);
}

engine::Handle<engine::Object> ModelOf(const world::GameEntity& entity)
{
    const auto renderer = engine::RefCast<MeshRenderModule>(entity.Renderer());
    return renderer ? renderer->PrefabInstance : nullptr;
}

}
