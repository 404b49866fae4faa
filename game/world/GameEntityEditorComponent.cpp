/*
 * Draws one gizmo for each occupied cell of the subject at every update, reading the cells afresh
 * from its spatial module, so a move shows without any notice.
 */
#include "world/GameEntityEditorComponent.h"

#include "engine/overlay/Overlay.h"
#include "world/CellExtensions.h"
#include "world/GameEntity.h"

namespace world {

const engine::Table GameEntityEditorComponent::kTable =
    engine::Describe<GameEntityEditorComponent, engine::Component>("GameEntityEditorComponent");

// Dereferences the subject and its spatial module unchecked; Update calls it only after testing
// both.
Cell GameEntityEditorComponent::Position() const { return _subject->Spatial->Cell(); }

void GameEntityEditorComponent::Update(float)
{
    const engine::Overlay* const overlay = engine::Overlay::Find();
    if (!overlay || !overlay->IsShown() || !_subject || !_subject->Spatial)
        return;
    for (const Cell cell : _subject->Spatial->OccupiedCells())
        DrawGizmo(cell, cell == Position() ? engine::Colour{1, 0, 0, 1} : engine::Colour{1, 1, 1, 0.5f});
}

}
