/*
 * Keeps where an entity is and which cells it covers, and tells the entity's spatial listeners
 * about changes. In SpatialModule the local cells are the unturned shape, and the global cells
 * follow from them, the rotation and the anchor. A typical change remembers the old anchor, sets
 * the new position, swaps in the new global cells and raises the event with the old ones. When
 * listeners run, the module therefore already answers with its new state and a higher revision.
 * SimpleSpatialModule has a single set of cells that does not follow the anchor.
 */
#include "world/SpatialModule.h"

#include "engine/base/Text.h"
#include "world/GameEntity.h"

#include <glm/common.hpp>

#include <cmath>
#include <utility>

namespace world {
namespace {

double Radians(float degrees) { return degrees * M_PI / 180; }

Cell CellAt(glm::vec3 corner)
{
    return Cell::GetCell(engine::ToInt32(corner.x), engine::ToInt32(corner.y), engine::ToInt32(corner.z));
}

}

void AnchoredModule::Anchor(float x, float y, float z)
{
    // Floor, unlike truncation, keeps the offset from 0 up to 1 below zero as well: x = -0.25
    // gives cell -1 and offset 0.75.
    const glm::vec3 corner = glm::floor(glm::vec3(x, y, z));
    _cell = CellAt(corner);
    _localOffset = glm::vec3(x, y, z) - corner;
}

void AnchoredModule::Shift(float dx, float dy, float dz)
{
    // The step goes into the offset first, and only an axis that leaves its cell is split anew:
    // cell 3 with offset 0.75 moved by 0.5 is at 4.25, so the offset becomes 0.25 and the cell 4.
    // The position has to be read before _cell changes, as X, Y and Z are computed from both.
    _localOffset += glm::vec3(dx, dy, dz);
    const glm::vec3 position(X(), Y(), Z());
    const glm::vec3 anchor(_cell.X(), _cell.Y(), _cell.Z());
    for (int axis = 0; axis < 3; ++axis) {
        if (const float corner = std::floor(position[axis]); corner != anchor[axis])
            _localOffset[axis] = position[axis] - corner;
    }
    _cell = CellAt(glm::floor(position));
}

void AnchoredModule::RaiseMoved(world::Cell old, const CellSet& oldCells)
{
    // A copy, so that each listener is told the same anchor even if one of them moves the entity
    // again.
    const world::Cell current = _cell;
    if (current == old)
        return;
    ++_stateRevision;
    Owner()->ForEachModule<ISpatialStateListener>(
        [&](auto& listener) { listener.OnSpatialMoved(old, current, oldCells); });
}

void SpatialModule::RaiseRotated(const CellSet& oldCells, float change)
{
    ++_stateRevision;
    Owner()->ForEachModule<ISpatialStateListener>(
        [&](auto& listener) { listener.OnSpatialRotated(oldCells, change); });
}

void SpatialModule::RaiseDeformed(const CellSet& oldCells)
{
    ++_stateRevision;
    Owner()->ForEachModule<ISpatialStateListener>([&](auto& listener) { listener.OnDeformed(oldCells); });
}

world::Cell SpatialModule::CenterCell() const
{
    // Whole division: a width of 3 gives the column 1 past the anchor, a width of 4 the column 2
    // past it.
    const Rectangle2D& bounds = _globalOccupiedCells.Bounds();
    return _cell.Translated(bounds.Width / 2, bounds.Height / 2, 0);
}

CellSet SpatialModule::Placed() const { return _rotation == 0 ? ToGlobal(_localOccupiedCells) : Turned(); }

// However the shape is turned, its top left cell lies on the anchor.
CellSet SpatialModule::Turned() const
{
    CellSet cells = _localOccupiedCells.RotatedAround(0, 0, Radians(_rotation));
    const world::Cell corner = cells.GetTopLeftCell();
    cells.Translate(_cell.X() - corner.X(), _cell.Y() - corner.Y(), _cell.Z() - corner.Z());
    return cells;
}

void SpatialModule::SetRotation(float degrees)
{
    // The remainder keeps its sign: 450 becomes 90, while -90 stays and counts as different from
    // 270.
    const float old = std::exchange(_rotation, std::fmod(degrees, 360.0f));
    if (_rotation != old)
        RaiseRotated(std::exchange(_globalOccupiedCells, Turned()), _rotation - old);
}

void SpatialModule::MoveTo(world::Cell cell)
{
    MoveTo(static_cast<float>(cell.X()), static_cast<float>(cell.Y()), static_cast<float>(cell.Z()));
}

void SpatialModule::MoveTo(float x, float y, float z)
{
    const world::Cell old = _cell;
    Anchor(x, y, z);
    // A move within the cell changes only the offset; cells, revision and listeners are left
    // alone. Placed reads the new anchor, so it has to come after Anchor.
    if (_cell != old)
        RaiseMoved(old, std::exchange(_globalOccupiedCells, Placed()));
}

void SpatialModule::Move(float dx, float dy, float dz)
{
    const world::Cell old = _cell;
    Shift(dx, dy, dz);
    if (_cell != old)
        RaiseMoved(old, std::exchange(_globalOccupiedCells, Placed()));
}

void SpatialModule::Init(float x, float y, const CellSet& localOccupiedCells, float z)
{
    const world::Cell old = _cell;
    Anchor(x, y, z);
    _localOccupiedCells = localOccupiedCells;
    const CellSet oldCells = std::exchange(_globalOccupiedCells, ToGlobal(_localOccupiedCells));
    const world::Cell current = _cell;
    // Listeners hear of a move and a new shape even if neither differs from before, and both share
    // one step of the revision.
    ++_stateRevision;
    Owner()->ForEachModule<ISpatialStateListener>([&](auto& listener) {
        listener.OnSpatialMoved(old, current, oldCells);
        listener.OnDeformed(oldCells);
    });
}

void SpatialModule::Reset(float x, float y, const CellSet& localOccupiedCells, float z)
{
    const world::Cell old = _cell;
    Anchor(x, y, z);
    // Compared before the shape is overwritten. With the same shape and anchor, only the offset is
    // new and nobody is told.
    const bool isDeformed = localOccupiedCells != _localOccupiedCells;
    if (!isDeformed && _cell == old)
        return;
    if (isDeformed)
        _localOccupiedCells = localOccupiedCells;
    const CellSet oldCells = std::exchange(_globalOccupiedCells, Placed());
    // If shape and anchor both change, the revision rises twice and both events carry the same old
    // cells. RaiseMoved does nothing when the anchor is the same.
    if (isDeformed)
        RaiseDeformed(oldCells);
    RaiseMoved(old, oldCells);
}

void SpatialModule::RotateAround(float rotX, float rotY, float rotation)
{
    // Turns the global cells themselves about the given point and takes the anchor from the
    // result, which must happen before the set is moved away. The local cells stay unturned.
    // Unlike SetRotation, it raises the event even for a turn of 0 and passes on the angle as
    // given.
    CellSet turned = _globalOccupiedCells.RotatedAround(rotX, rotY, Radians(rotation));
    _rotation = std::fmod(_rotation + rotation, 360.0f);
    _cell = turned.GetTopLeftCell();
    RaiseRotated(std::exchange(_globalOccupiedCells, std::move(turned)), rotation);
}

void SpatialModule::AddGlobalOccupiedCells(const CellSet& cells)
{
    const CellSet added = cells; // may be one of the two that change here
    const CellSet oldCells = _globalOccupiedCells;
    _globalOccupiedCells.Merge(added);

    // Undoes what Turned does: there the shape is turned and then shifted by the anchor less this
    // corner, so here the new cells are shifted by the corner less the anchor and then turned
    // back. The corner must be found before the local cells grow.
    const world::Cell corner = _rotation == 0
        ? world::Cell::Empty
        : _localOccupiedCells.RotatedAround(0, 0, Radians(_rotation)).GetTopLeftCell();
    _localOccupiedCells.Merge(added.Translated(corner.X() - _cell.X(), corner.Y() - _cell.Y(), 0)
                                  .RotatedAround(0, 0, Radians(-_rotation)));

    if (_rotation != 0) {
        // New cells may lie beyond the old top left cell. Turned puts that cell on the anchor, so
        // the anchor shifts as far as it did, but only after the merge above has used the old
        // anchor.
        const world::Cell before = oldCells.GetTopLeftCell();
        const world::Cell after = _globalOccupiedCells.GetTopLeftCell();
        _cell = _cell.Translated(after.X() - before.X(), after.Y() - before.Y(), 0);
    }
    RaiseDeformed(oldCells);
}

void SimpleSpatialModule::MoveTo(world::Cell cell)
{
    // Listeners get a copy of the cells, which stays the same even if one of them resets this
    // module.
    RaiseMoved(std::exchange(_cell, cell), CellSet(_cells));
}

void SimpleSpatialModule::Move(float dx, float dy, float dz)
{
    const world::Cell old = _cell;
    Shift(dx, dy, dz);
    RaiseMoved(old, CellSet(_cells));
}

void SimpleSpatialModule::Reset(float x, float y, const CellSet& cells, float z)
{
    const world::Cell old = _cell;
    Anchor(x, y, z);
    // MoveTo passes _cells itself, so this may assign the set to itself.
    _cells = cells;
    RaiseMoved(old, CellSet(_cells));
}

}
