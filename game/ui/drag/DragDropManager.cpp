#include "ui/drag/DragDropManager.h"

#include "engine/canvas/Canvas.h"
#include "engine/movement/Tween.h"
#include "engine/scene/Prefab.h"
#include "feedback/sound/SoundManager.h"
#include "ui/ToggleMessages.h"
#include "ui/drag/DragDropInputMode.h"
#include "ui/lists/SwipeList.h"

#include <utility>

namespace ui {
namespace {

constexpr float kHomeSeconds = 0.15f;
constexpr float kBounceHeight = 100; // canvas units

engine::Handle<DragDropManager> current;

}

const engine::Table DragDropCursor::kTable =
    engine::Describe<DragDropCursor, engine::Component>("DragDropCursor",
        {{"DragDropIcon", &DragDropCursor::DragDropIcon}, {"Highlight", &DragDropCursor::Highlight}});

void DragDropCursor::ToggleHighlight(bool highlight)
{
    if (!Highlight)
        return;
    Highlight->SetActive(highlight);
    if (DragDropIcon)
        DragDropIcon->SetEnabled(!highlight);
}

void DragDropCursor::OnBounceCursor()
{
    if (_isDragging)
        return;
    StopTween();
    const glm::vec3 rest = Transform().LocalPosition();
    engine::Tween::Move(GetObject(), rest + glm::vec3(0, kBounceHeight, 0), 0.1f, engine::Space::Local)
        .With(engine::Ease::SineOut)
        .OnDone([cursor = engine::Handle(&GetObject()), rest] {
            engine::Tween::Move(*cursor, rest, 0.8f, engine::Space::Local).With(engine::Ease::BounceOut);
        });
}

void DragDropCursor::StopTween() { engine::Tween::CancelAll(GetObject()); }

void DragDropCursor::OnDrag()
{
    if (!std::exchange(_isDragging, true))
        StopTween();
}

const engine::Table DragDropManager::kTable =
    engine::Describe<DragDropManager, engine::Component>("DragDropManager");

const std::any& DragDropManager::ItemBeingDragged()
{
    static const std::any none;
    return current ? current->_item : none;
}

void DragDropManager::Created()
{
    current = this;
    _visibility = _messageBus->Subscribe<ToggleCursorVisibilityMesssage>([this](auto& message) {
        if (_cursor)
            _cursor->GetObject().SetActive(message.visibility);
    });
}

bool DragDropManager::DoDragDrop(const IDragObjectDataProvider& data, engine::Handle<engine::Rect> home)
{
    if (!DoDragDrop(data.DragSource(), data.Sprite(), data.DragControle(), data.DragCursorType()))
        return false;
    _home = home;
    PlaySound("Stereo Out_gui_drag");
    _messageBus->Publish(ChangeSwipeEnabledStateMessage{this, false});
    return true;
}

bool DragDropManager::DoDragDrop(const std::any& draggedObject, const engine::Ref<engine::Sprite>& sprite,
    engine::Ref<DragDropControle> controle, DragCursorType cursorType)
{
    if (!draggedObject.has_value() || _item.has_value() || !_inputManager->IsDefaultInputMode())
        return false;
    if (!controle)
        controle = engine::MakeRef<DragDropControle>();
    const engine::Ref<world::IInputMode> mode = controle->CreateInputMode(*this, *_messageBus.Service());
    if (auto* const dragMode = dynamic_cast<DragDropInputMode*>(mode.Get())) { // Others draw for themselves.
        const auto prefab = engine::Prefab::Load("Prefabs/UI/DragIcons/" + engine::NameOf(cursorType));
        _cursor = &RowOf<DragDropCursor>(engine::Instantiate(*prefab, GetObject(), engine::Start::Hidden));
        _cursor->SetData(draggedObject);
        if (_cursor->DragDropIcon)
            _cursor->DragDropIcon->SetSprite(sprite);
        _currentInputMode = dragMode;
    }
    _item = draggedObject;
    _inputManager->StartInputMode(mode);
    return true;
}

void DragDropManager::OnDrag(engine::PointerEvent& event)
{
    if (auto* const scene = SceneInput ? SceneInput->Get<engine::IDrag>() : nullptr)
        scene->OnDrag(event);
    if (_cursor)
        _cursor->OnDrag();
    if (_currentInputMode)
        _currentInputMode->OnDrag(event);
}

void DragDropManager::OnEndDrag(engine::PointerEvent& event)
{
    if (auto* const scene = SceneInput ? SceneInput->Get<engine::IDrag>() : nullptr)
        scene->OnEndDrag(event);
    PlaySound("Stereo Out_gui_drop");
    if (_currentInputMode)
        _currentInputMode->OnEndDrag(event);
    else
        CancelInput();
    if (auto* const scene = SceneInput ? SceneInput->Get<engine::IPress>() : nullptr)
        scene->OnPointerUp(event);
}

void DragDropManager::SendCursorHome()
{
    if (!_cursor || !_home || !_home->GetObject().IsActive())
        return;
    _cursor->StopTween();
    const engine::Handle<engine::Object> cursor = &std::exchange(_cursor, nullptr)->GetObject();
    const engine::Canvas& canvas = *engine::Rect::Of(*cursor).Canvas();
    engine::Tween::Move(
        *cursor, {canvas.FromScreen(_home->ToScreen()), 0}, kHomeSeconds, engine::Space::Local)
        .With(engine::Ease::CubicOut)
        .InRealTime()
        .OnDone([cursor] { cursor->Destroy(); });
}

void DragDropManager::DestroyCursor()
{
    if (const auto cursor = std::exchange(_cursor, nullptr)) {
        cursor->GetObject().SetActive(false);
        cursor->GetObject().Destroy();
    }
}

void DragDropManager::CancelInput()
{
    _currentInputMode = nullptr;
    _home = nullptr;
    _item.reset();
    _messageBus->Publish(ChangeSwipeEnabledStateMessage{this, true});
    OnDragEnded();
}

void DragDropManager::PlaySound(const std::string& name)
{
    if (_soundManager.Ensured())
        _soundManager->PlaySound(name);
}

}
