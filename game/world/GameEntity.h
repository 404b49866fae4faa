#pragma once

#include "world/EntityModules.h"

#include <memory>
#include <optional>
#include <vector>

namespace world {

// An object of the grounds or a piece of a match. It is an ordered list of modules, which give it all its
// behaviour. Its maker holds it by Ref and hands it to an entity manager; all others know it by a Handle,
// which reads null once it is disposed.
class GameEntity final : public engine::Living, public std::enable_shared_from_this<GameEntity> {
public:
    engine::Ref<ISpatialModule> Spatial;

    const engine::Ref<IRenderModule>& Renderer() const { return _renderer; }
    void SetRenderer(const engine::Ref<IRenderModule>& renderer);

    // Returns the manager that holds it, or one that does nothing while there is none.
    IEntityManager& EntityManager() const;
    void SetEntityManager(engine::Handle<IEntityManager> manager);

    // Setting the state tells the listeners, even when it is the same as before.
    GameEntityState CurrentState() const { return _currentState; }
    void SetCurrentState(GameEntityState state);

    void AddModule(const engine::Ref<Module>& module);

    // Returns the first module of that class or interface, in the order in which they were added, or null.
    // It searches once, and remembers the answer until the modules change.
    template <class M>
    engine::Handle<M> GetModule() const
    {
        static const size_t kind = NewKind();
        if (kind >= _found.size())
            _found.resize(kind + 1);
        if (!_found[kind]) {
            M* found = nullptr;
            for (auto module = _modules.begin(); !found && module != _modules.end(); ++module)
                found = dynamic_cast<M*>(module->Get());
            _found[kind] = found;
        }
        return static_cast<M*>(*_found[kind]);
    }

    template <class M>
    bool HasModule() const
    {
        return static_cast<bool>(GetModule<M>());
    }

    template <class M>
    std::vector<engine::Handle<M>> GetModules() const
    {
        std::vector<engine::Handle<M>> found;
        for (const auto& module : _modules) {
            if (M* const match = dynamic_cast<M*>(module.Get()))
                found.push_back(match);
        }
        return found;
    }

    // Calls each such module. The modules may add, remove or dispose modules and entities meanwhile.
    template <class M, class Call>
    void ForEachModule(Call call) const
    {
        for (const auto& module : GetModules<M>()) {
            if (!_disposed)
                call(*module);
        }
    }

    template <class M>
    void RemoveModules()
    {
        std::vector<engine::Ref<Module>> removed;
        for (const auto& module : _modules) {
            if (dynamic_cast<M*>(module.Get()))
                removed.push_back(module);
        }
        Release(removed);
        std::erase_if(_modules, [](const auto& module) { return dynamic_cast<M*>(module.Get()); });
        _found.clear();
    }

    // Disposes the entity and its modules. All stay in memory until the next frame, because one of them may
    // be the caller.
    void Dispose();
    bool Disposed() const { return _disposed; }

private:
    static size_t NewKind(); // Numbers the classes that are asked for.
    static void Release(const std::vector<engine::Ref<Module>>& modules);

    std::vector<engine::Ref<Module>> _modules;
    mutable std::vector<std::optional<void*>> _found; // By kind.
    engine::Ref<IRenderModule> _renderer;
    engine::Handle<IEntityManager> _entityManager;
    GameEntityState _currentState = GameEntityState::Undefined;
    bool _disposed = false;
};

// Makes entities after templates.
class IGameEntityFactory {
public:
    virtual ~IGameEntityFactory() = default;
    virtual engine::Ref<GameEntity> CreateEntity(const std::string& templatename) = 0;
};

}
