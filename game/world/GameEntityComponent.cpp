/*
 * Passes clicks, drags, drops and trigger events from the engine on to the modules of an entity.
 * Pointer events go to the first interaction module alone, trigger events to each handler. Without
 * an entity or a fitting module, events are ignored and questions answered with false.
 */
#include "world/GameEntityComponent.h"

#include "world/GameEntity.h"

namespace world {
namespace {

engine::Handle<IEntityInteraction> InteractionOf(const engine::Handle<GameEntity>& entity)
{
    return entity ? entity->GetModule<IEntityInteraction>() : nullptr;
}

}

const engine::Table GameEntityComponent::kTable =
    engine::Describe<GameEntityComponent, engine::Component>("GameEntityComponent");

bool GameEntityComponent::Interact(InteractionType type) const
{
    // False may mean that there is no entity, no interaction module, or that the module declined.
    const auto interaction = InteractionOf(GameEntity());
    return interaction && interaction->Interact(type);
}

void GameEntityComponent::OnClicked(Cell) { Interact(InteractionType::Click); }

void GameEntityComponent::OnPlayerEnterTrigger()
{
    // Should one handler dispose the entity, ForEachModule leaves out the rest.
    if (const auto entity = GameEntity())
        entity->ForEachModule<IPlayerTriggerHandler>([](auto& handler) { handler.OnPlayerEnterTrigger(); });
}

void GameEntityComponent::OnPlayerExitTrigger()
{
    if (const auto entity = GameEntity())
        entity->ForEachModule<IPlayerTriggerHandler>([](auto& handler) { handler.OnPlayerExitTrigger(); });
}

bool GameEntityComponent::MayDrop(engine::PointerEvent&)
{
    // Merely asks. OnDrop performs the drop without asking this again.
    const auto interaction = InteractionOf(GameEntity());
    return interaction && interaction->MayDrop();
}

bool GameEntityComponent::OnDrop(engine::PointerEvent&) { return Interact(InteractionType::Drop); }

void GameEntityComponent::OnDragOver(engine::PointerEvent&) { Interact(InteractionType::DragOver); }

}
