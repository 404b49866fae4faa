#pragma once

#include "core/MessageBus.h"
#include "engine/base/Enum.h"
#include "engine/draw/Texture.h"
#include "resources/Definitions.h"
#include "resources/ResourceManager.h"

#include <memory>
#include <vector>

namespace resources {

NAMED_ENUM(MeshType, GroundTile, RenderBox)

// Textures, and the box on which the world draws them.
struct SpriteDefinition {
    std::vector<engine::Ref<engine::Texture>> Textures;
    MeshType meshType = MeshType::RenderBox;
    float RenderBoxSizeX = 0, RenderBoxSizeY = 0, RenderBoxSizeZ = 0;
    float uvOffsetX = 0, uvOffsetY = 0;
};

// Tells of each texture that comes.
class TextureRepository final : public core::IService, public Definitions<std::string, SpriteDefinition> {
public:
    explicit TextureRepository(core::Service<core::IMessageBus> bus)
        : _messageBus(bus)
    {
    }

    void Add(const std::string& p, std::vector<engine::Ref<engine::Texture>> sprite);

private:
    core::Service<core::IMessageBus> _messageBus;
};

std::unique_ptr<TextureRepository> MakeTextureRepository(core::Service<core::IMessageBus>);

class TextureTypeHandler final : public IResourceTypeHandler {
public:
    explicit TextureTypeHandler(core::Service<TextureRepository> repository)
        : _repository(repository)
    {
    }

    std::string_view FileEnding() const override { return ".png"; }
    void Handle(
        const ResourceDefinition& def, const std::vector<ResourceFile>& files, Source source) override;

private:
    core::Service<TextureRepository> _repository;
};

}
