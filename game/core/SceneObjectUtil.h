#pragma once

#include "engine/scene/Object.h"

#include <string_view>
#include <vector>

namespace engine {
class Camera;
}

namespace core {

// Searches for tools that know neither the path of an object nor a class on it. They look at the object
// itself and then at what is below it, child by child, whether it is active or not. They return null when
// there is none.
class SceneObjectUtil {
public:
    static engine::Object* GetByTag(engine::Object& root, std::string_view tag);
    // With `allowPostfix`, the longer of the two names only has to begin with the shorter one.
    static engine::Object* GetByName(engine::Object& root, std::string_view name, bool allowPostfix);
    static void CollectChildrenContainingName(
        engine::Object& root, std::string_view text, std::vector<engine::Object*>& list);

    // Returns whether a part of that ball lies in the camera's view.
    static bool IsInView(const engine::Camera& camera, const glm::vec3& centre, float radius);
    // Returns whether some camera has anything in its view that the object or an active one below it draws.
    static bool IsRendererVisibleRecursive(const engine::Object& root);
    // Returns the sum of the local positions from the object up to the one below `root`, as if nothing was
    // turned or scaled.
    static glm::vec3 GetPositionLocalToRoot(engine::Object& object, const engine::Object& root);
};

}
