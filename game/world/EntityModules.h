#pragma once

#include "engine/base/Enum.h"
#include "engine/base/Handle.h"
#include "engine/base/Ref.h"
#include "world/CellSet.h"
#include "world/GameEntityType.h"

#include <string>

namespace world {

class GameEntity;
class IEntityManager;

NAMED_ENUM(GameEntityState, Undefined, Default, Placing, Hidden)

// Anything that an entity is made of. Others find it by its class or by any interface it has.
class Module : public engine::Living {
public:
    virtual void Dispose() { } // its entity goes, or it is taken out
};

// A module that knows its entity.
class IGameEntityModule : public Module {
public:
    const engine::Handle<GameEntity>& Owner() const { return _owner; }
    virtual void SetOwner(engine::Handle<GameEntity> owner) { _owner = owner; }

private:
    engine::Handle<GameEntity> _owner;
};

// Where an entity is, how it is turned and which cells it covers. X and Y lie on the ground, Z is the height.
class ISpatialModule : public IGameEntityModule {
public:
    float Scale = 1;

    virtual world::Cell Cell() const = 0; // the anchor
    virtual world::Cell CenterCell() const = 0;
    virtual int StateRevision() const = 0; // grows whenever the anchor or the covered cells change
    virtual float X() const = 0;
    virtual float Y() const = 0;
    virtual float Z() const = 0;
    virtual float Rotation() const = 0; // degrees
    virtual void SetRotation(float degrees) = 0;

    // Leaves the covered cells behind and tells nobody.
    virtual void SilentMoveTo(float x, float y, float z) = 0;
    virtual void MoveTo(world::Cell cell) = 0;
    virtual void MoveTo(float x, float y, float z) = 0;
    virtual void Move(float dx, float dy, float dz) = 0;
    virtual void Init(float x, float y, const CellSet& localOccupiedCells, float z) = 0;
    virtual void Reset(float x, float y, const CellSet& localOccupiedCells, float z) = 0;
    virtual void RotateAround(float rotX, float rotY, float rotation) = 0;
    virtual void AddGlobalOccupiedCells(const CellSet& cells) = 0;

    virtual const CellSet& LocalCells() const = 0; // the shape, relative to the anchor
    virtual const CellSet& OccupiedCells() const = 0;
    bool Occupies(world::Cell cell) const { return OccupiedCells().Contains(cell); }

    // Shifted by the anchor, not turned.
    world::Cell ToGlobal(world::Cell cell) const { return cell.Translated(Cell()); }
    world::Cell ToLocal(world::Cell cell) const
    {
        return cell.Translated(-Cell().X(), -Cell().Y(), -Cell().Z());
    }
    CellSet ToGlobal(const CellSet& cells) const
    {
        return cells.Translated(Cell().X(), Cell().Y(), Cell().Z());
    }
    CellSet ToLocal(const CellSet& cells) const
    {
        return cells.Translated(-Cell().X(), -Cell().Y(), -Cell().Z());
    }
};

// How an entity looks.
class IRenderModule : public Module {
public:
    std::string SpriteName; // of its visual template
    std::string Layer;
    engine::Handle<GameEntity> Owner;

    virtual std::string State() const = 0;
    virtual void SetState(const std::string& state) = 0;
    virtual bool HasState(const std::string& state) const = 0;
};

// What modules implement to be told of changes to their entity.

class ISpatialStateListener {
public:
    virtual ~ISpatialStateListener() = default;
    virtual void OnSpatialMoved(Cell old, Cell current, const CellSet& oldOccupiedCells) = 0;
    virtual void OnSpatialRotated(const CellSet& oldOccupiedCells, float rotation) = 0; // by so many degrees
    virtual void OnDeformed(const CellSet& oldOccupiedCells) = 0;
};

class IGameEntityStateListener {
public:
    virtual ~IGameEntityStateListener() = default;
    virtual void OnEntityStateChanged(GameEntityState oldState, GameEntityState newState) = 0;
};

class IGameEntityManagerListener {
public:
    virtual ~IGameEntityManagerListener() = default;
    virtual void OnNewEntityManager(IEntityManager& oldValue) = 0;
};

struct EntityRemovalCancelResult {
    bool CanEntityBeRemoved = true;
    std::string ReasonDisplay;
};

// May object to the removal of its entity.
class ICanCancelEntityRemoval {
public:
    virtual ~ICanCancelEntityRemoval() = default;
    virtual EntityRemovalCancelResult GetCancelResult() const = 0;
};

// The module that tells which kind of entity this is, and after which template it was made.
class ITemplateNameProviderModule {
public:
    virtual ~ITemplateNameProviderModule() = default;
    virtual std::string TemplateName() const = 0;
    virtual world::GameEntityType GameEntityType() const = 0;
};

}
