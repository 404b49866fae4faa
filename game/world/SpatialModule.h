#pragma once

#include "world/EntityModules.h"

#include <glm/vec3.hpp>

namespace world {

// What both kinds of places share: a position split into the anchor cell and the way from its corner.
class AnchoredModule : public ISpatialModule {
public:
    world::Cell Cell() const final { return _cell; }
    int StateRevision() const final { return _stateRevision; }
    float X() const final { return static_cast<float>(_cell.X()) + _localOffset.x; }
    float Y() const final { return static_cast<float>(_cell.Y()) + _localOffset.y; }
    float Z() const final { return static_cast<float>(_cell.Z()) + _localOffset.z; }
    float Rotation() const final { return _rotation; }

protected:
    explicit AnchoredModule(GameEntity& owner) { SetOwner(&owner); }

    void Anchor(float x, float y, float z);
    void Shift(float dx, float dy, float dz);
    void RaiseMoved(world::Cell old, const CellSet& oldCells); // unless the anchor is still the same

    world::Cell _cell = world::Cell::GetCell(0, 0, 0);
    glm::vec3 _localOffset{0};
    float _rotation = 0;
    int _stateRevision = 0;
};

// The place of what stands or walks on the grid.
class SpatialModule final : public AnchoredModule {
public:
    explicit SpatialModule(GameEntity& owner)
        : AnchoredModule(owner)
    {
    }

    world::Cell CenterCell() const override;
    void SetRotation(float degrees) override; // kept within a whole turn to either side

    void SilentMoveTo(float x, float y, float z) override { Anchor(x, y, z); }
    void MoveTo(world::Cell cell) override;
    void MoveTo(float x, float y, float z) override;
    void Move(float dx, float dy, float dz) override;
    void Init(float x, float y, const CellSet& localOccupiedCells, float z) override; // ignores the rotation
    void Reset(float x, float y, const CellSet& localOccupiedCells, float z) override;
    void RotateAround(float rotX, float rotY, float rotation) override;
    void AddGlobalOccupiedCells(const CellSet& cells) override;

    const CellSet& LocalCells() const override { return _localOccupiedCells; }
    const CellSet& OccupiedCells() const override { return _globalOccupiedCells; }

private:
    CellSet Placed() const;
    CellSet Turned() const;
    void RaiseRotated(const CellSet& oldCells, float change);
    void RaiseDeformed(const CellSet& oldCells);

    CellSet _localOccupiedCells;
    CellSet _globalOccupiedCells;
};

// The place of what is shown outside the world, as in a preview. It covers the cells given, wherever it is,
// and being turned changes nothing else.
class SimpleSpatialModule final : public AnchoredModule {
public:
    explicit SimpleSpatialModule(GameEntity& owner)
        : AnchoredModule(owner)
    {
    }

    world::Cell CenterCell() const override { return _cell; }
    void SetRotation(float degrees) override { _rotation = degrees; }

    void SilentMoveTo(float, float, float) override { }
    void MoveTo(world::Cell cell) override; // keeps the way from the corner
    void MoveTo(float x, float y, float z) override { Reset(x, y, _cells, z); }
    void Move(float dx, float dy, float dz) override;
    void Init(float x, float y, const CellSet& cells, float z) override { Reset(x, y, cells, z); }
    void Reset(float x, float y, const CellSet& cells, float z) override;
    void RotateAround(float, float, float) override { }
    void AddGlobalOccupiedCells(const CellSet&) override { }

    const CellSet& LocalCells() const override { return _cells; }
    const CellSet& OccupiedCells() const override { return _cells; }

private:
    CellSet _cells;
};

}
