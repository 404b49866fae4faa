#include "publisher/ModuleManager.h"

#include <algorithm>
#include <optional>
#include <vector>

namespace publisher {
namespace {

struct Entry {
    std::type_index Key;
    IModule* Module;
    std::shared_ptr<IModule> Owner; // It is set for a plain object that the registry has made.
    std::optional<engine::Handle<engine::Component>> Component; // It is set when the module is one.
};

std::vector<Entry>& Modules()
{
    static std::vector<Entry> modules;
    std::erase_if(modules, [](const Entry& entry) { return entry.Component && !*entry.Component; });
    return modules;
}

}

void ModuleManager::Add(const std::type_info& key, IModule& module, std::shared_ptr<IModule> owner)
{
    if (Find(key)) {
        engine::Log(engine::LogKind::Warning,
            "Module cannot be registered! There is one for " + engine::TypeName(key));
        return;
    }
    Entry entry{key, &module, std::move(owner), std::nullopt};
    if (auto* const component = dynamic_cast<engine::Component*>(&module))
        entry.Component.emplace(component);
    Modules().push_back(std::move(entry));
    module.OnRegister();
}

IModule* ModuleManager::Find(std::type_index key)
{
    const std::vector<Entry>& modules = Modules();
    const auto found = std::ranges::find(modules, key, &Entry::Key);
    return found == modules.end() ? nullptr : found->Module;
}

void ModuleManager::Remove(std::type_index key)
{
    if (IModule* const module = Find(key))
        module->Dispose();
    std::erase_if(Modules(), [key](const Entry& entry) { return entry.Key == key; });
}

void ModuleManager::UnregisterAllModules()
{
    while (!Modules().empty())
        Remove(Modules().back().Key);
}

void ModuleManager::OnFinishLoading()
{
    for (const Entry& entry : std::vector(Modules())) {
        if (IModule* const module = Find(entry.Key))
            module->OnGameInitialized();
    }
}

engine::Object& ModuleManager::Root()
{
    engine::Object& world = engine::Runtime::Current().Root();
    engine::Object* const found = world.FindChild("MODULES");
    return found ? *found : world.AddChild("MODULES");
}

}
