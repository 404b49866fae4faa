#include "ui/over_world/WorldGUIUtils.h"

#include "engine/input/Input.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace ui {

// The cameras of stages and of the developers' overlay see layers of their own.
engine::Camera* WorldGUIUtils::FindMainCamera()
{
    const std::vector<engine::Camera*>& all = engine::Camera::All();
    const auto found =
        std::ranges::find_if(all, [](const engine::Camera* camera) { return camera->Sees("Default"); });
    return found == all.end() ? nullptr : *found;
}

engine::Camera& WorldGUIUtils::MainCamera()
{
    if (engine::Camera* const camera = FindMainCamera())
        return *camera;
    throw engine::Error("no camera sees the world");
}

engine::Camera& WorldGUIUtils::UICamera()
{
    for (engine::Camera* const camera : engine::Camera::All()) {
        if (camera->GetObject().Name == "UICamera")
            return *camera;
    }
    throw engine::Error("no camera is named UICamera");
}

glm::vec2 WorldGUIUtils::World2UIPosition(const glm::vec3& world, std::string_view canvas)
{
    return GetCanvas(canvas).FromScreen(glm::vec2(MainCamera().WorldToScreen(world)));
}

glm::vec2 WorldGUIUtils::MousePosition(std::string_view canvas)
{
    return GetCanvas(canvas).FromScreen(engine::Input::Current().Pointer);
}

glm::vec2 WorldGUIUtils::ToScreenPoint(const engine::Rect& element)
{
    return ToScreenPoint(element.Transform().Position());
}

glm::vec2 WorldGUIUtils::ToScreenPoint(const glm::vec3& world) { return UICamera().WorldToScreen(world); }

engine::Ref<engine::Sprite> IconUtils::GetIcon(const std::string& name)
{
    if (name.empty())
        return {};
    const auto icon = engine::Sprite::Load(name);
    return icon ? icon : engine::Sprite::Load("Sprites/Icons/UI/" + name);
}

engine::Ref<engine::Sprite> IconUtils::GetTipIcon(const std::string& name)
{
    return engine::Sprite::Load("Sprites/Icons/Tips/" + name);
}

}
