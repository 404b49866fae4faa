/*
 * Keeps the render state of an entity and finds what belongs to it. A new state goes out as a
 * message on the bus, while a repeated one reaches the entity's animation module directly.
 */
#include "park_view/entities/MeshRenderModule.h"

#include "park/agents/AnimationModule.h"
#include "park/entities/GameObjectDefinition.h"
#include "world/EntityMessages.h"
#include "world/GameEntity.h"

#include <algorithm>
#include <utility>

namespace park_view {

void MeshRenderModule::SetState(const std::string& state)
{
    if (!HasState(state))
        return;
    // The new state is stored before the message goes out, so a subscriber that asks for State()
    // gets it.
    if (std::exchange(_state, state) != state)
        _messageBus->Publish(world::EntityStateChangedMessage{this, Owner});
    else if (const auto animations = Owner->GetModule<park::AnimationModule>())
        animations->StartRenderState(animation::Begin::Immediately);
}

bool MeshRenderModule::HasState(const std::string& state) const { return GetStateInfo(state).has_value(); }

std::optional<MeshRenderInfo> MeshRenderModule::GetStateInfo(const std::string& state) const
{
    // The definition is searched first, so it wins over an added state of the same name.
    if (const auto definition = Owner->GetModule<park::GameObjectDefinition>()) {
        for (const park::GameObjectComponentRef& component : definition->Components) {
            if (component.state == state)
                return MeshRenderInfo{state, component.visualstate, component.animation,
                    component.animationcompletestate, component.effect, component.interruptable};
        }
    }
    const auto added = std::ranges::find(_addedStates, state, &MeshRenderInfo::RenderState);
    return added == _addedStates.end() ? std::nullopt : std::optional(*added);
}

engine::Handle<engine::Object> ModelOf(const world::GameEntity& entity)
{
    const auto renderer = engine::RefCast<MeshRenderModule>(entity.Renderer());
    return renderer ? renderer->PrefabInstance : nullptr;
}

}
