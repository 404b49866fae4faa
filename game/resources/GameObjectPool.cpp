#include "resources/GameObjectPool.h"

#include "resources/PrefabRepository.h"

#include <map>

namespace resources {
namespace {

class GameObjectPool final : public IGameObjectPool {
public:
    explicit GameObjectPool(core::Service<PrefabRepository> prefabs)
        : _prefabRepo(prefabs)
    {
    }

    engine::Object* GetPrefabInstance(const std::string& prefabName, engine::Object& parent) override
    {
        const engine::Ref<engine::Prefab> prefab = Find(prefabName);
        return prefab ? &engine::Instantiate(*prefab, parent) : nullptr;
    }

    void ReturnPrefabInstanceToPool(engine::Object& prefabInstance) override { prefabInstance.Destroy(); }

    void DestroyPrefabPool(const std::string& prefabName) override
    {
        if (!Find(prefabName))
            _prefabRepo->GetEntry(prefabName); // It throws the error for a name that it lacks.
        _builtIn.erase(prefabName);
    }

private:
    engine::Ref<engine::Prefab> Find(const std::string& name)
    {
        if (_prefabRepo->Contains(name))
            return _prefabRepo->GetEntry(name);
        engine::Ref<engine::Prefab>& builtIn = _builtIn[name];
        if (!builtIn)
            builtIn = engine::Prefab::Load("Prefabs/Effects/" + name);
        return builtIn;
    }

    std::map<std::string, engine::Ref<engine::Prefab>> _builtIn; // those that were asked for
    core::Service<PrefabRepository> _prefabRepo;
};

}

std::unique_ptr<IGameObjectPool> MakeGameObjectPool(core::Service<PrefabRepository> prefabs)
{
    return std::make_unique<GameObjectPool>(prefabs);
}

}
