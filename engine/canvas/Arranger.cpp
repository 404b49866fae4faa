#include "engine/canvas/Arranger.h"

#include "engine/base/Vectors.h"

#include <algorithm>
#include <cmath>

namespace engine {

float Lane::Wanted(Axis axis, float, std::span<const ArrangedChild> children) const
{
    float wanted = 0;
    for (const ArrangedChild& child : children)
        wanted = axis == Direction() ? wanted + child.Wanted() : std::max(wanted, child.Wanted());
    if (axis == Direction() && !children.empty())
        wanted += Gap * static_cast<float>(children.size() - 1);
    return wanted + Padding.Sum()[axis];
}

void Lane::Arrange(Axis axis, const glm::vec2& size, std::span<ArrangedChild> children) const
{
    const float start = axis == kAcross ? Padding.Left : Padding.Bottom;
    const float room = size[axis] - Padding.Sum()[axis];
    const float part = PartOf(Align)[axis];
    if (axis != Direction()) {
        for (ArrangedChild& child : children) {
            child.Size = child.IsFixed() ? child.Wanted() : room;
            child.Start = start + (room - child.Size) * part;
        }
        return;
    }
    float left = room - Gap * static_cast<float>(children.empty() ? 0 : children.size() - 1);
    float growing = 0, yielding = 0;
    for (ArrangedChild& child : children) {
        growing += child.Rect().Grow;
        child.Size = child.Rect().Grow > 0 ? 0 : child.Wanted();
        left -= child.Size;
        yielding += child.IsFixed() ? 0 : child.Size;
    }
    for (ArrangedChild& child : children) {
        if (left > 0 && child.Rect().Grow > 0)
            child.Size = left * child.Rect().Grow / growing;
        else if (left < 0 && !child.IsFixed() && yielding > 0)
            child.Size = std::max(0.0f, child.Size + left * child.Size / yielding);
    }
    float spare = left > 0 && growing > 0 ? 0 : std::max(left, 0.0f);
    if (axis == kAcross) {
        float x = start + spare * part;
        for (ArrangedChild& child : children) {
            child.Start = x;
            x += child.Size + Gap;
        }
        return;
    }
    float y = size.y - Padding.Top - spare * (1 - part);
    for (ArrangedChild& child : children) {
        y -= child.Size;
        child.Start = y;
        y -= Gap;
    }
}

int Grid::ColumnsIn(float width, size_t children) const
{
    if (Columns > 0)
        return Columns;
    if (Cell.x <= 0)
        return std::max(1, static_cast<int>(children));
    const float room = width - Padding.Sum().x + Gap.x;
    return std::max(1, static_cast<int>(std::floor((room + 0.01f) / (Cell.x + Gap.x))));
}

float Grid::CellHeight(std::span<const ArrangedChild> children) const
{
    float height = Cell.y;
    for (const ArrangedChild& child : children) {
        if (Cell.y <= 0)
            height = std::max(height, child.Wanted());
    }
    return height;
}

float Grid::Wanted(Axis axis, float width, std::span<const ArrangedChild> children) const
{
    const size_t number = children.size();
    if (axis == kAcross) {
        float cell = Cell.x;
        for (const ArrangedChild& child : children) {
            if (Cell.x <= 0)
                cell = std::max(cell, child.Wanted());
        }
        const float columns = static_cast<float>(Columns > 0 ? Columns : std::max<size_t>(number, 1));
        return columns * (cell + Gap.x) - Gap.x + Padding.Sum().x;
    }
    const size_t columns = static_cast<size_t>(ColumnsIn(width, number));
    const float rows = static_cast<float>((number + columns - 1) / columns);
    return std::max(0.0f, rows * (CellHeight(children) + Gap.y) - Gap.y) + Padding.Sum().y;
}

void Grid::Arrange(Axis axis, const glm::vec2& size, std::span<ArrangedChild> children) const
{
    const int columns = ColumnsIn(size.x, children.size());
    const glm::vec2 room = size - Padding.Sum();
    const glm::vec2 part = PartOf(Align);
    const int used = std::min(columns, std::max(1, static_cast<int>(children.size())));
    if (axis == kAcross) {
        const float all = static_cast<float>(columns);
        const float cell = Cell.x > 0 ? Cell.x : (room.x - Gap.x * (all - 1)) / all;
        const float spare = room.x - static_cast<float>(used) * (cell + Gap.x) + Gap.x;
        for (size_t i = 0; i < children.size(); ++i) {
            children[i].Size = cell;
            children[i].Start = Padding.Left + std::max(spare, 0.0f) * part.x
                + static_cast<float>(static_cast<int>(i) % columns) * (cell + Gap.x);
        }
        return;
    }
    const float cell = CellHeight(children);
    const float rows = static_cast<float>((static_cast<int>(children.size()) + columns - 1) / columns);
    const float spare = std::max(0.0f, room.y - rows * (cell + Gap.y) + Gap.y);
    for (size_t i = 0; i < children.size(); ++i) {
        children[i].Size = cell;
        children[i].Start = size.y - Padding.Top - spare * (1 - part.y) - cell
            - static_cast<float>(static_cast<int>(i) / columns) * (cell + Gap.y);
    }
}

const Table Arranger::kTable = Describe<Arranger, Part>("Arranger");
const Table Lane::kTable = Describe<Lane, Arranger>(
    "Lane", {{"Gap", &Lane::Gap}, {"Padding", &Lane::Padding}, {"Align", &Lane::Align}});
const Table Row::kTable = Describe<Row, Lane>("Row");
const Table Column::kTable = Describe<Column, Lane>("Column");
const Table Grid::kTable = Describe<Grid, Arranger>("Grid",
    {{"Columns", &Grid::Columns}, {"Cell", &Grid::Cell}, {"Gap", &Grid::Gap}, {"Padding", &Grid::Padding},
        {"Align", &Grid::Align}});

}
