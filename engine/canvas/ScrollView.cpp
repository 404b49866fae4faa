/*
 * Moves the content behind a window by a single number, the offset, which is read from and written
 * to the content's own position, so there is no second copy to keep in step. Dragging and the bar
 * set it at once, while the wheel adds speed and the keys start a glide, both of which LateUpdate
 * turns into movement frame by frame. A new drag, jump or glide drops the speed that was left.
 * Content must be set before the offset is read or changed; only Reach answers without it.
 */
#include "engine/canvas/ScrollView.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {
namespace {

constexpr float kSlowing = 5; // the speed falls to a third in a fifth of a second
constexpr float kStep = 100; // of the wheel and of an arrow key
constexpr float kFast = 120; // units a second
// At 60 frames a second each frame leaves e^(-16/60), about 0.77, of the distance to the goal.
constexpr float kReturn = 16;
constexpr float kAir = 12; // stays between what is revealed and the edge

}

glm::vec2 DirectionOf(Key key)
{
    return {(key == Key::Right) - (key == Key::Left), (key == Key::Up) - (key == Key::Down)};
}

float ScrollView::Window() const { return IsSideways ? Rect().Size().x : Rect().Size().y; }

float ScrollView::Reach() const
{
    if (!Content)
        return 0;
    const int axis = IsSideways ? 0 : 1;
    const float asked = Content->AskedSize()[axis]; // This is known before the next layout.
    // Content of 1000 in a window of 400 gives 600, and shorter content gives 0. A negative asked
    // size counts as none, so the present size is taken.
    return std::max(0.0f, (asked >= 0 ? asked : Content->Size()[axis]) - Window());
}

float ScrollView::Offset() const { return IsSideways ? -Content->Position().x : Content->Position().y; }

// Sets no limits, because OnDrag lets the content go over its ends; JumpTo is the one that clamps.
void ScrollView::SetOffset(float offset)
{
    if (offset == Offset())
        return;
    glm::vec2 position = Content->Position();
    (IsSideways ? position.x : position.y) = IsSideways ? -offset : offset;
    Content->SetPosition(position);
    Moved();
}

float ScrollView::Portion() const
{
    const float reach = Reach();
    const float part = reach > 0 ? std::clamp(Offset() / reach, 0.0f, 1.0f) : 0;
    return IsSideways ? part : 1 - part;
}

// An upright bar counts from the bottom and the offset from the top: with a reach of 600, a part
// of 0.25 gives 450.
void ScrollView::SetPortion(float part) { JumpTo((IsSideways ? part : 1 - part) * Reach()); }

void ScrollView::JumpTo(float offset)
{
    _speed = 0;
    _glide.reset();
    SetOffset(std::clamp(offset, 0.0f, Reach()));
}

void ScrollView::GlideTo(float offset)
{
    _speed = 0;
    _glide = std::clamp(offset, 0.0f, Reach());
}

// The content can lie against its end with speed left over, so the offset is checked too: there it
// no longer rolls.
bool ScrollView::Catch()
{
    const float speed = std::exchange(_speed, 0);
    return speed > 0 ? speed > kFast && Offset() < Reach() : speed < -kFast && Offset() > 0;
}

// A paged view takes the page with the middle of the stretch: with a window of 400, 780 to 860
// gives 800. Otherwise it moves as little as it can: from offset 0, 500 to 560 gives 172. The
// start is applied last, so it wins where the stretch is longer than the window. The result may
// lie outside the content and has to be clamped, as JumpTo does.
float ScrollView::OffsetShowing(float start, float end) const
{
    if (IsPaged && Window() > 0)
        return std::floor((start + end) / 2 / Window()) * Window();
    return std::min(std::max(Goal(), end + kAir - Window()), start - kAir);
}

void ScrollView::Reveal(const engine::Rect& rect)
{
    const auto corners = rect.WorldCorners();
    const glm::vec3 low = Transform().PointToLocal(corners[0]), high = Transform().PointToLocal(corners[2]);
    const Box window = Rect().Area();
    // With y upwards, an upright distance runs down from the window's top: at an offset of 200,
    // something 50 below the top starts at 250.
    const float start = Offset() + (IsSideways ? low.x - window.Left : window.Top - high.y);
    JumpTo(OffsetShowing(start, start + (IsSideways ? high.x - low.x : high.y - low.y)));
}

int ScrollView::PageCount() const
{
    // An overhang of up to one unit makes no page of its own. A window of 400 and a reach of 500
    // make three pages, the last one at 500.
    return Window() > 0 ? 1 + static_cast<int>(std::ceil(std::max(0.0f, Reach() - 1) / Window())) : 1;
}

int ScrollView::Page() const
{
    // The last page may begin less than a window after the one before: at 500 of 500, rounding
    // 1.25 would give page 1 instead of 2.
    if (Window() <= 0 || Goal() >= Reach() - 0.5f)
        return PageCount() - 1;
    return std::max(0, static_cast<int>(std::lround(Goal() / Window())));
}

void ScrollView::Enabled()
{
    _speed = 0;
    _finger.reset();
    if (Bar)
        _barMoved = Bar->OnChanged.Subscribe([this] { SetPortion(Bar->Value()); });
    if (engine::Canvas* const canvas = Rect().Canvas())
        _laidOut = canvas->LaidOut.Subscribe([this] { ShowBar(); });
}

void ScrollView::Disabled()
{
    _laidOut.End();
    if (Pointers* const pointers = Pointers::Find(); pointers && pointers->Selected() == &GetObject())
        pointers->Select(nullptr);
}

void ScrollView::LateUpdate(float)
{
    if (!Content)
        return;
    const float seconds = Runtime::Current().Time().RealDelta;
    const float offset = Offset();
    // For a short last page this lies beyond the reach, and the clamp below brings it back.
    const float rest = IsPaged ? static_cast<float>(Page()) * Window() : Goal();
    const float goal = std::clamp(rest, 0.0f, Reach());
    if (_finger) {
        const float speed = seconds > 0 ? (offset - _last) / seconds : 0;
        // Half of each frame's speed is mixed in, so one uneven frame does not decide how far the
        // content rolls on.
        _speed += (speed - _speed) * 0.5f;
    } else if (offset != goal || _glide) {
        // This also runs without a glide: content left beyond an end, or between two pages,
        // differs from its goal.
        Approach(goal, seconds);
    } else if (!IsPaged && std::abs(_speed) > 5) {
        const float slowed = _speed * std::exp(-kSlowing * seconds);
        // This is the exact way covered while the speed decays, so it does not depend on the frame
        // rate. A speed of 500 covers about 100 in all.
        SetOffset(std::clamp(offset + (_speed - slowed) / kSlowing, 0.0f, Reach()));
        _speed = slowed;
    }
    _last = Offset();
    ShowBar();
}

void ScrollView::Approach(float goal, float seconds)
{
    const float away = (Offset() - goal) * std::exp(-kReturn * seconds);
    _speed = 0;
    // The distance only shrinks by a factor and would not reach zero by itself. JumpTo also clears
    // the glide, which ends the approach.
    if (std::abs(away) < 0.5f)
        JumpTo(goal);
    else
        SetOffset(goal + away);
}

void ScrollView::ShowBar()
{
    if (!Bar || !Content)
        return;
    const float whole = Reach() + Window();
    Bar->GetObject().SetActive(Reach() > 0.5f);
    Bar->SetSeen(whole > 0 ? Window() / whole : 1);
    // ScrollBar::SetValue does not raise OnChanged, so this does not come back through SetPortion
    // and stop the movement.
    Bar->SetValue(Portion());
}

void ScrollView::OnBeginDrag(PointerEvent& event)
{
    if (IsLocked)
        return;
    // This must come before the glide is dropped: Page() then counts the page that the view was
    // heading for.
    _startPage = Page();
    _finger = event.Id;
    _speed = 0;
    _glide.reset();
    _dragStart = _last = Offset();
    // The point before the first movement, so that the drag includes that movement too.
    const glm::vec2 point = Rect().FromScreen(event.Position - event.Delta);
    _pointerStart = IsSideways ? -point.x : point.y;
}

void ScrollView::OnDrag(PointerEvent& event)
{
    if (!_finger)
        OnBeginDrag(event); // another object had it until now
    if (_finger != event.Id || IsLocked)
        return;
    _lastStep = Along(event.Delta);
    _lastStepFrame = Runtime::Current().Time().Frame;
    const glm::vec2 point = Rect().FromScreen(event.Position);
    const float offset = _dragStart + (IsSideways ? -point.x : point.y) - _pointerStart;
    const float nearest = std::clamp(offset, 0.0f, Reach());
    // With a reach of 600, a pointer that asks for 660 gets 620.
    SetOffset(nearest + (offset - nearest) / 3); // over the end it follows reluctantly
}

// A finger turns a page with a flick, the mouse with its whole way. A drag that has brought the next page
// nearest turns no further one.
void ScrollView::OnEndDrag(PointerEvent& event)
{
    if (_finger != event.Id)
        return;
    _finger.reset();
    if (IsLocked)
        _speed = 0;
    if (!IsPaged || IsLocked || event.IsCanceled || Page() != _startPage)
        return;
    // A finger that rested before it was lifted has made no step in the last frame or this one, so
    // it does not flick.
    const bool isMoving = Runtime::Current().Time().Frame - _lastStepFrame <= 1;
    const float flick = isMoving ? _lastStep : 0;
    const float swipe = Input::Current().IsByFinger ? flick : Along(event.Position - event.PressPosition);
    if (std::abs(swipe) > SwipeThreshold)
        TurnTo(_startPage + (swipe > 0 ? 1 : -1));
}

void ScrollView::OnWheel(PointerEvent& event)
{
    const float turned = IsSideways && event.Wheel.x != 0 ? event.Wheel.x : -event.Wheel.y;
    if (IsLocked || turned == 0)
        return;
    if (!IsPaged) {
        // A glide left in place would make LateUpdate call Approach, which clears the speed.
        _glide.reset();
        // Rolling covers the speed divided by kSlowing, so a turn of 1 goes about kStep units, and
        // quick turns add up.
        _speed += turned * kStep * kSlowing;
    } else if (std::abs(Goal() - Offset()) < Window() / 8) { // A touchpad sends many small turns.
        TurnTo(Page() + (turned > 0 ? 1 : -1));
    }
}

bool ScrollView::IsScrollKey(Key key)
{
    return DirectionOf(key) != glm::vec2(0) || key == Key::PageUp || key == Key::PageDown || key == Key::Home
        || key == Key::End;
}

bool ScrollView::Scroll(Key key)
{
    const float page = IsPaged ? Window() : Window() * 0.9f;
    const float arrows = IsSideways ? DirectionOf(key).x : -DirectionOf(key).y;
    const auto pages = static_cast<float>((key == Key::PageDown) - (key == Key::PageUp));
    const auto ends = static_cast<float>((key == Key::End) - (key == Key::Home));
    const float way = arrows * (IsPaged ? page : kStep) + pages * page + ends * Reach();
    // The way is measured from the goal, so repeated presses add up during a glide. At an end the
    // key is refused, and OnKey can pass that on.
    if (IsLocked || std::abs(std::clamp(Goal() + way, 0.0f, Reach()) - Goal()) < 0.5f)
        return false;
    GlideTo(Goal() + way);
    return true;
}

// Where a control in it is selected, the keys move the mark from control to control, and the content follows.
bool ScrollView::OnKey(const KeyPress& press)
{
    Pointers& pointers = Pointers::Current();
    if (!IsScrollKey(press.Key) || IsLocked || !pointers.CanBeHit(GetObject()))
        return false;
    Object* const selected = pointers.Selected();
    if (selected == &GetObject())
        return Scroll(press.Key);
    if (const glm::vec2 direction = DirectionOf(press.Key); direction != glm::vec2(0))
        return pointers.MarkTowards(direction, GetObject()) || Scroll(press.Key);
    const bool isForward = press.Key == Key::PageDown || press.Key == Key::End;
    // The place on the screen is taken before the content moves, so that after a page the mark
    // goes to whatever control now stands there. If nothing scrolled, or for Home and End, a
    // corner of the window is used instead.
    glm::vec2 place = Rect::Of(*selected).ToScreen();
    if (!Scroll(press.Key) || press.Key == Key::Home || press.Key == Key::End)
        place = Rect().ToScreen(isForward ? glm::vec2(1, 0) : glm::vec2(0, 1));
    // The glide is finished at once, because the nearest control has to be sought where the
    // content will rest.
    JumpTo(Goal());
    pointers.MarkNearest(place, GetObject());
    return true;
}

const Table ScrollView::kTable = Describe<ScrollView, Part>("ScrollView",
    {
        {"IsSideways", &ScrollView::IsSideways},
        {"IsPaged", &ScrollView::IsPaged},
        {"SwipeThreshold", &ScrollView::SwipeThreshold},
        {"Content", &ScrollView::Content},
        {"Bar", &ScrollView::Bar},
    });

}
