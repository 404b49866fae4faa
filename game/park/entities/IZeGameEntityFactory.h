#pragma once

#include "park/entities/EntityFactory.h"

namespace park {

struct VOParkObject;
struct VOParkObjectTemplate;

// Makes the entities of what a club stores, from the server's templates. The caller adds them to an entity
// manager.
class IZeGameEntityFactory : public GameObjectDefinitionRepository {
public:
    // Both throw for an unknown template, and return an empty Ref when the manifest does not define it. The
    // entity keeps the record and writes its place into it. A new one stands at the cell 0, 0.
    virtual engine::Ref<world::GameEntity> CreateEntity(const engine::Ref<VOParkObject>& data) = 0;
    virtual engine::Ref<world::GameEntity> CreateNewEntityByTemplateId(const std::string& templateId) = 0;

    // The first two return an empty Ref when there is none.
    virtual engine::Ref<VOParkObjectTemplate> GetTemplate(const std::string& templateId) = 0;
    virtual engine::Ref<VOParkObjectTemplate> GetTemplateByType(const std::string& objectType) = 0;
    virtual std::vector<engine::Ref<VOParkObjectTemplate>> GetTemplates() = 0;

protected:
    using GameObjectDefinitionRepository::GameObjectDefinitionRepository;
};

}
