#pragma once

#include "engine/base/Handle.h"
#include "engine/input/Input.h"
#include "engine/scene/Object.h"

#include <glm/vec2.hpp>

#include <string>

// What components hear of pointers and keys: each implements the interfaces it cares for. An event goes to
// the foremost object under the pointer or, when nothing there listens, to the first one above it that does.
namespace engine {

// A finger or the mouse, from its press to its release.
struct PointerEvent {
    int Id = 0; // 0: the left mouse button
    glm::vec2 Position{0}, PressPosition{0}, Delta{0}; // pixels from the top left of the screen
    glm::vec2 Wheel{0};
    Handle<Object> Entered; // the foremost object under it
    bool IsOverInterface = false; // that object is on a canvas
    bool IsDragging = false;
    bool IsCanceled = false; // The system has taken the finger away, so nothing is clicked or dropped.

    // Who gets the release and the click, and who the drag. Handlers may give both to others at any time.
    Handle<Object> Pressed;
    Handle<Object> Dragged;
};

struct IPress {
    virtual ~IPress() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
    virtual void OnPointerUp(PointerEvent&) { }
};

// Pressed and released over the same object.
struct IClick {
    virtual ~IClick() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

// Told to the object under the pointer and to all above it.
struct IHover {
    virtual ~IHover() = default;
    virtual void OnPointerEnter(PointerEvent& event) = 0;
    virtual void OnPointerExit(PointerEvent& event) = 0;
};

struct IDrag {
    virtual ~IDrag() = default;
    virtual void OnBeginDrag(PointerEvent&) { }
    virtual void OnDrag(PointerEvent& event) = 0;
    virtual void OnEndDrag(PointerEvent&) { }
};

// Something that is dragged was let go here.
struct IDrop {
    virtual ~IDrop() = default;
    virtual void OnDrop(PointerEvent& event) = 0;
};

struct IWheel {
    virtual ~IWheel() = default;
    virtual void OnWheel(PointerEvent& event) = 0;
};

// The one object that the keys belong to.
struct ISelect {
    virtual ~ISelect() = default;
    virtual void OnSelect() = 0;
    virtual void OnDeselect() = 0;
    // Also of what is selected below it. True: it was meant for this object, and nobody else hears of it.
    virtual bool OnKey(const KeyPress&) { return false; }
    virtual void OnTyped(const std::string&) { }
};

// Return or space on the object that was selected with the keys and is in sight.
struct ISubmit {
    virtual ~ISubmit() = default;
    virtual void OnSubmit() = 0;
};

// The world behind the canvases, for pointers that none of them catches.
struct IPointerScene {
    virtual ~IPointerScene() = default;
    virtual Object* ObjectAt(const glm::vec2& pixels) = 0;
};

}
