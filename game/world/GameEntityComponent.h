#pragma once

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"
#include "ui/drag/DropTarget.h"
#include "world/Cell.h"

#include <glm/vec3.hpp>

namespace world {

class GameEntity;

NAMED_ENUM(InteractionType, Drop, Click, Collide, DragOver, HeldDown)

// The module that answers to what the player does with an entity.
class IEntityInteraction {
public:
    virtual ~IEntityInteraction() = default;
    virtual bool Interact(InteractionType type) = 0; // whether it was handled
    virtual bool MayDrop() const = 0;
};

// What the pointer tells the scene component under it.
class IClickableSceneObject {
public:
    virtual ~IClickableSceneObject() = default;
    virtual void OnClicked(Cell cell) = 0;
    virtual void OnPointerEnter() = 0;
    virtual void OnPointerExit() = 0;
    virtual bool OnDrag(glm::vec3 worldPos) = 0; // whether it takes the drag
};

// Told when a footballer enters or leaves the trigger area around it.
class IPlayerTriggerHandler {
public:
    virtual ~IPlayerTriggerHandler() = default;
    virtual void OnPlayerEnterTrigger() = 0;
    virtual void OnPlayerExitTrigger() = 0;
};

// Ties a scene object to the entity that it shows: what reaches the object is passed on to the entity's
// modules.
class GameEntityComponent : public engine::Component,
                            public IClickableSceneObject,
                            public IPlayerTriggerHandler,
                            public ui::ISceneDropHandler {
public:
    virtual engine::Handle<world::GameEntity> GameEntity() const { return _gameEntity; }
    virtual void SetGameEntity(engine::Handle<world::GameEntity> entity) { _gameEntity = entity; }

    void OnClicked(Cell cell) override;
    void OnPointerEnter() override { }
    void OnPointerExit() override { }
    bool OnDrag(glm::vec3) override { return false; }

    void OnPlayerEnterTrigger() override;
    void OnPlayerExitTrigger() override;

    bool MayDrop(engine::PointerEvent&) override;
    bool OnDrop(engine::PointerEvent&) override;
    void OnDragOut(engine::PointerEvent&) override { }
    void OnDragOver(engine::PointerEvent&) override;

    static const engine::Table kTable;

private:
    bool Interact(InteractionType type) const;

    engine::Handle<world::GameEntity> _gameEntity;
};

}
