#pragma once

#include "resources/ResourceManager.h"

#include <optional>
#include <string_view>
#include <vector>

namespace resources {

// Takes a resource out of the game's own content. One that is missing is logged and stays unloaded.
class ResourcesResourceLoader final : public IResourceLoader {
public:
    void LoadResource(const engine::Ref<ResourceDefinition>& def) override;
};

// Takes all that lies below a folder of the content.
class AllResourcesResourceLoader final : public IResourceLoader {
public:
    void LoadResource(const engine::Ref<ResourceDefinition>& def) override;
};

// Files that travel as one: a JSON object with their names and, in base64, what is in them. Gives those with
// this ending; nothing when the bundle is damaged.
std::optional<std::vector<ResourceFile>> UnpackAssetBundle(std::string_view bundle, std::string_view ending);

}
