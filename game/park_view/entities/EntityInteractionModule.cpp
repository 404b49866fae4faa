/*
 * Passes what the player does with an entity to that entity's other modules and returns whether it
 * was taken up. A click goes to the click modules, is then announced on the bus, and last opens or
 * hides the context menu. Drops and drags over the entity carry no item of their own, so the
 * handlers get the one that the drag manager holds at that moment.
 */
#include "park_view/entities/EntityInteractionModule.h"

#include "park/InstanceManager.h"
#include "park_view/camera/ParkInputComponent.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/drag/DragDropManager.h"
#include "world/GameEntity.h"

#include <algorithm>

namespace park_view {

bool EntityInteractionModule::Interact(world::InteractionType type)
{
    // During placement even a drop is refused here, although MayDrop alone doesn't look at this
    // state.
    if (Owner()->CurrentState() == world::GameEntityState::Placing)
        return false;
    switch (type) {
    case world::InteractionType::Drop:
        return HandleDrop();
    case world::InteractionType::Click:
    case world::InteractionType::Collide:
        return HandleClick(type);
    case world::InteractionType::DragOver:
        return HandleDragOver();
    case world::InteractionType::HeldDown:
        return HandleHeldDown();
    }
    return false;
}

bool EntityInteractionModule::MayDrop() const
{
    return ui::DragDropManager::ItemBeingDragged().has_value()
        && std::ranges::any_of(Owner()->GetModules<IEntityDropHandler>(),
            [](auto& handler) { return handler->MayDrop(ui::DragDropManager::ItemBeingDragged()); });
}

// A click may remove the entity, as it does with a ghost.
bool EntityInteractionModule::HandleClick(world::InteractionType type)
{
    // A handle, so that the test after the modules have run can tell whether the entity outlived
    // its click.
    const engine::Handle<world::GameEntity> owner = Owner();
    const bool isOwn = _instances->IsOwn();
    // The first module that returns true ends the search: if the second of three does, the third
    // never hears of the click.
    const bool isHandled = std::ranges::any_of(owner->GetModules<IEntityClickedModule>(),
        [&](auto& module) { return module && module->EntityClicked(isOwn); });
    // A collision takes the same path as a click but isn't announced. The handle in the message
    // may be empty by now.
    if (type == world::InteractionType::Click)
        _bus->Publish(GameEntityClickedMessage{this, owner});
    if (!owner || !isOwn)
        return isHandled;

    for (const auto& provider : owner->GetModules<IContextMenuProvider>()) {
        if (isHandled && provider->AvoidContextMenuWhenHandled())
            continue;
        // The closing callback runs later, when the entity may be gone, so it keeps the handle and
        // tests it then.
        const auto tell = [owner](void (IContextMenuVisibilityHandler::*news)()) {
            if (owner)
                owner->ForEachModule<IContextMenuVisibilityHandler>(
                    [&](auto& handler) { (handler.*news)(); });
        };
        tell(&IContextMenuVisibilityHandler::OnContextMenuPreOpen);
        _bus->Publish(ShowContextMenuMessage{this, provider->ContextMenu(), owner,
            [tell] { tell(&IContextMenuVisibilityHandler::OnContextMenuClosed); }});
        tell(&IContextMenuVisibilityHandler::OnContextMenuOpened);
        return true;
    }
    // No provider offered a menu, so one still open for another entity is closed.
    _bus->Publish(HideContextMenuMessage{this});
    return isHandled;
}

bool EntityInteractionModule::HandleDrop()
{
    if (!MayDrop())
        return false;
    // MayDrop only showed that at least one handler takes the item. Each is asked again, and all
    // the willing ones get it.
    Owner()->ForEachModule<IEntityDropHandler>(
        [item = ui::DragDropManager::ItemBeingDragged()](auto& handler) {
            if (handler.MayDrop(item))
                handler.HandleDrop(item);
        });
    return true;
}

bool EntityInteractionModule::HandleDragOver()
{
    // The handlers return nothing, so having one counts as being heard.
    const bool isHeard = Owner()->HasModule<IEntityDragOverHandler>();
    Owner()->ForEachModule<IEntityDragOverHandler>(
        [](auto& handler) { handler.HandleDragOver(ui::DragDropManager::ItemBeingDragged()); });
    return isHeard;
}

bool EntityInteractionModule::HandleHeldDown()
{
    const bool isHeard = Owner()->HasModule<IEntityHeldDownHandler>();
    const world::Cell cell = ParkInputComponent::Instance->GetCurrentCell();
    Owner()->ForEachModule<IEntityHeldDownHandler>([&](auto& handler) { handler.EntityHeldDown(cell); });
    return isHeard;
}

}
