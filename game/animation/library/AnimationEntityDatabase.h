#pragma once

#include "animation/library/EntityParser.h"
#include "core/Services.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace resources {
class IResourcePackageManager;
}

namespace animation {

// The entities of all entity files, for the whole run. It reads content/Imps leniently at the start, and the
// XML and JSON files of a package strictly when that is loaded.
class IAnimationEntityDatabase : public core::IService {
public:
    virtual engine::Ref<const Entity> GetEntityById(int id) const = 0; // It is empty for an unknown id.
    // Returns the entities of that type whose property "Owner" is this id, in the order of their ids.
    virtual std::vector<engine::Ref<const Entity>> GetChildEntitiesOfType(
        int id, std::string_view type) const = 0;

    // Reads one more file: XML if it begins with "<", and JSON if with "{" or "[". Others are no entity
    // files. A bad or empty file is logged under its name, and nothing of it is kept.
    virtual void AddFile(const std::string& name, std::string_view text, EntityParser::Reading reading) = 0;
};

std::unique_ptr<IAnimationEntityDatabase> MakeAnimationEntityDatabase(
    core::Service<resources::IResourcePackageManager>);

}
