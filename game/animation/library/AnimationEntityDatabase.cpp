/*
 * Collects the entities of all entity files in one table and answers lookups by id or by owner.
 * Files come in by two ways, the "Imps" folder at initialization and packages as they are loaded,
 * and both end in AddFile. That picks a parser by the first character and replaces the table only
 * when the whole file was read.
 */
#include "animation/library/AnimationEntityDatabase.h"

#include "core/InitializableService.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "resources/packages/ResourcePackageManager.h"

namespace animation {
namespace {

using EntityParser::Reading;

class AnimationEntityDatabase final : public IAnimationEntityDatabase, public core::InitializableService {
public:
    // Only packages loaded after this subscription are read.
    explicit AnimationEntityDatabase(resources::IResourcePackageManager& packages)
        : _loading(packages.PackageLoaded.Subscribe(
            [this](auto& sender, auto& name) { OnPackageLoaded(sender, name); }))
    {
    }

    engine::Ref<const Entity> GetEntityById(int id) const override
    {
        const auto found = _entities.find(id);
        return found == _entities.end() ? engine::Ref<const Entity>() : found->second;
    }

    std::vector<engine::Ref<const Entity>> GetChildEntitiesOfType(
        int id, std::string_view type) const override
    {
        std::vector<engine::Ref<const Entity>> children;
        // Goes through the whole table. HasProperty is asked as well because an entity without
        // "Owner" would otherwise pass for a child of id 0.
        for (const auto& [ownId, entity] : _entities) {
            if (entity->Type == type && entity->HasProperty("Owner")
                && entity->GetIntProperty("Owner", 0) == id)
                children.push_back(entity);
        }
        return children;
    }

    void AddFile(const std::string& name, std::string_view text, Reading reading) override
    {
        try {
            // The parser works on a copy, so an error in the middle of a file leaves the table as
            // it was.
            EntityParser::Entities entities = _entities;
            // Leading blanks are not skipped. Text that begins with anything else is ignored in a
            // strict reading, but goes to the XML parser in a lenient one.
            if (text.starts_with('{') || text.starts_with('['))
                EntityParser::ParseJSON(text, entities);
            else if (text.empty() || text.starts_with('<') || reading == Reading::Lenient)
                EntityParser::Parse(text, entities, reading);
            _entities = std::move(entities);
        } catch (const engine::Error& error) {
            // The error ends here, so one bad file does not keep the next from being read.
            engine::Log(engine::LogKind::Warning, "the entity file " + name + " is skipped: " + error.what());
        }
    }

private:
    void InitializeSelf() override
    {
        // A file that cannot be read is handed on as empty text and takes the same way as an empty
        // file.
        for (const std::string& file : engine::content::List("Imps"))
            AddFile(file, engine::content::Read(file).value_or(""), Reading::Lenient);
        IsInitializedSelf = true;
    }

    void OnPackageLoaded(resources::IResourcePackageManager& packages, const std::string& packageName)
    {
        const auto isText = [](const std::string& path) { return !path.ends_with(".clip"); };
        for (const auto& file : packages.GetAssets<resources::TextAsset>(packageName, isText))
            AddFile(packageName + "/" + file->Name, file->Text, Reading::Strict);
    }

    EntityParser::Entities _entities;
    // Declared after the entities and therefore destroyed before them, so the callback is let go
    // while the table still exists.
    engine::Subscription _loading;
};

}

std::unique_ptr<IAnimationEntityDatabase> MakeAnimationEntityDatabase(
    core::Service<resources::IResourcePackageManager> packages)
{
    return std::make_unique<AnimationEntityDatabase>(*packages);
}

}
