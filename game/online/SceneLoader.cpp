#include "engine/scene/Component.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"
#include "online/RelayClient.h"

#include <string>

namespace online {
namespace {

// For a button that brings up a scene: "+ SceneLoader scene=scenes/kit disconnect=true".
class SceneLoader final : public engine::Component {
public:
    void Load()
    {
        const engine::Ref<engine::Prefab> scene = engine::Prefab::Load(_scene);
        if (!scene)
            throw engine::Error("there is no scene " + _scene);
        if (_disconnect)
            _client->Disconnect();
        engine::Runtime::Current().LoadScene(*scene);
    }

    static const engine::Table kTable;

private:
    std::string _scene;
    bool _disconnect = false; // The connection to the relay is ended first.
    core::EnsuredService<IRelayClient> _client;
};

const engine::Table SceneLoader::kTable = engine::Describe<SceneLoader, engine::Component>("SceneLoader",
    {{"scene", &SceneLoader::_scene}, {"disconnect", &SceneLoader::_disconnect}},
    {{"Load", &SceneLoader::Load}});

}
}
