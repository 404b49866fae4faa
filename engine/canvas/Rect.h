#pragma once

#include "engine/canvas/Box.h"
#include "engine/scene/Component.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include <array>
#include <optional>

namespace engine {

class Canvas;

// The place of an object on a canvas. An object without one fills its parent; one that draws something or
// lies in a row, column or grid gets one by itself.
//
//     + Rect Anchors="top right" Width=320 Height=56 Margin=24
class Rect : public Component {
public:
    static constexpr float kFit = -1;

    // The rectangle of an object; made when it has none.
    static Rect& Of(Object& object);

    const engine::Anchors& Anchors() const { return _anchors; }
    void SetAnchors(const engine::Anchors& anchors);
    // The point that Position places and about which it turns and grows, from 0, 0 at the lower left to 1, 1;
    // where it clings unless set.
    glm::vec2 Pivot() const;
    void SetPivot(const glm::vec2& pivot);
    // Kept free of the parent's edges.
    const Edges& Margin() const { return _margin; }
    void SetMargin(const Edges& margin);

    // Away from where the layout puts it. Moving the object's transform does the same.
    glm::vec2 Position() const;
    void SetPosition(const glm::vec2& position);

    // As it was laid out last, at once after UpdateLayout of the canvas.
    const glm::vec2& Size() const { return _size; }
    // From now on exactly so large; kFit leaves a direction to the anchors or the contents.
    void SetSize(const glm::vec2& size);
    glm::vec2 AskedSize() const { return {_width, _height}; }

    // In the object's own space, with the pivot at 0, 0.
    Box Area() const { return Box::At(-Pivot() * _size, _size); }
    std::array<glm::vec3, 4> WorldCorners() const; // from the lower left, clockwise
    // A point of the screen, in pixels, in the object's own space.
    glm::vec2 FromScreen(const glm::vec2& pixels) const;
    // Returns where a point of it, from 0, 0 at the lower left to 1, 1, lies on the screen, in pixels.
    glm::vec2 ToScreen(const glm::vec2& part = {0.5f, 0.5f}) const;

    engine::Canvas* Canvas() const;
    // After a change that the canvas cannot know of: it is laid out at the end of the frame.
    void MarkForRebuild();
    void FieldsChanged() override { MarkForRebuild(); }

    // In a row or column: its share of the room that the others leave. IsFree: the anchors place it all the
    // same.
    float Grow = 0;
    bool IsFree = false;
    float MaxWidth = 0; // 0: any

    static const Table kTable;

private:
    friend class engine::Canvas;

    engine::Anchors _anchors;
    std::optional<glm::vec2> _pivot;
    Edges _margin;
    glm::vec2 _position{0};
    float _width = kFit, _height = kFit; // kFit: the anchors' span, or as large as the contents

    glm::vec2 _size{0};
    glm::vec2 _placed{0}; // where the layout put the transform, Position included
    Handle<engine::Canvas> _canvas;
    uint32_t _node = 0; // there
};

}
