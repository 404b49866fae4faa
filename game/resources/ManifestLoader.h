#pragma once

#include "core/Services.h"
#include "resources/ResourceManager.h"
#include "resources/XmlHelper.h"

#include <memory>
#include <string>
#include <string_view>

namespace resources {

// Hands each section of a manifest to its reader, in their order. Manifests can be resources of others.
class IManifestLoader : public core::IService, public IResourceTypeHandler {
public:
    virtual void AddLoader(const std::string& elementName, IGraphLoader& loader) = 0;
    virtual void LoadManifest(std::string_view data) = 0;
};

std::unique_ptr<IManifestLoader> MakeManifestLoader(core::Service<IGraphSerializerFactory>);

}
