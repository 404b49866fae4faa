#pragma once

#include "ui/drag/DragDropManager.h"
#include "ui/drag/DropTarget.h"

#include <string>

namespace ui {

// Stands beside the component that handles the pointer in the world, and points at the entities there which
// would take an item.
class IDragTargetHighlighter {
public:
    virtual ~IDragTargetHighlighter() = default;
    virtual void HighlightObjects(const std::any& item) = 0;
    virtual void ClearArrows() = 0;
};

// Decides how one drag behaves. The source makes a new one for each drag.
class DragDropControle {
public:
    virtual ~DragDropControle() = default;

    bool ShouldScrollAtBorder = true;

    // Returns the mode that has the pointer during the drag. Only a `DragDropInputMode` gets a cursor and the
    // steps of the drag from the manager.
    virtual engine::Ref<world::IInputMode> CreateInputMode(DragDropManager& manager, core::IMessageBus& bus);
};

// An input mode that the manager tells the steps and the end of a drag.
class DragDropInputMode : public world::InputMode {
public:
    virtual void OnDrag(engine::PointerEvent& event) = 0;
    virtual void OnEndDrag(engine::PointerEvent& event) = 0;
};

// The usual drag: the cursor floats above the pointer, and the target under the pointer gets the drop.
class DragDropDragMode : public DragDropInputMode {
public:
    DragDropDragMode(DragDropManager& manager, core::IMessageBus& bus, const DragDropControle& controle);

    void Start() override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    bool ShouldScrollAtBorder() const override { return _shouldScrollAtBorder; }

protected:
    virtual std::string GetErrorMessage() const; // Returns the text for a drop that nobody takes.

    virtual void HighlightObjects(); // Is called at the start of the drag.
    void ClearArrows();

    void CommitInternal() override;
    void CancelInternal() override { }
    void CleanUp() override;

    engine::Handle<DragDropManager> _manager;
    core::Service<core::IMessageBus> _messageBus;

private:
    void MoveCursor(const glm::vec2& pixels);
    IDragTargetHighlighter* Highlighter() const; // Returns null in a scene without one.
    IDropTarget* TargetUnderPointer() const;
    void SetTarget(const engine::Handle<IDropTarget>& target);

    bool _shouldScrollAtBorder;
    engine::PointerEvent _event; // the latest of the drag
    engine::Handle<IDropTarget> _target;
};

}
