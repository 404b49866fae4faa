#include "resources/TextureRepository.h"

namespace resources {
namespace {

SpriteDefinition Describe(const std::string& name)
{
    if (name.starts_with("grounds"))
        return {{}, MeshType::GroundTile};
    return {};
}

}

void TextureRepository::Add(const std::string& p, std::vector<engine::Ref<engine::Texture>> sprite)
{
    SpriteDefinition definition = Describe(p);
    definition.Textures = std::move(sprite);
    AddDefinition(p, std::move(definition));
    _messageBus->Publish(ResourceMessage{this, p});
}

std::unique_ptr<TextureRepository> MakeTextureRepository(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<TextureRepository>(bus);
}

void TextureTypeHandler::Handle(const ResourceDefinition& def, const std::vector<ResourceFile>& files, Source)
{
    std::vector<engine::Ref<engine::Texture>> textures;
    for (const ResourceFile& file : files) {
        textures.push_back(engine::Texture::FromPng(file.Bytes));
        if (!textures.back())
            throw engine::Error("resource " + def.name + " is no picture: " + file.Name);
    }
    _repository->Add(def.name, std::move(textures));
}

}
