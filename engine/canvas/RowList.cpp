#include "engine/canvas/RowList.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"
#include "engine/scene/Prefab.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {
namespace {

int HowManyFit(float room, float size, float gap)
{
    return std::max(1, static_cast<int>((room + gap + 0.5f) / (size + gap)));
}

float SpanOf(int number, float size, float gap)
{
    return std::max(0.0f, static_cast<float>(number) * (size + gap) - gap);
}

int RoundedUp(int number, int divisor) { return (number + divisor - 1) / divisor; }

}

void RowList::Enabled()
{
    _moved = View->Moved.Subscribe([this] { ShowRows(); });
    if (engine::Canvas* const canvas = Rect().Canvas()) {
        _laidOut = canvas->LaidOut.Subscribe([this] {
            _isArranged = true;
            Arrange();
        });
    }
}

void RowList::Disabled()
{
    _isArranged = false;
    _laidOut.End();
    _moved.End();
}

void RowList::Show(int count, std::function<void(Object&, int)> fill)
{
    _count = count;
    _fill = std::move(fill);
    Refresh();
}

void RowList::Refresh()
{
    for (Shown& row : _rows)
        row.Index = -1;
    Arrange();
}

std::vector<Object*> RowList::Rows() const
{
    std::vector<Shown> shown = _rows;
    std::ranges::sort(shown, {}, &Shown::Index);
    std::vector<Object*> rows;
    for (const Shown& row : shown) {
        if (row.Index >= 0)
            rows.push_back(row.Thing.Get());
    }
    return rows;
}

void RowList::ScrollTo(int index)
{
    if (!_isArranged) {
        _wanted = index;
        return;
    }
    const float start = PlaceOf(index).x;
    View->JumpTo(_plan.IsPaged ? View->OffsetShowing(start, start + _plan.Cell.x) : start - _plan.Start.x);
}

void RowList::Reveal(int index)
{
    if (_isArranged)
        View->GlideTo(View->OffsetShowing(PlaceOf(index).x, PlaceOf(index).x + _plan.Cell.x));
    else
        _wanted = index;
}

glm::vec2 RowList::Turned(const glm::vec2& vector) const
{
    return View->IsSideways ? vector : glm::vec2(vector.y, vector.x);
}

RowList::Plan RowList::MakePlan() const
{
    Plan plan;
    plan.IsPaged = View->IsPaged;
    plan.Window = Turned(View->Rect().Size());
    plan.Cell = Turned(Rect::Of(*Template).AskedSize());
    const glm::vec2 room = plan.Window - Turned(Padding.Sum());
    if (plan.Cell.x <= 0 && !plan.IsPaged)
        throw Error(Template->Path() + " needs a size of its own in the direction of its list");
    if (plan.Cell.x <= 0)
        plan.Cell.x = std::max(1.0f, room.x); // Such a row is a whole page.
    plan.Abreast = Columns > 0 ? Columns : plan.Cell.y > 0 ? HowManyFit(room.y, plan.Cell.y, Gap) : 1;
    if (plan.Cell.y <= 0)
        plan.Cell.y = std::max(1.0f, (room.y + Gap) / static_cast<float>(plan.Abreast) - Gap);
    plan.Lines = HowManyFit(room.x, plan.Cell.x, Gap);

    plan.Start = Turned({Padding.Left, Padding.Top});
    if (IsCentred && plan.IsPaged && View->IsSideways && _count > 0 && _count < plan.Abreast * plan.Lines) {
        plan.Abreast =
            RoundedUp(_count, plan.Lines); // A single page has as few rows as can be, and even ones.
        plan.Lines = RoundedUp(_count, plan.Abreast);
    }
    const int lines = RoundedUp(_count, plan.Abreast);
    const auto spare = [&](int number) { return std::max(0.0f, room.x - SpanOf(number, plan.Cell.x, Gap)); };
    if (IsCentred && lines <= plan.Lines)
        plan.Start.x += spare(lines) / 2;
    else if (plan.IsPaged)
        plan.Start.x += spare(plan.Lines) / 2;
    if (IsCentred)
        plan.Start.y += std::max(0.0f, room.y - SpanOf(plan.Abreast, plan.Cell.y, Gap)) / 2;
    return plan;
}

float RowList::Length() const
{
    if (_plan.IsPaged)
        return static_cast<float>(RoundedUp(_count, _plan.Abreast * _plan.Lines)) * _plan.Window.x;
    return SpanOf(RoundedUp(_count, _plan.Abreast), _plan.Cell.x, Gap) + Turned(Padding.Sum()).x;
}

// Returns where the row begins, from the upper left corner of the content. Pages are read as a book is.
glm::vec2 RowList::PlaceOf(int index) const
{
    const int perPage = _plan.Abreast * _plan.Lines;
    const int page = _plan.IsPaged ? index / perPage : 0;
    const int rest = index - page * perPage;
    const glm::vec2 cell = _plan.IsPaged && View->IsSideways
        ? glm::vec2(rest % _plan.Lines, rest / _plan.Lines)
        : glm::vec2(rest / _plan.Abreast, rest % _plan.Abreast);
    return _plan.Start + cell * (_plan.Cell + Gap) + glm::vec2(static_cast<float>(page) * _plan.Window.x, 0);
}

void RowList::Arrange()
{
    if (!_fill || !_isArranged)
        return;
    if (const Plan plan = MakePlan(); plan != std::exchange(_plan, plan)) {
        for (Shown& row : _rows)
            row.Index = -1;
    }
    const glm::vec2 size = Turned({Length(), Turned(Rect().AskedSize()).y});
    if (size != Rect().AskedSize()) {
        Rect().SetSize(size);
        if (View->Offset() > View->Reach())
            View->JumpTo(View->Reach());
    }
    if (const std::optional<int> wanted = std::exchange(_wanted, {}))
        ScrollTo(*wanted);
    ShowRows();
}

// One line, or one page, more than can be seen is ready at both ends, so that the keys find it.
void RowList::ShowRows()
{
    if (!_fill || !_isArranged)
        return;
    const int group = _plan.IsPaged ? _plan.Abreast * _plan.Lines : _plan.Abreast;
    const int needed = std::min(_count, group * (_plan.IsPaged ? 3 : _plan.Lines + 4));
    while (static_cast<int>(_rows.size()) < needed) {
        Object& row = Instantiate(*Template, GetObject(), Start::Hidden);
        Rect::Of(row).SetAnchors({{0, 1}, {0, 1}});
        Rect::Of(row).SetPivot({0.5f, 0.5f});
        _rows.push_back({&row});
    }
    const float passed = _plan.IsPaged ? View->Offset() / std::max(1.0f, _plan.Window.x) + 0.5f
                                       : (View->Offset() - _plan.Start.x) / (_plan.Cell.x + Gap);
    const int rows = static_cast<int>(_rows.size());
    const int first = std::clamp((static_cast<int>(passed) - 1) * group, 0, std::max(0, _count - rows));
    for (int index = first; index < first + rows; ++index) {
        const auto row = static_cast<size_t>(index % rows);
        if (index >= _count) {
            _rows[row].Index = -1;
            _rows[row].Thing->SetActive(false);
        } else if (_rows[row].Index != index) {
            Fill(row, index);
        }
    }
}

void RowList::Fill(size_t row, int index)
{
    Object& object = *_rows[row].Thing;
    Pointers* const pointers = Pointers::Find();
    if (std::exchange(_rows[row].Index, index) >= 0 && pointers && pointers->SelectedWithin(object))
        pointers->Select(&View->GetObject()); // The keys must not press the row that takes its place.
    const glm::vec2 middle = Turned(PlaceOf(index) + _plan.Cell * 0.5f);
    Rect::Of(object).SetSize(Turned(_plan.Cell));
    Rect::Of(object).SetPosition({middle.x, -middle.y});
    const auto fill = _fill; // It may show other data.
    fill(object, index);
    object.SetActive(true);
}

const Table RowList::kTable = Describe<RowList, Part>("RowList",
    {
        {"Template", &RowList::Template},
        {"View", &RowList::View},
        {"Columns", &RowList::Columns},
        {"Gap", &RowList::Gap},
        {"Padding", &RowList::Padding},
        {"IsCentred", &RowList::IsCentred},
    });

}
