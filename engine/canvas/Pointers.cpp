#include "engine/canvas/Pointers.h"

#include "engine/base/Clock.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Listeners.h"
#include "engine/canvas/ScrollView.h"
#include "engine/draw/Screen.h"
#include "engine/overlay/Overlay.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace engine {
namespace {

constexpr double kDoubleClickSeconds = 0.4;

Handle<Pointers> current;

void LetGo(PointerEvent& event)
{
    const Handle<Object> released = std::exchange(event.Pressed, nullptr);
    Tell<IPress>(released, [&](IPress& listener) { listener.OnPointerUp(event); });
}

}

Pointers* Pointers::Find() { return current.Get(); }

Pointers& Pointers::Current() { return *current; }

void Pointers::Enabled()
{
    current = this;
    _work = Runtime::Current().OnPhase(Phase::Input, [this] { Work(); });
}

void Pointers::Disabled()
{
    _work.End();
    for (Pointer& pointer : _pointers)
        pointer.IsDown = false; // one of them may just be telling its event
    _fingers.clear();
}

void Pointers::AddScene(IPointerScene& scene) { _scenes.insert(_scenes.begin(), &scene); }

std::vector<Object*> Pointers::HitsAt(const glm::vec2& pixels) const
{
    std::vector<CanvasHit> hits;
    for (Painted* const painted : std::views::reverse(PaintedEntry::All())) { // the latest is in front
        if (Canvas* const canvas = dynamic_cast<Canvas*>(painted))
            canvas->FindHits(pixels, hits);
    }
    std::ranges::stable_sort(hits, std::ranges::greater(), &CanvasHit::Order);
    std::vector<Object*> objects;
    for (const CanvasHit& hit : hits)
        objects.push_back(hit.Thing);
    return objects;
}

void Pointers::Work()
{
    const Input& input = Input::Current();
    // Copies: what handlers do may change the input.
    const std::vector<Touch> touches = input.Touches;
    for (const Touch& touch : touches) {
        Pointer& pointer = Known(touch.Id);
        Move(pointer, touch.Position);
        if (touch.Phase == TouchPhase::Began)
            Press(pointer);
        Drag(pointer);
        if (touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Canceled)
            Release(pointer, touch.Phase == TouchPhase::Canceled);
    }
    std::erase_if(_pointers, [](const Pointer& one) { return one.Event.Id != 0 && !one.IsDown; });
    if (touches.empty() && !input.IsByFinger)
        Move(Known(0), input.Pointer);
    if (!_pointers.empty()) {
        PointerEvent& event = _pointers.front().Event;
        event.Wheel = input.Wheel;
        if (event.Wheel != glm::vec2(0))
            Tell<IWheel>(
                ListenerAt<IWheel>(event.Entered.Get()), [&](IWheel& listener) { listener.OnWheel(event); });
        _main = event;
    }
    HearKeys();
    CountFingers();
}

Pointers::Pointer& Pointers::Known(int id)
{
    const auto known =
        std::ranges::find_if(_pointers, [id](const Pointer& one) { return one.Event.Id == id; });
    if (known != _pointers.end())
        return *known;
    _pointers.emplace_back().Event.Id = id;
    return _pointers.back();
}

void Pointers::Move(Pointer& pointer, const glm::vec2& position)
{
    PointerEvent& event = pointer.Event;
    event.Delta = position - event.Position;
    event.Position = position;
    const Overlay* const overlay = Overlay::Find();
    const bool isCovered = overlay && overlay->Covers(position);
    const std::vector<Object*> hits = isCovered ? std::vector<Object*>() : HitsAt(position);
    Object* found = hits.empty() ? nullptr : hits.front();
    event.IsOverInterface = found || isCovered;
    for (size_t i = 0; i < _scenes.size() && !found && !isCovered; ++i) {
        const auto* const scene = dynamic_cast<const Component*>(_scenes[i].GetLiving());
        if (scene && scene->IsActiveAndEnabled())
            found = _scenes[i]->ObjectAt(position);
    }
    event.Entered = found;
    Meet(pointer, found);
}

void Pointers::Meet(Pointer& pointer, Object* object)
{
    if (!pointer.Hovered.empty() ? pointer.Hovered.front() == Handle<Object>(object) : !object)
        return;
    std::vector<Handle<Object>> now;
    for (Object* above = object; above; above = above->Parent())
        now.emplace_back(above);
    const std::vector<Handle<Object>> before = std::exchange(pointer.Hovered, now);
    for (const Handle<Object>& left : before) {
        if (std::ranges::find(now, left) == now.end())
            Tell<IHover>(left, [&](IHover& listener) { listener.OnPointerExit(pointer.Event); });
    }
    for (const Handle<Object>& entered : now) {
        if (std::ranges::find(before, entered) == before.end())
            Tell<IHover>(entered, [&](IHover& listener) { listener.OnPointerEnter(pointer.Event); });
    }
}

void Pointers::IgnoreDoubleClick()
{
    if (current)
        current->_hastyUntil = Clock::Current().Seconds() + kDoubleClickSeconds;
}

bool Pointers::IsHasty() const { return Clock::Current().Seconds() < _hastyUntil; }

void Pointers::Press(Pointer& pointer)
{
    PointerEvent& event = pointer.Event;
    pointer.IsDown = true;
    const float away = glm::distance(event.Position, event.PressPosition);
    if (IsHasty() && away < static_cast<float>(4 * DragThreshold)) // Two taps of a finger may lie apart.
        return;
    _isKeyboardUsed = false;
    ShowFrame();
    event.IsCanceled = false;
    event.PressPosition = event.Position;
    event.Delta = {0, 0};
    event.IsDragging = false;
    Object* entered = event.Entered.Get();
    // A finger that stops a rolling list does not mean the row that happens to pass.
    ScrollView* const list =
        entered && Input::Current().IsByFinger ? entered->GetAbove<ScrollView>() : nullptr;
    if (list && list->Catch())
        entered = &list->GetObject();
    Object* const pressed = ListenerAt<IPress>(entered);
    event.Pressed = pressed ? pressed : ListenerAt<IClick>(entered);
    event.Dragged = ListenerAt<IDrag>(entered);
    Select(ListenerAt<ISelect>(entered));
    Tell<IPress>(event.Pressed, [&](IPress& listener) { listener.OnPointerDown(event); });
}

void Pointers::Drag(Pointer& pointer)
{
    PointerEvent& event = pointer.Event;
    if (!pointer.IsDown || !event.Dragged)
        return;
    if (!event.IsDragging) {
        if (glm::distance(event.Position, event.PressPosition) < static_cast<float>(DragThreshold))
            return;
        event.IsDragging = true;
        Tell<IDrag>(event.Dragged, [&](IDrag& listener) { listener.OnBeginDrag(event); });
    }
    if (event.Delta == glm::vec2(0))
        return;
    // Whoever is dragged by somebody else is no longer pressed, and will not be clicked.
    if (event.Pressed && !(event.Pressed == event.Dragged))
        LetGo(event);
    Tell<IDrag>(event.Dragged, [&](IDrag& listener) { listener.OnDrag(event); });
}

// Always in this order: up, click, drop, end of the drag.
void Pointers::Release(Pointer& pointer, bool isCanceled)
{
    PointerEvent& event = pointer.Event;
    if (!std::exchange(pointer.IsDown, false))
        return;
    event.IsCanceled = isCanceled;
    Tell<IPress>(event.Pressed, [&](IPress& listener) { listener.OnPointerUp(event); });
    Object* const clicked = ListenerAt<IClick>(event.Pressed.Get());
    if (!isCanceled && clicked && clicked == ListenerAt<IClick>(event.Entered.Get()))
        Tell<IClick>(clicked, [&](IClick& listener) { listener.OnPointerClick(event); });
    if (event.IsDragging) {
        if (!isCanceled) {
            Tell<IDrop>(
                ListenerAt<IDrop>(event.Entered.Get()), [&](IDrop& listener) { listener.OnDrop(event); });
        }
        Tell<IDrag>(event.Dragged, [&](IDrag& listener) { listener.OnEndDrag(event); });
    }
    event.IsDragging = false;
    event.Pressed = nullptr;
    event.Dragged = nullptr;
    if (Input::Current().IsByFinger) // a lifted finger is over nothing
        Meet(pointer, nullptr);
}

PointerEvent* Pointers::FindDown(int id)
{
    const auto down = std::ranges::find_if(
        _pointers, [id](const Pointer& one) { return one.Event.Id == id && one.IsDown; });
    return down == _pointers.end() ? nullptr : &down->Event;
}

void Pointers::HandOver(PointerEvent& event, Object& heir)
{
    event.IsDragging = true;
    event.Dragged = &heir;
    LetGo(event);
}

void Pointers::CountFingers()
{
    const Input& input = Input::Current();
    _fingers.clear();
    if (input.Touches.size() > 1) {
        _fingers = input.Touches;
        return;
    }
    const bool isFree = !_main.IsOverInterface;
    const float height = Screen::Current().Size.y;
    if (isFree)
        _unspent += input.Wheel.y * height * 0.12f;
    const bool isTilting = input.Held[1] && isFree;
    if (std::abs(_unspent) < 1 && !isTilting) {
        _unspent = 0;
        _spread = height * 0.25f;
        _fingers = input.Touches;
        return;
    }
    // The turn of the wheel is followed over several frames: a gesture needs time to be told from others.
    const float step = std::abs(_unspent) < 4 ? _unspent : _unspent * 0.3f;
    const float spread = std::max(_spread + step, 1.0f);
    for (const float side : {-0.5f, 0.5f}) {
        Touch& finger = _fingers.emplace_back();
        finger.Id = side < 0 ? 0 : 1;
        finger.Phase = TouchPhase::Moved;
        finger.Position = input.Pointer + glm::vec2(side * spread, 0);
        finger.Delta = glm::vec2(side * (spread - _spread), 0) + (isTilting ? _main.Delta : glm::vec2(0));
    }
    _unspent -= step;
    _spread = spread;
}

const Table Pointers::kTable =
    Describe<Pointers, Component>("Pointers", {{"DragThreshold", &Pointers::DragThreshold}});

}
