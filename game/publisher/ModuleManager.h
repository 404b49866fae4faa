#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Runtime.h"

#include <memory>
#include <typeindex>

namespace publisher {

// One of the publisher's services, which live beside the game's own.
class IModule {
public:
    virtual ~IModule() = default;
    virtual void OnRegister() { }
    virtual void OnGameInitialized() { }
    virtual void Dispose() { }
};

// Holds one module at most for each type, which is exactly the type that it was registered under. A module
// that is a component leaves when it is destroyed.
class ModuleManager {
public:
    // The module stays its owner's. A second one for a type is refused with a warning.
    template <class M>
    static M& RegisterModule(M& module)
    {
        Add(typeid(M), module, nullptr);
        return module;
    }

    // Returns the module of that class, which is made if there is none. A component is first looked for in
    // the scene, and otherwise added to the object "MODULES".
    template <class M>
    static M& RegisterModule()
    {
        if (M* const known = GetModule<M>()) {
            engine::Log(engine::LogKind::Warning,
                "[Modules] - Module " + engine::TypeName(typeid(M)) + " already registered!");
            return *known;
        }
        if constexpr (std::derived_from<M, engine::Component>) {
            M* const found = engine::Runtime::Current().FindFirst<M>(engine::Inactive::Include);
            return RegisterModule<M>(found ? *found : Root().AddComponent<M>());
        } else {
            const auto made = std::make_shared<M>();
            Add(typeid(M), *made, made);
            return *made;
        }
    }

    template <class M>
    static M* GetModule() // Returns null when there is none.
    {
        return dynamic_cast<M*>(Find(typeid(M)));
    }

    template <class M>
    static void UnregisterModule()
    {
        Remove(typeid(M));
    }

    static void UnregisterAllModules(); // the newest first
    static void OnFinishLoading();

private:
    static void Add(const std::type_info& key, IModule& module, std::shared_ptr<IModule> owner);
    static IModule* Find(std::type_index key);
    static void Remove(std::type_index key);
    static engine::Object& Root();
};

}
