#pragma once

#include "engine/sound/SoundClip.h"
#include "resources/Definitions.h"
#include "resources/ResourceManager.h"

#include <memory>

namespace feedback {

// Keeps the clips that were loaded, by name, for the whole run. It announces each new one.
class SoundRepository final : public core::IService,
                              public resources::Definitions<std::string, engine::Ref<engine::SoundClip>> {
public:
    explicit SoundRepository(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
    }

    void Add(const std::string& name, const engine::Ref<engine::SoundClip>& clip)
    {
        AddDefinition(name, clip);
        _bus->Publish(resources::ResourceMessage{this, name});
    }

private:
    core::Service<core::IMessageBus> _bus;
};

std::unique_ptr<SoundRepository> MakeSoundRepository(core::Service<core::IMessageBus>);

// Decodes the resources of the type "sound" that a manifest names.
class SoundResourceTypeHandler final : public resources::IResourceTypeHandler {
public:
    explicit SoundResourceTypeHandler(core::Service<SoundRepository> repository)
        : _repository(repository)
    {
    }

    std::string_view FileEnding() const override { return ".ogg"; }
    void Handle(const resources::ResourceDefinition& def, const std::vector<resources::ResourceFile>& files,
        resources::Source) override
    {
        _repository->Add(def.name, engine::SoundClip::FromOgg(files.at(0).Bytes, def.name));
    }

private:
    core::Service<SoundRepository> _repository;
};

}
