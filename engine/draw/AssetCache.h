/*
 * Shares one loaded asset per name while somebody holds it and loads it again afterwards, since
 * the map itself has only a weak owner.
 */
#pragma once

#include "engine/base/Ref.h"

#include <map>
#include <memory>
#include <string>
#include <utility>

namespace engine {

// Assets by name, each kept as long as anybody holds it.
template <class T>
class AssetCache {
public:
    template <class F>
    Ref<T> Get(const std::string& name, F load)
    {
        auto& [owner, asset] = _assets[name];
        // The bare pointer may be used only under this lock; without an owner it dangles.
        if (const std::shared_ptr<void> held = owner.lock())
            return Ref<T>(held, asset);
        const Ref<T> loaded = load();
        owner = loaded.Shared();
        asset = loaded.Get();
        return loaded;
    }

private:
    std::map<std::string, std::pair<std::weak_ptr<void>, T*>> _assets;
};

}
