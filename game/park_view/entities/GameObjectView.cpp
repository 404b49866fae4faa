/*
 * Builds the models of one object's definition below the stage's model, and waits for those whose
 * prefab is still to be loaded. CreateGameObject lists the names it needs in _missing;
 * AddLoadedModels turns each into an instance once its prefab is there, first at once and then in
 * every update.
 */
#include "park_view/entities/GameObjectView.h"

#include "park/entities/FactoryManager.h"
#include "resources/PrefabRepository.h"

namespace park_view {

const engine::Table GameObjectView::kTable =
    engine::Describe<GameObjectView, ui::UIGameEntityView>("GameObjectView");

void GameObjectView::CreateGameObject(
    const std::string& type, const std::string& id, const std::string& state)
{
    // The lookup comes first: when it throws, the models shown so far stay.
    const auto definition = core::EnsuredService<park::IFactoryManager>()->GetGameObjectDefinition(type, id);
    if (_models) {
        _models->Destroy();
        BeginNext();
    }
    _models = &Model().AddChild("ui." + type + "." + id);
    _missing.clear();
    for (const park::GameObjectComponentRef& component : definition->Components) {
        if (component.state != state || (component.type != "object" && component.type != "agent"))
            continue;
        _missing.push_back(component.skin);
        if (!core::EnsuredService<resources::PrefabRepository>()->Contains(component.skin))
            core::EnsuredService<resources::IResourceManager>()->LoadResource(component.resourcePack);
    }
    AddLoadedModels();
}

void GameObjectView::Update(float seconds)
{
    UIGameEntityView::Update(seconds);
    AddLoadedModels();
}

void GameObjectView::AddLoadedModels()
{
    const core::EnsuredService<resources::PrefabRepository> prefabs;
    // A name leaves the list together with its instantiation, so each entry gives one model,
    // however many updates follow.
    std::erase_if(_missing, [&](const std::string& name) {
        if (!prefabs->Contains(name))
            return false;
        engine::Instantiate(*prefabs->GetEntry(name), *_models).SetLayer(Model().Layer());
        return true;
    });
}

}
