#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/base/Enum.h"
#include "engine/base/Ref.h"
#include "resources/XmlHelper.h"

#include <memory>
#include <string>
#include <vector>

namespace world {
class GameEntity;
}

namespace resources {

class IResourceTypeHandler;

// LoadedUnloaded: its contents were taken out of a bundle, which went.
NAMED_ENUM(ResourceState, Unloaded, Loading, Loaded, LoadedUnloaded)

// What a manifest says of one resource, and how far it is.
struct ResourceDefinition {
    std::string base; // the provider of a bundle of animations
    std::string name;
    std::string loader;
    std::string location;
    std::string editorlocation;
    std::string type;
    std::string resourceSuffix;
    bool preload = false;
    core::Service<IResourceTypeHandler> typeHandler; // the one registered when it was last asked for
    bool isAssetBundle = false;
    ResourceState state{};
    bool lowMem = false;
};

// A file of a resource. Its name has neither folder nor ending.
struct ResourceFile {
    std::string Name;
    std::string Bytes;
};

enum class Source { File, Collection }; // a bundle or folder

// Makes of the files what they are: sounds, textures, prefabs.
class IResourceTypeHandler {
public:
    virtual ~IResourceTypeHandler() = default;
    virtual std::string_view FileEnding() const = 0; // in the content: ".png"
    virtual void Handle(
        const ResourceDefinition& def, const std::vector<ResourceFile>& files, Source source) = 0;
};

// Fetches the files of a resource, now or later, hands them to the type handler and keeps the state current.
class IResourceLoader {
public:
    virtual ~IResourceLoader() = default;
    virtual void LoadResource(const engine::Ref<ResourceDefinition>& def) = 0;
};

// Something is there now under that name.
struct ResourceMessage : core::MessageBase {
    std::string SpriteName;
    engine::Ref<world::GameEntity> Entity{}; // whose it is; none from a repository
};

struct LoadResourceFailedMessage : core::MessageBase {
    engine::Ref<ResourceDefinition> ResourceDef;
};

// The resources by name. Reads the manifests' section "resources".
class IResourceManager : public core::IService, public IGraphLoader {
public:
    // Empty when there is none.
    virtual engine::Ref<ResourceDefinition> GetResourceDefinition(const std::string& name) = 0;
    // False when it is there or on its way. An unknown one is loaded as soon as a manifest names it.
    virtual bool LoadResource(const std::string& name) = 0;
    virtual void AddResourceLoader(const std::string& location, IResourceLoader& loader) = 0;
    virtual void AddResourceTypeHandler(const std::string& type, IResourceTypeHandler& handler) = 0;
    // Whether the start may go on. It waits neither for a resource that cannot be had nor for longer than 30
    // seconds.
    virtual bool IsPreloadDone() const = 0;
};

std::unique_ptr<IResourceManager> MakeResourceManager();

}
