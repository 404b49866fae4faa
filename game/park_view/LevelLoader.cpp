/*
 * Keeps the loaded levels by name, each as an object below its own, and chooses between the
 * backdrop and the camera for levels. Loading and clearing both end in the same check of whether
 * the map is empty, so the choice follows from the map alone.
 */
#include "park_view/LevelLoader.h"

#include "engine/scene/Prefab.h"

#include <map>

namespace park_view {
namespace {

class LevelLoader final : public engine::Component, public ILevelLoader {
public:
    engine::Routine Load(std::string level) override
    {
        // The level is in the scene before the wait, and a failure to find it is thrown from here.
        Add(level);
        co_await engine::NextFrame();
    }

    void Clear() override
    {
        // The map is emptied before the loop, so the check after it finds no levels.
        for (const auto& [name, level] : std::exchange(_levels, {})) {
            level->SetActive(false);
            level->Destroy();
        }
        ShowWhatIsThere();
    }

    static const engine::Table kTable;

private:
    void Add(const std::string& level)
    {
        if (_levels.contains(level))
            return;
        const engine::Ref<engine::Prefab> prefab = engine::Prefab::Load("levels/" + level);
        // The map is still untouched here, so an unknown name leaves the view as it was.
        if (!prefab)
            throw engine::Error("there is no level " + level);
        _levels[level] = &engine::Instantiate(*prefab, GetObject());
        ShowWhatIsThere();
    }

    void ShowWhatIsThere()
    {
        if (_backdrop)
            _backdrop->SetActive(_levels.empty());
        _camera->SetActive(!_levels.empty());
    }

    engine::Handle<engine::Object> _backdrop; // what is seen behind the menus, with a camera of its own
    engine::Handle<engine::Object> _camera; // the one that shows levels
    std::map<std::string, engine::Handle<engine::Object>> _levels;
};

const engine::Table LevelLoader::kTable = engine::Describe<LevelLoader, engine::Component>(
    "LevelLoader", {{"Backdrop", &LevelLoader::_backdrop}, {"Camera", &LevelLoader::_camera}});

}
}
