#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/scene/Object.h"

#include <cmath>

namespace ui {
namespace {

// Gives a camera the field of view that an object's local x holds in hundredths, so that a clip can move it.
// Unless the prefab names them, the camera is the one beside it, and the object is the first that is called
// FOV_Value below its grandparent.
class FOVApplier final : public engine::Component {
public:
    void ApplyNow()
    {
        if (!_camera)
            return engine::Log(engine::LogKind::Log, "No camera applied");
        if (!_fovValue)
            return engine::Log(engine::LogKind::Log, "No FOVValue transform found");
        if (const float x = _fovValue->Transform().LocalPosition().x; x != 0) {
            _camera->FieldOfView = std::abs(x * 100);
            engine::Log(engine::LogKind::Log, "Applied");
        }
    }

    static const engine::Table kTable;

private:
    void Created() override
    {
        if (!_camera)
            _camera = GetObject().Get<engine::Camera>();
        if (const engine::Object* const grandparent = GetObject().Parent()->Parent();
            grandparent && !_fovValue)
            _fovValue = FindValueBelow(*grandparent);
    }

    static engine::Object* FindValueBelow(const engine::Object& parent)
    {
        for (const auto& child : parent.Children()) {
            if (engine::Object* const found =
                    child->Name == "FOV_Value" ? child.get() : FindValueBelow(*child))
                return found;
        }
        return nullptr;
    }

    engine::Handle<engine::Camera> _camera;
    engine::Handle<engine::Object> _fovValue;
};

const engine::Table FOVApplier::kTable = engine::Describe<FOVApplier, engine::Component>("FOVApplier",
    {{"Camera", &FOVApplier::_camera}, {"FOVValue", &FOVApplier::_fovValue}},
    {{"ApplyNow", &FOVApplier::ApplyNow}});

}
}
