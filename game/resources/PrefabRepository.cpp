#include "resources/PrefabRepository.h"

namespace resources {

void PrefabRepository::Add(const std::string& p, const engine::Ref<engine::Prefab>& prefab)
{
    AddDefinition(p, prefab);
    _messageBus->Publish(ResourceMessage{this, p});
}

std::unique_ptr<PrefabRepository> MakePrefabRepository(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<PrefabRepository>(bus);
}

void PrefabTypeHandler::Handle(
    const ResourceDefinition& def, const std::vector<ResourceFile>& files, Source source)
{
    for (const ResourceFile& file : files) {
        const std::string name = source == Source::File ? def.name + "." + file.Name : file.Name;
        _repository->Add(name, engine::Prefab::Parse(file.Bytes, name));
    }
}

}
