#pragma once

#include "engine/canvas/Events.h"
#include "engine/movement/Tween.h"
#include "park_view/camera/CameraMessages.h"
#include "park_view/camera/InertiaScrolling.h"
#include "world/InputManager.h"

#include <optional>
#include <vector>

namespace engine {
class Camera;
}
namespace world {
class IClickableSceneObject;
}

namespace park_view {

class CameraComponent;

// A scene component that stands for an entity which the pointer can take hold of there.
class IDragableEntityProvider {
public:
    virtual ~IDragableEntityProvider() = default;
    virtual engine::Handle<world::GameEntity> Owner() const = 0;
};

// Gets every pointer that no canvas catches while a level is shown. It finds the point of the ground and the
// entity under the pointer, tells the current input mode, and moves the view. It is itself the default input
// mode, in which a drag that begins on an entity belongs to that entity and any other drag scrolls.
class ParkInputComponent final : public engine::Component,
                                 public engine::IPointerScene,
                                 public engine::IPress,
                                 public engine::IClick,
                                 public engine::IDrag,
                                 public engine::IDrop,
                                 public world::IInputMode,
                                 public world::IWorldPositionProvider {
public:
    static engine::Handle<ParkInputComponent> Instance; // It is empty in scenes without a world.

    // Drags that begin on the interface are passed on to these, so that input modes hear of them.
    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerClick(engine::PointerEvent& event) override;
    void OnBeginDrag(engine::PointerEvent& event) override;
    void OnDrag(engine::PointerEvent& event) override;
    void OnEndDrag(engine::PointerEvent& event) override;
    void OnDrop(engine::PointerEvent& event) override;

    // Whoever calls this in each frame lets a press that rests on an entity for 0.2 s count as a drag from
    // it.
    void UpdateHoldDownEntity(float seconds);
    // These two tell the input mode of the cell where the pointer is now, if it wants the input there.
    void OnDoubleClick();
    void ForceCurrentCellUpdate();
    void SnapshotPosition(); // A drag of the view goes on from where the pointer is now.

    world::Cell GetCurrentCell() const; // under the pointer, as of its last event
    world::Cell GetCurrentWorldViewCell() const override;

    // Moves the middle of the view by this share of its way to a point, as far as the bounds allow.
    void FocusWorldPosition(const glm::vec3& position, float share = 1);
    void ReturnToFocus(); // Glides back to where the view was placed last.
    void Scroll(const glm::vec2& way); // world units to the right of the picture and up it

    static const engine::Table kTable;

private:
    void Created() override;
    void Started() override;
    void Update(float seconds) override;
    engine::Object* ObjectAt(const glm::vec2& pixels) override;

    void Start() override;
    void Commit() override { Cancel(); }
    void Cancel() override;
    void SetCurrentCell(world::Cell) override { }
    void SetDown(bool, world::Cell, engine::Handle<world::GameEntity>) override { }
    void OnClicked(world::Cell cell) override;
    void OnEntitySelected(engine::Handle<world::GameEntity> entity) override;
    void OnEntityHeldDown(engine::Handle<world::GameEntity> entity) override;
    bool IsHotZone(world::Cell) const override { return true; }
    bool ShouldScrollAtBorder() const override { return false; }

    bool IsOfAnotherPointer(const engine::PointerEvent& event) const;
    void UpdateHover();
    void Release(const engine::PointerEvent& event);
    void UpdateCurrentWorldPos(const glm::vec2& pixels);
    engine::Object* Entered(const glm::vec2& pixels) const;
    engine::Handle<world::GameEntity> GetActiveEntity(engine::Object* entered) const;
    glm::vec3 GetBorderScroll(const glm::vec2& pixels) const;
    glm::vec3 OnGround(const glm::vec2& way) const;
    void OnFocus(const FocusMessage& message);
    void GlideTo(const glm::vec3& position, float seconds);
    void MoveView(const glm::vec3& offset);

    engine::Handle<engine::Camera> _mainCamera;
    engine::Handle<CameraComponent> _cameraComponent;
    // The share of the bounds that the view may roam while it shows the whole pitch. It grows with the zoom.
    float _leastRoam = 1;

    core::EnsuredService<world::IInputManager> _inputManager;
    core::EnsuredService<core::IMessageBus> _bus;
    std::vector<engine::Subscription> _tokens;

    std::optional<int> _pointer; // the id of the pointer whose gesture is going on
    glm::vec3 _currentWorldPos{0}, _dragStartWorld{0}, _currentDrag{0};
    glm::vec3 _borderScroll{0}; // units a second
    InertiaScrolling _inertiaScrolling;
    bool _scrolling = false;
    bool _scrollingActive = false; // This is the current input mode.
    bool _isNoClick = false; // The last release ended another mode or a long press.
    bool _inputLocked = false;
    bool _contextMenuOpen = false;
    bool _holdDownTriggered = false;
    float _currentHoldDownTime = 0; // seconds
    engine::Handle<world::GameEntity> _holdDownEntity;
    engine::Handle<engine::Object> _lastClicked;
    engine::Handle<world::IClickableSceneObject> _hovered;

    std::optional<world::Rectangle2D> _focusedBounds;
    std::optional<glm::vec3> _restingPoint; // where the last focus without a tween put the middle of the view
    engine::Tween _camMover;
};

}
