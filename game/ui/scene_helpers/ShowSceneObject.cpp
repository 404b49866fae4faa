#include "engine/scene/Object.h"

namespace ui {
namespace {

// Shows some objects as soon as it is created.
class ShowSceneObject final : public engine::Component {
public:
    static const engine::Table kTable;

private:
    void Created() override
    {
        for (const engine::Handle<engine::Object>& object : _sceneObjects)
            object->SetActive(true);
    }

    std::vector<engine::Handle<engine::Object>> _sceneObjects;
};

const engine::Table ShowSceneObject::kTable = engine::Describe<ShowSceneObject, engine::Component>(
    "ShowSceneObject", {{"SceneObjects", &ShowSceneObject::_sceneObjects}});

}
}
