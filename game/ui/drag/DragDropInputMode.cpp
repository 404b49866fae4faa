#include "ui/drag/DragDropInputMode.h"

#include "core/Localization.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "ui/over_world/WorldGUIUtils.h"

#include <utility>

namespace ui {
namespace {

constexpr float kLift = 0.7f; // The cursor floats so many of its heights above the finger.

}

engine::Ref<world::IInputMode> DragDropControle::CreateInputMode(
    DragDropManager& manager, core::IMessageBus& bus)
{
    return engine::MakeRef<DragDropDragMode>(manager, bus, *this);
}

DragDropDragMode::DragDropDragMode(
    DragDropManager& manager, core::IMessageBus& bus, const DragDropControle& controle)
    : _manager(&manager)
    , _messageBus(bus)
    , _shouldScrollAtBorder(controle.ShouldScrollAtBorder)
{
}

void DragDropDragMode::Start()
{
    _manager->Cursor()->GetObject().SetActive(true);
    MoveCursor(engine::Input::Current().Pointer);
    HighlightObjects();
    _messageBus->Publish(BeginDragMessage{this});
}

IDragTargetHighlighter* DragDropDragMode::Highlighter() const
{
    return _manager->SceneInput ? _manager->SceneInput->Get<IDragTargetHighlighter>() : nullptr;
}

void DragDropDragMode::HighlightObjects()
{
    if (IDragTargetHighlighter* const highlighter = Highlighter())
        highlighter->HighlightObjects(DragDropManager::ItemBeingDragged());
}

void DragDropDragMode::ClearArrows()
{
    if (IDragTargetHighlighter* const highlighter = Highlighter())
        highlighter->ClearArrows();
}

void DragDropDragMode::MoveCursor(const glm::vec2& pixels)
{
    engine::Rect& cursor = engine::Rect::Of(_manager->Cursor()->GetObject());
    engine::Canvas& canvas = *cursor.Canvas();
    canvas.UpdateLayout();
    cursor.Transform().SetLocalPosition(
        {canvas.FromScreen(pixels) + glm::vec2(0, kLift * cursor.Size().y), 0});
}

void DragDropDragMode::OnDrag(engine::PointerEvent& event)
{
    _event = event;
    MoveCursor(event.Position);
    SetTarget(TargetUnderPointer());
}

// For the pointer the whole world is one object, so a ray has to tell what lies there.
IDropTarget* DragDropDragMode::TargetUnderPointer() const
{
    if (!_event.Entered)
        return nullptr;
    if (_event.Entered != _manager->SceneInput)
        return _event.Entered->GetAbove<IDropTarget>();
    const std::optional<engine::RayHit> hit =
        engine::Raycast(WorldGUIUtils::MainCamera().ScreenRay(_event.Position), {"Default"});
    return hit ? hit->Met->GetObject().GetAbove<ISceneDropHandler>() : nullptr;
}

void DragDropDragMode::SetTarget(const engine::Handle<IDropTarget>& target)
{
    if (target == _target)
        return;
    if (const auto left = std::exchange(_target, target))
        left->OnDragOut(_event);
    if (target)
        target->OnDragOver(_event);
    const bool mayDrop = target && target->MayDrop(_event);
    if (const auto cursor = _manager->Cursor())
        cursor->ToggleHighlight(mayDrop);
}

void DragDropDragMode::OnEndDrag(engine::PointerEvent& event)
{
    _event = event;
    _manager->InputManager().StopInputMode(
        event.IsCanceled ? world::InputModeStop::Cancel : world::InputModeStop::Commit);
}

void DragDropDragMode::CommitInternal()
{
    IDropTarget* const target = TargetUnderPointer();
    bool isTaken = false;
    engine::Guard(
        [&] { isTaken = target && target->OnDrop(_event); }); // A failure must not leave the drag on.
    if (isTaken)
        return;
    _manager->SendCursorHome();
    if (_event.Entered) // Where there is nothing at all, nothing has refused the item.
        _messageBus->Publish(
            NoDropTargetFoundMessage{this, DragDropManager::ItemBeingDragged(), GetErrorMessage()});
}

void DragDropDragMode::CleanUp()
{
    if (!_manager)
        return; // The scene has gone.
    SetTarget(nullptr);
    ClearArrows();
    _manager->DestroyCursor();
    _manager->CancelInput();
    _messageBus->Publish(EndDragMessage{this});
}

std::string DragDropDragMode::GetErrorMessage() const
{
    return core::Loca::Get("popup_discard_inventory_item_text");
}

}
