#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/draw/Camera.h"
#include "world/Cell.h"

#include <string>
#include <string_view>

namespace ui {

// Where things of the world, the pointer and the interface lie for each other. Canvases are found by name;
// places on them count from their middle.
class WorldGUIUtils {
public:
    static engine::Canvas& GetCanvas(std::string_view name) { return engine::Canvas::Named(name); }
    static engine::Camera& MainCamera(); // the one that sees the world
    static engine::Camera* FindMainCamera(); // Returns null when there is none.
    static engine::Camera& UICamera();

    static glm::vec2 World2UIPosition(const glm::vec3& world, std::string_view canvas);
    static glm::vec2 Cell2UIPosition(
        world::Cell cell, std::string_view canvas) // on the ground, whatever its level
    {
        return World2UIPosition({cell.X(), 0, cell.Y()}, canvas);
    }
    static glm::vec2 ScaledToScreen(const glm::vec2& point, std::string_view canvas)
    {
        return GetCanvas(canvas).ToScreen(point);
    }
    static glm::vec2 MousePosition(std::string_view canvas);
    // Where the interface's camera sees it, in pixels from the top left.
    static glm::vec2 ToScreenPoint(const engine::Rect& element);
    static glm::vec2 ToScreenPoint(const glm::vec3& world);
};

class IconUtils {
public:
    // Empty when there is none.
    static engine::Ref<engine::Sprite> GetIcon(const std::string& name);
    static engine::Ref<engine::Sprite> GetTipIcon(const std::string& name);
};

}
