#include "engine/canvas/Rect.h"

#include "engine/base/Vectors.h"
#include "engine/canvas/Canvas.h"
#include "engine/scene/Object.h"

namespace engine {

Rect& Rect::Of(Object& object)
{
    Rect* const known = object.Get<Rect>();
    return known ? *known : object.AddComponent<Rect>();
}

void Rect::SetAnchors(const engine::Anchors& anchors)
{
    _anchors = anchors;
    MarkForRebuild();
}

glm::vec2 Rect::Pivot() const { return _pivot.value_or((_anchors.Min + _anchors.Max) * 0.5f); }

void Rect::SetPivot(const glm::vec2& pivot)
{
    _pivot = pivot;
    MarkForRebuild();
}

void Rect::SetMargin(const Edges& margin)
{
    _margin = margin;
    MarkForRebuild();
}

glm::vec2 Rect::Position() const { return _position + glm::vec2(Transform().LocalPosition()) - _placed; }

void Rect::SetPosition(const glm::vec2& position)
{
    const glm::vec2 moved = position - Position();
    if (moved != glm::vec2(0))
        Transform().SetLocalPosition(Transform().LocalPosition() + glm::vec3(moved, 0));
}

void Rect::SetSize(const glm::vec2& size)
{
    if (size == AskedSize())
        return;
    _width = size.x;
    _height = size.y;
    MarkForRebuild();
}

std::array<glm::vec3, 4> Rect::WorldCorners() const
{
    const Box area = Area();
    const engine::Transform& place = Transform();
    return {place.PointToWorld({area.Left, area.Bottom, 0}), place.PointToWorld({area.Left, area.Top, 0}),
        place.PointToWorld({area.Right, area.Top, 0}), place.PointToWorld({area.Right, area.Bottom, 0})};
}

glm::vec2 Rect::FromScreen(const glm::vec2& pixels) const
{
    const engine::Canvas& canvas = *Handle<engine::Canvas>(Canvas());
    return glm::vec2(
        Transform().PointToLocal(canvas.Transform().PointToWorld(glm::vec3(canvas.FromScreen(pixels), 0))));
}

glm::vec2 Rect::ToScreen(const glm::vec2& part) const
{
    const engine::Canvas& canvas = *Handle<engine::Canvas>(Canvas());
    const glm::vec3 world = Transform().PointToWorld({Area().Corner() + _size * part, 0});
    return canvas.ToScreen(canvas.Transform().PointToLocal(world));
}

engine::Canvas* Rect::Canvas() const
{
    if (_canvas)
        return _canvas.Get();
    engine::Canvas* const nearest = GetObject().GetAbove<engine::Canvas>();
    return nearest ? &nearest->Outermost() : nullptr;
}

void Rect::MarkForRebuild()
{
    if (_canvas)
        _canvas->MarkForRebuild(*this);
}

const Table Rect::kTable = Describe<Rect, Component>("Rect",
    {
        {"Anchors", &Rect::_anchors}, {"Pivot", &Rect::_pivot}, {"Margin", &Rect::_margin},
        {"Position", &Rect::_position}, {"Width", &Rect::_width}, {"Height", &Rect::_height},
        {"MaxWidth", &Rect::MaxWidth}, {"Grow", &Rect::Grow}, {"IsFree", &Rect::IsFree},
        {"Placed", &Rect::_placed}, // copies of what is laid out already need it
    });

}
