/*
 * Turns the objects placed in a layout into records, and lists the fields of both under the names
 * they are read and written by. GetDBInfo makes a record of the kind its class needs, and the
 * shared Fill writes the part that both kinds have in common. Nothing is kept between calls, so a
 * record shows the object as it stood when it was asked for.
 */
#include "devtools/editor/DatabaseComponent.h"

#include "devtools/view/DebugView.h"
#include "engine/base/Text.h"
#include "engine/overlay/Marks.h"
#include "engine/scene/Object.h"

namespace devtools {

const engine::Table ContainedItem::kTable = engine::Describe<ContainedItem>("ContainedItem",
    {
        {"Identifier", &ContainedItem::Identifier},
        {"Amount", &ContainedItem::Amount},
        {"Collected", &ContainedItem::Collected},
    });

const engine::Table IDBInfo::kTable = engine::Describe<IDBInfo>("IDBInfo",
    {
        {"identifier", &IDBInfo::identifier},
        {"cell_x", &IDBInfo::cell_x},
        {"cell_y", &IDBInfo::cell_y},
        {"cell_z", &IDBInfo::cell_z},
    });

const engine::Table DBInfo::kTable = engine::Describe<DBInfo, IDBInfo>("DBInfo",
    {
        {"type", &DBInfo::type},
        {"rotation", &DBInfo::rotation},
        {"scale", &DBInfo::scale},
        {"extension_ids", &DBInfo::extension_ids},
        {"items", &DBInfo::items},
    });

const engine::Table EnclosureDBInfo::kTable = engine::Describe<EnclosureDBInfo, DBInfo>("EnclosureDBInfo",
    {
        {"animal_id", &EnclosureDBInfo::animal_id},
        {"animal_amount", &EnclosureDBInfo::animal_amount},
        {"play", &EnclosureDBInfo::play},
        {"food", &EnclosureDBInfo::food},
        {"care", &EnclosureDBInfo::care},
    });

const engine::Table DatabaseComponent::kTable =
    engine::Describe<DatabaseComponent, SnappableObject>("DatabaseComponent",
        {
            {"Identifier", &DatabaseComponent::Identifier},
            {"Type", &DatabaseComponent::Type},
            {"ContainedItems", &DatabaseComponent::ContainedItems},
            {"IgnoreExtensions", &DatabaseComponent::IgnoreExtensions},
        });

const engine::Table EnclosureDatabaseComponent::kTable =
    engine::Describe<EnclosureDatabaseComponent, DatabaseComponent>("EnclosureDatabaseComponent",
        {
            {"AnimalId", &EnclosureDatabaseComponent::AnimalId},
            {"AnimalAmount", &EnclosureDatabaseComponent::AnimalAmount},
            {"NeedPlayDelta", &EnclosureDatabaseComponent::NeedPlayDelta},
            {"NeedFoodDelta", &EnclosureDatabaseComponent::NeedFoodDelta},
            {"NeedCareDelta", &EnclosureDatabaseComponent::NeedCareDelta},
        });

int DatabaseComponent::Rounded(int axis) const
{
    // Ties go to the even number: 2.5 becomes 2 and 3.5 becomes 4. A half unit of height, which
    // Snap allows, is therefore rounded again: 0.5 becomes 0, and 1.5 becomes 2.
    return engine::ToInt32(engine::RoundHalfToEven(Transform().Position()[axis]));
}

void DatabaseComponent::Fill(DBInfo& info) const
{
    const auto& children = GetObject().Children();
    info.identifier = Identifier;
    info.type = Type;
    info.cell_x = X();
    // The axes change places here, since a cell's y is depth: a world position of (4, 0, 7) gives
    // cell_x 4, cell_y 7 and cell_z 0.
    info.cell_y = Z();
    info.cell_z = Y();
    // The angle is the model's own, relative to this object, so turning the object itself does not
    // change the record.
    info.rotation = children.empty() ? 0 : children.front()->Transform().LocalAngles().y;
    // One number stands for all three axes; a scale that differs by axis keeps just its x.
    info.scale = Transform().LocalScale().x;
    info.items = ContainedItems;
}

engine::Ref<IDBInfo> DatabaseComponent::GetDBInfo() const
{
    const auto info = engine::MakeRef<DBInfo>();
    Fill(*info);
    return info;
}

void DatabaseComponent::Update(float)
{
    if (!DebugView::IsShown())
        return;
    const glm::vec3 place = Transform().Position();
    engine::marks::SetColour({});
    engine::marks::Icon(place + glm::vec3(0, 1, 0), "icon_database");
    // The icon's name is built from the type, as in "icon_barricade". It stands one unit aside, so
    // that it does not cover the first.
    if (Type == "barricade" || Type == "animal")
        engine::marks::Icon(place + glm::vec3(1, 1, 0), "icon_" + Type);
}

engine::Ref<IDBInfo> EnclosureDatabaseComponent::GetDBInfo() const
{
    const auto info = engine::MakeRef<EnclosureDBInfo>();
    // Fill sees just the DBInfo part of the record, so the enclosure's own five fields are set
    // afterwards.
    Fill(*info);
    info->animal_id = AnimalId;
    info->animal_amount = AnimalAmount;
    info->play = NeedPlayDelta;
    info->food = NeedFoodDelta;
    info->care = NeedCareDelta;
    return info;
}

}
