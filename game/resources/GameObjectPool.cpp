#include "resources/GameObjectPool.h"

#include "resources/PrefabRepository.h"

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
        const engine::Ref<engine::Prefab> prefab = _prefabRepo->Contains(prefabName)
            ? _prefabRepo->GetEntry(prefabName)
            : engine::Prefab::Load("Prefabs/Effects/" + prefabName);
        return prefab ? &engine::Instantiate(*prefab, parent) : nullptr;
    }

    void ReturnPrefabInstanceToPool(engine::Object& prefabInstance) override { prefabInstance.Destroy(); }

private:
    core::Service<PrefabRepository> _prefabRepo;
};

}

std::unique_ptr<IGameObjectPool> MakeGameObjectPool(core::Service<PrefabRepository> prefabs)
{
    return std::make_unique<GameObjectPool>(prefabs);
}

}
