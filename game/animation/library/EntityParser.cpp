#include "animation/library/EntityParser.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "resources/XmlHelper.h"

#include <fmt/format.h>

namespace animation::EntityParser {
namespace {

// The reader knows no external entities, and opens nothing that a document names.
resources::XmlHelper RootOf(std::string_view xml)
{
    const auto document = std::make_shared<pugi::xml_document>();
    if (const pugi::xml_parse_result result = document->load_buffer(xml.data(), xml.size()); !result)
        throw engine::Error(result.description());
    return {document, document->document_element()};
}

engine::Ref<const Entity> ReadEntity(const resources::XmlHelper& node, Reading reading)
{
    const auto attribute = [reading](const resources::XmlHelper& of, const std::string& name) {
        if (reading == Reading::Strict && !of.HasAttribute(name))
            throw engine::Error("an element '" + of.Name() + "' has no " + name);
        return of.GetAttribute(name);
    };
    if (!node.HasAttribute("id"))
        throw engine::Error("an entity has no id");
    const auto entity = engine::MakeRef<Entity>();
    entity->Id = node.GetAttribute("id", 0);
    entity->SystemName = attribute(node, "systemname");
    entity->Type = attribute(node, "type");
    for (const resources::XmlHelper& property : node.GetChildNodes("property")) {
        Property& read = entity->Properties.emplace_back();
        read.Name = attribute(property, "key");
        read.Value = attribute(property, "value");
        read.Type = attribute(property, "type");
    }
    return entity;
}

}

Result Parse(std::string_view xml, Entities& entities, Reading reading)
{
    Result result;
    for (const resources::XmlHelper& node :
        RootOf(xml).GetChildNodes(reading == Reading::Strict ? "/import/entity" : "entity")) {
        const engine::Ref<const Entity> entity = ReadEntity(node, reading);
        engine::Ref<const Entity>& stored = entities[entity->Id];
        if (stored && stored->SystemName != entity->SystemName) {
            if (reading == Reading::Strict)
                engine::Log(engine::LogKind::Warning,
                    fmt::format("duplicate entity id found:{} ({} vs {})", entity->Id, entity->SystemName,
                        stored->SystemName));
            continue;
        }
        stored = entity;
        if (entity->Type == "exportpackage") {
            result.PackageEntity = entity;
        } else if (entity->Type == "actor" && !result.MainEntity) {
            result.MainEntity = entity;
        } else if (entity->Type == "actor") {
            result.IsWhole = false;
            break;
        }
    }
    return result;
}

void ParseJSON(std::string_view json, Entities& entities)
{
    EntityImport file = engine::FromJson<EntityImport>(json);
    for (Entity& entity : file.Entities) {
        entity.Type = "Event";
        entity.Properties.push_back({"Owner",
            std::to_string(entity.Referencing.empty() ? 0 : entity.Referencing.front()), "Integer"});
        entities[entity.Id] = engine::MakeRef<Entity>(entity);
    }
}

}
