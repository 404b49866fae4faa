#pragma once

namespace engine {
struct PointerEvent;
}

namespace ui {

// A component that can take a dragged item, which it gets from `DragDropManager::Dragged`. A drag means the
// nearest one at or above the object under the pointer.
class IDropTarget {
public:
    virtual ~IDropTarget() = default;
    virtual bool MayDrop(engine::PointerEvent& event) = 0;
    virtual bool OnDrop(engine::PointerEvent& event) = 0; // Returns whether it has taken the item.
    virtual void OnDragOver(engine::PointerEvent& event) = 0; // The pointer has come onto it.
    virtual void OnDragOut(engine::PointerEvent& event) = 0; // The pointer has left it, or the drag is over.
};

class IUIDropHandler : public IDropTarget { }; // on a canvas
class ISceneDropHandler : public IDropTarget { }; // in the world, at or above a collider

}
