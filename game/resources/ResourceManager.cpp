#include "resources/ResourceManager.h"

#include "engine/base/Clock.h"

#include <algorithm>
#include <map>
#include <set>

namespace resources {
namespace {

constexpr double kLongestPreload = 30; // seconds

class ResourceManager final : public IResourceManager {
public:
    void Load(const IGraphSerializer& element) override
    {
        for (const IGraphSerializer& resource : element.GetChildNodes()) {
            if (resource.Name() == "resource")
                Register(resource);
        }
    }

    engine::Ref<ResourceDefinition> GetResourceDefinition(const std::string& name) override
    {
        const auto found = _resources.find(name);
        if (found == _resources.end())
            return {};
        found->second->typeHandler = RegisteredAt(_typeHandlers, found->second->type, "type");
        return found->second;
    }

    bool LoadResource(const std::string& name) override
    {
        const engine::Ref<ResourceDefinition> def = GetResourceDefinition(name);
        if (!def) {
            _unknownRequestedResources.insert(name);
            return true;
        }
        if (def->state == ResourceState::Loading || def->state == ResourceState::Loaded)
            return false;
        RegisteredAt(_loaders, def->loader, "loader")->LoadResource(def);
        return true;
    }

    void AddResourceLoader(const std::string& location, IResourceLoader& loader) override
    {
        _loaders[location] = loader;
    }

    void AddResourceTypeHandler(const std::string& type, IResourceTypeHandler& handler) override
    {
        _typeHandlers[type] = handler;
    }

    bool IsPreloadDone() const override
    {
        return engine::Clock::Current().Seconds() - _preloadBegan >= kLongestPreload
            || std::ranges::none_of(_resources, [](const auto& entry) {
                   return entry.second->preload && entry.second->state == ResourceState::Loading;
               });
    }

private:
    void Register(const IGraphSerializer& element)
    {
        const auto def = engine::MakeRef<ResourceDefinition>();
        def->base = element.GetAttribute("base");
        def->name = element.GetAttribute("name", element.GetAttribute("url"));
        def->loader = element.GetAttribute("loader");
        def->type = element.GetAttribute("type");
        if (def->name.find("scatter") != std::string::npos)
            def->type = "multispriteSpritesheet";
        def->location = element.GetAttribute("url");
        def->preload = element.GetAttribute("preload", false);
        def->isAssetBundle = element.GetAttribute("assetbundle", false);
        def->lowMem = element.GetAttribute("lowmem", false);
        def->resourceSuffix = element.GetAttribute("suffix");
        def->editorlocation = element.GetAttribute("editorurl");

        _resources[def->name] = def;
        if (def->preload)
            _preloadBegan = engine::Clock::Current().Seconds();
        if (_unknownRequestedResources.erase(def->name) || def->preload)
            LoadResource(def->name);
    }

    template <class T>
    static core::Service<T> RegisteredAt(
        const std::map<std::string, core::Service<T>>& registry, const std::string& key, const char* kind)
    {
        const auto found = registry.find(key);
        if (found == registry.end())
            throw engine::ArgumentError(std::string("there is no resource ") + kind + " \"" + key + "\"");
        return found->second;
    }

    std::map<std::string, engine::Ref<ResourceDefinition>> _resources;
    std::map<std::string, core::Service<IResourceLoader>> _loaders;
    std::map<std::string, core::Service<IResourceTypeHandler>> _typeHandlers;
    std::set<std::string> _unknownRequestedResources;
    double _preloadBegan = 0;
};

}

std::unique_ptr<IResourceManager> MakeResourceManager() { return std::make_unique<ResourceManager>(); }

}
