#include "park/building/ParkObjectDataProvider.h"

#include "app/account/UserLevelProvider.h"
#include "core/Localization.h"
#include "model/park/BuildingRules.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "park/building/BuildingMessages.h"
#include "park/entities/SoundModule.h"
#include "world/CellExtensions.h"
#include "world/EntityManager.h"
#include "world/GameEntity.h"

namespace park {

bool ParkObjectDataProvider::IsStored() const
{
    return static_cast<bool>(FindParkObject(_changes->Club(), Id()));
}

void ParkObjectDataProvider::UpdatePosition()
{
    const world::ISpatialModule& spatial = *Owner()->Spatial;
    _data->cell_x = spatial.Cell().X();
    _data->cell_y = spatial.Cell().Y();
    _data->cell_z = spatial.Cell().Z();
    _data->Rotation = spatial.Rotation();
}

void ParkObjectDataProvider::Create(const core::MongoId& userProductId)
{
    UpdatePosition();
    Make(CreateEntityFromInventoryCommand{
        {_template->Id, _data->cell_x, _data->cell_y, _data->cell_z, _data->Rotation, _data->Scale, Id()},
        userProductId});
    PlaySound();
    Owner()->SetCurrentState(world::GameEntityState::Default);
    _messageBus->Publish(GameEntityBuiltMessage{{this, Owner()}});
}

void ParkObjectDataProvider::CreateFromInventory()
{
    const engine::Ref<products::VOUserProduct> stock = products::GetProduct(_changes->Club(), _template->Id);
    if (!stock)
        throw engine::Error("the club has no " + TemplateName());
    const bool carriesXp = stock->XpCount > 0;
    Create(stock->Id);
    if (carriesXp)
        app::PlayXpEffect(
            *_messageBus, 0, world::ToWorldPos(Owner()->Spatial->Cell())); // Building grants none.
}

void ParkObjectDataProvider::CommitUpdate()
{
    if (!IsStored()) {
        CreateFromInventory();
        return;
    }
    UpdatePosition();
    Make(UpdateEntityCommand{Id(), _data->cell_x, _data->cell_y, _data->Rotation, _data->Scale});
}

void ParkObjectDataProvider::CommitEntityRemoval()
{
    const engine::Handle<world::GameEntity> owner = Owner();
    _messageBus->Publish(EntityRemovingMessage{this, owner});
    Make(RemoveEntityCommand{Id()});
    _messageBus->Publish(GameEntityRemovedMessage{
        {this, owner}, _template, products::GetProduct(_changes->Club(), _template->Id)});
    owner->EntityManager().RemoveEntity(owner);
}

std::vector<park_view::ContextMenuButtonConfig> ParkObjectDataProvider::GetButtonConfig()
{
    const auto remove = [self = engine::Handle(this)] {
        if (self && self->Owner())
            self->CommitEntityRemoval();
    };
    return {{.Icon = "icon_back_to_inventory",
        .ClickDelegate = remove,
        .Priority = park_view::ContextMenuButtonPriority::Lowest,
        .ToolTip = core::Loca::Get("remove")}};
}

void ParkObjectDataProvider::PlaySound(const std::string& name) const
{
    if (const auto sounds = Owner()->GetModule<SoundModule>())
        sounds->PlaySound(name);
}

}
