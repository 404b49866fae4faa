#include "engine/canvas/Canvas.h"

#include "engine/base/Log.h"
#include "engine/canvas/Magnified.h"
#include "engine/canvas/Painter.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"
#include "engine/scene/Runtime.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

// The one that shows this layer on the screen.
const Camera* CameraOf(const std::string& layer)
{
    for (const Camera* const camera : Camera::All()) {
        if (camera->Sees(layer) && camera->TargetWidth <= 0)
            return camera;
    }
    return nullptr;
}

// Nothing but glyphs or other quads of one kind, so that any number of them can stand in for another.
bool IsRow(const PaintList& list)
{
    return list.Batches.size() == 1 && list.Indices.size() * 4 == list.Vertices.size() * 6;
}

bool FitsInPlaceOf(const PaintList& before, const PaintList& now, size_t room)
{
    const auto isAlike = [isRow = IsRow(before) && IsRow(now)](const PaintBatch& a, const PaintBatch& b) {
        return a.Texture == b.Texture && a.How == b.How && (isRow || a.Count == b.Count);
    };
    return now.Vertices.size() <= room && std::ranges::equal(before.Batches, now.Batches, isAlike);
}

// The upright rectangle around another one that was moved, turned and scaled.
Box Around(const Box& box, const glm::mat3x2& by)
{
    const glm::vec2 middle = by * glm::vec3(box.Middle(), 1), half = box.Size() * 0.5f;
    const glm::vec2 reach = glm::abs(by[0]) * half.x + glm::abs(by[1]) * half.y;
    return Box::At(middle - reach, reach * 2.0f);
}

// From an object's space to that of the canvas. The rest of `to` is filled with empty vertices, which draw
// nothing.
void Transfer(const PaintList& from, glm::mat3x2 place, float alpha, std::span<PaintVertex> to)
{
    const uint32_t part = static_cast<uint32_t>(std::min(alpha, 1.0f) * 256);
    PaintVertex* next = to.data();
    for (const PaintVertex& vertex : from.Vertices) {
        *next = vertex;
        next->Position = place[0] * vertex.Position.x + place[1] * vertex.Position.y + place[2];
        if (part < 256)
            next->Colour.A = static_cast<uint8_t>(vertex.Colour.A * part / 256);
        ++next;
    }
    std::fill(next, to.data() + to.size(), PaintVertex{});
}

}

Canvas& Canvas::Named(std::string_view name)
{
    Object* const object = Runtime::Current().FindObject(name);
    if (!object)
        throw ArgumentError("canvas named '" + std::string(name) + "' not found");
    Canvas* const canvas = object->Get<Canvas>();
    if (!canvas)
        throw ArgumentError("canvas gameobject '" + std::string(name) + "' has no canvas component");
    return *canvas;
}

Canvas& Canvas::Outermost() const
{
    const Object* const parent = GetObject().Parent();
    Canvas* const above = parent ? parent->GetAbove<Canvas>() : nullptr;
    return above ? above->Outermost() : const_cast<Canvas&>(*this);
}

glm::vec2 Canvas::SizeOfScreen()
{
    const glm::vec2 pixels = Screen::Current().Size;
    const float height = std::max(kHeight, kLeastWidth * pixels.y / pixels.x);
    return {height * pixels.x / pixels.y, height};
}

float Canvas::PixelsAUnit() const
{
    return Space == CanvasSpace::Screen ? Screen::Current().Size.y / SizeOfScreen().y : PixelsPerUnit;
}

glm::vec2 Canvas::FromScreen(const glm::vec2& pixels) const
{
    if (Space == CanvasSpace::Screen) {
        const glm::vec2 away = (pixels - Screen::Current().Size * 0.5f) / PixelsAUnit();
        return {away.x, -away.y};
    }
    const Camera* const camera = CameraOf(PaintLayer());
    if (!camera)
        return glm::vec2(1e9f);
    const Ray ray = camera->ScreenRay(pixels);
    const glm::vec3 from = Transform().PointToLocal(ray.Origin);
    const glm::vec3 way = Transform().PointToLocal(ray.Origin + ray.Direction) - from;
    const float distance = way.z != 0 ? -from.z / way.z : -1;
    return distance >= 0 ? glm::vec2(from + way * distance) : glm::vec2(1e9f);
}

glm::vec2 Canvas::ToScreen(const glm::vec2& point) const
{
    if (Space == CanvasSpace::Screen)
        return Screen::Current().Size * 0.5f + glm::vec2(point.x, -point.y) * PixelsAUnit();
    const Camera* const camera = CameraOf(PaintLayer());
    return camera ? glm::vec2(camera->WorldToScreen(Transform().PointToWorld({point, 0}))) : glm::vec2(0);
}

void Canvas::Enabled()
{
    _entry.emplace(*this);
    _treeVersion = 0;
    _work = Runtime::Current().OnPhase(Phase::Layout, [this] { UpdateAll(); });
}

void Canvas::Disabled()
{
    _entry.reset();
    _work.End();
    _nodes.clear();
    _graphics.clear();
    _parts.clear();
    _surfaces.clear();
    _list.Clear();
    _treeVersion = 0;
}

glm::mat4 Canvas::PaintToWorld() const { return Outermost().Transform().ToWorld(); }

// A copy keeps the layer of its prefab, so a canvas inside another goes by the layer of that one.
const std::string& Canvas::PaintLayer() const { return Outermost().GetObject().Layer(); }

bool Canvas::IsPainted() const { return IsActiveAndEnabled() && !_list.Batches.empty(); }

void Canvas::UpdateAll()
{
    if (!IsOutermost())
        return;
    // Lists add rows and views show their bars once they know their size: that is laid out as well.
    for (int attempt = 0; attempt < 3; ++attempt)
        UpdateLayout();
    if (!IsActiveAndEnabled())
        return; // a list that was filled closed the screen
    const uint32_t atlas = CoverageAtlas::Get().Generation();
    if (!_isPainted || _atlas != atlas || HasMoved() || (!_isDrawn && !PaintChanged()))
        PaintAll();
}

void Canvas::UpdateLayout()
{
    if (!IsOutermost()) {
        Outermost().UpdateLayout();
        return;
    }
    if (Space == CanvasSpace::Screen)
        FitToScreen();
    if (_treeVersion != GetObject().TreeVersion())
        ListTree();
    if (!std::exchange(_isLaidOut, true))
        _changed = {0};
    if (_changed.empty())
        return;
    std::vector<uint32_t> changed = std::exchange(_changed, {});
    std::ranges::sort(changed);
    uint32_t end = 0; // of what is arranged: a node comes before all that is below it
    for (const uint32_t node : changed) {
        if (node < end)
            continue;
        Arrange(node);
        end = _nodes[node].End;
    }
    Guard([this] { LaidOut(); });
}

void Canvas::FitToScreen()
{
    const glm::vec2 size = SizeOfScreen();
    if (Transform().LocalScale().x != kWorldHeight / size.y)
        Transform().SetLocalScale(glm::vec3(kWorldHeight / size.y));
    if (Size() != size)
        _isLaidOut = false;
}

void Canvas::ListTree()
{
    _nodes.clear();
    _graphics.clear();
    _parts.clear();
    _surfaces.assign(1, this);
    ListObject(GetObject(), 0, 0);
    _treeVersion = GetObject().TreeVersion();
    _isLaidOut = false;
    _isPainted = false;
}

void Canvas::ListObject(Object& object, uint32_t parent, uint32_t surface)
{
    const uint32_t index = static_cast<uint32_t>(_nodes.size());
    Node node;
    node.Thing = &object;
    node.Parent = parent;
    node.FirstGraphic = static_cast<uint32_t>(_graphics.size());
    node.FirstPart = static_cast<uint32_t>(_parts.size());
    for (const auto& component : object.Components()) {
        if (engine::Rect* const place = dynamic_cast<engine::Rect*>(component.get()))
            node.Place = place;
        Part* const part = dynamic_cast<Part*>(component.get());
        if (!part || !part->IsEnabled())
            continue;
        if (Graphic* const graphic = part->AsGraphic())
            _graphics.push_back({graphic, index});
        else if (Arranger* const arranger = part->AsArranger())
            node.Arranges = arranger;
        else if (Canvas* const canvas = dynamic_cast<Canvas*>(part); !canvas)
            _parts.push_back(part);
        else if (canvas != this && canvas->Order) {
            surface = static_cast<uint32_t>(_surfaces.size());
            _surfaces.push_back(canvas);
        }
    }
    node.GraphicsEnd = static_cast<uint32_t>(_graphics.size());
    node.PartsEnd = static_cast<uint32_t>(_parts.size());
    node.Surface = surface;
    const bool isArranged = index > 0 && _nodes[parent].Arranges;
    if (!node.Place && (index == 0 || isArranged || node.GraphicsEnd > node.FirstGraphic))
        node.Place = &Rect::Of(object);
    if (node.Place) {
        node.Place->_canvas = this;
        node.Place->_node = index;
    }
    _nodes.push_back(node);
    for (const auto& child : object.Children()) {
        if (child->IsActiveSelf() && !child->IsDestroyed())
            ListObject(*child, index, surface);
    }
    _nodes[index].End = static_cast<uint32_t>(_nodes.size());
}

bool Canvas::HasMoved() const
{
    for (const Drawn& drawn : _graphics) {
        if (_nodes[drawn.Node].Thing->Transform().Version() != drawn.Moves)
            return true;
    }
    return false;
}

void Canvas::PaintAll()
{
    UpdateStates();
    CoverageAtlas& atlas = CoverageAtlas::Get();
    // When the atlas is full it begins anew, and so does the painting.
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (_atlas != atlas.Generation() || _pixels != PixelsAUnit()) {
            for (const Drawn& drawn : _graphics)
                drawn.What->_isDrawn = false;
        }
        _atlas = atlas.Generation();
        _pixels = PixelsAUnit();
        for (Canvas* const surface : _surfaces) {
            surface->_vertices = surface->_indices = 0;
            surface->_list.Batches.clear();
            surface->_list.Changed();
        }
        for (Drawn& drawn : _graphics)
            AddToList(drawn);
        for (Canvas* const surface : _surfaces) {
            surface->_list.Vertices.resize(surface->_vertices);
            surface->_list.Indices.resize(surface->_indices);
        }
        if (_atlas == atlas.Generation())
            break;
    }
    _isPainted = true;
    _isDrawn = true;
}

void Canvas::UpdateStates()
{
    _nodes.front().ToCanvas = glm::mat3x2(1, 0, 0, 1, 0, 0);
    for (uint32_t i = 0; i < _nodes.size(); ++i) {
        Node& node = _nodes[i];
        const Node& parent = _nodes[node.Parent];
        if (i > 0) {
            const engine::Transform& place = node.Thing->Transform();
            const glm::mat3x2& up = parent.ToCanvas;
            glm::vec2 x{place.LocalScale().x, 0}, y{0, place.LocalScale().y};
            if (place.LocalRotation().w != 1) {
                x = glm::vec2(place.LocalRotation() * glm::vec3(x, 0));
                y = glm::vec2(place.LocalRotation() * glm::vec3(y, 0));
            }
            const glm::vec3& at = place.LocalPosition();
            node.ToCanvas = glm::mat3x2(
                up[0] * x.x + up[1] * x.y, up[0] * y.x + up[1] * y.y, up * glm::vec3(at.x, at.y, 1));
            node.State = parent.State;
            if (node.Surface != parent.Surface)
                node.State.Clip = CanvasState().Clip; // what paints for itself leaves the masks around it
        }
        if (node.FirstPart == node.PartsEnd)
            continue;
        const Box area = Around(Box::At(-node.Pivot * node.Size, node.Size), node.ToCanvas);
        for (uint32_t part = node.FirstPart; part < node.PartsEnd; ++part)
            _parts[part]->Change(node.State, area);
    }
}

void Canvas::Draw(Graphic& graphic, const Box& area)
{
    graphic._isDrawn = true;
    graphic._drawn.Clear();
    Painter painter(graphic._drawn, _pixels * Magnified::Of(graphic.GetObject()));
    Guard([&] { graphic.Draw(painter, area); });
    glm::vec2 low(1e9f), high(-1e9f);
    for (const PaintVertex& vertex : graphic._drawn.Vertices) {
        low = glm::min(low, vertex.Position);
        high = glm::max(high, vertex.Position);
    }
    graphic._reach = {low.x, low.y, high.x, high.y};
}

glm::mat3x2 Canvas::PlaceOf(const Node& node) const
{
    glm::mat3x2 place = node.ToCanvas;
    if (Space == CanvasSpace::Screen && place[0] == glm::vec2(1, 0) && place[1] == glm::vec2(0, 1)) {
        // What stands upright stands on whole pixels: letters stay sharp.
        const glm::vec2 middle = Screen::Current().Size * 0.5f;
        place[2] = (glm::round(place[2] * _pixels + middle) - middle) / _pixels;
    }
    return place;
}

// Puts what was drawn anew into the place of what it was before; false when it does not fit there.
bool Canvas::PaintChanged()
{
    for (Drawn& drawn : _graphics) {
        Graphic& graphic = *drawn.What;
        const Node& node = _nodes[drawn.Node];
        if (graphic._isDrawn || node.State.IsHidden())
            continue;
        std::swap(graphic._drawn, _before);
        Draw(graphic, node.Place->Area());
        const Box reach = Around(graphic._reach, PlaceOf(node)), seen = reach.Within(node.State.Clip);
        if (drawn.First == kNowhere && seen.IsEmpty())
            continue;
        if (drawn.First == kNowhere || (!drawn.IsClipped && !(seen == reach))
            || !FitsInPlaceOf(_before, graphic._drawn, drawn.Count)) {
            drawn.First = kNowhere;
            return false;
        }
        PaintList& list = _surfaces[node.Surface]->_list;
        list.Changed();
        Transfer(graphic._drawn, drawn.Place, drawn.Alpha, {&list.Vertices[drawn.First], drawn.Count});
    }
    _isDrawn = true;
    return _atlas == CoverageAtlas::Get().Generation();
}

// What stands in the list already, where it is to stand and as it looks now, is left alone there.
void Canvas::AddToList(Drawn& drawn)
{
    const Node& node = _nodes[drawn.Node];
    Graphic& graphic = *drawn.What;
    const uint32_t before = std::exchange(drawn.First, kNowhere);
    drawn.Moves = node.Thing->Transform().Version();
    if (node.State.IsHidden())
        return;
    const bool isDrawn = graphic._isDrawn;
    if (!isDrawn)
        Draw(graphic, node.Place->Area());
    const glm::mat3x2 place = PlaceOf(node);
    const Box& clip = node.State.Clip;
    const Box reach = Around(graphic._reach, place), seen = reach.Within(clip);
    if (seen.IsEmpty())
        return;

    const PaintList& own = graphic._drawn;
    const uint32_t vertices = static_cast<uint32_t>(own.Vertices.size());
    drawn.Room = std::max(drawn.Room, vertices);
    const uint32_t count = IsRow(own) ? drawn.Room : vertices;
    const uint32_t spare = (count - vertices) / 4 * 6; // quads without size, for later

    Canvas& surface = *_surfaces[node.Surface];
    PaintList& list = surface._list;
    const bool stays = isDrawn && before == surface._vertices && drawn.FirstIndex == surface._indices
        && drawn.Count == count && drawn.Place == place && drawn.Alpha == node.State.Alpha;
    drawn.First = surface._vertices;
    drawn.FirstIndex = surface._indices;
    drawn.Count = count;
    drawn.Place = place;
    drawn.Alpha = node.State.Alpha;
    drawn.IsClipped = !(seen == reach);
    surface._vertices += count;
    surface._indices += static_cast<uint32_t>(own.Indices.size()) + spare;
    if (!stays) {
        list.Vertices.resize(std::max<size_t>(list.Vertices.size(), surface._vertices));
        list.Indices.resize(std::max<size_t>(list.Indices.size(), surface._indices));
        Transfer(own, place, drawn.Alpha, {&list.Vertices[drawn.First], count});
        uint32_t* index = &list.Indices[drawn.FirstIndex];
        const uint32_t first = drawn.First;
        for (const uint32_t corner : own.Indices)
            *index++ = first + corner;
        for (uint32_t quad = first + vertices; quad < first + count; quad += 4) {
            for (const uint32_t corner : {0, 1, 2, 0, 2, 3})
                *index++ = quad + corner;
        }
    }

    const glm::vec4 limits =
        drawn.IsClipped ? glm::vec4(clip.Left, clip.Bottom, clip.Right, clip.Top) : PaintBatch().Clip;
    for (const PaintBatch& batch : own.Batches) {
        PaintBatch* const last = list.Batches.empty() ? nullptr : &list.Batches.back();
        if (last && last->Texture == batch.Texture && last->How == batch.How && last->Clip == limits) {
            last->Count += batch.Count;
            continue;
        }
        list.Batches.push_back(batch);
        list.Batches.back().First += drawn.FirstIndex;
        list.Batches.back().Clip = limits;
    }
    list.Batches.back().Count += spare;
}

void Canvas::FindHits(const glm::vec2& pixels, std::vector<CanvasHit>& hits)
{
    if (!IsActiveAndEnabled() || !IsOutermost())
        return;
    UpdateLayout();
    if (!_isPainted || HasMoved())
        UpdateStates();
    const glm::vec2 point = FromScreen(pixels);
    const int64_t space = Space == CanvasSpace::Screen ? int64_t{1} << 32 : 0; // before all in the world
    for (size_t i = _graphics.size(); i-- > 0;) {
        const Graphic& graphic = *_graphics[i].What;
        const Node& node = _nodes[_graphics[i].Node];
        if (!graphic.CatchesPointer || !node.State.CatchesPointer || !node.State.Clip.Contains(point))
            continue;
        const glm::mat2 turned(node.ToCanvas[0], node.ToCanvas[1]);
        if (glm::determinant(turned) == 0
            || !node.Place->Area().Contains(glm::inverse(turned) * (point - node.ToCanvas[2])))
            continue;
        hits.push_back({node.Thing, space + _surfaces[node.Surface]->PaintOrder()});
    }
}

const Table Canvas::kTable = Describe<Canvas, Part>("Canvas",
    {{"Space", &Canvas::Space}, {"Order", &Canvas::Order}, {"PixelsPerUnit", &Canvas::PixelsPerUnit}});

}
