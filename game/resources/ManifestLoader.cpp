#include "resources/ManifestLoader.h"

#include <map>

namespace resources {
namespace {

class ManifestLoader final : public IManifestLoader {
public:
    explicit ManifestLoader(core::Service<IGraphSerializerFactory> graphSerializerFactory)
        : _graphSerializerFactory(graphSerializerFactory)
    {
    }

    void AddLoader(const std::string& elementName, IGraphLoader& loader) override
    {
        _loaders[elementName] = loader;
    }

    void LoadManifest(std::string_view data) override
    {
        const IGraphSerializer manifest = _graphSerializerFactory->CreateSerializer("manifest", data);
        if (!manifest)
            throw engine::Error("a resource manifest has no element \"manifest\"");
        for (const IGraphSerializer& section : manifest.GetChildNodes()) {
            const auto loader = _loaders.find(section.Name());
            if (loader != _loaders.end())
                loader->second->Load(section);
        }
    }

    std::string_view FileEnding() const override { return ".xml"; }
    void Handle(const ResourceDefinition&, const std::vector<ResourceFile>& files, Source) override
    {
        for (const ResourceFile& file : files)
            LoadManifest(file.Bytes);
    }

private:
    core::Service<IGraphSerializerFactory> _graphSerializerFactory;
    std::map<std::string, core::Service<IGraphLoader>> _loaders; // by section
};

}

std::unique_ptr<IManifestLoader> MakeManifestLoader(core::Service<IGraphSerializerFactory> factory)
{
    return std::make_unique<ManifestLoader>(factory);
}

}
