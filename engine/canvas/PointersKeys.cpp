// The part of `Pointers` that lets the keys reach and press whatever a pointer could.
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Listeners.h"
#include "engine/canvas/Pointers.h"
#include "engine/canvas/RowList.h"
#include "engine/overlay/Overlay.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {
namespace {

bool IsWithin(const Object* object, const Object& root)
{
    while (object && object != &root)
        object = object->Parent();
    return object != nullptr;
}

// Collects in the order in which the prefabs are written, and the rows of a list by their position.
void CollectControls(const Object& object, std::vector<Control*>& controls)
{
    if (!object.IsActive() || object.IsDestroyed())
        return;
    if (Control* const control = object.Get<Control>(); control && control->HasFrame())
        controls.push_back(control);
    if (const RowList* const list = object.Get<RowList>()) {
        for (const Object* const row : list->Rows())
            CollectControls(*row, controls);
        return;
    }
    for (const auto& child : object.Children())
        CollectControls(*child, controls);
}

// Returns the control that is cheapest by `cost`, or null. A negative cost rules a control out.
template <class F>
Control* Cheapest(const std::vector<Control*>& controls, F cost)
{
    Control* best = nullptr;
    float least = 0;
    for (Control* const control : controls) {
        const float own = cost(*control);
        if (own >= 0 && (!best || own < least)) {
            best = control;
            least = own;
        }
    }
    return best;
}

}

void Pointers::Select(Object* object)
{
    if (_selected == Handle<Object>(object))
        return;
    const Handle<Object> before = std::exchange(_selected, Handle<Object>(object));
    Tell<ISelect>(before, [](ISelect& listener) { listener.OnDeselect(); });
    Tell<ISelect>(_selected, [](ISelect& listener) { listener.OnSelect(); });
}

Object* Pointers::SelectedWithin(const Object& root) const
{
    return IsWithin(_selected.Get(), root) ? _selected.Get() : nullptr;
}

void Pointers::ShowFrame()
{
    if (Control* const control = _selected ? _selected->Get<Control>() : nullptr)
        control->ShowFrame();
}

void Pointers::Mark(Object& object)
{
    _isKeyboardUsed = true;
    Select(&object);
    ShowFrame();
    if (ScrollView* const view = object.Parent()->GetAbove<ScrollView>())
        view->Reveal(Rect::Of(object));
}

// What the selected object uses is taken from the input, so that the game does not act on it as well.
void Pointers::HearKeys()
{
    if (Overlay* const overlay = Overlay::Find())
        overlay->TakeKeys();
    Input& input = Input::Current();
    if (!input.Typed.empty())
        Tell<ISelect>(_selected, [&](ISelect& listener) { listener.OnTyped(input.Typed); });
    const std::vector<KeyPress> keys = std::exchange(input.Keys, {});
    for (const KeyPress& press : keys) {
        if (!UseKey(press))
            input.Keys.push_back(press);
    }
}

bool Pointers::UseKey(const KeyPress& press)
{
    bool isUsed = false;
    for (Handle<Object> object = _selected; object && !isUsed; object = object->Parent())
        Tell<ISelect>(object, [&](ISelect& listener) { isUsed |= listener.OnKey(press); });
    if (isUsed)
        return true;
    if (press.Key == Key::Tab) {
        MarkNext(press.Shift ? -1 : 1);
        return true;
    }
    if (press.Key == Key::Return || press.Key == Key::Space) {
        if (!IsSelectedSeen() || !Listens<ISubmit>(*_selected))
            return false;
        if (!press.Repeated && !IsHasty()) // Held or pressed twice, a key must not answer what it opened.
            Tell<ISubmit>(_selected, [](ISubmit& listener) { listener.OnSubmit(); });
        return true;
    }
    const glm::vec2 direction = DirectionOf(press.Key);
    const bool isArrow = direction != glm::vec2(0);
    return (isArrow && IsSelectedSeen() && MarkTowards(direction, Runtime::Current().Root()))
        || ScrollByKey(press);
}

// The keys press nothing by surprise: neither what was only clicked, and has no frame that shows it, nor what
// lies behind a popup.
bool Pointers::IsSelectedSeen() const { return _isKeyboardUsed && _selected && CanBeHit(*_selected); }

bool Pointers::CanBeHit(const Object& object) const
{
    const Rect* const rect = object.Get<Rect>();
    if (!rect || !rect->Canvas())
        return false;
    const glm::vec2 points[] = {{0.5f, 0.5f}, {0.2f, 0.8f}, {0.8f, 0.2f}};
    return std::ranges::any_of(points, [&](const glm::vec2& point) {
        const std::vector<Object*> hits = HitsAt(rect->ToScreen(point));
        return !hits.empty() && IsWithin(hits.front(), object);
    });
}

// Returns the controls that a pointer could use, at once or after scrolling.
std::vector<Control*> Pointers::ControlsInReach(const Object& within) const
{
    HitsAt({0, 0}); // This lays out all canvases, so that lists have their rows.
    std::vector<Control*> controls;
    CollectControls(within, controls);
    std::erase_if(controls, [this](const Control* control) {
        const ScrollView* const view = control->GetObject().GetAbove<ScrollView>();
        return !control->IsUsable() || !CanBeHit(view ? view->GetObject() : control->GetObject());
    });
    return controls;
}

void Pointers::MarkNext(int step)
{
    const std::vector<Control*> controls = ControlsInReach(Runtime::Current().Root());
    if (controls.empty())
        return;
    const int number = static_cast<int>(controls.size());
    const auto at = std::ranges::find_if(
        controls, [this](const Control* control) { return &control->GetObject() == _selected.Get(); });
    const int place = at == controls.end() ? (step > 0 ? -1 : 0) : static_cast<int>(at - controls.begin());
    Mark(controls[(place + step + number) % number]->GetObject());
}

bool Pointers::MarkTowards(const glm::vec2& direction, const Object& within)
{
    if (!_selected || !_selected->Get<Control>())
        return false;
    const Handle<Object> start = _selected;
    const ScrollView* const view = start->GetAbove<ScrollView>();
    const std::vector<Control*> controls = ControlsInReach(within);
    const glm::vec2 from = Rect::Of(*start).ToScreen(), way{direction.x, -direction.y};
    Control* const nearest = Cheapest(controls, [&](const Control& control) {
        const glm::vec2 away = control.Rect().ToScreen() - from;
        const float along = glm::dot(away, way);
        const bool isInSameView = control.GetObject().GetAbove<ScrollView>() == view;
        if (along < 4 || (!isInSameView && !CanBeHit(control.GetObject())))
            return -1.0f;
        return along + 3 * glm::length(away - way * along);
    });
    if (nearest)
        Mark(nearest->GetObject());
    return nearest != nullptr;
}

void Pointers::MarkNearest(const glm::vec2& pixels, const Object& within)
{
    Control* const nearest = Cheapest(ControlsInReach(within), [&](const Control& control) {
        return CanBeHit(control.GetObject()) ? glm::distance(control.Rect().ToScreen(), pixels) : -1.0f;
    });
    if (nearest)
        Mark(nearest->GetObject());
}

// Keys that nobody wants move the list under the pointer, or else the first one in sight that can move.
bool Pointers::ScrollByKey(const KeyPress& press)
{
    if (!ScrollView::IsScrollKey(press.Key))
        return false;
    std::vector<ScrollView*> views = Runtime::Current().Root().GetAllBelow<ScrollView>();
    std::ranges::stable_partition(
        views, [this](const ScrollView* view) { return IsWithin(_main.Entered.Get(), view->GetObject()); });
    const auto first = std::ranges::find_if(
        views, [this](const ScrollView* view) { return view->Reach() > 0 && CanBeHit(view->GetObject()); });
    return first != views.end() && (*first)->Scroll(press.Key);
}

}
