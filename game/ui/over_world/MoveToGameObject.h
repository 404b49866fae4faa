#pragma once

#include "engine/canvas/Rect.h"
#include "engine/draw/Camera.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace ui {

// Base of all that sits on a canvas over a point of the world. Its Rect has Anchors="0 0 0 0" in a parent as
// large as the canvas, and its owner calls UpdatePosition in a late update, when the camera has moved.
class MoveToGameObject : public engine::Component {
public:
    glm::vec3 WorldPosition{0};
    int ManualOffsetX = 0, ManualOffsetY = 0; // Canvas units, before scaling.
    // It stays this far inside the canvas when its point is outside.
    bool DoKeepInBounds = false;
    float BoundsXBorder = 0, BoundsYBorder = 0;
    engine::Handle<engine::Rect> RootCanvasRectTransform; // Without one, the canvas that it lies on.

    enum class Force { No, Yes }; // Yes: it is shown or hidden even if it has not crossed the edge.
    virtual void UpdatePosition(Force force = Force::No);
    bool IsInside() const { return _isInside; }

    void Created() final { OnAwake(); }
    void Enabled() override { _isInside = true; }

    static const engine::Table kTable;

protected:
    virtual void OnAwake() { }
    virtual glm::vec3 GetWorldPosition() { return WorldPosition; }
    virtual glm::vec2 GetScreenSpaceOffset() { return glm::vec2(ManualOffsetX, ManualOffsetY) * Scale(); }
    virtual float Scale() { return 1; }

    bool _doScale = false;
    bool _disableIfInvisble = false; // Its object is hidden while the point is outside the canvas.

private:
    bool _isInside = true;
};

}
