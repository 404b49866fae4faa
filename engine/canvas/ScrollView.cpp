#include "engine/canvas/ScrollView.h"

#include "engine/canvas/Canvas.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float kSlowing = 5; // the speed falls to a third in a fifth of a second
constexpr float kWheelStep = 100;
constexpr float kReturn = 14;

}

float ScrollView::Window() const { return IsSideways ? Rect().Size().x : Rect().Size().y; }

float ScrollView::Reach() const
{
    if (!Content)
        return 0;
    return std::max(0.0f, (IsSideways ? Content->Size().x : Content->Size().y) - Window());
}

float ScrollView::Offset() const { return IsSideways ? -Content->Position().x : Content->Position().y; }

void ScrollView::SetOffset(float offset)
{
    glm::vec2 position = Content->Position();
    (IsSideways ? position.x : position.y) = IsSideways ? -offset : offset;
    Content->SetPosition(position);
}

float ScrollView::Portion() const
{
    const float reach = Reach();
    const float part = reach > 0 ? std::clamp(Offset() / reach, 0.0f, 1.0f) : 0;
    return IsSideways ? part : 1 - part;
}

void ScrollView::SetPortion(float part)
{
    _speed = 0;
    SetOffset((IsSideways ? part : 1 - part) * Reach());
}

void ScrollView::Reveal(const engine::Rect& rect)
{
    const auto corners = rect.WorldCorners();
    const glm::vec3 low = Transform().PointToLocal(corners[0]), high = Transform().PointToLocal(corners[2]);
    const Box window = Rect().Area();
    const float before = IsSideways ? window.Left - low.x : high.y - window.Top;
    const float behind = IsSideways ? high.x - window.Right : window.Bottom - low.y;
    _speed = 0;
    SetOffset(std::clamp(Offset() - std::max(before, 0.0f) + std::max(behind, 0.0f), 0.0f, Reach()));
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

void ScrollView::LateUpdate(float)
{
    if (!Content)
        return;
    const float seconds = Runtime::Current().Time().RealDelta;
    const float offset = Offset();
    const float nearest = std::clamp(offset, 0.0f, Reach());
    if (_finger) {
        const float speed = seconds > 0 ? (offset - _last) / seconds : 0;
        _speed += (speed - _speed) * 0.5f;
    } else if (offset != nearest) {
        const float away = (offset - nearest) * std::exp(-kReturn * seconds);
        SetOffset(std::abs(away) < 0.5f ? nearest : nearest + away);
        _speed = 0;
    } else if (std::abs(_speed) > 5) {
        const float slowed = _speed * std::exp(-kSlowing * seconds);
        SetOffset(std::clamp(offset + (_speed - slowed) / kSlowing, 0.0f, Reach()));
        _speed = slowed;
    }
    _last = Offset();
    ShowBar();
}

void ScrollView::ShowBar()
{
    if (!Bar || !Content)
        return;
    const float whole = Reach() + Window();
    Bar->GetObject().SetActive(Reach() > 0.5f);
    Bar->SetSeen(whole > 0 ? Window() / whole : 1);
    Bar->SetValue(Portion());
}

void ScrollView::OnBeginDrag(PointerEvent& event)
{
    _finger = event.Id;
    _speed = 0;
    _dragStart = _last = Offset();
    const glm::vec2 point = Rect().FromScreen(event.Position - event.Delta);
    _pointerStart = IsSideways ? -point.x : point.y;
}

void ScrollView::OnDrag(PointerEvent& event)
{
    if (!_finger)
        OnBeginDrag(event); // another object had it until now
    if (_finger != event.Id)
        return;
    const glm::vec2 point = Rect().FromScreen(event.Position);
    const float offset = _dragStart + (IsSideways ? -point.x : point.y) - _pointerStart;
    const float nearest = std::clamp(offset, 0.0f, Reach());
    SetOffset(nearest + (offset - nearest) / 3); // over the end it follows reluctantly
}

void ScrollView::OnEndDrag(PointerEvent& event)
{
    if (_finger == event.Id)
        _finger.reset();
}

void ScrollView::OnWheel(PointerEvent& event)
{
    const float turned = IsSideways && event.Wheel.x != 0 ? event.Wheel.x : -event.Wheel.y;
    _speed += turned * kWheelStep * kSlowing;
}

void RowList::Enabled()
{
    if (engine::Canvas* const canvas = Rect().Canvas())
        _laidOut = canvas->LaidOut.Subscribe([this] { ShowRows(); });
}

float RowList::Step() const { return Rect::Of(*Template).AskedSize().y + Gap; }

void RowList::Show(int count, std::function<void(Object&, int)> fill)
{
    _count = count;
    _fill = std::move(fill);
    const int lines = (count + Columns - 1) / Columns;
    Rect().SetSize({Rect().AskedSize().x, std::max(0.0f, static_cast<float>(lines) * Step() - Gap)});
    Refresh();
}

void RowList::Refresh()
{
    for (Shown& row : _rows)
        row.Index = -1;
    ShowRows();
}

void RowList::ScrollTo(int index)
{
    View->SetOffset(static_cast<float>(index / Columns) * Step());
    ShowRows();
}

void RowList::ShowRows()
{
    if (!_fill)
        return;
    const float step = Step();
    const int seen = static_cast<int>(std::ceil((View->Window() + Gap) / step)) + 1;
    const int first = std::max(0, static_cast<int>(std::floor(View->Offset() / step))) * Columns;
    const int number = std::min(seen * Columns, _count);
    while (static_cast<int>(_rows.size()) < number) {
        Object& row = Instantiate(*Template, GetObject(), Start::Hidden);
        const float column = static_cast<float>(static_cast<int>(_rows.size()) % Columns);
        const float columns = static_cast<float>(Columns);
        Rect::Of(row).SetAnchors({{column / columns, 1}, {(column + 1) / columns, 1}});
        _rows.push_back({&row});
    }
    const int rows = static_cast<int>(_rows.size());
    for (int i = first; i < first + rows; ++i) {
        Shown& row = _rows[i % rows];
        const int index = i < _count ? i : -1;
        if (row.Index == index && index >= 0)
            continue;
        row.Index = index;
        if (index < 0) {
            row.Thing->SetActive(false);
            continue;
        }
        Rect::Of(*row.Thing).SetPosition({0, -static_cast<float>(index / Columns) * step});
        _fill(*row.Thing, index);
        row.Thing->SetActive(true);
    }
}

const Table ScrollView::kTable = Describe<ScrollView, Part>("ScrollView",
    {{"IsSideways", &ScrollView::IsSideways}, {"Content", &ScrollView::Content}, {"Bar", &ScrollView::Bar}});

const Table RowList::kTable = Describe<RowList, Part>("RowList",
    {{"Template", &RowList::Template}, {"View", &RowList::View}, {"Columns", &RowList::Columns},
        {"Gap", &RowList::Gap}});

}
