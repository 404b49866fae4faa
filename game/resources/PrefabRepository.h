#pragma once

#include "core/MessageBus.h"
#include "engine/scene/Prefab.h"
#include "resources/Definitions.h"
#include "resources/ResourceManager.h"

#include <memory>

namespace resources {

// Scene objects to copy, by name. Tells of each that comes.
class PrefabRepository final : public core::IService,
                               public Definitions<std::string, engine::Ref<engine::Prefab>> {
public:
    explicit PrefabRepository(core::Service<core::IMessageBus> bus)
        : _messageBus(bus)
    {
    }

    void Add(const std::string& p, const engine::Ref<engine::Prefab>& prefab);

private:
    core::Service<core::IMessageBus> _messageBus;
};

std::unique_ptr<PrefabRepository> MakePrefabRepository(core::Service<core::IMessageBus>);

// A single one is called after its resource too: "stadium.Gate".
class PrefabTypeHandler final : public IResourceTypeHandler {
public:
    explicit PrefabTypeHandler(core::Service<PrefabRepository> repository)
        : _repository(repository)
    {
    }

    std::string_view FileEnding() const override { return ".prefab"; }
    void Handle(
        const ResourceDefinition& def, const std::vector<ResourceFile>& files, Source source) override;

private:
    core::Service<PrefabRepository> _repository;
};

}
