#include "model/park/BuildingChanges.h"

#include "model/Change.h"
#include "model/app/StatisticRules.h"
#include "model/park/BuildingRules.h"
#include "model/products/WarehouseRules.h"

#include <cmath>

namespace park {
namespace {

constexpr const char* kBuilt = "_built"; // the ending of the counters

template <class T>
using Records = std::vector<engine::Ref<T>>;

template <class T>
T& Known(const Records<T>& records, const core::MongoId& id)
{
    const engine::Ref<T> record = core::FindById(records, id);
    if (!record)
        throw engine::Error("the grounds know nothing called '" + id.Value() + "'");
    return *record;
}

void RequireTileGrid(int x, int y)
{
    if (x % kTileSize != 0 || y % kTileSize != 0)
        throw engine::Error("the tile is off the grid");
}

template <class Change>
void RequirePlace(
    const model::Club& club, const VOParkObjectTemplate& kind, const Change& change, const core::MongoId& id)
{
    const bool isQuarterTurn = std::abs(change.Rotation) < 360 && std::fmod(change.Rotation, 90.f) == 0;
    if (change.Scale != 1 || !isQuarterTurn || (change.Rotation != 0 && !kind.Rotatable))
        throw engine::Error("it cannot be scaled or turned like that");
    const PlaceCheck check =
        CheckPlace(club, kind, FootprintOf(kind, change.CellX, change.CellY, change.Rotation), id);
    if (!check.Fits())
        throw engine::Error("it does not fit there: " + engine::NameOf(check.Reasons.front()));
}

template <class Change>
void Put(VOParkObject& object, const Change& change)
{
    object.cell_x = change.CellX;
    object.cell_y = change.CellY;
    object.Rotation = change.Rotation;
    object.Scale = change.Scale;
}

// Checks the change, takes its unit and fills the new record. Returns whether the unit counts as built.
bool Build(model::Club& club, CreateEntityFromInventoryCommand& change, const VOParkObjectTemplate& kind,
    VOParkObject& object)
{
    if (change.CellZ != 0)
        throw engine::Error("nothing is built above the ground");
    RequirePlace(club, kind, change, {});
    const core::MongoId id = club.NewId(change.NewId);
    if (FindParkObject(club, id))
        throw engine::Error("the id of the new object is in use");
    const auto entry = core::FindById(club.User->Warehouse, change.UserProductId);
    if (change.UserProductId && (!entry || entry->ProductId != kind.Id.Value() || entry->Count < 1))
        throw engine::Error("the club has no such " + kind.Id.Value());

    object.Id = change.NewId = id;
    Put(object, change);
    if (!change.UserProductId)
        return false;
    const bool counts = entry->XpCount > 0;
    if (counts)
        app::IncrementStat(club, kind.Id.Value() + kBuilt);
    products::RemoveProduct(club, kind.Id, 1, products::Removal::Used);
    return counts;
}

template <class T, class Kind>
void Update(const model::Club& club, const UpdateEntityCommand& change, const Records<T>& objects,
    const Records<Kind>& kinds)
{
    T& object = Known(objects, change.InstanceId);
    RequirePlace(club, Known(kinds, object.TemplateId()), change, object.Id);
    Put(object, change);
}

template <class T>
void Remove(model::Club& club, RemoveEntityCommand& change, Records<T>& objects)
{
    const core::MongoId product = Known(objects, change.InstanceId).TemplateId();
    const engine::Ref<products::VOUserProduct> before = products::GetProduct(club, product);
    const int xpCount = before ? before->XpCount : 0;
    const engine::Ref<products::VOUserProduct> entry =
        products::AddProduct(club, product, 1, change.UserProductId);
    entry->XpCount = xpCount;
    change.UserProductId = entry->Id;
    std::erase_if(objects, [&](const auto& object) { return object->Id == change.InstanceId; });
}

}

const engine::Table CreateEntityCommand::kTable = engine::Describe<CreateEntityCommand>("CreateEntityCommand",
    {
        {"prototype_id", &CreateEntityCommand::PrototypeId},
        {"cell_x", &CreateEntityCommand::CellX},
        {"cell_y", &CreateEntityCommand::CellY},
        {"cell_z", &CreateEntityCommand::CellZ},
        {"rotation", &CreateEntityCommand::Rotation},
        {"scale", &CreateEntityCommand::Scale},
        {"forced_id", &CreateEntityCommand::NewId},
    });

const engine::Table CreateEntityFromInventoryCommand::kTable =
    engine::Describe<CreateEntityFromInventoryCommand, CreateEntityCommand>(
        "CreateEntityFromInventoryCommand",
        {{"user_product_id", &CreateEntityFromInventoryCommand::UserProductId}});

const engine::Table UpdateEntityCommand::kTable = engine::Describe<UpdateEntityCommand>("UpdateEntityCommand",
    {
        {"instance_id", &UpdateEntityCommand::InstanceId},
        {"cell_x", &UpdateEntityCommand::CellX},
        {"cell_y", &UpdateEntityCommand::CellY},
        {"rotation", &UpdateEntityCommand::Rotation},
        {"scale", &UpdateEntityCommand::Scale},
    });

const engine::Table RemoveEntityCommand::kTable = engine::Describe<RemoveEntityCommand>("RemoveEntityCommand",
    {
        {"instance_id", &RemoveEntityCommand::InstanceId},
        {"user_product_id", &RemoveEntityCommand::UserProductId},
    });

const engine::Table CreateGroundCommand::kTable =
    model::DescribeChange<CreateGroundCommand, CreateEntityFromInventoryCommand>("createGround");

void CreateGroundCommand::Apply(model::Club& club)
{
    RequireTileGrid(CellX, CellY);
    const auto tile = engine::MakeRef<VOGround>();
    tile->ground_id = PrototypeId;
    if (Build(club, *this, Known(club.Templates->Prototypes->Grounds, PrototypeId), *tile))
        app::IncrementStat(club, std::string("ground") + kBuilt);
    club.User->Grounds.push_back(tile);
}

const engine::Table UpdateGroundCommand::kTable =
    model::DescribeChange<UpdateGroundCommand, UpdateEntityCommand>("updateGround");

void UpdateGroundCommand::Apply(model::Club& club)
{
    RequireTileGrid(CellX, CellY);
    Update(club, *this, club.User->Grounds, club.Templates->Prototypes->Grounds);
}

const engine::Table RemoveGroundCommand::kTable =
    model::DescribeChange<RemoveGroundCommand, RemoveEntityCommand>("removeGround");

void RemoveGroundCommand::Apply(model::Club& club) { Remove(club, *this, club.User->Grounds); }

const engine::Table CreateDecorationCommand::kTable =
    model::DescribeChange<CreateDecorationCommand, CreateEntityFromInventoryCommand>("createDecoration");

void CreateDecorationCommand::Apply(model::Club& club)
{
    const auto decoration = engine::MakeRef<VODecoration>();
    decoration->decoration_id = PrototypeId;
    Build(club, *this, Known(club.Templates->Prototypes->Decorations, PrototypeId), *decoration);
    club.User->Decorations.push_back(decoration);
}

const engine::Table UpdateDecorationCommand::kTable =
    model::DescribeChange<UpdateDecorationCommand, UpdateEntityCommand>("updateDecoration");

void UpdateDecorationCommand::Apply(model::Club& club)
{
    Update(club, *this, club.User->Decorations, club.Templates->Prototypes->Decorations);
}

const engine::Table RemoveDecorationCommand::kTable =
    model::DescribeChange<RemoveDecorationCommand, RemoveEntityCommand>("removeDecoration");

void RemoveDecorationCommand::Apply(model::Club& club) { Remove(club, *this, club.User->Decorations); }

const engine::Table PathConnectionChangedCommand::kTable =
    model::DescribeChange<PathConnectionChangedCommand>("pathConnectionChanged",
        {
            {"instance_id", &PathConnectionChangedCommand::InstanceId},
            {"connected", &PathConnectionChangedCommand::Connected},
        });

void PathConnectionChangedCommand::Apply(model::Club& club)
{
    Known(club.User->Decorations, InstanceId).ConnectedToEntrance = Connected;
}

const engine::Table FinishBuildingResponse::kTable =
    engine::Describe<FinishBuildingResponse, economy::PaymentResponse>(
        "FinishBuildingResponse", {{"data", &FinishBuildingResponse::Data}});

}
