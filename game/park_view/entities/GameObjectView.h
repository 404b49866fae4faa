#pragma once

#include "ui/over_world/UIGameEntityView.h"

#include <string>
#include <vector>

namespace park {
struct GameObjectComponentRef;
}

namespace park_view {

// Shows the models of an object's definition in a window, on Prefabs/UI/ObjectStage.
class GameObjectView final : public ui::UIGameEntityView {
public:
    // Replaces what it has shown so far. A model that has to be loaded first appears when it is there. It
    // throws for a definition that the manifest lacks.
    void CreateGameObject(const std::string& type, const std::string& id, const std::string& state = {});

    void Update(float seconds) override;

    static const engine::Table kTable;

private:
    void AddLoadedModels();

    engine::Handle<engine::Object> _models;
    std::vector<std::string> _missing; // the names of the prefabs that are not there yet
};

}
