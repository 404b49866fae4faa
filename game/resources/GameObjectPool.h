#pragma once

#include "core/Services.h"

#include <memory>
#include <string>

namespace engine {
class Object;
}

namespace resources {

class PrefabRepository;

// Hands out copies of templates by name: those that a manifest has loaded, and the built-in ones in
// content/Prefabs/Effects. A copy belongs to its parent. Copying is cheap, so none is kept for a second use.
class IGameObjectPool : public core::IService {
public:
    // Returns null for an unknown name.
    virtual engine::Object* GetPrefabInstance(const std::string& prefabName, engine::Object& parent) = 0;
    virtual void ReturnPrefabInstanceToPool(engine::Object& prefabInstance) = 0;
    // Lets go of the template of that name; its copies stay. An unknown name throws.
    virtual void DestroyPrefabPool(const std::string& prefabName) = 0;
};

std::unique_ptr<IGameObjectPool> MakeGameObjectPool(core::Service<PrefabRepository>);

}
