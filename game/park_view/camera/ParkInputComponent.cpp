/*
 * Turns pointer events over the scene into world positions, cells and entities, and hands them to
 * the input manager, which it also serves as the default input mode. While it is the active mode,
 * a drag on free ground scrolls the view; otherwise a drag steers the other mode and may scroll at
 * the border. The pointer handlers only record drags, and Update applies them once a frame.
 * Scrolling, focusing and gliding all end in MoveView, which keeps the middle of the view inside
 * the focused bounds. Most handlers rely on the world position being updated before they ask for
 * the current cell.
 */
#include "park_view/camera/ParkInputComponent.h"

#include "engine/canvas/Pointers.h"
#include "geometry/CgMath.h"
#include "park/InstanceManager.h"
#include "park_view/camera/CameraComponent.h"
#include "park_view/marks/ContextMenuMessages.h"
#include "ui/drag/DragDropManager.h"
#include "world/EntityManager.h"
#include "world/GameEntity.h"
#include "world/GameEntityComponent.h"

#include <algorithm>
#include <cmath>

namespace park_view {
namespace {

constexpr float kMaxBorderScroll = 50; // cells a second, at the very edge of the screen
constexpr float kBorder = 0.1f; // the share of the screen in which the view scrolls
constexpr float kFocusSeconds = 0.3f;
constexpr float HoldDownTriggerTime = 0.2f; // seconds

world::Cell CellAt(const glm::vec3& point)
{
    // The clamp keeps the conversion to int defined for points very far away. Rounding down puts
    // -0.5 into cell -1, where a plain cast would give 0.
    const auto whole = [](float x) { return static_cast<int>(std::floor(std::clamp(x, -30000.f, 30000.f))); };
    return world::Cell::GetCell(whole(point.x), whole(point.z), 0);
}

bool CanInteract(const engine::Handle<world::GameEntity>& entity)
{
    return entity && entity->HasModule<world::IEntityInteraction>();
}

void Interact(const engine::Handle<world::GameEntity>& entity, world::InteractionType type)
{
    if (CanInteract(entity))
        entity->GetModule<world::IEntityInteraction>()->Interact(type);
}

bool AreSeveralDown() { return engine::Input::Current().Touches.size() > 1; }

// The system takes a touch away, for instance when the window loses the focus.
bool IsTakenAway(const engine::PointerEvent& event)
{
    return std::ranges::any_of(engine::Input::Current().Touches,
        [&](auto& touch) { return touch.Id == event.Id && touch.Phase == engine::TouchPhase::Canceled; });
}

}

engine::Handle<ParkInputComponent> ParkInputComponent::Instance;

const engine::Table ParkInputComponent::kTable =
    engine::Describe<ParkInputComponent, engine::Component>("ParkInputComponent",
        {
            {"MainCamera", &ParkInputComponent::_mainCamera},
            {"CameraComponent", &ParkInputComponent::_cameraComponent},
            {"LeastRoam", &ParkInputComponent::_leastRoam},
        });

void ParkInputComponent::Created()
{
    Instance = this;
    _inputManager->DefaultInputMode = this;
    _inputManager->StopInputMode(world::InputModeStop::Cancel);
    _inputManager->WorldView = this;
    // The drag service is optional, and without it the rest of the setup still runs.
    if (const core::EnsuredService<ui::DragDropManager> drags; drags.Ensured())
        drags->SceneInput = &GetObject();

    _tokens.push_back(_bus->Subscribe<FocusMessage>([this](auto& message) { OnFocus(message); }));
    // The resting point is kept, so ReturnToFocus still has a goal after the focus is lifted.
    _tokens.push_back(_bus->Subscribe<UnfocusMessage>([this](auto&) {
        _inputLocked = false;
        _focusedBounds.reset();
    }));
    _tokens.push_back(_bus->Subscribe<ContextMenuOpenedMessage>([this](auto&) { _contextMenuOpen = true; }));
    _tokens.push_back(_bus->Subscribe<ContextMenuClosedMessage>([this](auto&) { _contextMenuOpen = false; }));
    _tokens.push_back(
        _bus->Subscribe<LockCameraInputMessage>([this](auto& message) { _inputLocked = message.LockInput; }));
}

void ParkInputComponent::Started() { engine::Pointers::Current().AddScene(*this); }

engine::Object* ParkInputComponent::ObjectAt(const glm::vec2&)
{
    // Every position gives this object while the camera is active. When the camera is off, the
    // scene offers nothing to the pointers.
    return _mainCamera->IsActiveAndEnabled() ? &GetObject() : nullptr;
}

void ParkInputComponent::Start()
{
    // This flag is true from Start until Cancel. The pointer handlers read it to tell whether this
    // mode or another one is active.
    _scrollingActive = true;
    _bus->Publish(HideContextMenuMessage{this});
    _lastClicked = nullptr;
    _holdDownTriggered = false;
    _holdDownEntity = nullptr;
}

void ParkInputComponent::Cancel()
{
    _scrollingActive = false;
    _bus->Publish(HideContextMenuMessage{this});
}

void ParkInputComponent::OnClicked(world::Cell cell)
{
    // OnPointerClick sets the object before it reports the click, so this uses the object of the
    // same click.
    if (_lastClicked && !_inputLocked)
        _lastClicked->Get<world::IClickableSceneObject>()->OnClicked(cell);
}

void ParkInputComponent::OnEntitySelected(engine::Handle<world::GameEntity> entity)
{
    if (_scrollingActive && !_inputLocked)
        Interact(entity, world::InteractionType::Click);
}

void ParkInputComponent::OnEntityHeldDown(engine::Handle<world::GameEntity> entity)
{
    // Unlike a click, holding down also reaches the entity while the input is locked.
    Interact(entity, world::InteractionType::HeldDown);
}

// A ray that does not meet the ground leaves the last point as it is.
void ParkInputComponent::UpdateCurrentWorldPos(const glm::vec2& pixels)
{
    _currentWorldPos = engine::MeetGround(_mainCamera->ScreenRay(pixels)).value_or(_currentWorldPos);
    _inputManager->HandledTouchX = _currentWorldPos.x;
    _inputManager->HandledTouchY = _currentWorldPos.z;
}

world::Cell ParkInputComponent::GetCurrentCell() const { return CellAt(_currentWorldPos); }

world::Cell ParkInputComponent::GetCurrentWorldViewCell() const
{
    const glm::vec3 middle = _cameraComponent->GetCurrentWorldViewPosition();
    return world::Cell::GetCell(static_cast<int>(middle.x), 0, static_cast<int>(middle.z));
}

engine::Object* ParkInputComponent::Entered(const glm::vec2& pixels) const
{
    const std::optional<engine::RayHit> hit = engine::Raycast(_mainCamera->ScreenRay(pixels), {"Default"});
    return hit ? &hit->Met->GetObject() : nullptr;
}

// Looks for an entity from the most direct hit to the least. The entity above the hit object comes
// first, then one that the object provides for dragging. A clickable object without either gives
// null, so that it is not passed over for an entity on the ground behind it. Last comes the first
// entity in the current cell that can interact, which is why the world position must belong to the
// same pixels.
engine::Handle<world::GameEntity> ParkInputComponent::GetActiveEntity(engine::Object* entered) const
{
    if (entered) {
        const auto* const bound = entered->GetAbove<world::GameEntityComponent>();
        if (bound && CanInteract(bound->GameEntity()))
            return bound->GameEntity();
        if (const auto* const provider = entered->Get<IDragableEntityProvider>();
            provider && provider->Owner())
            return provider->Owner();
        if (entered->GetAbove<world::IClickableSceneObject>())
            return nullptr;
    }
    const core::EnsuredService<park::IInstanceManager> instances;
    const world::Entities& entities = instances->Current().EntityManager->GetEntitiesAt(GetCurrentCell());
    const auto found = std::ranges::find_if(entities, CanInteract);
    return found != entities.end() ? *found : nullptr;
}

// A second finger neither aims nor ends the gesture of the first.
bool ParkInputComponent::IsOfAnotherPointer(const engine::PointerEvent& event) const
{
    // While no pointer is held, any event is accepted.
    return _pointer && *_pointer != event.Id;
}

void ParkInputComponent::OnPointerDown(engine::PointerEvent& event)
{
    // A further finger is ignored while the first is held or another mode is active. If this mode
    // is active and no pointer is held, it may take over.
    if (AreSeveralDown() && (_pointer || !_scrollingActive))
        return;
    _pointer = event.Id;
    UpdateCurrentWorldPos(event.Position);
    // The world position had to be updated first, because the search may fall back to the current
    // cell.
    _holdDownEntity = GetActiveEntity(Entered(event.Position));
    _currentHoldDownTime = 0;
    // A new touch stops the view at once, both a glide to a goal and the one left over from a
    // drag.
    _camMover.Cancel();
    _inertiaScrolling.Reset();
    _inputManager->InjectDown(GetCurrentCell(), _holdDownEntity);
}

void ParkInputComponent::OnPointerUp(engine::PointerEvent& event)
{
    if (!IsOfAnotherPointer(event))
        Release(event);
}

void ParkInputComponent::Release(const engine::PointerEvent& event)
{
    // A touch that is taken away cancels the other mode before the release is reported below.
    if (IsTakenAway(event) && !_scrollingActive)
        _inputManager->StopInputMode(world::InputModeStop::Cancel);
    UpdateCurrentWorldPos(event.Position);
    _inputManager->InjectCurrentCell(GetCurrentCell());
    // This must be read before InjectUp. If that ends the other mode and starts this one again,
    // the flag changes in between, which shows that the release has served the other mode and must
    // not count as a click too. A long hold is no click either.
    const bool wasClaimed = !_scrollingActive;
    _inputManager->InjectUp(GetCurrentCell());
    _isNoClick = (wasClaimed && _scrollingActive) || _holdDownTriggered;
    _holdDownEntity = nullptr;
    _holdDownTriggered = false;
}

void ParkInputComponent::OnPointerClick(engine::PointerEvent& event)
{
    if (event.IsDragging || _isNoClick || IsOfAnotherPointer(event) || AreSeveralDown())
        return;
    engine::Object* const entered = Entered(event.Position);
    const engine::Handle<world::GameEntity> entity = GetActiveEntity(entered);
    // An entity takes precedence over a clickable object. The member must be set before
    // InjectClicked, because OnClicked reads it.
    _lastClicked = !entity && entered && entered->Get<world::IClickableSceneObject>() ? entered : nullptr;
    _inputManager->InjectCurrentCell(GetCurrentCell());
    _inputManager->InjectClicked(GetCurrentCell());
    // With a menu open, the click only closes it and selects no entity.
    if (_contextMenuOpen)
        _bus->Publish(HideContextMenuMessage{this});
    else if (entity)
        _inputManager->InjectEntitySelected(entity);
}

// What the drag means is decided where the pointer went down, however far it has come since.
void ParkInputComponent::OnBeginDrag(engine::PointerEvent& event)
{
    if (IsOfAnotherPointer(event))
        return;
    if (AreSeveralDown()) {
        // With two fingers down the hold is given up, so the entity gets no held-down call from a
        // pinch.
        _holdDownEntity = nullptr;
        return;
    }
    UpdateCurrentWorldPos(event.PressPosition);
    // The drag belongs to another mode that handles this cell, or to the entity under the press.
    // In both cases the view must not scroll.
    if ((_inputManager->Handles(GetCurrentCell()) && !_scrollingActive) || _holdDownEntity)
        return;
    engine::Object* const entered = Entered(event.PressPosition);
    auto* const clickable = entered ? entered->Get<world::IClickableSceneObject>() : nullptr;
    // A clickable object may claim the drag for itself by returning true.
    if (clickable && clickable->OnDrag(_currentWorldPos))
        return;
    _scrolling = true;
    _dragStartWorld = _currentWorldPos;
    _bus->Publish(HideContextMenuMessage{this});
}

void ParkInputComponent::OnDrag(engine::PointerEvent& event)
{
    if (IsOfAnotherPointer(event))
        return;
    _pointer = event.Id;
    // The speed is worked out anew for each event and then stays, so a pointer that rests at the
    // border keeps scrolling through Update.
    _borderScroll = glm::vec3(0);
    UpdateCurrentWorldPos(event.Position);
    if (_scrolling) {
        _scrolling = !AreSeveralDown(); // Two fingers zoom and tilt.
        // The drag is measured from the fixed start, not from the last event. If the start was at
        // x = 10 and the pointer is now over 7, the view moves by 3, which brings 10 under the
        // pointer again. Errors therefore do not add up.
        _currentDrag = _dragStartWorld - _currentWorldPos;
        return;
    }
    // A drag that starts before the hold time has passed counts as holding down at once. The
    // exchange shares its flag with UpdateHoldDownEntity, so the entity is reported once,
    // whichever comes first.
    if (_holdDownEntity && !std::exchange(_holdDownTriggered, true))
        _inputManager->InjectEntityHeldDown(_holdDownEntity);
    _inputManager->InjectCurrentCell(GetCurrentCell());
    if (_inputManager->SchouldScrollAtBorder())
        _borderScroll = GetBorderScroll(event.Position);
}

void ParkInputComponent::OnEndDrag(engine::PointerEvent& event)
{
    if (IsOfAnotherPointer(event))
        return;
    // In another mode, the end of the drag serves as the release of the pointer.
    if (!_scrollingActive && _inputManager->Handles(GetCurrentCell()))
        Release(event);
    _scrolling = false;
    _borderScroll = glm::vec3(0);
}

// The usual drag mode drops its item by itself. This serves the drags that run in a mode of another kind.
void ParkInputComponent::OnDrop(engine::PointerEvent& event)
{
    if (!ui::DragDropManager::ItemBeingDragged().has_value()
        || core::EnsuredService<ui::DragDropManager>()->IsDragging())
        return;
    engine::Object* const entered = Entered(event.Position);
    if (auto* const handler = entered ? entered->GetAbove<ui::ISceneDropHandler>() : nullptr)
        handler->OnDrop(event);
}

void ParkInputComponent::UpdateHoldDownEntity(float seconds)
{
    if (!_holdDownEntity || _holdDownTriggered)
        return;
    _currentHoldDownTime += seconds;
    // The flag is set in the same step as the report, so later calls return early until the next
    // release resets it.
    _holdDownTriggered = _currentHoldDownTime >= HoldDownTriggerTime;
    if (_holdDownTriggered)
        _inputManager->InjectEntityHeldDown(_holdDownEntity);
}

void ParkInputComponent::OnDoubleClick()
{
    UpdateCurrentWorldPos(engine::Input::Current().Pointer);
    if (_inputManager->Handles(GetCurrentCell()))
        _inputManager->InjectDoubleClick(GetCurrentCell());
}

void ParkInputComponent::ForceCurrentCellUpdate()
{
    UpdateCurrentWorldPos(engine::Input::Current().Pointer);
    if (_inputManager->Handles(GetCurrentCell()))
        _inputManager->InjectCurrentCell(GetCurrentCell());
}

void ParkInputComponent::SnapshotPosition()
{
    UpdateCurrentWorldPos(engine::Input::Current().Pointer);
    // The ground under the pointer becomes the new start, so a running drag goes on from here
    // without a jump.
    _dragStartWorld = _currentWorldPos;
}

// For the pointer the whole world is one object, so it is this component that tells what lies there.
void ParkInputComponent::UpdateHover()
{
    const engine::PointerEvent& pointer = engine::Pointers::Current().Main();
    // If something else lies under the pointer, such as a control on the canvas, nothing in the
    // scene counts as hovered.
    engine::Object* const entered =
        pointer.Entered.Get() == &GetObject() ? Entered(pointer.Position) : nullptr;
    const engine::Handle<world::IClickableSceneObject> hovered =
        entered ? entered->GetAbove<world::IClickableSceneObject>() : nullptr;
    if (hovered == _hovered)
        return;
    // The member already holds the new object when the calls are made, and the old one is left
    // before the new one is entered.
    if (const auto left = std::exchange(_hovered, hovered))
        left->OnPointerExit();
    if (hovered)
        hovered->OnPointerEnter();
}

glm::vec3 ParkInputComponent::OnGround(const glm::vec2& way) const
{
    const glm::vec3 right = _mainCamera->Transform().Rotation() * glm::vec3(1, 0, 0);
    // The way ahead is built from the right-hand axis, which stays level when the camera tilts. A
    // right of (1, 0, 0) gives (0, 0, 1) ahead. The camera's own forward axis would get shorter on
    // the ground the more steeply it looks down.
    return right * way.x + glm::vec3(-right.z, 0, right.x) * way.y;
}

glm::vec3 ParkInputComponent::GetBorderScroll(const glm::vec2& pixels) const
{
    // Both axes now run from -0.5 to 0.5. The second is flipped, because pixels count downwards
    // while up on the screen means ahead.
    const glm::vec2 fromMiddle = (pixels / _mainCamera->PixelSize() - 0.5f) * glm::vec2(1, -1);
    // The depth is 0 up to the border zone and 1 at the very edge. At 95 percent of the width it
    // is (0.45 - 0.4) / 0.1 = 0.5, which gives 25 cells a second at zoom 0.
    const glm::vec2 depth = glm::max(glm::abs(fromMiddle) - (0.5f - kBorder), 0.f) / kBorder;
    // The nearer the view, the slower it scrolls: at a zoom of 1.5 a fifth of the speed is left.
    const float factor = geometry::CgMath::Lerp(1, 0.2f, _cameraComponent->Zoom() / 1.5f);
    return OnGround(glm::sign(fromMiddle) * depth * kMaxBorderScroll * factor);
}

void ParkInputComponent::Update(float seconds)
{
    const std::vector<engine::Touch>& touches = engine::Input::Current().Touches;
    // The pointer is kept until its touch has left the list, so the handlers for its release can
    // still tell it from other fingers.
    if (std::ranges::none_of(touches, [this](auto& touch) { return touch.Id == _pointer; }))
        _pointer.reset();
    UpdateHover();
    if (!_mainCamera->IsActiveAndEnabled())
        return;

    // The exchange uses each drag only once. In a frame without a drag event the finger counts as
    // standing still, and the last movement is not applied again.
    _inertiaScrolling.Update(_scrolling, std::exchange(_currentDrag, glm::vec3(0)), seconds);
    // Also without any way to go, because the bounds close in when the view zooms out.
    MoveView(_cameraComponent->IsFollowing() ? glm::vec3(0)
                                             : _inertiaScrolling.GetDrag() + _borderScroll * seconds);
}

void ParkInputComponent::MoveView(const glm::vec3& offset)
{
    const glm::vec3 middle = _cameraComponent->GetCurrentWorldViewPosition();
    glm::vec3 goal = middle + offset;
    if (_focusedBounds) {
        const glm::vec3 least(_focusedBounds->X, 0, _focusedBounds->Y);
        const glm::vec3 most(_focusedBounds->X2(), 0, _focusedBounds->Y2());
        // Without a resting point the centre of the bounds is used. The clamp covers a resting
        // point from an earlier focus that lies outside the new bounds.
        const glm::vec3 rest = glm::clamp(_restingPoint.value_or((least + most) / 2.f), least, most);
        // The closer the zoom, the more of the bounds is open. With bounds from 0 to 20, a resting
        // point at 10 and a least roam of 0, a zoom of 0.9 gives 0.5 and lets the middle go from 5
        // to 15. At full zoom it may reach the edges.
        const float roam = std::lerp(_leastRoam, 1.f, _cameraComponent->Zoom() / CameraComponent::MaxZoom);
        goal = glm::clamp(goal, glm::mix(rest, least, roam), glm::mix(rest, most, roam));
    }
    // The parent is moved by the way that its view lacks, without any height, so zoom and tilt
    // stay as they are.
    const glm::vec3 way(goal.x - middle.x, 0, goal.z - middle.z);
    engine::Transform& parent = _mainCamera->GetObject().Parent()->Transform();
    if (glm::length(way) > 1e-3f)
        parent.SetPosition(parent.Position() + way);
}

void ParkInputComponent::Scroll(const glm::vec2& way)
{
    // The short time selects the even pace in GlideTo. Each further press starts again from
    // wherever the view is by then.
    if (!_cameraComponent->IsFollowing())
        GlideTo(_cameraComponent->GetCurrentWorldViewPosition() + OnGround(way), 0.1f);
}

void ParkInputComponent::FocusWorldPosition(const glm::vec3& position, float share)
{
    // A share of 0.1 covers a tenth of the remaining way, so repeated calls come closer with ever
    // smaller steps.
    MoveView((position - _cameraComponent->GetCurrentWorldViewPosition()) * share);
}

void ParkInputComponent::ReturnToFocus()
{
    if (_restingPoint)
        GlideTo(*_restingPoint, 2 * kFocusSeconds);
}

void ParkInputComponent::GlideTo(const glm::vec3& position, float seconds)
{
    // An earlier glide and the one from a drag are stopped, since they would pull the view towards
    // other places at the same time.
    _camMover.Cancel();
    _inertiaScrolling.Reset();
    const glm::vec3 from = _cameraComponent->GetCurrentWorldViewPosition();
    _camMover = engine::Tween::Value(GetObject(), from, position, seconds, [this](const glm::vec3& point) {
        // If following begins during the glide, the tween runs on without moving the view. The
        // steps go through MoveView, so the bounds also hold on the way.
        if (!_cameraComponent->IsFollowing())
            FocusWorldPosition(point);
    }).With(seconds < kFocusSeconds ? engine::Ease::Linear : engine::Ease::CubicInOut);
}

void ParkInputComponent::OnFocus(const FocusMessage& message)
{
    // Half a cell is added to aim at the centre: cell (3, 7) gives the point (3.5, 0, 7.5).
    const glm::vec3 point(
        static_cast<float>(message.Cell.X()) + 0.5f, 0, static_cast<float>(message.Cell.Y()) + 0.5f);
    _inputLocked = message.LockInputAfterwards;
    // A message without bounds also removes those of the focus before it.
    _focusedBounds = message.FocusedBounds;
    if (!message.Tween) {
        _camMover.Cancel();
        _inertiaScrolling.Reset();
        // Only a focus without a tween sets the resting point, so ReturnToFocus leads back to the
        // last of these. It is set before the move because MoveView already reads it.
        _restingPoint = point;
        FocusWorldPosition(point);
        return;
    }
    GlideTo(point, kFocusSeconds);
    if (message.OnFocused)
        _camMover.OnDone([this, arrived = message.OnFocused] { arrived(GetCurrentCell()); });
}

}
