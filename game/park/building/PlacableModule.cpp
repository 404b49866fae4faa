#include "park/building/PlacableModule.h"

#include "engine/scene/Object.h"
#include "model/park/BuildingRules.h"
#include "net/Changes.h"
#include "park/building/ParkObjectDataProvider.h"
#include "park_view/entities/MeshRenderModule.h"
#include "park_view/marks/HighlightMessages.h"
#include "park_view/placing/SlerpRotator.h"
#include "world/GameEntity.h"

namespace park {

ParkObjectDataProvider& PlacableModule::Provider() const
{
    return *Owner()->GetModule<ParkObjectDataProvider>();
}

world::CellSet PlacableModule::GetInvalidCells(std::vector<NotPlacableReason>& reasons) const
{
    const VOParkObjectTemplate& kind = Provider().Template();
    const world::Cell corner = Owner()->Spatial->Cell();
    const Footprint place = FootprintOf(kind, corner.X(), corner.Y(), Owner()->Spatial->Rotation());
    const PlaceCheck check = CheckPlace(_changes->Club(), kind, place, Provider().Id());

    reasons = check.Reasons;
    world::CellSet cells;
    for (const PlaceCheck::Offset& offset : check.InvalidCells)
        cells.Add(corner.Translated(offset.X, offset.Y, 0));
    return cells;
}

bool PlacableModule::IsCellBlocked(world::Cell cell) const
{
    return !CheckPlace(_changes->Club(), Provider().Template(), {cell.X(), cell.Y(), 1, 1}, Provider().Id())
                .Fits();
}

// Of a kind that a club has only once, it points at the one that stands already.
void PlacableModule::HighlightEntities()
{
    if (!Provider().Template().Unique)
        return;
    park_view::ShowEntityHighlightArrowsMessage arrows{this};
    for (const auto& other : Owner()->EntityManager().GetEntitiesOfType(Provider().GameEntityType())) {
        if (other != Owner()
            && other->GetModule<ParkObjectDataProvider>()->TemplateName() == Provider().TemplateName())
            arrows.BadEntities.push_back(other);
    }
    _bus->Publish(arrows);
}

// The root object has jumped to the new rotation. The model is turned back as far, and swings after it.
void PlacableModule::ShowRotationEfect(float)
{
    const engine::Handle<engine::Object> model = park_view::ModelOf(*Owner());
    if (!model)
        return;
    if (!_rotator)
        _rotator = &model->AddComponent<park_view::SlerpRotator>();
    _rotator->SetStartRotation(model->Transform().LocalAngles().y - _lastTurn);
    _rotator->SetRotation(0);
}

void PlacableModule::EndRotationEffect()
{
    if (const auto rotator = std::exchange(_rotator, nullptr)) {
        rotator->Transform().SetLocalAngles(glm::vec3(0));
        rotator->Remove();
    }
}

void PlacableModule::PlacementStarted() { Provider().PlaySound("Stereo Out_gui_drop"); }

void PlacableModule::PlacementCanceled()
{
    EndRotationEffect();
    if (!Provider().IsStored())
        Owner()->EntityManager().RemoveEntity(Owner());
}

}
