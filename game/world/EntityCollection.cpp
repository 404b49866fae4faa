/*
 * Files each entity under its type name, its renderer's layer and the places it covers, so that
 * lookups need no search through all of them. Add writes a filing with the keys in use, Remove
 * takes the entity out by that filing, and the bus messages lead to Refile, which swaps old keys
 * for new. The filings hold the entities by Ref, while the lists hold mere handles. Lists and
 * filings must change together, since a filing is the sole record of where its entity is listed.
 */
#include "world/EntityCollection.h"

#include "world/EntityMessages.h"

#include <algorithm>

namespace world {
namespace {

const Entities kNone;

// Packs x into the upper 32 bits and y into the lower. Both pass through uint32_t first, or the
// sign of a negative y would spread over x: (1, -1) gives 0x00000001FFFFFFFF.
uint64_t PlaceKey(int x, int y)
{
    return static_cast<uint64_t>(static_cast<uint32_t>(x)) << 32 | static_cast<uint32_t>(y);
}

// An entity is listed once, and those that go first mostly came first.
void Drop(Entities& entities, const engine::Handle<GameEntity>& entity)
{
    const auto found = std::ranges::find(entities, entity);
    if (found != entities.end())
        entities.erase(found);
}

// A missing key yields the shared empty list and adds nothing to the index. A caller who keeps
// that reference will not see entities filed under the key later.
template <class Index, class Key>
const Entities& Find(const Index& index, const Key& key)
{
    const auto found = index.find(key);
    return found == index.end() ? kNone : found->second;
}

}

// The handlers capture this, so the collection must stay at its address while subscribed. Messages
// about entities of another collection on the same bus end at the Contains check in Refile.
EntityCollection::EntityCollection(core::IMessageBus& messageBus)
    : _subscriptions{
        messageBus.Subscribe<EntityRotatedMessage>([this](const auto& message) { Refile(message.Entity); }),
        messageBus.Subscribe<EntityMovedMessage>([this](const auto& message) { Refile(message.Entity); }),
        messageBus.Subscribe<EntityDeformedMessage>([this](const auto& message) { Refile(message.Entity); }),
    }
{
}

EntityCollection::Filing EntityCollection::Describe(const engine::Ref<GameEntity>& entity)
{
    // Needs Spatial and the renderer to be set. The provider may be missing, and the type is then
    // filed as "unknown".
    const auto provider = entity->GetModule<ITemplateNameProviderModule>();
    const CellSet& cells = entity->Spatial->OccupiedCells();
    return {entity, provider ? provider->GameEntityType().TypeString() : "unknown", entity->Renderer()->Layer,
        {cells.begin(), cells.end()}};
}

void EntityCollection::Add(const engine::Ref<GameEntity>& item)
{
    // Filing it a second time would list it twice, and Drop takes out one entry at most.
    if (Contains(item.Get())) {
        Refile(item.Get());
        return;
    }
    const Filing& filing = _filings[item->GetInstanceId()] = Describe(item);
    const engine::Handle<GameEntity> entity = item.Get();
    _entities.push_back(entity);
    _entitiesByType[filing.Type].push_back(entity);
    _entitiesByLayer[filing.Layer].push_back(entity);
    FileCells(filing);
}

engine::Ref<GameEntity> EntityCollection::Remove(engine::Handle<GameEntity> item)
{
    if (!Contains(item))
        return nullptr;
    // The filing leaves the map whole, and its Ref keeps the entity alive while the lists are
    // cleaned and until the caller has it.
    const Filing filing = _filings.extract(item->GetInstanceId()).mapped();
    Drop(_entities, item);
    Drop(_entitiesByType[filing.Type], item);
    Drop(_entitiesByLayer[filing.Layer], item);
    TakeOutCells(filing);
    return filing.Entity;
}

// A move leaves the long lists of type and layer alone.
void EntityCollection::Refile(engine::Handle<GameEntity> entity)
{
    if (!Contains(entity))
        return;
    Filing& filing = _filings[entity->GetInstanceId()];
    // Describe runs before the exchange, so it still finds the entity in the present filing. The
    // old keys are needed below to find the lists to leave.
    const Filing old = std::exchange(filing, Describe(filing.Entity));
    if (filing.Type != old.Type) {
        Drop(_entitiesByType[old.Type], entity);
        _entitiesByType[filing.Type].push_back(entity);
    }
    if (filing.Layer != old.Layer) {
        Drop(_entitiesByLayer[old.Layer], entity);
        _entitiesByLayer[filing.Layer].push_back(entity);
    }
    // Old cells must go before new ones are filed. On a move from {A, B} to {B, C} the other order
    // would find the entity in B already and then drop it there.
    TakeOutCells(old);
    FileCells(filing);
}

void EntityCollection::FileCells(const Filing& filing)
{
    const engine::Handle<GameEntity> entity = filing.Entity.Get();
    for (const Cell cell : filing.Cells) {
        Entities& there = _entitiesByCell[PlaceKey(cell.X(), cell.Y())];
        if (std::ranges::find(there, entity) == there.end()) // it may cover several levels
            there.push_back(entity);
    }
}

void EntityCollection::TakeOutCells(const Filing& filing)
{
    const engine::Handle<GameEntity> entity = filing.Entity.Get();
    // A place covered on two levels comes up twice, and the second Drop finds nothing. Lists that
    // become empty stay in the map.
    for (const Cell cell : filing.Cells)
        Drop(_entitiesByCell[PlaceKey(cell.X(), cell.Y())], entity);
}

void EntityCollection::Clear()
{
    _filings.clear();
    _entitiesByCell.clear();
    _entitiesByType.clear();
    _entitiesByLayer.clear();
    _entities.clear();
}

const Entities& EntityCollection::GetEntitiesOfTypeName(const std::string& type) const
{
    return Find(_entitiesByType, type);
}

const Entities& EntityCollection::GetEntitiesOfRendererLayer(const std::string& layer) const
{
    return Find(_entitiesByLayer, layer);
}

const Entities& EntityCollection::GetEntitiesOccupying(int x, int y) const
{
    return Find(_entitiesByCell, PlaceKey(x, y));
}

GameEntityType EntityCollection::GetTypeOfEntity(engine::Handle<GameEntity> entity) const
{
    // Goes by the type name of the last filing and does not ask the module again. The check comes
    // first because at() throws for an unknown id.
    return Contains(entity) ? GameEntityType::Of(_filings.at(entity->GetInstanceId()).Type)
                            : GameEntityType();
}

void EntityCollection::Dispose()
{
    // Messages are cut off and the indices emptied before the first entity is disposed, so modules
    // that ask meanwhile find nothing. The loop runs over a copy and tests each handle, as
    // disposing one entity may dispose another.
    _subscriptions = {};
    const auto filings = _filings; // keeps them alive
    const Entities entities = _entities;
    Clear();
    for (const auto& entity : entities) {
        if (entity)
            entity->Dispose();
    }
}

}
