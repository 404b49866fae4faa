#include "core/SceneObjectUtil.h"

#include "engine/draw/MeshRenderer.h"

#include <glm/gtc/matrix_access.hpp>

#include <algorithm>

namespace core {
namespace {

template <class F>
engine::Object* Find(engine::Object& root, const F& fits)
{
    if (fits(root))
        return &root;
    for (const auto& child : root.Children()) {
        if (engine::Object* const found = Find(*child, fits))
            return found;
    }
    return nullptr;
}

bool IsVisible(const engine::MeshRenderer& renderer)
{
    if (!renderer.IsActiveAndEnabled() || !renderer.Mesh)
        return false;
    const engine::Bounds bounds = renderer.Bounds();
    return std::ranges::any_of(engine::Camera::All(), [&](const engine::Camera* camera) {
        return camera->Sees(renderer.GetObject().Layer())
            && SceneObjectUtil::IsInView(*camera, bounds.Centre(), glm::length(bounds.Size()) / 2);
    });
}

}

engine::Object* SceneObjectUtil::GetByTag(engine::Object& root, std::string_view tag)
{
    return Find(root, [&](const engine::Object& object) { return object.Tag == tag; });
}

engine::Object* SceneObjectUtil::GetByName(engine::Object& root, std::string_view name, bool allowPostfix)
{
    return Find(root, [&](const engine::Object& object) {
        return object.Name == name
            || (allowPostfix && (object.Name.starts_with(name) || name.starts_with(object.Name)));
    });
}

void SceneObjectUtil::CollectChildrenContainingName(
    engine::Object& root, std::string_view text, std::vector<engine::Object*>& list)
{
    Find(root, [&](engine::Object& object) {
        if (object.Name.find(text) != std::string::npos)
            list.push_back(&object);
        return false;
    });
}

bool SceneObjectUtil::IsInView(const engine::Camera& camera, const glm::vec3& centre, float radius)
{
    const glm::mat4 toClip = camera.ToClip();
    for (int axis = 0; axis < 3; ++axis) {
        for (const float side : {1.f, -1.f}) {
            const glm::vec4 plane = glm::row(toClip, 3) + side * glm::row(toClip, axis);
            if (glm::dot(plane, glm::vec4(centre, 1)) < -radius * glm::length(glm::vec3(plane)))
                return false;
        }
    }
    return true;
}

bool SceneObjectUtil::IsRendererVisibleRecursive(const engine::Object& root)
{
    return std::ranges::any_of(
        root.GetAllBelow<engine::MeshRenderer>(), [](auto* renderer) { return IsVisible(*renderer); });
}

glm::vec3 SceneObjectUtil::GetPositionLocalToRoot(engine::Object& object, const engine::Object& root)
{
    glm::vec3 position = object.Transform().LocalPosition();
    for (engine::Object* above = object.Parent(); above && above != &root; above = above->Parent())
        position += above->Transform().LocalPosition();
    return position;
}

}
