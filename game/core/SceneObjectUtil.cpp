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

bool IsInView(const engine::Camera& camera, const engine::Bounds& bounds)
{
    return SceneObjectUtil::IsInView(camera, bounds.Centre(), glm::length(bounds.Size()) / 2);
}

bool IsVisible(const engine::MeshRenderer& renderer, const engine::Camera& camera)
{
    return renderer.Mesh && IsInView(camera, renderer.Bounds());
}

bool IsVisible(const engine::ShapeRenderer& renderer, const engine::Camera& camera)
{
    engine::Mesh shape;
    renderer.Shape(camera, shape);
    return !shape.Indices.empty() && IsInView(camera, shape.Bounds());
}

template <class T>
bool IsAnyVisible(const engine::Object& root)
{
    return std::ranges::any_of(root.GetAllBelow<T>(), [](const T* renderer) {
        return renderer->IsActiveAndEnabled()
            && std::ranges::any_of(engine::Camera::All(), [&](const engine::Camera* camera) {
                   return camera->Sees(renderer->GetObject().Layer()) && IsVisible(*renderer, *camera);
               });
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
    return IsAnyVisible<engine::MeshRenderer>(root) || IsAnyVisible<engine::ShapeRenderer>(root);
}

glm::vec3 SceneObjectUtil::GetPositionLocalToRoot(engine::Object& object, const engine::Object& root)
{
    glm::vec3 position = object.Transform().LocalPosition();
    for (engine::Object* above = object.Parent(); above && above != &root; above = above->Parent())
        position += above->Transform().LocalPosition();
    return position;
}

}
