#pragma once

#include "core/MessageBus.h"
#include "core/Services.h"
#include "engine/canvas/Events.h"
#include "engine/canvas/Image.h"
#include "world/InputManager.h"

#include <any>
#include <string>

namespace feedback {
class ISoundManager;
}

namespace ui {

class DragDropControle;
class DragDropInputMode;

// Names the cursor's prefab in content/Prefabs/UI/DragIcons.
NAMED_ENUM(DragCursorType, Default, Player)

struct BeginDragMessage : core::MessageBase { };
struct EndDragMessage : core::MessageBase { }; // It comes once for each drag, however that ends.

struct NoDropTargetFoundMessage : core::MessageBase {
    std::any DraggedObject;
    std::string ErrorMessage;
};

// The component beside a `DragObject` that says what is dragged.
class IDragObjectDataProvider {
public:
    virtual ~IDragObjectDataProvider() = default;
    virtual std::any
    DragSource() const = 0; // Returns the item, such as a Ref<VOPlayer>. Empty starts no drag.
    virtual engine::Ref<engine::Sprite> Sprite() const { return {}; } // for the cursor's icon
    virtual engine::Ref<DragDropControle> DragControle() const { return {}; } // Empty means the usual drag.
    virtual ui::DragCursorType DragCursorType() const { return ui::DragCursorType::Default; }
    virtual bool MayDrag() const { return true; }
};

// What follows the pointer during a drag. It is the root of a prefab, and nothing in it catches the pointer.
class DragDropCursor : public engine::Component {
public:
    engine::Handle<engine::Image> DragDropIcon; // optional
    engine::Handle<engine::Object> Highlight; // optional; it replaces the icon where the item may be dropped

    virtual void SetData(const std::any& /*item*/) { }
    void ToggleHighlight(bool highlight);
    // It jumps up and bounces back, unless the pointer has begun to drag it.
    void OnBounceCursor();
    void StopTween();
    void OnDrag();

    static const engine::Table kTable;

private:
    bool _isDragging = false;
};

// Runs one drag at a time. It is a component of the start scene and a service, and the parent of the cursor.
// A gesture that starts a drag is handed to its object, so the drag goes on when its source is hidden.
class DragDropManager final : public engine::Component, public engine::IDrag {
public:
    static const std::any& ItemBeingDragged(); // It is empty between drags.
    // Returns the item that is being dragged if it is exactly a T, else null.
    template <class T>
    static const T* Dragged()
    {
        return std::any_cast<T>(&ItemBeingDragged());
    }

    // The object that handles the pointer on the grounds, if there is one. It hears of every drag as well.
    engine::Handle<engine::Object> SceneInput;
    engine::Event<> OnDragEnded;

    // Both return whether a drag has begun. None does during another one or outside the default input mode.
    // A cursor that finds no taker flies back to `home`.
    bool DoDragDrop(const IDragObjectDataProvider& data, engine::Handle<engine::Rect> home = {});
    bool DoDragDrop(const std::any& draggedObject, const engine::Ref<engine::Sprite>& sprite,
        engine::Ref<DragDropControle> controle, DragCursorType cursorType);

    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;

    bool IsDragging() const { return static_cast<bool>(_currentInputMode); }
    engine::Handle<DragDropCursor> Cursor() const { return _cursor; }
    world::IInputManager& InputManager() const { return *_inputManager.Service(); }

    // These three are for the drag modes.
    void SendCursorHome();
    void DestroyCursor();
    void CancelInput(); // Forgets the drag and lets the lists move again. It does not stop the input mode.

    static const engine::Table kTable;

private:
    void Created() override;
    void PlaySound(const std::string& name);

    std::any _item;
    engine::Handle<DragDropCursor> _cursor;
    engine::Handle<engine::Rect> _home;
    engine::Handle<DragDropInputMode> _currentInputMode; // The input manager owns it.
    core::EnsuredService<world::IInputManager> _inputManager;
    core::EnsuredService<core::IMessageBus> _messageBus;
    core::EnsuredService<feedback::ISoundManager> _soundManager;
    engine::Subscription _visibility;
};

}
