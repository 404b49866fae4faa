#include "ui/over_world/WorldGUIUtils.h"

#include "engine/input/Input.h"
#include "engine/scene/Object.h"

namespace ui {
namespace {

engine::Camera& FindCamera(bool isForInterface)
{
    for (engine::Camera* camera : engine::Camera::All()) {
        if ((camera->GetObject().Name == "UICamera") == isForInterface)
            return *camera;
    }
    throw engine::Error(isForInterface ? "no camera is named UICamera" : "no camera sees the world");
}

}

engine::Camera& WorldGUIUtils::MainCamera() { return FindCamera(false); }
engine::Camera& WorldGUIUtils::UICamera() { return FindCamera(true); }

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
    return UICamera().WorldToScreen(element.Transform().Position());
}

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
