#pragma once

#include "model/park/BuildingChanges.h"
#include "model/park/VOParkObject.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "world/EntityModules.h"

namespace net {
class IChanges;
}

namespace park {

// Ties an entity to what the club stores of it. Each commit is a change, and throws what the club's rules
// refuse.
class IGameEntityDataProvider {
public:
    virtual ~IGameEntityDataProvider() = default;

    virtual core::MongoId Id() const = 0;
    virtual void CommitEntityCreation() = 0; // It costs no unit.
    // Stores the entity's place. What the club does not have yet is built from a unit of the warehouse.
    virtual void CommitUpdate() = 0;
    virtual void CommitEntityRemoval() = 0; // The entity goes too.
};

// The provider of a tile or a decoration. It also gives the entity its menu and the button that removes it.
class ParkObjectDataProvider : public world::IGameEntityModule,
                               public IGameEntityDataProvider,
                               public world::ITemplateNameProviderModule,
                               public park_view::IContextMenuProvider,
                               public park_view::IContextMenuButtonProvider {
public:
    const VOParkObjectTemplate& Template() const { return *_template; }
    const VOParkObject& Data() const { return *_data; }
    bool IsStored() const; // Returns whether the club has the object.

    core::MongoId Id() const override { return _data->Id; }
    void CommitEntityCreation() override { Create({}); }
    void CommitUpdate() override;
    void CommitEntityRemoval() override;

    std::string TemplateName() const override { return _template->Id.Value(); }
    world::GameEntityType GameEntityType() const override { return _gameEntityType; }

    bool AvoidContextMenuWhenHandled() const override { return false; }
    std::string ContextMenu() const override { return "ObjectContextMenu"; }
    std::vector<park_view::ContextMenuButtonConfig> GetButtonConfig() override;

    void PlaySound(const std::string& name = "ball_kick") const; // An entity without a SoundModule is silent.

protected:
    // The record is the entity's own and not the club's, which only changes write.
    ParkObjectDataProvider(const engine::Ref<VOParkObjectTemplate>& kind,
        const engine::Ref<VOParkObject>& data, world::GameEntityType type,
        core::Service<net::IChanges> changes, core::Service<core::IMessageBus> bus)
        : _changes(changes)
        , _template(kind)
        , _data(data)
        , _gameEntityType(type)
        , _messageBus(bus)
    {
    }

    // Each makes the change of this kind of object with these fields.
    virtual void Make(const CreateEntityFromInventoryCommand& fields) = 0;
    virtual void Make(const UpdateEntityCommand& fields) = 0;
    virtual void Make(const RemoveEntityCommand& fields) = 0;

    core::Service<net::IChanges> _changes;

private:
    void UpdatePosition();
    void Create(const core::MongoId& userProductId);
    void CreateFromInventory();

    engine::Ref<VOParkObjectTemplate> _template;
    engine::Ref<VOParkObject> _data;
    world::GameEntityType _gameEntityType;
    core::Service<core::IMessageBus> _messageBus;
};

}
