/*
 * Adds turning to the moving of an entity, and keeps the angle from the start so that a revert can
 * undo all turns at once.
 */
#include "park_view/placing/RotateAndPlaceInputMode.h"

#include "world/EntityMessages.h"
#include "world/GameEntity.h"

namespace park_view {

RotateAndPlaceInputMode::RotateAndPlaceInputMode(world::GameEntity& entity, const MoveSettings& settings)
    : MoveEntityInputMode(entity, settings)
    , _initialRotation(entity.Spatial->Rotation())
{
}

void RotateAndPlaceInputMode::Turn(float degree)
{
    // The cell is read before the turn and given to MoveTo after it, which holds the corner in
    // place.
    const world::Cell cell = _entity->Spatial->Cell();
    _entity->Spatial->RotateAround(0, 0, degree);
    MoveTo(cell);
}

void RotateAndPlaceInputMode::Rotate(float degree, bool visualize)
{
    Turn(degree);
    Renew();
    if (!visualize)
        return;
    _placableModule->ShowRotationEfect(_entity->Spatial->Rotation());
    ShowMessages(_entity->Spatial->Cell());
}

void RotateAndPlaceInputMode::Keep()
{
    _bus->Publish(world::EntityRotatedMessage{this, _entity, _entity->Spatial->OccupiedCells()});
    MoveEntityInputMode::Keep();
}

void RotateAndPlaceInputMode::Revert()
{
    // Begun at 90 and now at 180, the difference is -90. Turn is enough here, as Rotate would also
    // check the place.
    if (const float difference = _initialRotation - _entity->Spatial->Rotation(); difference != 0)
        Turn(difference);
    MoveEntityInputMode::Revert();
}

}
